/*
 * Lets a block slide up and down a column of notes, its height choosing the note, interval or
 * chord it shows. Setup copies the solution from the block, lists the allowed notes in rising
 * order, gives each a height and picks a starting place. While dragged, the pillar takes the
 * nearest height as its current place. The solution's place shows the solution; another shows its
 * own listed note or, depending on the difficulty, a random wrong one. The current and solution
 * indices count through the list of notes and the list of heights alike.
 */
#include "game/puzzle/pieces/puzzle_note_pillar_controller.h"

#include "engine/drawing/sprite_renderer.h"
#include "engine/physics/collider.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/theory/note_manager.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/pieces/note_block_look.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/puzzle_note_pillar_collider.h"
#include "game/puzzle/pieces/snap_controller.h"

COMPONENT(PuzzleNotePillarController, Component, parentNoteSlot, tutorialTargetStart, colliderLogic, pillarTransform, grip,
          borderSprites, insideSprites)

namespace {
constexpr float ExtraFade = 0.05f;
constexpr int LowestStart = 2, HighestStart = 6;  // places in its range
constexpr int TutorialStartOffset = 3;
constexpr int WrongNoteDraws = 20;
constexpr int Octave = 7;  // a wrong note isn't the one before it, an octave apart

SpriteRenderer& BorderOf(const Object& fold) { return *fold.Get<SpriteRenderer>(); }
SpriteRenderer& InsideOf(const Object& fold) { return BorderOf(*fold.Children().at(0)); }
}  // namespace

// ---- Setting up

void PuzzleNotePillarController::SetNoteObject(NoteObject* noteObject) {
    m_NoteScript = noteObject;
    noteObject->Owner().SetParent(parentNoteSlot);
    noteObject->Owner().SetLocalPosition({});
    noteObject->SetPillarController(this);
    // StartPillarDrag plays the note itself when the pillar is touched.
    noteObject->isDisableTapSound = true;
    m_CurrentNoteGroup = noteObject->noteGroup;
    // Kept apart from m_CurrentNoteGroup, whose notes change with every move. IsEmptyNote reads
    // this copy, so it has to be filled before the check below.
    m_SolutionNoteArray = m_CurrentNoteGroup.notes;
    SetPillarSize(noteObject->NoteLengthMultiplier());
    SetNoteGroupOffset();
    if (IsEmptyNote()) Hide();
}

void PuzzleNotePillarController::SetNoteLengthMultiplier(float lengthMultiplier) {
    m_NoteScript->SetNoteLength(lengthMultiplier);
    SetPillarSize(lengthMultiplier);
}

void PuzzleNotePillarController::SetPillarSize(float lengthMultiplier) {
    m_NoteLengthMultiplier = lengthMultiplier;
    parentNoteSlot->Get<SnapController>()->SetSnapGridLength(lengthMultiplier);
    colliderLogic->Get<BoxCollider>()->size.x = lengthMultiplier;
    const std::optional<size_t> index = IndexOfNoteLength(lengthMultiplier);
    for (const Object* fold : pillarTransform->Children()) {
        BorderOf(*fold).sprite = borderSprites.at(index.value_or(0));
        InsideOf(*fold).sprite = insideSprites.at(index.value_or(0));
    }
    // A length without sprites of its own borrows the first ones and is stretched to its width; a
    // length that has sprites keeps scale 1.
    pillarTransform->SetLocalScale({index ? 1 : lengthMultiplier, 1, 1});
    // A multiplier of 0.25 gives 0.5 * 1.1 = 0.55, while 1 would give 1.1 and is held at 1.
    const float gripSize = std::min(std::sqrt(lengthMultiplier) * 1.1f, 1.f);  // those of short notes stand close together
    grip->SetLocalScale({gripSize, gripSize, 1});
}

