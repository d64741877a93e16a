// How the PuzzleController builds one puzzle.

#include <numeric>

#include "engine/physics/physics.h"
#include "game/analytics/analytics_manager.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/sound/sound_manager.h"
#include "game/keyboards/keyboards.h"
#include "game/keyboards/virtual_instrument_top_panel.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/progression/profile/profile_manager.h"
#include "game/puzzle/cards/puzzle_song_info_pop_up.h"
#include "game/puzzle/engine/level/puzzle_controller.h"
#include "game/puzzle/engine/level/puzzle_level_progress.h"
#include "game/puzzle/engine/records/puzzle_data_utils.h"
#include "game/puzzle/screen/instantiate_on_victory.h"
#include "game/puzzle/screen/puzzle_screen_controller.h"
#include "game/puzzle/screen/puzzle_tempo_slider.h"
#include "game/puzzle/screen/puzzle_zoom_parent_controller.h"
#include "game/puzzle/types/chord/chord_press_controller.h"
#include "game/puzzle/types/compose/song_arrange_controller.h"
#include "game/puzzle/types/interval/interval_controller.h"
#include "game/puzzle/types/melody/fixed_melo_dict_controller.h"
#include "game/puzzle/types/river/river_controller.h"
#include "game/puzzle/types/scale/staircase_controller.h"
#include "game/tutorials/ftue_tutorial_manager.h"
#include "game/types/instrument_type.h"

using enum ELevelType;

namespace {
constexpr int LooseContactsTempo = 126;  // from which colliders keep their usual distance
constexpr int BarsWithoutMelody = 2;

GameController& Game() { return *GameController::Instance(); }
PuzzleScreenController& PuzzleScreen() { return *PuzzleScreenController::Instance(); }

// Rivers are loose at any tempo and compose puzzles tight at any tempo. For the others the tempo
// decides: 125 is tight, 126 is loose.
void SetContactOffset(ELevelType type) {
    const bool isLoose = IsRiver(type) || (type != Compose && Game().currentPuzzleTempo >= LooseContactsTempo);
    Physics::SetContactOffset(isLoose ? Tuner::Instance()->physicsContactOffsetDefault
                                      : Tuner::Instance()->physicsContactOffsetTight);
}

// Only rivers and dictations are measured by their melody; other puzzles count as one bar. Lengths
// are in quarters, so with 4 to a bar a sum of 8 gives 2 bars, and 7.75 is rounded to 2 as well. A
// melody that the catalogue does not have counts as BarsWithoutMelody.
int BarCountOf(const PuzzleData& record, int notesPerBar) {
    const auto* river = dynamic_cast<const PuzzleRhythmData*>(&record);
    const auto* dictation = dynamic_cast<const PuzzleMelodyData*>(&record);
    if (!river && !dictation) return 1;
    const MelodyData* melody =
        SongDataManager::Instance()->GetMelodyWithID(river ? river->GetMelodyId() : dictation->GetMelodyId());
    if (!melody) return BarsWithoutMelody;
    return RoundToInt(std::reduce(melody->LengthMultiplier().begin(), melody->LengthMultiplier().end()) / notesPerBar);
}
}  // namespace

