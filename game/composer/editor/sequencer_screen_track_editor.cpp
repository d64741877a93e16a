/*
 * Runs the screen on which one track is edited, between the grid, the side panel and the rest of
 * the composer. Open() sets the track number that Track() and all later calls depend on, then
 * brings the card, the grid and the switches in line with it. Edits come back as grid events,
 * which mark the song as changed and feed the profile and analytics. Choices in the panel go to
 * the grid, the transport, the song or the save, and the switches are then redrawn from that
 * state. Close() fades out first and only then hides the editor.
 */
#include "game/composer/editor/sequencer_screen_track_editor.h"

#include "game/analytics/analytics_manager.h"
#include "game/composer/editor/note_grid.h"
#include "game/composer/editor/sequencer_editor_tutorial.h"
#include "game/composer/musician_card.h"
#include "game/composer/pop_ups/sequencer_question_pop_up.h"
#include "game/composer/sequencer_screen_main.h"
#include "game/composer/sequencer_track.h"
#include "game/composer/sequencer_transport.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_fader.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/progression/profile/profile_manager.h"
#include "game/ui/styles/paper_button.h"

COMPONENT(SequencerScreenTrackEditor, Component, screenObjects, grid, card, toggleNoteSize, toggleMajor, toggleMinor,
          togglePentatonic, toggleSolo, deleteNotesPopUp, Close, OnNoteSize, OnMajorToggle, OnMinorToggle, OnPentatonicToggle,
          OnSoloToggle, OnDeleteNotes, DeleteAllNotes)

namespace {
struct NoteSize {
    int noteSteps;
    EButtonType button;
};
// noteSteps is a divisor, not a length: with a gridNoteLengthSteps of 4, the entries 1, 2 and 4
// give notes of 4, 2 and 1 steps.
constexpr NoteSize NoteSizes[] = {
    {1, EButtonType::NoteLength_4}, {2, EButtonType::NoteLength_8}, {4, EButtonType::NoteLength_16}};

// Quarters for one that there isn't.
const NoteSize& NoteSizeOf(int noteSteps) {
    const NoteSize* size = std::ranges::find(NoteSizes, noteSteps, &NoteSize::noteSteps);
    return size == std::end(NoteSizes) ? NoteSizes[0] : *size;
}

SequencerManager& Song() { return *SequencerManager::Instance(); }
SequencerTransport& Transport() { return *SequencerTransport::Instance(); }
void SendButtonEvent(EButtonType button) { AnalyticsManager::Instance()->SendButtonEvent(ESceneType::Sequencer, button); }

std::string_view NameOf(const SequencerTrack& track, GridNote note) {
    return Enum::Name(InstrumentManager::Instance()->GetNote(track.InstrumentName(), note.gridY));
}
}  // namespace

void SequencerScreenTrackEditor::OnStart() {
    grid->onNoteAdded.Add(this, &SequencerScreenTrackEditor::OnNoteAdded);
    grid->onNoteRemoved.Add(this, &SequencerScreenTrackEditor::OnNoteRemoved);
    // A moved note only marks the song as changed; it isn't counted in the profile as an added or
    // removed one is.
    grid->onNoteDropped.Add(this, [] { SequencerScreenMain::Instance()->SetSongChanged(); });
}

// To be called only once Open() has been given the number of a track that the transport has.
SequencerTrack& SequencerScreenTrackEditor::Track() const { return *NotNone(Transport().Track(m_TrackNumber)); }

// ---- Opening and closing

void SequencerScreenTrackEditor::EnableContainer(bool enable) {
    for (const Ref<Object>& object : screenObjects) object->SetActive(enable);
}

void SequencerScreenTrackEditor::Open(int trackNumber) {
    // Must come first, as Track() looks the track up by this number, for the tutorial too.
    m_TrackNumber = trackNumber;
    m_IsOpen = true;
    EnableContainer(true);
    card->Show(Track().InstrumentName());
    grid->Open(trackNumber);
    ChangeNoteLength(SaveManager::Instance()->GetSequencerNoteLength());
    SetSolo(true);
    RefreshScaleToggles();
    // Comes after the grid and its columns are set up, because the tutorial reads the track's
    // notes and places its hints by the view.
    SequencerEditorTutorial::Instance()->BeginIfDue();
    AnalyticsManager::Instance()->SendSequencerTrackEditorOpen();
}

