/*
 * Plays and schedules notes through the instrument manager and checks what reaches the sound log,
 * the mixer, the save data and the screen. A test sets the scale, scene or level on shared
 * singletons, starts notes, then lets the player driver advance frames or audio time before it
 * looks at the outcome. Frames matter because scheduling, scene changes and fades take effect over
 * time, while the log can be read straight after a call. The expected numbers rest on the content
 * files, so a change to an instrument's range can fail tests here.
 */
#include "tests/driver/instrument_test.h"
#include "game/types/instrument_type.h"

#include <map>

#include "engine/data/content.h"
#include "engine/sound/sound_log.h"
#include "game/core/assets/cache_puzzle_effects.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/economy/instruments/shop_item_utils.h"
#include "game/music/instruments/instrument.h"
#include "game/music/song/sequencer_manager.h"
#include "game/music/song/song_json.h"
#include "game/music/theory/note_manager.h"
#include "game/progression/profile/profile_manager.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/ui/behaviours/single_scale.h"
#include "tests/driver/bare_builder.h"

using testing::ElementsAre;
using testing::FloatEq;

// Counts the calls that a sounding note makes on its block instead of drawing anything, so a test
// can tell how many notes reached it.
struct ShiningBlock : NoteObject {
    int shines = 0;
    void HighlightSprite() override { ++shines; }
};
COMPONENT(ShiningBlock, NoteObject)

namespace {

constexpr std::string_view Piano = "Piano_Upright", Bass = "Bass_Pop", Synth = "Synth_Lead_1";

// Reads one member of each logged note, in log order, through a pointer to member. The whole log
// is read each time, so notes from earlier in the same test are included. Entries follow later
// changes: a new master volume shows up in them and cancelled notes are gone.
template <class T>
std::vector<T> Logged(T HandOver::*field) {
    std::vector<T> values;
    for (const HandOver& note : SoundLog::Notes()) values.push_back(note.*field);
    return values;
}

TEST_F(InstrumentTest, RangesAndDefaultNotesAreThoseThatTheSongsCountOn) {
    // These lowest notes are written out by hand because the loop further down compares the
    // manager only with the instrument data and would still pass if both moved together. Songs
    // store rows, not notes, so another row 0 would shift what they play.
    const std::map<std::string_view, Note> storedSongsCountFrom{
        {"Piano_Upright", Note::C3}, {"Misc_Marimba", Note::C3}, {"Guitar_Acoustic", Note::C2}, {"Guitar_Rock", Note::C2},
        {"Synth_Lead_1", Note::C3},  {"Keytar_Pad", Note::C3},   {"Bass_Pop", Note::C1},        {"Bass_Upright", Note::C1},
        {"Synth_Bass_1", Note::C1},  {"Drum_Djembe", Note::C1},  {"Drum_Timpani", Note::C1},    {"Drum_Machine_1", Note::C1},
        {"Drum_Pop", Note::C1}};
    for (const auto& [name, lowest] : storedSongsCountFrom) EXPECT_EQ(Instruments().GetNote(name, 0), lowest) << name;
    for (const InstrumentData& data : InstrumentData::All()) {
        const std::string& name = data.instrumentID;
        if (name == "Special_Joker_Notes") continue;
        SCOPED_TRACE(name);
        // A drum kit lists its own notes, so its range is the first and last of that list; the
        // others give a lowest and a highest note.
        const auto& [lowest, highest] = data.drums.empty() ? std::pair(data.lowestNote, data.highestNote)
                                                           : std::pair(data.drums.front().note, data.drums.back().note);
        EXPECT_EQ(Instruments().GetNote(name, 0), lowest);
        EXPECT_EQ(Instruments().GetNote(name, Instruments().GetNoteCount(name) - 1), highest);
        EXPECT_EQ(Instruments().FindInstrumentDefaultOctaveNote(name, true), Instruments().GetPuzzleDefaultNote(name));
    }
    // The names of the enum values double as instrument IDs, so a value without a matching
    // instrument fails here.
    for (const auto type : Enum::Values<EInstrumentType>()) EXPECT_TRUE(Instruments().IsAvailable(Enum::Name(type)));
    EXPECT_EQ(Instruments().GetNoteCount("Special_Joker_Notes"), 6);
}

// The files must be written before the engine starts, since the instruments are read then; SetUp
// runs again to prepare the restarted engine.
TEST_F(InstrumentTest, ANewFileIsANewInstrument) {
    player.WriteContent("instruments/Flute.json", R"({"instrumentCategory": "Misc", "worldType": "Pop", "musician": "Bass",
        "lowestNote": "B3", "highestNote": "C4_Sharp", "rootNotes": ["C4"]})");
    player.WriteContent("instruments/Flute/C4.flac", *Content::Read("instruments/Misc_Marimba/C4.flac"));
    player.StartEngine();
    SetUp();

