/*
 * Keeps the loaded instruments and passes each request on to the one that is asked for by name.
 * Instruments first wait in a list; the loading routine sets them up batch by batch, enters them
 * in the shop and moves them to the list that all lookups search. Calls for a name that isn't
 * found there end quietly with a neutral answer. Scene changes drive the shared state: sources are
 * disabled and track player ids restart when loading starts, and muting ends when it is finished.
 */
#include "game/music/instruments/instrument_manager.h"

#include "game/core/scenes/scene_launcher.h"
#include "game/core/startup/first_scene_logic.h"
#include "game/core/startup/splash_screen.h"
#include "game/economy/instruments/instrument_data_manager.h"
#include "game/economy/instruments/shop_item_utils.h"
#include "game/music/instruments/instrument.h"

COMPONENT(InstrumentManager, Component, jokerPianoNote, freeInstruments)

namespace {
constexpr std::string_view Joker = "Special_Joker_Notes";
constexpr float JokerVolume = 0.65f;

// At least 1, since the bar's share divides by it and the loading loop takes a remainder by it.
int BatchSize() { return std::max(1, InstrumentDataManager::Instance()->SimultaneousInstrumentLoadCount()); }

// Rounds up, so that a last batch that isn't full has its step too: 20 instruments in batches of 8
// give (20 + 7) / 8 = 3. It counts the files, because the bar needs the number before the
// instruments are loaded. OnLoadInstruments advances the bar as often only if one instrument waits
// for each file.
const LoadingStepRow barShare({.state = ELoadingState::InstrumentAssets,
                               .barSteps = [] { return (int(InstrumentData::All().size()) + BatchSize() - 1) / BatchSize(); }});

Routine AdvanceLoadingBar() {
    if (const auto splash = SplashScreen::Instance()) splash->LoadingBarIncrease(1);
    // Waits at least one frame, even without a splash screen, so that each batch gives the game a
    // frame. The instance is asked for anew after every frame because the splash may have gone in
    // the meantime.
    do {
        co_await Frame();
    } while (SplashScreen::Instance() && SplashScreen::Instance()->IsLoadingBarIncreasing());
}
}  // namespace

void InstrumentManager::OnCreate() {
    SceneLauncher::OnStartLoading().Add(this, &InstrumentManager::OnSceneStartLoading);
    SceneLauncher::OnFinishLoading().Add(this, &InstrumentManager::OnSceneFinishedLoading);
}

// ---- Loading

void InstrumentManager::Clear() {
    // The list is emptied before the first object is destroyed, so a lookup made during the
    // destruction finds none of them.
    for (const auto& instrument : std::exchange(m_Instruments, {})) instrument->Owner().Destroy();
    m_Waiting.clear();
}

// OnLoadInstruments uses each entry unasked, so the object must already carry its Instrument.
void InstrumentManager::AddInstrumentObject(Object& itemObject) { m_Waiting.push_back(itemObject.Get<Instrument>()); }

// The shop's items are cleared first, since AddInstrumentScript adds them one by one, and set up
// only when all are there. The rows are computed after the last instrument is in, as the largest
// row count is taken over all of them. Initialized turns true at the very end.
Routine InstrumentManager::OnLoadInstruments() {
    ShopItemUtils::Clear();
    if (const auto launch = FirstSceneLogic::Instance()) launch->SetInstrumentLoadingFillDuration();
    for (int done = 0; done < std::ssize(m_Waiting);) {
        AddInstrumentScript(*m_Waiting[done++]);
        // `done` is already raised here, so with 20 instruments in batches of 8 the bar advances
        // after 8, 16 and 20. When 16 are waiting, both conditions hold at the last one, and it
        // still advances only once.
        if (done % BatchSize() == 0 || done == std::ssize(m_Waiting)) co_await AdvanceLoadingBar();
    }
    m_Waiting.clear();
    ShopItemUtils::SetUpItems();
    if (const auto launch = FirstSceneLogic::Instance()) launch->SetDefaultLoadingFillDuration();
    OnScaleChange();
    m_Initialized = true;
}

void InstrumentManager::AddInstrumentScript(Instrument& instrument) {
    // Init comes before the instrument joins the list, so GetInstrument doesn't hand out one that
    // has not looked for its samples.
    instrument.Init();
    m_Instruments.push_back(&instrument);
    const InstrumentData& data = instrument.Data();
    ShopItemUtils::AddShopItem({data.instrumentID, data.shopItemName, data.worldType, data.instrumentCategory});
}

// A search through the whole list, by the exact id. References that no longer lead to an
// instrument are passed over. Callers must be ready for null.
Instrument* InstrumentManager::GetInstrument(std::string_view instrumentName) const {
    for (const auto& instrument : m_Instruments) {
        if (instrument && instrument->Data().instrumentID == instrumentName) return instrument.Get();
    }
    return nullptr;
}

// ---- Rows and octaves

void InstrumentManager::OnScaleChange() {
    // The rows go first: the maximum is read from their new note counts.
    for (const auto& instrument : m_Instruments) instrument->Rows().OnScaleChange();
    SetMaxGridSlotsCountY();
}

