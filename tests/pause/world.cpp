// Tests each way to pause the game: the whole world must stand still and be silent, and go on afterwards.
#include "content/caves/Cave.h"
#include "content/gadgets/remotecontrol/RemoteControlRail.h"
#include "content/gadgets/remotecontrol/RemoteControlStation.h"
#include "content/kolv/shredder/Shredder.h"
#include "content/kolv/station/KolvStation.h"
#include "content/shared/Carryable.h"
#include "content/shared/ResourceGrabber.h"
#include "content/tarrow/tarrow4/Tarrow4.h"
#include "content/tarrow/tarrow4/Tentacles.h"
#include "content/view/Viewports.h"
#include "engine/render/Camera.h"
#include "engine/render/Layer.h"
#include "engine/render/Window.h"
#include "systems/audio/AmbienceFade.h"
#include "systems/options/Options.h"
#include "tests/modes/Arena.h"
#include "tests/run/Bustle.h"
#include "tests/title/Player.h"

namespace {
// One way to pause: halt brings the pause about and goOn ends it. After goOn the player may still
// be seated, but the world has to run.
struct Way {
    const char* name;
    std::function<void(Night&)> halt, goOn;
};
Kolv* kolv() { return Level->getKolv("team1"); }
void sit(Night& night) { kolv()->stations[0]->useHit(Tarrows->first()), night.seconds(0.5); }
// Presses cancel up to five times, because the first presses may only close a panel of the
// station. Does nothing if the player isn't seated.
void getUp(Night& night) {
    for (int patience = 5; patience > 0 && Tarrows->first()->isInsideStation; --patience)
        night.tap("ui_cancel"), night.seconds(0.5);
}
// Sits down, goes to the battle view and holds the fire key, which stays down afterwards. REQUIRE
// makes sure that the weapons really work, so that the later pause has a fight to stop.
void fight(Night& night) {
    sit(night), night.tap("kolv_battle"), night.seconds(0.5);
    night.press(kolv()->techId + "_fire"), night.seconds(3);
    REQUIRE(Kolv::weaponsStarted("team1", 1));
}
// Makes a step for the table below. The lambda keeps only the pointer to the name, which is fine
// for string literals, as they last as long as the program.
auto tap(const char* action) {
    return [=](Night& night) { night.tap(action); };
}

// The order is that of the test's rounds, which all run in one night, so each way has to leave the
// game fit for the next. Regaining the focus doesn't resume the game by itself; it takes the key
// as well.
const Way WAYS[] = {
    {"the key", tap("pause"), tap("pause")},
    {"the menu in a fight", [](Night& night) { fight(night), night.tap("escape"); }, tap("escape")},
    {"lost focus", [](Night& night) { night.room<Window>().focusLost(); },
     [](Night& night) { night.room<Window>().focusRegained(), night.tap("escape"); }},
    {"an offer", [](Night&) { Level->stage->queueChoice("gadget", "team1", "player1"); }, tap("ui_accept")},
    {"a seat", sit, getUp},
    {"the upgrades", [](Night& night) { sit(night), night.tap("kolv_upgrades"); }, getUp},
    {"a pause for all players", [](Night&) { GameWorld->pause(true); }, [](Night&) { GameWorld->unpause(); }},
};

// Things that go on in a pause: interfaces, cameras, the background sound of a place, a player's seat, the
// shredder, and ore that floats home.
bool isLeftOut(const Node& node) {
    auto load = as<const Carryable>(&node);
    return as<const Layer>(&node) || as<const Camera>(&node) || as<const AmbienceFade>(&node) ||
           as<const KolvStation>(&node) || as<const Shredder>(&node) || (load && load->independent);
}

// Compares two pictures of the world, ten seconds apart, and the stored data as text. Needs a game
// that is already paused, and fails with the list of differences as its message.
void checkStill(Night& night) {
    REQUIRE(GameWorld->paused);
    // Gives movements and sounds that are just ending half a second before the first picture is
    // taken.
    night.seconds(0.5);
    bustle::Picture before = bustle::lookAtWorld(isLeftOut);
    std::string data = toText(Data->serialize());
    night.seconds(10);
    std::string changed = bustle::changes(before, bustle::lookAtWorld(isLeftOut));
    CHECK_MESSAGE(changed.empty(), changed);
    CHECK(toText(Data->serialize()) == data);
}
} // namespace

