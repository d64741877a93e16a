/*
 * Tests the pieces of a puzzle on their own: blocks, slots, pillars, the grid, the pool and the
 * source of extra notes. The fixture loads a camera, a shelf and the block services, and its
 * helpers build ready pieces from note names. Blocks come from the pool and start muted and
 * neutral, showing their note once they are coloured as correct. Tests then move time on by
 * frames, physics steps or waits, because several effects take hold only after that. Two of them
 * also take a picture of the pieces.
 */
#include "engine/drawing/camera.h"
#include "engine/drawing/line_renderer.h"
#include "engine/drawing/sorting_group.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/drawing/text/world_text.h"
#include "engine/physics/physics.h"
#include "engine/sound/sound_log.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/layer_utils.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/music/theory/note_manager.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/pieces/cache_puzzle_objects.h"
#include "game/puzzle/pieces/floating_bird_behaviour.h"
#include "game/puzzle/pieces/grabbable.h"
#include "game/puzzle/pieces/grid_manager.h"
#include "game/puzzle/pieces/hold_note_block_inside_area.h"
#include "game/puzzle/pieces/melody_object.h"
#include "game/puzzle/pieces/note_block_look.h"
#include "game/puzzle/pieces/note_step_child_scaler.h"
#include "game/puzzle/pieces/puzzle_extra_note_manager.h"
#include "game/puzzle/pieces/puzzle_note_pillar_controller.h"
#include "game/puzzle/pieces/puzzle_side_element.h"
#include "game/puzzle/pieces/puzzle_sky_stars.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/pieces/snap_helpers.h"
#include "tests/driver/instrument_test.h"

using testing::AnyOf;
using testing::ElementsAre;
using testing::UnorderedElementsAre;

namespace {
using enum Note;

// Blocks and their services, without a puzzle: a piano in C major.
class BlockTest : public InstrumentTest {
protected:
    // The services must be loaded before their instances are used, and instrument and level type
    // are set before the grid lays out its rows for them.
    void SetUp() override {
        InstrumentTest::SetUp();
        player.LoadObjects(R"([{"name":"Camera", "tag":"MainCamera", "Camera":{"size":3.75, "background":"#9fd0e8"}},
                               {"name":"Shelf"}, {"template":"blocks/services"}])");
        Game().currentPuzzleInstrument = "Piano_Upright";
        Game().currentLevelType = ELevelType::Melody;
        GridManager::Instance()->SetPuzzlePianoRollNotes();
    }

    static GameController& Game() { return *GameController::Instance(); }
    static CachePuzzleObjects& Pool() { return *CachePuzzleObjects::Instance(); }

    // Expects an object with a NoteObject on it. Floating is switched off so that the piece stays
    // exactly where it is put.
    NoteObject& Place(Object& object, Vector2 position) {
        object.SetParent(&player.Find("Shelf"));
        object.SetPosition(position);
        object.SetActive(true);
        if (const auto floater = object.Get<FloatingBirdBehaviour>()) floater->Enable(false);
        return *object.Get<NoteObject>();
    }

    NoteObject& Block(std::string_view notes, float length = 1, Vector2 position = {}) {
        const NoteGroup group = NoteManager::GetNoteGroup(notes);
        // Chosen by the number of notes: C4 takes a single, C4-E4 an interval, C4-E4-G4 a chord. A
        // group of any other size makes at() throw instead of giving a wrong block.
        constexpr std::array take{&CachePuzzleObjects::GetNoteFloatingSingle, &CachePuzzleObjects::GetNoteFloatingInterval,
                                  &CachePuzzleObjects::GetNoteFloatingChord};
        NoteObject& block = Place(std::invoke(take.at(group.notes.size() - 1), Pool()), position);
        block.SetNote(group);
        block.SetNoteLength(length);
        block.SetNeutralColor();
        return block;
    }

