/*
 * Makes the puzzle's note blocks at loading time and lends them out again and again. Whether a
 * block is free depends on its parent alone: Take picks one that hangs below this object, and
 * SetObjectFree hangs it back there. The lists keep lent blocks too, and by them SetObjectFree
 * tells the pool's own blocks from others.
 */
#include "game/puzzle/pieces/cache_puzzle_objects.h"

#include "game/core/startup/loading_step.h"

COMPONENT(CachePuzzleObjects, Component, prefabNoteFloatingSingle, prefabNoteFloatingInterval, prefabNoteFloatingChord,
          prefabNoteRhythm, maxCountFloatingNotes, maxCountRhythmNotes)

namespace {
const LoadingStepRow makeBlocks({.state = ELoadingState::CachePuzzleObjects,
                                 .start = [] { CachePuzzleObjects::Instance()->Init(); }});
}  // namespace

void CachePuzzleObjects::Init() {
    for (int count = 0; count < maxCountFloatingNotes; ++count) {
        Create(m_ListNoteFloatingSingle, *prefabNoteFloatingSingle);
        Create(m_ListNoteFloatingInterval, *prefabNoteFloatingInterval);
        Create(m_ListNoteFloatingChord, *prefabNoteFloatingChord);
    }
    for (int count = 0; count < maxCountRhythmNotes; ++count) Create(m_ListNoteRhythm, *prefabNoteRhythm);
}

void CachePuzzleObjects::SetObjectFree(Object& block) {
    if (block.Parent() == &Owner()) return;
    const auto isListed = [&](const Blocks* list) { return std::ranges::count(*list, &block, &Ref<Object>::Get) > 0; };
    if (std::ranges::none_of(Lists(), isListed)) return block.Destroy();
    block.SetActive(false);
    block.SetParent(&Owner());
    block.SetLocalPosition({});
}

void CachePuzzleObjects::SetObjectsFree() {
    for (Blocks* list : Lists()) {
        // The next loop dereferences its entries, so the empty references have to go first.
        std::erase_if(*list, [](const Object* block) { return !block; });  // gone with their scene
        for (Object* block : *list) SetObjectFree(*block);
    }
}

std::array<CachePuzzleObjects::Blocks*, 4> CachePuzzleObjects::Lists() {
    return {&m_ListNoteFloatingSingle, &m_ListNoteFloatingInterval, &m_ListNoteFloatingChord, &m_ListNoteRhythm};
}

Object& CachePuzzleObjects::Create(Blocks& list, const Template& kind) {
    Object& block = Instantiate(kind, {.parent = &Owner()});
    block.SetActive(false);
    list.push_back(&block);
    return block;
}

Object& CachePuzzleObjects::Take(Blocks& list, const Template& kind) {
    // Empty references may still be in the list here, hence the null test. If all 30 rhythm blocks
    // are lent, the search finds none and Create adds a 31st, which then stays in the list for
    // later use.
    const auto found = std::ranges::find_if(list, [this](const Object* block) { return block && block->Parent() == &Owner(); });
    Object& block = found == list.end() ? Create(list, kind) : **found;
    block.SetName(kind.Original().Name());
    ResetFromTemplate(block, kind);
    return block;
}
