// The time until panels open, and the cost of a list with a thousand rows, each with a name, a number and a
// button. No list in the game is longer.
#include "benches/Bench.h"
#include "content/tarrow/Tarrow.h"
#include "content/tutorials/TutorialManager.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/Fonts.h"
#include "engine/ui/LineBox.h"
#include "engine/ui/ScrollBox.h"
#include "game/GameWorld.h"
#include "game/Services.h"
#include "systems/data/Content.h"

// How long players wait for panels to open.
static void measurePanels() {
    Program program({.files = Files::besideProgram("kolv-benches")});
    program.log.listen([](Log::Level, std::string_view) {}, true);
    makeServices(program);
    auto tarrow = program.root()->add(make<Tarrow>());
    auto manager = program.root()->add(make<TutorialManager>());
    manager->tarrow = tarrow;
    for (auto [id, scene] : content::TUTORIAL_SCENES) {
        // Each hint is marked as confirmed before the manager is asked about it, so the list of
        // all hints below is opened with every one of them confirmed.
        GameWorld->tutorialStages[std::string(id)] = Const::TUTORIAL_CONFIRMED;
        manager->addIfOpen(program.root(), std::string(id));
    }
    // The first entry names the tuple, and the other two take their type from it.
    for (auto [what, scene, goal] : {std::tuple("the options open", "systems/options/OptionsPanel", 8),
                                     {"the list of all keys", "systems/options/KeyBindingsPanel", 16},
                                     {"the list of all hints", "content/tutorials/AllTutorialsPopup", 16}})
        atMost(what, milliseconds([&] {
                   // One frame is run before the panel goes, so that its first layout is part of
                   // the time. Freeing it in the same run keeps panels from piling up.
                   auto panel = program.root()->add(makeScene(scene));
                   program.frame(0);
                   panel->freeNow();
               }),
               "ms", goal);
}

BENCH(ui) {
    measurePanels();
    Program program({.files = Files::besideProgram("kolv-benches")});
    ScrollBox* list = nullptr;
    std::vector<Label*> names;
    // Builds the whole list and collects the name labels of its rows. The old pointers have to be
    // cleared, because their labels went with the list before.
    auto build = [&] {
        list = program.root()->add(make<ScrollBox>());
        list->setSize({800, 600});
        auto column = list->add(make<ColumnBox>());
        names.clear();
        for (int i = 0; i < 1000; ++i) {
            auto row = column->add(make<RowBox>());
            auto name = row->add(make<Label>()), number = row->add(make<Label>());
            name->setText("Player number " + std::to_string(i));
            name->setExpand({1, 0});
            number->setText(std::to_string(i * 37));
            row->add(make<Button>())->setText("Ask");
            names.push_back(name);
        }
        program.frame(0);
    };
    double built = milliseconds([&] {
        // The first run finds no list. Each later one frees the old rows first, so there are never
        // two lists at once.
        if (list) list->freeNow();
        build();
    });
    atMost("interface: making and placing 1,000 rows", built, "ms", 100);
    atMost("a frame in which nothing changes", milliseconds([&] { program.frame(0); }, 50), "ms", 0.05);
    int count = 0;
    // The count goes up with each run, so the label gets a new text every time and the frame has
    // something to do.
    double one = milliseconds([&] { names[500]->setText(std::to_string(++count)), program.frame(0); }, 50);
    atMost("one that changes its text", one, "ms", 1);
    double moved = milliseconds(
        [&] {
            // The pointer moves one pixel to the right in each run and starts over after 600, so x
            // stays between 100 and 699, within the list's width of 800: a count of 51 gives 151.
            program.room<Input>().movePointer({100.0 + ++count % 600, 300});
            program.frame(0);
        },
        50);
    atMost("the pointer moves over them", moved, "ms", 0.5);
    // The texts stay as they are. Only the fonts report a change, and the frame after it has to
    // deal with all rows at once.
    double all = milliseconds([&] { fonts().noteChange(), program.frame(0); });
    atMost("another language for all", all, "ms", 100);
}
