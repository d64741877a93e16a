/*
 * Plays whole concerts the way a user would, through taps, drags and swipes, and compares what
 * sounds and moves with what the song calls for. A test opens a concert from a song pack or from a
 * song built by SongOf, acts through player, and then reads the stage, the song clock and the bird
 * through Concert(), SongClock() and Solo(). Timing is judged in audio time: the sound log tells
 * when notes were heard and the clock's timeline when they were due. The musicians' mutes, the
 * tempo and the play state carry over from one step of a test to the next, so the order of the
 * steps matters.
 */
#include <ranges>

#include "engine/data/content.h"
#include "engine/device/screen.h"
#include "engine/drawing/animation/animator.h"
#include "engine/drawing/graphics_card.h"
#include "engine/drawing/sprite.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/sound/audio.h"
#include "engine/sound/sound_log.h"
#include "game/concert/band/musician.h"
#include "game/concert/band/npc_stage.h"
#include "game/concert/band/simple_npc_controller.h"
#include "game/concert/band/solo_stage.h"
#include "game/concert/stage/performance_manager.h"
#include "game/concert/stage/performance_play_progress.h"
#include "game/concert/stage/stage_slot_light.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/library/songs/user_song_manager.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/practice/practice_mode_manager.h"
#include "game/progression/statistics/user_analytics_composer_manager.h"
#include "game/ui/behaviours/beat_animation.h"
#include "tests/driver/band.h"
#include "tests/driver/picture_strip.h"
#include "tests/driver/recording.h"
#include "tests/driver/screen_check.h"
#include "tests/driver/song_list_test.h"

using testing::Contains;
using testing::ElementsAre;
using testing::StartsWith;

namespace {
// These three dereference without a check, so they are for use while a concert is open. Asking
// Instance() on each call lets one test open several concerts in turn.
PerformanceManager& Concert() { return *PerformanceManager::Instance(); }
PerformancePlayProgress& SongClock() { return *PerformancePlayProgress::Instance(); }
SoloStage& Solo() { return *Concert().solo; }

// One bar, with a note of each on every beat and on one step of its own.
SequencerSong SongOf(const std::vector<std::string>& instruments) {
    SequencerSong song{{.songLengthBars = 1, .tempo = 120, .scale = NoteScale::MaxCount}, {}};
    for (const std::string& name : instruments) {
        SequencerTrackData& track = song.songTracksData.emplace_back(name, ++song.songMainData.activeTracks, 0.75f);
        // The extra step lies halfway between two beats: track 1 gets step 6, track 2 step 10,
        // track 3 step 14, and track 4 wraps round to step 2. From track 5 on these steps repeat,
        // so they tell at most four tracks apart.
        for (const int step : {0, 4, 8, 12, track.trackNumber * 4 % 16 + 2}) track.AddNote({step, 1, 1});
    }
    return song;
}

class ConcertTest : public SongListTest {
protected:
    // A failed ASSERT leaves only this helper and the test runs on. The musician is found by
    // index, and at() throws when the band is smaller.
    void TapMusician(int track) { ASSERT_TRUE(player.Tap(Concert().Musicians().at(track)->Owner())); }

    void SetTempo(float share) {
        // The button is tapped only while the bar is hidden, because the bar may still be open
        // from an earlier call.
        if (!player.Find("Tempo Bar").IsActive()) ASSERT_TRUE(player.Tap("Tempo Button"));
        player.Drag("Tempo Slider", share);
    }

    // When its columns have begun to sound.
    static std::vector<double> TimesOf(const StageTrack& track, double from) {
        // The notes of a chord share one time, and the set makes one column of them. It also turns
        // the log's newest-first walk into ascending order.
        std::set<double> times;
        for (const HandOver& note : SoundLog::All() | std::views::reverse) {
            // Ends the walk early. This relies on the log being in order of hand-over and on no
            // note being handed over more than a second before it sounds.
            if (note.handedOverAt < from - 1) break;
            const bool isOwn =
                note.owner == track.audioController.InstrumentId() && note.instrument == track.noteController.InstrumentName();
            // Notes handed over ahead of time may still be cancelled or lie in the future, and
            // neither kind has been heard.
            if (isOwn && !note.isCancelled && note.time >= from && note.time <= Audio::Time()) times.insert(note.time);
        }
        return {times.begin(), times.end()};
    }