TEST_CASE("the world stands still and silent in every kind of pause, and goes on afterwards") {
    for (int turn = 0; turn < bustle::TURNS; ++turn) {
        Night night;
        GameWorld->tutorialStages.clear();
        night.spoil = [=](LevelStartData& start) {
            bustle::prepare(start, turn);
            // the introduction of the Kolv pauses the game
            start.loadout->tarrows[0]->tutorialsActive = turn == 1;
        };
        night.start();
        night.seconds(4);
        CAPTURE(turn);
        // In turn 1 the introduction has paused the game by itself, which is one more kind of
        // pause to check.
        if (turn == 1) checkStill(night);
        // Confirms page after page until the game runs, but at most nine times, so that a pause
        // that never ends can't hang the test.
        for (int page = 0; page < 9 && GameWorld->paused; ++page) night.tap("ui_accept"), night.seconds(0.5);
        bustle::begin(turn);
        // Held down through all the pauses that follow, so a Tarrow that still listened to its
        // keys would show up as a change.
        night.press("ui_down");
        night.seconds(10);
        for (size_t i = 0; i < std::size(WAYS); ++i) {
            std::string way = WAYS[i].name;
            CAPTURE(way);
            WAYS[i].halt(night);
            night.seconds(1);
            checkStill(night);
            WAYS[i].goOn(night);
            night.seconds(0.5);
            night.seconds(2);
            // Checked before getUp(), because a seat must not be what ends the pause: goOn alone
            // has to do it.
            CHECK_FALSE(GameWorld->paused);
            bustle::Picture before = bustle::lookAtWorld(isLeftOut);
            night.seconds(0.5);
            getUp(night);
            // The differences come one to a line. More than 100 of them within this short time
            // prove that the world is lively again, and so that the stillness before was due to
            // the pause.
            CHECK(std::ranges::count(bustle::changes(before, bustle::lookAtWorld(isLeftOut)), '\n') > 100);
        }
    }
}

TEST_CASE("once all machines have their menus open, the world stands still on each of them") {
    // As a constant it can be used inside the lambda below without being captured.
    constexpr int TURN = 0;
    Arena arena({.mode = "relichunt", .spoil = [](LevelStartData& start) { bustle::prepare(start, TURN); }},
                {.delay = 0.1});
    size_t guest = arena.come();
    arena[0], bustle::begin(TURN);
    arena.seconds(10);
    // The cast gives both entries the same type, which the list needs. Both menus must be open
    // before the pictures are taken, as a single one wouldn't hold the whole run.
    for (size_t machine : {size_t(0), guest})
        arena[machine], Level->stage->openPauseMenu(Tarrows->local.first());
    arena.seconds(2);
    std::vector<bustle::Picture> before;
    for (size_t machine : {size_t(0), guest}) {
        arena[machine];
        REQUIRE(GameWorld->paused);
        before.push_back(bustle::lookAtWorld(isLeftOut));
    }
    arena.seconds(10);
    for (size_t machine : {size_t(0), guest}) {
        CAPTURE(machine);
        arena[machine];
        // The pictures lie in the order of the loop above, so the machine's number finds the right
        // one only while the guest is number 1.
        std::string changed = bustle::changes(before[machine], bustle::lookAtWorld(isLeftOut));
        CHECK_MESSAGE(changed.empty(), changed);
    }
    arena[0], Level->stage->unpause(); // as when the host's seat ends: the others still have their menus open
    CHECK(GameWorld->paused);
    arena[guest].tap("escape");
    arena.seconds(5);
    // Where the host sees each monster, by its UID. The guest's picture may lag a little, so up to
    // 30 is allowed between the two, but a clock that had run on during the pause would drive them
    // further apart.
    std::map<int64_t, Vec2> places;
    arena[0], tree().each<Monster>("team1-monster", [&](auto& each) { places[each.UID] = each.position(); });
    arena[guest];
    tree().each<Monster>("team1-monster", [&](Monster& monster) {
        // A monster that exists on one machine only, for example because it has just appeared
        // there, can't be compared and is passed over.
        if (places.contains(monster.UID))
            CHECK_MESSAGE(monster.position().distanceTo(places[monster.UID]) < 30, monster.techId);
    });
}

