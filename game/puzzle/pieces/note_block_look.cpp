/*
 * Keeps a block's looks in step with what happens to it. Each late frame, Watch reads the block's
 * components into a Situation, Follow moves the shares and timers in m_Now towards it, MoodIn
 * picks a mood, and the Pose methods turn m_Now into scale, angle, position and alpha. Sprites are
 * laid again only when the mood or the pinned state changes. SetLength and the methods that show
 * labels, drums, signs or rests write to the same m_Now and lay the sprites at once, so they may
 * come in any order.
 */
#include "game/puzzle/pieces/note_block_look.h"

#include "engine/drawing/particles/particle_system.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/drawing/text/world_text.h"
#include "engine/physics/rigid_body.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/pieces/falling_note_behaviour.h"
#include "game/puzzle/pieces/grabbable.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/puzzle_note_pillar_collider.h"
#include "game/puzzle/pieces/puzzle_note_pillar_controller.h"
#include "game/puzzle/pieces/unstable_chord_controller.h"
#include "game/puzzle/types/river/interacts_with_water.h"

RECORD(BlockMark, position, scale)
RECORD(BlockSheets, length, rim, paper, tile, light, rest, value, note, faces, sign, valueBesideSign, valueAlone, label, faceY,
       wingX, width, paperWidth)
COMPONENT(NoteBlockLook, Component, lengths, signSprites, drumPictures, body, bands, pin, leftWing, rightWing, glow, rim, paper,
          light, rest, crumple, face, value, signs, label, foundNote, stepWidth)

namespace {
// Seconds
constexpr float LiftTime = 0.1f, FoldTime = 0.12f, PinTime = 0.15f, SingTime = 0.25f, SingFaceTime = 0.35f, SquashTime = 0.2f;
constexpr float FlapPeriod = 0.5f, BobPeriod = 2, TiltPeriod = 3.1f, NapTime = 2, LeastAwake = 8, MostAwake = 25;
// Shares of its size
constexpr float LiftGrowth = 0.08f, SingGrowth = 0.1f, SnapSquash = 0.08f, PinSquash = 0.04f;
// Degrees
constexpr float FlapAngle = 14, AirTilt = 6, WaterTilt = 3, TiltPerSpeed = 2.5f, MostDragTilt = 14;
// Units
constexpr float BobHeight = 0.055f, PinY = 0.458f, PinDrop = 0.28f;
constexpr float BandFaceX = 0.08f, DrumSide = 0.56f;
constexpr float BandFaceScale = 0.85f, RestFaceAlpha = 0.6f;
constexpr float UpperBandY = 0.19f, LargestNameOfTwo = 0.68f, LargestNameOfThree = 0.6f, NarrowName = 0.85f;
constexpr float TiltShare = 0.25f;  // of the turn that is left, each frame

// Linear and held within 0 and 1; a step of 1 or more arrives at once.
float Towards(float value, bool isOne, float step) { return Clamp01(value + (isOne ? step : -step)); }
// One full swing between -1 and 1 in each period.
float Wave(float time, float period) { return std::sin(time / period * 2 * Pi); }
// Scattered by its age, so that looks draw nothing from the game's source of chance.
float AwakeTime(float age) { return LeastAwake + Repeat(age * 37, MostAwake - LeastAwake); }
// Rises fast to 1 and settles back to 0.
float Bump(float since, float duration) {
    // The root puts the peak at a quarter of the duration: 0.05 s into a squash of 0.2 s. Before 0
    // it gives 0, so a caller can delay a bump by subtracting from the time.
    return since >= 0 && since < duration ? std::sin(std::sqrt(since / duration) * Pi) : 0;
}

void Show(Renderer* renderer, bool isShown) {
    if (renderer && renderer->IsOn() != isShown) renderer->SetOn(isShown);
}

// A missing sprite leaves the one laid before.
void Lay(SpriteRenderer* renderer, const Asset<Sprite>& sprite) {
    if (renderer && sprite) renderer->sprite = sprite;
}

void Place(Component* part, const BlockMark& mark) {
    if (!part) return;
    part->Owner().SetLocalPositionXY(mark.position);
    part->Owner().SetLocalScale({mark.scale, mark.scale, 1});
}

// Fits the longer side to DrumSide times the label's scale: a drum of 2 by 1 units with a label
// scale of 1 gets 0.56 / 2 = 0.28.
BlockMark InPlaceOf(const BlockMark& label, const Sprite& drum) {
    const Vector2 size = drum.WorldSize();
    return {label.position, DrumSide * label.scale / std::max(size.x, size.y)};
}
}  // namespace