    // In the starting scale the range B3 to C4_Sharp leaves two rows, B3 as 0 and C4 as 1. Row 2
    // has no note, so reading the song drops it and keeps row 1.
    const auto song = SongJson::Read(R"({"songLengthBars":1,"tempo":90})", R"([{"instrumentName":"Flute","trackNumber":1,
        "noteGridX":[0,1],"noteGridY":[1,2],"noteLengthSteps":[1,1]}])");
    EXPECT_THAT(song->songTracksData.at(0).noteGridY, ElementsAre(1));
    EXPECT_TRUE(Instruments().PlayNote("Flute", 0, 4));
    EXPECT_EQ(InstrumentManager::GetWorldTypeFromInstruments("Flute"), EWorldType::Pop);
    EXPECT_EQ(ShopItemUtils::GetShopItems(EInstrumentCategory::Misc).back().instrumentID, "Flute");
}

TEST_F(InstrumentTest, RowsFollowTheKeyExceptOnDrums) {
    NoteManager::Instance()->SetCurrentScaleKey(ScaleType::Major, Note::D1);
    NoteManager::Instance()->UpdateCurrentScaleNotes();
    SceneLauncher::OnStartLoading().Raise(ESceneType::MapElectronic);

    // D major has C sharp but no C, so the first row moves up from C3 to the next note of the
    // scale. One row past the last gives Z, and a note outside the scale has row -1.
    EXPECT_EQ(Instruments().GetNote(Piano, 0), Note::C3_Sharp);
    EXPECT_EQ(Instruments().GetNote(Piano, Instruments().GetNoteCount(Piano)), Note::Z);
    EXPECT_EQ(Instruments().GetNoteGridY(Piano, Note::C4), -1);
    // Transposed rows go on counting past the top: D3 is row 1 and each octave adds 7, so D7 is 1
    // + 4 * 7 = 29. Below the first row there is no such counting, only -1.
    EXPECT_EQ(Instruments().GetTransposedNoteGridY(Piano, Note::D7), 29);  // above its range
    EXPECT_EQ(Instruments().GetTransposedNoteGridY(Piano, Note::B2), -1);
    EXPECT_EQ(Instruments().FindInstrumentDefaultOctaveNote(Piano, true), Note::D4);
    // F1 is not in D major, which shows that the kit keeps its own list of notes whatever the key.
    EXPECT_EQ(Instruments().GetNote("Drum_Pop", 3), Note::F1);
    EXPECT_EQ(Instruments().MaxGridSlotsCountY(), Instruments().GetNoteCount("Guitar_Rock"));
}

TEST_F(InstrumentTest, PuzzlesAreLiftedIntoItsRange) {
    // Each entry holds a note, the lift in force and the expected answer. 0 means that the lift in
    // force already fits, as G2 raised by 1 is G3. Otherwise the answer counts from the note
    // itself and not on top of the current lift: G1 raised by 1 is G2, still below C3, so the
    // answer is 2, which gives G3.
    const std::tuple<Note, int, int> lifts[] = {{Note::C4, 1, 0}, {Note::Z, 1, 0},   {Note::G2, 0, 1}, {Note::G2, 1, 0},
                                                {Note::G1, 1, 2}, {Note::G7, 0, -1}, {Note::G7, -1, 0}};
    for (const auto& [note, current, lift] : lifts) {
        EXPECT_EQ(Instruments().CalculatePuzzleOctaveLift(Piano, note, current), lift) << Enum::Name(note) << " " << current;
    }

    GameController& game = *GameController::Instance();
    game.isMapLevelSelected = true;
    game.currentPuzzleOctaveLift = 1;
    // One octave above G7 lies beyond C8, the highest note, so the note stays as it is.
    EXPECT_EQ(Instruments().GetOctaveFixedNote(Piano, Note::G7), Note::G7);
    EXPECT_EQ(Instruments().GetOctaveFixedNote("Drum_Pop", Note::F1), Note::F1);
    EXPECT_FALSE(Instruments().PlayNote(Bass, Note::Z));
    NotePlay& key = *Instruments().PlayNote(Piano, Note::G2, 100);
    EXPECT_THAT(Logged(&HandOver::note), ElementsAre(ToInt(Note::G3)));
    // The voice sounds G3 but belongs to the key G2. Fading out has to find it by the key that was
    // pressed, not by the lifted note.
    key.isVirtualInstrumentNote = true;
    key.virtualInstrumentNote = Note::G2;
    Instruments().FadeOutVirtualInstrumentNote(Piano, Note::G2, 0);
    EXPECT_TRUE(key.IsFadingOut());

    Instruments().PlayPianoJokerNote(1);
    EXPECT_THAT(Logged(&HandOver::instrument), ElementsAre(Piano, "Special_Joker_Notes")) << "the joker is never lifted";

    game.currentLevelType = ELevelType::RiverMelody;
    // The lift of 1 is still set, yet this level type leaves the note alone.
    EXPECT_EQ(Instruments().GetOctaveFixedNote(Piano, Note::G2), Note::G2);
}

