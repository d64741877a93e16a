/*
 * Reads and decodes atlas pages on threads of their own, and works out their coverage there too,
 * so that frames need not.
 */
#include "engine/drawing/page_reader.h"

#include <algorithm>
#include <thread>

#include "engine/data/content.h"

namespace {
constexpr unsigned FewestCores = 3, MostCores = 7;  // one of them is left to the frames

Threads& Readers() {
    // Twelve cores give 6 threads; where the number is unknown it is 0, which gives 2.
    static Threads threads(int(std::clamp(std::thread::hardware_concurrency(), FewestCores, MostCores)) - 1);
    return threads;
}

std::optional<AtlasPage> Read(const std::optional<std::string>& file) {
    if (!file) return {};
    auto picture = Picture::Decode(Content::ReadLocated(*file).value_or(""));
    if (!picture) return {};
    const Coverage coverage = Coverage::Of(*picture);
    return AtlasPage{std::move(*picture), coverage};
}
}  // namespace

// The file is located on the calling thread, before the work is handed over.
PageReader::PageReader(std::string_view contentFile)
    : Prepared(Readers(), [file = Content::Locate(contentFile)] { return Read(file); }) {}