    // Until the next change, each track has sounded exactly the columns that the one clock has passed.
    void ExpectTogether(float seconds) {
        // Columns before this moment are left out of both lists. The timeline is taken once, so
        // neither tempo nor mutes may change until the comparison is done.
        const double from = Audio::Time() + 0.06;
        const StepTimeline timeline = SongClock().Timeline();
        while (Audio::Time() < from + seconds) {
            player.Stall(0.3);  // less than they look ahead, and it spares frames
            player.Frames();
        }
        for (const StageTrack& track : Concert().Tracks()) {
            std::vector<double> due;
            // Steps count on through the loops, and the remainder finds the column in the grid:
            // with 16 slots, step 35 is column 3 of the third loop. A muted track gets an empty
            // list, so a single note heard from it fails.
            for (int step = timeline.FirstStepFrom(from); timeline.TimeOf(step) <= Audio::Time() - 0.001; ++step) {
                const bool hasNote = track.noteController.GetNumberOfChordNotes(step % SongClock().GridSlotCount()) > 0;
                if (hasNote && !track.audioController.IsMuted()) due.push_back(timeline.TimeOf(step));
            }
            std::vector<double> heard = TimesOf(track, from);
            // Cuts at the same millisecond before now as the loop above, or a column right at the
            // edge could be in one list and not in the other. Pointwise also compares the lengths,
            // so a missing or an extra note fails as well as a late one.
            std::erase_if(heard, [](double time) { return time > Audio::Time() - 0.001; });
            ASSERT_THAT(heard, testing::Pointwise(testing::DoubleNear(1e-6), due)) << track.noteController.InstrumentName();
        }
    }
};

TEST_F(ConcertTest, EveryPacksTracksStayTogetherThroughMutingPausingAndChangesOfTempo) {
    player.GoToHub();
    std::vector<int> packs;
    for (int id = SongData::TutorialSongId + 1; id < 100; ++id) {
        if (SongDataManager::Instance()->GetSongPack(id) || SongDataManager::IsNewCustomSongPack(id)) packs.push_back(id);
    }
    ASSERT_GE(packs.size(), 20u);
    for (const int pack : packs) {
        SCOPED_TRACE(pack);
        OpenConcert(player, pack);
        ASSERT_GE(Concert().Tracks().size(), 2u);
        EXPECT_EQ(SequencerManager::Instance()->Tempo(), SongDataManager::Instance()->GetSongPackTempo(pack));
        ExpectTogether(1);
        // The first musician stays muted through the change of tempo and the pause, and is woken
        // only afterwards. The second check therefore runs with one track silent, the third with
        // it joining a song already under way.
        TapMusician(0);
        SetTempo(0.1f);
        ExpectTogether(1);
        player.Tap("Play Button"), player.Wait(0.23f), player.Tap("Play Button");
        TapMusician(0);
        ExpectTogether(1);
        SetTempo(1);
        // The duration is that of twenty full loops and is worked out after the tempo has changed.
        // Over so long a run, a small error in each loop would add up beyond the tolerance of a
        // millionth of a second.
        ExpectTogether(20 * SongClock().GridSlotCount() * SequencerManager::Instance()->GetGridSlotDuration());
        EXPECT_GT(SongClock().LoopCycleCounter(), 20);
    }
}

TEST_F(ConcertTest, EachStrokeAndEachLightFallsWithinAFrameOfItsNote) {
    OpenConcert(player, SongOf({"Drum_Djembe", "Piano_Upright"}));
    // The concert's order is not the song's here: the djembe was added first, yet it is taken from
    // the back and the piano from the front.
    const StageTrack &piano = Concert().Tracks().front(), &drums = Concert().Tracks().back();
    const Animator& pianist = *Concert().Musicians().at(0)->musician->BeatAnimation().Get<Animator>();
    const StageSlotLight& lamp = player.Find<StageSlotLight>("Lamp B");
    const std::function<void()> changes[] = {
        [] {},
        [] { Concert().SetTempo(77); },
        [&] { TapMusician(0), player.Wait(0.7f), TapMusician(0); },
        [&] { player.Tap("Play Button"), player.Wait(0.3f), player.Tap("Play Button"); },
        [&] { player.Wait(0.13f), player.Stall(0.1); },  // a late frame
    };
    for (const auto& change : changes) {
        change();
        player.Frames(4);
        const double from = Audio::Time();
        std::vector<double> strokes, lights;
        for (int frame = 0; frame < 200; ++frame) {
            // Copies of the values before the frame, so that a change can be put down to the frame
            // just played.
            const auto [state, color] = std::pair(pianist.State(), lamp.colorIndex);
            player.Frames();
            // The return to idle is a change of state too, but no stroke.
            if (pianist.State() != state && pianist.State() != AnimationId("idle")) strokes.push_back(Audio::Time());
            if (lamp.colorIndex != color) lights.push_back(Audio::Time());
        }
        const auto isWithinAFrame = testing::DoubleNear(1.01 * Time::FrameSeconds);
        // The tiny offset leaves out a note exactly at the start, whose stroke would have been
        // shown before the loop began to watch. The extra hundredth of a frame allows for
        // rounding.
        EXPECT_THAT(strokes, testing::Pointwise(isWithinAFrame, TimesOf(piano, from + 1e-6)));
        EXPECT_THAT(lights, testing::Pointwise(isWithinAFrame, TimesOf(drums, from + 1e-6)));
        // Without this, two empty lists would match and the test would pass with a pianist who
        // never moves.
        EXPECT_GE(strokes.size(), 4u);
    }
}

TEST_F(ConcertTest, EightTracksAndAChildDoNotClip) {
    SequencerSong song = Band::BusySong(1, 150);
    for (SequencerTrackData& track : song.songTracksData) track.trackVolume = 1;
    OpenConcert(player, song);
    OpenKeyboard(player);
    SoundRecorder recorder;
    for (int round = 0; round < 3; ++round) {
        // Each finger gets the middle of one of eleven equal strips: on a screen 1100 wide they
        // land at 50, 150 and so on up to 950.
        for (int finger = 0; finger < 10; ++finger) player.Press({Screen::Width() * (finger + 0.5f) / 11, 20}, finger);
        player.Wait(0.3f);
        for (int finger = 0; finger < 10; ++finger) player.Lift(finger);
    }
    const Recording heard = recorder.Take();
    EXPECT_LT(heard.Peak(), 0.999f);
    // Silence would pass the check of the peak, so the recording must also have some loudness.
    EXPECT_GT(heard.Level(), -30);
}

TEST_F(ConcertTest, OfMoreTracksThanPodiumsTheDrumsStay) {
    std::vector<std::string> instruments(9, "Piano_Upright");
    // Both drums go in front of the nine pianos, which makes eleven tracks. Eight are expected to
    // play, so three pianos have to give way. The map sorts by name, hence the order of the
    // expected pairs.
    for (const char* drums : {"Drum_Pop", "Drum_Timpani"}) instruments.insert(instruments.begin(), drums);
    OpenConcert(player, SongOf(instruments));
    std::map<std::string, int> played;
    for (const StageTrack& track : Concert().Tracks()) ++played[track.audioController.InstrumentName()];
    EXPECT_THAT(played,
                ElementsAre(testing::Pair("Drum_Pop", 1), testing::Pair("Drum_Timpani", 1), testing::Pair("Piano_Upright", 6)));
}

TEST_F(ConcertTest, ANewInstrumentIsPlayedByTheAnimalOfItsKind) {
    // Its name is that of a picture that is there.
    player.WriteContent("instruments/stick_bow.json", R"({"instrumentCategory": "Misc", "musician": "Bass",
        "lowestNote": "C4", "highestNote": "C5", "rootNotes": ["C4"], "rootInterval": 12})");
    // The only root note is C4, so this one borrowed sample has to serve the whole range up to C5.
    // Both pieces of content must be written before the concert opens.
    player.WriteContent("instruments/stick_bow/C4.flac", *Content::Read("instruments/Misc_Marimba/C4.flac"));
    OpenConcert(player, SongOf({"stick_bow"}));
    const Object& animal = Concert().Musicians().at(0)->musician->BeatAnimation().Owner();
    EXPECT_EQ(animal.Name(), "Moose");
    EXPECT_EQ(animal.DeepChild("Instrument")->Get<SpriteRenderer>()->sprite, Asset<Sprite>::Load("band/stick_bow"));
    // At 120 beats a minute the bar of four beats lasts two seconds, so several notes fall within
    // the wait.
    EXPECT_TRUE(player.WaitUntil([&] { return animal.Get<Animator>()->State() != AnimationId("idle"); }, 2)) << "it strikes";
}

