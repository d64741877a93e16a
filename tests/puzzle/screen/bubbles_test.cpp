/*
 * Drives the speech bubbles, the confirmation at a puzzle's end and the dialog through whole
 * levels. Each test starts a level with the shared pupil, calls the bubble objects directly where
 * it needs a certain message or place, and lets some time pass before it reads state. Bubbles take
 * their place from two marks, one for above and one for below, so the tests set free marks instead
 * of relying on the creature. The confirmation also stops the world from listening, which is
 * checked before and after its button is tapped.
 */
#include <set>

#include "engine/interface/rect_transform.h"
#include "game/puzzle/screen/puzzle_confirmation_speech_bubble.h"
#include "game/puzzle/screen/puzzle_dialog.h"
#include "game/puzzle/screen/puzzle_info_bubble_manager.h"
#include "game/puzzle/screen/puzzle_speech_bubble.h"
#include "tests/driver/screen_check.h"
#include "tests/puzzle/screen/screen_test.h"

namespace {
class PuzzleBubblesTest : public PuzzleScreenTest {
protected:
    static PuzzleInfoBubbleManager& Bubbles() { return *PuzzleInfoBubbleManager::Instance(); }
    static Object* MarkAt(Vector2 place) {
        Object& mark = Object::Create("Mark");
        mark.SetPosition(place);
        return &mark;
    }
};
}  // namespace

TEST_F(PuzzleBubblesTest, ABubbleGoesWhereThereIsRoomAndStaysOnTheScreen) {
    pupil.StartPuzzle(ELevelType::Stairs);
    const Rect view = View().View();
    // roomAbove is the distance from the upper mark to the top of the view, roomBelow that from
    // the lower mark to the bottom. The larger room does not simply win: with 3 above, two lines
    // go below at 3.4 but stay above at 3.2.
    const struct {
        const char* message;
        float roomAbove, roomBelow;
        bool isAbove;
    } cases[] = {{"One line, but a rather long one", 3, 4, true}, {"Two\nlines", 3, 3.4f, false}, {"Two\nlines", 3, 3.2f, true}};
    for (const auto& [message, roomAbove, roomBelow, isAbove] : cases) {
        // Just 0.9 units from the right edge, so a wide bubble stays inside the view only if its
        // paper is not simply centred on the mark.
        const float x = view.max.x - 0.9f;
        PuzzleSpeechBubble* bubble =
            Bubbles().ShowSpeechBubbleNPC(message, MarkAt({x, view.max.y - roomAbove}), MarkAt({x, view.min.y + roomBelow}));
        player.Wait(0.4f);
        EXPECT_EQ(bubble == Bubbles().speechBubbleNpcTop, isAbove) << roomBelow;
        // Unequal flags mean that exactly one bubble is on, so the one from the case before has to
        // go when the side changes.
        EXPECT_NE(Bubbles().speechBubbleNpcTop->textMessage->IsOn(), Bubbles().speechBubbleNpcBottom->textMessage->IsOn());
        const Rect paper = bubble->speechBubble->WorldRect();
        EXPECT_TRUE(view.Contains(paper.min) && view.Contains(paper.max)) << message;
    }
    Tap("Pause Button");
    // The last case ended above, so the top bubble is the one that the pause has to take away.
    EXPECT_FALSE(Bubbles().speechBubbleNpcTop->textMessage->IsOn());
}

TEST_F(PuzzleBubblesTest, TheCreatureCheersAndSaysAllItsLinesBeforeOneComesAgain) {
    pupil.StartPuzzle(ELevelType::Melody);
    Bubbles().ShowSpeechBubbleNPCTopBottom(EPuzzleInfoBubbleType::NPC_OneByOne_Tutorial);
    player.Wait(0.4f);
    ExpectSoundAtEveryShape(player, "puzzle_bubble_hint");
    pupil.SolvePuzzle();
    player.Wait(2);
    ExpectSoundAtEveryShape(player, "puzzle_bubble_solved");
    const bool isAbove = Bubbles().speechBubbleNpcTop->textMessage->IsOn();
    std::set lines{TextOf(isAbove ? "Top Bubble/Message" : "Bottom Bubble/Message")};
    const size_t count = Bubbles().bubbleContent.at(0).messageSelection.size();
    // Starts at 1 because the solved puzzle has already shown one line. With three lines, two more
    // calls follow; a repeat would leave the set one short and fail the comparison.
    for (size_t line = 1; line < count; ++line)
        lines.insert(Bubbles().ShowPuzzleEndSpeechBubble(MarkAt({}), MarkAt({}))->textMessage->GetText());
    EXPECT_THAT(lines, testing::UnorderedElementsAreArray(Bubbles().bubbleContent.at(0).messageSelection));
}

TEST_F(PuzzleBubblesTest, AConfirmationHoldsTheWorldUntilItsButtonIsTapped) {
    pupil.StartPuzzle(ELevelType::Stairs);
    PuzzleEndConfirmationSpeechBubble& end = *PuzzleEndConfirmationSpeechBubble::Instance();
    ASSERT_TRUE(end.Show("Well done!\nSwipe the bird to the right.", *MarkAt({})));
    player.Wait(0.5f);
    ExpectSoundAtEveryShape(player, "puzzle_confirmation");
    EXPECT_FALSE(IsWorldListening() || player.CanTouch("Pause Button"));
    Tap("End Confirmation/Content/Go On Button");
    EXPECT_TRUE(IsWorldListening() && player.CanTouch("Pause Button"));

    // With this flag off, Show refuses, and a refused call must not hold the world.
    Save().SetTutorialPuzzleEndMessage(false);
    EXPECT_FALSE(end.Show("Once more", *MarkAt({})));
    EXPECT_TRUE(IsWorldListening());
}

TEST_F(PuzzleBubblesTest, ADialogBringsEachSpeakerInOnceAndEndsAfterItsLastLine) {
    pupil.StartLevel({});
    PuzzleDialog& dialog = *Instantiate("puzzle/dialog")->Get<PuzzleDialog>();
    player.Frames();
    using enum PuzzleDialog::EDialogCharacter;
    // Speakers and messages run in parallel, so Finga has two lines in a row and the second must
    // not bring a new entry.
    dialog.dialog = {{.songId = 2, .levelNumber = 1, .character = {Solo, Finga, Finga}, .message = {"Hello!", "Hi!", "Listen!"}}};
    dialog.PrepareDialog();
    dialog.StartDialog();
    player.Wait(1);
    EXPECT_EQ(TextOf("Solo Bubble/Message"), "Hello!");
    Tap("Next Line");
    player.Wait(0.3f);
    player.Picture("puzzle_dialog");
    // Taken after the entry and before the second line, so an unchanged place shows that nobody
    // walked in again.
    const Vector3 place = player.Find("Finga").Position();
    player.Tap("Next Line");
    EXPECT_EQ(TextOf("Musician Bubble/Message"), "Listen!");
    EXPECT_EQ(player.Find("Finga").Position(), place);
    Tap("Next Line");
    EXPECT_FALSE(dialog.IsActive());
}
