/*
 * Lays out the piano's row of keys, marks those of the current scale, and ties the row's position
 * to the scroller. The white keys come first and in ascending order, so an index below
 * TotalWhiteKeyCount is also a place in the row; the black ones follow, each derived from the
 * white key to its right. On activation the base class calls CreateKeys and then FocusOn, which
 * reads the finished keys; LookOf and Decorate wait until the panel shows them.
 */
#include "game/keyboards/piano_keyboard_manager.h"

#include "engine/drawing/sprite.h"
#include "engine/interface/image.h"
#include "engine/interface/rect_transform.h"
#include "engine/interface/text.h"
#include "game/keyboards/key_look.h"
#include "game/keyboards/key_pictures.h"
#include "game/keyboards/piano_keyboard_horizontal_scroller.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/theory/note_manager.h"

COMPONENT(PianoKeyboardManager, VirtualInstrumentManager, totalAmountOfOctaves, blackKeyWidthMultiplier, blackKeyHeightMultiplier)

namespace {
void TakeScaleColors(VirtualInstrumentKey& key) {
    const NoteManager& notes = *NoteManager::Instance();
    key.isScaleNote = std::ranges::count(notes.ScaleNotes(), key.note) > 0;
    // Other keys keep a colorIndex of -1, by which Decorate knows that they get no sign.
    if (!key.isScaleNote) return;
    key.colorIndex = notes.GetVirtualPianoColorIndex(key.note);
    key.colorEffectNeutral = notes.GetVirtualPianoLightColor(key.colorIndex);
    key.colorEffectSelected = notes.GetVirtualPianoDefaultColor(key.colorIndex);
}
}  // namespace

void PianoKeyboardManager::OnCreate() {
    VirtualInstrumentManager::OnCreate();
    Scroller().onScrolled.Add(this, [this] {
        // Anchors are shares of the visible width, as in ShowKeys. With 11 keys on screen and
        // white key 22 leftmost, left is -2, and the row sits two screens to the left.
        const float left = -FirstKeyInView() / static_cast<float>(keysOnScreenCount);
        transformScroller->SetAnchor({{left, 0}, {left + 1, 1}});
    });
}

int PianoKeyboardManager::TotalWhiteKeyCount() const { return totalAmountOfOctaves * WhiteKeysPerOctave; }

PianoKeyboardHorizontalScroller& PianoKeyboardManager::Scroller() const { return *Get<PianoKeyboardHorizontalScroller>(); }

float PianoKeyboardManager::FirstKeyInView() const { return Scroller().WhiteKeyIndex(); }

std::vector<VirtualInstrumentKey> PianoKeyboardManager::CreateKeys() {
    std::vector<VirtualInstrumentKey> keys;
    for (int index = 0; index < TotalWhiteKeyCount(); ++index) keys.push_back(VirtualInstrumentKey::White(index));
    for (int index = 1; index < TotalWhiteKeyCount(); ++index) {
        // White neighbours a semitone apart, such as E and F, have no black key between them.
        if (keys[index].note - keys[index - 1].note == 1) continue;
        VirtualInstrumentKey black = keys[index];
        black.note = black.note - 1;
        black.keyType = EPianoKeyType::Black;
        // The copied place still begins at the border between the two white keys. With a width of
        // 0.75 and a height of 0.46, the black key at border 1 reaches from 0.625 to 1.375 and
        // from 0.54 up to 1.
        const float gap = black.place.min.x, half = blackKeyWidthMultiplier / 2;
        black.place = {{gap - half, 1 - blackKeyHeightMultiplier}, {gap + half, 1}};
        keys.push_back(black);
    }
    std::ranges::for_each(keys, TakeScaleColors);
    return keys;
}

const Template& PianoKeyboardManager::LookOf(const VirtualInstrumentKey& key) const {
    return key.keyType == EPianoKeyType::Black ? *Pictures().blackKey : *Pictures().whiteKey;
}

void PianoKeyboardManager::Decorate(const VirtualInstrumentKey& key, int) {
    if (key.colorIndex >= 0) key.look->sign->SetSprite(Pictures().signSprites.at(key.colorIndex));
    // The difference may be negative, but its remainder is still 0 at whole octaves.
    const bool isKeyNote = (key.note - NoteManager::Instance()->GetCurrentScaleKey()) % SemitonesPerOctave == 0;
    key.look->label->Owner().SetActive(isKeyNote);
    if (isKeyNote) key.look->label->SetText(NoteManager::GetSheetDataNoteString(key.note));
}

// It scrolls only as far as the instrument has notes.
void PianoKeyboardManager::FocusOn(Note note) {
    const InstrumentManager& instruments = *InstrumentManager::Instance();
    int first = -1, last = TotalWhiteKeyCount() - 1, focus = 0;
    for (int index = 0; index < TotalWhiteKeyCount(); ++index) {
        const Note white = Keys()[index].note;
        // The keys ascend, so this ends at the highest white key not above the note: a black note
        // focuses on its left neighbour.
        if (white <= note) focus = index;
        if (!instruments.IsSupportedNote(InstrumentName(), instruments.GetOctaveFixedNote(InstrumentName(), white))) continue;
        if (first < 0) first = index;
        last = index;
    }
    // If no key is supported, the starting values leave the whole piano open: with 42 white keys
    // and 11 on screen, from 0 to 31.
    Scroller().SetBoundaries(std::max(first, 0), last + 1 - keysOnScreenCount);
    Scroller().FocusOnWhiteKey(static_cast<float>(focus));
}
