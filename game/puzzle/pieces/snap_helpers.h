#pragma once

#include "engine/objects/component.h"

class SnapController;

// Beside a SnapController: does something to each piece for as long as the slot holds it.
class SnapWatcher : public Component {
protected:
    void OnFrame() override;
    virtual void OnTaken(Object& /*piece*/) {}
    virtual void OnGivenUp(Object& /*piece*/) {}

private:
    Ref<Object> m_CurrentlySnapped;
};

class MuteNoteOnSnap : public SnapWatcher {
protected:
    void OnTaken(Object& piece) override;
    void OnGivenUp(Object& piece) override;
};

class DisableCollisionsOnSnap : public SnapWatcher {
public:
    std::string layerMaskToApply = "No Self Coll";

protected:
    void OnTaken(Object& piece) override;
    void OnGivenUp(Object& piece) override;

private:
    Layer m_CurrentlySnappedLayerMask;  // that the piece came with
};

// Marks the slot to solve in one-by-one mode, and goes when that is confirmed or the mode ends.
class OneNoteEffect : public Component {
public:
    Ref<SnapController> parrentController;

protected:
    void OnStart() override;
    void OnFrame() override;
};