void PuzzleNotePillarController::SetNoteGroupOffset() {
    const NoteManager& notes = *NoteManager::Instance();
    const auto isOfSong = [&](Note note) { return std::ranges::count(notes.SongInfoScaleNotes(), note) > 0; };
    // In a chromatic puzzle the steps are counted in the song's scale, provided it holds the whole
    // solution; a single note outside it makes them count in the current scale.
    const bool usesSongScale =
        notes.GetCurrentScaleType() == ScaleType::Chromatic && std::ranges::all_of(m_SolutionNoteArray, isOfSong);
    const std::vector<Note>& scale = usesSongScale ? notes.SongInfoScaleNotes() : notes.ScaleNotes();
    m_NoteGroupOffset.clear();
    for (size_t upper = 1; upper < m_SolutionNoteArray.size(); ++upper) {
        const auto from = std::ranges::find(scale, m_SolutionNoteArray[upper - 1]);
        // The search starts at the lower note, so the result is the distance upwards. Solution
        // notes at places 0, 2 and 4 of the scale give the steps 2 and 2.
        m_NoteGroupOffset.push_back(static_cast<int>(std::find(from, scale.end(), m_SolutionNoteArray[upper]) - from));
    }
}

void PuzzleNotePillarController::SetBoundaries(float minY, float maxY) {
    m_PillarPosY_Min = minY;
    m_PillarPosY_Max = maxY;
}

// Needs the solution from SetNoteObject and the limits from SetBoundaries, as both go into the
// result.
void PuzzleNotePillarController::SetNoteList(bool isSongInfoScaleType, Note noteMin, Note noteMax) {
    const NoteManager& notes = *NoteManager::Instance();
    m_IsSongInfoScaleType = isSongInfoScaleType;
    m_ListNotes = isSongInfoScaleType ? notes.SongInfoScaleNotes() : notes.ScaleNotes();
    std::erase_if(m_ListNotes, [&](Note note) { return note < noteMin || note > noteMax; });
    // Without its solution the puzzle could never be solved.
    const auto place = std::ranges::lower_bound(m_ListNotes, SolutionNote());
    // Inserting at the lower bound keeps the list rising, so a greater height still means a higher
    // note.
    if (!IsEmptyNote() && (place == m_ListNotes.end() || *place != SolutionNote())) m_ListNotes.insert(place, SolutionNote());

    // Four notes between 0 and 6 stand 2 apart, at 0, 2, 4 and 6. A single note has no gap and
    // stands at the lower boundary.
    const float gap = DivideOrZero(m_PillarPosY_Max - m_PillarPosY_Min, static_cast<float>(m_ListNotes.size()) - 1);
    m_ListPositionY.clear();
    for (size_t index = 0; index < m_ListNotes.size(); ++index)
        m_ListPositionY.push_back(m_PillarPosY_Min + gap * static_cast<float>(index));
}

void PuzzleNotePillarController::SetStartPosition() {
    if (IsEmptyNote()) return;
    // Comes before StartIndex and SetPillarNoteIndex, which both compare against it.
    m_SolutionIndex = static_cast<int>(std::ranges::find(m_ListNotes, SolutionNote()) - m_ListNotes.begin());
    SetPillarNoteIndex(StartIndex());
}

int PuzzleNotePillarController::StartIndex() const {
    const int last = static_cast<int>(m_ListNotes.size()) - 1;
    if (SongDataManager::IsCurrentlyTutorialSongPack()) {
        // Tries to start three places above the solution, then fewer, but no fewer than the
        // solution's own index. With the solution at 2 and the last place at 4, offset 3 would
        // reach 5, so offset 2 is taken and the start is 4.
        for (int offset = TutorialStartOffset; offset >= std::max(m_SolutionIndex, 1); --offset) {
            if (m_SolutionIndex + offset <= last) return m_SolutionIndex + offset;
        }
        // From index 4 upwards the loop doesn't run at all: the start is one place above the
        // solution, or one below it at the top of the list.
        return m_SolutionIndex < last ? m_SolutionIndex + 1 : std::max(last - 1, 0);
    }
    std::vector<int> candidates;
    // Both ends are cut to the list: with the last place at 4 the candidates are 2, 3 and 4, and
    // with it at 1 just 1, less the solution.
    for (int index = std::min(LowestStart, last); index <= std::min(HighestStart, last); ++index) {
        if (index != m_SolutionIndex) candidates.push_back(index);
    }
    return candidates.empty() ? m_SolutionIndex : Random::OneOf(candidates);
}

NoteObject* PuzzleNotePillarController::CurrentlySelectedNote() const { return m_NoteScript; }

// ---- Dragging