    static SnapController& Slot(std::string_view notes, float length = 1, Vector2 position = {}) {
        SnapController& slot = *Instantiate("blocks/slot", {.position = position})->Get<SnapController>();
        slot.SetCorrectNotes(NoteManager::GetNoteGroup(notes).notes);
        slot.SetSnapGridLength(length);
        return slot;
    }

    // Builds a pillar that carries a fixed block with its solution, able to move 0.9 upwards from
    // its position through the notes C4 to E5. SetStartPosition comes last, when the boundaries
    // and the list of notes it starts from are known.
    PuzzleNotePillarController& Pillar(std::string_view notes, Vector2 position = {}, float length = 1) {
        auto& pillar = *Instantiate("blocks/pillar", {.position = position})->Get<PuzzleNotePillarController>();
        NoteObject& block = Block(notes);
        pillar.SetNoteObject(&block);
        pillar.SetNoteLengthMultiplier(length);
        block.GetGrabbable()->SetFixed(true, block.noteGroup);
        block.GetGrabbable()->SetFixedTarget(pillar.parentNoteSlot);
        pillar.SetBoundaries(position.y, position.y + 0.9f);
        pillar.SetNoteList(false, C4, E5);
        pillar.SetStartPosition();
        return pillar;
    }
};

TEST_F(BlockTest, FacesFollowTheSettingAndAHiddenNoteShowsNone) {
    using enum ENoteFaceType;
    // The setting, the notes and the text expected. E4 is the third degree of C major, hence 3.
    // Chords are named in any inversion: C4-E4-A4 is Am and E4-G4-C5 is I. A falling interval or
    // three notes that form no chord have no name, and the face is shown instead of a label.
    const std::tuple<ENoteFaceType, const char*, std::string> cases[] = {
        {Smiley, "E4", ""},
        {NoteNumber, "E4", "3"},
        {NoteLetter, "E4", "E4"},
        {NoteLetter, "C4-G4", NoteManager::Instance()->GetIntervalBlockName(7)},
        {NoteLetter, "G4-C4", ""},
        {NoteLetter, "C4-E4-A4", "Am"},
        {NoteNumber, "E4-G4-C5", "I"},
        {NoteLetter, "C4-D4-E4", ""}};
    for (const auto& [setting, notes, text] : cases) {
        // Saved before the block is made, as the block takes its look from the setting.
        SaveManager::Instance()->SaveNoteFaceType(setting);
        NoteObject& block = Block(notes);
        const NoteBlockLook& look = *block.look;
        // Until the colour is shown the label must stay empty, or it would give the answer away.
        EXPECT_EQ(look.label->GetText(), "") << notes;
        EXPECT_FALSE(look.signs.front()->IsOn()) << notes;
        block.ShowCorrectNoteColor();
        EXPECT_EQ(look.label->GetText(), text) << notes;
        EXPECT_EQ(look.face->IsOn(), text.empty()) << notes;
        EXPECT_TRUE(look.signs.back()->IsOn()) << notes;
    }
}

TEST_F(BlockTest, AChordKeepsItsNameInASongOfAllTwelveNotes) {
    SaveManager::Instance()->SaveNoteFaceType(ENoteFaceType::NoteLetter);
    // The key now holds all twelve notes while the song itself remains in major. The chord's name
    // must not get lost between the two.
    NoteManager::Instance()->SetCurrentScaleKey(ScaleType::Chromatic, C1);
    NoteManager::Instance()->SetCurrentSongInfoScaleType(ScaleType::Major);
    player.Frames();
    NoteObject& block = Block("A4-C5-E5");
    block.GetGrabbable()->SetFixed(true, block.noteGroup);
    block.ShowCorrectNoteColor();
    EXPECT_EQ(block.look->label->GetText(), "Am");
}