void SequencerScreenTrackEditor::Close() {
    // A second press during the fade finds the editor closed already, so the fade isn't started
    // twice.
    if (!std::exchange(m_IsOpen, false)) return;
    SendButtonEvent(EButtonType::SequencerBackFromEditor);
    FadeToMainScreen();
}

Routine SequencerScreenTrackEditor::FadeToMainScreen() {
    SceneFader& fader = *SceneFader::Instance();
    // Puts a held note down while the track is still open, so that the edit isn't left half done
    // during the fade.
    ReleaseNoteBlockTouches();
    Transport().StopPlaying();
    fader.SetFadeState(ESceneFadeState::FadeOutPuzzle);
    while (!fader.IsFinishedFading()) co_await Step();
    // The editor stays as it is until the screen is dark, so that its end isn't seen.
    SequencerEditorTutorial::Instance()->End();
    UncoverMainScreen();
}

void SequencerScreenTrackEditor::UncoverMainScreen() {
    SetSolo(false);
    EnableContainer(false);
    SequencerScreenMain::Instance()->SwitchToMainScreen();
    SceneFader::Instance()->SetFadeState(ESceneFadeState::FadeIn);
}

// If the fade's routine fails midway, the screen could stay dark with the editor still on it. This
// takes the same last steps as a normal close.
void SequencerScreenTrackEditor::OnRoutineFailed(std::string_view) { UncoverMainScreen(); }

void SequencerScreenTrackEditor::ReleaseNoteBlockTouches() { grid->ReleaseNoteBlockTouches(); }

// ---- Notes

void SequencerScreenTrackEditor::OnNoteAdded(GridNote note) {
    SequencerScreenMain::Instance()->SetSongChanged();
    CountInProfile();
    AnalyticsManager::Instance()->SendSequencerTrackEditor_AddNote(Track().InstrumentName(), NameOf(Track(), note), note.length);
}

void SequencerScreenTrackEditor::OnNoteRemoved(GridNote note) {
    SequencerScreenMain::Instance()->SetSongChanged();
    CountInProfile();
    AnalyticsManager::Instance()->SendSequencerTrackEditor_RemoveNote(Track().InstrumentName(), NameOf(Track(), note),
                                                                      note.length);
}

// Adding and removing both count as one note played, and for an imported song its pack is counted
// too.
void SequencerScreenTrackEditor::CountInProfile() {
    ProfileManager& profile = *ProfileManager::Instance();
    profile.IncrementInstrumentNotePlayComposer(Track().InstrumentName(), 1);
    if (Song().isImportedSong) profile.IncrementSongPack(Song().importedSongId);
}

void SequencerScreenTrackEditor::OnDeleteNotes() {
    // No note may be in the hand while the question is open, since a yes empties the track.
    // Nothing is deleted here; DeleteAllNotes does that.
    ReleaseNoteBlockTouches();
    deleteNotesPopUp->ShowPopUp();
    SendButtonEvent(EButtonType::DeleteTrackNotes);
}

void SequencerScreenTrackEditor::DeleteAllNotes() {
    Track().DeleteAllNotes();
    SequencerScreenMain::Instance()->SetSongChanged();
    AnalyticsManager::Instance()->SendSequencerTrackEditorDeleteNotesEvent(Track().InstrumentName());
}

// ---- The side panel

void SequencerScreenTrackEditor::OnNoteSize(int noteSteps) {
    // The grid needs its new columns before the tutorials are activated below, as the tap hint is
    // placed by them. The number is saved as it came; NoteSizeOf sorts out an unknown one whenever
    // it is read.
    ChangeNoteLength(noteSteps);
    SaveManager::Instance()->SetSequencerNoteLength(noteSteps);
    SequencerScreenMain::Instance()->ActivateTutorials();  // the columns have moved under the hand
    SendButtonEvent(NoteSizeOf(noteSteps).button);
}

