// New gadgets, Tarrows and game modes only need a folder and their data: no other file of the game has to
// know them.
#include "content/gadgets/CellarGadget.h"
#include "content/gamemode/shared/RunMode.h"
#include "content/kolv/Kolv.h"
#include "content/tarrow/TarrowInputProcessor.h"
#include "content/tarrow/tarrow1/Tarrow1.h"
#include "engine/core/Text.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "systems/options/Options.h"
#include "tests/Trip.h"

namespace {
// A made-up Tarrow, gadget and game mode are added to a copy of the real project through classes
// in this test and through data files. The classes register themselves by name, and the data
// refers to those names, so nothing else in the game is changed. The test then starts a run in the
// new mode, lets a second player join late, and checks on both sides that the new things exist. At
// the end the guest uses the new Tarrow's own action.
class Tarrow9 : public Tarrow1 { // a Tarrow that can whistle
    NODE(Tarrow9, Tarrow1)
public:
    int whistles = 0;
};
REGISTER(Tarrow9, c) {}

// Handles the Tarrow's own action. It counts on belonging to a Tarrow9, as the result of the cast
// is used without a check.
class Tarrow9InputProcessor : public TarrowInputProcessor {
    NODE(Tarrow9InputProcessor, TarrowInputProcessor)
    void tarrowButtonEvent(const InputEvent& event, bool) override {
        // Counts the press and not the holding, so one tap adds exactly one whistle.
        if (justPressed(event, "tarrow9_whistle")) ++as<Tarrow9>(tarrow.get())->whistles;
    }
};
REGISTER(Tarrow9InputProcessor, c) {}

class Holdout : public RunMode { // a game mode with one light wave after the other
    NODE(Holdout, RunMode)
    double getRunWeight(std::string_view) override { return 15; }
    // The mode has nothing to do in this test. The co_return makes this a coroutine that ends at
    // once with a finished Task.
    Task play(std::string) override { co_return; }
};
REGISTER(Holdout, c) {}

// The project with the files of a new gadget, Tarrow and game mode.
Files project() {
    Files real = Files::besideProgram("kolv-tests");
    // Appends to a file of the real project, so its own entries stay and the new ones come after
    // them.
    auto with = [&](const std::string& path, std::string_view more) {
        return std::pair(path, *real.game.readText(path) + std::string(more));
    };
    std::string scene = *real.game.readText("content/tarrow/tarrow1/Tarrow1.yaml");
    // The new Tarrow is the first one's scene with two entries changed: its class and its techId.
    // The rest, such as its child nodes, stays the same.
    scene = replaced(replaced(scene, "class: Tarrow1\n", "class: Tarrow9\n"), "techId: tarrow1",
                     "techId: tarrow9");
    // The picture is borrowed from the first Tarrow but stored in the new one's folder.
    Bytes picture = *real.made.readBytes("art/content/tarrow/tarrow1/spriteframes-skin0-color0.png");
    std::string folder = "content/tarrow/tarrow9/", texts = "systems/localization/translations/localization_";
    return projectWith(
        "trials",
        {
            MEETING,
            with("upgrades.yaml", R"(
tarrow9:
  type: tarrow
  addslots: [tarrowsuit]
  keys:
    whistle: upgrades.tarrow9.whistle
  scenes:
    tarrow: content/tarrow/tarrow9/Tarrow9
  propertychanges:
    - tarrow1.maxspeed+=0

lantern:
  type: gadget
  takeslots: [cellar]
  scenes:
    cellar: content/gadgets/lantern/Lantern

holdout:
  type: gamemode

)"),
            {"content/gamemode/holdout/Holdout.yaml", "class: Holdout\n"},
            with("systems/input/actions.yaml", "tarrow9_whistle: { keys: [X] }\n"),
            with(texts + "en_US.csv",
                 "upgrades.tarrow9.title,\"Whistler\"\nupgrades.tarrow9.whistle,\"Whistle\"\n"),
            {folder + "Tarrow9.yaml", scene},
            {folder + "spriteframes-skin0-color0.png", std::string(picture.begin(), picture.end())},
            {"content/gadgets/lantern/Lantern.yaml",
             "class: CellarGadget\nchildren:\n  Glass: { class: Sprite, texture: content/tarrow/light }\n"},
        });
}
} // namespace

TEST_CASE("a new gadget, Tarrow and game mode work with only their folders and data, also for a late guest") {
    Trip trip(0, {}, project());
    trip.setOff([](Loadout& loadout) { loadout.modeId = "holdout"; });
    // Selects the host's game, which the global services such as Data and Level then refer to.
    // This is done again after time has passed, since other games may have run in between.
    trip[0];
    CHECK(holds(Data->loadoutGameModes, "holdout"));
    trip.seconds(3);
    trip[0];
    // The gadget is added before the guest joins, so the guest can get it only through the state
    // that is sent on joining.
    GameWorld->serverAddUpgrade("team1.lantern", "team1");
    // The second player's record is changed before that player is there, so the guest comes into
    // the level as the new Tarrow.
    for (auto& record : Level->loadout->tarrowTemplates)
        if (record->playerId == "player2")
            record->tarrowId = "tarrow9", record->colorId = "color0", record->remapColorIdPerPalette = false;

    size_t guest = trip.join();
    REQUIRE(trip.reach(LEVEL_STAGE_SYNC));
    trip.seconds(1);
    // The same checks run for the host and the guest. The loop ends with the guest selected, so
    // the groups of actions below are the guest's.
    for (size_t i : {size_t(0), guest}) {
        CAPTURE(i);
        trip[i];
        CHECK(as<Holdout>(Level->mode));
        CHECK(Level->getKolv("team1")->descendant<CellarGadget>("Lantern"));
        CHECK(as<Tarrow9>(Tarrows->getTarrow("player2")));
    }
    auto groups = OptionsService::inputGroups();
    // The group for the options carries the new Tarrow's name, although no code lists it there.
    auto own = std::ranges::find(groups, "tarrow9", &OptionsService::InputGroup::name);
    REQUIRE(own != groups.end());
    CHECK(own->actions[0].first == "tarrow9_whistle");
    trip[guest].tap("tarrow9_whistle");
    trip.steps(2);
    trip[guest];
    // The count is read at the guest, where the key was tapped. Two steps have passed, and the one
    // tap must still count once.
    CHECK(as<Tarrow9>(Tarrows->first())->whistles == 1);
}