TEST_F(BlockTest, WhereOthersShowLettersADrumShowsWhatItStrikes) {
    SaveManager::Instance()->SaveNoteFaceType(ENoteFaceType::NoteLetter);
    Game().currentLevelType = ELevelType::RiverBasic;
    const std::tuple<const char*, const char*, const char*> cases[] = {{"Drum_Pop", "C1", "band/strike_kick"},
                                                                       {"Drum_Pop", "B1", "band/strike_crash"},
                                                                       {"Drum_Timpani", "D1", "band/strike_tom"},
                                                                       {"Piano_Upright", "C4", "puzzle/face_smile_4"}};
    float x = -3;
    for (const auto& [instrument, note, picture] : cases) {
        Game().currentPuzzleInstrument = instrument;
        float y = 2;
        for (const float length : {1.f, 0.5f, 0.25f}) {
            // y is lowered before it is used, so the three lengths stand at 1, 0 and -1, in a
            // column for each instrument.
            NoteObject& block = Block(note, length, {x, y -= 1});
            EXPECT_TRUE(block.look->face->sprite->name.starts_with("puzzle/face_")) << "its drum is still hidden";
            block.SetCorrectColor();
            // The exact picture is compared for the full length only; the shorter blocks are left
            // to the picture taken at the end.
            if (length == 1) EXPECT_EQ(block.look->face->sprite->name, picture);
        }
        x += 1.5f;
    }
    player.Picture("drum_blocks");
}

TEST_F(BlockTest, AMutedBlockSoundsOnlyUnderAFinger) {
    NoteObject& block = Block("C4-E4", 0.5f);
    // Play() respects the mute, a touch sounds in spite of it and leaves it on. Both notes of the
    // interval are heard, 2 steps long, as length 1 is 4 steps.
    block.Play();
    EXPECT_TRUE(SoundLog::Notes().empty());
    block.OnColliderTouchDown(nullptr);
    ASSERT_EQ(SoundLog::Notes().size(), 2u);
    EXPECT_EQ(SoundLog::Notes()[0].length, 2);
    EXPECT_TRUE(block.isMuted);
}

TEST_F(BlockTest, AKnockSoundsOnceUntilItHasCooledDown) {
    NoteObject& block = Block("C4");
    // A static neighbour stands still when hit, so the block meets it at the same place in every
    // round.
    Block("G4", 1, {1, 0}).Get<RigidBody>()->type = EBodyType::Static;
    block.isMuted = false;
    block.EnableCollisionSounds(true);
    // The wait comes after the check. The first knock sounds, the second follows 0.1 seconds later
    // and is too early, and the third comes after 0.6 seconds and sounds again, which makes two.
    for (const auto& [wait, heard] : {std::pair(0.1f, 1u), {0.6f, 1u}, {0.1f, 2u}}) {
        block.Owner().SetPosition({-0.2f, 0});
        player.Steps(2);
        block.Get<RigidBody>()->velocity = {9, 0};
        player.Steps(5);
        EXPECT_EQ(SoundLog::Notes().size(), heard);
        player.Wait(wait);
    }
}

TEST_F(BlockTest, ASlotJudgesNotesInAnyOrderAndLengthsExactly) {
    // Held notes, their length, the notes wanted and the verdict. The slot has length 1
    // throughout, so the half-length C4 fails although its note is right. Two notes out of a
    // wanted three aren't enough, and a rest satisfies a slot that wants a rest.
    const std::tuple<const char*, float, const char*, bool> cases[] = {{"C4-E4-G4", 1, "G4-C4-E4", true},
                                                                       {"C4-E4", 1, "C4-E4-G4", false},
                                                                       {"C4", 0.5f, "C4", false},
                                                                       {"D4", 1, "C4", false},
                                                                       {"Z", 1, "Z", true}};
    for (const auto& [held, length, wanted, isCorrect] : cases) {
        SnapController& slot = Slot(wanted);
        slot.TakeBlock(Block(held, length));
        EXPECT_EQ(slot.IsCorrectNote(), isCorrect) << held;
    }
}

