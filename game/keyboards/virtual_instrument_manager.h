#pragma once

#include <span>

#include "game/keyboards/virtual_instrument_key.h"

class KeyboardHost;
class KeyPictures;
class PianoKeyboardVerticalScroller;
class RectTransform;

// A row of keys at the bottom of the screen, played by fingers and by MIDI: the base of piano and drum pads. At most one
// of a scene's two is active. Points lie in the world.
class VirtualInstrumentManager : public Component {
public:
    Ref<PianoKeyboardVerticalScroller> verticalScroller;
    Ref<RectTransform> keysArea, transformScroller;  // the second holds the keys' looks, and stretches over the first
    int keysOnScreenCount = 11;
    float fadeOutDuration = 0.3f;             // of a piano key's note when it is let go
    float pianoKeyColorFadeDuration = 0.18f;  // a dictation's key goes out so much before its note ends
    float mixerVolume = 1;

    // ---- Active, it takes touches and MIDI notes; the second also while its panel is closed.
    void Activate(std::string_view instrumentName);  // in the current scale
    void ActivateForPuzzle(std::span<const NoteGroup> solution, std::span<const Ref<Object>> freeBlocks,
                           std::span<const Ref<Object>> steps);
    void Deactivate();  // leaves the panel to the other one
    void Disable();     // closes it too
    void SetPuzzleStarted();
    bool IsActive() const { return m_IsActive; }
    const std::string& InstrumentName() const { return m_InstrumentName; }
    const std::vector<VirtualInstrumentKey>& Keys() const { return m_Keys; }  // the white ones first

    // ---- The panel
    void OnPianoButtonClick();
    void Hide(bool immediate, bool isEnableInputAfterDone = true, bool isBackToStartPosition = false);
    void EnableGameContent(bool enable, bool immediate);  // what makes room for it
    bool IsShowing() const;
    bool IsClosing() const;
    bool IsInSight() const { return IsShowing() || IsClosing(); }
    float PianoAreaBorderTop() const;  // far below everything while it is closed

    // ---- Playing
    bool IsInsideTouchArea(Vector2 touchPos) const;  // the bar above the keys too
    void CheckButtonDown(Vector2 touchPos, int touchId);
    void CheckButtonHold(Vector2 touchPos, int touchId);
    void CheckButtonUp(int touchId);
    bool MidiNoteOn(Note note, int touchId);  // false where it has no such key, or that is down already
    void MidiNoteOff(Note, int touchId) { CheckButtonUp(touchId); }
    void ClearKeyTouches();  // lets go of all, and puts out a dictation's keys
    bool IsActiveTouches() const;

    // ---- Colours
    void SetEnabledColoredPianoKeys(bool enable);
    void ShowDictationNoteKey(Note note, int noteLength);  // steps
    bool IsActiveKeyColorFade() const;
    void DisableKeyColors();
    void HidePianoKeyEffects();

protected:
    void OnCreate() override;
    void OnLateFrame() override;

    const KeyPictures& Pictures() const;

    virtual std::vector<VirtualInstrumentKey> CreateKeys() = 0;
    virtual const Template& LookOf(const VirtualInstrumentKey& key) const = 0;
    virtual void Decorate(const VirtualInstrumentKey& key, int index) = 0;  // its look, for this instrument and scale
    virtual void FocusOn(Note) {}
    virtual float FirstKeyInView() const { return 0; }
    virtual Note KeyOfMidiNote(Note note) const { return note; }
    virtual bool IsCutByNextKey() const { return false; }  // a key after a silence ends all that still rings
    virtual bool RingsOut() const { return false; }        // a key that is let go doesn't end its note

private:
    KeyboardHost& Host() const;
    VirtualInstrumentKey* KeyAt(Vector2 touchPos);
    VirtualInstrumentKey* KeyWith(Note note);
    bool Press(VirtualInstrumentKey* key, int touchId, EPianoKeyTouchType touchType, bool isFirstActiveTouch);
    void Sound(const VirtualInstrumentKey& key);
    void Release(VirtualInstrumentKey& key);
    void FadeOutKey(const VirtualInstrumentKey& key, float duration) const;
    void Light(VirtualInstrumentKey& key, bool isLit);
    void OnPanelShows();
    void ShowKeys();

    std::string m_InstrumentName;
    std::vector<VirtualInstrumentKey> m_Keys;
    std::vector<Ref<KeyLook>> m_Looks;  // made when the panel first shows them
    bool m_IsActive = false, m_IsColored = false;
};
