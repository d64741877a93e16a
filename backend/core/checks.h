#pragma once

#include "backend/core/refusal.h"
#include "backend/core/rules.h"

namespace BackendParts {

// What the table of rights checks of a write, and how it keeps the rows beside the tree. A check throws a Refusal.
namespace Checks {
// ---- checks.cpp
void Leaf(Change&);
void Text(Change&);
void EmptyText(Change&);
void Writer(Change&);
void ForgetAdult(Change&);
void PlayerName(Change&);
void PracticeRun(Change&);
void HighestLevel(Change&);
void Stars(Change&);
void RegisteredName(Change&);
void KeepHolder(Change&);
void Identification(Change&);
void AdultsAddress(Change&);
void NextSongId(Change&);
void CombinedCells(Change&);
void ChallengeCells(Change&);
void ErrorReport(Change&);

// ---- songs.cpp
void Song(Change&);
void KeepSong(Change&);
void Like(Change&);
void KeepLike(Change&);

// ---- groups.cpp
void Group(Change&);
void KeepGroup(Change&);
void Joining(Change&);
void KeepMember(Change&);
void TaskCopy(Change&);
void KeepCopy(Change&);
void TaskDescription(Change&);
void PracticeTask(Change&);
void PracticeResult(Change&);
void KeepSize(Change&);
bool NamesOnly(std::string_view memberData, std::string_view userId);

inline void Form(bool holds) { Allow(holds, "the value has not the form of this node"); }
inline void Once(const Change& change) { Allow(change.IsNew(), "it exists already"); }
inline void Decent(bool holds) { Allow(holds, "the name is not allowed"); }
}  // namespace Checks

}  // namespace BackendParts
