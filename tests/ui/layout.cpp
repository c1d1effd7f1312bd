/*
 * Builds small trees of controls, from YAML scenes or directly in code, runs the game a few steps
 * and compares positions and sizes with numbers worked out by hand. Where a test is about timing,
 * it connects to a signal and counts or records what arrives. Steps matter here: some checks stand
 * before game.steps() on purpose, because the size must be right at once, while others wait for a
 * step because the children are placed then.
 */
#include "engine/render/View.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Label.h"
#include "engine/ui/LineBox.h"
#include "engine/ui/Translations.h"
#include "tests/Game.h"

namespace {
// REQUIRE ends the test on a wrong path, so the lines below never use a null control.
Rect placeOf(const Node* top, std::string_view path) {
    auto control = top->child<Control>(path);
    REQUIRE(control);
    return {control->position(), control->size()};
}
} // namespace

TEST_CASE("a control stands where its own fields and its container put it") {
    Game game(1, projectWith("ui", {{"Screen.yaml", R"(
class: Control
align: fill
children:
  Corner: { class: Control, size: [100, 50], align: end, margins: 20 }
  Middle: { class: Control, size: [100, 50], align: [centre, begin] }
  Bar:    { class: Control, minSize: [0, 30], align: [fill, end], margins: [10, 0] }
  Row:
    class: RowBox
    size: [400, 100]
    padding: 10
    looks: { separation: 10 }
    children:
      Fixed:  { class: Control, minSize: [50, 20] }
      Wide:   { class: Control, expand: 2, minSize: [10, 20], align: [fill, centre] }
      Hidden: { class: Control, minSize: [500, 500], visible: false }
      Narrow: { class: Control, expand: 1, margins: [5, 0, 0, 0] }
  Column:
    class: ColumnBox
    size: [100, 200]
    gathered: centre
    looks: { separation: 0 }
    children:
      A: { class: Control, minSize: [10, 20], align: [end, fill] }
      B: { class: Control, minSize: [120, 40] }
  Centre:
    class: CentreBox
    size: [300, 100]
    children:
      A: { class: Control, minSize: [100, 50] }
)"}}));
    auto screen = game.root()->add(makeScene("Screen"));
    game.steps(1);
    // Row shows how space is shared: 400 less 20 of padding and 20 of separation leaves 360.
    // Minimum sizes 50 and 10 and the margin of 5 leave 295, split 2:1, so Wide gets 10 + 196 =
    // 206 and Narrow the remaining 99, ending at 390. Hidden takes neither space nor separation.
    // Column grows from 100 to 120 because B needs it, and its 60 units of children start at (200
    // - 60) / 2 = 70.
    struct {
        const char* path;
        Rect place;
    } cases[] = {
        {"Corner", {1800, 1010, 100, 50}}, {"Middle", {910, 0, 100, 50}},   {"Bar", {10, 1050, 1900, 30}},
        {"Row/Fixed", {10, 10, 50, 80}},   {"Row/Wide", {70, 40, 206, 20}}, {"Row/Narrow", {291, 10, 99, 80}},
        {"Column", {0, 0, 120, 200}},      {"Column/A", {110, 70, 10, 20}}, {"Column/B", {0, 90, 120, 40}},
        {"Centre/A", {100, 25, 100, 50}},
    };
    for (auto& [path, place] : cases) {
        CAPTURE(path);
        Rect is = placeOf(screen, path);
        CHECK(is.position == place.position);
        CHECK(is.size == place.size);
    }
    // Layout counts in the second size, not the first: Corner moves to 2000 - 100 - 20 = 1880 and
    // 1000 - 50 - 20 = 930.
    View::main().setSize({1000, 500}, {2000, 1000});
    game.steps(1);
    CHECK(placeOf(screen, "Corner").position == Vec2(1880, 930));
}

TEST_CASE("a popup knows its height in onReady, with long texts and in another language") {
    Game game(
        1, projectWith(
               "ui",
               {{"Popup.yaml", R"(
class: ColumnBox
padding: 20
minSize: [300, 0]
children:
  Text: { class: Label, text: hello, wraps: true }
  Ok:   { class: Label, text: no.such.key }
)"},
                {"systems/localization/translations/localization_en_US.csv", "keys,en_US\nhello,\"Hi\"\n"},
                {"systems/localization/translations/localization_de_DE.csv",
                 "keys,de_DE\nhello,\"Ein \"\"langer\"\" Satz, der hier\nauf jeden Fall mehr als drei Zeilen "
                 "braucht, so schmal ist das Fenster\"\n"}}));
    auto popup = makeScene<ColumnBox>("Popup");
    double known = 0;
    // Connected before the popup joins the tree, so that the height is recorded at the moment Text
    // enters it.
    popup->child("Text")->entered.connect(popup, [&] { known = popup->size().y; });
    game.root()->add(popup);
    CHECK(popup->child<Label>("Ok")->shownText() == "no.such.key");
    // Ok has no translation and shows its key on one line, which makes its height the measure for
    // the checks below.
    double line = popup->child<Label>("Ok")->size().y;
    CHECK(known == popup->size().y);
    // 40 is the padding above and below; one line for each label and one separation between them
    // make up the rest.
    CHECK(popup->size().y == doctest::Approx(40 + 2 * line + popup->look("separation").number()));

    game.steps(1);
    int told = 0;
    // Connected after a step, so earlier changes of size are not counted.
    popup->resized.connect(popup, [&] { ++told; });
    translations().setLanguage(translations().nearest("de_AT"));
    CHECK(translations().language() == "de_DE");
    CHECK(popup->size().y > 40 + 4 * line); // the popup has its new size at once
    game.steps(1);
    CHECK(told == 1); // one signal, sent after the children are placed
    // Ok stands below the upper padding of 20 and more than three lines of German text.
    CHECK(popup->child<Label>("Ok")->position().y > 20 + 3 * line);
}

TEST_CASE("a text beside a picture is as high as it needs to be there, also with a long word") {
    Game game;
    auto row = game.root()->add(make<RowBox>());
    row->add(make<Control>())->setMinSize({200, 20});
    auto text = row->add(make<Label>());
    text->setWraps(true);
    text->setExpand({1, 0});
    text->setText("Stosswellenhammer: a b c d e f");
    row->setMinSize({100, 0}); // narrower than the word
    game.steps(1);
    CHECK(row->size().y == text->leastSize(text->size().x).y);
    // If the label were squeezed narrower than its long word, the word would break into many short
    // lines and the row would grow tall.
    CHECK(row->size().y < text->leastSize(text->size().x).x);
}

TEST_CASE("a control that code has moved stays there, but a container puts its children back") {
    Game game;
    auto box = game.root()->add(make<Control>());
    box->setSize({400, 300});
    auto corner = box->add(make<Control>());
    corner->setAlign(Control::Align::End);
    corner->setSize({100, 100});
    game.steps(1);
    CHECK(corner->position() == Vec2(300, 200));
    // The shift by code is kept as an offset from the aligned place: when the box grows by 100 in
    // width, the corner goes from (300, 300) to (400, 300).
    corner->setPosition(corner->position() + Vec2(0, 100)); // where code has moved it, it must stay
    box->setSize({500, 300});
    game.steps(1);
    CHECK(corner->position() == Vec2(400, 300));

    auto row = game.root()->add(make<RowBox>());
    auto child = row->add(make<Control>());
    child->setMinSize({50, 50});
    child->setPivot({0.5, 0.5});
    game.steps(1);
    child->setPosition({9, 9});
    child->setScale({2, 2});
    child->setMinSize({60, 60});
    game.steps(1);
    CHECK(child->position() == Vec2());
    // The new size 60 doubles to 120 around the pivot at 30, so the area begins at 30 - 60 = -30.
    // The row resets the position but leaves the scale alone.
    CHECK(child->shownArea() == Rect(-30, -30, 120, 120)); // twice as large, around its middle
}

TEST_CASE("a label that does not change is laid out once") {
    Game game;
    auto column = game.root()->add(make<ColumnBox>());
    auto label = column->add(make<Label>());
    label->setText("still");
    game.steps(1);
    int placed = 0;
    // Connected after the first layout, so that the count starts from a column at rest. Setting
    // the same text again must not add to it.
    column->childrenPlaced.connect(column, [&] { ++placed; });
    game.steps(10);
    label->setText("still");
    game.steps(1);
    CHECK(placed == 0);
    label->setText("moved");
    game.steps(1);
    CHECK(placed == 1);
}