TEST_F(ConcertTest, DrummersChooseFirstEachCanBeTappedAndASleeperStaysAsleep) {
    const std::vector<std::string> all = {"Piano_Upright", "Drum_Pop",   "Bass_Upright", "Guitar_Rock",
                                          "Misc_Marimba",  "Keytar_Pad", "Synth_Lead_1", "Drum_Timpani"};
    player.SetScreen(720, 540);
    PictureStrip strip(player, "concert_bands");
    for (int size = 1; size <= 8; ++size) {
        // A band of a given size is made of the first instruments in the list, so from one round
        // to the next one player joins.
        OpenConcert(player, SongOf({all.begin(), all.begin() + size}));
        EXPECT_EQ(player.Find("Hint Place/Hint").IsActive(), size == 1);
        ASSERT_EQ(Concert().Musicians().size(), size);
        if (size == 4) {
            std::vector<std::string> places;
            for (const auto& podium : Concert().Musicians()) places.push_back(podium->Owner().Parent()->Name());
            EXPECT_THAT(places, ElementsAre("Place C", "Place B", "Place D", "Place A"));
        }
        // The picture is taken before the taps, which leave the whole band muted.
        player.Wait(0.6f);
        strip.Add();
        for (int track = 0; track < size; ++track) {
            TapMusician(track);
            EXPECT_TRUE(Concert().Musicians()[track]->musician->IsMuted()) << track << " of " << size;
        }
    }
    EXPECT_THAT(analytics.events.back(), StartsWith("PerformanceNpcTap"));
    // The last round has muted all eight musicians. Starting the song from its beginning must not
    // wake them, which is checked by silence in the recording and by the first one's animation.
    player.Tap("Stop Button"), player.Tap("Play Button");
    EXPECT_LT(SongClock().CurrentGridSlot(), 1);
    player.Wait(0.3f);
    SoundRecorder recorder;
    player.Wait(0.6f);
    EXPECT_LT(recorder.Take().Peak(), 1e-3);
    EXPECT_EQ(Concert().Musicians()[0]->musician->BeatAnimation().Get<Animator>()->State(), AnimationId("asleep"));
}

