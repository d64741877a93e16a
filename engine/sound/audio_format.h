#pragma once

// What the mixer puts out. A frame is one value for each channel; SDL converts for a device that wants something else.
inline constexpr int AudioRate = 48000;  // frames a second
inline constexpr int AudioChannels = 2;
inline constexpr int AudioBufferFrames = 256;  // 5 ms: a key must sound as it is pressed