void NoteBlockLook::OnEnable() {
    // The next Follow then jumps to the block's present state instead of easing into it.
    m_Now.isNew = true;
    m_Now.age =
        Owner().Position().x + static_cast<float>(Owner().Parent()->SiblingIndex()) * 0.77f;  // out of step with the others
    // An age of 2 gives 74, which wraps within 17 to 6, so the first nap comes after 8 + 6 = 14
    // seconds.
    m_Now.untilNap = AwakeTime(m_Now.age);
}

void NoteBlockLook::OnLateFrame() {
    const Situation situation = Watch();
    // Must come before m_Now.isPinned is updated below: Follow compares it with the new situation
    // to notice the moment of pinning.
    Follow(situation, Time::Delta());
    const EBlockMood mood = MoodIn(situation);
    if (mood != m_Now.mood || situation.isPinned != m_Now.isPinned) {
        m_Now.mood = mood;
        m_Now.isPinned = situation.isPinned;
        LaySheets();
    }
    PoseBody(situation);
    PoseWings();
    PosePin();
    PoseGlow();
}

void NoteBlockLook::OnReset() { m_Now = {}; }

// Takes the longest sheets that are no longer than the block and stretches them. With sheets for
// 4, 2 and 1 quarters, a block of 3 uses those for 2 at a width of 1.5. A block shorter than them
// all uses the last.
void NoteBlockLook::SetLength(float quarters) {
    const auto found = std::ranges::find_if(lengths, [&](const BlockSheets& sheets) { return sheets.length <= quarters; });
    // With no lengths at all, size() - 1 wraps to a huge index, and Sheets() answers null.
    m_Now.sheets = found == lengths.end() ? lengths.size() - 1 : found - lengths.begin();
    // An odd length hides the note value, since the sheets' value would be that of another length.
    m_Now.isOddLength = found == lengths.end() || found->length != quarters;
    float width = 1, height = 1;
    if (const BlockSheets* sheets = Sheets()) {
        width = quarters / sheets->length;
        // With a step of 0.5, a block of 2 quarters may take 1 unit; sheets 1.25 wide then shrink
        // to 0.8.
        if (stepWidth > 0) width = std::min(width, stepWidth * quarters / sheets->width);
        // Measured by the longest sheets, so blocks of every length get the same height.
        if (stepWidth > 0) height = std::min(height, stepWidth / lengths.front().width);
    }
    // The block itself is stretched by its quarters, so this divides them out: 1.5 / 3 = 0.5 for
    // the block of 3 above.
    Owner().SetLocalScale({DivideOrZero(width, quarters), height, 1});
    LaySheets();
}

void NoteBlockLook::ShowLabel(const std::string& text) {
    if (!label) return;
    // A drum would otherwise keep the place of the mood's face once the label is empty.
    m_Now.drum = {};
    label->SetText(text);
    LaySheets();
}

void NoteBlockLook::ShowDrum(const std::string& instrumentName, int row) {
    // Without a picture the mood's face stays. A label with text hides the face, drum or not.
    m_Now.drum = PictureOfDrum(drumPictures, instrumentName, row);
    LaySheets();
}

void NoteBlockLook::ShowSigns(std::span<const int> wheelPlaces) {
    m_Now.hasSigns = !wheelPlaces.empty();
    for (size_t index = 0; index < signs.size(); ++index) {
        // Signs beyond the given places, and those with a negative place, are hidden.
        const int place = index < wheelPlaces.size() ? wheelPlaces[index] : -1;
        Show(signs[index], place >= 0);
        if (place >= 0) Lay(signs[index], signSprites.at(place));
    }
    LaySheets();
}

// Stays a rest until OnReset; no situation wakes it.
void NoteBlockLook::ShowRest() {
    m_Now.isRest = true;
    // Set here so that the sleeping face is laid now, not a frame later.
    m_Now.mood = EBlockMood::Sleep;
    LaySheets();
}

void NoteBlockLook::ShowFound(Color color) {
    // isNew holds until the first late frame after enabling.
    if (!foundNote || !Sheets() || m_Now.isNew || !body->IsActiveInTree()) return;
    foundNote->sprites = {Sheets()->note};
    foundNote->color = color;
    foundNote->Restart();
}

