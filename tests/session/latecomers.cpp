// Players who join a running level must find the same there as everybody else.
#include "content/drop/Drop.h"
#include "content/kolv/CracksOverlay.h"
#include "content/kolv/Kolv.h"
#include "content/kolv/station/KolvStation.h"
#include "content/map/Map.h"
#include "content/map/decorations/BorderDecorations.h"
#include "content/map/drops/Drops.h"
#include "content/tarrow/Tarrow.h"
#include "content/weapons/PrimaryWeapon.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Sprite.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/data/Data.h"
#include "tests/Trip.h"

namespace {
// The host plays already, alone or with guests.
struct Underway : Trip {
    // Brings the party into the level and lets it play for four seconds. The host is selected
    // last, so a test that begins with an Underway acts on the host at once.
    explicit Underway(int guests, double delay = 0) : Trip(guests, {.delay = delay}) {
        setOff();
        seconds(4);
        (*this)[0];
    }
};

// Adds a gadget to the data files.
void addRecord() {
    // Each machine has its own Data, so this must run on the host and also on the newcomer, there
    // as the setup given to join.
    auto gadget = std::make_shared<Upgrade>();
    gadget->id = "press";
    gadget->scenes = {{"cellar", "stages/landing/FlyingKolv"}};
    Data->gadgets.set("press", gadget);
}
int presses() {
    int count = 0;
    // A lambda can't call itself by name, so it gets itself as its first parameter.
    auto walk = [&](auto& walk, Node& node) -> void {
        count += node.scenePath() == "stages/landing/FlyingKolv";
        for (auto& child : node.children()) walk(walk, *child);
    };
    walk(walk, *Level->getKolv("team1"));
    return count;
}
} // namespace

TEST_CASE("what is bought or added while somebody joins is there for the newcomer as well") {
    // The purchase falls into two different moments of joining: while the newcomer's level is
    // being spawned, and, with slow packets, when it is in step already.
    for (auto [delay, moment] : {std::pair(0.0, LEVEL_STAGE_SPAWN), {0.1, LEVEL_STAGE_SYNC}}) {
        CAPTURE(delay);
        Underway party(0, delay);
        addRecord();
        Data->apply("team1.inventory.iron", 200);
        size_t late = party.join(addRecord);
        // Single steps, so that the state isn't passed over. The counter ends the loop if it never
        // comes.
        for (int patience = 20'000; patience > 0 && party.stateOf(late) != moment; --patience) party.steps(1);
        party[0];
        GameWorld->buyUpgrade("player1.drill1", "team1", "player1");
        GameWorld->serverAddUpgrade("press", "team1");
        REQUIRE(party.reach(LEVEL_STAGE_SYNC));
        party.seconds(2);
        for (size_t machine : {size_t(0), late}) {
            party[machine];
            CHECK(holds(GameWorld->boughtUpgrades, "player1.drill1"));
            // The gadget was added as "press" for team1 and is listed with the team in front.
            CHECK(holds(GameWorld->boughtUpgrades, "team1.press"));
            // None would mean that the newcomer missed it, two that it got it both with the
            // level's state and as a message of its own.
            CHECK(presses() == 1);
        }
    }
}

TEST_CASE("a latecomer finds the damage, the battle, the plants and the time of the run") {
    Underway party(0);
    GameWorld->runTime = 1500;
    party.openMine({-5, 0}, {10, 6});
    party.seconds(3);
    party[0];
    // The first wave ends, which brings the plants, and the third value leaves a wave present for
    // the battle.
    for (bool wave : {true, false, true}) // plants appear when a wave ends
        party[0], Data->apply("team1.monsters.wavepresent", wave), party.seconds(1);
    party[0];
    Data->apply("team1.monsters.cycle", 1);
    Data->apply("team1.kolv.health", 100);
    Level->getKolv("team1")->stations[0]->useHit(Tarrows->first());
    party.seconds(1);
    party[0].tap("kolv_battle");
    party.seconds(2);
    size_t late = party.come();
    party.seconds(2);
    party[0];
    Dict plants = Level->map->decorations()->toSave();
    // Two empty lists would be equal as well and prove nothing.
    REQUIRE(!plants.empty());
    for (size_t machine : {size_t(0), late}) {
        CAPTURE(machine);
        party[machine];
        CHECK(GameWorld->runTime > 1500);
        CHECK(Level->map->decorations()->toSave() == plants);
        Kolv* kolv = Level->getKolv("team1");
        // The damage must be visible in the picture of the cracks, so the test reads it from the
        // material and not from the property.
        CHECK(kolv->child<CracksOverlay>()->child<Sprite>("Cracks")->ownMaterial().get<double>("damage") >
              0.5);
        CHECK(as<PrimaryWeapon>(kolv->getWeapons()[0])->started);
    }
}

TEST_CASE("a relic that comes home out of a guest's sight is home on all machines") {
    Underway party(1);
    party[1]; // the guest is far below, where no usual view reaches the Kolv
    // A width of 480 gives a distance of 480 / 2 + 200 = 440, and the guest is put at 1200.
    Network->networkMainWindowSizeChanged({{"player2", Vec2(480, 270)}});
    Tarrows->local.first()->setPosition({0, 1200});
    party.seconds(2);
    party[0];
    Kolv* kolv = Level->getKolv("team1");
    auto relic = as<Drop>(
        Level->drops->networkSpawn({.type = "relic", .position = kolv->getTarrowPosition() + Vec2(0, -20)}));
    // The id is kept because the relic itself may be gone when the checks run.
    int uid = relic->UID;
    party.seconds(0.3);
    party[0];
    relic->floatToDropTarget(kolv->getDropTarget("relic"));
    party.seconds(8);
    size_t late = party.come();
    party.seconds(2);
    for (size_t machine : {size_t(0), size_t(1), late}) {
        CAPTURE(machine);
        party[machine];
        // The drop must have vanished and the activation must be running, for the guest that was
        // far away and also for the newcomer, who came after it had happened.
        CHECK(!Level->drops->getDrop(uid));
        CHECK(Level->getKolv("team1")->descendant<AnimatedSprite>("RelicActivation")->animation() ==
              "running");
    }
}
