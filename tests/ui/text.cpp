/*
 * Measures texts without a scene through TextLayout, then checks that labels follow changes to
 * their font settings and to the fonts themselves. The layout tests compare sizes with each other
 * rather than with fixed numbers, so they don't depend on the exact measures of a font.
 */
#include "engine/ui/Fonts.h"
#include "engine/ui/Label.h"
#include "tests/Game.h"

static TextLayout textOf(std::string text) {
    TextLayout layout;
    layout.set({{.text = std::move(text), .settings = FontSettings()}});
    return layout;
}

TEST_CASE("lines end between words, also where a language writes no blanks") {
    Game game;
    for (auto text : {"a word and another word", "ขุดแร่และปกป้องฐานของคุณ", "採掘して基地を守れ"}) {
        CAPTURE(text);
        auto layout = textOf(text);
        Vec2 whole = layout.size();
        double word = layout.widestWord();
        CHECK(word > 0);
        CHECK(word < whole.x / 2);
        CHECK(layout.size(whole.x).y == whole.y);
        // This width is less than the whole line but more than the widest word. With a line of 200
        // and a word of 60 it is 130, so the text must break, yet no word has to be cut.
        Vec2 broken = layout.size(whole.x / 2 + word / 2);
        CHECK(broken.x <= whole.x / 2 + word / 2 + 1);
        CHECK(broken.y >= 2 * whole.y - 1);
    }
    // A word that is wider than the line goes on in the next one. Each line break in the text starts a line,
    // also an empty one.
    CHECK(textOf("Unbreakable").size(40).y > 2 * textOf("U").size().y);
    CHECK(textOf("a\n\nb").size().y == doctest::Approx(3 * textOf("a").size().y).epsilon(0.05));
    // An empty text still has the height of one line.
    CHECK(textOf("").size().y == textOf("a").size().y);
    CHECK(textOf("山").size().y >= textOf("a").size().y); // else lines of Japanese would touch each other
}

TEST_CASE("a text's caret starts on the left or right, depending on the script") {
    Game game;
    // Caret places count letters, not bytes: the three Hebrew letters take six bytes in UTF-8, yet
    // 3 is the end of the text. That end lies at the left edge, at 0.
    auto latin = textOf("abc"), hebrew = textOf("אבג");
    CHECK(latin.caretAt(0) == 0);
    CHECK(latin.caretAt(1) < latin.caretAt(2));
    CHECK(latin.caretAt(3) == doctest::Approx(latin.size().x).epsilon(0.05));
    CHECK(hebrew.caretAt(0) == doctest::Approx(hebrew.size().x).epsilon(0.05));
    CHECK(hebrew.caretAt(3) == 0);
    CHECK(latin.letterAt(latin.caretAt(2) + 1) == 2);
}

TEST_CASE("a change of shared settings or of the font below them shows on every label at once") {
    Game game;
    auto settings = Shared<FontSettings>(FontSettings());
    auto first = game.root()->add(make<Label>()), second = game.root()->add(make<Label>());
    for (auto label : {first, second}) {
        label->setText("Wave 12");
        label->setLook("font", settings);
    }
    Vec2 before = first->size();
    settings->setSize(48);
    // No step runs between the change and this check, so the labels have to measure themselves
    // anew by the time they are asked.
    CHECK(first->size().y == doctest::Approx(before.y * 2).epsilon(0.05));
    CHECK(second->size() == first->size());

    Vec2 smooth = first->size();
    fonts().exchange("main", "pixel");
    CHECK(first->size() != smooth);
    // Exchanging a font for itself undoes the swap, and the old size must come back exactly.
    fonts().exchange("main", "main");
    CHECK(first->size() == smooth);
}