TEST_F(InstrumentTest, ABandBelongsToAWorld) {
    // The first two bands differ only in their third member, so that one decides between Rock and
    // Pop. The last band has no ordinary instrument, only the joker and a name that no instrument
    // has, and still gets a world.
    const std::pair<std::vector<std::string>, EWorldType> bands[] = {{{"Drum_Pop", "Bass_Pop", "Guitar_Rock"}, EWorldType::Rock},
                                                                     {{"Drum_Pop", "Bass_Pop", "Piano_Upright"}, EWorldType::Pop},
                                                                     {{"Drum_Timpani", "Synth_Lead_1"}, EWorldType::Electronic},
                                                                     {{"Misc_Marimba"}, EWorldType::Natural},
                                                                     {{"Special_Joker_Notes", "Kazoo"}, EWorldType::Electronic}};
    for (const auto& [band, world] : bands) EXPECT_EQ(InstrumentManager::GetWorldTypeFromInstruments(band), world) << band[0];
}

TEST_F(InstrumentTest, TheNotesOfATouchedChordAreSofterThanASingleOne) {
    // Three notes asked for at 0.5 are each logged at 0.3, so a chord of three plays at 0.6 of its
    // volume.
    Instruments().PlayMultiple(Piano, NoteGroup{{Note::C4, Note::E4, Note::G4}}, 4, 0.5f, 1);
    EXPECT_THAT(Logged(&HandOver::volume), ElementsAre(FloatEq(0.3f), FloatEq(0.3f), FloatEq(0.3f)));
}

TEST_F(InstrumentTest, EachTrackBalancesAndSetsTheVolumeOfItsOwnNotes) {
    const double time = Audio::Time() + 0.3;
    // The first two notes share track 1 and count as one chord despite the tiny gap, so each drops
    // to 0.8. The third is alone on track 2 and keeps 1, although it sounds at practically the
    // same moment.
    Schedule(Piano, Note::C4, time, 4, 0, 1);
    Schedule(Piano, Note::E4, time + 1e-7, 4, 0, 1);  // as sums of floats differ
    Schedule(Piano, Note::G4, time + 2e-7, 4, 0, 2);
    EXPECT_THAT(Logged(&HandOver::volume), ElementsAre(FloatEq(0.8f), FloatEq(0.8f), 1));
    // The master volume also reaches notes that are already scheduled, and multiplies the chord's
    // balance: 0.8 * 0.5 = 0.4. Track 2 is untouched.
    Instruments().SetMasterVolume(Piano, 1, 0.5f);
    EXPECT_THAT(Logged(&HandOver::volume), ElementsAre(FloatEq(0.4f), FloatEq(0.4f), 1));
}

TEST_F(InstrumentTest, ANoteEndsAfterItsLengthAlsoWhenItsTrackIsSilent) {
    // The note starts at 0.2 and lasts until 1.2, so it must still be there at 1.15 and be gone by
    // 1.6. The second round, at volume 0, shows that silence does not shorten it.
    for (const float volume : {1.f, 0.f}) {
        Instruments().ScheduleNote(Synth, {.time = Audio::Time() + 0.2, .noteLength = 8, .volume = volume});  // a second, at 120
        player.Wait(1.15f);
        EXPECT_TRUE(Instruments().IsScheduled(Synth));
        player.Wait(0.45f);
        EXPECT_FALSE(Instruments().IsScheduled(Synth));
    }
}

