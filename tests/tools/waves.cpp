// The tool for waves, used with the pointer alone. Lines that weren't changed must stay as they are in the
// file.
#include "engine/core/Text.h"
#include "engine/render/Window.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollBox.h"
#include "engine/ui/Slider.h"
#include "tests/tools/Bench.h"
#include "tool/WaveDesigner/WaveDesigner.h"
#include "tool/WaveDesigner/WaveElement.h"
#include "tool/WaveDesigner/WavePart.h"

namespace {
constexpr const char* FILE_NAME = WaveDesigner::FILE_NAME;

struct Waves : Bench<WaveDesigner> {
    explicit Waves(const std::string& lines, bool mayWrite = true)
        : Bench("tool/WaveDesigner/WaveDesigner", project(lines, mayWrite)) {}
    // Static, because the constructor calls it for the argument of Bench, before there is an
    // object to call it on.
    static Files project(const std::string& lines, bool mayWrite) {
        Files files = projectWith("waves", {{FILE_NAME, lines}});
        // The second argument makes the folder read only, hence the negation.
        files.game = Folder(files.game.root(), !mayWrite);
        return files;
    }
    // Reads the file back from the disk and not from the tool. If saving fails, the old content is
    // returned, which the test for read-only projects relies on.
    std::string saved() {
        tool->save();
        return settings.files.game.readText(FILE_NAME).value_or("");
    }
    void mouse(InputEvent::Kind kind, Vec2 at, bool pressed = false, int button = MOUSE_LEFT) {
        room<Input>().push({.kind = kind, .pressed = pressed, .button = button, .position = at});
        // One step after each event, so that the tool has dealt with it before the next one comes.
        steps(1);
    }
    void drag(Control* from, Vec2 to) {
        // The pointer takes the card 12 pixels inside its corner, and the same 12 are added to the
        // target. The corner of the card thus lands on `to`.
        Vec2 start = from->shownArea().position + Vec2(12, 12);
        mouse(InputEvent::Kind::MouseMotion, start);
        mouse(InputEvent::Kind::MouseButton, start, true);
        mouse(InputEvent::Kind::MouseMotion, to + Vec2(12, 12));
        mouse(InputEvent::Kind::MouseButton, to + Vec2(12, 12), false);
        steps(2);
    }
    // Looks the card up by its place among the children, which needn't be its place in the wave's
    // text.
    WaveElement* card(size_t part, size_t index) {
        return as<WaveElement>(tool->parts()[part]->cards->children()[index].get());
    }
    WaveElement* fromPalette(const std::string& type) {
        for (auto& child : tool->descendant("Palette")->children())
            if (auto card = as<WaveElement>(child.get()); card->type == type) {
                // The palette scrolls, and the pointer can only take what is in view. The step
                // afterwards lets the new position take effect before drag() reads it.
                card->ancestor<ScrollBox>()->reveal(card);
                return steps(1), card;
            }
        return nullptr;
    }
};
} // namespace

TEST_CASE("cards follow each other from the left to the nearest, and height counts twice") {
    using Chain = std::vector<size_t>;
    // A chain lists indexes into the places. In the last row, card 3 is 10 across and twice 100
    // down from card 0, about 200, which beats the 300 to card 1. From card 3, card 2 is nearer
    // than card 1, as it lies 10 pixels closer in height.
    const std::pair<std::vector<Vec2>, Chain> TABLE[] = {
        {{}, {}},
        {{{260, 26}, {510, 26}, {760, 26}}, {0, 1, 2}},
        {{{510, 26}, {260, 26}}, {1, 0}},
        // a line begins with the card farthest to the left, even if that card lies lower
        {{{260, 0}, {100, 90}}, {1, 0}},
        // 190 pixels across count less than 100 across and 100 down, as height counts twice
        {{{0, 0}, {100, 100}, {190, 0}}, {0, 2, 1}},
        {{{0, 0}, {300, 0}, {300, 10}, {10, 100}}, {0, 3, 2, 1}},
    };
    for (auto& [places, chain] : TABLE) CHECK(WavePart::chainOf(places) == chain);
}

TEST_CASE("lines of the wave file that nobody changed are saved as they were") {
    std::string all = *Files::besideProgram("kolv-tests").game.readText(FILE_NAME);
    // Lines that a careless save could alter or drop: a comment, an unknown direction, a wave that
    // begins with a pause, a foreign word, an empty list and a line without its closing bracket.
    all +=
        "# a word of ours\n[\"add.walker.upside\"]\n[\"wait.2\", \"add.walker.left\"]\n[\"add.walker.left\", "
        "\"snippet\"]\n[]\n[\"add.unicorn.left\"\n";
    Waves waves(all);
    CHECK(waves.saved() == all);
    waves.tool->parts()[0]->descendant<Button>("DownButton")->press();
    waves.tool->parts()[2]->descendant<Button>("DeleteButton")->press();
    auto before = split(all, "\n"), after = split(waves.saved(), "\n");
    CHECK(after[0] == before[1]);
    CHECK(after[1] == before[0]);
    CHECK(after[2] == before[3]);
}

