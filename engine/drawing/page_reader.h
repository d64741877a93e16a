#pragma once

#include <optional>
#include <string_view>

#include "engine/data/prepared.h"
#include "engine/drawing/coverage.h"
#include "engine/drawing/picture.h"

struct AtlasPage {
    Picture picture;
    Coverage coverage;
};

// An atlas page on its way from the disk; none where the file is missing or bad.
class PageReader : public Prepared<std::optional<AtlasPage>> {
public:
    explicit PageReader(std::string_view contentFile);
};
