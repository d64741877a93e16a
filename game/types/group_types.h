#pragma once

enum class EMusicCollaborationType { Common, StudyComposeTask, MaxCount };
