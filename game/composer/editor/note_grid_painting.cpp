// How the NoteGrid looks. Sizes are those of a block 100 high.

#include "engine/drawing/batch.h"
#include "engine/drawing/sprite.h"
#include "engine/interface/text.h"
#include "game/composer/editor/note_grid.h"
#include "game/composer/sequencer_track.h"
#include "game/composer/sequencer_transport.h"
#include "game/core/context/area_tuners.h"
#include "game/core/context/tuner.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/music/theory/note_manager.h"

namespace {
constexpr int Beat = InstrumentManager::Beat;

// A block takes 100 of the 105.6 units of its row, which leaves a gap between rows. The scale of a
// block is its row's height divided by RowHeight, so nearly all other sizes here are multiplied by
// that scale before they are painted.
constexpr float BlockHeight = 100, RowHeight = 105.6f;
constexpr float LargestBlock = 1.3f;          // times the width of a beat, where few rows fill the view
constexpr float ShortBlock = 48;              // a narrower one has its own sprite, and no face
constexpr float TinyScale = 0.35f;            // a smaller block is only its colour
constexpr float HeldRise = 0.1f;              // rows
// Negative edges make Inside() grow the rectangle, so the paper reaches beyond the block while the
// tint keeps to the block itself.
constexpr Edges NoteAir{-10, -16, -10, -20};  // rim and shadow
constexpr float GripInset = 17;

// A block's face, and below it the sign of its length. The shares are those of the block's width.
constexpr float FaceWidth = 92, FaceScale = 0.86f, FaceShare = 0.88f, FaceRise = 9, TextShare = 0.72f;
constexpr float IconSide = 80, SignSide = 27, SignDrop = 29, LoneSignDrop = 4, SignAlpha = 0.75f;

constexpr float PlainRow = 0.2f, RootRow = 0.36f, MarkedRow = 0.45f, UnmarkedRow = 0.03f;  // shares of the notes' colour
constexpr float RowNameInset = 14, LeastNamedRow = 50;                                     // in a lower row its name is smaller
constexpr float DrumShare = 0.85f, DrumAlpha = 0.7f;  // the picture of a row: of its square; paler than a note

constexpr float ShakeWidth = 9, ShakeSpeed = 42;  // of what stands in a new note's way: pixels, and radians a second

// These widths aren't multiplied by a scale, so the lines stay equally thick at every zoom.
constexpr float BarLineWidth = 4, LineWidth = 2;
constexpr float BarAlpha = 0.5f, BeatAlpha = 0.24f, StepAlpha = 0.1f, RowAlpha = 0.08f;

void Stamp(Batch& batch, const Sprite& sprite, Vector2 position, float scale, Color color = {}) {
    const Rect place = sprite.Place(sprite.size * scale);
    batch.AddSprite(sprite, {place.min + position, place.max + position}, color);
}

// Null for lengths without a sign of their own, and callers must check for it. The switch compiles
// only while Beat is neither 1 nor 2.
const Sprite* SignOf(int length, const NoteGrid::Look& look) {
    switch (length) {
        case 1: return look.signSixteenth.Get();
        case 2: return look.signEighth.Get();
        case Beat: return look.signQuarter.Get();
        default: return nullptr;
    }
}

// The width that a face, text or picture may use: that of the block, but at most that of a square
// as high as the row. At scale 1 a block 300 wide gives 105.6, one 60 wide gives 60.
float FaceRoom(const Rect& place, float scale) { return std::min(place.Width(), RowHeight * scale); }
// As RowHeight is above ShortBlock, this comes down to the block's width being at least
// ShortBlock, the opposite of isShort in PaintPaper. Keep the two in step, or faces would land on
// the short sprite.
bool HasFace(const Rect& place, float scale) { return FaceRoom(place, scale) >= ShortBlock * scale; }

// In a note longer than a beat the face sits in the square at its start, which leaves the end free
// for the grip. In others it is centred.
Vector2 FaceMiddle(GridNote note, const Rect& place, float scale) {
    return {note.length > Beat ? place.min.x + FaceRoom(place, scale) / 2 : place.Center().x, place.Center().y};
}
}  // namespace

