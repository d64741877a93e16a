#pragma once

#include "engine/objects/component.h"

class LinearRotation;
class LinearTransform;
class ParticleSystem;
class Renderer;
class SingleScale;

// Something that was earned: it swells, spins off into the screen's corner and bursts there, once.
class ContentGet : public Component {
public:
    enum class EState { ScaleUp, FlyToCorner, Finished };

    Ref<SingleScale> scaleLogic;
    Ref<LinearTransform> moveTransform;
    Ref<LinearRotation> moveRotation;
    Ref<Object> look;  // all that is hidden at the end
    std::vector<Ref<ParticleSystem>> cornerEffect;

    void Activate();
    void ShowFinishedEffect();
    bool IsFinished() const { return m_State == EState::Finished; }

protected:
    void OnCreate() override { SetOn(false); }
    void OnFrame() override;

private:
    void FlyToCorner();

    EState m_State = EState::ScaleUp;
};

// The block of a solved interval or chord, which floats until it is activated.
class ContentGetNoteBlock : public ContentGet {
public:
    void Deactivate() { ShowFinishedEffect(); }
};

// A piece of the song, in a picture that suits the world. It starts by itself.
class ContentGetPuzzlePiece : public ContentGet {
protected:
    void OnCreate() override {}  // it stays on, or it would never start
    void OnStart() override;
};