TEST_F(ConcertTest, TheTempoSliderGoesWhenItIsLeftAlone) {
    OpenConcert(player, 2);
    SetTempo(1);
    EXPECT_EQ(SequencerManager::Instance()->Tempo(), 185);
    ExpectSoundAtEveryShape(player, "concert_tempo", {"Small Play Button"});  // it waits beyond the edge for the keyboard
    // The finger rests on the slider for 3.5 seconds, longer than the bar stays by itself. It is
    // still there 2.8 seconds after the lift and gone after 3.1, so the delay of about three
    // seconds has to count from the lift.
    player.Press(player.PixelOf("Tempo Slider"));
    player.Wait(3.5f);
    player.Lift();
    player.Wait(2.8f);
    EXPECT_TRUE(player.Find("Tempo Bar").IsActive());
    player.Wait(0.3f);
    EXPECT_FALSE(player.Find("Tempo Bar").IsActive());

    ASSERT_TRUE(player.Tap("Song Info Button"));
    player.Wait(0.6f);
    ExpectSoundAtEveryShape(player, "concert_info");
}

TEST_F(ConcertTest, TheBirdTurnsWithEachBarJumpsAndDancesOneSwipeAfterTheOther) {
    using enum SoloStage::EState;
    OpenConcert(player, SongOf({"Bass_Pop"}));
    const auto facing = [] { return Solo().facing->LocalRotation().Angles().y; };
    // A bar lasts two seconds at this tempo, so the two readings, at 1.9 and 2.1 seconds, stand on
    // either side of the bar line.
    player.Wait(1.9f);
    const float before = facing();
    player.Wait(0.2f);
    EXPECT_NE(facing(), before);

    ASSERT_TRUE(player.Tap("Solo"));
    EXPECT_TRUE(player.WaitUntil([] { return Solo().soloJumpParent->LocalPosition().y > 2; }, 0.3f));
    EXPECT_TRUE(player.WaitUntil([] { return Solo().State() == BandPlay; }, 0.5f));
    EXPECT_THAT(analytics.events, Contains(StartsWith("PerformanceSoloJumpTap")));

    player.Tap("Play Button");
    // Taken once, so that the swipes start from the same pixel even if a dance moves the bird.
    const Vector2 bird = player.PixelOf("Solo");
    const auto dances = [&](const char* clip) {
        return player.WaitUntil([&] { return Solo().myAnimator->State() == AnimationId(clip); }, 1.3f);
    };
    // The second swipe comes without waiting for the first dance. The check below looks for the
    // shuffle first and for the flip only after it, so it needs both, in the order of the swipes.
    player.Swipe(bird, bird + Vector2{-150, 0});
    player.Swipe(bird, bird + Vector2{0, 150});
    EXPECT_TRUE(dances("side_shuffle_left") && dances("back_flip"));
    // Comes while the first flip has only just begun. Idle is awaited in between, so that the next
    // check isn't met by the flip already under way, and Idle a second later shows that no further
    // dance was waiting.
    player.Swipe(bird, bird + Vector2{0, 150});
    EXPECT_TRUE(player.WaitUntil([] { return Solo().State() == Idle; }, 1));
    EXPECT_TRUE(dances("back_flip"));
    player.Wait(1);
    EXPECT_EQ(Solo().State(), Idle);
}

