// The Escape key in the middle of a run, for all four ways of playing.
#include "content/kolv/Kolv.h"
#include "content/kolv/station/KolvStation.h"
#include "content/pause/PauseMenu.h"
#include "content/tarrow/Tarrow.h"
#include "engine/net/Road.h"
#include "engine/ui/TextField.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "stages/level/LevelStage.h"
#include "systems/input/InputSystem.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"
#include "tests/title/Player.h"

namespace {
// Plays a run in four ways, opens the pause menu with Escape and checks that the keys reach the
// right receiver before, during and after. A Table holds one Player for each machine and brings
// them all from the title into the level. The globals belong to one machine at a time, so at() or
// here() has to come before anything that reads them, and step() ends on the machine under test.
// The test then leaves the run through the menu and looks at where each machine ends up.
enum class Playing { Alone, SplitScreen, Host, Guest };

// The machines of a session, the host's first. `own` is the number of the one whose Escape key is tested.
class Table {
public:
    explicit Table(Playing way)
        : online(way == Playing::Host || way == Playing::Guest), own(way == Playing::Guest) {
        for (int machine = 0; machine < (online ? 2 : 1); ++machine)
            players.push_back(std::make_unique<Player>(folders[machine], true)), players.back()->toTitle();
        // Must come before setOff(), which tells a split screen from a single player by the number
        // of devices.
        if (way == Playing::SplitScreen) devices = {0, 1};
        online ? meet() : setOff();
        for (int frame = 0; frame < 20'000 && !allPlay(); ++frame) step();
        REQUIRE(allPlay());
        seconds(5);
    }
    // Makes this machine's globals the current ones. A later at() or step() changes them again, so
    // code that needs another machine's state must call this anew.
    Player& at(size_t machine) {
        players[machine]->enter();
        return *players[machine];
    }
    Player& here() { return at(own); }
    // Moves all machines on by one step each, so none gets ahead of the others, and returns to the
    // one under test.
    void step() {
        for (auto& player : players) player->steps(1);
        here();
    }
    void seconds(double time) {
        for (int left = int(time / STEP); left > 0; --left) step();
    }
    void tap(const char* action, int device = 0) {
        here().tap(action, device);
        seconds(0.6);
    }
    LevelStage* level() { return as<LevelStage>(StageManager->currentStage); }
    // Holds left, then right, and keeps the greatest distance from the start. The way back can't
    // hide a movement, and a wall on one side does no harm.
    bool moves(size_t machine, int device) {
        // The comma matters: at() must switch the machine before its Tarrows are read.
        Tarrow* tarrow = (at(machine), Tarrows->local.getAll()[size_t(device)]);
        double before = tarrow->position().x, farthest = 0;
        for (auto way : {"ui_left", "ui_right"}) {
            at(machine).press(way, device);
            seconds(0.3);
            // seconds() has gone back to the machine under test, so this chooses the measured one
            // again.
            at(machine);
            farthest = std::max(farthest, std::abs(tarrow->position().x - before));
            at(machine).release(way, device);
        }
        seconds(0.3);
        return farthest > 3;
    }

    const bool online;
    const size_t own;
    std::vector<int> devices{0};

private:
    void setOff() { // with a split screen, the second device joins with a press
        if (devices.size() == 1) {
            at(0).tapAll({"ui_accept", "ui_accept"});
            at(0).seconds(1);
            return ::setOff();
        }
        input().connectPad(0, "pad");
        at(0).tapAll({"ui_accept", "ui_down", "ui_accept"});
        at(0).seconds(1);
        // Device 1 joins in the hall, once the first device has opened it.
        at(0).tapAll({"ui_accept"}, 1);
        ::setOff();
    }
    // Goes to the button that opens the session. The session itself runs in memory, as other tests may use
    // the port.
    void meet() {
        at(0).tapAll({"ui_accept", "ui_down", "ui_down", "ui_accept"});
        REQUIRE(at(0).focus() == "StartButton");
        // Both sides use the same road, and the host must be up before the guest joins.
        REQUIRE(Network->host(road->host(), ONLINE_ENET));
        StageManager->startStage("stages/loadout/multiplayerloadout");
        at(0).seconds(1);
        at(1).tapAll({"ui_accept", "ui_down", "ui_down", "ui_down", "ui_accept"});
        REQUIRE(at(1).find<TextField>("Address"));
        Network->join(road->client(), ONLINE_ENET);
        seconds(3);
        // The guest's globals were the last in use, but it is the host that sets off.
        at(0);
        ::setOff();
    }
    // False while a single machine still loads or doesn't take input yet. It may then stop at
    // another machine, which the next step() puts right.
    bool allPlay() {
        for (size_t machine = 0; machine < players.size(); ++machine) {
            at(machine);
            if (StageManager->isSwitchingStage() || !level() || !level()->tarrowInputStarted) return false;
        }
        return here(), true;
    }

    // Declared before the players, so the folders and the road are destroyed after them and last
    // as long as they are used.
    TemporaryFolder folders[2];
    std::shared_ptr<Road> road = std::make_shared<Road>();
    std::vector<std::unique_ptr<Player>> players;
};
// Null while no pause menu is open, which the test uses to see that it has closed.
PauseMenu* menu() { return tree().first<PauseMenu>("pauseMenu"); }
} // namespace

TEST_CASE("Escape opens the pause menu in each way of playing, and the keys work as before once it closes") {
    for (Playing way : {Playing::Alone, Playing::SplitScreen, Playing::Host, Playing::Guest}) {
        CAPTURE(int(way));
        Table table(way);
        // Turns 0 into 1 and 1 into 0. Only the online cases use it, since the others have a
        // single machine.
        size_t other = 1 - table.own;
        for (int device : table.devices) {
            CAPTURE(device);
            Tarrow* tarrow = Tarrows->local.getAll()[size_t(device)];
            for (bool buying : {false, true}) {
                CAPTURE(buying);
                if (buying) {
                    Level->getKolv(tarrow->teamId)->stations[0]->useHit(tarrow);
                    table.seconds(1);
                    table.tap("kolv_upgrades", device);
                }
                // What is last in line for this device's keys. It must be the same object after
                // the menu closes, not just one of the same kind.
                auto inHand = [&] { return InputSystem->getLastChild(device); };
                auto before = inHand();
                // The world may already stand still before the menu opens, so closing must bring
                // back this value and not simply end the pause.
                bool halted = GameWorld->paused;
                // in the last case "ui_accept" presses "resume"
                for (auto closer : {"escape", "ui_cancel", "ui_accept"}) {
                    CAPTURE(closer);
                    table.tap("escape", device);
                    REQUIRE(menu());
                    CHECK(menu()->descendant<Button>("ButtonResume")->hasFocus());
                    // Offline the menu halts the world. In a session it must not, as the other
                    // machine plays on.
                    CHECK(GameWorld->paused == !table.online);
                    if (!buying)
                        for (int each : table.devices) CHECK_FALSE(table.moves(table.own, each));
                    if (table.online) CHECK(table.moves(other, 0));
                    table.here();
                    // The attempts to move may have shifted the focus, and "ui_accept" closes the
                    // menu only from this button.
                    while (!menu()->descendant<Button>("ButtonResume")->hasFocus())
                        table.tap("ui_up", device);
                    table.tap(closer, device);
                    CHECK_FALSE(menu());
                    CHECK(inHand() == before);
                    CHECK(GameWorld->paused == halted);
                }
                // One press for the upgrades and one for the station, so that the tarrow is free
                // to move again.
                if (buying) table.tap("ui_cancel", device), table.tap("ui_cancel", device);
                for (int each : table.devices) CHECK(table.moves(table.own, each));
            }
        }

        table.tap("escape");
        auto leave = menu()->descendant<Button>("ButtonBackToTitle");
        for (int patience = 12; patience > 0 && !leave->hasFocus(); --patience) table.tap("ui_down");
        REQUIRE(leave->hasFocus());
        table.tap("ui_accept");
        CHECK(StageManager->isInLevel()); // the button asks first
        table.seconds(0.5);
        table.tap("ui_accept");
        table.seconds(4);
        REQUIRE(StageManager->isInTitle());
        CHECK(table.here().focus() == (way == Playing::Guest ? "NewGameButton" : "ContinueButton"));
        // A guest that leaves doesn't end the host's run, but a host that leaves takes the guest
        // back to the title.
        if (way == Playing::Guest) CHECK(table.moves(other, 0));
        // The inner parentheses keep the comma an operator, which switches the machine before the
        // title is checked.
        if (way == Playing::Host) CHECK((table.at(other), StageManager->isInTitle()));
    }
}
