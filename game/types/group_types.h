/*
 * Defines two choices for a music collaboration, each closed by MaxCount.
 */
#pragma once

enum class EMusicCollaborationType { Common, StudyComposeTask, MaxCount };
enum class EMusicCollaborationEditType { SingleTrack, FreeEdit, MaxCount };
