// Uses each tool as a designer does, with the keyboard and the mouse alone.
#include "content/monster/waves/WaveGenerator.h"
#include "engine/core/Text.h"
#include "engine/io/Json.h"
#include "engine/ui/ItemList.h"
#include "engine/ui/NumberField.h"
#include "engine/ui/ScrollBox.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"
#include "game/Level.h"
#include "game/LevelStartData.h"
#include "game/SceneAlone.h"
#include "game/Services.h"
#include "game/loadout/Loadout.h"
#include "game/stage/StageManager.h"
#include "systems/Const.h"
#include "tests/Game.h"
#include "tool/MapGeneration/MapArchetypeBuilder.h"
#include "tool/WaveDesigner/WaveDesigner.h"
#include "tool/WaveDesigner/WaveElement.h"
#include "tool/WaveDesigner/WavePart.h"
#include <SDL.h>
#include <thread>

namespace {
constexpr const char* WAVES = WaveDesigner::FILE_NAME;
// Named once, because the workshop copies this file, the mine builder saves it and the test
// compares the message with it.
const std::string SMALL = "content/map/generation/archetypes/regular-small.yaml";

// Runs a program with a window and feeds it through SDL's event queue, so that a tool gets its
// input by the same way as from real devices. The helpers build on one another: send passes one
// event and runs a frame, key, moveTo and button make such events, and click, choose, write and
// drag are put together from those.
struct Maker {
    Program program;
    Node* tool = nullptr;

    explicit Maker(const std::string& scene, Files files = Files::besideProgram("kolv-tests"))
        : program({.files = withNewPlayer(std::move(files)), .window = true, .seed = 1}) {
        // Listens before the services and the scene are made, so errors while opening count too.
        // FAIL_CHECK marks the test as failed but lets it go on.
        program.log.listen([](Log::Level level, std::string_view line) {
            if (level == Log::Level::Error) FAIL_CHECK("not expected: " << line);
        });
        makeServices(program);
        REQUIRE(showAlone(scene));
        // Finds the tool by its class name, which must equal the last part of the scene's path:
        // "tool/WaveDesigner/WaveDesigner" looks for "WaveDesigner" among the direct children of
        // the root.
        for (auto& child : program.root()->children())
            if (child->classInfo().name == scene.substr(scene.rfind('/') + 1)) tool = child.get();
        REQUIRE(tool);
        steps(3);
    }
    void steps(int count) {
        while (count-- > 0) program.frame(STEP);
    }

