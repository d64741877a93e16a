/*
 * Connects MIDI keyboards and turns their notes into touches on the active instrument. A scene
 * that starts to load drops the connections; when it has loaded, a new look is forced, which
 * OnFrame makes in puzzles and concerts. Strikes must pass MayStrike, while releases skip that
 * check.
 */
#include "game/keyboards/midi_manager.h"

#include "engine/input/midi.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/presence.h"
#include "game/economy/instruments/instrument_selection.h"
#include "game/economy/shop/coin_shop_pop_up.h"
#include "game/keyboards/keyboards.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/types/bird/birdie_controller.h"

RECORD(MidiKeyNoteValue, noteValue, noteSymbol)
COMPONENT(MidiManager, Component, midiKeyNoteCommonConvention, enableMidiFeature, constantMidiRefreshTime, enableMidiRefresh,
          enableConstantMidiRefresh, enableMidiDebugOutput)

namespace {

// Each note has a touch id of its own, so several keys can be held at once and a release finds its
// own strike.
constexpr int FirstTouchId = 100;  // above those of fingers

bool IsPlayAlongScene() { return SceneLauncher::IsPuzzle() || SceneLauncher::IsConcert(); }

bool MayStrike() {
    if (Time::IsPaused()) return false;
    if (SceneLauncher::IsPuzzle()) {
        const auto puzzle = PuzzleBaseController::Instance();
        const auto bird = BirdieController::Instance();
        // A started puzzle takes strikes in its end scenario or while the bird is ready, and at no
        // other time.
        return puzzle && puzzle->IsPuzzleStarted() && (puzzle->IsPuzzleEndScenario() || (bird && bird->IsReady()));
    }
    return !IsAnyOpen<InstrumentSelection>() && !IsAnyShowing<CoinShopPopUp>();
}

}  // namespace

void MidiManager::OnStart() {
    // This comes before the subscriptions, so a disabled feature receives neither scene events nor
    // notes.
    if (!enableMidiFeature) return SetOn(false);
    SceneLauncher::OnStartLoading().Add(this, &MidiManager::OnSceneStartLoading);
    SceneLauncher::OnFinishLoading().Add(this, &MidiManager::OnSceneFinishedLoading);
    Midi::OnNoteOn().Add(this, [this](const MidiNote& note) { OnNoteEvent(note.key, true); });
    Midi::OnNoteOff().Add(this, [this](const MidiNote& note) { OnNoteEvent(note.key, false); });
    if (enableMidiDebugOutput) Instantiate("debug/midi_connection", {.parent = &Owner()});
}

void MidiManager::OnFrame() {
    if (!enableMidiRefresh || !(enableConstantMidiRefresh || m_IsForceMidiRefresh) || !IsPlayAlongScene()) return;
    // Unscaled time lets the search for keyboards go on while game time is slowed or stopped.
    m_MidiRefreshTimer -= Time::UnscaledDelta();
    if (m_MidiRefreshTimer <= 0) RefreshMidiConnections();
}

void MidiManager::OnSceneStartLoading(ESceneType) {
    if (!m_Keyboards.empty()) Midi::DisconnectAll();
    m_Keyboards.clear();
}

void MidiManager::OnSceneFinishedLoading() {
    // With the timer at zero, the next frame that may refresh does so without waiting out the old
    // interval.
    m_MidiRefreshTimer = 0;
    m_IsForceMidiRefresh = true;
}

// A key that comes up is always let go, or one that was held while the bird set off would sound on.
void MidiManager::OnNoteEvent(int key, bool isNoteDown) {
    // If noteValue is 60, key 64 gives noteSymbol + 4 and key 57 gives noteSymbol - 3. Results
    // that are no pitch are dropped below.
    const Note note = midiKeyNoteCommonConvention.noteSymbol + (key - midiKeyNoteCommonConvention.noteValue);
    VirtualInstrumentManager* instrument = ActiveKeyboard();
    if (!instrument || !IsPitch(note)) return;
    if (!isNoteDown) {
        instrument->MidiNoteOff(note, FirstTouchId + ToInt(note));
    } else if (MayStrike()) {
        instrument->MidiNoteOn(note, FirstTouchId + ToInt(note));
    }
}

void MidiManager::ResetPianoKeys() {
    if (VirtualInstrumentManager* instrument = ActiveKeyboard()) instrument->ClearKeyTouches();
}

void MidiManager::RefreshMidiConnections() {
    // Set before the check for MIDI, so an attempt that fails also waits a whole interval before
    // the next.
    m_MidiRefreshTimer = constantMidiRefreshTime;
    m_Keyboards.clear();
    if (!Midi::IsInitialized()) return;
    // Cleared only once MIDI is ready; until then the forced look is tried again, even without
    // constant refresh.
    m_IsForceMidiRefresh = false;
    Midi::Refresh();
    for (const std::string& name : Midi::DeviceNames()) {
        // Only keyboards that did connect are listed, and OnSceneStartLoading disconnects only if
        // this list has entries.
        if (Midi::Connect(name)) m_Keyboards.push_back(name);
    }
}
