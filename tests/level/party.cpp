// A level on several machines: all see the same, while players join, leave, return and pause.
#include "content/hud/HealthMeter.h"
#include "content/hud/Hud.h"
#include "content/hud/HudElement.h"
#include "content/hud/wavemeter/WaveMeter.h"
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/map/tile/Tile.h"
#include "content/tarrow/Tarrow.h"
#include "content/tutorials/VideoTutorial.h"
#include "content/view/PlayerCanvas.h"
#include "content/view/ViewportContainer.h"
#include "content/view/Viewports.h"
#include "engine/core/TextForm.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Label.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "stages/level/LevelStage.h"
#include "systems/data/Data.h"
#include "systems/network/Synchronizer.h"
#include "tests/Left.h"
#include "tests/Trip.h"

namespace {
LevelStage& level() { return *as<LevelStage>(Level->stage); }

struct Shift : Trip {
    // Starts the level and returns once all machines have reached it and three more seconds have
    // gone by.
    explicit Shift(int clients) : Trip(clients) {
        (*this)[0].tap("ui_accept");
        for (int frame = 0; frame < 120; ++frame) // meanwhile the last machine stands still
            for (size_t i = 0; i + 1 < size(); ++i) (*this)[i].steps(1);
        REQUIRE(reach(LEVEL_STAGE_SYNC));
        seconds(3);
    }
    // The paths by which remote calls find things, and the places of players.
    std::string standing(size_t i) {
        (*this)[i];
        std::string all;
        auto list = [&](auto& self, const Node* node) -> void {
            // Only the paths of synchronizers are listed, since a path that differs between
            // machines would lead a remote call astray.
            if (as<const Synchronizer>(node)) all += node->treePath() + "\n";
            for (auto& child : node->children()) self(self, child.get());
        };
        list(list, &level());
        // The place is divided by 4 and cut to a whole number, which hides small differences
        // between machines: 9 and 11 both become 2.
        for (Tarrow* tarrow : Tarrows->getAll())
            all += tarrow->treePath() + " " + tarrow->teamId + " " +
                   std::to_string(int(tarrow->position().x / 4)) + "\n";
        return all;
    }
    // The equipment of each player on machine `i`, in the Kolv and on the screen.
    std::string equipment(size_t i) {
        (*this)[i];
        std::string all;
        for (auto gadget : tree().group("overchargable")) all += gadget->treePath() + "\n";
        // The first Tarrow on a machine is that of its own player, so this is the HUD which that
        // player sees.
        auto view = Level->viewports->getViewportContainer(Tarrows->first());
        std::vector<std::string> elements;
        for (auto element : view->getPlayerUICanvas()->getHud()->elements())
            elements.push_back(element->name());
        // The elements may have been added in a different order on a late guest, so the names are
        // sorted before they are compared.
        std::ranges::sort(elements);
        for (auto& name : elements) all += name + "\n";
        return all;
    }
    // The meters of shield, health and wave in the HUD of player `i`: place and size of each part.
    std::string meters(size_t i) {
        (*this)[i];
        std::string all;
        auto look = [&](auto& self, const Node* node) -> void {
            // Hidden sprites are left out and positions are rounded, so that only differences
            // which a player could see count.
            if (auto sprite = as<const Sprite>(node); sprite && sprite->isVisible())
                all += node->name() + toText(sprite->position().round()) + toText(sprite->regionSize) + "\n";
            for (auto& child : node->children()) self(self, child.get());
        };
        look(look, Level->getKolv("team1")->descendant("ShieldBattery"));
        auto hud = Level->viewports->getViewportContainer(Tarrows->first())->getPlayerUICanvas()->getHud();
        look(look, hud->descendant("ShieldHud"));
        auto waves = hud->descendant<WaveMeter>("WaveMeter");
        // Bars and counters aren't covered by the sprites, so their numbers are added to the text.
        return all + toText(Value(List{hud->descendant<HealthMeter>("HealthMeter")->bars().health,
                                       waves->barWidth(), waves->goalWidth(), waves->shownCounter()}));
    }
    std::string line(size_t i) { // the message that this player reads
        (*this)[i];
        auto view = Level->viewports->getViewportContainer(Tarrows->first());
        auto label = view->getPlayerUICanvas()->descendant<Label>("EventLabel");
        // A hidden label may still hold an old text, so it counts as no message.
        return label->isVisible() ? label->text() : "";
    }
    // The menu is opened by a call but closed with the key. The short wait afterwards lets the
    // other machines hear of it.
    void menu(size_t i, bool open) {
        (*this)[i];
        if (open)
            level().openPauseMenu(Tarrows->first());
        else
            (*this)[i].tap("escape");
        seconds(0.3);
    }
    std::string halted() { // a "1" for each machine whose game is paused, else "0"
        std::string all;
        // Indexing selects each machine in turn, so afterwards the last one is selected. Tests
        // have to index again before they use the globals.
        for (size_t i = 0; i < size(); ++i) (*this)[i], all += GameWorld->paused ? '1' : '0';
        return all;
    }
};
} // namespace

