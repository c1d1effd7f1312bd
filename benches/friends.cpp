// An evening of four machines with five players, who play three runs over a slow network. One joins before
// the second run, another leaves during it and comes back.
#include "benches/Bench.h"
#include "benches/Party.h"
#include "content/map/Map.h"
#include "engine/ui/Button.h"
#include "game/Level.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "systems/data/Data.h"
#include "systems/network/Lobby.h"
#include "tests/play/robot/Robot.h"

namespace {
struct Friends : Party {
    Friends() : Party(0) {
        road->weather = {.delay = 0.1, .loss = 0.05};
        for (int device : {0, 1}) Lobby->simpleAdd(device);
        come(), come();
    }
    void come() {
        join();
        Options->enableSplitScreen = false;
        playing.push_back(programs.size() - 1);
        until(3, [] { return false; });
    }
    void beginAnew() { // releases the keys that the robots of the last run still hold
        for (auto& [place, robot] : robots) programs[place.first]->enter(), robot->stop();
        robots.clear();
    }
    void leave(size_t machine) { std::erase(playing, machine); }

    // Plays until `isDone`, but at most for `seconds`, and returns the seconds played. Afterwards the host is
    // the current program.
    double until(double seconds, auto isDone) {
        double time = 0;
        for (; time < seconds && !isDone(); time += STEP) {
            for (size_t machine : playing) {
                programs[machine]->enter();
                think(machine);
                programs[machine]->frame(STEP);
                if (auto choosing = as<DeviceSelectionStage>(StageManager->currentStage))
                    choosing->takeFirstFree();
            }
            programs[0]->enter();
            if (!StageManager->isInLevel()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return time;
    }
    void think(size_t machine) {
        if (StageManager->isSwitchingStage() || (StageManager->isInLevel() && programs[machine]->steps % 4))
            return;
        for (Tarrow* tarrow : std::vector(Tarrows->local.getAll())) {
            auto& robot = robots[{machine, tarrow->playerId}];
            if (!robot)
                robot = std::make_unique<Robot>(Robot::Plan::Win, std::max(0, tarrow->deviceId),
                                                tarrow->playerId);
            bool isHeard = StageManager->isInLevel() || programs[machine]->steps > 300;
            if (isHeard) robot->play(); // the hall ignores a key that was pressed before the hall was ready
        }
    }

    // Number of machines on which the mine, the stock, the upgrades or the result differ from the host's.
    int strangers() {
        auto known = [] {
            std::map<std::string, Value> values{{"won", GameWorld->won}, {"mine", Level->map->getMapData()}};
            for (auto& id : GameWorld->boughtUpgrades) values[id] = true;
            for (auto [key, value] : Data->all())
                if (key.find(".inventory.") != key.npos) values[std::string(key)] = value;
            return values;
        };
        programs[0]->enter();
        auto expected = known();
        auto isStranger = [&](size_t machine) {
            programs[machine]->enter();
            return !StageManager->isInLevel() || known() != expected;
        };
        int count = int(std::ranges::count_if(playing, isStranger));
        programs[0]->enter();
        return count;
    }

    std::vector<size_t> playing{0};
    std::map<std::pair<size_t, std::string>, std::unique_ptr<Robot>> robots;
};
} // namespace

BENCH(friends) {
    Friends friends;
    double longestWay = 0;
    int strangers = 0, decided = 0;
    auto isIn = [] { return StageManager->isInLevel() && Network->allClientsIn(LEVEL_STAGE_SYNC); };
    for (int run = 1; run <= 3; ++run) {
        friends.beginAnew();
        if (run == 2) friends.come();
        friends.until(120, [] { return StageManager->isInLevel() && !StageManager->isSwitchingStage(); });
        longestWay = std::max(longestWay, friends.until(60, isIn));
        if (run == 2) {
            friends.until(100, [] { return GameWorld->gameover; });
            friends.leave(2);
            friends.until(30, [] { return GameWorld->gameover; });
            friends.come();
            longestWay = std::max(longestWay, friends.until(60, isIn));
        }
        friends.until(45 * 60, [] { return GameWorld->gameover; });
        decided += GameWorld->gameover;
        friends.until(3, [] { return false; });
        strangers += friends.strangers();
        friends.until(12, [] { return false; });
        SaveGame->openChoices.clear(); // robots choose no reward, and the hall would ask for it again
        if (auto again = StageManager->currentStage->descendant<Button>("AnotherRunButton")) again->press();
        friends.until(30, [] { return !StageManager->isInLevel(); });
    }
    atLeast("runs that came to their end", decided, "", 3);
    atMost("longest way into one, beyond the landing", longestWay, "s", 5);
    atMost("machines that know another end", strangers, "", 0);
}