TEST_F(BlockTest, ASlotsHelpersGiveAPieceBackAsItCame) {
    SnapController& slot = Slot("C4");
    // Both helpers are in place before the block is taken, so that they notice the snap. They work
    // a little later, hence the frames before each check.
    slot.Owner().AddComponent<MuteNoteOnSnap>();
    slot.Owner().AddComponent<DisableCollisionsOnSnap>();
    NoteObject& block = Block("C4");
    block.isMuted = false;
    slot.TakeBlock(block);
    player.Frames(2);
    EXPECT_TRUE(block.isMuted);
    EXPECT_EQ(block.Owner().PhysicsLayer().Name(), "No Self Coll");
    // Releasing must bring back the state the block had before, not merely a default: it was
    // unmuted above, and its layer was Note.
    slot.ReleaseSnappedObject();
    player.Frames();
    EXPECT_FALSE(block.isMuted);
    EXPECT_EQ(block.Owner().PhysicsLayer().Name(), "Note");
}

TEST_F(BlockTest, AReusedBlockKeepsNothingOfItsPast) {
    // From here on the block is changed in as many ways as a puzzle can do it: note, length,
    // hiding, muting, snapping, freezing, collision and angle. The frames that follow let these
    // changes take effect before it goes back.
    Object& first = Pool().GetNoteRhythm();
    NoteObject& block = Place(first, {});
    Grabbable& grabbable = *block.GetGrabbable();
    block.SetNote(D4);
    block.SetNoteLength(0.25f);
    block.SetAsEmptyNote(false);
    block.HideSprites();
    block.SetSortingOrderInFront(5);
    block.SetIsDisabled(true);
    block.isMuted = block.isDisableTapSound = true;
    Slot("Z").TakeBlock(block);
    grabbable.SetIsDisabled(true);
    block.FreezeAllMovement();
    block.EnableCollisionBox(false);
    first.SetAngle(40);
    player.Frames(20);
    // The template's own order is the measure, as the block's was raised above.
    const int order = Asset<Template>::Load("blocks/rhythm")->Original().Get<SortingGroup>()->order;

    Pool().SetObjectsFree();
    // The checks below mean something only if the pool hands out the very same object again.
    ASSERT_EQ(&Pool().GetNoteRhythm(), &first);
    // A freed object comes back switched off and has to be placed anew by its user.
    EXPECT_FALSE(first.IsActive());
    Place(first, {});
    block.SetSortingOrderDefault();
    player.Frames();
    EXPECT_FALSE(block.IsEmptyNote() || block.IsHiddenNote() || block.IsDisabled() || block.isMuted || block.isDisableTapSound);
    EXPECT_FALSE(grabbable.IsDisabled() || grabbable.snappedTo || block.Get<RigidBody>()->freezeY || block.look->IsPinned());
    EXPECT_TRUE(block.Get<BoxCollider>()->IsOn() && block.look->body->IsActive() && block.look->paper->IsOn() &&
                block.look->rim->IsOn());
    // Four steps are the full length; the quarter length set above would give 1.
    EXPECT_EQ(block.NoteLength(), 4);
    EXPECT_EQ(block.look->Owner().WorldScale().x, 1);
    EXPECT_EQ(first.Angle(), 0);
    EXPECT_EQ(first.PhysicsLayer(), LayerUtils::Ids().note);
    EXPECT_EQ(first.Get<SortingGroup>()->order, order);
}

TEST_F(BlockTest, ThePoolDestroysWhatIsNotItsOwn) {
    const Ref<Object> stranger = Instantiate("blocks/single");
    Pool().SetObjectFree(*stranger);
    // A Ref turns false once its object is destroyed, so it can still be asked here.
    EXPECT_FALSE(stranger);
}

TEST_F(BlockTest, AFallenBlockWithoutAWayBackDiesOnce) {
    NoteObject& block = Block("C4");
    // Held as a Ref because the component is destroyed during the test and is asked about
    // afterwards.
    const Ref<FallingNoteBehaviour> falling = block.Get<FallingNoteBehaviour>();
    int deaths = 0;
    // Without the shot back up the fall ends in death. After 1.1 seconds the block lies below and
    // is dizzy but still exists; by 1.4 seconds it is gone, and its death was reported once.
    falling->shootAfterFall = false;
    falling->onDied.Add(this, [&] { ++deaths; });
    falling->Fall();
    player.Wait(1.1f);
    EXPECT_LT(block.Owner().Position().y, -3);
    EXPECT_EQ(block.look->Mood(), EBlockMood::Dizzy);
    player.Wait(0.3f);
    EXPECT_FALSE(falling);
    EXPECT_EQ(deaths, 1);
}

