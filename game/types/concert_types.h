#pragma once

// The pools of listeners.
enum class ECachedAssetPipeline { Invalid, PerformanceAudience, RockAudience };
