/*
 * Shows one track of the song and turns fingers, mouse wheel and playhead into scrolling, zooming
 * and editing. Open chooses the track and must come first. OnPointerDown notes what lies under the
 * finger; a drag then makes the gesture a move, a stretch or a swipe, a second finger makes it a
 * pinch, and a press without a drag ends as a tap. A note that is dragged is lifted from the
 * track, lives in m_HeldNote meanwhile, and returns to the track in DropNote. OnLateFrame carries
 * on all that moves by itself.
 */
#include "game/composer/editor/note_grid.h"

#include "engine/drawing/camera.h"
#include "engine/drawing/sprite.h"
#include "engine/input/input.h"
#include "engine/interface/canvas.h"
#include "engine/interface/event_system.h"
#include "engine/interface/layout.h"
#include "engine/interface/text.h"
#include "game/composer/editor/sequencer_editor_tutorial.h"
#include "game/composer/sequencer_ruler.h"
#include "game/composer/sequencer_track.h"
#include "game/composer/sequencer_transport.h"
#include "game/core/context/area_tuners.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/sound/sound_manager.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/music/song/sequencer_play_progress.h"
#include "game/music/theory/note_manager.h"

RECORD(NoteGrid::Look, note, noteTint, shortNote, shortNoteTint, grip, faceShort, faceQuarter, faceLong, faceSinging, signQuarter,
       signEighth, signSixteenth)
COMPONENT(NoteGrid, Graphic, look, rootNoteLook, noteTextLook, ruler, drumPictures, framingSizeMax, inertia, zoomStep, ZoomIn,
          ZoomOut)

namespace {
constexpr float ScreenHeight = 1080;
constexpr int Beat = InstrumentManager::Beat;
constexpr float Reach = 48;         // pixels from its middle within which a short note answers
constexpr float GripWidth = 44;     // pixels, where the last step is narrower
constexpr float GlideShare = 0.2f;  // of the way, in each frame
constexpr float HeldGlide = 0.5f;   // the share of a glide that a frame leaves while a finger is down
// In pixels a frame; a slower glide no longer scrolls.
constexpr float RestingSpeed = 0.5f;
constexpr float RefusalSeconds = 0.45f;

bool IsSongPlaying() { return SequencerTransport::Instance()->IsCurrentlyPlaying(); }
// While the tutorial runs, swipes, pinches and zooming do nothing, but notes can still be tapped
// and dragged, and the view still follows the playhead.
bool IsViewLocked() { return SequencerEditorTutorial::Instance()->IsRunning(); }

std::string TextOf(Note note, bool isDrum) {
    const NoteManager& notes = *NoteManager::Instance();
    switch (SaveManager::Instance()->NoteFaceType()) {
        case ENoteFaceType::NoteLetter: return isDrum ? "" : NoteManager::GetNoteLetter(note);  // "C1" is no drum
        case ENoteFaceType::NoteNumber:
            return std::to_string(isDrum ? notes.GetBaseScaleNoteNumber(note) : notes.GetScaleNoteNumber(note));
        default: return "";
    }
}
}  // namespace

SequencerTrack& NoteGrid::Track() const { return *NotNone(SequencerTransport::Instance()->Track(m_TrackNumber)); }

// ---- The view

void NoteGrid::Open(int trackNumber) {
    m_TrackNumber = trackNumber;
    const SequencerTrack& track = Track();
    const InstrumentManager& instruments = *InstrumentManager::Instance();
    m_RowColors.clear();
    m_RowTexts.clear();
    for (int row = 0; row < track.RowCount(); ++row) {
        m_RowColors.push_back(instruments.GetNoteColor(track.InstrumentName(), row));
        m_RowTexts.push_back(TextOf(instruments.GetNote(track.InstrumentName(), row), track.IsDrum()));
    }

    // The same case in which TextOf gives drums no letter.
    m_ShowsDrums = track.IsDrum() && SaveManager::Instance()->NoteFaceType() == ENoteFaceType::NoteLetter;

    // FillArea reads the rectangle's size, which must be up to date by then.
    Layout::Update();
    // At least one row, since GridView divides by the row count.
    m_View.grid = {float(track.StepCount()), float(std::max(track.RowCount(), 1))};
    m_View.defaultSize = TunerSequencer::Instance()->trackCameraDefaultSize;
    FillArea();
    // After FillArea, which sets the limit that the size is clamped to.
    m_View.SetSize(m_View.defaultSize);
    m_WantedSize.reset();
    m_Landing.reset();
    m_Refusal.reset();
    m_Glide = {};
    m_IsFollowing = false;
    // FocusOnNotes needs at least one note.
    if (track.IsDrum() || track.Notes().empty()) return FocusOnDefaultOctave();
    FocusOnNotes();
}

