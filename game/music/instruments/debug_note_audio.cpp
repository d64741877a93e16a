/*
 * Toggles a repeating routine each time the activation key is released. OnCreate switches the
 * component by the tuner's flag, OnFrame watches the key, and m_Repeating tells whether the next
 * release starts or stops the notes.
 */
#include "engine/input/input.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/music/instruments/instrument_manager.h"

// For developers, with the Tuner's debugPuzzleNoteAudioTest: a key starts and stops the puzzle's default note, over and over.
class Debug_NoteAudioTest : public SingletonComponent<Debug_NoteAudioTest> {
public:
    EKey activationKey = EKey::A;
    float intervalSeconds = 0.1f;

protected:
    void OnCreate() override { SetOn(Tuner::Instance()->debugPuzzleNoteAudioTest); }

    void OnFrame() override {
        if (!Input::WasReleased(activationKey)) return;
        if (m_Repeating.IsRunning()) return m_Repeating.Stop();
        m_Repeating = Repeat();
    }

private:
    Routine Repeat() {
        while (true) {
            // Read anew in each round, so the sound follows when another puzzle becomes current.
            const std::string& instrument = GameController::Instance()->currentPuzzleInstrument;
            InstrumentManager::Instance()->PlayNote(instrument, InstrumentManager::GetPuzzleDefaultNote(instrument));
            // At the default of 0.1 this makes about ten notes a second.
            co_await Seconds(intervalSeconds);
        }
    }

    RoutineHandle m_Repeating;
};
COMPONENT(Debug_NoteAudioTest, Component, activationKey, intervalSeconds)
