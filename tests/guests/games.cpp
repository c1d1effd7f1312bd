// Random games of three machines over a bad line. Their players press any keys, join and leave. In the end
// all machines must know the same drops, carriers, bundles, holes, roots, monsters and stock.
//   GAMES=200 FIRST=17 build/play/test-guests -tc="random games*"   // 200 games, from seed 17 on
#include "content/kolv/Kolv.h"
#include "content/map/drops/Drops.h"
#include "content/monster/waves/Monsters.h"
#include "content/tarrow/Tarrow.h"
#include "engine/input/Input.h"
#include "game/Tarrows.h"
#include "tests/Facts.h"
#include "tests/guests/Shopping.h"
#include "tests/hunt/Hunt.h"
#include <iostream>
#include <set>

namespace {
// Plays seeded random games with a host and up to two guests, and compares what all of them know
// at the end. The constructor builds a random cave, brings in two guests and gives out upgrades.
// Then play presses keys and lets things happen, and differences waits for late changes before it
// reports. The choices made here come from one generator, so a seed repeats them. Code that reads
// globals first selects a machine with (*this)[machine], and the slot of a machine that left stays
// in the list as an empty one.
constexpr int CELLS_TO_SIDE = 9; // half the width of the cave below the Kolv
constexpr double PLAYED_SECONDS = 20, SECONDS_BETWEEN_KEYS = 0.25;
constexpr size_t SEATS = 3;

const Ids GADGETS{
    "blastmining", "chainsaw",         "condenser",    "converter",  "drillbot",        "extractor",
    "lift",        "droneyard",        "mushroomfarm", "furnace",    "spire",           "teleporter",
    "drillingrig", "stationextension", "missile",      "autocannon", "prospectionmeter"};
const Ids OF_SUITS{"suitblaster", "probe", "resourcepacker", "tarrowonewayteleporter"};
const Ids DROPS{"iron",  "iron", "iron",  "sand", "water",     "gadget",  "egg",
                "treat", "seed", "spore", "mine", "extractor", "drillbot"};

class RandomGame : public Hunt {
public:
    explicit RandomGame(uint64_t seed) : RandomGame(seed, Random(seed)) {}
    void play() {
        for (double time = 0; time < PLAYED_SECONDS; time += SECONDS_BETWEEN_KEYS) {
            pressKeys();
            if (dice.chance(0.3)) happen();
            if (dice.chance(0.01) && playing().size() > 1) leave();
            if (dice.chance(0.05) && playing().size() < SEATS) come([this] { pressKeys(); });
            seconds(SECONDS_BETWEEN_KEYS);
        }
        for (size_t machine : playing()) letGo(machine);
    }
    // The differences that remain after some seconds, as changes arrive a little late.
    Ids differences() {
        // A line stays only if it shows up in each comparison, and new ones are not added. A line
        // whose number still changes, such as a place, drops out, so what is left has differed in
        // the same way all the time.
        Ids left = compare();
        for (int patience = 12; patience > 0 && !left.empty(); --patience) {
            seconds(1);
            Ids now = compare();
            std::erase_if(left, [&](auto& line) { return std::ranges::find(now, line) == now.end(); });
        }
        return left;
    }

private:
    // The base is built before the members, so the map must draw from the parameter. The member
    // dice then copies the advanced state and goes on from there, instead of repeating the draws
    // of the map.
    RandomGame(uint64_t seed, Random random)
        : Hunt(0, withMeeting(), [&](LevelStartData& data) { prepare(data, random); }), dice(random) {
        // This is set before the guests come, so they already join over the bad line.
        road->weather = {.delay = 0.1, .loss = 0.05, .seed = seed};
        held.resize(1);
        come(), come();
        (*this)[0];
        Ids gadgets = GADGETS;
        for (int i = 0; i < 5; ++i) {
            std::string id = dice.pick(gadgets);
            dropOne(gadgets, id);
            GameWorld->serverAddUpgrade(id, "team1");
        }
        for (size_t seat = 1; seat <= SEATS; ++seat)
            GameWorld->serverAddUpgrade("player" + std::to_string(seat) + "." + dice.pick(OF_SUITS), "team1");
        // buyTree asks only once for each upgrade, so about 30 in 100 are refused for good, and
        // what builds on them stays locked.
        buyTree(*this, "player1", [this](auto&) { return dice.real() < 0.7; });
    }
    static void prepare(LevelStartData& data, Random& dice) {
        playAs(data, "tarrow1", 0);
        for (auto list : {&data.loadout->tarrows, &data.loadout->tarrowTemplates})
            for (size_t seat = 0; seat < list->size(); ++seat) {
                (*list)[seat]->tarrowId = "tarrow" + std::to_string(dice.whole(1, 4));
                if (seat > 0) (*list)[seat]->peerId = 0;
            }
        data.loadout->kolvs[0]->kolvId = "kolv" + std::to_string(dice.whole(1, 4));
        data.loadout->kolvs[0]->primaryGadgetId =
            dice.pick(Ids{"droneyard", "orchard", "repellent", "shield"});
        // The cave has 19 by 19 cells. Rows come in pairs: y 0 and 1 are open, 2 and 3 are filled,
        // and so on. Shafts at x -6, 0 and 6 join the open rows. The rim wins over both and is
        // missing at the top.
        for (int y = 0; y <= 2 * CELLS_TO_SIDE; ++y)
            for (int x = -CELLS_TO_SIDE; x <= CELLS_TO_SIDE; ++x) {
                bool isRim = y == 2 * CELLS_TO_SIDE || std::abs(x) == CELLS_TO_SIDE,
                     isOpen = y % 4 < 2 || x % 6 == 0;
                int ore = dice.pick(
                    std::vector<int>{TILE_DIRT_START, TILE_DIRT_START, TILE_IRON, TILE_WATER, TILE_SAND});
                data.tileData->setBiomev({x, y}, 0);
                data.tileData->setHardnessv({x, y}, isRim ? HARDNESS_INDESTRUCTIBLE : HARDNESS_SOFT);
                data.tileData->setResourcev({x, y}, isRim ? TILE_BORDER : isOpen ? TILE_EMPTY : ore);
            }
    }

