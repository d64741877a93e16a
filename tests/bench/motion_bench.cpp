/*
 * Compares pictures of 2,000 labels whose texts change with pictures of still sprites, one for
 * each glyph of the first texts. Both sets are made once under two roots. The second function of
 * each side switches one root on and the other off, so that a picture holds a single set, and both
 * sides paint through the same function.
 */
#include "engine/drawing/batch.h"
#include "engine/drawing/drawing.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/drawing/text/world_text.h"
#include "tests/bench/bench.h"
#include "tests/driver/player.h"

// Whole pictures. Each label gets twelve other letters for each of them, inside the clock.
BENCH(labels2000, 1.5) {
    constexpr int Count = 2000, Length = 12, Columns = 20;
    constexpr float FontSize = 14;
    Player player;
    player.LoadObjects(R"([{ "Camera": {} }])");
    const auto sprite = Asset<Sprite>::Load("puzzle/fx_glitter");

    // The last start is 999 and 999 + 12 is below 1,012, so a label gets its full twelve letters
    // wherever it starts.
    std::string letters;
    for (int index = 0; index < 1000 + Length; ++index)
        letters += static_cast<char>((index % 6 ? 'a' : 'A') + Random::Int(0, 26));
    Object &labelRoot = Object::Create("Labels"), &spriteRoot = Object::Create("Sprites");
    std::vector<WorldText*> labels;
    for (int index = 0; index < Count; ++index) {
        // The integer division gives the row: label 1,999 is in column 19 of row 99, at about
        // (8.4, 5.2).
        const Vector2 place(-8.7f + index % Columns * 0.9f, -5.2f + index / Columns * 0.105f);
        WorldText& label = *labels.emplace_back(&Object::Create("Label", &labelRoot).AddComponent<WorldText>());
        label.Owner().SetPosition(place);
        label.SetFontSize(FontSize);
        label.SetText(letters.substr(index % 1000, Length));
        for (const Glyph& glyph : label.Layout().Glyphs()) {
            auto& renderer = Object::Create("Sprite", &spriteRoot).AddComponent<SpriteRenderer>();
            // Corners 0 and 2 face each other, so their middle is the glyph's centre and their
            // difference its size.
            renderer.Owner().SetPosition(place + (glyph.corners[0] + glyph.corners[2]) / 2);
            renderer.sprite = sprite;
            renderer.size = glyph.corners[2] - glyph.corners[0];
        }
    }

    const auto picture = [&] {
        Drawing::PaintAnew();  // the sprites stand still
        player.Frames(1, Engine::EPicture::Draw);
        Drawing::WaitForPicture();
    };
    const auto showLabels = [&](bool shown) {
        labelRoot.SetActive(shown);
        spriteRoot.SetActive(!shown);
        picture();  // the order of drawing is settled again
    };
    size_t shift = 0;
    const auto changedLabels = [&] {
        // A label takes the text that its next neighbour had: label 0 goes from letters 0 to 11 to
        // letters 1 to 12.
        ++shift;
        for (size_t index = 0; index < labels.size(); ++index)
            labels[index]->SetText(letters.substr((index + shift) % 1000, Length));
        picture();
    };
    return Compare({changedLabels, [&] { showLabels(true); }}, {picture, [&] { showLabels(false); }});
}