TEST_F(ConcertTest, APacksFirstVisitOpensWithItsBandAndOnlyThatOne) {
    player.GoToHub();
    // Takes the way through the hub and returns the screen it leads to, which is the concert on
    // the first visit and the map on later ones.
    const auto openPack = [&] {
        OpenIsland();
        Select(2);
        EXPECT_TRUE(player.Tap("Puzzles Button"));
        EXPECT_TRUE(player.WaitUntil([] { return !SceneLauncher::IsHub(); }, 5));
        return player.WaitForScreen();
    };
    ASSERT_EQ(openPack(), ESceneType::Concert);
    player.Wait(1);
    ExpectSoundAtEveryShape(player, "concert_intro");
    EXPECT_EQ(Solo().State(), SoloStage::EState::Audience);
    EXPECT_FALSE(player.Find("To Map Button").IsActive());

    ASSERT_TRUE(player.WaitUntil([] { return Solo().State() == SoloStage::EState::Walk; }));
    EXPECT_NEAR(SongClock().SongProgressValue(), 0.53, 0.03);
    player.Wait(3.1f);
    EXPECT_EQ(Solo().State(), SoloStage::EState::BandPlay);
    // The tap itself must land, as TapMusician asserts, but during the visit's intro it leaves the
    // musician awake.
    TapMusician(0);
    EXPECT_FALSE(Concert().Musicians()[0]->musician->IsMuted());
    ExpectSoundAtEveryShape(player, "concert_intro_end");

    ASSERT_TRUE(player.Tap("To Map Button"));
    ASSERT_EQ(player.WaitForScreen(), ESceneType::MapUniversal);
    EXPECT_TRUE(SaveManager::Instance()->IsSongPackPerformanceIntro(2, GameController::Instance()->mapSongDifficulty,
                                                                    ESongMode::Extreme));
    // The second visit follows a restart, so the intro has to be remembered in the save and not
    // merely in memory.
    player.RestartGame();
    player.GoToHub();
    EXPECT_EQ(openPack(), ESceneType::MapUniversal);
}

