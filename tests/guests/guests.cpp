// A guest on a bad line buys, finds, uses and shoots things. All machines must show them alike,
// also a machine that joins later.
#include "content/caves/Cave.h"
#include "content/kolv/Kolv.h"
#include "content/kolv/station/KolvStation.h"
#include "content/map/Map.h"
#include "content/shared/Usable.h"
#include "content/tarrow/Tarrow.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "game/Tarrows.h"
#include "systems/input/InputSystem.h"
#include "tests/guests/Shopping.h"
#include "tests/guests/Sight.h"
#include "tests/hunt/Hunt.h"
#include <iostream>

namespace {
// Plays the same story with four set-ups, each with another Tarrow, Kolv and guard: a guest joins
// the host, buys, drills, uses things and fights, and then a second guest joins. After each
// chapter, what the machines showed is compared. watch lets time run and records a Sight for each
// machine, and compare uses these records up. As watch leaves the last machine selected, code that
// acts for the guest selects machine 1 again.
constexpr int CELLS_TO_SIDE = 12; // half the width of the cave below the Kolv

struct Guest {
    const char *tarrow, *kolv, *guard;
    Ids finds, caves;
};
// The finds are given to the whole team as upgrades. Those that begin with player2 are for the
// guest, who plays as player2.
const Guest GUESTS[] = {
    {"tarrow1",
     "kolv1",
     "droneyard",
     {"spire", "chainsaw", "lift", "blastmining", "drillbot", "player2.suitblaster"},
     {"helmet", "bomb", "iron"}},
    {"tarrow2",
     "kolv2",
     "orchard",
     {"missile", "autocannon", "drillingrig", "teleporter", "furnace", "player2.probe"},
     {"drone", "water", "nest"}},
    {"tarrow3",
     "kolv3",
     "repellent",
     {"stunlaser", "stationextension", "mushroomfarm", "converter", "player2.resourcepacker"},
     {"mushroom", "scanner", "cobalt"}},
    {"tarrow4",
     "kolv4",
     "shield",
     {"shockwave", "kolvsecondseat", "condenser", "extractor", "player2.tarrowonewayteleporter"},
     {"seed", "vovideded", "portal"}},
};

class Stay : public Hunt {
public:
    explicit Stay(const Guest& guest)
        : Hunt(0, withMeeting(), [&](LevelStartData& data) {
              playAs(data, guest.tarrow, 0);
              for (int seat : {1, 2}) data.loadout->tarrows[seat]->peerId = 0;
              data.loadout->kolvs[0]->kolvId = guest.kolv;
              data.loadout->kolvs[0]->primaryGadgetId = guest.guard;
              // Rows 0 to 5 are open, 6 to 10 are dirt, and row 11 and both sides are a rim that
              // can't be broken. Thus (0, 5) is empty, (0, 6) is dirt and (0, 11) is rim.
              for (int y = 0; y < CELLS_TO_SIDE; ++y)
                  for (int x = -CELLS_TO_SIDE; x <= CELLS_TO_SIDE; ++x) {
                      bool isRim = y == CELLS_TO_SIDE - 1 || std::abs(x) == CELLS_TO_SIDE,
                           isOpen = y < CELLS_TO_SIDE / 2;
                      data.tileData->setBiomev({x, y}, 0);
                      data.tileData->setHardnessv({x, y}, isRim ? HARDNESS_INDESTRUCTIBLE : HARDNESS_SOFT);
                      data.tileData->setResourcev({x, y}, isRim    ? TILE_BORDER
                                                          : isOpen ? TILE_EMPTY
                                                                   : TILE_DIRT_START);
                  }
          }) {
        road->weather = {.delay = 0.1, .loss = 0.05};
        come();
        // Both machines are already running, so each one is given the caves by itself.
        for (size_t machine : {0, 1}) dig(guest.caves, machine);
        (*this)[0];
        Data->apply("team1.kolv.health", 1e6);
        for (auto& id : guest.finds) GameWorld->serverAddUpgrade(id, "team1");
        buyTree(*this, "player2", [](auto& id) { return !id.starts_with("player1"); });
    }
    // Adds caves on one machine. A machine that joins later builds them from the host's data.
    void dig(const Ids& caves, size_t machine) {
        (*this)[machine];
        Map& map = *Level->map;
        // The first corner is (-9, 1), and steps of 8 put the three caves of a set-up at x -9, -1
        // and 7, side by side.
        Vec2i corner(3 - CELLS_TO_SIDE, 1);
        for (auto& id : caves) {
            auto cave = makeScene<Cave>(Cave::sceneOf(id));
            cave->updateUsedTileCoords();
            map.cavePlacements[id] = {corner};
            REQUIRE(map.addLandmark(corner, cave));
            corner.x += 8;
        }
        reveal(machine);
    }
    void reveal(size_t machine) {
        (*this)[machine];
        // Caves that are revealed already are passed over, so this can also be called for a
        // machine that built its caves from the host's data.
        tree().each<Cave>("cave", [](Cave& cave) {
            if (!cave.isRevealed()) cave.tileRevealed(cave.coord);
        });
    }
    Tarrow* guest() { return (*this)[1], Tarrows->getTarrow("player2"); }
    // As the guest, presses all keys whose names begin with `keys`, one after the other.
    void press(std::string_view keys) {
        // Each key that fits is held for half a second, and another half passes after it. The
        // machine is selected anew for each press and release, since watch has moved on to others.
        for (auto& key : (*this)[1].room<Input>().actionNames()) {
            if (!key.starts_with(keys)) continue;
            (*this)[1].press(key), watch(0.5);
            (*this)[1].release(key), watch(0.5);
        }
    }
    // The guest uses everything that can be used.
    void useAll() {
        guest();
        // All are gathered before the first use, as using one may remove others from the tree. The
        // Weak pointer of a removed one then tests false, and it is skipped.
        std::vector<Weak<Usable>> all;
        auto find = [&](auto& self, Node& node) -> void {
            if (auto usable = as<Usable>(&node)) all.emplace_back(usable);
            for (auto& below : node.children()) self(self, *below);
        };
        find(find, *Level->getKolv("team1"));
        tree().each<Cave>("cave", [&](Cave& cave) { find(find, cave); });
        for (auto& usable : all) {
            if (guest(); usable) guest()->teleport(usable->globalPosition()), watch(0.5), press("ui_select");
        }
    }
    void sit() {
        Tarrow* own = guest();
        Level->getKolv("team1")->stations[0]->useHit(own);
        watch(1);
    }
    void watch(double time) {
        // A machine that has joined gets an empty record here, while the others keep theirs.
        sights.resize(size());
        for (; time > 0; time -= 0.25) {
            seconds(0.25);
            for (size_t machine = 0; machine < size(); ++machine) (*this)[machine], sights[machine].look();
        }
    }
    // Reports what differed during the test and still does some seconds later, as moves arrive late.
    void compare(const char* after) {
        CAPTURE(std::string(after));
        auto nameOf = [](const std::string& line) { return line.substr(0, line.find(": (")); };
        // differences empties the records, so each later round judges only the last second. A line
        // stays while its name comes back, even with other values, and the newest values are
        // reported. Names that first show up in later rounds are ignored.
        Ids left = differences();
        for (int patience = 20; patience > 0 && !left.empty(); --patience) {
            watch(1);
            Ids now = differences();
            std::erase_if(
                now, [&](auto& line) { return std::ranges::find(left, nameOf(line), nameOf) == left.end(); });
            left = now;
        }
        // Each name is reported once per stay, so a lasting difference doesn't fail all later
        // chapters again.
        for (auto& line : left)
            if (told.insert(nameOf(line)).second) FAIL_CHECK(line);
    }

private:
    Ids differences() {
        Ids all;
        for (size_t machine = 1; machine < sights.size(); ++machine)
            for (auto& line : sights[0].differences(sights[machine]))
                all.push_back("machine " + std::to_string(machine) + ", " + line);
        sights.clear();
        return all;
    }

    std::vector<Sight> sights; // one for each machine
    std::set<std::string> told;
};
} // namespace

TEST_CASE("a guest's machine shows the same as the host's, whatever the guest does") {
    for (auto& guest : GUESTS) {
        CAPTURE(std::string(guest.tarrow));
        Stay stay(guest);
        // Some watching must come before each comparison. Without records there is nothing to
        // compare, and the chapter would pass without a word.
        stay.watch(1);
        stay.compare("buying");
        stay.guest()->teleport({60, 100});
        stay.press("ui_down");
        stay.compare("drilling");
        stay.press(guest.tarrow + std::string("_"));
        stay.press("tarrow_gadget");
        stay.compare("the keys of its Tarrow and suit");
        stay.useAll();
        stay.compare("using what stands at the Kolv and in caves");
        stay.sit();
        stay.press("kolv_battle");
        stay.press("ui_left");
        stay.press(guest.kolv + std::string("_"));
        stay.press("kolv_ability");
        stay.compare("fighting");
        // The caves were revealed on machines 0 and 1 only, so this does the same on the newcomer,
        // whose number come returns.
        stay.reveal(stay.come());
        stay.watch(1);
        stay.compare("another guest joined");
    }
}