void NoteGrid::Paint(Batch& batch, float) {
    // Track() is used by all the painters below, so nothing is painted until the transport has a
    // track of this number.
    if (!SequencerTransport::Instance()->Track(m_TrackNumber)) return;
    // The panels around it hide what reaches beyond its rectangle.
    PaintRows(batch);
    // Each layer covers the one before: the lines need the rows beneath them, and the notes must
    // hide both the lines and the pictures of the drums.
    PaintLines(batch);
    PaintDrums(batch);
    PaintNotes(batch);
}

bool NoteGrid::IsRowHighlighted(int gridY) const {
    const NoteManager& notes = *NoteManager::Instance();
    const Note note = InstrumentManager::Instance()->GetNote(Track().InstrumentName(), gridY);
    switch (m_Highlighted) {
        case ScaleType::Major: return notes.IsMajorScaleNote(note);
        case ScaleType::Minor: return notes.IsMinorScaleNote(note);
        // Major and minor pentatonic share one test. Chromatic and MaxCount fall to the default,
        // so no row counts as highlighted.
        case ScaleType::Major_Pentatonic:
        case ScaleType::Minor_Pentatonic: return notes.IsPentatonicScaleNote(note);
        default: return false;
    }
}

void NoteGrid::PaintRows(Batch& batch) {
    const Rect area = LocalRect();
    const float height = m_View.Cell().y;
    // The end is exclusive: the row that the top edge cuts through is still painted, but none
    // beyond the track's last.
    const int end = std::min(static_cast<int>(m_View.ToPlace(m_View.area).y) + 1, Track().RowCount());
    for (int row = static_cast<int>(m_View.Corner().y); row < end; ++row) {
        const Note note = InstrumentManager::Instance()->GetNote(Track().InstrumentName(), row);
        // Only a remainder of zero matters, so a note below the key works too: 12 semitones under
        // it gives -12 % 12 = 0. Drums have no root.
        const bool isRoot = !Track().IsDrum() && (note - SequencerManager::Instance()->ScaleKey()) % SemitonesPerOctave == 0;
        float share = isRoot ? RootRow : PlainRow;
        // While a scale is highlighted, its share replaces that of the root row as well, though
        // the root's name is still printed.
        if (m_Highlighted != ScaleType::MaxCount) share = IsRowHighlighted(row) ? MarkedRow : UnmarkedRow;
        const float bottom = area.min.y + m_View.ToPoint({0, float(row)}).y;
        batch.AddRect({{area.min.x, bottom}, {area.max.x, bottom + height}},
                      Lerp(TunerSequencer::Instance()->colorGridBackground, m_RowColors.at(row), share));
        if (!isRoot) continue;
        // The name shrinks with its row: in a row 25 high it has a scale of 0.5, and from 50 up it
        // keeps its full size.
        m_RootNotes.Print(
            batch, Owner(), *rootNoteLook, NoteManager::GetSheetDataNoteString(note),
            {.position = {area.min.x + RowNameInset, bottom + height / 2}, .scale = std::min(height / LeastNamedRow, 1.f)});
    }
}

void NoteGrid::PaintDrums(Batch& batch) const {
    const float side = std::min(m_View.Cell().y, RowHeight);
    for (int row = 0; row < Track().RowCount(); ++row) {
        const Asset<Sprite> picture = DrumPicture(row);
        if (!picture) continue;
        // The x doesn't go through the view, so the pictures stay at the left edge while the grid
        // scrolls sideways beneath them. Only the height follows the row.
        const Vector2 middle{side / 2, m_View.ToPoint({0, float(row) + 0.5f}).y};
        // The longer side decides, so that a picture of any shape fits: in a row 80 high, one of
        // 200 by 100 gets 0.85 * 80 / 200 = 0.34 and is 68 wide.
        Stamp(batch, *picture, LocalRect().min + middle, DrumShare * side / std::max(picture->size.x, picture->size.y),
              Color::White().WithAlpha(DrumAlpha));
    }
}