// Derives from the area's pixels what the view needs, but leaves its size alone. Callers set the
// size afterwards, so that size and corner are clamped to the new limits.
void NoteGrid::FillArea() {
    const SequencerTrack& track = Track();
    const auto& limits = TunerSequencer::Instance()->trackZoomMax;
    m_View.area = LocalRect().Size();
    // A camera of size 5 shows 10 units on the screen's height, so a note of 1 unit gets 1080 / 10
    // = 108 pixels.
    m_View.beat = SequencerManager::Instance()->GridWorldNoteSize() * ScreenHeight / (2 * m_View.defaultSize);
    if (track.IsDrum()) m_View.beat = std::min(m_View.beat, m_View.area.y / m_View.grid.y);  // all of a kit is in view
    const auto limit = limits.find(InstrumentManager::GetInstrumentType(track.InstrumentName()));
    const float wholeTrack = m_View.SizeThatShows(m_View.grid.x / Beat, m_View.grid.y);
    // Never below the default size, which must stay within reach on a short track, too.
    m_View.sizeMax = std::max(m_View.defaultSize, limit == limits.end() ? wholeTrack : limit->second.Current());
}

void NoteGrid::FocusOnDefaultOctave() {
    const InstrumentManager& instruments = *InstrumentManager::Instance();
    const std::string& name = Track().InstrumentName();
    const Note first = instruments.FindInstrumentDefaultOctaveNote(name, !Track().IsDrum());
    // Counts on rows that ascend in pitch. If no row reaches the octave, the count ends past the
    // last one and SetCorner stops at the top.
    int row = 0;
    while (row < Track().RowCount() && instruments.GetNote(name, row) < first) ++row;
    m_View.SetCorner({0, float(row)});
}

// Frames the track from its first step to the last note, and from the lowest note upwards. Where
// that doesn't fit into framingSizeMax, the beginning and the low notes are what stays in view.
void NoteGrid::FocusOnNotes() {
    const auto [lowest, highest] = std::ranges::minmax(Track().Notes(), {}, &GridNote::gridY);
    // Takes the notes as ordered by step. With 4 steps to a beat, a last note at step 30 gives 8 +
    // 1 = 9 beats, which leaves room for its length.
    const float beats = 1 + std::ceil(float(Track().Notes().back().gridX) / Beat);
    const float size = m_View.SizeThatShows(beats, float(highest.gridY - lowest.gridY + 1));
    m_View.SetSize(Clamp(size, m_View.defaultSize, framingSizeMax));
    // After the size, since how far the corner may go depends on it.
    m_View.SetCorner({0, float(lowest.gridY)});
}

// Short notes come as near as a finger needs.
void NoteGrid::SetColumnSteps(int steps) {
    m_View.columnSteps = steps;
    // Set even where the size stays the same: other columns may change a step's width, and the
    // corner must be clamped again.
    m_View.SetSize(steps < Beat ? std::min(m_View.Size(), m_View.defaultSize) : m_View.Size());
}

void NoteGrid::OnLateFrame() {
    if (m_TrackNumber == 0) return;
    if (m_View.area != LocalRect().Size()) {  // the window was pulled
        FillArea();
        // The same size again, to clamp it and the corner to the new area.
        m_View.SetSize(m_View.Size());
    }
    UpdateZoom();
    if (m_Fingers.empty() && m_Glide.Length() > RestingSpeed) m_View.Scroll(m_Glide);
    // OnDrag adds what the finger pulls, and half is left each frame. At a steady 10 pixels a
    // frame the glide goes 5, 7.5, 8.75 and nears 10, the finger's own speed. A finger that rests
    // before it lifts leaves almost none.
    m_Glide = m_Glide * (m_Fingers.empty() ? 1 - inertia : HeldGlide);
    FollowPlayhead();
    if (IsHoldingNote()) DragNote(m_Fingers.begin()->second);  // the grid may have moved under the finger
    // A fifth of the way in each frame: from 1 to 0.8, 0.64 and so on.
    if (m_Landing) m_Landing->offset = m_Landing->offset * (1 - GlideShare);
    if (m_Refusal && (m_Refusal->secondsLeft -= Time::UnscaledDelta()) <= 0) m_Refusal.reset();
    // Last, when the view has its place for this frame. The song's left end is at 0 or, once
    // scrolled, left of it.
    ruler->SetSong(m_View.ToPoint({}).x, m_View.grid.x * m_View.Cell().x);
}

