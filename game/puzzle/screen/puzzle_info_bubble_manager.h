#pragma once

#include "engine/objects/component.h"
#include "game/core/util/random_bag.h"

class PuzzleSpeechBubble;

enum class EPuzzleInfoBubbleType {
    Invalid,
    Solo_Tutorial_Intro,
    NPC_Wrong_Answer,
    NPC_Partial_Answer,
    NPC_Puzzle_Solved,
    NPC_Note_Pillar_Tutorial,
    NPC_OneByOne_Tutorial
};

// Shows what the puzzle's creature says, one bubble at a time, and keeps it with the creature when the camera moves.
// Each operation answers with the bubble that it used: none where an anchor or a text is missing.
class PuzzleInfoBubbleManager : public SingletonComponent<PuzzleInfoBubbleManager> {
public:
    struct InfoBubbleContent {
        EPuzzleInfoBubbleType type = EPuzzleInfoBubbleType::Invalid;
        std::string messageArea;
        std::vector<std::string> messageSelection;  // of a solved puzzle
        bool isNpcSpeechBubble = true;
    };

    Ref<PuzzleSpeechBubble> speechBubbleNpcTop, speechBubbleNpcBottom;
    std::vector<InfoBubbleContent> bubbleContent;

    // Above the creature where there is room, else below it.
    PuzzleSpeechBubble* ShowSpeechBubbleNPC(const std::string& message, bool isAlignLeft, Object* top, Object* bottom);
    PuzzleSpeechBubble* ShowSpeechBubbleNPC(const std::string& message, Object* top, Object* bottom);
    PuzzleSpeechBubble* ShowSpeechBubbleNPCTopBottom(EPuzzleInfoBubbleType bubbleType);
    // No line comes again before all have been said.
    PuzzleSpeechBubble* ShowPuzzleEndSpeechBubble(Object* top, Object* bottom);
    void HideBubbles();

protected:
    void OnLateFrame() override;

private:
    const InfoBubbleContent* FindContent(EPuzzleInfoBubbleType type) const;
    std::string DrawPuzzleEndMessage();
    PuzzleSpeechBubble* Show(PuzzleSpeechBubble& bubble, const std::string& message, Object& anchor);

    std::optional<RandomBag> m_PuzzleEndMessages;
    Ref<PuzzleSpeechBubble> m_Shown;
    Ref<Object> m_Anchor;
};