// Takes the record at m_CurrentPuzzleIndex through reset, screen, place in the song and creation,
// in that order. The later steps rely on the earlier: PrepareScreen hides a slider that the reset
// has shown, and the effect needs the puzzle object as its parent.
Routine PuzzleController::InstantiateNewPuzzle() {
    // This must come before the record is fetched, as there is none at the index when the level
    // has no puzzles.
    if (IsLastPuzzleScreenEnd()) {
        Log::Warning("level ", Game().currentLevelNumber, " of pack ", Game().currentSongPackID, " has no puzzles");
        GUIController::Instance()->Hub(true);
        co_return;
    }
    PuzzleData* record = m_PuzzleDataPlayable[m_CurrentPuzzleIndex];
    ResetForPuzzle(*record);
    co_await Step();

    // CreatePuzzle chooses the class by this flag, so it is set first.
    m_IsPillarPuzzle = m_PillarPuzzleNumbers.contains(m_CurrentPuzzleIndex);
    PrepareScreen(*record);
    PlaceInSong(*record);
    co_await CreatePuzzle(record);

    SetPuzzlePieceAcquiredEffect(*record);
    // The mistakes and the solved state of the last puzzle are cleared only when the new one has
    // been created.
    m_WrongAnswers = 0;
    m_IsSolved = m_IsCleared = false;
    const auto songInfo = PuzzleSongInfoPopUp::Instance();
    if (songInfo && !SongDataManager::IsCurrentlyPracticeMode()) songInfo->RefreshContentOnSceneLoad();
    PuzzleLevelProgress::Instance()->UpdatePuzzleMarkers(m_CurrentPuzzleIndex);
    PuzzleZoomParentController::Instance()->PuzzleStarted();
    ProfileManager::Instance()->IncrementSongPack(Game().currentSongPackID);
}

// Brings the shared objects back to a neutral state and then sets them for this record. The type
// and the instrument go into the GameController here, before the screen is prepared and the puzzle
// is built.
void PuzzleController::ResetForPuzzle(const PuzzleData& record) {
    InstrumentManager& instruments = *InstrumentManager::Instance();
    PuzzleScreen().OnNextPuzzle();
    if (VirtualInstrumentManager* keyboard = ActiveKeyboard()) keyboard->Disable();
    PuzzleTempoSlider::Instance()->Show();
    PuzzleTempoSlider::Instance()->OnReset();
    // All sources go off first, and then only the puzzle's instrument and the joker notes come on
    // again. The other way round, the new puzzle would be silent.
    instruments.EnableAllAudioSources(false);
    SoundManager::Instance()->NormalizeSound();
    GameController::ClearCachedObjects();

    SequencerManager::Instance()->SetTempo(static_cast<float>(Game().currentPuzzleTempo));
    Game().currentLevelType = PuzzleDataUtils::GetLevelType(record);
    Game().currentPuzzleInstrument = record.instrument;
    instruments.EnableAudioSources(record.instrument, true);
    instruments.EnableAudioSources(Enum::Name(EInstrumentType::Special_Joker_Notes), true);

    // The start of a level is reported once, with its first puzzle, while the event below goes out
    // for each puzzle.
    if (!SongDataManager::IsCustomGameMode() && m_CurrentPuzzleIndex == 0) {
        FTUE_Tutorial_Manager::Instance()->SendFirstTimeUserEvent_LevelStart();
    }
    AnalyticsManager::Instance()->SendPuzzleStartEvent();
}

void PuzzleController::PrepareScreen(const PuzzleData& record) {
    const ELevelType type = PuzzleDataUtils::GetLevelType(record);
    const bool isOneSound = type == Interval || type == Chord;  // it has a name to find, and no tempo
    SetContactOffset(type);
    if (const auto panel = VirtualInstrumentTopPanel::Instance()) panel->RefreshContent(type);
    // ResetForPuzzle shows the slider for every type, so it has to be hidden after that.
    if (isOneSound) PuzzleTempoSlider::Instance()->Hide();
    PuzzleScreen().EnablePuzzleBackgroundCanvas(false);
    PuzzleScreen().EnablePuzzleInfoText(isOneSound);
    // From here on only the tutorial is concerned: rivers get the canvas on the right, the other
    // types the one on the left.
    if (!SongDataManager::IsCurrentlyTutorialSongPack()) return;
    if (IsRiver(type)) return PuzzleScreen().EnablePuzzleRightTutorialCanvas(true);
    PuzzleScreen().EnablePuzzleLeftTutorialCanvas(true);
}

