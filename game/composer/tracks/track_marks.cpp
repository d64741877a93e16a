/*
 * Paints a track as a small picture: bar lines first, then a mark for each note, placed by step
 * and pitch. Nothing is kept between paints; the flash and the jump of a sounding note are worked
 * out each time from the clock's position. Notes, colours and playing state come from the track
 * that the transport holds under trackNumber, and without such a track nothing is painted.
 */
#include "game/composer/tracks/track_marks.h"

#include "engine/drawing/batch.h"
#include "engine/drawing/sprite.h"
#include "game/composer/sequencer_track.h"
#include "game/composer/sequencer_transport.h"
#include "game/core/context/tuner.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/music/song/sequencer_play_progress.h"

COMPONENT(TrackMarks, Graphic, mark)

namespace {
constexpr float MarkHeight = 18, LineWidth = 3;
constexpr float EndAlpha = 0.8f, BarAlpha = 0.4f;
constexpr int LeastRows = 9;                                                // a tune of fewer stands in the middle
constexpr float FlashSeconds = 0.3f, FlashGrowth = 12, FlashShare = 0.35f;  // a mark that sounds gets thicker and paler
}  // namespace

void TrackMarks::PaintBarLines(Batch& batch) const {
    const Rect area = LocalRect();
    const int bars = SequencerManager::Instance()->SongLength();
    for (int bar = 0; bar <= bars; ++bar) {
        const Vector2 middle{area.min.x + area.Width() * float(bar) / float(bars), area.Center().y};
        batch.AddRect(Rect::Around(middle, {LineWidth, area.Height()}), color.WithAlpha(bar % bars == 0 ? EndAlpha : BarAlpha));
    }
}

void TrackMarks::Paint(Batch& batch, float) {
    const Rect area = LocalRect();
    const SequencerTrack* track = SequencerTransport::Instance()->Track(trackNumber);
    if (!track || !batch.IsVisible(area)) return;
    PaintBarLines(batch);
    // The bar lines are there by now, so an empty track still shows its grid. The minmax below
    // needs at least one note.
    if (track->Notes().empty()) return;

    const auto [lowest, highest] = std::ranges::minmax(track->Notes(), {}, &GridNote::gridY);
    // One colour for each row in use, looked up once rather than for each note; index 0 is the
    // lowest row.
    std::vector<Color> colors;
    for (int row = lowest.gridY; row <= highest.gridY; ++row) {
        colors.push_back(InstrumentManager::Instance()->GetNoteColor(track->InstrumentName(), row));
    }
    const float stepWidth = area.Width() / float(track->StepCount());
    // With a height of 98, the 80 left above one mark are shared by at least 8 gaps, so rows are
    // at most 10 apart. A tune from row 3 to 5 is then 2 * 10 + 18 = 38 high, and starts 19 below
    // the centre.
    const float rowHeight = (area.Height() - MarkHeight) / float(std::max(highest.gridY - lowest.gridY, LeastRows - 1));
    const float bottom = area.Center().y - (rowHeight * float(highest.gridY - lowest.gridY) + MarkHeight) / 2;

    const Tuner& tuner = *Tuner::Instance();
    const float jumpHeight = MarkHeight / 4 * tuner.noteJumpEffectHeightMultiplierMainScreen;
    // While the track is silent, -1 lies before each step from 0 on, so the age is negative and no
    // mark flashes.
    const double now = track->player.IsPlaying() ? SequencerPlayProgress::Instance()->CurrentGridSlotValue() : -1;
    const double stepSeconds = SequencerManager::Instance()->StepDuration();
    for (const GridNote& note : track->Notes()) {
        Vector2 corner{area.min.x + stepWidth * float(note.gridX), bottom + rowHeight * float(note.gridY - lowest.gridY)};
        Color tint = colors[note.gridY - lowest.gridY];
        float growth = 0;
        // At clock position 6, a note on step 4 with steps of 0.125 s is 0.25 s old: it still
        // flashes, and its growth is down from 12 to 2.
        if (const auto age = static_cast<float>((now - note.gridX) * stepSeconds); age >= 0 && age < FlashSeconds) {
            // The jump has a duration of its own; the clamp keeps a mark from sinking below its
            // row when that is shorter than the flash.
            corner.y += jumpHeight * Clamp01(1 - age / tuner.noteJumpEffectDuration);
            tint = Lerp(tint, Color::White(), FlashShare * (1 - age / FlashSeconds));
            growth = FlashGrowth * (1 - age / FlashSeconds);
        }
        // A note that reaches past the end is cut there: on step 30 of 32, a length of 4 is drawn
        // as 2.
        const float width = stepWidth * float(std::min(note.length, track->StepCount() - note.gridX));
        const Rect place{corner - Vector2{0, growth / 2}, corner + Vector2{width, MarkHeight + growth / 2}};
        if (width > mark->size.x) {
            batch.AddSliced(*mark, place, tint, {});
        } else {
            batch.AddSprite(*mark, place, tint);  // a third of the triangles, where there are thousands
        }
    }
}
