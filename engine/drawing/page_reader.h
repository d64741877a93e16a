#pragma once

#include <future>
#include <memory>
#include <string>

#include "engine/drawing/coverage.h"
#include "engine/drawing/picture.h"

// One atlas page on its way from the disk. A few threads read all pages side by side, in the order of asking.
class PageReader {
public:
    struct Page {
        Picture picture;
        Coverage coverage;
    };

    explicit PageReader(std::string_view contentFile);  // its end waits for nothing

    bool IsDone() const;
    // None where the file is missing or bad. Where no thread has begun yet, the caller reads it, and so jumps the queue.
    const std::optional<Page>& Wait() const { return m_Result->get(); }

private:
    std::shared_ptr<std::shared_future<std::optional<Page>>> m_Result;
};