TEST_CASE("all machines build the same level, and the game pauses only while all have a menu open") {
    Shift shift(2);
    std::string host = shift.standing(0);
    // Makes sure that the text lists the third player at all; otherwise equal texts would prove
    // little.
    CHECK(host.find("player3") != host.npos);
    for (size_t i : {1, 2}) CHECK(shift.standing(i) == host);

    shift.menu(0, true), shift.menu(1, true);
    // Two open menus out of three aren't enough, and no machine may halt alone.
    CHECK(shift.halted() == "000");
    shift.menu(2, true);
    CHECK(shift.halted() == "111");
    shift.menu(1, false);
    CHECK(shift.halted() == "000");
    // Now machine 2 is the only one that keeps the game running, which sets up its departure
    // below.
    shift.menu(1, true), shift.menu(2, false);
    CHECK(shift.halted() == "000");
    shift[2];
    Network->closeSession(); // this machine was the only one without an open menu
    shift.seconds(0.5);
    shift.games.pop_back();
    // Its departure must make the others count again: both remaining machines have a menu open, so
    // both halt.
    CHECK(shift.halted() == "11");
    shift.join(); // a new client has no menu open
    REQUIRE(shift.reach(LEVEL_STAGE_SYNC));
    CHECK(shift.halted() == "000");
}

TEST_CASE("a player who comes back finds the Tarrow as it was left, ten times over") {
    Shift shift(1);
    shift[0];
    // Set on the host while player3 isn't there yet. Both values must reach the guest in every
    // later round, not only the first.
    Data->apply("player3.tarrow1.maxspeed", 123);
    Data->apply("player3.tarrow.zoominmine", 3.05); // as with a helmet from a cave
    // no new weather, as the test would count its nodes
    Data->apply("world.initialweatherchangeseconds", 1e6);
    Held before;
    Vec2 left;
    for (int round = 0; round < 10; ++round) {
        CAPTURE(round);
        size_t guest = shift.join();
        REQUIRE(shift.reach(LEVEL_STAGE_SYNC));
        shift[guest];
        Tarrow* tarrow = Tarrows->first();
        REQUIRE(tarrow);
        CHECK(tarrow->playerId == "player3");
        CHECK(level().tarrowInputStarted);
        if (round > 0) {
            // Leaves room for small deviations between the place on the host and the one that the
            // guest starts from.
            CHECK(tarrow->position().distanceTo(left) < 8);
            // The host gave the Tarrow one buff before the guest left. Any other number would mean
            // that it was lost or added twice.
            CHECK(tarrow->temporaryBuffs.size() == 1);
            CHECK(Data->real("player3.tarrow1.maxspeed") == 123);
            CHECK(Data->real("player3.tarrow.zoominmine") == 3.05);
        }
        // The guest leaves from another place each time: x goes from -30 in round 0 to 24 in round
        // 9.
        tarrow->setPosition({double(-30 + 6 * round), -20});
        shift.seconds(0.5);

        shift[0];
        Tarrow* here = Tarrows->getTarrow("player3");
        REQUIRE(here);
        // Read on the host after half a second, so the guest's move has had time to arrive.
        left = here->position();
        here->temporaryBuffs = {{"tarrow.speedbuff", 1.5, 1000, "mushroomcave"}};
        shift[guest];
        Network->closeSession();
        shift.seconds(1);
        shift.games.pop_back();
        shift[0];
        CHECK(Tarrows->getAll().size() == 2);
        CHECK(Network->clients.size() == 1);
        // The count is taken after the second visit, as the first ones may create things that
        // stay. From then on, a node more or less after a departure means that something piles up
        // or goes missing.
        if (round == 1) before = held();
        if (round > 1) CHECK(held().nodes == before.nodes);
    }
}

TEST_CASE("a late guest has everything that the team has bought") {
    Shift shift(1);
    shift[0];
    std::string bare = shift.equipment(0);
    Data->apply("team1.inventory.iron", 20);
    for (auto id : {"team1.kolvhealthmeter", "team1.kolvresourcecounters"})
        GameWorld->buyUpgrade(id, "team1", "player1");
    // The two upgrades together cost 4 of the 20 iron.
    CHECK(Data->whole("team1.inventory.iron") == 16);
    shift.seconds(1);
    // The guest joins only after the purchase. Machine 1 saw it happen, this one didn't, and both
    // must match the host.
    size_t guest = shift.join();
    REQUIRE(shift.reach(LEVEL_STAGE_SYNC));
    shift.seconds(1);
    std::string host = shift.equipment(0);
    CHECK(host.size() > bare.size());
    for (auto part : {"ShieldBattery", "ShieldHud", "HealthMeter", "Inventory"})
        CHECK(host.find(part) != host.npos);
    CHECK(shift.equipment(1) == host);
    CHECK(shift.equipment(guest) == host);
}

