#pragma once

#include "engine/interface/graphic.h"
#include "game/composer/editor/grid_view.h"
#include "game/composer/text_stamp.h"
#include "game/music/instruments/drum_pictures.h"
#include "game/music/song/sequencer_song.h"

class SequencerRuler;
class SequencerTrack;

// The editor's grid: one graphic that paints rows, lines and the notes in view (note_grid_painting.cpp), and knows what a finger
// on it means. A tap adds or removes a note, a drag moves or stretches one or else the view, two fingers and the wheel zoom.
// `color` is that of the lines.
class NoteGrid : public Graphic {
public:
    struct Look {
        Asset<Sprite> note, noteTint, shortNote, shortNoteTint, grip;
        Asset<Sprite> faceShort, faceQuarter, faceLong, faceSinging;
        Asset<Sprite> signQuarter, signEighth, signSixteenth;
    };

    Look look;
    Ref<Text> rootNoteLook, noteTextLook;
    Ref<SequencerRuler> ruler;
    DrumPictures drumPictures;
    float framingSizeMax = 6.5f;  // a track opens no further zoomed out, or its notes would be too small to touch
    float inertia = 0.08f;        // the share that a glide loses in a frame
    float zoomStep = 1.25f;       // of a button, or two notches of the wheel

    Event<GridNote> onNoteAdded, onNoteRemoved, onNoteDropped;

    void Open(int trackNumber);
    void SetColumnSteps(int steps);                                            // the length of new notes
    void SetRowHighlights(ScaleType scaleType) { m_Highlighted = scaleType; }  // MaxCount: none
    bool IsRowHighlighted(int gridY) const;
    void ZoomIn() { m_WantedSize = m_WantedSize.value_or(m_View.Size()) / zoomStep; }
    void ZoomOut() { m_WantedSize = m_WantedSize.value_or(m_View.Size()) * zoomStep; }
    void ReleaseNoteBlockTouches();  // a note in the hand is put down at once, and the fingers that are down count no more

    bool IsHoldingNote() const { return m_Gesture == EGesture::Move || m_Gesture == EGesture::Stretch; }
    const GridView& View() const { return m_View; }
    Vector2 WorldPointOf(Vector2 place) const { return Owner().ToWorld(LocalRect().min + m_View.ToPoint(place)).XY(); }

protected:
    void OnLateFrame() override;
    void OnDisable() override { ReleaseNoteBlockTouches(); }
    void OnPointerDown(const PointerEvent& event) override;
    void OnBeginDrag(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnPointerClick(const PointerEvent& event) override;
    void Paint(Batch& batch, float alpha) override;

private:
    enum class EGesture { None, Press, Move, Stretch, SwipeAcross, SwipeUpright, Pinch };
    // A note that has just come to rest.
    struct Landing {
        GridNote note;
        Vector2 offset;  // steps and rows that it still has to go
    };

    // Of a note that wasn't taken.
    struct Refusal {
        GridNote note;
        float secondsLeft;
    };
    struct Block {
        GridNote note;
        Rect place;
        float scale;
        bool isSinging;
    };

    SequencerTrack& Track() const;
    Vector2 PointOf(const PointerEvent& event) const;
    GridNote CellAt(Vector2 place) const;  // as a new note
    std::optional<GridNote> NoteAt(Vector2 point) const;
    bool IsOnGrip(GridNote note, Vector2 point) const;
    void FillArea();
    void FocusOnNotes();
    void FocusOnDefaultOctave();
    void Tap();
    void DragNote(Vector2 point);
    void DropNote();
    bool IsRefused(GridNote note);  // then what is in its way shakes
    bool IsInTheWay(GridNote note) const;
    void Pinch(int finger, Vector2 point);
    void UpdateZoom();
    void FollowPlayhead();

    void PaintRows(Batch& batch);
    void PaintDrums(Batch& batch) const;
    void PaintLines(Batch& batch) const;
    void PaintNotes(Batch& batch);
    Block BlockOf(GridNote note, Vector2 offset, bool isSinging) const;
    void PaintBlocks(Batch& batch, std::span<const Block> blocks);
    void PaintPaper(Batch& batch, const Block& block) const;
    void PaintFace(Batch& batch, const Block& block);
    void PaintSigns(Batch& batch, const Block& block) const;
    Asset<Sprite> DrumPicture(int row) const;

    int m_TrackNumber = 0;
    GridView m_View;
    std::optional<float> m_WantedSize;
    Vector2 m_Glide;  // pixels a frame
    bool m_IsFollowing = false;
    ScaleType m_Highlighted = ScaleType::MaxCount;

    EGesture m_Gesture = EGesture::None;
    std::map<int, Vector2> m_Fingers;
    GridNote m_PressedCell;
    std::optional<GridNote> m_PressedNote;
    bool m_IsOnGrip = false;
    GridNote m_HeldNote;
    std::optional<Landing> m_Landing;
    std::optional<Refusal> m_Refusal;

    std::vector<Color> m_RowColors;
    std::vector<std::string> m_RowTexts;  // what its notes show; empty for faces and drums
    bool m_ShowsDrums = false;            // on the notes, in place of letters
    TextStamp m_RootNotes, m_NoteTexts;
};