void SequencerScreenTrackEditor::ChangeNoteLength(int noteSteps) {
    const NoteSize& chosen = NoteSizeOf(noteSteps);
    grid->SetColumnSteps(Song().gridNoteLengthSteps / chosen.noteSteps);
    for (size_t index = 0; index < std::size(NoteSizes); ++index) {
        // Comparing addresses works because NoteSizeOf returns a reference into NoteSizes itself.
        // The switches must be in the same order as that table, one for each entry.
        SequencerTransport::ShowSwitch(*toggleNoteSize.at(index), &NoteSizes[index] == &chosen);
    }
}

void SequencerScreenTrackEditor::OnSoloToggle() {
    SetSolo(!m_IsSolo);
    SendButtonEvent(m_IsSolo ? EButtonType::SequencerSideOptionSoloOn : EButtonType::SequencerSideOptionSoloOff);
}

void SequencerScreenTrackEditor::SetSolo(bool isSolo) {
    m_IsSolo = isSolo;
    // Number 0 stands for no solo, so it can't be used to solo a track.
    Transport().SetSolo(isSolo ? m_TrackNumber : 0);
    SequencerTransport::ShowSwitch(*toggleSolo, isSolo);
}

void SequencerScreenTrackEditor::OnMajorToggle() {
    ToggleMarkedScale(ScaleType::Major);
    // The state is read after the toggle, so the event tells what the press has led to.
    const bool isOn = Song().markedScale == ScaleType::Major;
    SendButtonEvent(isOn ? EButtonType::SequencerSideOptionMajorOn : EButtonType::SequencerSideOptionMajorOff);
}

void SequencerScreenTrackEditor::OnMinorToggle() {
    ToggleMarkedScale(ScaleType::Minor);
    const bool isOn = Song().markedScale == ScaleType::Minor;
    SendButtonEvent(isOn ? EButtonType::SequencerSideOptionMinorOn : EButtonType::SequencerSideOptionMinorOff);
}

void SequencerScreenTrackEditor::ToggleMarkedScale(ScaleType scaleType) {
    // Chromatic means that no scale is marked. As there is one value for both switches, they
    // exclude each other: with Major marked, a press on Minor marks Minor, and a second one clears
    // it.
    Song().markedScale = Song().markedScale == scaleType ? ScaleType::Chromatic : scaleType;
    RefreshScaleToggles();
}

void SequencerScreenTrackEditor::OnPentatonicToggle() {
    // Kept in this screen rather than in the song, so it carries over to the next track that is
    // opened.
    m_IsPentatonic = !m_IsPentatonic;
    RefreshScaleToggles();
    SendButtonEvent(m_IsPentatonic ? EButtonType::SequencerSideOptionPentatonicOn
                                   : EButtonType::SequencerSideOptionPentatonicOff);
}

void SequencerScreenTrackEditor::RefreshScaleToggles() {
    // MaxCount matches none of the scales below, so a drum track hides all three switches and
    // highlights no row.
    const ScaleType scale = Track().IsDrum() ? ScaleType::MaxCount : Song().ScaleType();
    // Cleared first, since refresh only ever sets a highlight. At most one of the calls does so:
    // Major and Minor exclude each other, and Pentatonic is shown only where those two are hidden.
    grid->SetRowHighlights(ScaleType::MaxCount);
    const auto refresh = [this](PaperButton& toggle, ScaleType rows, bool isShown, bool isOn) {
        toggle.Owner().SetActive(isShown);
        SequencerTransport::ShowSwitch(toggle, isOn);
        // A switch can be on while hidden, as with a scale marked before the song's own was
        // changed; it must not colour the rows then.
        if (isShown && isOn) grid->SetRowHighlights(rows);
    };
    refresh(*toggleMajor, ScaleType::Major, scale == ScaleType::Chromatic, Song().markedScale == ScaleType::Major);
    refresh(*toggleMinor, ScaleType::Minor, scale == ScaleType::Chromatic, Song().markedScale == ScaleType::Minor);
    // In a minor song with the pentatonic switch on, this is the one that highlights, with
    // Minor_Pentatonic.
    refresh(*togglePentatonic, scale == ScaleType::Major ? ScaleType::Major_Pentatonic : ScaleType::Minor_Pentatonic,
            scale == ScaleType::Major || scale == ScaleType::Minor, m_IsPentatonic);
}