TEST_F(BlockTest, AHeldInBlockLeavesItsTargetByAQuarterOfAColumnAtMost) {
    NoteObject& block = Block("C4");
    block.Owner().AddComponent<HoldNoteBlockInsideArea>().Activate(0, 0);
    for (int step = 0; step < 30; ++step) {
        // The push is renewed before every step, so the hold has to stand against a steady pull
        // and not just a single shove.
        block.Get<RigidBody>()->velocity = {2, 0};
        player.Steps();
    }
    EXPECT_NEAR(block.Owner().Position().x, 0.285f, 0.05f);
}

TEST_F(BlockTest, TheGridKnowsRowsBordersAndBeats) {
    GridManager& grid = *GridManager::Instance();
    EXPECT_FLOAT_EQ(grid.GetPuzzleGridNotePositionY(E1), 1.14f);
    // C sharp isn't in C major and has no row of its own, which gives 0.
    EXPECT_EQ(grid.GetPuzzleGridNotePositionY(C4_Sharp), 0);
    const float y = grid.GetPuzzleGridNotePositionY(D4);
    // The border between the rows of D4 and E4 lies somewhere from 0.2 to 0.4 above D4. A height
    // below the whole grid must still lead to a note the piano can play.
    EXPECT_EQ(grid.GetClosestGridNoteFromPosY(y + 0.2f), D4);
    EXPECT_EQ(grid.GetClosestGridNoteFromPosY(y + 0.4f), E4);
    EXPECT_TRUE(Instruments().IsSupportedNote("Piano_Upright", grid.GetClosestGridNoteFromPosY(-1)));

    // Switched on before Init(), which sets up the lines that are looked up by name below.
    Tuner::Instance()->showPuzzleGrid = true;
    grid.Init();
    grid.RefreshPuzzleGridVisuals(grid.GetBorderValue(EScreenBorder::Left) + grid.slotSize / 2);
    for (const int line : {56, 59, 60, 61, 64}) {
        // Every fourth line marks a beat and is drawn thicker: 56, 60 and 64, but not 59 or 61.
        const bool isBeat = player.Find<LineRenderer>(Join("GridLine_Vertical_", line)).startWidth == grid.beatLineSize;
        EXPECT_EQ(isBeat, line % 4 == 0) << line;
    }

    auto& side = Object::Create("Side", &player.Find("Shelf")).AddComponent<PuzzleSideElement>();
    side.screenBorderX = EScreenBorder::Left;
    player.Find("Shelf").SetPosition({1, 2});
    player.Frames();
    // The camera shows 3.75 upwards from its middle, so at 16:9 the left border is at about -6.67.
    // The element keeps to it although its parent moved to x = 1, while its height follows the
    // parent to 2.
    EXPECT_NEAR(side.Owner().Position().x, -3.75f * 16 / 9, 0.01f);
    EXPECT_EQ(side.Owner().Position().y, 2);
}

TEST_F(BlockTest, ADecorationGrowsWithItsBlockUpToAQuarter) {
    player.LoadObjects(R"([{"name":"Long Note", "children":[{"name":"Mark"},
        {"name":"Shine", "NoteStepChildScaler":{"parentTransform":"/Long Note", "scaleMax":0.8, "notations":["/Long Note/Mark"]}}]}])",
                       "Composer");
    // Each step adds 0.2 to the width until scaleMax stops it: 9 steps would be 1.8 and end at
    // 0.8. The mark gets narrower as the decoration grows.
    for (const auto& [steps, width, markWidth] : {std::tuple(1, 0.2f, 2.6f), {2, 0.4f, 2.f}, {9, 0.8f, 1.f}}) {
        player.Find<NoteStepChildScaler>("Shine").UpdateScale(steps);
        EXPECT_FLOAT_EQ(player.Find("Shine").LocalScale().x, width);
        EXPECT_FLOAT_EQ(player.Find("Mark").LocalScale().x, markWidth);
    }
}

