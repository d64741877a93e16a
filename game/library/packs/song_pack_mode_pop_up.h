#pragma once

#include <functional>

#include "game/types/analytics_types.h"
#include "game/ui/popups/pop_up_controller.h"

class RectTransform;
class SingleScale;
class SongItem;
class TransparentScale;

// Asks what to do with a song: its puzzles, its concert or the composer. Any kind of song can make an Offer.
class SongPackModePopUp : public SingletonComponent<SongPackModePopUp, PopUpController> {
public:
    struct Offer {
        std::string songName, songArtist;
        bool isExtreme = false;
        bool isPuzzlesOnly = false;
        bool isEmptySong = false;  // only the composer takes it
        bool isConcertUnlocked = true, isComposerUnlocked = true;
        std::function<void(ESongPackActionEvent)> onChosen = {};  // once it has closed
        std::function<void()> onLeft = {};                        // the same without a choice
    };

    Ref<RectTransform> transformBackground;
    Vector2 backgroundSizeFull, backgroundSizeSmall;
    Ref<Text> textSongName, textSongArtist;
    Ref<Object> markerExtremeSong;
    Ref<Object> parentButtonPerformance, parentButtonComposer;
    Ref<Object> parentUnlockInfoPuzzlesButton, parentUnlockInfoConcertButton, parentUnlockInfoComposerButton;  // the padlocks
    Ref<SingleScale> scaleEffectUnlockInfo;                                                                    // on the message
    Ref<Text> textUnlockInfo;
    std::string messageLocked, messageEmptySong;
    Ref<TransparentScale> transparentScale;                               // of the fader
    float backgroundAlphaDefault = 0.62f, backgroundAlphaIsland = 0.25f;  // over the library, and over the sky

    std::optional<ESongPackActionEvent> previousAction;  // until it opens again

    void ShowPopUp(SongItem& songItem, bool immediate = false);
    void ShowOffer(Offer offer, bool immediate = false);

    void OnPuzzles() { Choose(ESongPackActionEvent::Puzzles, !m_Offer.isEmptySong); }
    void OnPerformance() { Choose(ESongPackActionEvent::Performance, m_Offer.isConcertUnlocked); }
    void OnComposer() { Choose(ESongPackActionEvent::Composer, m_Offer.isComposerUnlocked); }
    void OnExit() override;

protected:
    void OnClosed() override;
    void EnableWorldInput(bool) override {}  // the screen that it comes from and goes back to looks after that

private:
    void Choose(ESongPackActionEvent action, bool isUnlocked);

    Offer m_Offer;
};
