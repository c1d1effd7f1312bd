// A Kolv with all gadgets that fly, grow and fight by themselves, for one night over a bad line. All machines
// must see the same, also one that joins in the middle.
#include "content/gadgets/autocannon/AutoCannon.h"
#include "content/gadgets/chainsaw/Chainsaw.h"
#include "content/gadgets/condenser/Condenser.h"
#include "content/gadgets/converter/Converter.h"
#include "content/gadgets/droneyard/BattleDrone.h"
#include "content/gadgets/droneyard/DroneDispatcher.h"
#include "content/gadgets/droneyard/DroneYard.h"
#include "content/gadgets/orchard/Orchard.h"
#include "content/kolv/Kolv.h"
#include "content/kolv/station/KolvStation.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/monster/Monster.h"
#include "content/monster/waves/Monsters.h"
#include "engine/core/TextForm.h"
#include "engine/net/Road.h"
#include "game/Tarrows.h"
#include "tests/hunt/Hunt.h"

namespace {
// Plays a siege on a host and two clients, lets a third client join, and compares what the
// machines show while time passes. Household prepares the Kolv on the host, besiege brings the
// monsters, seen turns the gadgets of one machine into plain values, and watch holds those of each
// client against the host's. Level, Data, GameWorld and tree() stand for the machine selected last
// with the index operator. Code must therefore select its machine again after time has passed or
// another machine has been read.
void set(std::string_view key, const Value& value) { Data->apply("team1", key, value); }
// Looks on the selected machine and accepts any ending after the name. The result is null if the
// Kolv has no such gadget, as with the yard in the orchard's test.
template <class T> T* gadget(std::string_view name) {
    return Level->getKolv("team1")->descendant<T>(std::string(name) + "*");
}

struct Household : Hunt {
    // The companion is the primary gadget and has to be in the start data; the other four are
    // added as upgrades once the game runs. All values are set on the host.
    explicit Household(const std::string& companion)
        : Hunt(
              2, withMeeting(),
              [&](LevelStartData& data) {
                  data.loadout->kolvs[0]->primaryGadgetId = companion;
                  data.tileData = smallMine();
                  data.tileData->setHardnessv({0, -1}, HARDNESS_SOFT);
                  // Rows -1 to 10 become an open shaft. The drops of the first test, in rows 9 to
                  // 4, lie inside it.
                  for (int y = -1; y < 11; ++y) data.tileData->setResourcev({0, y}, TILE_EMPTY);
              },
              4) {
        // Calls come late but none is lost, so a difference that lasts can't be blamed on a lost
        // call.
        road->weather = {.delay = 0.1, .loss = 0};
        (*this)[0];
        for (auto id : {"autocannon", "chainsaw", "converter", "condenser"})
            GameWorld->serverAddUpgrade(id, "team1");
        // The upgrades are added on the host alone and need this time to reach the clients.
        // Afterwards seen uses the condenser and the converter of each machine without a check for
        // null.
        seconds(1);
        (*this)[0];
        set(".kolv.maxhealth", 1e6), set(".kolv.health", 1e6);
        set(".inventory.water", 9), set(".chainsaw.doublechainsaw", true);
    }
    // Brings monsters that stay, and puts the first player into the seat.
    void besiege() {
        (*this)[0];
        // Sets the converter to work, so that its state has something to compare. The water comes
        // from the constructor.
        gadget<Converter>("Converter")->use(Tarrows->first(), int(ConversionType::WATER_TO_IRON));
        Level->getKolv("team1")->stations[0]->useHit(Tarrows->first());
        auto monsters = Monsters::of("team1");
        // Three breeds on two sides make six monsters: four walkers and two flyers.
        for (auto breed : {"walker", "walker", "flyer"})
            for (auto side : {"left", "right"}) monsters->networkSpawnMonster(breed, side);
        // With this much health the monsters outlast the test, so the weapons keep having targets.
        // An entry of the wave can be empty.
        for (auto& monster : monsters->monstersInWave)
            if (monster) monster->currentHealth = monster->maxHealth = 1e6;
        set(".monsters.wavepresent", true);
    }
    // The states of the gadgets, which must be the same on all machines. For a shield this is only whether it
    // still stands: how much more it can take is known to the host alone.
    Dict seen(size_t machine) {
        (*this)[machine];
        List drones, roots, shields;
        // Yard and orchard depend on the companion, so one of them may be null; the lists then
        // stay empty and fruit is false on all machines alike.
        if (auto yard = gadget<DroneYard>("DroneYard"))
            for (auto drone : yard->child<DroneDispatcher>()->getOwnDrones())
                drones.push(List{drone->errand.UID, int(drone->errand.state), drone->errand.cargo});
        // Roots that are done are skipped, so a machine that still keeps the node of a finished
        // root agrees with one that has freed it. Rounding x hides tiny differences in the place.
        tree().each<OrchardRoot>("team1-orchard-root", [&](auto& root) {
            if (!root.done) roots.push(List{root.UID, root.record().monster, std::round(root.position().x)});
        });
        tree().each<OrchardShield>("team1-orchard-shield", [&](auto& shield) {
            if (!shield.done) shields.push(shield.record.UID);
        });
        auto orchard = gadget<Orchard>("Orchard");
        // Only the number of weapons has to be equal here. Their places are compared in watch,
        // with some tolerance.
        int weapons = int(onTheRail(machine).size());
        auto condenser = gadget<Condenser>("Condenser");
        auto converter = gadget<Converter>("Converter");
        return {{"drones", drones},
                {"weapons", weapons},
                {"fruit", orchard && orchard->plantReady},
                {"roots", roots},
                {"shields", shields},
                {"condenser", List{condenser->producing, condenser->resourceCount}},
                {"converter", List{int(converter->state), int(converter->lastConversion)}}};
    }
    // The comma selects the machine first and then counts in its tree.
    size_t grid(size_t machine) { return (*this)[machine], tree().group("team1-battle_drones").size(); }
    // The names are the keys by which watch pairs the weapons of two machines. The places are
    // copies, so they stay usable after another machine has been selected.
    std::map<std::string, Vec2> onTheRail(size_t machine) {
        (*this)[machine];
        std::map<std::string, Vec2> places;
        for (auto& node : Level->getKolv("team1")->descendant("CupolaPath")->children())
            if (auto weapon = as<SecondaryWeapon>(node.get()))
                places[weapon->name()] = weapon->globalPosition();
        return places;
    }
    // Compares the machines for a while. They may show a change a moment later than the host, but weapons on
    // the rail must be at almost the same place.
    void watch(double time) {
        // seconds for which a state differs now, and the longest such time; pixels between the places of a
        // weapon
        std::map<std::string, double> behind, longest, farthest;
        for (double now = 0; now < time; now += 0.1) {
            seconds(0.1);
            // The host is read after the step and before the clients, so all of them are compared
            // at the same moment of the game.
            Dict host = seen(0);
            auto places = onTheRail(0);
            // size() is asked anew in each round, so a machine that has joined before this watch
            // is compared too.
            for (size_t machine = 1; machine < size(); ++machine) {
                std::string here = " on machine " + std::to_string(machine);
                Dict own = seen(machine);
                for (auto& [part, value] : host) {
                    double& late = behind[part.text() + here];
                    // One equal sample sets the time back to zero. Six different samples in a row
                    // add up to about 0.6 and pass; the seventh makes 0.7 and goes over the limit
                    // of 0.65.
                    late = own.get(part) == value ? 0 : late + 0.1;
                    auto& most = longest[part.text() + here];
                    // Reports a part only when its longest delay first crosses the limit, so
                    // `most` may be raised only after this test.
                    if (late > 0.65 && most <= 0.65)
                        MESSAGE(part.text() << toText(own.get(part)) << " for " << toText(value));
                    most = std::max(most, late);
                }
                // A weapon that the host doesn't have is skipped here, because the count in seen
                // already shows that difference.
                for (auto& [name, place] : onTheRail(machine))
                    if (places.contains(name)) {
                        double& most = farthest[name + here];
                        double far = place.distanceTo(places[name]);
                        // Speaks up when the distance exceeds the record so far by more than 5, so
                        // a weapon that drifts slowly doesn't fill the output.
                        if (far > most + 5) MESSAGE(now << " " << name << here << " " << far);
                        most = std::max(most, far);
                    }
            }
        }
        // The limits are checked only at the end, so one watch reports each part that was late,
        // with its machine.
        for (auto& [part, late] : longest) {
            CAPTURE(part);
            CHECK(late < 0.65);
        }
        for (auto& [weapon, far] : farthest) {
            CAPTURE(weapon);
            CHECK(far < 5);
        }
    }
};
} // namespace