    // ---- keyboard and mouse ----
    void send(SDL_Event event) {
        // SDL copies the event into its queue. The frame that follows handles it before the next
        // one is sent, so a press and its release fall into different frames.
        SDL_PushEvent(&event);
        steps(1);
    }
    void key(SDL_Scancode place) {
        for (auto type : {SDL_KEYDOWN, SDL_KEYUP}) {
            // SDL_Event is a union whose members all begin with the type, so setting it inside key
            // sets it for the whole event.
            SDL_Event event{.key = {.type = Uint32(type)}};
            event.key.keysym = {.scancode = place, .sym = SDL_GetKeyFromScancode(place)};
            send(event);
        }
    }
    // Takes a place on the screen, as shownArea gives it, and turns it into the window's
    // coordinates, which SDL events carry. The result is kept, because button has to report the
    // same spot.
    void moveTo(Vec2 place) {
        Vec2 at = input().fromWindow.toInner(place);
        send({.motion = {.type = SDL_MOUSEMOTION, .x = int(at.x), .y = int(at.y)}});
        pointer = at;
    }
    void button(bool down, int which = SDL_BUTTON_LEFT) {
        send({.button = {.type = Uint32(down ? SDL_MOUSEBUTTONDOWN : SDL_MOUSEBUTTONUP),
                         .button = Uint8(which),
                         .x = int(pointer.x),
                         .y = int(pointer.y)}});
    }
    // Scrolls to a control with the wheel if needed, and returns its place on the screen.
    Vec2 pointAt(const Control* control) {
        // Goes from the nearest scroll box outwards, since a box may itself be scrolled out of
        // sight within another. At most 200 turns are spent on one box, so a control that can't be
        // brought into view doesn't hang the test.
        for (auto box = control->ancestor<ScrollBox>(); box; box = box->ancestor<ScrollBox>())
            for (int turns = 0; turns < 200; ++turns) {
                // Measured anew in each round, because the last turn of the wheel may have moved
                // the control.
                Vec2 middle = box->shownArea().centre(), there = control->shownArea().centre();
                // The margin of 20 keeps the control's centre away from the box's edge.
                if (box->shownArea().grown(-20).contains(there)) break;
                // The wheel acts on what is under the pointer, so the pointer must be over the box
                // first.
                moveTo(middle);
                // In SDL a negative y scrolls down, which is what a control below the middle
                // needs.
                send({.wheel = {.type = SDL_MOUSEWHEEL, .y = there.y > middle.y ? -1 : 1}});
            }
        moveTo(control->shownArea().centre());
        return control->shownArea().centre();
    }
    void click(const Control* control) {
        // Ends the test at a null control, before pointAt would read from it.
        REQUIRE(control);
        pointAt(control);
        button(true), button(false);
        steps(1);
    }
    void click(std::string_view name) { click(tool->descendant<Control>(name)); }
    void choose(std::string_view list, std::string_view text) {
        auto items = tool->descendant<ItemList>(list);
        // Takes the first entry whose whole text matches. It returns right after the click, so a
        // list that is rebuilt by the click isn't walked any further.
        for (size_t i = 0; i < items->children().size(); ++i)
            if (items->item(i)->text() == text) return click(items->item(i));
        FAIL("no " << text << " in " << list);
    }
    void write(TextField* field, const std::string& text) {
        click(field);
        key(SDL_SCANCODE_END);
        // Deletes backwards from the end, one press for each byte of the old text. The length is
        // read once, before the first press shortens it.
        for (size_t left = field->text().size(); left > 0; --left) key(SDL_SCANCODE_BACKSPACE);
        for (char letter : text) {
            SDL_Event event{.text = {.type = SDL_TEXTINPUT}};
            // One byte goes into each event, and the rest of the buffer is zero and so ends the
            // string. This suits plain ASCII text only, as a longer UTF-8 letter would be torn
            // apart.
            event.text.text[0] = letter;
            send(event);
        }
        // Return hands the text over to the field's owner; the tests read the value or the message
        // right after it.
        key(SDL_SCANCODE_RETURN);
    }
    // The target is a place on the screen, like the result of pointAt. The button stays down
    // during the move, which is what makes it a drag and not two clicks.
    void drag(const Control* from, Vec2 to) {
        pointAt(from);
        button(true);
        moveTo(to);
        button(false);
        steps(1);
    }
    std::string deed() const { return tool->descendant<Label>("Deed")->text(); }

private:
    // Where the pointer was last moved to, in the window's coordinates.
    Vec2 pointer;
};

Files workshop() { // a project whose wave file and smallest mines may be written
    Folder real = Files::besideProgram("kolv-tests").game;
    Files files = projectWith("hands", {{WAVES, *real.readText(WAVES)}, {SMALL, *real.readText(SMALL)}});
    files.game = Folder(files.game.root());
    return files;
}

// Starts a real run on the small map with the given project and returns how much iron its mine
// holds. Called before and after the tools have changed the files, it shows whether a run takes up
// the change.
double ironOfARun(const Files& files) {
    Game run(1, files);
    makeServices(run);
    auto start = std::make_shared<LevelStartData>();
    start->loadout = Loadout::default_();
    start->loadout->modeConfig.set(Const::MODE_CONFIG_MAP_ARCHETYPE, std::string(Const::MAP_SMALL));
    start->loadout->loadTarrows();
    // The same seed in both calls, so that a difference in iron comes from the archetype and not
    // from chance.
    Level->levelSeed = 5;
    StageManager->startStage("stages/landing/landing", start);
    // The mine appears some time after the start of the stage. The loop runs frames until then,
    // with a short sleep in each round, and gives up after 5000 rounds, which is at least ten
    // seconds.
    for (int i = 0; i < 5000 && !start->tileData; ++i)
        run.steps(1), std::this_thread::sleep_for(std::chrono::milliseconds(2));
    REQUIRE(start->tileData);
    return MineCounts(*start->tileData).measures[1];
}
} // namespace