TEST_CASE("a guest who joins during a wave sees the same shield, battery and meters as the others") {
    Shift shift(0);
    shift[0];
    for (auto id : {"kolvhealthmeter", "kolvwavemeter", "kolvwavecount"})
        GameWorld->serverAddUpgrade("team1." + std::string(id), "team1");
    Data->apply("team1.shield.stage", 3), Data->apply("team1.shield.maxstrength", 200);
    GameWorld->runStarted = true;
    // The short cooldown brings the first wave within the next two seconds, and the check below
    // makes sure that it is there before the guest joins.
    Data->apply("team1.kolv.health", 500), Data->apply("team1.monsters.wavecooldown", 0.1);
    shift.seconds(2);
    shift[0];
    REQUIRE(Data->flag("team1.monsters.wavepresent"));
    // 80 of 200 is neither full nor empty, so a guest who merely shows a starting value would
    // differ from the host.
    Data->apply("team1.shield.strength", 80);
    size_t guest = shift.join();
    REQUIRE(shift.reach(LEVEL_STAGE_SYNC));
    shift.seconds(2);
    CHECK(shift.meters(guest) == shift.meters(0));
}

TEST_CASE("a guest who joins during the first wave reads its announcement, too") {
    Shift shift(1);
    shift.seconds(10);
    shift[0];
    // Sets the flag by hand on the host, so the announcement comes at a known moment instead of
    // when a wave is due.
    Data->apply("team1.monsters.wavepresent", true);
    shift.seconds(0.5);
    CHECK(shift.line(0) == "level.event.firstwave");
    CHECK(shift.line(1) == "level.event.firstwave");
    size_t guest = shift.join();
    REQUIRE(shift.reach(LEVEL_STAGE_SYNC));
    shift.seconds(1);
    CHECK(shift.line(guest) == "level.event.firstwave");
}

TEST_CASE("in a shared run each player reads an introduction alone, and it halts nobody") {
    Shift party(2);
    auto shown = [&](size_t who) {
        party[who];
        return level().descendant<VideoTutorial>("ArtilleryTutorial");
    };
    // The introduction is added on each machine by itself, after the record of those already seen
    // has been cleared there.
    for (size_t who : {0, 1, 2}) {
        party[who];
        GameWorld->resetTutorials();
        // Keeps the next wave far away while the introductions are open.
        Data->apply("team1.monsters.wavecooldown", 1000);
        Level->addTutorial(&level(), "artillery_intro", "team1");
    }
    party.seconds(0.6);
    for (size_t who : {0, 1, 2}) {
        REQUIRE(shown(who));
        CHECK(shown(who)->isIn);
        CHECK(!GameWorld->paused);
    }
    // All presses go to machine 1. They must close its introduction and leave those of 0 and 2
    // open.
    for (int press : {1, 2, 3}) {
        CAPTURE(press);
        party[1].tap("ui_accept");
        party.seconds(0.1);
    }
    party.seconds(1);
    CHECK(!shown(1));
    for (size_t who : {0, 2}) {
        CHECK(shown(who));
        GameWorld->resetTutorials();
    }
}

TEST_CASE("each machine shows a weapon's introduction once, even over a slow line or if it joins late") {
    Trip party(1, {.delay = 0.1, .jitter = 0.02, .loss = 0.05});
    party[0];
    setOff(true, "kolv3");
    REQUIRE(party.reach(LEVEL_STAGE_SYNC));
    party.seconds(3);
    // The late machine joins when the level has been running for three seconds, and must still get
    // the introduction.
    party.join();
    REQUIRE(party.reach(LEVEL_STAGE_SYNC));
    party.seconds(5);
    auto films = [&](size_t who) {
        party[who];
        return level().descendant<VideoTutorial>("ArtilleryTutorial");
    };
    // The machines read one after the other, so the last one's introduction must outlast those
    // that were closed before it.
    for (size_t who : {0, 1, 2}) {
        CAPTURE(who);
        REQUIRE(films(who));
        CHECK(films(who)->isIn);
        CHECK(!GameWorld->paused);
        for (int press = 0; press < 3; ++press) party[who].tap("ui_accept"), party.seconds(0.2);
        party.seconds(1);
        CHECK(!films(who));
    }
    // Messages that are delayed or sent again must not bring an introduction back, so the test
    // waits and looks once more on all machines.
    party.seconds(10);
    for (size_t who : {0, 1, 2}) CHECK(!films(who));
}