TEST_CASE("cannon, saws, stations and drones are the same on all machines, also on one that joins at night") {
    Household night("droneyard");
    set(".droneyard.transportdronecount", 3);
    set(".droneyard.battledronecount", 3), set(".droneyard.battledronespawntime", 10);
    set(".droneyard.battledroneshots", 1000), set(".droneyard.battleability", 1);
    // Three pieces of iron and three of water in turn, from row 9 up to row 4, give the transport
    // drones something to fetch.
    for (int i = 0; i < 6; ++i)
        Level->drops->networkSpawn(
            {.type = i % 2 ? "water" : "iron", .position = Level->map->getTilePos({0, 9 - i})});
    night.watch(6);
    night.besiege();
    night.watch(8);
    // Machines 0 to 2 are there already, so the newcomer must get index 3. The loop over the four
    // machines below relies on it.
    REQUIRE(night.come() == 3);
    night.watch(20);
    for (size_t machine : {0, 1, 2, 3}) CHECK(night.grid(machine) == 3);
    night[0];
    auto& harm = GameWorld->trackedDamageDealtByTeamId["team1"];
    // Idle weapons would look the same everywhere too. The damage counted on the host shows that
    // both have really fought.
    for (auto id : {"autocannon", "chainsaw"}) {
        CAPTURE(id);
        CHECK(harm[id] > 20);
    }
}

TEST_CASE("fruit, roots and fruit shields are the same on all machines, also on one that joins at night") {
    Household night("orchard");
    set(".orchard.battleabilityuses", 2), set(".orchard.battleroots", 3);
    // The growth set next is just short of full; the orchard has to finish it itself during the
    // following watch.
    GameWorld->runStarted = true;
    set(".orchard.currentgrowth", 0.999);
    night.watch(3);
    night.besiege();
    night.watch(1);
    night[0];
    Orchard* orchard = gadget<Orchard>("Orchard");
    CHECK(orchard->plantReady);
    CHECK(orchard->executeBattle1());
    night.watch(4);
    // The second of the two uses grows shields instead of roots. The pointer to the orchard
    // belongs to the host, so the host is selected before it is used again.
    night[0];
    set(".orchard.battleroots", 0), set(".orchard.battleshields", 2);
    CHECK(orchard->executeBattle1());
    REQUIRE(night.come() == 3);
    night.watch(20);
    Dict last = night.seen(0);
    // Makes sure that the comparison wasn't one of empty lists.
    CHECK(last.get("shields").list().size() > 4);
}
