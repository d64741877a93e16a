#pragma once

#include "engine/objects/component.h"
#include "game/music/theory/note.h"

class SnakebroController;

// A wrong block or chord that shakes, wobbles and sounds out of tune. Then a block floats again, and a chord falls apart.
class UnstableChordController : public Component {
public:
    float lifeTimeDefault = 2, lifeTimeChord = 2;
    float shakeStrengthDefault = 2, shakeStrengthChord = 2;

    void Init(std::string_view instrumentName, const NoteGroup& noteGroup, float noteLengthMultiplier);
    void Init(SnakebroController* snakebroController, std::string_view instrumentName, const NoteGroup& noteGroup);
    void OnFinishCountdown();  // ends it now

    bool IsActive() const { return m_IsActive; }

protected:
    void OnDisable() override { m_IsActive = false; }

private:
    void Begin(std::string_view instrumentName, const NoteGroup& noteGroup, Object& wobbling);
    Routine CountDown(float seconds);
    Routine Shake(float wait);
    Routine Wobble(Ref<Object> wobbling);
    Vector3 GetShakeTargetPos() const;
    void PlayDetune(float volume);

    Ref<SnakebroController> m_SnakebroController;
    std::string m_InstrumentName;
    NoteGroup m_NoteGroup;
    bool m_IsChord = false, m_IsActive = false;
};
