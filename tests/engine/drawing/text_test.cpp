/*
 * Checks how text is measured, broken into lines, aligned, shrunk and marked up, how carets match
 * points, and how sharp the drawn letters are. The first tests work on a TextLayout alone, through
 * LaidOut and the helpers built on it; the later ones load or create a WorldText and draw it. The
 * wrapping tests measure their boxes with the same font, so they hold without knowing its figures.
 * Glyphs refer to the text by byte offsets.
 */
#include "engine/data/unicode.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/drawing.h"
#include "engine/drawing/text/world_text.h"
#include "tests/driver/engine_test.h"

namespace {
using TextLayoutTest = EngineTest;
using testing::ElementsAre;

TextLayout LaidOut(std::string_view text, const TextStyle& style = {}, Vector2 box = {}) {
    TextLayout layout;
    layout.Set(text, style, {{}, box});
    return layout;
}

float WidthOf(std::string_view text, const TextStyle& style = {}) { return LaidOut(text, style).Size().x; }

std::vector<std::string> LinesOf(std::string_view text, float width) {
    const TextLayout layout = LaidOut(text, {.wrap = true}, {width, 0});
    std::vector<std::string> lines;
    // No baseline equals infinity, so the first glyph opens a line; after that each change of
    // baseline does.
    float baseline = INFINITY;
    for (const Glyph& glyph : layout.Glyphs()) {
        if (std::exchange(baseline, glyph.baseline) != glyph.baseline) lines.emplace_back();
        lines.back() += text.substr(glyph.begin, glyph.end - glyph.begin);
    }
    return lines;
}

// Of the white pixels on black: the box around them, and how many are half covered for each that is covered.
struct Ink {
    Rect box{{1e9, 1e9}, {}};
    float blur;

    explicit Ink(const Picture& picture) {
        int full = 0, partial = 0;
        for (int index = 0; const Rgba pixel : picture.Pixels()) {
            const Vector2 at(index % picture.Width(), picture.Height() - 1 - index / picture.Width());
            ++index;
            full += pixel.r > 230;
            partial += pixel.r > 25 && pixel.r <= 230;
            if (pixel.r < 128) continue;
            // Pixels come from the top row down, so y only falls and the newest is the lowest. The
            // 1 added takes in the far side of the pixel.
            box = {{std::min(box.min.x, at.x), at.y}, {std::max(box.max.x, at.x + 1), std::max(box.max.y, at.y + 1)}};
        }
        blur = DivideOrZero(partial, full);
    }
};
}  // namespace

TEST_F(TextLayoutTest, MeasuresWithKerningAndWeight) {
    EXPECT_LT(WidthOf("AV"), WidthOf("A") + WidthOf("V") - 0.5f);
    EXPECT_GT(WidthOf("Melody", {.weight = 900}), WidthOf("Melody", {.weight = 700}));
    // Carriage return and newline make one break, and the newline at the end opens an empty third
    // line.
    EXPECT_EQ(LaidOut("a\r\nb\n").LineCount(), 3);
    EXPECT_EQ(LaidOut("").Size(), Vector2());
}

TEST_F(TextLayoutTest, WrapsBetweenWordsAndInsideThoseThatAreTooLong) {
    EXPECT_THAT(LinesOf("sing a song", WidthOf("sing a song")), ElementsAre("sing a song"));
    // Spaces and newlines stay at the end of the line they close.
    EXPECT_THAT(LinesOf("sing a  song\nnow", WidthOf("sing a so")), ElementsAre("sing a  ", "song\n", "now"));
    EXPECT_THAT(LinesOf("hip-hop", WidthOf("hip-ho")), ElementsAre("hip-", "hop"));
    // A word wider than the box begins on a line of its own and is cut there.
    EXPECT_THAT(LinesOf("a mmmmm", WidthOf("mmm")), ElementsAre("a ", "mmm", "mm"));
    // The full stop may not begin a line, so the letter before it goes down with it, although
    // there was room.
    EXPECT_THAT(LinesOf("音楽です。", WidthOf("音楽です")), ElementsAre("音楽で", "す。"));
    // Even where nothing fits, each line takes one glyph; otherwise wrapping would never get on.
    EXPECT_THAT(LinesOf("ab", 1), ElementsAre("a", "b"));
}

