// Robots play assignments, prestige and versus, from the hall to the end of their runs. To play only some
// assignments:
//   ONLY=logistics,maze ./bench assignments
#include "benches/Bench.h"
#include "benches/Newcomer.h"
#include "content/gamemode/shared/RunFinishedPopup.h"
#include "engine/core/Text.h"
#include "engine/net/Road.h"
#include "engine/ui/Label.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/SaveGame.h"
#include "game/stage/StageManager.h"
#include "stages/deviceselection/DeviceSelectionStage.h"
#include "stages/loadout/LoadoutChoices.h"
#include "stages/loadout/MultiplayerLoadoutStage.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "tests/play/robot/Playing.h"
#include <atomic>
#include <set>
#include <thread>

namespace {
const char* const ONLY = std::getenv("ONLY");
bool isWanted(const std::string& id) { return !ONLY || holds(split(ONLY, ","), id); }

// Machines that play together, stepped in turn. The first is the host.
class Party {
public:
    using Choose = std::function<void(LoadoutChoices&)>;
    Party(const Choose& choose, std::vector<Robot> atHost, std::vector<Robot> guests = {},
          Weather weather = {}, uint64_t seed = 1)
        : road(std::make_shared<Road>(weather)), seed(seed) {
        add(std::move(atHost));
        bool isAlone = machines[0]->players.size() == 1;
        if (!guests.empty())
            Network->host(road->host(), ONLINE_ENET);
        else
            Network->setMultiplayerMode(isAlone ? OFFLINE_SINGLEPLAYER : OFFLINE_SPLITSCREEN);
        StageManager->startStage("stages/loadout/multiplayerloadout");
        seconds(1.5);
        for (Robot& guest : guests) {
            add({std::move(guest)});
            Network->join(road->client(), ONLINE_ENET);
            seconds(3);
        }
        (*this)[0];
        auto hall = as<MultiplayerLoadoutStage>(StageManager->currentStage);
        for (int device = 0; !isAlone && device < int(machines[0]->players.size()); ++device)
            hall->addNewDevice(device), seconds(0.5);
        choose(*hall->choices);
        seconds(1);
        (*this)[0];
        hall->startRun();
        seconds(1);
    }
    Program& operator[](size_t machine) {
        machines[machine]->program.enter();
        return machines[machine]->program;
    }
    void seconds(double time) {
        for (int step = 0; step < time / STEP; ++step)
            for (auto& machine : machines) {
                machine->program.enter();
                if (StageManager->isInLevel() || StageManager->isInLanding())
                    for (Robot& robot : machine->players) robot.play();
                if (auto choosing = as<DeviceSelectionStage>(StageManager->currentStage))
                    choosing->takeFirstFree();
                advance(*machine);
            }
    }
    // Plays until the host's run is decided, but at most for `minutes`.
    void until(double minutes) {
        for (bool isOver = false; !isOver;
             (*this)[0], isOver = GameWorld->gameover || GameWorld->runTime > minutes * 60)
            seconds(1);
    }
    void leaveAndGoOn() { // leaves the run and continues it from its save; only for a single player
        SaveGame->saveRollingSavegame(true);
        StageManager->startStage("stages/title/title");
        seconds(5);
        SaveGame->loadRollingSavegame("singleplayer");
        while (!StageManager->isInLevel() || StageManager->isSwitchingStage()) seconds(1);
    }
    // True if the panel at the end of the run has the same title on all machines.
    bool agrees() {
        std::set<std::string> titles;
        for (size_t i = 0; i < machines.size(); ++i) {
            (*this)[i];
            auto panel = StageManager->currentStage->descendant<RunFinishedPopup>("RunFinishedPopup");
            titles.insert(panel ? panel->descendant<Label>("TitleLabel")->shownText() : "no panel");
        }
        for (auto& title : titles) std::fprintf(stderr, "title: %s\n", title.c_str());
        return titles.size() == 1 && !titles.contains("no panel");
    }
    // True if all machines have the same cheat hash, and it reports no cheating: any machine may send it with
    // the score.
    bool isHonest() {
        std::set<int64_t> words;
        for (size_t i = 0; i < machines.size(); ++i)
            (*this)[i], words.insert(Data->ofOr("team1.prestige.cheathash", 1).whole());
        return words.size() == 1 && *words.begin() <= 0;
    }
    void tell(const std::string& what) {
        for (size_t i = 0; i < machines.size(); ++i) {
            (*this)[i];
            std::fprintf(stderr, "%s, machine %d: ending %s, score %d, hash %s\n", what.c_str(), int(i),
                         Data->ofOr("game.ending", "none").text().c_str(),
                         int(Data->ofOr("team1.prestige.score", 0).whole()),
                         std::to_string(Data->ofOr("team1.prestige.cheathash", 99).whole()).c_str());
            for (Robot& robot : machines[i]->players)
                std::fprintf(stderr, "  %s\n", robot.diary.line().c_str());
        }
    }

private:
    struct Machine {
        explicit Machine(uint64_t seed) : program(seed), playing(program) {}
        Silent program;
        Playing playing;
        std::vector<Robot> players;
    };
    // A single machine stops its clock while threads make the mine. Several machines can't, as the delay of
    // packets is measured by their clocks.
    void advance(Machine& machine) const {
        if (machines.size() == 1) return machine.playing.step();
        machine.program.frame(STEP);
        if (StageManager->isInLanding()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    void add(std::vector<Robot> players) {
        machines.push_back(std::make_unique<Machine>(seed + machines.size()));
        machines.back()->players = std::move(players);
        while (!StageManager->isInTitle() || StageManager->isSwitchingStage())
            machines.back()->playing.step();
        GameWorld->unlockEverything();
        GameWorld->figuredOutMovementInLoadout = true;
    }
    std::shared_ptr<Road> road;
    const uint64_t seed;
    std::vector<std::unique_ptr<Machine>> machines;
};

std::vector<Robot> one(int device = 0, const std::string& playerId = "player1",
                       Robot::Plan plan = Robot::Plan::Win) {
    std::vector<Robot> robots;
    robots.emplace_back(plan, device, playerId);
    return robots;
}

// Plays the runs on as many threads as there are cores.
void playAll(const std::vector<std::string>& all, const std::function<void(const std::string&)>& play) {
    std::atomic<size_t> next = 0;
    auto work = [&] {
        for (size_t i = next++; i < all.size(); i = next++)
            if (isWanted(all[i])) play(all[i]);
    };
    std::vector<std::thread> threads;
    for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i)
        threads.emplace_back(work);
    for (auto& thread : threads) thread.join();
}
} // namespace

BENCH(assignments) {
    std::vector<std::string> ids;
    {
        Silent program(1);
        Playing playing(program);
        for (auto [id, record] : Data->assignments) ids.push_back(id);
    }
    std::atomic<int> won = 0;
    auto wins = [](const std::string& id, uint64_t mine) {
        Party party(
            [&](LoadoutChoices& choices) {
                choices.gameModeSelected("assignments");
                choices.assignmentSelected(id);
                for (int place = 0; place < Data->find(Data->assignments, id)->freeGadgets; ++place)
                    choices.requestSelectAdditionalGadget(
                        GameWorld->getPossibleAdditionalGadgets(place, "team1").availableGadgets.at(0),
                        place);
            },
            one(), {}, {}, mine);
        party.until(60);
        party.tell(id);
        return GameWorld->won;
    };
    playAll(ids, [&](const std::string& id) { won += wins(id, 1) || wins(id, 2) || wins(id, 3); });
    atLeast("assignments won in one of three mines", won, "of 25", 25);
}

// Plays each kind of prestige run twice: alone, with a save that is continued in the middle, and on two
// machines.
BENCH(prestige) {
    std::atomic<int> honest = 0;
    std::vector<std::string> runs;
    for (std::string variant : {"countdown", "provocation", "miner", "endless"})
        for (auto way : {"", "-together"}) runs.push_back("prestige-" + variant + way);
    playAll(runs, [&](const std::string& run) {
        bool isTogether = run.ends_with("-together");
        Party party(
            [&](LoadoutChoices& choices) {
                choices.gameModeSelected("prestige");
                choices.prestigeModeVariantSelected(run.substr(0, run.find('-', 9)));
            },
            one(), isTogether ? one(0, "player2") : std::vector<Robot>());
        party.until(8);
        if (!isTogether) party.leaveAndGoOn();
        party.until(180); // the endless kind lasts until the Kolv falls
        party.seconds(12);
        honest += party.isHonest();
        party.tell(run);
    });
    atLeast("honest runs for prestige that count", honest, "of 8", 8);
}

// Two teams play on one screen, and on two machines with a bad connection: one team lets its Kolv fall, or
// both send iron.
BENCH(versus) {
    std::atomic<int> decided = 0;
    playAll({"deathmatch", "irondelivery", "deathmatch-online", "irondelivery-online"},
            [&](const std::string& way) {
                bool isOnline = way.ends_with("-online"), isForIron = way.starts_with("iron");
                auto second = one(!isOnline, "player2", isForIron ? Robot::Plan::Win : Robot::Plan::Hide),
                     atHost = one();
                if (!isOnline) atHost.push_back(std::move(second[0])), second.clear();
                Party party(
                    [&](LoadoutChoices& choices) {
                        choices.gameModeSelected("versus");
                        choices.setVersusWinCondition(way.substr(0, way.find('-')));
                    },
                    std::move(atHost), std::move(second), {.delay = 0.1, .loss = 0.05});
                party.until(90);
                party.seconds(12);
                decided += party.agrees();
                party.tell(way);
            });
    atLeast("runs of two teams that all see end alike", decided, "of 4", 4);
}