TEST_F(BlockTest, ThingsTakeTheDepthOfTheirLayerAndStarsStayOutOfASimpleSky) {
    player.LoadObjects(
        R"([{"name":"Mole", "layer":"NPC", "PuzzleObjectDepth":{}}, {"name":"Stone", "position":[0,0,5], "PuzzleObjectDepth":{}},
                           {"name":"Star Sky", "PuzzleSkyStars":{"validGenres":["Rock"]}}])",
        "Scenery");
    player.Frames();
    // The layer decides the depth. The mole's puts it at a depth above 0, while the stone loses
    // the 5 it was loaded with.
    EXPECT_GT(player.Find("Mole").Position().z, 0);
    EXPECT_EQ(player.Find("Stone").Position().z, 0);
    for (const bool isSimple : {true, false}) {
        TunerPuzzles::Instance()->isSimplePuzzleBackground = isSimple;
        // The world fits the sky's list of genres both times, so only the simple background can
        // hide the stars.
        player.Find<PuzzleSkyStars>("Star Sky").Init(EWorldType::Rock);
        EXPECT_EQ(player.Find("Star Sky").IsActive(), !isSimple);
    }
}

TEST_F(BlockTest, DecoysComeInTurnFromBelowAndAboveTheMelody) {
    PuzzleExtraNoteManager& decoys = *PuzzleExtraNoteManager::Instance();
    const std::vector<float> lengths{0.5f, 1, 0.5f, 0.5f};
    decoys.ActivateMelody({NoteManager::GetNoteGroups("C4 Z D4 E4"), lengths}, 6);
    // A reference to the manager's own list, so it shows the new choice after a later
    // ActivateMelody too.
    const std::vector<Note>& notes = decoys.SelectedAdditionalNotes();
    ASSERT_EQ(notes.size(), 6u);
    // Even places hold the three scale notes right below C4, odd places the three right above E4.
    // The order within each three is left open, as it may vary.
    EXPECT_THAT((std::array{notes[0], notes[2], notes[4]}), UnorderedElementsAre(G3, A3, B3));
    EXPECT_THAT((std::array{notes[1], notes[3], notes[5]}), UnorderedElementsAre(F4, G4, A4));
    EXPECT_EQ(decoys.SelectAdditionalNoteLength(), 0.5f) << "the rest's length doesn't count";

    decoys.ActivateMelody({NoteManager::GetNoteGroups("C4-E4-G4"), lengths}, 1);
    // The chord keeps its shape within the scale when it starts elsewhere: C4-E4-G4 from A3
    // becomes A3-C4-E4.
    EXPECT_THAT(decoys.SelectAdditionalNoteGroup(A3).notes, ElementsAre(A3, C4, E4));
    Tuner::Instance()->melodyPuzzleExtraNoteOctaveOffset = 0;
    decoys.ActivateMelody({NoteManager::GetNoteGroups("C4 D4"), lengths}, 2);
    EXPECT_THAT(notes, ElementsAre(AnyOf(C4, D4), AnyOf(C4, D4))) << "with nothing else in reach, its own notes";

    Game().currentLevelType = ELevelType::Stairs;
    decoys.ActivateStaircase(NoteManager::GetNoteGroups("E4 D4 C4"), false);
    // Each call moves on to the other side, so a round takes two: first a note below the lowest
    // step, then the next one above the highest.
    for (const Note upper : {F4, G4, A4}) {
        EXPECT_LT(decoys.GetExtraStaircaseNote(), C4);
        EXPECT_EQ(decoys.GetExtraStaircaseNote(), upper);
    }
}