    std::vector<size_t> playing() {
        std::vector<size_t> all;
        for (size_t machine = 0; machine < size(); ++machine)
            if (games[machine]) all.push_back(machine);
        return all;
    }
    void pressKeys() {
        // Machines may have joined since the last call, and held[machine] needs a set for each.
        // Sets that exist already keep their keys.
        held.resize(size());
        for (size_t machine : playing()) {
            (*this)[machine];
            Tarrow* own = Tarrows->local.first();
            if (!own || !StageManager->isInLevel()) continue;
            Ids keys{"ui_left",   "ui_right",       "ui_up",       "ui_down",   "ui_down",
                     "ui_select", "tarrow_gadget1", "kolv_battle", "kolv1_fire"};
            for (auto& key : input().actionNames())
                if (key.starts_with(own->techId + "_")) keys.insert(keys.end(), {key, key});
            std::string key = dice.pick(keys);
            // erase returns 1 if the key was held, and then it is only released. Else it is
            // pressed and, half of the time, released at once. Otherwise it stays down until it is
            // drawn again or letGo releases it.
            bool isDown = held[machine].erase(key);
            if (!isDown) (*this)[machine].press(key);
            if (isDown || dice.chance(0.5))
                (*this)[machine].release(key);
            else
                held[machine].insert(key);
        }
    }
    void letGo(size_t machine) {
        for (auto& key : held[machine]) (*this)[machine].release(key);
        held[machine].clear();
    }
    void leave() {
        size_t machine = dice.pick(playing());
        if (machine == 0) return;
        letGo(machine);
        (*this)[machine], Network->closeSession();
        seconds(0.5);
        (*this)[machine].takeErrors();
        (*this)[0];
        // The host is selected just before, so the game that is destroyed isn't the current one.
        games[machine].reset();
        (*this)[0];
    }
    // Lets something happen on the host that a run may bring at any moment.
    void happen() {
        (*this)[0];
        Data->apply("team1.kolv.health", 1e6); // repairs the Kolv, as health ends at its maximum
        Tarrow* tarrow = dice.pick(Tarrows->getAll());
        Vec2 place = tarrow->globalPosition();
        // 0, 1 and 2 have a chance of 1 in 6 each. 3, 4 and 5 all go to the default, so about half
        // of the calls try to move a Tarrow.
        switch (dice.whole(0, 5)) {
        case 0:
            for (int i = dice.whole(1, 6); i > 0; --i)
                Level->drops->networkSpawn(
                    {.type = dice.pick(DROPS), .position = place + Vec2(i, 0), .team = "team1"});
            break;
        case 1: Level->drops->handOut(dice.pick(DROPS), place, tarrow); break;
        case 2:
            Monsters::of("team1")->networkSpawnMonster(dice.pick(Ids{"walker", "driller", "hornet"}), "left");
            break;
        default: { // moves the Tarrow to some drop
            auto drops = Level->drops->getAllDrops();
            if (drops.empty()) return;
            Carryable* goal = std::next(drops.begin(), dice.whole(0, int(drops.size()) - 1))->second;
            Vec2 other = goal ? goal->globalPosition() : place;
            // The jump is made on the machine that plays the Tarrow, found by its peerId, and not
            // on the host.
            for (size_t machine : playing())
                if (id(machine) == tarrow->peerId) {
                    letGo(machine), seconds(0.5); // as when a teleporter takes the Tarrow away
                    (*this)[machine];
                    if (Tarrow* own = Tarrows->local.first()) own->teleport(other);
                    return;
                }
        }
        }
    }
    // Compares each machine with the host in both directions. Lines of the host don't name the
    // other machine, so one that both guests lack is listed twice.
    Ids compare() {
        Ids all;
        (*this)[0];
        auto here = facts();
        for (size_t machine : playing()) {
            (*this)[machine];
            auto there = facts();
            for (auto& line : here)
                if (!there.contains(line)) all.push_back("the host alone: " + line);
            for (auto& line : there)
                if (!here.contains(line))
                    all.push_back("machine " + std::to_string(machine) + " alone: " + line);
        }
        return all;
    }

    Random dice;
    std::vector<std::set<std::string>> held; // the keys that are held on each machine
};

// Reads a decimal number. Text that doesn't begin with one gives 0, so GAMES=x plays no game at
// all.
uint64_t wanted(const char* name, uint64_t usual) {
    const char* text = std::getenv(name);
    return text ? std::strtoull(text, nullptr, 10) : usual;
}
} // namespace

TEST_CASE("random games end alike on all machines") {
    uint64_t first = wanted("FIRST", 1), count = wanted("GAMES", 2);
    for (uint64_t seed = first; seed < first + count; ++seed) {
        CAPTURE(seed);
        RandomGame game(seed);
        Ids left;
        // Stops after the first round that leaves differences, so that later rounds don't bury
        // them under others.
        for (int round = 0; round < 3 && left.empty(); ++round) game.play(), left = game.differences();
        game[0];
        REQUIRE(!GameWorld->gameover);
        for (auto& line : left) FAIL_CHECK(line);
        if (count > 10) std::cout << "game " << seed << ": " << left.size() << " differences" << std::endl;
    }
}