TEST_F(TextLayoutTest, AlignsInItsBox) {
    const Vector2 box{400, 200};
    const Rect centered = LaidOut("HOH", {}, box).Bounds();
    EXPECT_NEAR(Distance(centered.Center(), box / 2), 0, 0.3);
    EXPECT_NEAR(LaidOut("HOH  ", {.align = ETextAlign::Right}, box).Bounds().max.x, 400, 3);

    const TextLayout justified = LaidOut("one two three four five six", {.align = ETextAlign::Justified, .wrap = true}, box);
    ASSERT_EQ(justified.LineCount(), 2);
    EXPECT_NEAR(justified.Bounds().max.x, 400, 3);
    EXPECT_LT(justified.Glyphs().back().x, 200) << "the last line isn't stretched";
}

TEST_F(TextLayoutTest, ShrinksUntilItFits) {
    const std::string text = "Congratulations to the whole class";
    // Between 36 and the floor of 18 the size is fitted closely to the width. It isn't raised to
    // fill a wide box, and at 18 the text may stick out.
    EXPECT_NEAR(LaidOut(text, {.shrink = true}, {400, 0}).Size().x, 400, 0.01);
    EXPECT_EQ(LaidOut(text, {.shrink = true}, {4000, 0}).FontSize(), 36);
    EXPECT_EQ(LaidOut(text, {.shrink = true}, {40, 0}).FontSize(), 18);
    const TextLayout wrapped = LaidOut(text, {.wrap = true, .shrink = true}, {260, 80});
    EXPECT_EQ(wrapped.LineCount(), 2);
    EXPECT_LE(wrapped.Size().y, 80);
}

TEST_F(TextLayoutTest, MarkupCountsOnlyWhereItIsOn) {
    const std::string text = "<color=#ff0000><b>a</b></color>b<3<color=#zz>";
    EXPECT_EQ(LaidOut(text).Glyphs().size(), text.size());
    const TextLayout marked = LaidOut(text, {.markup = true});
    // The proper tags vanish, while a lone bracket and a colour that can't be read stay as text.
    EXPECT_EQ(marked.Glyphs().size(), std::string("ab<3<color=#zz>").size());
    EXPECT_EQ(marked.Glyphs()[0].color, Color(1, 0, 0));
    EXPECT_FALSE(marked.Glyphs()[1].hasOwnColor);
}

TEST_F(TextLayoutTest, JoinedWordsAreOneGlyphAndReadFromTheRight) {
    const TextLayout layout = LaidOut("مرحبا بالعالم 12");
    const auto glyphs = layout.Glyphs();
    // Word, space, word, space, 1, 2. Glyphs keep the order of the text, so x falls along it,
    // except within the number, which runs from left to right.
    ASSERT_EQ(glyphs.size(), 6u);
    EXPECT_GT(glyphs[0].x, glyphs[2].x);
    EXPECT_GT(glyphs[2].x, glyphs[5].x);
    EXPECT_GT(glyphs[5].x, glyphs[4].x);
}

TEST_F(TextLayoutTest, ALongWordIsCutBeforeNothingThatClingsToItsLetter) {
    for (const auto& [letter, end] : {std::pair("ก", "นี้"), {"ก", "น้ำ"}, {"क", "क्ष"}}) {
        // Fills up to a length of 25, so that `end`, whose parts belong together, comes last,
        // where a cut would part them. The doubled word shows that long words do get cut.
        std::string word;
        while (Unicode::Length(word + end) < 25) word += letter;
        EXPECT_EQ(LaidOut(word + end).Glyphs().size(), 1u) << end;
        EXPECT_EQ(LaidOut(word + word).Glyphs().size(), 2u);
    }
}

TEST_F(TextLayoutTest, CaretsAndPointsFindEachOther) {
    const TextLayout layout = LaidOut("Zoë x\n\nДо ", {}, {300, 300});
    // 3, 9 and 11 are left out because they lie inside letters of two bytes, where no caret
    // stands. 13 is the end of the text.
    for (const size_t byte : {0, 1, 2, 4, 5, 6, 7, 8, 10, 12, 13}) EXPECT_EQ(layout.ByteAt(layout.CaretAt(byte).Center()), byte);
    EXPECT_EQ(LaidOut("", {}, {300, 100}).CaretAt(0).Center(), Vector2(150, 50));
}