TEST_F(ConcertTest, TheSongGoesOnIntoTheComposer) {
    const auto compose = [&] {
        // Counted before the tap, since the concert is left behind when the composer opens. There
        // only tracks with notes are compared, because the composer may hold empty ones.
        const size_t musicians = Concert().Tracks().size();
        ASSERT_TRUE(player.Tap("Composer Button"));
        ASSERT_EQ(player.WaitForScreen(), ESceneType::Sequencer);
        EXPECT_EQ(
            std::ranges::count_if(SequencerManager::Instance()->Tracks(), [](auto* track) { return !track->Notes().empty(); }),
            musicians);
    };
    SequencerSong waltz = SongOf({"Drum_Pop", "Bass_Pop", "Misc_Marimba"});
    waltz.songMainData.timeSignature = ETimeSignature::ThreeByFour;
    waltz.songMainData.songLengthBars = 4;
    waltz.songTracksData[1].SetNotes({});
    OpenConcert(player, waltz);
    // Three beats of four steps make 12 slots a bar, and four bars make 48. The track whose notes
    // were cleared gets no musician, which leaves two of three.
    EXPECT_EQ(SongClock().GridSlotCount(), 48);
    EXPECT_EQ(Concert().Tracks().size(), 2u);
    compose();
    EXPECT_EQ(SequencerManager::Instance()->GetCurrentSongName(), "Gig");

    for (const int pack : {2, 14}) {
        OpenConcert(player, pack);
        EXPECT_FALSE(player.Find("Song/Composer Button").IsActive());
        // A star on the level whose number equals the pack's level count has to bring the button
        // back. The pack is opened anew before the button is looked for.
        SaveManager::Instance()->SaveLevelStars(SongDataManager::Instance()->GetSongPackLevelCount(pack), 1);
        OpenConcert(player, pack);
        compose();
        EXPECT_THAT(SequencerManager::Instance()->GetCurrentSongName(),
                    StartsWith(SongDataManager::Instance()->GetSongPackName(pack) + " ("));
    }

    player.GoToHub();
    PracticeModeManager::Instance()->CreatePracticeTracks();
    // The tracks are made over several frames, and the performance needs them finished.
    ASSERT_TRUE(player.WaitUntil([] { return !PracticeModeManager::Instance()->IsCreatingTracks(); }));
    GUIController::Instance()->PracticeModePerformance();
    ASSERT_EQ(player.WaitForScreen(), ESceneType::Concert);
    ASSERT_FALSE(Concert().Tracks().empty());
    ExpectTogether(2);
    compose();
    EXPECT_TRUE(SequencerManager::Instance()->IsPracticeSong());
}

TEST_F(ConcertTest, TheRockMapAndItsConcertShareOneCrowd) {
    player.GoToHub();
    const int pack = SongDataManager::Instance()->GetFirstSongPack(EWorldType::Rock);
    // The second round shows that the crowd survives being used by both scenes in turn.
    for (int round = 0; round < 2; ++round) {
        OpenConcert(player, pack);
        EXPECT_GE(player.Find("Front Row").Children().size(), 15u);
        player.GoTo(ESceneType::MapRock);
        EXPECT_GE(player.Find("Fans").Children().size(), 20u);
    }
}

TEST_F(ConcertTest, VisitsNotesAndOwnKeysAreCountedOnTheDevice) {
    SequencerSong song = SongOf({"Bass_Pop"});
    for (int visit = 0; visit < 2; ++visit) OpenConcert(player, song);
    OpenKeyboard(player);
    for (const char* instrument : {"Piano_Upright", "Drum_Pop", "Drum_Pop"}) {
        Concert().ChangeVirtualPianoInstrument(instrument);
        player.TapAt({20, 20});
    }
    UserSongManager::Instance()->UpdateMySong("Second", song);
    song.songMainData.SetScale(ScaleType::Minor, Note::C1_Sharp);
    UserSongManager::Instance()->UpdateMySong("Third", song);
    ASSERT_TRUE(player.Tap("Exit Button"));
    EXPECT_EQ(player.WaitForScreen(), ESceneType::Hub);

    // The counts are read after a restart, so they must come from what was stored. Two visits
    // count as one participation, since notes were played in only one of them.
    player.RestartGame();
    EXPECT_EQ(UserAnalyticsConcertManager::Instance()->GetConcertsVisitedCount(), 2);
    EXPECT_EQ(UserAnalyticsConcertManager::Instance()->GetConcertsParticipatedCount(), 1);
    EXPECT_EQ(SaveManager::Instance()->FetchData("AnalyticsConcertParticipateInstruments"),
              R"({"array":[{"instrumentName":"Drum_Pop","notesPlayed":2},{"instrumentName":"Piano_Upright","notesPlayed":1}]})");
    std::vector<std::string> keys;
    for (const auto& entry : UserAnalyticsComposerManager::Instance()->GetMySongKeyScale())
        keys.push_back(Join(entry.KeyScaleDescription(), " ", entry.counter));
    // The counts add up to three songs: Third alone has the minor key, while Second shares C Major
    // with the song that the concert was opened on.
    EXPECT_THAT(keys, ElementsAre("C#/Db Minor 1", "C Major 2"));
}