TEST_CASE("a lone player who sits down halts the game, but the ore in tow still reaches the stock") {
    constexpr int LUMPS = 3;
    Night night;
    night.start();
    night.seconds(5);
    Tarrow* tarrow = Tarrows->first();
    // The lumps are spawned with the player as their carrier, so they are in tow at once and need
    // no picking up.
    for (int i = 0; i < LUMPS; ++i)
        Level->drops->networkSpawn(
            {.type = "iron", .position = tarrow->position(), .team = "team1", .carriers = {"player1"}});
    night.seconds(0.5);
    // Shows that nothing has arrived before the player sits down; the whole load must come in
    // during the halt.
    CHECK(Data->whole("team1.inventory.iron") == 0);
    sit(night);
    REQUIRE(GameWorld->paused);
    night.seconds(8);
    CHECK(GameWorld->paused);
    CHECK(Data->whole("team1.inventory.iron") == LUMPS);
}

TEST_CASE("the music of the last wave goes on in a pause") {
    Night night;
    night.start();
    night.seconds(5);
    // The relic in the stock sets off the last wave, whose music is examined here.
    Data->apply("team1.inventory.relic", 1);
    night.seconds(10);
    auto music = Level->mode->child<SoundPlayer>("DesperationLayer1");
    REQUIRE(music->isPlaying());
    GameWorld->pause();
    double before = music->position();
    night.seconds(2);
    CHECK(!music->isResting());
    // Two seconds of pause must move the music on by two seconds: playing isn't enough if the
    // position stands still.
    CHECK(music->position() == doctest::Approx(before + 2).epsilon(0.1));
}

// What floats into the Kolv arrives in a pause, too, and may end the run. The end takes all keys from the
// player.
TEST_CASE("a run goes on to its end although the player pauses while its last load floats in") {
    // The relic wins the run, and the iron loses it, so both endings are tried with a load that
    // arrives during the pause.
    for (auto [load, isWon] : {std::pair("relic", true), {"iron", false}}) {
        CAPTURE(isWon);
        Night run;
        run.spoil = [](LevelStartData& data) { playAs(data, "tarrow1", 8); };
        run.start();
        run.seconds(8);
        if (isWon)
            GameWorld->removeAvailableUpgradeLimit("team1.hostile"); // no last wave comes
        else {
            Data->apply("team1.inventory.relic", 1);
            run.seconds(6);
            // So high a number that the one lump of iron spawned below is enough to lose the run.
            Data->apply("team1.harmfuldrops.iron", 1e6);
        }
        auto last = Level->drops->networkSpawn(
            {.type = load, .position = Tarrows->first()->position() + Vec2(0, 60), .team = "team1"});
        // Waits until the load floats by itself. Every 30 steps, beginning with the first as 600 %
        // 30 is 0, the player picks it up again if it isn't in tow.
        for (int patience = 600; patience > 0 && !last->independent; --patience) {
            if (patience % 30 == 0 && !last->isCarried()) Level->drops->networkPickup(last, "player1");
            run.steps(1);
        }
        // Pressed as soon as the load is on its own way, so that its arrival falls into the pause.
        run.tap("pause");
        run.steps(5);
        REQUIRE(GameWorld->paused);
        for (int patience = 40; patience > 0 && endPanels() == 0; --patience) run.seconds(1);
        // Exactly one panel: neither none because of the pause, nor a second one. The pause must
        // be lifted too.
        CHECK(endPanels() == 1);
        CHECK_FALSE(GameWorld->paused);
    }
}