void NoteGrid::UpdateZoom() {
    if (IsViewLocked()) return m_WantedSize.reset();
    // Only if nothing else lies over the grid under the pointer.
    if (Input::Wheel() != 0 && EventSystem::RectangleAt(Input::PointerPosition()) == &Owner()) {
        const PointerEvent mouse{.position = Input::PointerPosition(), .camera = Owner().GetInParents<Canvas>()->GetCamera()};
        // With a zoomStep of 1.2, a wheel of 2 divides the size by 1.2, which comes nearer, around
        // the pointer.
        m_View.SetSize(m_View.Size() * std::pow(zoomStep, -Input::Wheel() / 2), PointOf(mouse));
    }
    if (!m_WantedSize) return;
    // A goal beyond the limits would never be reached, as SetSize stops at them, and the zoom
    // would go on forever.
    const float wanted = Clamp(*m_WantedSize, GridView::SizeMin, m_View.sizeMax);
    const bool isThere = std::abs(wanted - m_View.Size()) < 0.01f;
    m_View.SetSize(isThere ? wanted : Lerp(m_View.Size(), wanted, GlideShare), {0, m_View.area.y / 2});
    m_WantedSize = isThere ? std::nullopt : std::optional(wanted);
}

// While the song plays, and once more when it stops.
void NoteGrid::FollowPlayhead() {
    const PlayClock& clock = *SequencerPlayProgress::Instance();
    if (clock.IsPlaying() || (clock.IsStopped() && m_IsFollowing)) {
        // Puts the playhead in the middle. Near the song's ends SetCorner holds the view still,
        // and the playhead moves instead.
        const float left = static_cast<float>(clock.CurrentGridSlotValue()) - m_View.area.x / m_View.Cell().x / 2;
        m_View.SetCorner({left, m_View.Corner().y});
    }
    // Stays set in a pause, so that a stop after it still moves the view once.
    m_IsFollowing = !clock.IsStopped();
}

// ---- What lies where

Vector2 NoteGrid::PointOf(const PointerEvent& event) const { return event.PositionIn(Owner()) - LocalRect().min; }

GridNote NoteGrid::CellAt(Vector2 place) const {
    const int step = std::clamp(static_cast<int>(place.x), 0, Track().StepCount() - 1);
    const int row = std::clamp(static_cast<int>(place.y), 0, std::max(Track().RowCount() - 1, 0));
    return {step - step % m_View.columnSteps, row, m_View.columnSteps};
}

// A note that is shorter than the columns also answers beside it, and anywhere in the cell that it begins. The nearest wins.
std::optional<GridNote> NoteGrid::NoteAt(Vector2 point) const {
    const Vector2 place = m_View.ToPlace(point);
    const GridNote cell = CellAt(place);
    std::optional<GridNote> nearest;
    float nearestDistance = INFINITY;
    for (const GridNote& note : Track().Notes()) {
        if (note.gridY != cell.gridY) continue;
        const float fromMiddle = std::abs(place.x - (float(note.gridX) + float(note.length) / 2));
        // Zero anywhere on the note itself, so that a note under the finger wins over one that is
        // merely in reach.
        const float distance = std::max(fromMiddle - float(note.length) / 2, 0.f);
        // With columns of 4, a note of 1 at step 4 also answers to a finger at step 6: both lie in
        // the cell that begins at 4.
        const bool isInReach = note.length < cell.length && (fromMiddle * m_View.Cell().x <= Reach || note.gridX == cell.gridX);
        if ((distance > 0 && !isInReach) || distance > nearestDistance) continue;
        nearest = note;
        nearestDistance = distance;
    }
    return nearest;
}

// Of a quarter and longer: shorter ones have no room for both a place to take them and one to pull.
bool NoteGrid::IsOnGrip(GridNote note, Vector2 point) const {
    if (!Tuner::Instance()->enableSequencerNoteLength || Track().IsDrum() || note.length < Beat) return false;
    const float step = m_View.Cell().x;
    // A third of the note, at most 44 pixels, but at least a whole step. With steps of 25 pixels,
    // a note of 4 has a grip of 33 and one of 8 a grip of 44.
    const float width = std::max(step, std::min(GripWidth, step * float(note.length) / 3));
    return point.x >= m_View.ToPoint({float(note.gridX + note.length), 0}).x - width;
}