void InstrumentManager::OnScaleChange(std::string_view instrumentName) {
    if (Instrument* instrument = GetInstrument(instrumentName)) instrument->Rows().OnScaleChange();
    // Taken over all instruments even though one changed, since that one may have been the largest
    // and now have fewer rows.
    SetMaxGridSlotsCountY();
}

void InstrumentManager::SetMaxGridSlotsCountY() {
    // Starts from 0 again, so that the maximum can also shrink. Without instruments it stays 0.
    m_MaxGridSlotsCountY = 0;
    for (const auto& instrument : m_Instruments) {
        m_MaxGridSlotsCountY = std::max(m_MaxGridSlotsCountY, instrument->Rows().GetNoteCount());
    }
}

int InstrumentManager::GetNoteCount(std::string_view instrumentName) const {
    Instrument* instrument = GetInstrument(instrumentName);
    return instrument ? instrument->Rows().GetNoteCount() : 0;
}

Note InstrumentManager::GetNote(std::string_view instrumentName, int gridY) const {
    Instrument* instrument = GetInstrument(instrumentName);
    return instrument ? instrument->Rows().GetNote(gridY) : Note::Z;
}

int InstrumentManager::GetNoteGridY(std::string_view instrumentName, Note note) const {
    Instrument* instrument = GetInstrument(instrumentName);
    return instrument ? instrument->Rows().GetNoteGridY(note) : -1;
}

int InstrumentManager::GetTransposedNoteGridY(std::string_view instrumentName, Note note) const {
    Instrument* instrument = GetInstrument(instrumentName);
    return instrument ? instrument->Rows().GetTransposedNoteGridY(note) : -1;
}

Color InstrumentManager::GetNoteColor(std::string_view instrumentName, int gridY) const {
    Instrument* instrument = GetInstrument(instrumentName);
    return instrument ? instrument->Rows().GetNoteColor(gridY) : Color();
}

bool InstrumentManager::IsSupportedNote(std::string_view instrumentName, Note note) const {
    const Instrument* instrument = GetInstrument(instrumentName);
    return instrument && instrument->IsSupportedNote(note);
}

Note InstrumentManager::GetOctaveFixedNote(std::string_view instrumentName, Note playNote) const {
    Instrument* instrument = GetInstrument(instrumentName);
    // Without the instrument the note comes back as it was given, not as Z, so the caller can go
    // on with it.
    return instrument ? instrument->Rows().GetOctaveFixedNote(playNote) : playNote;
}

int InstrumentManager::CalculatePuzzleOctaveLift(std::string_view instrumentName, Note playNote, int currentOctaveLift) const {
    Instrument* instrument = GetInstrument(instrumentName);
    // Without the instrument the lift is 0, whatever the current one was.
    return instrument ? instrument->Rows().CalculatePuzzleOctaveLift(playNote, currentOctaveLift) : 0;
}

Note InstrumentManager::FindInstrumentDefaultOctaveNote(std::string_view instrumentName, bool isScaleSpecific) const {
    Instrument* instrument = GetInstrument(instrumentName);
    return instrument ? instrument->Rows().FindDefaultOctaveNote(isScaleSpecific) : Note::Z;
}

// ---- Playing

NotePlay* InstrumentManager::PlayNote(std::string_view instrumentName, Note note, int noteLength, float volume, float pitch) {
    Instrument* instrument = GetInstrument(instrumentName);
    // The tone's fields in order: note, length, volume, pitch. The check for note cuts is left at
    // its default, on; the overload that takes a row lets the caller switch it off.
    return instrument ? instrument->PlayNote({note, noteLength, volume, pitch}) : nullptr;
}

NotePlay* InstrumentManager::PlayNote(std::string_view instrumentName, int gridY, int noteLength, float volume, float pitch,
                                      bool isCheckNoteCut) {
    Instrument* instrument = GetInstrument(instrumentName);
    // The row is turned into a note by the instrument's present rows, so the same `gridY` can
    // sound different after a change of scale.
    return instrument ? instrument->PlayNote({GetNote(instrumentName, gridY), noteLength, volume, pitch}, isCheckNoteCut)
                      : nullptr;
}

void InstrumentManager::PlayUnstable(std::string_view instrumentName, Note note, int noteLength, float volume) {
    if (Instrument* instrument = GetInstrument(instrumentName)) instrument->PlayUnstable(note, noteLength, volume);
}

void InstrumentManager::PlayMultiple(std::string_view instrumentName, std::span<const Note> notes, int noteLength, float volume,
                                     float pitch) {
    if (Instrument* instrument = GetInstrument(instrumentName)) instrument->PlayMultiple(notes, noteLength, volume, pitch);
}

void InstrumentManager::PlayMultiple(std::string_view instrumentName, const NoteGroup& noteGroup, int noteLength, float volume,
                                     float pitch) {
    PlayMultiple(instrumentName, noteGroup.notes, noteLength, volume, pitch);
}