TEST_CASE("a cave takes no ore in a pause") {
    Night night;
    night.spoil = [](LevelStartData& start) { bustle::prepare(start, 0); };
    night.start();
    night.seconds(6);
    std::vector<ResourceGrabber*> mouths;
    // A lambda can't call itself by name, so it gets itself as its first argument. The return type
    // has to be written out because the body contains such a call.
    auto look = [&](auto& look, Node* node) -> void {
        if (auto mouth = as<ResourceGrabber>(node); mouth && !mouth->spent && mouth->ancestor<Cave>())
            mouths.push_back(mouth);
        for (auto& child : node->children()) look(look, child.get());
    };
    look(look, Level->map);
    // Without a single cave on the map the loop below would pass without testing anything.
    REQUIRE(!mouths.empty());
    for (auto mouth : mouths) {
        CAPTURE(mouth->ancestor<Cave>()->name());
        // Ore of the kind that this mouth takes, laid close beside it. It is held in a Weak
        // because the cave may free it once the game goes on.
        Weak<Carryable> ore = Level->drops->networkSpawn(
            {.type = mouth->dropType, .position = mouth->globalPosition() + Vec2(-18, -14), .team = "team1"});
        for (int patience = 60; patience > 0 && !ore->independent; --patience) night.steps(1);
        // The cave must have begun to draw the ore in; otherwise its survival during the pause
        // would mean nothing.
        REQUIRE(ore->independent);
        night.tap("pause"), night.seconds(10);
        CHECK(ore);
        // Lets the game run for a second, so that the next mouth starts without a pause.
        night.tap("pause"), night.seconds(1);
    }
}

TEST_CASE("the cabin stands still in a pause, also after somebody has sat in it") {
    Night night;
    night.spoil = [](LevelStartData& start) { bustle::prepare(start, 0); };
    night.start();
    night.seconds(6);
    GameWorld->serverAddUpgrade("stationextension", "team1");
    night.seconds(3);
    auto cabin = Level->map->descendant<RemoteControlRail>("team1-*")->child<RemoteControlStation>();
    Tarrows->first()->teleport(cabin->globalPosition());
    night.seconds(3);
    // Sitting in the cabin and leaving it again is the point of this test: it sets the cabin
    // moving by hand, and that must not outlast the visit and keep it awake in the pause.
    REQUIRE(cabin->use(Tarrows->first(), RemoteControlStation::ENTER));
    night.seconds(1);
    night.tap("ui_cancel");
    night.seconds(1);
    night.tap("pause");
    night.seconds(0.2);
    REQUIRE(GameWorld->paused);
    CHECK(cabin->isResting());
}

TEST_CASE("a run that begins while the player looks at another window waits in the pause menu") {
    TemporaryFolder folder;
    Player player(folder);
    player.toTitle();
    player.tapAll({"ui_accept", "ui_accept"});
    player.seconds(1);
    REQUIRE(StageManager->isInLoadout());
    setOff();
    // Stops in the landing, before the level has begun. The window thus loses the focus when there
    // is no level yet to pause.
    for (int patience = 2000; patience > 0 && !StageManager->isInLanding(); --patience) player.steps(1);
    player.room<Window>().focusLost();
    REQUIRE(player.reachLevel());
    auto stage = as<LevelStage>(StageManager->currentStage);
    // The pause menu can't be expected before the Tarrow has begun to take input, so this waits
    // for that moment, up to 1200 steps.
    for (int patience = 1200; patience > 0 && !stage->tarrowInputStarted; --patience) player.steps(1);
    player.seconds(1);
    CHECK(GameWorld->paused);
    CHECK(stage->pauseMenuOpen);
}

TEST_CASE("the arms of a Tarrow that sits down fade out, although the game halts") {
    Night night;
    night.spoil = [](LevelStartData& data) { playAs(data, "tarrow4", 8); };
    night.start();
    night.seconds(5);
    auto arms = as<Tarrow4>(Tarrows->first())->tentacles;
    sit(night);
    REQUIRE(GameWorld->paused);
    // sit() has already run half a second, and the game is halted by the seat, so the arms can
    // only have vanished if their fading goes on during the halt.
    CHECK_FALSE(arms->isVisible());
    getUp(night);
    night.seconds(0.5);
    CHECK(arms->isVisible());
}
