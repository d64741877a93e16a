/*
 * Checks that pictures survive encoding, decoding and resizing, and that broken bytes yield
 * nothing. The helpers make a picture whose upper and lower halves differ, so that a flip would
 * show, and turn it into a JPEG through SDL; the decoding tests send these through Picture::Decode
 * or Sprite::FromBytes. Row 0 is the bottom one.
 */
#include <SDL_image.h>

#include "tests/engine/drawing/drawing_fixture.h"

namespace {
// Red below, half clear blue above.
Picture Flag(int side) {
    Picture picture(side, side, Red);
    for (int y = side / 2; y < side; ++y) {
        for (int x = 0; x < side; ++x) picture.Set(x, y, Blue.WithAlpha(0.5f));
    }
    return picture;
}

std::string ToJpeg(Picture picture) {
    std::string bytes(1 << 16, '\0');
    SDL_RWops* file = SDL_RWFromMem(bytes.data(), static_cast<int>(bytes.size()));
    // The surface borrows the pixels, so `picture` has to outlive it. Rows are packed, 4 bytes to
    // a pixel.
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(picture.Pixels().data(), picture.Width(), picture.Height(), 32,
                                                              picture.Width() * 4, SDL_PIXELFORMAT_RGBA32);
    // `false` keeps the stream open, as its position afterwards tells how many of the 65536 bytes
    // were written.
    IMG_SaveJPG_RW(surface, file, false, 95);
    bytes.resize(SDL_RWtell(file));
    SDL_FreeSurface(surface);
    SDL_RWclose(file);
    return bytes;
}
}  // namespace

using PictureTest = EngineTest;

TEST_F(PictureTest, ComesBackFromPngAndJpegTheRightWayUp) {
    EXPECT_EQ(Difference(Picture::Decode(Flag(33).ToPng()).value(), Flag(33)), 0);
    const Picture photo = Picture::Decode(ToJpeg(Flag(64))).value();
    EXPECT_THAT(photo.At(5, 5), LooksLike(Red));
    EXPECT_THAT(photo.At(5, 60), LooksLike(Blue));
}

TEST_F(PictureTest, APngThatIsCutOffAnywhereGivesNothing) {
    const std::string png = Flag(64).ToPng();
    for (size_t length = 0; length < png.size(); ++length) EXPECT_FALSE(Picture::Decode(png.substr(0, length))) << length;
}

TEST_F(PictureTest, HostileBytesGiveNothingAndALogLine) {
    const std::string png = Flag(64).ToPng(), jpeg = ToJpeg(Flag(64));
    // The replacements keep the length. A PNG has its width and height in bytes 16 to 23, so there
    // the header claims a giant picture; a JPEG has them 5 bytes after the start of the ff c0
    // marker.
    const std::string hostile[] = {
        "",
        "GIF89a",
        png.substr(0, 20),
        png.substr(0, png.size() - 40),
        std::string(png).replace(png.size() - 40, 8, "scribble"),
        std::string(png).replace(16, 8, "\x7f\x7f\x7f\x7f\x7f\x7f\x7f\x7f"),
        jpeg.substr(0, 100),
        jpeg.substr(0, jpeg.size() - 20),
        std::string(jpeg).replace(jpeg.find("\xff\xc0") + 5, 4, "\x3f\xff\x3f\xff"),
    };
    for (const std::string& bytes : hostile) {
        const size_t lines = player.LogLines().size();
        EXPECT_FALSE(Sprite::FromBytes(bytes)) << &bytes - hostile;
        EXPECT_EQ(player.LogLines().size(), lines + 1);
    }
}

TEST_F(PictureTest, IsResizedInEveryRow) {
    // Each of the 2 rows becomes 25 equal ones.
    EXPECT_EQ(Difference(Flag(2).Resized(50, 50, Picture::EFilter::Point), Flag(50)), 0);
    const Picture smooth = Flag(2).Resized(3, 100, Picture::EFilter::Bilinear);
    for (int y = 0; y < 100; ++y) EXPECT_THAT(smooth.At(2, y), LooksLike(Lerp(Red, Blue.WithAlpha(0.5f), y / 100.f)));
    EXPECT_THAT(Picture(1, 1, Green).Resized(4, 4, Picture::EFilter::Bilinear).At(3, 3), LooksLike(Green));
}

TEST_F(DrawingTest, APictureFromBytesIsSmoothWhenShrunk) {
    Show(R"({"name": "Photo", "SpriteRenderer": {}})");
    Picture stripes(400, 400, Black);
    for (int y = 0; y < 400; ++y) {
        // One column in four is white, so the mean is 0.25. At 110 pixels per unit, drawn at 10
        // per unit, 11 columns fall on each screen pixel; reading single ones would give black or
        // white.
        for (int x = 0; x < 400; x += 4) stripes.Set(x, y, White);
    }
    player.Find<SpriteRenderer>("Photo").sprite = Sprite::FromPicture(stripes, 110);
    const Picture picture = player.Look();
    for (int x = 90; x < 110; ++x) EXPECT_THAT(picture.At(x, 50), LooksLike(Color{0.25f, 0.25f, 0.25f}));
}
