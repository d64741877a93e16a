#pragma once

#include "engine/drawing/sprite.h"
#include "engine/objects/component.h"
#include "game/music/instruments/drum_pictures.h"

class ParticleSystem;
class SpriteRenderer;
class WorldText;

enum class EBlockMood { Smile, Sing, Grin, Dizzy, Sleep, MaxCount };

struct BlockMark {
    Vector2 position;
    float scale = 1;
};

// The sheets of a block of one length, and where its marks lie.
struct BlockSheets {
    float length = 1;  // in quarter notes
    Asset<Sprite> rim, paper, tile, light, rest, value, note;
    std::vector<Asset<Sprite>> faces;  // by mood
    BlockMark sign, valueBesideSign, valueAlone, label;
    float faceY = 0, wingX = 0, width = 1, paperWidth = 1;
};

// A block's paper, and how it lives: faces, wings, squash and pin. It lies on a child of the block, undoes the block's
// stretching, and watches what happens to the block; no rule of the game reads it. All parts but `body` may be absent.
class NoteBlockLook : public Component {
public:
    std::vector<BlockSheets> lengths;        // the longest first
    std::vector<Asset<Sprite>> signSprites;  // by place on the colour wheel
    DrumPictures drumPictures;
    Ref<Object> body, bands, pin, leftWing, rightWing;
    Ref<SpriteRenderer> glow, rim, paper, light, rest, crumple, face, value;
    std::vector<Ref<SpriteRenderer>> signs;  // one for each note, the lowest first
    Ref<WorldText> label;
    Ref<ParticleSystem> foundNote;
    float stepWidth = 0;  // above 0: what a quarter may take of the line, where that is less than its drawing

    void SetLength(float quarters);
    void ShowLabel(const std::string& text);                    // instead of the face; empty: the face
    void ShowDrum(const std::string& instrumentName, int row);  // the same, where the drum has a picture
    void ShowSigns(std::span<const int> wheelPlaces);           // none while the note is hidden
    void ShowRest();
    void SetShown(bool isShown) { body->SetActive(isShown); }
    void ShowFound(Color color);  // a note of its length rises; not from a block that has only just been laid out
    void Sing() { m_Now.sinceSung = 0; }
    void Hush() { m_Now.sinceSung = LongAgo; }

    EBlockMood Mood() const { return m_Now.mood; }
    bool IsPinned() const { return m_Now.isPinned; }

protected:
    void OnEnable() override;
    void OnLateFrame() override;
    void OnReset() override;

private:
    static constexpr float LongAgo = 9;  // seconds

    // What has become of the block.
    struct Situation {
        bool isHeld = false, isSnapped = false, isPinned = false, isFlying = false, isWrong = false, isSwimming = false;
        float sideSpeed = 0;
    };
    // Shares run from 0 to 1; the times count up from an event.
    struct State {
        size_t sheets = 0;
        EBlockMood mood = EBlockMood::Smile;
        bool isNew = true, isRest = false, isOddLength = false, hasSigns = false, wasSnapped = false, isPinned = false;
        Asset<Sprite> drum;
        float lifted = 0, wings = 0, pinned = 0, sway = 0, tilt = 0;
        float age = 0, sinceSung = LongAgo, sinceSnapped = LongAgo, sincePinned = LongAgo, untilNap = 0;
    };

    Situation Watch() const;
    void Follow(const Situation& situation, float seconds);
    EBlockMood MoodIn(const Situation& situation) const;
    void PoseBody(const Situation& situation);
    void PoseWings();
    void PosePin();
    void PoseGlow();
    void LaySheets();
    void LayBandMarks(const BlockSheets& sheets);
    const BlockSheets* Sheets() const { return m_Now.sheets < lengths.size() ? &lengths[m_Now.sheets] : nullptr; }

    State m_Now;
};
