#pragma once

#include "game/puzzle/types/melody/melody_dictation_button.h"
#include "game/ui/widgets/scaled_bars.h"

// The musician at the end of the steps. A tap starts and stops its dictation; without one it only hops.
class DictationCreatureController : public SingletonComponent<DictationCreatureController, MelodyDictationButton> {
public:
    Asset<Template> progressBar;
    Vector2 playProgressBarOffsetExtra;  // from its feet to the top of its head

    bool RepeatsDictation() const { return m_RepeatsDictation; }  // it has something to play in this puzzle
    void SetRepeatsDictation(bool repeats) { m_RepeatsDictation = repeats; }

    void OnColliderTouchDown(Object* touch = nullptr);
    bool StopDictation() override;
    void OnBirdieReady(bool ready) override;

    // ---- Looks
    void ShowIdle() override;
    void ShowAction();
    void ShowPuzzleSolved() override;
    void ShowFrustrated() { EnablePlayingAnimation(false); }
    void EnableDictationReadyEffect(bool enable);

protected:
    bool NewestWins() const override { return true; }
    void OnStart() override;

    void ShowProgressBar(float duration) override;
    void StopProgressBar() override;
    bool IsActiveProgressBar() const override;

private:
    void ActivateDictation();
    Routine Dictation();
    Routine TapJump();
    void CreateProgressBar();

    Ref<ProgressBarSprite> m_PlayProgressBar;  // none over a chord
    bool m_RepeatsDictation = false;
};