void PuzzleNotePillarController::StartPillarDrag() {
    Interrupt();
    m_NoteScript->PlayNoteSound();
    m_NoteScript->HighlightSprite();
    m_NoteScript->ShowNoteBlockTapEffect();
    // Later distances are added to this height and not to the last position, so a finger that
    // overshoots a boundary and returns finds the pillar where it would have been.
    m_PillarDragStartY = Owner().Position().y;
}

void PuzzleNotePillarController::UpdatePillarDrag(float deltaY) {
    if (deltaY != 0) m_IsPillarDragged = true;
    Owner().SetPositionXY({Owner().Position().x, Clamp(m_PillarDragStartY + deltaY, m_PillarPosY_Min, m_PillarPosY_Max)});
    UpdateNoteByPosition();
}

void PuzzleNotePillarController::UpdateNoteByPosition() {
    const float y = Owner().Position().y;
    // With heights 0, 2 and 4, a pillar at 1.2 belongs to index 1. Exactly halfway, the lower
    // place wins, being the first found.
    const auto nearest = std::ranges::min_element(m_ListPositionY, {}, [y](float height) { return std::abs(height - y); });
    const int index = static_cast<int>(nearest - m_ListPositionY.begin());
    // Sound and random draw happen once for each place entered, not for each frame of the drag.
    if (index == m_CurrentIndex) return;
    // Must run before m_CurrentIndex changes: the draw of a wrong note still needs the place being
    // left in order to avoid it.
    SetCurrentNoteGroup(index, false);
    // This is the place on the pillar even if a different note was drawn for it, so IsAtSolution
    // and the resting height don't depend on the draw.
    m_CurrentIndex = index;
    UpdatePillarNote();
    Interrupt();
    m_NoteScript->PlayNoteSound();
    m_NoteScript->look->Sing();
}

void PuzzleNotePillarController::UpdatePillarPosition() {
    Owner().SetPositionXY({Owner().Position().x, m_ListPositionY.at(m_CurrentIndex)});
}

// Places the pillar without a drag: no sound, and the note is the one listed for that place, never
// a random one.
void PuzzleNotePillarController::SetPillarNoteIndex(int index) {
    SetCurrentNoteGroup(index, true);
    m_CurrentIndex = index;
    UpdatePillarNote();
    UpdatePillarPosition();
}

void PuzzleNotePillarController::Interrupt() {
    NoteObject::StopDictation();
    InstrumentManager::Instance()->FadeOutNotes(GameController::Instance()->currentPuzzleInstrument,
                                                Tuner::Instance()->audioFadeDurationMin + ExtraFade);
}

// ---- The note that it shows

void PuzzleNotePillarController::SetCurrentNoteGroup(int index, bool isPreset) {
    if (index == m_SolutionIndex) {
        m_CurrentNoteGroup.notes = m_SolutionNoteArray;
    } else {
        const std::optional<int> wrong = isPreset ? std::nullopt : DrawWrongIndex();
        if (wrong) m_CurrentRandomWrongIndex = *wrong;
        const std::vector<Note> shape = ShapeOn(m_ListNotes.at(wrong.value_or(index)));
        // A shape that doesn't have as many notes as the block is dropped, and the block keeps the
        // notes it had.
        if (shape.size() == m_CurrentNoteGroup.notes.size()) m_CurrentNoteGroup.notes = shape;
    }
    // Derived from the notes, so it is renewed after they are settled.
    m_CurrentNoteGroup.stamp = NoteManager::GetTextNoteGroup(m_CurrentNoteGroup);
}

// Rebuilds the solution's shape on another base: two steps make a chord, one makes an interval,
// and any other number gives the base alone.
std::vector<Note> PuzzleNotePillarController::ShapeOn(Note base) const {
    const NoteManager& notes = *NoteManager::Instance();
    const std::vector<int>& steps = m_NoteGroupOffset;
    if (steps.size() == 2) return notes.GetScaleChordNotes(base, {steps[0], steps[1]}, m_IsSongInfoScaleType);
    if (steps.size() == 1) return notes.GetScaleIntervalNotes(base, steps[0], m_IsSongInfoScaleType);
    return {base};
}

