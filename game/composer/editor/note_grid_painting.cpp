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

constexpr float BlockHeight = 100, RowHeight = 105.6f;
constexpr float LargestBlock = 1.3f;          // times the width of a beat, where few rows fill the view
constexpr float ShortBlock = 48;              // a narrower one has its own sprite, and no face
constexpr float TinyScale = 0.35f;            // a smaller block is only its colour
constexpr float HeldRise = 0.1f;              // rows
constexpr Edges NoteAir{-10, -16, -10, -20};  // rim and shadow
constexpr float GripInset = 17;

// A block's face, and below it the sign of its length. The shares are those of the block's width.
constexpr float FaceWidth = 92, FaceScale = 0.86f, FaceShare = 0.88f, FaceRise = 9, TextShare = 0.72f;
constexpr float IconSide = 80, SignSide = 27, SignDrop = 29, LoneSignDrop = 4, SignAlpha = 0.75f;

constexpr float PlainRow = 0.2f, RootRow = 0.36f, MarkedRow = 0.45f, UnmarkedRow = 0.03f;  // shares of the notes' colour
constexpr float RowNameInset = 14, LeastNamedRow = 50;                                     // in a lower row its name is smaller
constexpr float DrumShare = 0.85f, DrumAlpha = 0.7f;  // the picture of a row: of its square; paler than a note

constexpr float BarLineWidth = 4, LineWidth = 2;
constexpr float BarAlpha = 0.5f, BeatAlpha = 0.24f, StepAlpha = 0.1f, RowAlpha = 0.08f;

void Stamp(Batch& batch, const Sprite& sprite, Vector2 position, float scale, Color color = {}) {
    const Rect place = sprite.Place(sprite.size * scale);
    batch.AddSprite(sprite, {place.min + position, place.max + position}, color);
}

const Sprite* SignOf(int length, const NoteGrid::Look& look) {
    switch (length) {
        case 1: return look.signSixteenth.Get();
        case 2: return look.signEighth.Get();
        case Beat: return look.signQuarter.Get();
        default: return nullptr;
    }
}
}  // namespace

void NoteGrid::Paint(Batch& batch, float) {
    if (!SequencerTransport::Instance()->Track(m_TrackNumber)) return;
    // The panels around it hide what reaches beyond its rectangle.
    PaintRows(batch);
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
        case ScaleType::Major_Pentatonic:
        case ScaleType::Minor_Pentatonic: return notes.IsPentatonicScaleNote(note);
        default: return false;
    }
}

void NoteGrid::PaintRows(Batch& batch) {
    const Rect area = LocalRect();
    const float height = m_View.Cell().y;
    const int end = std::min(static_cast<int>(m_View.ToPlace(m_View.area).y) + 1, Track().RowCount());
    for (int row = static_cast<int>(m_View.Corner().y); row < end; ++row) {
        const Note note = InstrumentManager::Instance()->GetNote(Track().InstrumentName(), row);
        const bool isRoot = !Track().IsDrum() && (note - SequencerManager::Instance()->ScaleKey()) % SemitonesPerOctave == 0;
        float share = isRoot ? RootRow : PlainRow;
        if (m_Highlighted != ScaleType::MaxCount) share = IsRowHighlighted(row) ? MarkedRow : UnmarkedRow;
        const float bottom = area.min.y + m_View.ToPoint({0, float(row)}).y;
        batch.AddRect({{area.min.x, bottom}, {area.max.x, bottom + height}},
                      Lerp(TunerSequencer::Instance()->colorGridBackground, m_RowColors.at(row), share));
        if (!isRoot) continue;
        m_RootNotes.Print(
            batch, Owner(), *rootNoteLook, NoteManager::GetSheetDataNoteString(note),
            {.position = {area.min.x + RowNameInset, bottom + height / 2}, .scale = std::min(height / LeastNamedRow, 1.f)});
    }
}

