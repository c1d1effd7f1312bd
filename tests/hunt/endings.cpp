// The four ways in which a relic hunt ends, as the host and a client see them.
#include "content/gamemode/relichunt/GadgetOption.h"
#include "content/gamemode/relichunt/KeepGadgetPanel.h"
#include "content/gamemode/relichunt/Relichunt.h"
#include "content/monster/Monster.h"
#include "content/monster/waves/Monsters.h"
#include "engine/audio/Mixer.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "game/RunStage.h"
#include "game/Tarrows.h"
#include "stages/title/TitleStage.h"
#include "systems/audio/Audio.h"
#include "systems/audio/CrossFader.h"
#include "tests/hunt/Hunt.h"
#include "tests/modes/EndPanels.h"

namespace {
// A hunt that can record, for each machine, when its end panel first showed and what its world and
// music were at that moment.
struct Watched : Hunt {
    using Hunt::Hunt;
    struct End {
        // 0 also stands for a panel that hasn't come yet, and watch() relies on that to record
        // each machine once.
        double at = 0; // seconds until the panel came
        bool won = false, lost = false;
        std::string music;
        // Compares the time exactly, which works because watch() rounds it to tenths of a second.
        bool operator==(const End&) const = default;
    };
    // Runs all machines for the given time and looks at each one after every step. The result has
    // one entry for each machine, by index, and a machine without a panel keeps the default
    // values.
    std::vector<End> watch(double time) {
        std::vector<End> ends(size());
        for (double now = 0; now < time; now += STEP) {
            steps(1);
            for (size_t i = 0; i < size(); ++i) {
                (*this)[i];
                // Only the first sight of the panel counts, so the music is that of this very step
                // and not what may follow it.
                if (ends[i].at == 0 && endPanels() > 0)
                    ends[i] = {std::round(now * 10) / 10, GameWorld->won, GameWorld->lost,
                               Audio->child<CrossFader>("Music")->stream};
            }
        }
        return ends;
    }
};
// Compares every machine with the host, which has index 0. The panel may come slightly later
// elsewhere: 6.5 and 6.7 are alike, 6.5 and 6.8 aren't. Machines that all lack a panel are alike
// too, so the tests also check ends[0] itself.
bool areAlike(const std::vector<Watched::End>& ends) {
    return std::ranges::all_of(ends, [&](auto& end) {
        return end.won == ends[0].won && end.music == ends[0].music && std::abs(end.at - ends[0].at) < 0.25;
    });
}
} // namespace

TEST_CASE("a relic hunt without monsters is won when the relic comes home") {
    Watched hunt;
    // The host comes last so that it is still the current machine when the relic is applied below.
    for (size_t i : {1, 0}) {
        hunt[i];
        // Each machine has its own GameWorld, so the limit has to go on both.
        dropOne(GameWorld->upgradeLimits, "team1.hostile");
    }
    Data->apply("team1.inventory.relic", 1);
    // The clock of watch() starts at 0 here, so the expected 6.5 seconds count from the relic's
    // arrival.
    auto ends = hunt.watch(8);
    CHECK(ends[0] == Watched::End{6.5, true, false, "m_ending_tarrow1"});
    CHECK(areAlike(ends));
    checkOnePanelEach(hunt);
}

TEST_CASE("a relic hunt is won after its last wave, also for a player who joined during it") {
    Watched hunt;
    hunt[0];
    // Lowered first, so that the check below can see the relic's arrival fill the health up again.
    Data->apply("team1.kolv.health", 100);
    Data->apply("team1.monsters.wavepresent", true); // a wave is still under way, and ends first
    Data->apply("team1.inventory.relic", 1);
    CHECK(Data->real("team1.kolv.health") == Data->real("team1.kolv.maxhealth"));
    hunt.seconds(1);
    hunt[0];
    // Ends the wave that was under way when the relic came. The flag is true again three seconds
    // later because the last wave has begun by then, and the run isn't over yet.
    Data->apply("team1.monsters.wavepresent", false);
    hunt.seconds(3);
    hunt[0];
    CHECK_FALSE(GameWorld->gameover);
    CHECK(Data->flag("team1.monsters.wavepresent"));
    size_t late = hunt.come();
    hunt[late];
    // The newcomer wasn't there when the relic came home, so it must have learned of this while
    // joining.
    CHECK(as<Relichunt>(Level->mode)->relicRetrieved);
    // The newcomer is the current machine after the check, and the wave has to end on the host.
    hunt[0];
    Data->apply("team1.monsters.wavepresent", false);
    auto ends = hunt.watch(9);
    // The 7 seconds count from the end of the last wave. As the newcomer came before watch(), ends
    // has an entry for it too, and areAlike() compares it with the host.
    CHECK(ends[0] == Watched::End{7, true, false, "m_ending_2_tarrow1"});
    CHECK(areAlike(ends));
    checkOnePanelEach(hunt);
}

