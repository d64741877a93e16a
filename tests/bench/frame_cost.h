#pragma once

#include <ctime>

#include "engine/drawing/batch.h"
#include "engine/drawing/drawing.h"

// The processor's time for this thread: for what is too long to be run many times, where other programs shall not count.
inline double ThreadSeconds() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

// The fastest of three. Without a window one may wait for new pages, which a device reads on a thread, and another paint the
// kept scenery in software, which a device leaves to its graphics card.
inline double SecondsForTriangles(Batch& batch) {
    double fastest = 1;
    for (int round = 0; round < 3; ++round) {
        const double start = ThreadSeconds();
        Drawing::Build(batch);
        fastest = std::min(fastest, ThreadSeconds() - start);
    }
    return fastest;
}
