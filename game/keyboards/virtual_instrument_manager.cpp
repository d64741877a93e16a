/*
 * Turns touches and MIDI notes into sounding, lit keys, and shows these on the panel. Fingers and
 * MIDI both end in Press and Release, which keep a key's touch, light, sound and stream effect in
 * step; a dictation uses only Light. The state lives in m_Keys, which exists from activation on,
 * while m_Looks is made when the panel first shows the keys and is matched to them by index. Press
 * and ShowDictationNoteKey switch the component on, and OnLateFrame switches it off once no key is
 * held or timed.
 */
#include "game/keyboards/virtual_instrument_manager.h"

#include "engine/device/application.h"
#include "engine/interface/rect_transform.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/core/input/world_input.h"
#include "game/core/scenes/gui_controller.h"
#include "game/keyboards/key_look.h"
#include "game/keyboards/key_pictures.h"
#include "game/keyboards/piano_keyboard_stream_effect_manager.h"
#include "game/keyboards/piano_keyboard_vertical_scroller.h"
#include "game/keyboards/virtual_instrument_top_panel.h"
#include "game/music/instruments/instrument_data.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/instruments/note_play.h"
#include "game/music/song/sequencer_manager.h"

COMPONENT(VirtualInstrumentManager, Component, verticalScroller, keysArea, transformScroller, keysOnScreenCount, fadeOutDuration,
          pianoKeyColorFadeDuration)

namespace {
constexpr int HeldNoteSteps = 100;  // the finger ends it
constexpr float ShortestLight = 0.1f;

bool IsEffects() { return VirtualInstrumentTopPanel::Instance()->IsEffects(); }

// A pop-up or a zoom may take a finger away without its ever coming up.
bool IsFingerDown(int touchId) {
    const WorldInput* input = GUIController::Instance()->FindInputController();
    return input && input->FindTouch(touchId);
}

Note LowestNoteOf(std::span<const NoteGroup> groups) {
    Note lowest = Note::MaxValue;
    for (const NoteGroup& group : groups) {
        for (const Note note : group.notes) {
            if (IsPitch(note)) lowest = std::min(lowest, note);
        }
    }
    // C1 stands in when the search ends without a pitch.
    return IsPitch(lowest) ? lowest : Note::C1;
}
}  // namespace

void VirtualInstrumentManager::OnCreate() {
    SetOn(false);
    verticalScroller->onShow.Add(this, &VirtualInstrumentManager::OnPanelShows);
    verticalScroller->onHide.Add(this, &VirtualInstrumentManager::ClearKeyTouches);
    Application::OnPause().Add(this, [this](bool) { ClearKeyTouches(); });
}

// On only while a key is down or timed.
void VirtualInstrumentManager::OnLateFrame() {
    for (VirtualInstrumentKey& key : m_Keys) {
        if (key.IsTouchPressed()) {
            // A MIDI key has no finger on the screen to look for, so only its own note-off, a
            // pause or a general clearing lets it go.
            const bool isLost = key.touchType == EPianoKeyTouchType::TouchScreen && !IsFingerDown(key.touchId);
            if (isLost || Time::IsPaused()) Release(key);
        }
        if (key.colorFadeTimer <= 0) continue;
        key.colorFadeTimer -= Time::Delta();
        // When the time is up the light follows the touch, so a key that is held by then stays
        // lit.
        if (key.colorFadeTimer <= 0) Light(key, key.IsTouchPressed());
    }
    SetOn(IsActiveTouches() || IsActiveKeyColorFade());
}

KeyboardHost& VirtualInstrumentManager::Host() const { return verticalScroller->Host(); }

const KeyPictures& VirtualInstrumentManager::Pictures() const { return *verticalScroller->Get<KeyPictures>(); }

// ---- Active or not