TEST_F(InstrumentTest, ANoteCutsTheOneBeforeButNoHeldKeyAndNoOtherTrack) {
    const auto voices = [] { return Instruments().GetInstrument(Bass)->Owner().GetAllInChildren<NotePlay>(); };
    // A length of 100 steps is 12.5 seconds at 120, so within the half second of this test a voice
    // stops only if another one cuts it.
    Instruments().PlayNote(Bass, Note::C1, 100)->isVirtualInstrumentNote = true;
    Instruments().PlayNote(Bass, Note::C2, 100);
    Schedule(Bass, Note::C3, Audio::Time() + 0.1, 100, 0, 1);
    Schedule(Bass, Note::E3, Audio::Time() + 0.1, 100, 0, 2);
    Schedule(Bass, Note::G3, Audio::Time() + 0.2, 100, 1, 1);
    player.Wait(0.5f);
    std::vector<bool> isPlaying;
    for (const NotePlay* voice : voices()) isPlaying.push_back(voice->IsPlaying());
    // Only C3 is cut, by G3 on the same track 0.1 seconds later. The held C1, the directly played
    // C2 and E3 on track 2 sound on.
    EXPECT_THAT(isPlaying, ElementsAre(true, true, false, true, true));
}

TEST_F(InstrumentTest, ATempoChangeKeepsTheColumnThatSoundsNext) {
    // The steps fall in columns 15, 0 and 1 of a 16-step loop. The next to sound is column 15, so
    // the one to keep has to be chosen by time; choosing the lowest column would keep the wrong
    // note.
    for (const int step : {15, 16, 17}) Schedule(Synth, Note::C4, Audio::Time() + step * 0.02, 1, step % 16);
    Instruments().DisableScheduled(Synth, true);
    EXPECT_THAT(Logged(&HandOver::time), ElementsAre(testing::DoubleEq(Audio::Time() + 0.3)));
    Instruments().DisableScheduled(Synth);
    player.Wait(0.1f);
    EXPECT_FALSE(Instruments().IsScheduled(Synth));  // nor does a cancelled loop go on
}

TEST_F(InstrumentTest, ABlockLightsUpInTheFrameInWhichItsNoteBegins) {
    Object &block = Object::Create("Block"), &gone = Object::Create("Gone");
    const double time = Audio::Time() + 0.41;
    Instruments().ScheduleNote(Piano, {.time = time, .noteLength = 4, .playEffectTransform = &block});
    Instruments().ScheduleNote(Piano, {.gridY = 2, .time = time, .noteLength = 4, .playEffectTransform = &gone});
    // The block disappears before its note is due, so that note must neither touch it nor show an
    // effect. That is why only one effect is counted at the end.
    gone.Destroy();
    // A long stall checks that the effect follows the audio clock; counting frames would show it
    // late.
    player.Stall(0.3);
    const auto shown = [] { return CachePuzzleEffects::Instance()->ShownCount(EffectType::Notes); };
    while (shown() == 0 && Audio::Time() < time + 1) player.Frames();
    // Centre and tolerance are both half a frame, so the accepted span runs from the note's start
    // to one frame after it.
    EXPECT_NEAR(Audio::Time(), time + Time::FrameSeconds / 2, Time::FrameSeconds / 2);
    EXPECT_EQ(shown(), 1);
}

