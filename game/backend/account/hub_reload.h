#pragma once

// Covers the hub and builds it anew, as it must be for another age or role.
void ReloadHub();