TEST_CASE("waves and mines changed with mouse and keyboard are saved, and the next run uses them") {
    Files files = workshop();
    // Must be measured before the mine builder saves its change to the same project.
    double before = ironOfARun(files);
    {
        Maker waves("tool/WaveDesigner/WaveDesigner", files);
        // Asks for the parts on each call, because NewButton adds one while the test runs.
        auto all = [&] { return as<WaveDesigner>(waves.tool)->parts(); };
        auto fromPalette = [&](std::string_view type) {
            for (auto& child : waves.tool->descendant("Palette")->children())
                if (auto card = as<WaveElement>(child.get()); card->type == type) return card;
            // The cast gives both returns the same type, without which the lambda's return type
            // couldn't be deduced.
            return static_cast<WaveElement*>(nullptr);
        };
        waves.click("NewButton");
        waves.steps(3);
        // The new part is the last one. Its upper left corner is the origin for the drops, which
        // lie 250 apart at 80, 330 and 580, so each card lands to the right of the one before.
        Vec2 line = all().back()->cards->shownArea().position;
        waves.drag(fromPalette("driller"), line + Vec2(80, 40));
        waves.drag(fromPalette("tick"), line + Vec2(330, 40));
        waves.drag(fromPalette("tick"), line + Vec2(580, 40));
        // The right button removes a card that is being dragged.
        waves.pointAt(fromPalette("worm"));
        waves.button(true);
        waves.moveTo(line + Vec2(700, 40));
        waves.button(true, SDL_BUTTON_RIGHT), waves.button(false, SDL_BUTTON_RIGHT);
        // The left button is let go last, over the line of cards. The worm is missing from the
        // text below, so this release no longer drops anything.
        waves.button(false);
        CHECK(all().back()->text() ==
              R"(["add.driller.left", "wait.2", "add.tick.left", "wait.2", "add.tick.left"])");
        waves.click("SaveButton");
        CHECK(waves.deed() == "Saved wavepart.txt");
        // Reads the saved waves as a run does. The new part is the last one in the tool and must
        // be the last snippet here too.
        WaveGenerator* run = waves.program.root()->add(make<WaveGenerator>());
        CHECK(run->allSnippets.back().getWeight() == all().back()->weight());
    }
    {
        Maker mines("tool/MapGeneration/MapArchetypeBuilder", files);
        auto made = [&] {
            while (as<MapArchetypeBuilder>(mines.tool)->isGenerating())
                std::this_thread::sleep_for(std::chrono::milliseconds(2)), mines.steps(1);
        };
        // Makes mines before an archetype is chosen, and waits for them so that the clicks below
        // don't fall into a running generation.
        mines.key(SDL_SCANCODE_F2);
        made();
        mines.choose("Archetypes", "regular-small");
        auto iron = mines.tool->descendant<NumberField>("IronRate");
        double usual = iron->value();
        // Text that isn't a number must be reported and leave the old value in place.
        mines.write(iron->child<TextField>(), "two");
        CHECK(mines.deed() == "No number: two");
        CHECK(iron->value() == usual);
        mines.write(iron->child<TextField>(), decimal(usual * 2));
        mines.click("RunGenerationSingle");
        made();
        mines.click("SaveButton");
        CHECK(mines.deed() == "Saved " + SMALL);
    }
    // Twice the rate needn't give exactly twice the iron, so half as much again is enough: 100
    // before asks for more than 150 now.
    CHECK(ironOfARun(files) > before * 1.5);
}