void NoteGrid::PaintDrums(Batch& batch) const {
    const auto kit = drumPictures.find(Track().InstrumentName());
    if (kit == drumPictures.end()) return;
    const float side = std::min(m_View.Cell().y, RowHeight);
    for (int row = 0; row < std::min<int>(Track().RowCount(), std::ssize(kit->second)); ++row) {
        const Sprite& picture = *kit->second[row];
        const Vector2 middle{side / 2, m_View.ToPoint({0, float(row) + 0.5f}).y};
        Stamp(batch, picture, LocalRect().min + middle, DrumShare * side / std::max(picture.size.x, picture.size.y),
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
    const int spacing = hasColumns ? m_View.columnSteps : bar;
    const Vector2 end = m_View.ToPlace(m_View.area);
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

void NoteGrid::PaintNotes(Batch& batch) {
    const SequencerTrack& track = Track();
    const Tuner& tuner = *Tuner::Instance();
    const auto stepSeconds = static_cast<float>(SequencerManager::Instance()->StepDuration());
    const Vector2 first = m_View.Corner(), end = m_View.ToPlace(m_View.area);
    for (const GridNote& note : track.Notes()) {
        if (float(note.gridX) > end.x) break;
        if (float(note.gridX + note.length) < first.x || float(note.gridY + 1) < first.y || float(note.gridY) > end.y) continue;
        Vector2 offset = m_Landing && m_Landing->note == note ? m_Landing->offset : Vector2();
        const std::optional<float> age = SequencerTransport::SecondsSince(note.gridX, track);
        if (age) offset.y += tuner.noteJumpEffectHeightMultiplierTrackEditor * Clamp01(1 - *age / tuner.noteJumpEffectDuration);
        PaintNote(batch, note, offset, age && *age < stepSeconds * float(note.length));
    }
    if (IsHoldingNote()) PaintNote(batch, m_HeldNote, {0, m_Gesture == EGesture::Move ? HeldRise : 0}, true);
}

void NoteGrid::PaintNote(Batch& batch, GridNote note, Vector2 offset, bool isSinging) {
    const Vector2 cell = m_View.Cell();
    const float scale = std::min(cell.y, m_View.Beat() * LargestBlock) / RowHeight;
    const Vector2 left = LocalRect().min + m_View.ToPoint(Vector2{float(note.gridX), float(note.gridY) + 0.5f} + offset);
    const Rect block{left + Vector2{scale, -BlockHeight * scale / 2},
                     left + Vector2{cell.x * float(note.length) - scale, BlockHeight * scale / 2}};
    const Color tint = m_RowColors.at(note.gridY);
    if (scale < TinyScale) return batch.AddRect(block, isSinging ? Lerp(tint, Color::White(), 0.5f) : tint);

    const bool isShort = block.Width() < ShortBlock * scale;
    const Edges air{NoteAir.left * scale, NoteAir.right * scale, NoteAir.top * scale, NoteAir.bottom * scale};
    batch.AddSliced(isShort ? *look.shortNote : *look.note, air.Inside(block), Color(), {.unitsPerPixel = scale});
    batch.AddSliced(isShort ? *look.shortNoteTint : *look.noteTint, block, tint, {.unitsPerPixel = scale});
    PaintFace(batch, note, block, scale, isSinging);
    if (note.length > Beat && !Track().IsDrum())
        Stamp(batch, *look.grip, {block.max.x - GripInset * scale, block.Center().y}, scale);
}

void NoteGrid::PaintFace(Batch& batch, GridNote note, const Rect& block, float scale, bool isSinging) {
    const float width = std::min(block.Width(), RowHeight * scale);
    const Vector2 middle{note.length > Beat ? block.min.x + width / 2 : block.Center().x, block.Center().y};
    if (const std::string& text = m_RowTexts.at(note.gridY); !text.empty()) {
        return m_NoteTexts.Print(batch, Owner(), *noteTextLook, text,
                                 {.position = middle, .scale = scale, .widthMax = width * TextShare});
    }
    const bool hasFace = width >= ShortBlock * scale;
    if (hasFace) {
        const Asset<Sprite>& shorter = note.length < Beat ? look.faceShort : look.faceQuarter;
        const Asset<Sprite>& resting = note.length > Beat ? look.faceLong : shorter;
        const float faceScale = std::min(FaceScale * scale, FaceShare * width / FaceWidth);
        Stamp(batch, isSinging ? *look.faceSinging : *resting, middle + Vector2{0, FaceRise * scale}, faceScale);
    }
    if (const Sprite* sign = SignOf(note.length, look)) {
        Stamp(batch, *sign, middle - Vector2{0, (hasFace ? SignDrop : LoneSignDrop) * scale}, SignSide * scale / IconSide,
              noteTextLook->color.WithAlpha(SignAlpha));
    }
}