TEST_F(TextLayoutTest, HostileTextsDoNoHarm) {
    player.LoadObjects(
        R"([{ "Camera": {} }, { "name": "Label", "WorldText": { "fontSize": 400, "wrap": true, "size": [9, 9] } }])");
    std::string accents = "a", word, noise;
    for (int count = 0; count < 200; ++count) accents += "\u0301", word += "ش", noise += static_cast<char>(Random::Int(0, 256));
    auto& label = player.Find<WorldText>("Label");
    // The first text needs its length because of the zero byte within. It and the second hold
    // bytes that aren't valid UTF-8; the others pile 200 accents on one letter, join 200 letters,
    // or are random.
    for (const std::string& text :
         {std::string("a\0b\xff\xc3", 5), std::string("\xed\xa0\x80\U0010ffff"), accents, word, noise}) {
        label.SetText(text);
        EXPECT_GT(label.RenderedWidth(), 0);
        // Whatever byte a point gives has to be one that CaretAt takes.
        label.Layout().CaretAt(label.Layout().ByteAt({}));
        player.Frames(1, Engine::EPicture::Draw);
    }
}

TEST_F(TextLayoutTest, IsDrawnSharpWhereItsGlyphsStandAtEveryZoom) {
    player.LoadObjects(R"([{ "name": "Camera", "Camera": {} }, { "name": "Label", "WorldText": { "text": "jÄHyÅ" } }])");
    auto& camera = player.Find<Camera>("Camera");
    auto& label = player.Find<WorldText>("Label");
    for (const float zoom : {1.f, 2.7f, 9.f}) {
        camera.SetSize(5.4f / zoom);
        for (Glyph& glyph : label.Layout().Glyphs()) {
            for (Vector2& corner : glyph.corners) corner.y += glyph.x / 10;  // bent, and it stays so
        }
        const Ink ink(Drawing::Capture());
        EXPECT_NEAR(Distance(ink.box.min, camera.WorldToScreen(label.Bounds().min)), 0, 2) << zoom;
        EXPECT_NEAR(Distance(ink.box.max, camera.WorldToScreen(label.Bounds().max)), 0, 2) << zoom;
        // The rim grows with the zoom but the area with its square, so for sharp letters the ratio
        // falls as 1 / zoom, from 0.9 to 0.1. An image merely enlarged would keep its blur.
        EXPECT_LT(ink.blur, 0.9f / zoom);
    }
}

TEST_F(TextLayoutTest, LooksTheSameAfterTheAtlasHasRunOver) {
    player.LoadObjects(R"([{ "Camera": {} }, { "name": "Label", "WorldText": { "text": "Hi", "fontSize": 380 } }])");
    const Picture before = Drawing::Capture();
    auto& label = player.Find<WorldText>("Label");
    // So many letters of this size overfill the atlas. "Hi" then has to come out the same to the
    // pixel.
    for (const char* text : {"ABCDEFGHIJKLMNOPQRSTUVWXYZ БГДЖЗИЙЛПФЦЧШЩЪЫЭЮЯ ÀÁÂÃÄÅÆÇÈÉÊËÑÒÓÔÕÖØÙÚÛÜÝ abdeghkmnopquw", "Hi"}) {
        label.SetText(text);
        player.Frames(1, Engine::EPicture::Draw);
    }
    EXPECT_TRUE(std::ranges::equal(Drawing::Capture().Pixels(), before.Pixels()));
}

TEST_F(TextLayoutTest, HasLettersForTheScriptsOfTheWorld) {
    player.LoadObjects(R"([{ "Camera": { "background": "#fbd9a0" } }])");
    const char* const lines[] = {"Well done, Zoë! C♯ B♭ <i>Allegro</i> <color=#f4654a><b>AVATAR</b></color> fjord",
                                 "Привет, Μουσική, Nguyễn e\u0301", "مرحبا (بالعالم) 12 שלום", "音楽を聴こう 음악 中文",
                                 "नमस्ते दुनिया สวัสดี தமிழ்"};
    float y = 5.3f;
    for (const float size : {14, 26, 44, 72}) {
        for (const char* line : lines) {
            auto& label = Object::Create("Label").AddComponent<WorldText>();
            // Moves down first and then places the line, by 0.013 units for each point of size:
            // 0.182 at 14, 0.936 at 72.
            label.Owner().SetPosition({0, y -= size * 0.013f});
            label.color = Color(0.16f, 0.1f, 0.25f);
            label.SetFontSize(size);
            label.SetMarkup(true);
            label.SetText(line);
        }
    }
    player.Picture("scripts");
    EXPECT_FALSE(player.HasLogged("no font"));
}