// Zoomed far out, the lines of the columns go, and later those of the bars.
void NoteGrid::PaintLines(Batch& batch) const {
    const TunerSequencer& tuner = *TunerSequencer::Instance();
    const float sizeMax =
        Tuner::Instance()->IsPhoneDevice() ? tuner.gridLineCameraSizeMax_Phone : tuner.gridLineCameraSizeMax_Tablet;
    if (m_View.Size() > sizeMax + tuner.gridLineCameraSizeMax_BarLineOffset) return;
    const Rect area = LocalRect();
    const bool hasColumns = m_View.Size() <= sizeMax;
    const int bar = SequencerManager::Instance()->GetGridCountPerBar();
    // Between the two size limits only the bars are drawn, so the loop goes from bar to bar.
    // Either spacing must be above zero, as it is both divisor and stride.
    const int spacing = hasColumns ? m_View.columnSteps : bar;
    const Vector2 end = m_View.ToPlace(m_View.area);
    // Integer division starts the loop on a multiple of the spacing at or before the left edge:
    // with a corner at 13.7 and a spacing of 4 it starts at 12. Starting at the corner itself
    // would shift the lines as the view scrolls.
    for (int step = static_cast<int>(m_View.Corner().x) / spacing * spacing; float(step) <= end.x; step += spacing) {
        const float x = area.min.x + m_View.ToPoint({float(step), 0}).x;
        const float columnAlpha = step % Beat == 0 ? BeatAlpha : StepAlpha;
        const bool isBar = step % bar == 0;
        batch.AddRect(Rect::Around({x, area.Center().y}, {isBar ? BarLineWidth : LineWidth, area.Height()}),
                      color.WithAlpha(isBar ? BarAlpha : columnAlpha));
    }
    for (float row = std::ceil(m_View.Corner().y); hasColumns && row < end.y; ++row) {
        const float y = area.min.y + m_View.ToPoint({0, row}).y;
        batch.AddRect(Rect::Around({area.Center().x, y}, {area.Width(), LineWidth}), color.WithAlpha(RowAlpha));
    }
}

Asset<Sprite> NoteGrid::DrumPicture(int row) const { return PictureOfDrum(drumPictures, Track().InstrumentName(), row); }

// Those that move are painted over the others.
void NoteGrid::PaintNotes(Batch& batch) {
    const SequencerTrack& track = Track();
    const Tuner& tuner = *Tuner::Instance();
    const auto stepSeconds = static_cast<float>(SequencerManager::Instance()->StepDuration());
    const Vector2 first = m_View.Corner(), end = m_View.ToPlace(m_View.area);
    std::vector<Block> resting, moving;
    for (const GridNote& note : track.Notes()) {
        // Leaving the loop here relies on the notes being ordered by gridX; in another order,
        // notes in view could be skipped.
        if (float(note.gridX) > end.x) break;
        if (float(note.gridX + note.length) < first.x || float(note.gridY + 1) < first.y || float(note.gridY) > end.y) continue;
        Vector2 offset = m_Landing && m_Landing->note == note ? m_Landing->offset : Vector2();
        const std::optional<float> age = SequencerTransport::SecondsSince(note.gridX, track);
        // The jump is highest as the note begins to sound and sinks evenly to zero: with a
        // duration of 0.2 seconds, 0.75 of the height is left after 0.05.
        if (age) offset.y += tuner.noteJumpEffectHeightMultiplierTrackEditor * Clamp01(1 - *age / tuner.noteJumpEffectDuration);
        // The offset is in steps, so the pixels are divided by the width of a step. m_Refusal is
        // read unchecked: IsInTheWay may be true only while there is one.
        if (IsInTheWay(note)) offset.x += ShakeWidth / m_View.Cell().x * std::sin(m_Refusal->secondsLeft * ShakeSpeed);
        const bool isSinging = age && *age < stepSeconds * float(note.length);
        (offset == Vector2() ? resting : moving).push_back(BlockOf(note, offset, isSinging));
    }
    // The held note is painted from m_HeldNote, last and always with the singing look. It is
    // lifted only while it moves; a stretched one stays level with its row.
    if (IsHoldingNote()) moving.push_back(BlockOf(m_HeldNote, {0, m_Gesture == EGesture::Move ? HeldRise : 0}, true));
    // Two calls, because PaintBlocks paints all papers before all faces: in a single one, the face
    // of a resting note would show on top of a moving note's paper.
    PaintBlocks(batch, resting);
    PaintBlocks(batch, moving);
}

NoteGrid::Block NoteGrid::BlockOf(GridNote note, Vector2 offset, bool isSinging) const {
    const Vector2 cell = m_View.Cell();
    // The row's height sets the scale unless beats are narrow: with rows 105.6 high and beats 60
    // wide, 60 * 1.3 = 78 wins and the scale is about 0.74. The block then stays centred in its
    // row.
    const float scale = std::min(cell.y, m_View.Beat() * LargestBlock) / RowHeight;
    const Vector2 left = LocalRect().min + m_View.ToPoint(Vector2{float(note.gridX), float(note.gridY) + 0.5f} + offset);
    const Vector2 half{0, BlockHeight * scale / 2};
    // Each end is drawn in by one scaled unit, so that notes that follow each other directly still
    // show a gap.
    return {
        note, {left + Vector2{scale, 0} - half, left + Vector2{cell.x * float(note.length) - scale, 0} + half}, scale, isSinging};
}

