#include "engine/drawing/sprite.h"

#include "engine/data/content.h"
#include "engine/drawing/picture.h"

namespace {
constexpr std::string_view Folder = "pictures/", IndexFile = "pictures/index.json";
constexpr int LongestSide = 4096;  // what every graphics card takes
constexpr int SmallestLevel = 16;  // pixels of its longer side

struct Index {
    bool isRead = false;
    JsonDocument document;
    std::vector<std::weak_ptr<Texture>> pages;      // a page goes with the last of its sprites
    std::vector<std::weak_ptr<Sprite>> newSprites;  // whose stand-ins aren't kept yet
};
PerRun<Index> pictures;

Json IndexRoot() {
    // Marked as read before the attempt, so a missing index is reported once and then counts as
    // empty.
    if (!std::exchange(pictures->isRead, true)) {
        if (Content::Locate(IndexFile)) {
            pictures->document = Content::ReadJson(IndexFile);
        } else {
            Log::Fault(IndexFile, " is missing: tools/make makes it");
        }
        // One empty slot for each page; Page fills them on demand.
        pictures->pages.resize(pictures->document.Root()["pages"].Size());
    }
    return pictures->document.Root();
}

float Number(Json json, float otherwise = 0) { return static_cast<float>(json.AsNumber().value_or(otherwise)); }
Vector2 Pair(Json list, size_t first = 0) { return {Number(list[first]), Number(list[first + 1])}; }

std::shared_ptr<Texture> Page(size_t number) {
    // The index must have been read before, or there are no slots yet. A missing number arrives as
    // -1, becomes a huge size_t and ends here.
    if (number >= pictures->pages.size()) return nullptr;
    if (auto held = pictures->pages[number].lock()) return held;
    const Json json = IndexRoot()["pages"][number];
    const Vector2 size = Pair(json["size"]);
    auto page = std::make_shared<Texture>(RoundToInt(size.x), RoundToInt(size.y), Join(Folder, json["file"].Text()));
    // The slot holds no ownership: the pieces keep the page alive, and sprites that share it get
    // the same texture.
    pictures->pages[number] = page;
    return page;
}

Sprite::Level ReadLevel(Json json) {
    Sprite::Level level{Number(json["scale"], 1)};
    for (const auto [key, entry] : json["pieces"]) {
        // A rect is a corner and a size: 10, 20, 30, 40 reaches from (10, 20) to (40, 60).
        // `covers` holds two corners instead.
        const Vector2 corner = Pair(entry["rect"]);
        Sprite::Piece piece{Page(entry["page"].AsInteger().value_or(-1)), {corner, corner + Pair(entry["rect"], 2)}};
        if (const Json covers = entry["covers"]) piece.covers = {Pair(covers), Pair(covers, 2)};
        if (piece.texture) level.pieces.push_back(std::move(piece));
    }
    return level;
}

void Premultiply(Picture& picture) {
    for (Rgba& pixel : picture.Pixels()) {
        // Adding 127 rounds to the nearest: 150 at alpha 100 gives 15127 / 255 = 59, where a plain
        // cut would give 58.
        for (uint8_t* channel : {&pixel.r, &pixel.g, &pixel.b}) *channel = static_cast<uint8_t>((*channel * pixel.a + 127) / 255);
    }
}

// Each pixel is the mean of four.
Picture Halved(const Picture& picture) {
    // Rounds up, so 5 columns become 3, and the last of them counts column 4 twice. The picture
    // must be premultiplied, or the hidden colour of clear pixels would tint the mean.
    Picture half((picture.Width() + 1) / 2, (picture.Height() + 1) / 2);
    for (int y = 0; y < half.Height(); ++y) {
        for (int x = 0; x < half.Width(); ++x) {
            const int right = std::min(2 * x + 1, picture.Width() - 1), upper = std::min(2 * y + 1, picture.Height() - 1);
            const Color sum =
                picture.At(2 * x, 2 * y) + picture.At(right, 2 * y) + picture.At(2 * x, upper) + picture.At(right, upper);
            half.Set(x, y, sum * 0.25f);
        }
    }
    return half;
}

Sprite::Level LevelOf(const Picture& picture, float scale) {
    auto texture = std::make_shared<Texture>(picture.Width(), picture.Height());
    texture->Write(0, 0, picture.Width(), picture.Pixels());
    return {scale, {{texture, {{}, {static_cast<float>(picture.Width()), static_cast<float>(picture.Height())}}}}};
}
}  // namespace

std::shared_ptr<Sprite> Sprite::Load(std::string_view name) {
    const Json json = IndexRoot()["sprites"][name];
    // An unknown name and a sprite without usable pieces both give null.
    if (!json) return nullptr;
    auto sprite = std::make_shared<Sprite>();
    sprite->name = name;
    sprite->size = Pair(json["size"]);
    sprite->pivot = Pair(json["pivot"]);
    // The index lists left, top, right, bottom.
    const Vector2 leftAndTop = Pair(json["border"]), rightAndBottom = Pair(json["border"], 2);
    sprite->border = {leftAndTop.x, leftAndTop.y, rightAndBottom.x, rightAndBottom.y};
    sprite->pixelsPerUnit = Number(json["pixelsPerUnit"], 100);
    for (const auto [key, entry] : json["levels"]) {
        // Levels without pieces are dropped, and below no sprite leaves without a level, so
        // KeepStandIns may take the last one.
        if (Level level = ReadLevel(entry); !level.pieces.empty()) sprite->levels.push_back(std::move(level));
    }
    if (sprite->levels.empty()) return nullptr;
    pictures->newSprites.push_back(sprite);
    return sprite;
}

void Sprite::KeepStandIns() {
    // Taking the list empties it, so each sprite has its turn once; those already gone are
    // skipped.
    for (const auto& loaded : std::exchange(pictures->newSprites, {})) {
        const auto sprite = loaded.lock();
        if (!sprite) continue;
        for (const Piece& piece : sprite->levels.back().pieces) piece.texture->KeepAsStandIn();
    }
}

Asset<Sprite> Sprite::FromPicture(const Picture& picture, float pixelsPerUnit, Vector2 pivot) {
    if (picture.Pixels().empty()) return nullptr;
    auto sprite = std::make_shared<Sprite>();
    sprite->size = {static_cast<float>(picture.Width()), static_cast<float>(picture.Height())};
    sprite->pivot = pivot;
    sprite->pixelsPerUnit = pixelsPerUnit;
    // A copy, since the caller's picture must keep its colours unmultiplied.
    Picture level = picture;
    Premultiply(level);
    // Levels too large for a card are halved on but not kept: a longer side of 5000 starts with
    // 2500 at scale 0.5. Sides shrink to 16 or less, so at least one level is kept.
    for (float scale = 1;; scale /= 2, level = Halved(level)) {
        const int longerSide = std::max(level.Width(), level.Height());
        if (longerSide <= LongestSide) sprite->levels.push_back(LevelOf(level, scale));
        if (longerSide <= SmallestLevel) return sprite;
    }
}

Asset<Sprite> Sprite::FromBytes(std::string_view pngOrJpeg, float pixelsPerUnit) {
    const auto picture = Picture::Decode(pngOrJpeg);
    return picture ? FromPicture(*picture, pixelsPerUnit) : nullptr;
}