TEST_F(ConcertTest, StageAndKeyboardsFitEveryScreenAndTheBudgetOfPictureMemory) {
    const std::vector<std::string> slidAway = {"Song", "Transport", "Hint Place",
                                               "Piano Keys"};  // the last runs on to both sides
    // Looked up by screen width with at(), which throws for a width without an entry, so a new
    // shape in ScreenShapes needs a world here.
    const std::map<int, EWorldType> worlds = {{720, EWorldType::Natural}, {960, EWorldType::Classic}, {1200, EWorldType::Rock}};
    player.GoToHub();
    for (const auto [width, height] : ScreenShapes) {
        player.SetScreen(width, height);
        OpenConcert(player, SongDataManager::Instance()->GetFirstSongPack(worlds.at(width)));
        player.Wait(1);
        ExpectSoundScreen(player, "concert", {"Small Play Button"});  // it waits beyond the edge for the keyboard
        OpenKeyboard(player);
        if (width == 960) player.Tap("Key Colors Button");
        // Takes every second of eleven strips: at a width of 1100 the fingers rest at 50, 250 and
        // 450. They stay down while the keys change to pads, so both pictures show pressed ones.
        for (int finger = 1; finger <= 3; ++finger)
            player.Press({static_cast<float>(width) * (finger * 2 - 1.5f) / 11, 20}, finger);
        player.Wait(0.3f);
        ExpectSoundScreen(player, "concert_piano", slidAway);
        Concert().ChangeVirtualPianoInstrument("Drum_Pop");
        player.Tap("Mixer Button");
        player.Wait(0.3f);
        ExpectSoundScreen(player, "concert_pads", slidAway);
        for (int finger = 1; finger <= 3; ++finger) player.Lift(finger);
    }

    PictureStrip strip(player, "concert_worlds");
    for (const EWorldType world : {EWorldType::Pop, EWorldType::Electronic}) {
        OpenConcert(player, SongDataManager::Instance()->GetFirstSongPack(world));
        player.Wait(1);
        strip.Add();
    }
    player.SetScreen(2400, 1080);
    OpenConcert(player, Band::BusySong(1, 120));
    player.Wait(0.6f);
    player.Picture("concert_eight");
    OpenKeyboard(player);
    // A frame is really drawn with the keyboard open, so that its pictures count towards the
    // memory measured next. The limit is exclusive: 56 million bytes already fail.
    player.Frames(1, Engine::EPicture::Draw);
    EXPECT_LT(GraphicsCard::LoadedBytes() / 1'000'000, 56);
}

TEST_F(EngineTest, ASimpleMusicianWithoutAnEntryTakesTheUsualSizeAndStaysInPlace) {
    player.LoadObjects(R"([{"name": "Npc", "children": [{"name": "Box"}], "SimpleNpcController": {
        "characterParentContent": "Npc", "characterContainer": "Npc/Box", "characterOffset": [
            {"instrument": "Max", "npcScale": 2, "objectHeight": 7, "offset": [9, 9]}, {"instrument": "Bass_Pop", "npcScale": 3, "offset": [1, 0]}]}}])");
    SimpleNpcController& npc = player.Find<SimpleNpcController>("Npc");
    // Drum_Pop has no entry, so scale 2 and height 7 come from the entry Max, but its offset of 9
    // must not be applied. Bass_Pop has its own entry, which gives scale 3 and moves the container
    // by 1.
    npc.SetupCharacter(EWorldType::Pop, "Drum_Pop");
    EXPECT_TRUE(npc.Owner().LocalScale().x == 2 && npc.GetObjectHeight() == 7 && npc.characterContainer->LocalPosition().x == 0);
    npc.SetupCharacter(EWorldType::Pop, "Bass_Pop");
    EXPECT_TRUE(npc.Owner().LocalScale().x == 3 && npc.characterContainer->LocalPosition().x == 1);
}
}  // namespace