// ---- Fingers

void NoteGrid::OnPointerDown(const PointerEvent& event) {
    const Vector2 point = PointOf(event);
    // Before the new finger overwrites m_PressedNote, to which DropNote may have to return the
    // note.
    if (IsHoldingNote()) DropNote();
    m_Fingers[event.finger] = point;
    // It stays a pinch when one of the fingers lifts, so the one that is left neither scrolls nor
    // taps.
    m_Gesture = m_Fingers.size() == 1 ? EGesture::Press : EGesture::Pinch;
    m_Glide = {};
    m_PressedCell = CellAt(m_View.ToPlace(point));
    m_PressedNote = NoteAt(point);
    m_IsOnGrip = m_PressedNote && IsOnGrip(*m_PressedNote, point);
}

void NoteGrid::OnBeginDrag(const PointerEvent& event) {
    if (m_Gesture != EGesture::Press || !m_Fingers.contains(event.finger)) return;
    if (m_PressedNote) {
        m_Gesture = m_IsOnGrip ? EGesture::Stretch : EGesture::Move;
        // The note as it was stays in m_PressedNote, for DropNote to compare with or go back to.
        m_HeldNote = *m_PressedNote;
        return Track().LiftNote(m_HeldNote);
    }
    const Vector2 way = event.position - event.pressPosition;
    // While the song plays, FollowPlayhead sets the horizontal place in each frame, so only
    // upright swipes make sense.
    const bool isAcross = !IsSongPlaying() && std::abs(way.x) > std::abs(way.y);
    m_Gesture = isAcross ? EGesture::SwipeAcross : EGesture::SwipeUpright;
    // Only swipes get here; a pressed note has returned above and can be dragged in a locked view,
    // too.
    if (IsViewLocked()) m_Gesture = EGesture::None;
}

void NoteGrid::OnDrag(const PointerEvent& event) {
    if (!m_Fingers.contains(event.finger)) return;
    const Vector2 point = PointOf(event);
    if (m_Gesture == EGesture::Pinch) return Pinch(event.finger, point);
    // Old minus new: a finger that goes 10 pixels to the left moves the corner 10 to the right,
    // and the grid stays under it. The new point is kept first, as OnLateFrame drags a held note
    // to it.
    const Vector2 pulled = std::exchange(m_Fingers[event.finger], point) - point;
    if (IsHoldingNote()) return DragNote(point);
    if (m_Gesture == EGesture::None) return;
    const Vector2 scrolled = m_Gesture == EGesture::SwipeAcross ? Vector2{pulled.x, 0} : Vector2{0, pulled.y};
    m_View.Scroll(scrolled);
    m_Glide += scrolled;
}

void NoteGrid::Pinch(int finger, Vector2 point) {
    // Kept even if nothing is zoomed, or the next step would start from a stale point.
    const Vector2 before = std::exchange(m_Fingers[finger], point);
    if (m_Fingers.size() != 2 || IsViewLocked()) return;
    const Vector2 other = (m_Fingers.begin()->first == finger ? *m_Fingers.rbegin() : *m_Fingers.begin()).second;
    // Fingers that go from 200 to 400 pixels apart halve the size, which doubles the notes. The
    // lower limit keeps fingers that nearly touch from making the ratio jump.
    const float ratio = std::max(Distance(before, other), Reach) / std::max(Distance(point, other), Reach);
    // The hand overrules a zoom that is still under way.
    m_WantedSize.reset();
    m_View.SetSize(m_View.Size() * ratio, (point + other) / 2);
}

void NoteGrid::OnPointerUp(const PointerEvent& event) {
    // A finger that ReleaseNoteBlockTouches has forgotten erases nothing and so drops nothing.
    if (m_Fingers.erase(event.finger) > 0 && IsHoldingNote()) DropNote();
}

void NoteGrid::OnPointerClick(const PointerEvent&) {
    // Needs OnPointerUp to have come first. The gesture is still a press only if the finger wasn't
    // dragged and no second one joined it.
    if (m_Gesture == EGesture::Press && m_Fingers.empty()) Tap();
}