TEST_CASE("a wave is composed by dragging cards with the mouse alone") {
    Waves waves("[\"add.walker.left\", \"wait.3\", \"add.mucker.right\", \"add.walker.right\"]\n");
    waves.tool->descendant<Button>("NewButton")->press();
    waves.steps(3);
    // Read after the steps above, so that the new line has been laid out and has its position.
    Vec2 line = waves.tool->parts()[1]->cards->shownArea().position;
    waves.drag(waves.fromPalette("driller"), line + Vec2(10, 5));
    // 250 pixels to the right of the first card at the same height, so it comes second. The pause
    // of 2 between them appears without being set.
    waves.drag(waves.fromPalette("tick"), line + Vec2(260, 5));
    CHECK(waves.tool->parts()[1]->text() == R"(["add.driller.left", "wait.2", "add.tick.left"])");
    CHECK(waves.tool->parts()[1]->weight() > 0);
    waves.tool->parts()[1]->descendant<Slider>("Time")->setValue(4);
    CHECK(waves.tool->parts()[1]->text() == R"(["add.driller.left", "wait.4", "add.tick.left"])");

    // The last of three cards moves to the front. The pause between the other two must stay.
    Vec2 first = waves.tool->parts()[0]->cards->shownArea().position;
    // The corner of the line is to the left of the other cards, so this card now begins the chain.
    // The new link gets a pause of 2, and the pause of 3 stays.
    waves.drag(waves.card(0, 2), first);
    CHECK(waves.tool->parts()[0]->text() ==
          R"(["add.walker.right", "wait.2", "add.walker.left", "wait.3", "add.mucker.right"])");
    // Card 1 is the mucker, although it is now last in the text, because children aren't sorted by
    // their place in the chain. The pause before it goes with it.
    waves.drag(waves.card(0, 1), {5, 5}); // dropped outside of all lines, a card is removed
    CHECK(waves.tool->parts()[0]->text() == R"(["add.walker.right", "wait.2", "add.walker.left"])");
}

TEST_CASE("a card that is dragged with Control held is copied, and the right button removes a card") {
    Waves waves("[\"add.walker.right\", \"add.mucker.left\"]\n");
    Vec2 at = waves.card(0, 0)->shownArea().position + Vec2(12, 12);
    waves.mouse(InputEvent::Kind::MouseMotion, at);
    // Pushed by hand, since mouse() has no way to say that Control is held. It matters at the
    // press; the release below comes without it.
    waves.room<Input>().push({.kind = InputEvent::Kind::MouseButton,
                              .pressed = true,
                              .command = true,
                              .button = MOUSE_LEFT,
                              .position = at});
    waves.steps(1);
    waves.mouse(InputEvent::Kind::MouseMotion, at + Vec2(500, 0));
    waves.mouse(InputEvent::Kind::MouseButton, at + Vec2(500, 0));
    auto text = [&] { return waves.tool->parts()[0]->text(); };
    CHECK(text() == R"(["add.walker.right", "add.mucker.left", "wait.2", "add.walker.left"])");
    waves.steps(2);
    // The original never left its place, so the same point still hits it. Had the drag moved it,
    // the right button would find no card here.
    waves.mouse(InputEvent::Kind::MouseMotion, at);
    waves.mouse(InputEvent::Kind::MouseButton, at, true, MOUSE_RIGHT);
    CHECK(text() == R"(["add.mucker.left", "wait.2", "add.walker.left"])");
}

TEST_CASE("a window with unsaved waves closes only the second time") {
    Waves waves("[\"add.walker.left\"]\n");
    // The time after the request lets the window finish closing, if it is going to.
    auto close = [&] { waves.room<Window>().closeAsked(), waves.seconds(0.5); };
    waves.tool->parts()[0]->descendant<Button>("DeleteButton")->press();
    close();
    CHECK_FALSE(waves.isQuitting());
    // The one warning counts for loading too, so the file is read at once and the deleted line is
    // back.
    waves.tool->descendant<Button>("LoadButton")->press();
    CHECK(waves.tool->parts().size() == 1); // the maker was asked already
    close();
    CHECK(waves.isQuitting());
}

TEST_CASE("a project that is read only keeps its waves, and the maker hears of it") {
    Waves waves("[\"add.walker.left\"]\n", false);
    waves.tool->parts()[0]->descendant<Button>("DeleteButton")->press();
    // The deletion exists only in the tool. saved() returns the file, which can't have changed in
    // a read-only folder.
    CHECK(waves.saved() == "[\"add.walker.left\"]\n");
    CHECK(waves.tool->descendant<Label>("Deed")->text().starts_with("wavepart.txt can't be written"));
}