TEST_CASE("the tools for prices, modifiers and noises work with mouse and keyboard") {
    Maker prices("tool/CostCalculator/CostCalculator");
    prices.choose("RootList", "kolv1");
    prices.click(prices.tool->descendant<ItemList>("UpgradeList")->item(2));
    prices.key(SDL_SCANCODE_F2);
    prices.key(SDL_SCANCODE_F3);
    CHECK(prices.tool->descendant("LogContainer")->children().size() > 5);
    prices.click("ClearAllButton");
    CHECK(prices.deed() == "Cleared");

    // SDL has one event queue for the whole process, and the frames of one Maker empty it. So
    // prices isn't used any more once draws is there, and the same holds for noises after it.
    Maker draws("tool/WorldModifiers/WorldModifierMassDraw");
    draws.key(SDL_SCANCODE_F2);
    CHECK(draws.deed() == "Drew 100000 times");

    // The .keep file is there to create the folder into which the picture is exported.
    Files files = projectWith("noises", {{"tool/NoiseCombiner/.keep", ""}});
    files.game = Folder(files.game.root());
    Maker noises("tool/NoiseCombiner/NoiseCombiner", files);
    noises.key(SDL_SCANCODE_F2);
    noises.click("ExportButton");
    CHECK(files.game.exists("tool/NoiseCombiner/combined_noise.png"));
}

TEST_CASE("the tool for index colours finds pictures and saves its results beside them") {
    Files files = projectWith("recolour", {{"drafts/.keep", ""}});
    files.game = Folder(files.game.root());
    Image red(20, 20);
    red.fill({1, 0.1, 0.1});
    for (auto name : {"drafts/red.png", "drafts/rose.png"}) files.game.writeBytes(name, red.toPng());
    Maker colours("tool/IndexPaletteRecolor/IndexPaletteRecolor", files);
    colours.choose("Rows", "Monsters");
    colours.click("FilesButton");
    auto press = [&](std::string_view text) {
        // Looks for a part of the text, so an entry may show more than the bare name. The entries
        // are read on each call, as the dialog shows others after a folder was opened.
        for (auto& entry : colours.tool->descendant("Entries")->children())
            if (auto button = as<Button>(entry.get());
                button && button->text().find(text) != std::string::npos)
                return colours.click(button);
        FAIL("no " << text);
    };
    press("drafts");
    press("red.png");
    colours.steps(20);
    colours.click("FilesButton"); // the dialog opens in the folder where it was left
    press("rose.png");
    colours.steps(20);
    // Must treat both pictures, the one opened first as well as the latest, since a result is
    // expected for each.
    colours.click("ToPaletteButton");
    colours.steps(20);
    for (auto name : {"drafts/red_recolor.png", "drafts/rose_recolor.png"}) CHECK(files.game.exists(name));
}