void NoteGrid::ReleaseNoteBlockTouches() {
    // DropNote reaches the track through the transport, which may be gone by now.
    if (IsHoldingNote() && SequencerTransport::Instance()) DropNote();
    m_Gesture = EGesture::None;
    m_Fingers.clear();
}

// ---- Editing

// Where the finger came down, since the grid may have moved on with the song.
void NoteGrid::Tap() {
    SequencerTrack& track = Track();
    m_Gesture = EGesture::None;
    if (m_PressedNote) {
        track.RemoveNote(*m_PressedNote);
        return onNoteRemoved.Raise(*m_PressedNote);
    }
    if (IsRefused(m_PressedCell)) return;
    track.AddNote(m_PressedCell);
    if (!IsSongPlaying()) track.PlayNote(m_PressedCell);
    // The note is in the track at once; only its picture starts higher and sinks into place.
    m_Landing = {m_PressedCell, {0, Tuner::Instance()->noteJumpEffectHeightMultiplierTrackEditor}};
    onNoteAdded.Raise(m_PressedCell);
}

void NoteGrid::DragNote(Vector2 point) {
    // A moved note stays where it was while the finger is left, right or above the area. Below it,
    // the finger counts as on the lowest row in view.
    if (!Rect{{0, -INFINITY}, m_View.area}.Contains(point) && m_Gesture == EGesture::Move) return;
    const Vector2 place = m_View.ToPlace({Clamp(point.x, 0.f, m_View.area.x - 1), std::max(point.y, 0.f)});
    if (m_Gesture == EGesture::Stretch) {
        // The step under the finger belongs to the note: from step 4 to a finger on step 9 makes 6
        // steps. It gets no shorter than a beat.
        const int length = std::max(static_cast<int>(place.x) - m_HeldNote.gridX + 1, Beat);
        m_HeldNote.length = Track().FreeLength({m_HeldNote.gridX, m_HeldNote.gridY, length});
        return;
    }
    const GridNote cell = CellAt(place);
    m_HeldNote.gridX = cell.gridX;
    // Sounds when the row changes, not for each step sideways.
    if (std::exchange(m_HeldNote.gridY, cell.gridY) != cell.gridY && !IsSongPlaying()) Track().PlayNote(m_HeldNote);
}

void NoteGrid::DropNote() {
    SequencerTrack& track = Track();
    const bool isMoved = std::exchange(m_Gesture, EGesture::None) == EGesture::Move;
    GridNote note = m_HeldNote;
    // Cut at the track's end: a note of 4 dropped at step 14 of 16 keeps 2.
    note.length = std::min(note.length, track.StepCount() - note.gridX);
    const bool isCovered = SequencerEditorTutorial::Instance()->IsUnderMessage(note);
    // A move that can't stay goes back to where it began. Under the tutorial's message it does so
    // without the sound and mark of a refusal, since IsRefused isn't asked.
    if (isMoved && (isCovered || IsRefused(note))) note = *m_PressedNote;
    track.AddNote(note);
    // The picture starts where the finger let go: a note dropped at step 12 that returns to step 4
    // starts 8 steps to the right and glides home.
    m_Landing = {note, {float(m_HeldNote.gridX - note.gridX), float(m_HeldNote.gridY - note.gridY)}};
    if (note != *m_PressedNote) onNoteDropped.Raise(note);
}

// More than a question: a yes also plays the sound and starts the mark that OnLateFrame ends. A
// note that is being moved must be lifted first, or it would stand in its own way.
bool NoteGrid::IsRefused(GridNote note) {
    if (!Track().IsGridOccupied(note) && !Track().IsFullChordNotes(note.gridX)) return false;
    m_Refusal = {note, RefusalSeconds};
    SoundManager::Instance()->PlaySoundBirdieFrustrated();
    return true;
}

// Tells which notes caused the current refusal. In the refused note's row these are the ones that
// overlap it: one that ends at step 4 doesn't block one that begins there. In other rows they are
// the notes that begin at the same step, if the chord there is full.
bool NoteGrid::IsInTheWay(GridNote note) const {
    if (!m_Refusal) return false;
    const GridNote& refused = m_Refusal->note;
    const bool isOverlapping = note.gridX < refused.gridX + refused.length && refused.gridX < note.gridX + note.length;
    return note.gridY == refused.gridY ? isOverlapping : note.gridX == refused.gridX && Track().IsFullChordNotes(note.gridX);
}