// A block without a Grabbable can only be wrong; the rest of its situation stays false. One with a
// Grabbable must also have a NoteObject and a RigidBody.
NoteBlockLook::Situation NoteBlockLook::Watch() const {
    const Object& block = *Owner().Parent();
    Situation now;
    if (const auto unstable = block.Get<UnstableChordController>()) now.isWrong = unstable->IsActive();
    const auto grabbable = block.Get<Grabbable>();
    if (!grabbable) return now;
    const auto water = block.Get<InteractsWithWater>();
    const auto falling = block.Get<FallingNoteBehaviour>();
    const PuzzleNotePillarController* pillar = block.Get<NoteObject>()->PillarController();
    now.isHeld = !grabbable->IsFree() || (pillar && pillar->colliderLogic->IsMoveAction());
    now.isSnapped = grabbable->snappedTo;
    // On a pillar only the solved pillar counts, even if the block is fixed or disabled.
    now.isPinned = pillar ? pillar->IsPillarSolved() : grabbable->isFixed || grabbable->IsDisabled();
    now.isWrong |= (falling && falling->IsStunned()) || (water && water->IsSinking());
    now.isSwimming = water && water->IsSubmerged();
    // Reads isWrong, so it must follow the line that completes it. A held block still counts as
    // flying; PoseBody takes away its hovering.
    now.isFlying = !water && !now.isSnapped && !grabbable->isFixed && !now.isWrong && !m_Now.isRest;
    now.sideSpeed = block.Get<RigidBody>()->velocity.x;
    return now;
}

void NoteBlockLook::Follow(const Situation& situation, float seconds) {
    State& now = m_Now;
    const bool isNew = std::exchange(now.isNew, false);
    const float step = isNew ? LongAgo : seconds;  // what it was built as needs no motion
    // Only the change to snapped starts the squash, and not for a block that was already snapped
    // when enabled.
    if (situation.isSnapped && !now.wasSnapped && !isNew) now.sinceSnapped = 0;
    if (situation.isPinned && !now.isPinned && !isNew) now.sincePinned = 0;
    now.wasSnapped = situation.isSnapped;
    for (float* since : {&now.age, &now.sinceSung, &now.sinceSnapped, &now.sincePinned}) *since += seconds;

    now.lifted = Towards(now.lifted, situation.isHeld, step / LiftTime);
    now.wings = Towards(now.wings, situation.isFlying, step / FoldTime);
    now.pinned = Towards(now.pinned, situation.isPinned, step / PinTime);
    now.sway = Towards(now.sway, situation.isSwimming && !situation.isHeld, step / FoldTime);
    // Leans against its motion: a speed of 4 gives -10 degrees, and 8 would give -20 but stops at
    // -14.
    const float tilt = situation.isHeld ? Clamp(-situation.sideSpeed * TiltPerSpeed, -MostDragTilt, MostDragTilt) : 0;
    // From 0 towards 8 degrees the frames give 2, 3.5, then about 4.6.
    now.tilt = Lerp(now.tilt, tilt, TiltShare);

    now.untilNap -= seconds;
    // Below 0 it naps, and after NapTime a new waking time is drawn. Singing ends a nap early.
    if (now.untilNap < -NapTime || (now.untilNap < 0 && now.sinceSung < SingFaceTime)) now.untilNap = AwakeTime(now.age);
}

// The order is the priority: a wrong block looks dizzy even while it sings, and a pinned one sings
// before it grins. Held or snapped blocks don't nap.
EBlockMood NoteBlockLook::MoodIn(const Situation& situation) const {
    if (m_Now.isRest) return EBlockMood::Sleep;
    if (situation.isWrong) return EBlockMood::Dizzy;
    if (m_Now.sinceSung < SingFaceTime) return EBlockMood::Sing;
    if (situation.isPinned) return EBlockMood::Grin;
    return m_Now.untilNap < 0 && !situation.isHeld && !situation.isSnapped ? EBlockMood::Sleep : EBlockMood::Smile;
}

void NoteBlockLook::PoseBody(const Situation& situation) {
    const State& now = m_Now;
    const float size = 1 + LiftGrowth * now.lifted + SingGrowth * Bump(now.sinceSung, SingTime);
    // The pin's squash waits for PinTime, when the pin has reached its lowest point.
    const float squash =
        SnapSquash * Bump(now.sinceSnapped, SquashTime) + PinSquash * Bump(now.sincePinned - PinTime, SquashTime);
    // Lifting fades the hovering out, so a held block doesn't bob under the finger.
    const float hovering = now.wings * (1 - now.lifted);
    const float rocking = AirTilt * hovering + (situation.isPinned ? 0 : WaterTilt * now.sway);
    // Gets wider as it gets flatter: a full snap squash of 0.08 gives 1.04 by 0.92.
    body->SetLocalScale({size * (1 + squash / 2), size * (1 - squash), 1});
    body->SetLocalPositionXY({0, BobHeight * hovering * Wave(now.age, BobPeriod)});
    body->SetLocalAngle(now.tilt + rocking * Wave(now.age, TiltPeriod));
}