void VirtualInstrumentManager::Activate(std::string_view instrumentName) {
    // Has to come first: Release fades notes by the old instrument's name and needs the old keys.
    ClearKeyTouches();
    m_InstrumentName = instrumentName;
    m_Keys = CreateKeys();
    m_IsActive = true;
    keysArea->Owner().SetActive(true);
    FocusOn(InstrumentManager::Instance()->FindInstrumentDefaultOctaveNote(instrumentName, true));
    // With the panel closed, the looks wait for OnPanelShows.
    if (IsShowing()) ShowKeys();
}

void VirtualInstrumentManager::ActivateForPuzzle(std::span<const NoteGroup> solution, std::span<const Ref<Object>> freeBlocks,
                                                 std::span<const Ref<Object>> steps) {
    Activate(GameController::Instance()->currentPuzzleInstrument);
    // Replaces the focus on the instrument's default octave that Activate has just set.
    FocusOn(LowestNoteOf(solution));
    Host().AddInteractiveNoteObjects(freeBlocks);
    Host().AddInteractiveNoteObjects(steps);
}

void VirtualInstrumentManager::Deactivate() {
    ClearKeyTouches();
    m_IsActive = false;
    keysArea->Owner().SetActive(false);
}

void VirtualInstrumentManager::Disable() {
    Host().Clear();
    Deactivate();
    Hide(true);
}

void VirtualInstrumentManager::SetPuzzleStarted() { Host().SetPuzzleStarted(); }

// ---- The panel

void VirtualInstrumentManager::OnPianoButtonClick() {
    // Clearing would also put out the keys that a running dictation has lit.
    if (!Host().IsPlayingDictation()) ClearKeyTouches();
    verticalScroller->OnButtonShow();
}

void VirtualInstrumentManager::Hide(bool immediate, bool isEnableInputAfterDone, bool isBackToStartPosition) {
    verticalScroller->OnHide({.immediate = immediate,
                              .isEnableInputAfterDone = isEnableInputAfterDone,
                              .isBackToStartPosition = isBackToStartPosition});
}

void VirtualInstrumentManager::EnableGameContent(bool enable, bool immediate) {
    verticalScroller->EnableGameContent(enable, immediate);
}

bool VirtualInstrumentManager::IsShowing() const { return m_IsActive && verticalScroller->IsVisible(); }

bool VirtualInstrumentManager::IsClosing() const { return m_IsActive && verticalScroller->IsClosing(); }

float VirtualInstrumentManager::PianoAreaBorderTop() const {
    return IsInSight() ? verticalScroller->panel->WorldRect().max.y : std::numeric_limits<float>::lowest();
}

void VirtualInstrumentManager::OnPanelShows() {
    if (m_IsActive) ShowKeys();
}

void VirtualInstrumentManager::ShowKeys() {
    // Looks are reused as long as the number of keys is the same; the loop below then dresses them
    // anew for the instrument and scale.
    if (m_Looks.size() != m_Keys.size()) {
        transformScroller->Owner().DestroyChildren();
        m_Looks.clear();
        const auto width = static_cast<float>(keysOnScreenCount);
        for (const VirtualInstrumentKey& key : m_Keys) {
            Object& look = Instantiate(LookOf(key), {&transformScroller->Owner()});
            look.SetName(Join("Key ", Enum::Name(key.note)));
            // Anchors are shares of the visible width: with 11 keys on screen, white key 11 starts
            // at 1, just beyond the right edge.
            RectTransform::Of(look).SetAnchor({{key.place.min.x / width, key.place.min.y}, {key.place.max.x / width, 1}});
            m_Looks.emplace_back(look.Get<KeyLook>());
        }
    }
    for (int index = 0; VirtualInstrumentKey & key : m_Keys) {
        // Activate makes new keys without looks, so the link is set each time, even when the looks
        // are old.
        key.look = m_Looks[index];
        Decorate(key, index++);
        key.look->Show(key, m_IsColored, true);
    }
}

// ---- Playing

bool VirtualInstrumentManager::IsInsideTouchArea(Vector2 touchPos) const {
    const RectTransform& panel = *verticalScroller->panel;
    return panel.Owner().ToLocal(touchPos).y <= panel.LocalRect().max.y + verticalScroller->overhang;
}

