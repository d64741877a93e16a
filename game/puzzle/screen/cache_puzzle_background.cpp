/*
 * Keeps one piece of scenery at a time under the camera's container, drawn from a shuffled list of
 * template paths that suits the world and the kind of puzzle. UpdateBackground removes the old
 * piece, lets StartLevel renew the list where needed, and takes the new one from its end.
 */
#include "game/puzzle/screen/cache_puzzle_background.h"

#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/pieces/puzzle_kind.h"
#include "game/puzzle/pieces/puzzle_side_element.h"

COMPONENT(CachePuzzleBackground, Component, cameraContainer, pathUniversalRiver, pathPopMelody, pathPopRiver, pathPopInterval,
          pathPopChord, pathClassicalMelody, pathClassicalRiver)

void CachePuzzleBackground::UpdateBackground() {
    if (TunerPuzzles::Instance()->isSimplePuzzleBackground) return;
    RemoveBackground();
    StartLevel();
    if (m_ListPool.empty()) return;
    m_Active = Instantiate(m_ListPool.back(), {.parent = cameraContainer});
    m_ListPool.pop_back();
    m_Active->SetLocalPosition({});
    for (PuzzleSideElement* element : m_Active->GetAllInChildren<PuzzleSideElement>()) element->Init();
}

void CachePuzzleBackground::RemoveBackground() {
    if (m_Active) m_Active->Destroy();
}

void CachePuzzleBackground::StartLevel() {
    const ELevelType kind = GameController::Instance()->currentLevelType;
    // The new type is stored even when the list is kept. A list of three paths serves three
    // updates of the same level type, and the fourth shuffles it anew.
    if (std::exchange(m_PreviousLevelType, kind) == kind && !m_ListPool.empty()) return;
    m_ListPool = CurrentPaths();
    Random::Shuffle(m_ListPool);
}

CachePuzzleBackground::Paths CachePuzzleBackground::CurrentPaths() const {
    using enum ELevelType;
    const bool isRiver = IsRiverPuzzleKind(), isBridge = IsPuzzleKind(Stairs, Melody, Compose);
    // Other kinds of puzzle have no scenery. The empty list makes UpdateBackground stop once the
    // old piece is gone.
    if (!isRiver && !isBridge && !IsPuzzleKind(Interval, Chord)) return {};
    switch (GameController::Instance()->currentWorldType) {
        // This world has scenery for rivers only.
        case EWorldType::Natural: return isRiver ? pathUniversalRiver : Paths();
        // There is one list here for all that isn't a river, so intervals and chords share the
        // melody's.
        case EWorldType::Classic: return isRiver ? pathClassicalRiver : pathClassicalMelody;
        case EWorldType::Pop:
            if (isRiver) return pathPopRiver;
            if (isBridge) return pathPopMelody;
            // The check before the switch leaves only Interval and Chord for this line.
            return IsPuzzleKind(Interval) ? pathPopInterval : pathPopChord;
        default: return {};
    }
}
