/*
 * Picks a text and a side of the creature, shows one of two bubbles there and moves it along with
 * its anchor on each late frame. The calls that show something end in Show, which puts away the
 * bubble before it and keeps the new one and its anchor. OnLateFrame works from that pair, and
 * HideBubbles lets go of the bubble, which ends the following.
 */
#include "game/puzzle/screen/puzzle_info_bubble_manager.h"

#include "engine/interface/rect_transform.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/pieces/grid_manager.h"
#include "game/puzzle/screen/puzzle_speech_bubble.h"
#include "game/puzzle/types/creatures/puzzle_creature.h"

ENUM(EPuzzleInfoBubbleType, Invalid, Solo_Tutorial_Intro, NPC_Wrong_Answer, NPC_Partial_Answer, NPC_Puzzle_Solved,
     NPC_Note_Pillar_Tutorial, NPC_OneByOne_Tutorial)
RECORD(PuzzleInfoBubbleManager::InfoBubbleContent, type, messageArea, messageSelection, isNpcSpeechBubble)
COMPONENT(PuzzleInfoBubbleManager, Component, speechBubbleNpcTop, speechBubbleNpcBottom, bubbleContent)

namespace {
// With room on neither side it is above, too.
bool BelongsAbove(const std::string& message, const Object& top, const Object& bottom) {
    // The room needed depends on the number of lines, one more than the line breaks: "a\nb" counts
    // as two.
    const float needed = TunerPuzzles::Instance()->GetRequiredSpeechBubbleWorldSpace(std::ranges::count(message, '\n') + 1);
    const GridManager& grid = *GridManager::Instance();
    // If 3 is needed, with 2 free above and 4 below, both tests fail and the bubble goes below;
    // with only 2 below, the second test holds and it goes above.
    return grid.GetBorderValue(EScreenBorder::Top) - top.Position().y >= needed ||
           bottom.Position().y - grid.GetBorderValue(EScreenBorder::Bottom) < needed;
}
}  // namespace

void PuzzleInfoBubbleManager::OnLateFrame() {
    if (!m_Shown) return;
    if (!m_Anchor) return HideBubbles();
    const float offset = TunerPuzzles::Instance()->SpeechBubbleOffset() * (m_Shown == speechBubbleNpcTop ? 1 : -1);
    // Worked out anew each time, because the anchor's place in this object's space changes as the
    // camera or the creature moves.
    const Vector2 place = Owner().ToLocal(m_Anchor->Position()).XY() + Vector2{0, offset};
    m_Shown->PointAt(place, Rect::Around({}, RectTransform::Of(Owner()).Size()));
}

PuzzleSpeechBubble* PuzzleInfoBubbleManager::Show(PuzzleSpeechBubble& bubble, const std::string& message, Object& anchor) {
    // Has to come before m_Shown is set, since it clears that field.
    HideBubbles();
    m_Shown = &bubble;
    m_Anchor = &anchor;
    bubble.SetMessageAlignCenter();
    bubble.Show(message);
    // Places the bubble at once, so that it isn't seen for a frame where it last was.
    OnLateFrame();
    return &bubble;
}

PuzzleSpeechBubble* PuzzleInfoBubbleManager::ShowSpeechBubbleNPC(const std::string& message, bool isAlignLeft, Object* top,
                                                                 Object* bottom) {
    PuzzleSpeechBubble* bubble = ShowSpeechBubbleNPC(message, top, bottom);
    // Only after the bubble is shown, because Show centers the text each time.
    if (bubble && isAlignLeft) bubble->SetMessageAlignLeft();
    return bubble;
}

PuzzleSpeechBubble* PuzzleInfoBubbleManager::ShowSpeechBubbleNPC(const std::string& message, Object* top, Object* bottom) {
    if (!top || !bottom || message.empty()) return nullptr;
    if (BelongsAbove(message, *top, *bottom)) return Show(*speechBubbleNpcTop, message, *top);
    return Show(*speechBubbleNpcBottom, message, *bottom);
}

PuzzleSpeechBubble* PuzzleInfoBubbleManager::ShowSpeechBubbleNPCTopBottom(EPuzzleInfoBubbleType bubbleType) {
    const InfoBubbleContent* content = FindContent(bubbleType);
    const auto puzzle = PuzzleBaseController::Instance();
    const PuzzleCreature* creature = puzzle ? puzzle->Creature() : nullptr;
    if (!content || !creature) return nullptr;
    PuzzleSpeechBubble* bubble =
        ShowSpeechBubbleNPC(content->messageArea, creature->parentBubbleTop, creature->parentBubbleBottom);
    // Set either way, so that the icon of an earlier message doesn't stay on.
    if (bubble) bubble->EnableIconOneByOne(bubbleType == EPuzzleInfoBubbleType::NPC_OneByOne_Tutorial);
    return bubble;
}

PuzzleSpeechBubble* PuzzleInfoBubbleManager::ShowPuzzleEndSpeechBubble(Object* top, Object* bottom) {
    return ShowSpeechBubbleNPC(DrawPuzzleEndMessage(), top, bottom);
}

void PuzzleInfoBubbleManager::HideBubbles() {
    if (m_Shown) m_Shown->Hide(true);
    m_Shown = nullptr;
}

// The result points into bubbleContent and holds only until that list changes.
const PuzzleInfoBubbleManager::InfoBubbleContent* PuzzleInfoBubbleManager::FindContent(EPuzzleInfoBubbleType type) const {
    const auto row =
        std::ranges::find_if(bubbleContent, [&](const auto& entry) { return entry.isNpcSpeechBubble && entry.type == type; });
    return row == bubbleContent.end() ? nullptr : &*row;
}

std::string PuzzleInfoBubbleManager::DrawPuzzleEndMessage() {
    const InfoBubbleContent* content = FindContent(EPuzzleInfoBubbleType::NPC_Puzzle_Solved);
    // An empty text makes ShowSpeechBubbleNPC show nothing and answer with null.
    if (!content || content->messageSelection.empty()) return "";
    // Made at the first draw and then kept, so that later draws go on from the same bag. Its size
    // is that of the list at this moment, so the list must not shrink afterwards.
    if (!m_PuzzleEndMessages) m_PuzzleEndMessages.emplace(std::ssize(content->messageSelection));
    return content->messageSelection.at(m_PuzzleEndMessages->Draw());
}