TEST_F(BlockTest, APillarShowsItsSolutionAtOneHeightOnly) {
    for (const ESongDifficulty difficulty : {ESongDifficulty::Easy, ESongDifficulty::Hard}) {
        Game().mapSongDifficulty = difficulty;
        PuzzleNotePillarController& pillar = Pillar("G4-B4");
        const NoteObject& block = *pillar.CurrentlySelectedNote();
        // The start must not be G4, or the pillar would stand at its solution before anyone moved
        // it.
        EXPECT_THAT(block.GetNote(), AnyOf(E4, F4, A4, B4));
        const float start = pillar.Owner().Position().y;
        pillar.StartPillarDrag();
        std::vector<Note> shown;
        for (const float height : pillar.Heights()) {
            // The drag is measured from where it began, so the start is taken off. The small extra
            // puts the pillar just past the height in question.
            pillar.UpdatePillarDrag(height - start + 0.02f);
            shown.push_back(block.GetNote());
            // The upper note moves along with the lower, so the block stays a third at every
            // height.
            EXPECT_EQ(NoteManager::Instance()->GetIntervalBetweenNotes(block.noteGroup), 3);
        }
        EXPECT_EQ(std::ranges::count(shown, G4), 1);
        // Counted from C4, G4 is the fifth note, at index 4. It keeps this place even on Hard,
        // where the other notes no longer rise in order.
        EXPECT_EQ(shown.at(4), G4);
        EXPECT_EQ(std::ranges::is_sorted(shown), difficulty == ESongDifficulty::Easy);
        // A drag far beyond the end stops at the upper boundary, 0.9 above the pillar's base of 0.
        pillar.UpdatePillarDrag(50);
        EXPECT_FLOAT_EQ(pillar.Owner().Position().y, 0.9f);
    }
}

TEST_F(BlockTest, EveryPieceHasItsPicture) {
    float x = -6;
    for (const float length : {1.f, 0.5f, 0.25f}) {
        Block("C4", length, {x, 3});
        Block("E4", length, {x, 1.9f}).SetCorrectColor();
        Block("G4", length, {x, 0.8f}).GetGrabbable()->SetFixed(true, G4);
        NoteObject& rest = Place(*Instantiate("blocks/empty"), {x, -0.3f});
        rest.SetAsEmptyNote();
        rest.SetNoteLength(length);
        Slot("C4", length, {x, -1.4f});
        Slot("C4", length, {x, -2.5f}).DisableSlot();
        Block("C4-G4", length, {x + 4, 3}).SetCorrectColor();
        Block("D4-F4-A4", length, {x + 4, 1.9f}).SetCorrectColor();
        Pillar("G4", {x + 9.5f, -1}, length);
        x += 1.3f;
    }
    // Changed only now, so the blocks above keep the default faces in the picture and those below
    // show letters.
    SaveManager::Instance()->SaveNoteFaceType(ENoteFaceType::NoteLetter);
    for (const float length : {1.f, 0.5f, 0.25f}) {
        // y starts anew for each length, which puts single notes, intervals and chords in rows at
        // 0.6, -0.5 and -1.6.
        for (float y = 0.6f; const char* notes : {"C4", "C4-E4", "A3-C4-E4"}) {
            Block(notes, length, {x, y}).SetCorrectColor();
            y -= 1.1f;
        }
        x += 1.2f;
    }
    Block("C4-E4-G4", 1, {2, 3});
    MelodyObject& phrase = *Place(*Instantiate("blocks/phrase"), {4, 2.5f}).Get<MelodyObject>();
    phrase.ShowPicture(4);
    phrase.ShowProgressBar(1);
    player.Wait(0.5f);
    player.Picture("blocks");
    for (const NoteBlockLook* look : Object::FindAll<NoteBlockLook>()) {
        const Vector3 scale = look->Owner().WorldScale();
        // Shorter blocks must have a look of their own width. One made by scaling a longer block
        // would have x and y scales that differ.
        EXPECT_NEAR(scale.x, scale.y, 1e-4f) << "none is a squeezed quarter";
    }
}
}  // namespace