TEST_CASE("a Kolv that falls in the last wave takes all monsters along, and the run is won") {
    Watched hunt;
    hunt[0];
    Data->apply("team1.inventory.relic", 1);
    Data->apply("team1.inventory.sand", 3); // sand for a repair, which can't save the Kolv in the last wave
    Data->apply("team1.kolv.autorepair", true);
    hunt.seconds(5);
    hunt[0];
    // Two living monsters, so that the empty group after the fall means something.
    for (auto side : {"left", "right"}) Monsters::of("team1")->networkSpawnMonster("walker", side);
    hunt.seconds(1);
    hunt[0];
    Data->apply("team1.kolv.health", 0);
    hunt.seconds(4.9);
    // Both machines must show the fall in the same way, while the game isn't over on either of
    // them yet.
    for (size_t i : {1, 0}) {
        hunt[i];
        CHECK(as<Relichunt>(Level->mode)->relicTriggered);
        CHECK(mixer().effect("World", 0).volume <= -9); // the world is quiet during the fall
        CHECK(tree().group("team1-monster").empty());
        CHECK_FALSE(GameWorld->gameover);
    }
    auto ends = hunt.watch(8.5);
    // the panel comes 12 seconds after the Kolv's fall, of which 4.9 have passed
    CHECK(ends[0] == Watched::End{7.1, true, false, "m_ending_tarrow1"});
    CHECK(areAlike(ends));
    checkOnePanelEach(hunt);
}

TEST_CASE("a Kolv that falls before the last wave loses the run, also if the relic then comes home") {
    Watched hunt;
    hunt[0];
    Data->apply("team1.kolv.health", 0);
    // Lets the loss take effect before the relic arrives, since the order of the two is what this
    // test is about.
    hunt.seconds(0.1);
    hunt[0];
    Data->apply("team1.inventory.relic", 1);
    auto ends = hunt.watch(9);
    CHECK(ends[0].lost);
    CHECK(ends[0].music == "m_game_over_tarrow1");
    CHECK(areAlike(ends));
    checkOnePanelEach(hunt);

    // Whoever comes after the end gets no level, but is back at the title with a message that
    // gives the reason.
    size_t tooLate = hunt.join();
    hunt.seconds(3);
    hunt[tooLate];
    auto title = as<TitleStage>(StageManager->currentStage);
    // The cast gives null for any other stage, so the test must stop here before it reads the
    // message.
    REQUIRE(title);
    CHECK(title->messageToShow == "multiplayer.error.gameresolved");
}

TEST_CASE("the host can take all players along into another run after the end") {
    Watched hunt;
    hunt[0];
    Data->apply("team1.kolv.health", 0);
    // Only passes the time until the panel with its button is there; the recorded ends aren't
    // needed.
    hunt.watch(8);
    hunt[0];
    Level->stage->descendant<Button>("AnotherRunButton")->press();
    // Waits for the client to get into a state, for 3000 steps at most, so that a client that
    // hangs fails the test instead of blocking it. The state is asked again a second later, so one
    // that was merely passed through doesn't count.
    auto reach = [&](ConnectionState state) {
        for (int patience = 3000; patience > 0 && hunt.stateOf(1) != state; --patience) hunt.steps(1);
        hunt.seconds(1);
        return hunt.stateOf(1) == state;
    };
    REQUIRE(reach(LOADOUT_STAGE_SYNC));
    hunt[0].tap("ui_accept");
    REQUIRE(reach(LEVEL_STAGE_SYNC));
    // Nothing of the lost run may be left on either machine: no game over, no panel, and just one
    // local Tarrow.
    for (size_t i : {1, 0}) {
        hunt[i];
        CHECK_FALSE(GameWorld->gameover);
        CHECK(Tarrows->local.getCount() == 1);
        CHECK(endPanels() == 0);
    }
}

TEST_CASE("a player who is joining while the Kolv falls also sees the panel of the end") {
    Hunt hunt;
    size_t late = hunt.join();
    // Long enough for the joining to begin, and short enough that the Kolv falls in the middle of
    // it.
    hunt.seconds(0.6);
    hunt[0];
    Data->apply("team1.kolv.health", 0);
    hunt.seconds(16);
    for (size_t machine : {size_t(0), late}) {
        CAPTURE(machine);
        hunt[machine];
        // The newcomer may have no level at all if its joining failed, and the next line needs
        // one.
        REQUIRE(Level->stage);
        CHECK(Level->stage->descendant<RunFinishedPopup>("RunFinishedPopup"));
    }
}

TEST_CASE("one gadget of a lost run can be taken along") {
    Night night;
    for (auto id : {"press", "still"}) {
        auto gadget = std::make_shared<Upgrade>();
        gadget->id = gadget->trId = id, gadget->type = "gadget";
        Data->gadgets.set(id, gadget);
    }
    night.start();
    // One gadget belongs to the team and one to the player, and the panel has to offer both.
    GameWorld->boughtUpgrades.insert(GameWorld->boughtUpgrades.end(), {"team1.still", "player1.press"});
    auto open = [&] {
        auto panel =
            tree().root()->add(makeScene<KeepGadgetPanel>("content/gamemode/relichunt/KeepGadgetPanel"));
        panel->init(true);
        return panel;
    };
    // Reads the tiles from the panel each time, in the order in which they are shown.
    auto tiles = [](KeepGadgetPanel* panel) {
        std::vector<GadgetOption*> all;
        for (auto& tile : panel->descendant("GadgetContainer")->children())
            all.push_back(as<GadgetOption>(tile.get()));
        return all;
    };
    auto panel = open();
    REQUIRE(tiles(panel).size() == 2);
    CHECK(panel->getFirstOption()->id == "press");
    tiles(panel)[1]->press(),
        tiles(panel)[1]->press(); // the second press of a double click withdraws nothing
    CHECK(GameWorld->gadgetToKeep == "still");
    // A panel that is opened later puts the gadget that is already chosen first, where "press"
    // stood before.
    CHECK(open()->getFirstOption()->id == "still");
    // After this pause the next press is no longer part of a double click, so it takes the choice
    // back.
    night.seconds(1);
    tiles(panel)[1]->press();
    CHECK(GameWorld->gadgetToKeep == "");
}