TEST_CASE("the tools for palettes, sessions and leaderboards work with mouse and keyboard") {
    Maker palettes("tool/PaletteMaker/PaletteMaker");
    palettes.choose("palettes", "2_1");
    palettes.choose("kolv", "kolv2");
    palettes.choose("gadgets", "shield");
    palettes.click("UseWeapon");
    palettes.steps(60);
    auto example = palettes.tool->descendant<Control>("Example");
    palettes.key(SDL_SCANCODE_F2);
    CHECK_FALSE(example->isVisible());

    Files files = withNewPlayer(Files::besideProgram("kolv-tests"));
    List events{Dict{{"id", 0}, {"type", "game_launched"}, {"time", 0}, {"data", Dict{{"version", "1.2"}}}}};
    for (int run = 0; run < 3; ++run) {
        // Runs start a million milliseconds apart and last 600,000, so they don't overlap. The 1
        // puts the first of them after the launch of the game at 0.
        double start = run * 1e6 + 1;
        // Times are given from the start of the run. The id is the number of events so far, so ids
        // rise without a gap across the runs.
        auto add = [&](double time, const char* type, Value data = {}) {
            events.push(
                Dict{{"id", int64_t(events.size())}, {"type", type}, {"time", start + time}, {"data", data}});
        };
        add(0, "level_launched");
        // Twelve cycles, 50,000 apart. Health falls faster from run to run: at the last cycle it
        // is 800 - 220 = 580 in the first run and 800 - 660 = 140 in the third.
        for (int i = 0; i < 12; ++i)
            add(i * 5e4, "cycle_change",
                Dict{{"i", i * 3 % 17}, {"w", i}, {"s", i / 2}, {"health", 800 - i * 60 * (run + 1) / 3}});
        for (int i = 0; i < 4; ++i)
            add(7e4 + i * 1.4e5, "wave_started"), add(1e5 + i * 1.4e5, "wave_finished");
        add(1.1e5, "upgrade", "drill_1"), add(1.15e5, "upgrade", "jet_pack"), add(3e5, "gadget", "shield");
        // Only the first run is won. 600,000 milliseconds are the ten minutes that the facts show
        // below.
        add(6e5, run ? "game_lost" : "game_won");
    }
    files.player.makeFolder("cache");
    files.player.writeText("cache/ab-cde_one.txt", toJson(events));
    // Lists under each version the names of the files in the cache folder; the tool offers the
    // version from here.
    files.player.writeText("sessions-by-version.txt", toJson(Dict{{"1.2", List{"ab-cde_one.txt"}}}));
    Maker sessions("tool/SessionViewer/SessionViewer", files);
    sessions.choose("Versions", "1.2");
    sessions.choose("Runs", "Run 2: lost");
    CHECK(sessions.tool->descendant<Label>("Facts")->text().starts_with("Duration: 10m\nResult: lost"));
    sessions.click("TextButton");
    CHECK(sessions.tool->descendant("Events")->children().size() > 40);

    List entries;
    for (int i = 1; i <= 250; ++i)
        entries.push(
            Dict{{"Score", 9000 - i}, {"entity_id", "E" + std::to_string(i)}, {"display_name", "Ann"}});
    files.player.writeText("leaderboards.txt",
                           toJson(Dict{{"boards", Dict{{"kolvtarrow_prestige_season", entries}}}}));
    Maker boards("tool/Leaderboard/Cleaner", files);
    boards.steps(5);
    boards.click("Forward"), boards.click("Forward");
    boards.steps(5);
    auto rows = boards.tool->descendant("Rows");
    REQUIRE(rows->children().size() == 51 * 31);
    // Skips the 31 headings and takes the third cell of the first row. Page 3 starts at rank 201,
    // so a click there copies the id E201.
    boards.click(as<Control>(rows->children()[31 + 2].get()));
    CHECK(input().clipboard() == "\"E201\", # Ann");
}

TEST_CASE("tools without input do their work at once, and the packing sandbox obeys its button") {
    // The .keep files create the folders that the two tools write to.
    Files files =
        projectWith("cutter", {{"content/map/border/.keep", ""}, {"palette/out_palettes/.keep", ""}});
    files.game = Folder(files.game.root());
    Maker cutter("tool/TileCutter/TilesetCutter", files);
    // Nothing was pressed: the work is done within the few frames that Maker runs on opening.
    CHECK(cutter.deed() == "done");
    Maker strips("tool/SwapPaletteGenerator/Swap", files);
    CHECK(strips.deed() == "finished generating palettes");

    Maker packer("sandbox/inventory/RectanglePacker");
    packer.click("UpdateButton");
    CHECK(packer.tool->descendant("Shapes")->children().size() == 10);
}
