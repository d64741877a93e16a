// A child composes at random: edits, settings, pauses, kills and "Don't save". Each run with --gtest_shuffle --gtest_repeat=N
// draws anew, and plays about three minutes.

#include <random>

#include "engine/device/screen.h"
#include "game/composer/pop_ups/sequencer_settings_pop_up.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/economy/instruments/instrument_selection.h"
#include "tests/composer/composer_test.h"

namespace {
// Each deed starts in the song list and ends there, so they can follow each other in any order.
// The saved song is the yardstick: only Save may change it.
class ComposingChild : public ComposerTest {
protected:
    int Draw(int count) { return int(m_Random() % count); }
    // Between 18 and 92 % of the width and between 2 and 71 % of the height.
    Vector2 Somewhere() { return Screen::Size() * Vector2{0.18f + float(Draw(75)) / 100, float(Draw(70) + 2) / 100}; }

    void Edit() {
        hands.EditTrack(Draw(int(hands.List().ActiveTracks().size())));
        if (Draw(3) == 0) hands.Tap("Play Button", 0);
        // Draw(12) gives 0 to 11 and the loop includes zero, so there are 1 to 12 edits, two in
        // three of them taps.
        for (int edit = Draw(12); edit >= 0; --edit) {
            if (Draw(3) > 0) {
                player.TapAt(Somewhere());
            } else {
                player.Swipe(Somewhere(), Somewhere(), 3);
            }
        }
        hands.BackToList();
    }

    void Set() {
        const char* steppers[] = {"Bars/Plus", "Bars/Minus", "Scale/Plus", "Scale/Minus", "Key/Plus", "Key/Minus", "Beats/Plus"};
        hands.Tap("Song Settings Button");
        for (int tap = Draw(6); tap >= 0; --tap) player.Tap(steppers[Draw(int(std::size(steppers)))]);
        hands.Tap("Song Settings/Pop-up/Window/Close Button", 1);
    }

    void GiveOtherInstrument() {
        hands.TapInRow(0, "Mixer Button");
        hands.TapInRow(0, "Slot/Mixer/Instrument Button");
        const bool isBass = Draw(2) == 0;
        hands.Tap(isBass ? "Bass Card" : "Keys Card");
        InstrumentSelection::Instance()->OnSelectInstrument(isBass ? Bass : Piano);
        player.Wait(1);
    }

    void Save() {
        hands.Tap("Save Button");
        hands.Tap("Replace Button");
        // Saving drops the notes beyond the song's end, which may be left over from when it had
        // more bars.
        saved = Model().SongToItsEnd();
    }

    void DropEdits() {
        player.Tap("Exit Button");
        player.Wait(0.5f);
        // The question comes only for an unsaved song. Without edits, Exit leaves at once.
        if (!hands.List().IsSongSaved()) hands.Tap("Exit Question/Pop-up/Window/Buttons/No Button");
        player.WaitForScreen();
        hands.Enter();
        EXPECT_EQ(Model().Song().songTracksData, saved.songTracksData);
        EXPECT_EQ(*Model().MainData(), saved.songMainData);
    }

    void ComeBackAfterAKill() {
        const bool isInBackground = Draw(2) == 0;
        if (isInBackground) player.Pause();
        // Without a pause to store the song, the game must have done it by itself within this
        // time.
        if (!isInBackground) player.Wait(2.1f);
        // Read before the engine stops. An unsaved song must come back with the notes beyond its
        // end, a saved one is cut there.
        const SequencerSong onDesk = hands.List().IsSongSaved() ? Model().SongToItsEnd() : Model().Song();
        player.StopEngine();
        GoToHub();
        hands.Enter();
        EXPECT_EQ(Model().Song().songTracksData, onDesk.songTracksData);
    }

    SequencerSong saved;

private:
    // Without shuffling GoogleTest's seed is 0, so the draws start from 7 in every plain run. With
    // it, each repeat has another seed.
    std::mt19937 m_Random{static_cast<unsigned>(testing::UnitTest::GetInstance()->random_seed() + 7)};
};
}  // namespace

TEST_F(ComposingChild, LeavesEachStoredSongAsItWasLastSaved) {
    GoToHub();
    InstrumentManager::Instance()->ReceiveAllInstruments();
    saved = SongOf(2, {{Piano, {{0, 17, 4}, {4, 20, 2}, {8, 16, 8}}}, {Bass, {{0, 3, 4}, {16, 6, 4}}}, {Drums, {{0, 0, 2}}}});
    Open(saved);
    // Edit stands here twice, so it is drawn in two of eight cases.
    const std::function<void()> deeds[] = {[&] { Edit(); },
                                           [&] { Edit(); },
                                           [&] { Set(); },
                                           [&] { GiveOtherInstrument(); },
                                           [&] { player.Pause(), player.Resume(), player.Frames(2); },
                                           [&] { ComeBackAfterAKill(); },
                                           [&] { DropEdits(); },
                                           [&] { Save(); }};
    // Stops at the first failure, since later rounds would build on a song that is already wrong.
    for (int round = 0; round < 30 && !HasFailure(); ++round) {
        const int deed = Draw(int(std::size(deeds)));
        SCOPED_TRACE(Join("round ", round, ", deed ", deed));
        deeds[deed]();
        const auto names = Library().GetMySongNames();
        // Beside Tune there may be one more entry at most, the unsaved song that the game keeps by
        // itself.
        ASSERT_TRUE(names[0] == "Tune" && names.size() < 3) << testing::PrintToString(names);
        EXPECT_EQ(Library().UserSongs()[0].WholeSong(), saved);
    }
}
