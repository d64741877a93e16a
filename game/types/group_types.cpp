/*
 * Repeats the two collaboration enums for ENUM, in header order.
 */
#include "game/types/group_types.h"

#include "engine/data/enums.h"

ENUM(EMusicCollaborationType, Common, StudyComposeTask, MaxCount)
ENUM(EMusicCollaborationEditType, SingleTrack, FreeEdit, MaxCount)