void VirtualInstrumentManager::CheckButtonDown(Vector2 touchPos, int touchId) {
    // Whether this is the first touch is asked before Press marks the key.
    Press(KeyAt(touchPos), touchId, EPianoKeyTouchType::TouchScreen, !IsActiveTouches());
}

void VirtualInstrumentManager::CheckButtonHold(Vector2 touchPos, int touchId) {
    VirtualInstrumentKey* key = KeyAt(touchPos);
    // A finger resting on its key must not strike it again.
    if (key && key->touchId == touchId) return;
    CheckButtonUp(touchId);
    // Sliding on to another key isn't a first touch, so it neither puts out colours nor cuts what
    // still rings. Off the keys, key is null and Press does nothing.
    Press(key, touchId, EPianoKeyTouchType::TouchScreen, false);
}

void VirtualInstrumentManager::CheckButtonUp(int touchId) {
    for (VirtualInstrumentKey& key : m_Keys) {
        if (key.touchId == touchId) Release(key);
    }
}

bool VirtualInstrumentManager::MidiNoteOn(Note note, int touchId) {
    return Press(KeyWith(KeyOfMidiNote(note)), touchId, EPianoKeyTouchType::Midi, !IsActiveTouches());
}

void VirtualInstrumentManager::ClearKeyTouches() {
    for (VirtualInstrumentKey& key : m_Keys) {
        if (key.IsTouchPressed()) Release(key);
    }
    // No key is pressed any more, so this puts out every light and stops every timer.
    DisableKeyColors();
}

bool VirtualInstrumentManager::IsActiveTouches() const {
    return std::ranges::any_of(m_Keys, &VirtualInstrumentKey::IsTouchPressed);
}

// Black keys lie on top, so the search goes backwards.
VirtualInstrumentKey* VirtualInstrumentManager::KeyAt(Vector2 touchPos) {
    const Rect area = keysArea->LocalRect();
    const Vector2 point = keysArea->Owner().ToLocal(touchPos).XY() - area.min;
    // Halfway across, with 11 keys on screen and key 14 leftmost, x is 14 + 5.5 = 19.5, which lies
    // on white key 19. Points beside or below the area are moved to its edge; those above it stay
    // outside and find no key.
    const Vector2 place{FirstKeyInView() + Clamp01(point.x / area.Width()) * static_cast<float>(keysOnScreenCount),
                        std::max(point.y / area.Height(), 0.f)};
    const auto key = std::find_if(m_Keys.rbegin(), m_Keys.rend(), [&](const auto& each) { return each.place.Contains(place); });
    return key == m_Keys.rend() ? nullptr : &*key;
}

VirtualInstrumentKey* VirtualInstrumentManager::KeyWith(Note note) {
    const auto key = std::ranges::find(m_Keys, note, &VirtualInstrumentKey::note);
    return key == m_Keys.end() || !IsPitch(note) ? nullptr : &*key;
}

bool VirtualInstrumentManager::Press(VirtualInstrumentKey* key, int touchId, EPianoKeyTouchType touchType,
                                     bool isFirstActiveTouch) {
    // A key belongs to one touch at a time; a second one is refused, so the first still releases
    // it.
    if (!m_IsActive || !key || key->IsTouchPressed()) return false;
    const bool wasDictation = Host().StopDictation();
    // A key that neither sounds nor is wanted for effects leaves the lights and the ringing notes
    // as they are.
    if (isFirstActiveTouch && (key->isScaleNote || IsEffects())) {
        if (!wasDictation) DisableKeyColors();
        // Comes before Sound, so that the new note isn't among those faded out.
        if (IsCutByNextKey()) Host().FadeOutKeyNotes(m_InstrumentName);
    }
    key->touchId = touchId;
    key->touchType = touchType;
    SetOn(true);
    if (key->isScaleNote) {
        Light(*key, true);
        Sound(*key);
    }
    // The host hears of keys outside the scale too, though they stay dark and silent.
    Host().SendKeyEvent(*key, m_InstrumentName);
    return true;
}