// Notes which track and bar of the song the puzzle comes from, with -1 for none. Track and bar
// must both be above 0: a record with track 2 and bar 0 gets -1 for both. A basic river has a bar
// count but no such place.
void PuzzleController::PlaceInSong(const PuzzleData& record) {
    const ELevelType type = PuzzleDataUtils::GetLevelType(record);
    const bool isCutFromTrack =
        (type == RiverMelody || type == Melody) && record.mySongTrackNumber > 0 && record.mySongBackgroundTrackBar > 0;
    m_CurrentPuzzleBarCount = BarCountOf(record, m_NotesPerBar);
    m_CurrentPuzzleTrack = isCutFromTrack ? record.mySongTrackNumber : -1;
    m_CurrentPuzzleBar = isCutFromTrack ? record.mySongBackgroundTrackBar : -1;
    // This depends on neither the track number nor the background bar, only on a melody river in a
    // generated level.
    m_MySongPuzzleTrackBar = type == RiverMelody && IsGeneratedLevel() ? record.mySongTrackBar : -1;
}

// Pairs each type with its builder and its record class. Only stairs and melodies have a pillar
// form, so they are tested with the flag first; for the other types the flag changes nothing.
Routine PuzzleController::CreatePuzzle(PuzzleData* record) {
    const ELevelType type = PuzzleDataUtils::GetLevelType(*record);
    if (type == Stairs && m_IsPillarPuzzle) {
        co_await Build<StaircasePillarController, PuzzleScaleData>("ScalePillarPuzzle", record);
    } else if (type == Stairs) {
        co_await Build<StaircaseController, PuzzleScaleData>("ScalePuzzle", record);
    } else if (type == Melody && m_IsPillarPuzzle) {
        co_await Build<FixedMeloDictPillarController, PuzzleMelodyData>("MelodyPillarPuzzle", record);
    } else if (type == Melody) {
        co_await Build<FixedMeloDictController, PuzzleMelodyData>("MelodyPuzzle", record);
    } else if (type == RiverBasic) {
        co_await Build<RiverController, PuzzleRhythmData>("RiverBasicPuzzle", record);
    } else if (type == RiverMelody) {
        co_await Build<RiverMelodyController, PuzzleRhythmData>("RiverMelodyPuzzle", record);
    } else if (type == Interval) {
        co_await Build<IntervalController, PuzzleIntervalData>("IntervalPuzzle", record);
    } else if (type == Chord) {
        co_await Build<ChordPressController, PuzzleChordData>("ChordPuzzle", record);
    } else if (type == Compose) {
        co_await Build<SongArrangeController, PuzzleComposeData>("ComposePuzzle", record);
    }
}

// Creates the puzzle's object under the controller and lets the builder fill it. The cast to
// Record is not checked at run time, so the caller must name the class that belongs to the
// record's type.
template <class Builder, class Record>
Routine PuzzleController::Build(const char* name, PuzzleData* record) {
    m_CurrentPuzzleObject = &Object::Create(name, &Owner());
    const Ref<Builder> builder = &m_CurrentPuzzleObject->AddComponent<Builder>();
    while (!builder->IsStartFinished()) co_await Step();
    // Create waits until the builder reports that its start is finished, so it does not work on a
    // component that is still setting itself up.
    builder->Create(static_cast<Record&>(*record));
}

void PuzzleController::SetPuzzlePieceAcquiredEffect(const PuzzleData& record) {
    // Cleared for every puzzle, so that one without a phrase does not keep the effect of the
    // puzzle before.
    m_EffectAcquireSpecialBlock = nullptr;
    if (!record.IsPhrasePuzzle()) return;
    m_EffectAcquireSpecialBlock =
        &Instantiate(*PuzzleScreen().prefabPuzzlePieceAcquired, {.parent = m_CurrentPuzzleObject.Get()});
}

// Gives null when the current puzzle has no such effect, so callers must check the result.
InstantiateOnVictory* PuzzleController::EffectAcquireSpecialBlock() const {
    return m_EffectAcquireSpecialBlock ? m_EffectAcquireSpecialBlock->Get<InstantiateOnVictory>().Get() : nullptr;
}