void NoteBlockLook::PoseWings() {
    // The left wing answers for both: where it exists, the right one must too.
    if (!leftWing) return;
    const bool areOut = m_Now.wings > 0;
    const float angle = FlapAngle * Wave(m_Now.age, FlapPeriod);
    for (const auto& [wing, side] : {std::pair(leftWing.Get(), -1.f), std::pair(rightWing.Get(), 1.f)}) {
        if (wing->IsActive() != areOut) wing->SetActive(areOut);
        if (!areOut) continue;
        // The left wing is the mirror image, by a negative scale and the opposite angle, so both
        // beat together.
        wing->SetLocalScale({side * m_Now.wings, 1, 1});
        wing->SetLocalAngle(side * angle);
    }
}

void NoteBlockLook::PosePin() {
    if (rim) rim->material.alpha = 1 - m_Now.pinned;
    Show(rim, m_Now.pinned < 1 && !m_Now.isRest);
    if (!pin) return;
    const bool isIn = m_Now.pinned > 0 && !m_Now.isRest;
    if (pin->IsActive() != isIn) pin->SetActive(isIn);
    // The square makes it speed up like a fall: the height is 0.738 at share 0, 0.668 at a half
    // and 0.458 at 1.
    if (isIn) pin->SetLocalPositionXY({0, PinY + PinDrop * (1 - m_Now.pinned * m_Now.pinned)});
}

void NoteBlockLook::PoseGlow() {
    Show(glow, m_Now.sinceSung < SingFaceTime);
    if (glow) glow->material.alpha = Bump(m_Now.sinceSung, SingFaceTime);
}

// Derives what is shown from m_Now alone. Visibility comes first, so it is right even where there
// are no sheets.
void NoteBlockLook::LaySheets() {
    const State& now = m_Now;
    const bool hasLabel = label && !label->GetText().empty();
    Show(rest, now.isRest);
    Show(paper, !now.isRest);
    Show(light, !now.isRest);
    Show(value, !now.isRest && !now.isOddLength);
    Show(face, !hasLabel);
    Show(crumple, now.mood == EBlockMood::Dizzy);
    if (face) face->material.alpha = now.isRest ? RestFaceAlpha : 1;

    const BlockSheets* sheets = Sheets();
    if (!sheets) return;
    Lay(rim, sheets->rim);
    Lay(paper, now.isPinned ? sheets->tile : sheets->paper);
    Lay(light, sheets->light);
    Lay(rest, sheets->rest);
    Lay(value, sheets->value);
    // faces needs an entry for each mood that can occur, as at() throws beyond its end.
    Lay(face, now.drum ? now.drum : sheets->faces.at(static_cast<size_t>(now.mood)));
    if (value) value->color.a = TunerPuzzles::Instance()->alphaNoteBlockNotation;
    Place(value, now.hasSigns ? sheets->valueBesideSign : sheets->valueAlone);
    // One crumple serves all lengths, drawn for the longest and narrowed to the others.
    if (crumple) crumple->Owner().SetLocalScale({sheets->width / lengths.front().width, 1, 1});
    if (leftWing) leftWing->SetLocalPositionXY({-sheets->wingX, leftWing->LocalPosition().y});
    if (rightWing) rightWing->SetLocalPositionXY({sheets->wingX, rightWing->LocalPosition().y});
    // Blocks of several notes place their own face and label, so the lines below are for a single
    // sign or none.
    if (signs.size() > 1) return LayBandMarks(*sheets);
    if (!signs.empty()) Place(signs.front(), sheets->sign);
    Place(label, sheets->label);
    Place(face, now.drum ? InPlaceOf(sheets->label, *now.drum) : BlockMark{{0, now.isRest ? 0 : sheets->faceY}});
}

// The signs stand in a column on the left, one on each band, and the face makes room for them.
void NoteBlockLook::LayBandMarks(const BlockSheets& sheets) {
    const bool isNarrow = sheets.length < 1;
    // Hidden by alpha, because ShowSigns decides whether they are on. A block with several signs
    // must have them all, and its bands.
    for (const Ref<SpriteRenderer>& sign : signs) sign->material.alpha = isNarrow ? 0 : 1;
    const bool makesRoom = m_Now.hasSigns && !isNarrow;
    const BlockMark middle{.position = {makesRoom ? BandFaceX : 0, 0}, .scale = makesRoom ? BandFaceScale : 1};
    Place(face, middle);
    // The name stands on one band, clear of the lines between them: of two on the upper, of three on the middle one.
    const BlockMark name = signs.size() == 2 ? BlockMark{{middle.position.x, UpperBandY}, LargestNameOfTwo}
                                             : BlockMark{middle.position, LargestNameOfThree};
    // Never above 0.85 of the sheets' own label scale: with 0.6 there, a name of two notes gets
    // 0.51 instead of 0.68.
    Place(label, {.position = name.position, .scale = std::min(name.scale, NarrowName * sheets.label.scale)});
    bands->SetLocalScale({sheets.paperWidth / lengths.front().paperWidth, 1, 1});
}