// Layer by layer, as each change of the atlas page is a call to the graphics card.
void NoteGrid::PaintBlocks(Batch& batch, std::span<const Block> blocks) {
    for (const Block& block : blocks) PaintPaper(batch, block);
    // The scale comes from the view alone, so the first block speaks for all. The test for an
    // empty span must come first, as front() needs an element.
    if (blocks.empty() || blocks.front().scale < TinyScale) return;
    for (const Block& block : blocks) PaintFace(batch, block);
    for (const Block& block : blocks) PaintSigns(batch, block);
}

void NoteGrid::PaintPaper(Batch& batch, const Block& block) const {
    const auto& [note, place, scale, isSinging] = block;
    // Every row that holds a note needs an entry in m_RowColors, since at() throws for one out of
    // range. The same goes for m_RowTexts below.
    const Color tint = m_RowColors.at(note.gridY);
    if (scale < TinyScale) return batch.AddRect(place, isSinging ? Lerp(tint, Color::White(), 0.5f) : tint);
    const bool isShort = place.Width() < ShortBlock * scale;
    const Edges air{NoteAir.left * scale, NoteAir.right * scale, NoteAir.top * scale, NoteAir.bottom * scale};
    batch.AddSliced(isShort ? *look.shortNote : *look.note, air.Inside(place), Color(), {.unitsPerPixel = scale});
    batch.AddSliced(isShort ? *look.shortNoteTint : *look.noteTint, place, tint, {.unitsPerPixel = scale});
    if (note.length > Beat && !Track().IsDrum())
        Stamp(batch, *look.grip, {place.max.x - GripInset * scale, place.Center().y}, scale);
}

void NoteGrid::PaintFace(Batch& batch, const Block& block) {
    const auto& [note, place, scale, isSinging] = block;
    const float width = FaceRoom(place, scale);
    const Vector2 middle = FaceMiddle(note, place, scale);
    // The row's text goes before a drum's picture, and that before a face. Text and pictures
    // appear in short blocks too; only faces need the room that HasFace asks for.
    if (const std::string& text = m_RowTexts.at(note.gridY); !text.empty()) {
        return m_NoteTexts.Print(batch, Owner(), *noteTextLook, text,
                                 {.position = middle, .scale = scale, .widthMax = width * TextShare});
    }
    if (const Asset<Sprite> drum = m_ShowsDrums ? DrumPicture(note.gridY) : Asset<Sprite>())
        return Stamp(batch, *drum, middle, DrumShare * width / std::max(drum->size.x, drum->size.y));
    if (!HasFace(place, scale)) return;
    const Asset<Sprite>& shorter = note.length < Beat ? look.faceShort : look.faceQuarter;
    const Asset<Sprite>& resting = note.length > Beat ? look.faceLong : shorter;
    // Narrow blocks shrink the face further: at scale 1, a width of 60 gives 0.88 * 60 / 92 =
    // 0.57, while one of 105.6 keeps the 0.86.
    const float faceScale = std::min(FaceScale * scale, FaceShare * width / FaceWidth);
    Stamp(batch, isSinging ? *look.faceSinging : *resting, middle + Vector2{0, FaceRise * scale}, faceScale);
}

void NoteGrid::PaintSigns(Batch& batch, const Block& block) const {
    const auto& [note, place, scale, isSinging] = block;
    const Sprite* sign = SignOf(note.length, look);
    // Signs go only with faces, since a text or a drum's picture takes their place.
    if (!sign || m_ShowsDrums || !m_RowTexts.at(note.gridY).empty()) return;
    // Without a face above it, the sign moves up almost to the middle of the block.
    const float drop = HasFace(place, scale) ? SignDrop : LoneSignDrop;
    Stamp(batch, *sign, FaceMiddle(note, place, scale) - Vector2{0, drop * scale}, SignSide * scale / IconSide,
          noteTextLook->color.WithAlpha(SignAlpha));
}
