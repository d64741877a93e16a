#pragma once

#include "game/ui/bubbles/speech_bubbles.h"

class CanvasGroup;
class PaperButton;
class Sprite;

// Explains a screen in a few pages, in a bubble that has one size for all of them.
class CommonHintBubble : public SingletonComponent<CommonHintBubble, DynamicSpeechBubble> {
public:
    enum class EHintType {
        SongsLibraryMySongs,
        SongsLibraryPublishedSongs,
        SongsLibraryNewSongs,
        SongsLibraryTemplates,
        FirstTimePracticeScreen
    };
    struct HintCatalogue {
        EHintType hintType = EHintType::SongsLibraryMySongs;
        std::vector<std::string> messages;  // the pages
    };

    Ref<CanvasGroup> myCanvasGroup;
    float bubbleHeightMarginTitle = 130, bubbleHeightMarginBottom = 115;
    float bubbleHeightMarginMiddle = 75, bubbleHeightContentBottom = 125;  // more room, where there are several pages
    float bubbleWidthMin = 450;
    Ref<PaperButton> buttonNextPage;
    Asset<Sprite> iconNextPage, iconLastPage;
    std::string textNextPageClose;
    std::vector<HintCatalogue> gameHints;

    void ShowHintBubble(EHintType hintType);  // nothing where it has no pages
    void OnButtonNextPage();
    void OnButtonExit();
    void ForceClose() { SwitchState(EState::Hidden); }
    bool IsShowing() const { return m_State != EState::Hidden; }

protected:
    void OnFrame() override;

private:
    enum class EState { Hidden, FadeIn, Showing, FadeOut };

    void FitPages();
    void ShowPage(size_t index);
    void SwitchState(EState state);

    std::vector<std::string> m_Messages;
    size_t m_CurrentPageIndex = 0;
    EState m_State = EState::Hidden;
    float m_FadeTimer = 0, m_FadeStart = 0;
};
