#pragma once

#include "engine/interface/graphic.h"
#include "game/composer/text_stamp.h"

// The strip with the bar numbers and the playhead, on both screens. A finger on it moves the playhead.
class SequencerRuler : public Graphic {
public:
    Ref<Text> numberLook;
    Ref<Object> playhead;
    Ref<RectTransform> playline;  // hangs from the playhead

    void SetSong(float left, float width);  // where the song lies, from the strip's left end; at first it fills the strip
    void SetLineEnd(float worldY);

protected:
    void OnDisable() override { LetGo(); }
    void OnLateFrame() override;
    void Paint(Batch& batch, float alpha) override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;

private:
    struct Span {
        float left, width;
    };

    Span Song() const;  // in its object's space
    void LetGo();

    std::optional<Span> m_Song;
    std::optional<int> m_Finger;
    TextStamp m_Numbers;
};