TEST_F(InstrumentTest, ANoteMakesItsBlockJumpAndShineAndCountsForTheProfile) {
    // Gives three digits: plays in puzzles, in the composer and in performances. The pause action
    // has to come first, as it brings the counts into the save data.
    const auto counts = [] {
        ProfileManager::Instance()->OnPausedAction();
        const SaveManager& save = *SaveManager::Instance();
        return Join(save.GetProfileDataSongCategoryNotePlayPuzzles(EWorldType::Pop),
                    save.GetProfileDataSongCategoryNotePlayComposer(EWorldType::Rock),
                    save.GetProfileDataSongCategoryNotePlayPerformance(EWorldType::Pop));
    };
    GameController::Instance()->currentWorldType = EWorldType::Pop;
    BareBuilder& puzzle = BareBuilder::Make();
    SequencerManager::Instance()->importedSongWorldType = EWorldType::Rock;
    Object& object = Object::Create("Block");
    const auto& block = object.AddComponent<ShiningBlock>();
    const SingleScale& jump = Object::Create("Body", &object).AddComponent<SingleScale>();

    using enum ESceneType;
    // The counts add up from case to case, so each string includes the earlier ones. A puzzle
    // counts once started and the composer only for an imported song, under that song's world; the
    // concert counts without either flag and the hub not at all.
    const std::tuple<ESceneType, bool, const char*> cases[] = {{Puzzle, false, "000"},    {Puzzle, true, "100"},
                                                               {Sequencer, false, "100"}, {Sequencer, true, "110"},
                                                               {Concert, false, "111"},   {Hub, true, "111"}};
    for (const auto& [scene, isStartedOrImported, counted] : cases) {
        SceneLauncher::Instance()->currentSceneType = scene;
        puzzle.m_IsPuzzleStarted = SequencerManager::Instance()->isImportedSong = isStartedOrImported;
        Instruments().ScheduleNote(Piano, {.time = Audio::Time() + 0.01, .noteLength = 4, .playEffectTransform = &object});
        player.Frames();
        EXPECT_EQ(counts(), counted) << Enum::Name(scene);
    }
    // One shine for each of the six cases: a block reacts also where the play is not counted.
    EXPECT_EQ(block.shines, 6);
    EXPECT_TRUE(jump.IsScaling());
}

TEST_F(InstrumentTest, ASceneSwitchSilencesAllUntilTheNextScreenEnablesItsOwn) {
    const NotePlay* voice = Instruments().PlayNote(Piano, Note::C4, 100);
    // Switching off takes hold later than the call, so switching on again within the same frame
    // must leave the voice running.
    Instruments().EnableAudioSources(Piano, false);
    Instruments().EnableAudioSources(Piano, true);
    player.Frames(3);
    EXPECT_TRUE(voice->IsPlaying()) << "off and on in one frame";

    // Moves the counter on, so that the 1 expected at the end proves that the scene switch has
    // reset it.
    Instruments().GetNextInstrumentId();
    Schedule(Piano, Note::D4, Audio::Time() + 1);
    Instruments().SetAllMuted(true);
    EXPECT_FALSE(Instruments().PlayNote(Piano, Note::C4));
    SceneLauncher::OnStartLoading().Raise(ESceneType::Hub);
    player.Frames();
    SceneLauncher::OnFinishLoading().Raise();
    EXPECT_FALSE(Instruments().IsScheduled(Piano));
    EXPECT_FALSE(Instruments().PlayNote(Piano, Note::C4));

    // Enabling the instrument is enough to hear it again; nothing here takes back the earlier
    // SetAllMuted(true).
    Instruments().EnableAudioSources(Piano, true);
    EXPECT_TRUE(Instruments().PlayNote(Piano, Note::C4));
    // C2 is below the piano's range and no instrument is called Kazoo; both give a null result
    // instead of a voice.
    EXPECT_FALSE(Instruments().PlayNote(Piano, Note::C2));
    EXPECT_FALSE(Instruments().PlayNote("Kazoo", Note::C4));
    EXPECT_EQ(Instruments().GetNextInstrumentId(), 1);
}

TEST_F(InstrumentTest, AllButTheJokerAreGivenOnce) {
    SaveManager::Instance()->Initialize();
    // The result tells whether anything was handed out, so the second call, with nothing left to
    // give, returns false.
    EXPECT_TRUE(Instruments().ReceiveAllInstruments());
    EXPECT_TRUE(SaveManager::Instance()->IsInstrumentPurchased("Keytar_Pad"));
    EXPECT_FALSE(SaveManager::Instance()->IsInstrumentPurchased("Special_Joker_Notes"));
    EXPECT_FALSE(Instruments().ReceiveAllInstruments());
}

TEST_F(InstrumentTest, AGroupThatHasFadedOutComesBackToRest) {
    Instruments().SoundFadeOut(Piano, 0);
    std::vector<float> volumes;
    // The frame runs before the volume is read, so entry 1 is the state after two frames. It must
    // lie between loud and silent, which shows that the group fades gradually even when given 0.
    for (int frame = 0; frame < 12; ++frame) player.Frames(), volumes.push_back(AudioMixer::Volume("volumePianoUpright").value());
    EXPECT_THAT(volumes[1], testing::AllOf(testing::Lt(-10), testing::Gt(-70)));
    EXPECT_THAT(volumes, testing::Contains(AudioMixer::Silence));
    EXPECT_EQ(volumes.back(), 0);
}

}  // namespace
