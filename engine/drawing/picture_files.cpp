// Pictures from and to the bytes of PNG and JPEG files.

#include <SDL_image.h>

#include "engine/data/log.h"
#include "engine/drawing/picture.h"

namespace {
constexpr int64_t MostPixels = 32'000'000, LongestSide = 16384;  // a small file may claim to hold gigabytes
// Also keeps the length within the int that SDL_RWFromConstMem takes.
constexpr size_t MostBytes = 64 << 20;
constexpr std::string_view PngStart = "\x89PNG\r\n\x1a\n", JpegStart = "\xff\xd8";
constexpr std::string_view JpegScan = "\xff\xda", JpegEnd = "\xff\xd9";

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

struct ClaimedSize {
    int64_t width = 0, height = 0;

    bool IsSound() const {
        // The sides are checked first, so the product stays small: 16384 × 1953 passes, 16384 ×
        // 16384 has too many pixels.
        return width > 0 && height > 0 && std::max(width, height) <= LongestSide && width * height <= MostPixels;
    }
};

// Reads the highest byte first, as both formats store numbers: 01 02 gives 258. Past the end it
// gives 0, which ends the walk through a JPEG.
int64_t NumberAt(std::string_view bytes, size_t at, size_t length) {
    int64_t number = 0;
    if (at + length > bytes.size()) return 0;
    for (const unsigned char byte : bytes.substr(at, length)) number = number << 8 | byte;
    return number;
}

// The decoder never returns from some chunks that reach past the end.
bool AreChunksWhole(std::string_view png) {
    constexpr size_t AroundData = 12;  // length, name and check sum
    // A chunk with 13 bytes of data at 8 leads to the next at 8 + 12 + 13 = 33. Each step is at
    // least 12, so the loop ends.
    for (size_t at = PngStart.size(); at + AroundData <= png.size(); at += AroundData + NumberAt(png, at, 4)) {
        if (png.substr(at + 4, 4) == "IEND") return true;
    }
    return false;
}

ClaimedSize SizeOfPng(std::string_view bytes) {
    // Signature 8, length 4, name 4, then width and height of 4 each make 24 bytes.
    if (bytes.size() < 24 || bytes.substr(12, 4) != "IHDR" || !AreChunksWhole(bytes)) return {};
    return {NumberAt(bytes, 16, 4), NumberAt(bytes, 20, 4)};
}

// None where it has no end, for the decoder would fill the rest with grey.
ClaimedSize SizeOfJpeg(std::string_view bytes) {
    // Walks from marker to marker up to the first scan, and gives the size of the frame met on the
    // way.
    ClaimedSize size;
    for (size_t at = JpegStart.size(); NumberAt(bytes, at, 1) == 0xff;) {
        if (bytes.substr(at).starts_with(JpegScan)) return bytes.find(JpegEnd, at) == bytes.npos ? ClaimedSize() : size;
        const int64_t marker = NumberAt(bytes, at + 1, 1);
        // These three lie in the range of the frame markers but start no frame.
        const bool isFrame = marker >= 0xc0 && marker <= 0xcf && marker != 0xc4 && marker != 0xc8 && marker != 0xcc;
        // A marker that has no length would let the decoder find another frame than the one that was checked here.
        const bool hasNoLength = marker < 0xc0 || (marker >= 0xd0 && marker <= 0xd9);
        if (hasNoLength) break;
        // A frame header holds its height before its width.
        if (isFrame && !size.width) size = {NumberAt(bytes, at + 7, 2), NumberAt(bytes, at + 5, 2)};
        // The length counts its own two bytes but not the marker's two, so 16 moves on by 18. A
        // repeated ff is mere filling.
        at += marker == 0xff ? 1 : 2 + NumberAt(bytes, at + 2, 2);
    }
    return {};
}

// Judges the claimed size before the decoder may allocate anything. Bytes with neither signature
// keep the size 0 × 0 and fail the same check.
Surface ReadSurface(std::string_view bytes) {
    [[maybe_unused]] static const int started = IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG);
    const bool isPng = bytes.starts_with(PngStart);
    ClaimedSize size;
    if (isPng) size = SizeOfPng(bytes);
    if (bytes.starts_with(JpegStart)) size = SizeOfJpeg(bytes);
    if (!size.IsSound() || bytes.size() > MostBytes) return {nullptr, SDL_FreeSurface};

    SDL_RWops* source = SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size()));
    Surface surface(isPng ? IMG_LoadPNG_RW(source) : IMG_LoadJPG_RW(source), SDL_FreeSurface);
    SDL_RWclose(source);
    // Afterwards the bytes lie in memory as in Rgba, which Decode relies on; a failed conversion
    // leaves no surface.
    if (surface && surface->format->format != SDL_PIXELFORMAT_RGBA32) {
        surface.reset(SDL_ConvertSurfaceFormat(surface.get(), SDL_PIXELFORMAT_RGBA32, 0));
    }
    return surface;
}

// Stands in for a file's write function: data1 carries the string, and the result counts items,
// not bytes.
size_t AppendToText(SDL_RWops* file, const void* bytes, size_t size, size_t count) {
    static_cast<std::string*>(file->hidden.unknown.data1)->append(static_cast<const char*>(bytes), size * count);
    return count;
}
}  // namespace

std::optional<Picture> Picture::Decode(std::string_view bytes) {
    const Surface surface = ReadSurface(bytes);
    if (!surface) {
        Log::Warning("a picture is no whole PNG or JPEG, or too large");
        return std::nullopt;
    }
    Picture picture(surface->w, surface->h);
    // Both formats are the same, so this only copies, dropping the padding that the pitch may add
    // to each row.
    SDL_ConvertPixels(surface->w, surface->h, SDL_PIXELFORMAT_RGBA32, surface->pixels, surface->pitch, SDL_PIXELFORMAT_RGBA32,
                      picture.m_Pixels.data(), surface->w * 4);
    return picture;
}

std::string Picture::ToPng() const {
    std::string bytes;
    SDL_RWops file{};
    file.write = AppendToText;
    file.hidden.unknown.data1 = &bytes;
    // The surface borrows these pixels and SDL wants them mutable; they are only read here.
    void* pixels = const_cast<Rgba*>(m_Pixels.data());
    const Surface surface(SDL_CreateRGBSurfaceWithFormatFrom(pixels, m_Width, m_Height, 32, m_Width * 4, SDL_PIXELFORMAT_RGBA32),
                          SDL_FreeSurface);
    // False leaves `file` open, as it lives on the stack and has no close function.
    if (!m_Pixels.empty() && surface && IMG_SavePNG_RW(surface.get(), &file, false) == 0) return bytes;
    Log::Warning("a picture couldn't be written as PNG");
    return {};
}