void InstrumentManager::PlayPianoJokerNote(float volumeMultiplier) {
    // The multiplier scales the joker's own volume: 0.5 gives 0.65 * 0.5 = 0.325. The note lasts
    // one beat, 4 grid steps.
    PlayNote(Joker, jokerPianoNote, Beat, JokerVolume * volumeMultiplier);
}

void InstrumentManager::ScheduleNote(std::string_view instrumentName, const ScheduledNote& note) {
    if (Instrument* instrument = GetInstrument(instrumentName)) instrument->ScheduleNote(note);
}

bool InstrumentManager::IsScheduled(std::string_view instrumentName) const {
    const Instrument* instrument = GetInstrument(instrumentName);
    return instrument && instrument->IsScheduled();
}

// ---- Ending

void InstrumentManager::DisableScheduled(std::string_view instrumentName, bool isPlayCurrentScheduled) {
    if (Instrument* instrument = GetInstrument(instrumentName)) instrument->DisableScheduled(isPlayCurrentScheduled);
}

void InstrumentManager::DisableScheduledFrom(std::string_view instrumentName, int instrumentId, double time) {
    if (Instrument* instrument = GetInstrument(instrumentName)) instrument->DisableScheduledFrom(instrumentId, time);
}

void InstrumentManager::FadeOutNotes(std::string_view instrumentName, float duration, const Curve* fadeCurve) {
    if (Instrument* instrument = GetInstrument(instrumentName)) instrument->FadeOutNotes(duration, fadeCurve);
}

void InstrumentManager::FadeOutVirtualInstrumentNote(std::string_view instrumentName, Note note, float duration) {
    if (Instrument* instrument = GetInstrument(instrumentName)) instrument->FadeOutVirtualInstrumentNote(note, duration);
}

void InstrumentManager::FadeOutVirtualInstrumentNotes(std::string_view instrumentName, float duration) {
    if (Instrument* instrument = GetInstrument(instrumentName)) instrument->FadeOutVirtualInstrumentNotes(duration);
}

void InstrumentManager::FadeOutAllInstruments(float duration) {
    for (const auto& instrument : m_Instruments) instrument->FadeOutNotes(duration);
}

// Leaves the duration at its default of 0, which asks for the shortest fade there is.
void InstrumentManager::FadeOutJokerNotes() { FadeOutNotes(Joker); }

void InstrumentManager::StopInstrument(std::string_view instrumentName) {
    // The overload without an id, so the stop isn't limited to the notes of one track player.
    if (Instrument* instrument = GetInstrument(instrumentName)) instrument->StopAudio();
}

// ---- Switches and volumes

void InstrumentManager::EnableAudioSources(std::string_view instrumentName, bool enable) {
    if (Instrument* instrument = GetInstrument(instrumentName)) instrument->EnableAudioSources(enable);
}

void InstrumentManager::EnableAllAudioSources(bool enable) {
    for (const auto& instrument : m_Instruments) instrument->EnableAudioSources(enable);
}

void InstrumentManager::SetAllMuted(bool isMuted) {
    for (const auto& instrument : m_Instruments) instrument->SetMuted(isMuted);
}

// The name picks the instrument, and the id picks the track player whose notes on it are meant;
// others that play the same instrument keep their volume.
void InstrumentManager::SetMasterVolume(std::string_view instrumentName, int instrumentId, float volume) {
    if (Instrument* instrument = GetInstrument(instrumentName)) instrument->SetMasterVolume(instrumentId, volume);
}

void InstrumentManager::SoundFadeOut(std::string_view instrumentName, float duration) {
    if (Instrument* instrument = GetInstrument(instrumentName)) instrument->SoundFadeOut(duration);
}

void InstrumentManager::SetPuzzleVolumes() {
    // The value is in decibels and comes from the instrument's data, so whatever volume was set
    // before is replaced and not scaled.
    for (const auto& instrument : m_Instruments) instrument->Volume().Set(instrument->Data().volumePuzzle);
}

void InstrumentManager::SetSequencerVolumes() {
    for (const auto& instrument : m_Instruments) instrument->Volume().Set(instrument->Data().volumeSequencer);
}

void InstrumentManager::OnSceneStartLoading(ESceneType sceneType) {
    using enum ESceneType;
    // Comes before the ids restart below, so the instruments are switched off by the time an id
    // can be given out a second time.
    EnableAllAudioSources(false);
    // Brings the rows of all instruments, and with them the largest row count, up to date for the
    // scene that is coming.
    if (IsMapScene(sceneType) || sceneType == Puzzle) OnScaleChange();
    // The next track player gets 1 again. Ids are therefore unique only between two resets, and
    // one that is kept across such a switch may name another player's notes.
    if (sceneType == Hub || sceneType == Puzzle || sceneType == Sequencer || sceneType == Concert) ResetInstrumentId();
}

// Ends the muting only. The sources that were disabled at the start of loading stay off until a
// screen enables them.
void InstrumentManager::OnSceneFinishedLoading() { SetAllMuted(false); }