void VirtualInstrumentManager::Sound(const VirtualInstrumentKey& key) {
    // As in a song: a kettledrum's skin is struck anew.
    const bool isStruckAnew = RingsOut() && InstrumentData::Of(m_InstrumentName).enableRowNoteCut;
    // The fade goes by instrument and note, so it must precede PlayNote or it would take the new
    // stroke as well.
    if (isStruckAnew) FadeOutKey(key, Tuner::Instance()->instrumentNoteCutFadeOutDuration);
    // There may be no voice to mark; the host is told of the key all the same.
    if (NotePlay* voice = InstrumentManager::Instance()->PlayNote(m_InstrumentName, key.note, HeldNoteSteps, mixerVolume)) {
        voice->isVirtualInstrumentNote = true;
        voice->virtualInstrumentNote = key.note;
    }
    Host().OnKeySounds(key, IsEffects() && IsShowing());
}

void VirtualInstrumentManager::Release(VirtualInstrumentKey& key) {
    key.touchId = VirtualInstrumentKey::NoTouch;
    Light(key, false);
    if (const auto streams = PianoKeyboardStreamEffectManager::Instance()) streams->RemoveEffect(key.look);
    // Where keys ring out, the note is left to end by itself.
    if (!RingsOut()) FadeOutKey(key, fadeOutDuration);
}

void VirtualInstrumentManager::FadeOutKey(const VirtualInstrumentKey& key, float duration) const {
    InstrumentManager::Instance()->FadeOutVirtualInstrumentNote(m_InstrumentName, key.note, duration);
}

// ---- Colours

void VirtualInstrumentManager::Light(VirtualInstrumentKey& key, bool isLit) {
    // Drops any countdown first, so that an earlier dictation note can't put out a newer light.
    key.colorFadeTimer = 0;
    if (!key.isScaleNote || std::exchange(key.isLit, isLit) == isLit) return;
    // While the panel has yet to show this key there is no look; isLit is kept, and ShowKeys draws
    // it later.
    if (key.look) key.look->Show(key, m_IsColored, false);
}

void VirtualInstrumentManager::SetEnabledColoredPianoKeys(bool enable) {
    m_IsColored = enable;
    if (IsShowing()) ShowKeys();
}

void VirtualInstrumentManager::ShowDictationNoteKey(Note note, int noteLength) {
    VirtualInstrumentKey* key = KeyWith(note);
    if (!m_IsActive || !key || !key->isScaleNote) return;
    Light(*key, true);
    // For other lengths the timer stays at 0, as Light left it, and the key stays lit until
    // something else puts it out.
    if (noteLength != 1 && noteLength != 2 && noteLength != InstrumentManager::Beat) return;
    const float seconds = SequencerManager::Instance()->GetGridSlotDuration(Host().Tempo()) * static_cast<float>(noteLength);
    const float shortened = seconds - pianoKeyColorFadeDuration;
    // With a fade of 0.18, a note of 0.5 seconds is lit for 0.32. One of 0.25 would leave only
    // 0.07, less than ShortestLight, so it gets half its length, 0.125.
    key->colorFadeTimer = shortened < ShortestLight ? seconds / 2 : shortened;
    SetOn(true);
}

bool VirtualInstrumentManager::IsActiveKeyColorFade() const {
    return std::ranges::any_of(m_Keys, [](const VirtualInstrumentKey& key) { return key.colorFadeTimer > 0; });
}

void VirtualInstrumentManager::DisableKeyColors() {
    // Stops the timers too, but leaves held keys lit.
    for (VirtualInstrumentKey& key : m_Keys) Light(key, key.IsTouchPressed());
}

void VirtualInstrumentManager::HidePianoKeyEffects() {
    DisableKeyColors();
    // Held keys go on sounding; only their streams end.
    if (const auto streams = PianoKeyboardStreamEffectManager::Instance()) streams->RemoveEffects();
}