std::optional<int> PuzzleNotePillarController::DrawWrongIndex() const {
    const TunerPuzzles& tuner = *TunerPuzzles::Instance();
    const ESongDifficulty difficulty = GameController::Instance()->mapSongDifficulty;
    if (!tuner.IsPillarsWrongNoteRandomized(difficulty)) return std::nullopt;
    const int count = static_cast<int>(m_ListNotes.size());
    // The probability is a percentage: at 30, a draw from 1 to 100 has to be 30 or less for the
    // solution's neighbour to be tried.
    if (tuner.IsPillarsDistanceSystem(difficulty) && Random::Float(1, 100) <= tuner.pillarsDistanceSystemProbability) {
        // At the top of the list only the place below is left, at the bottom only the one above.
        // In a list of one note this gives -1, which the validity check turns down.
        const bool isBelow = m_SolutionIndex == count - 1 || (m_SolutionIndex > 0 && Random::Int(0, 2) == 0);
        const int neighbour = m_SolutionIndex + (isBelow ? -1 : 1);
        if (IsRandomWrongNoteIndexValid(neighbour)) return neighbour;
    }
    // The number of draws is limited because there may be nothing valid to find: with two notes,
    // the solution at 0 and the last wrong note at 1, both are refused. The caller then uses the
    // note listed for the place.
    for (int draw = 0; draw < WrongNoteDraws; ++draw) {
        if (const int index = Random::Int(0, count); IsRandomWrongNoteIndexValid(index)) return index;
    }
    return std::nullopt;
}

bool PuzzleNotePillarController::IsRandomWrongNoteIndexValid(int randomIndex) const {
    const auto soundsLike = [&](int index) { return randomIndex == index || std::abs(randomIndex - index) == Octave; };
    // Compares with the place being left as well as the last wrong note drawn. If either is 2,
    // both 2 and 9 are refused.
    if (randomIndex < 0 || randomIndex == m_SolutionIndex || soundsLike(m_CurrentIndex)) return false;
    return m_CurrentRandomWrongIndex < 0 || !soundsLike(m_CurrentRandomWrongIndex);
}

void PuzzleNotePillarController::UpdatePillarNote() {
    m_NoteScript->SetNote(m_CurrentNoteGroup);
    // A neutral block gives no hint by its colour, so it isn't recoloured until ActivateNoteColor
    // has run.
    if (!m_NoteScript->IsNeutralColor()) m_NoteScript->RefreshColor();
    UpdatePillarColor();
}

// ---- For its slot

void PuzzleNotePillarController::DisableMovement() {
    m_IsPillarMovementDisabled = true;
    // Ends a drag in progress, which also brings the pillar to rest at the height of its current
    // place.
    colliderLogic->DisableMovement();
    grip->SetActive(false);
}

void PuzzleNotePillarController::DisablePillar() {
    DisableMovement();
    m_NoteScript->look->SetShown(false);
    m_IsPillarDisabled = true;
}

void PuzzleNotePillarController::EnablePillar() {
    m_IsPillarDisabled = m_IsPillarMovementDisabled = false;
    // An empty note was hidden during setup and has to stay so; only its flags are reset.
    if (IsEmptyNote()) return;
    grip->SetActive(true);
    m_NoteScript->look->SetShown(true);
    m_NoteScript->RefreshNoteFaceAfterDisable();
    UpdatePillarColor();
}

// ---- Its looks

void PuzzleNotePillarController::ActivateNoteColor() {
    if (!m_NoteScript->IsNeutralColor()) return;
    m_NoteScript->SetCorrectColor();
    UpdatePillarNote();
}

void PuzzleNotePillarController::SetPillarColor(float alpha) {
    const Color color = NoteManager::Instance()->GetScaleNoteColor(m_NoteScript->GetNote());
    for (const Object* fold : pillarTransform->Children()) {
        BorderOf(*fold).color.a = alpha;
        // The inside fades in proportion: a tuned alpha of 0.5 at a fade of 0.5 gives 0.25, while
        // the border takes 0.5.
        InsideOf(*fold).color = color.WithAlpha(TunerPuzzles::Instance()->pillarColorAlpha * alpha);
    }
}

void PuzzleNotePillarController::Hide() {
    pillarTransform->SetActive(false);
    grip->SetActive(false);
    parentNoteSlot->Get<SnapController>()->ShowSnapGrid(false);
    colliderLogic->EnableCollisionBox(false);
    m_NoteScript->HideSprites();
    m_NoteScript->EnableCollisionBox(false);
}
