// Presses random keys on any screen. Escape must always lead back to the title.
//   SEED=7 RUNS=20 build/check/test-title -tc="random*"
#include "content/kolv/Kolv.h"
#include "content/kolv/station/KolvStation.h"
#include "content/pause/PauseMenu.h"
#include "content/tarrow/Tarrow.h"
#include "engine/math/Random.h"
#include "engine/net/Road.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "stages/level/LevelStage.h"
#include "stages/loadout/LoadoutChoices.h"
#include "stages/loadout/MultiplayerLoadoutStage.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "tests/title/Player.h"
#include <algorithm>

namespace {
// Drives one simulated machine with random input and then looks for the way back to the title. The
// calls follow an order: pressAnything may leave keys held down, letGo releases them, and
// findsHome then taps its way out, so that no held key mixes with those taps. Both pressAnything
// and findsHome let time pass through wait alone, which is why the same code serves a single
// machine as well as the three of Lost.
struct Wanderer : Player {
    using Player::Player;
    // Steps only this machine by default. Lost puts in a function that steps all its machines. The
    // lambda keeps the address of this object, so a Wanderer must stay where it was built.
    std::function<void(int frames)> wait = [this](int frames) { steps(frames); };

    // Draws from the five menu keys in about 60% of the turns, otherwise from the whole list of
    // actions. Keys that are still held when it returns are left to letGo.
    void pressAnything(Random& dice, int count = 250) {
        static const std::vector<std::string> often{"ui_accept", "ui_up", "ui_down", "ui_left", "ui_right"};
        // A turn also counts when the drawn action can't be reached on the drawn device, so the
        // loop always ends, but often with fewer presses than count.
        for (; count > 0 && !isQuitting(); --count) {
            std::string action = dice.pick(dice.chance(0.6) ? often : all);
            int device = dice.whole(0, 1);
            if (!reaches(action, device)) continue;
            press(action, device);
            wait(dice.whole(1, 20));
            // About one press in five stays down while later ones arrive, which also tries
            // combinations of held keys.
            if (dice.chance(0.8)) release(action, device);
        }
    }
    // Releases each action on each device that can reach it, whether it is held or not, since
    // pressAnything keeps no record of what it left down. The two frames at the end let the game
    // take in the releases.
    void letGo() {
        for (auto& action : all)
            for (int device : {0, 1})
                if (reaches(action, device)) release(action, device);
        wait(2);
    }
    // The title alone isn't enough: the focus must be on a button of its two groups. A popup over
    // the title that has the focus, or no focus at all, counts as not yet home.
    bool isHome() const {
        if (!StageManager->isInTitle() || StageManager->isSwitchingStage()) return false;
        auto control = Surface::of(StageManager->currentStage).focused();
        return control && (control->parent()->name() == "MainMenuButtons" ||
                           control->parent()->name() == "AdditionalButtons");
    }
    // Presses Escape until no popup is open. The menu that it opens then leads to the title.
    bool findsHome(Random& dice) {
        // Allows 150 taps, with at most 40 frames of waiting after each, so a screen without a way
        // out ends as false and not as an endless loop.
        for (int patience = 150; patience > 0 && !isHome() && !isQuitting(); --patience) {
            // Looked up again on each turn, because the previous tap may have opened or closed the
            // menu.
            auto menu = tree().first<PauseMenu>("pauseMenu");
            auto leave = menu ? menu->descendant<Button>("ButtonBackToTitle") : nullptr;
            auto focused = menu ? Surface::of(menu).focused() : nullptr;
            // Only a focus beside the button that leaves counts, since up and down can reach it
            // from there.
            bool isInMenu = focused && focused->parent() == leave->parent();
            // Finds, introductions and the end of a run ask for a choice, which random keys make sooner or
            // later.
            bool isAsked = StageManager->isInLevel() && patience % 2 == 0;
            // The button has to be reached from either side. With the button at y = 300 and the
            // focus at y = 400, the focus is below it and the next tap is "ui_up".
            bool isBelow = isInMenu && focused->globalPosition().y > leave->globalPosition().y;
            // The menu comes first, then the random answers, then Escape. In a level the last two
            // take turns by the parity of patience; as 150 is even, the first tap there is a
            // random answer unless the menu already has the focus.
            tap(isInMenu  ? focused == leave ? "ui_accept"
                            : isBelow        ? "ui_up"
                                             : "ui_down"
                : isAsked ? dice.pick({"ui_accept", "ui_up", "ui_down", "ui_left", "ui_right"})
                          : "escape");
            wait(isInMenu ? 10 : 40);
        }
        // Quitting counts as a way out, because random keys may well choose it.
        return isHome() || isQuitting();
    }

private:
    // Device 0 stands for bindings that aren't of a pad, and a device above 0 for those of a pad.
    // An action without a fitting binding can't be pressed there.
    static bool reaches(std::string_view action, int device) {
        return std::ranges::any_of(input().bindings(action),
                                   [=](const Binding& each) { return each.isPad() == (device > 0); });
    }
    const std::vector<std::string> all = input().actionNames();
};

// Three machines on a bad line. All are stepped together, also while one of them waits.
struct Lost {
    // The seed also feeds the weather of the road, so a run's number sets both the keys and the
    // line.
    explicit Lost(uint64_t seed)
        : road(std::make_shared<Road>(Weather{.delay = 0.1, .jitter = 0.03, .loss = 0.1, .seed = seed})) {
        for (size_t i = 0; i < 3; ++i) {
            auto& player = *players.emplace_back(std::make_unique<Wanderer>(folders[i]));
            input().connectPad(0, "pad");
            // Stepping goes through all machines, so this one is entered again before the caller
            // reads its globals. The reference stays valid as the vector grows, since the vector
            // holds pointers.
            player.wait = [this, &player](int frames) { steps(frames), player.enter(); };
            player.toTitle();
        }
    }
    // Also switches the machine that StageManager, Network, input() and the like act on. That is
    // why it is called as a statement of its own in several places.
    Wanderer& operator[](size_t i) {
        players[i]->enter();
        return *players[i];
    }
    // Gives each machine that hasn't quit one frame in turn. Callers must enter a machine again
    // before they use the globals.
    void steps(int count) {
        for (; count > 0; --count)
            for (auto& player : players)
                if (!player->isQuitting()) player->frame(STEP);
    }
    // The host opens the session and its hall before a guest tries to join. The guests follow one
    // after the other, each with its own client on the road and 120 frames for the connection.
    void meet() {
        (*this)[0];
        Network->host(road->host(), ONLINE_ENET);
        StageManager->startStage("stages/loadout/multiplayerloadout");
        steps(120);
        for (size_t guest : {1, 2}) {
            (*this)[guest];
            Network->join(road->client(), ONLINE_ENET);
            steps(120);
        }
    }
    void chooseAnything(Random& dice) { // chooses a random mode and loadout from the hall's offers
        (*this)[0];
        GameWorld->unlockEverything();
        auto choices = as<MultiplayerLoadoutStage>(StageManager->currentStage)->choices;
        std::string mode = dice.pick(LoadoutChoices::offeredModes());
        choices->gameModeSelected(mode);
        // In this mode the third machine leaves the session. That enters machine 2, so machine 0
        // has to be entered again before the loop below changes the host's loadout.
        if (mode == Const::MODE_PRESTIGE) {
            choices->prestigeModeVariantSelected(dice.pick(Data->loadoutPrestigeModeVariants));
            (*this)[2], Network->closeSession();
        } else if (mode == Const::MODE_ASSIGNMENTS) {
            Ids all;
            for (auto [id, assignment] : Data->assignments) all.push_back(std::string(id));
            choices->assignmentSelected(dice.pick(all));
        } else if (mode == Const::MODE_VERSUS) {
            choices->setTarrowTeam("player2", "team2");
            choices->setVersusWinCondition(dice.pick({"deathmatch", "irondelivery"}));
        }
        (*this)[0];
        // Comes after the mode and the teams have been set, and draws one kolv and one gadget for
        // each kolv in the loadout.
        for (auto& kolv : Level->loadout->kolvs) {
            std::string team = kolv->teamId;
            choices->kolvSelected(dice.pick(LoadoutChoices::offered(Data->loadoutKolvs)), team);
            choices->primaryGadgetSelected(dice.pick(LoadoutChoices::offered(Data->loadoutGadgets)), team);
        }
        steps(120);
    }
    // Needs the host to be in the hall. Waits up to 4000 × 2 = 8000 frames and returns false if
    // they run out.
    bool reachLevel() {
        (*this)[0];
        as<MultiplayerLoadoutStage>(StageManager->currentStage)->startRun();
        for (int patience = 4000; patience > 0; --patience) {
            steps(2);
            // The comma enters the host first, as steps has moved on to other machines. The host
            // being in the level isn't enough: all clients must have arrived too.
            if ((*this)[0], StageManager->isInLevel() && Network->allClientsIn(LEVEL_STAGE_SYNC)) return true;
        }
        return false;
    }

    // Members are destroyed in reverse order, so the players go before the folders and the road
    // that they were given.
    std::shared_ptr<Road> road;
    TemporaryFolder folders[3];
    std::vector<std::unique_ptr<Wanderer>> players;
};
// Text that isn't a number gives 0, as atoi does, so RUNS=abc runs nothing.
int setting(const char* name, int otherwise) { return getenv(name) ? atoi(getenv(name)) : otherwise; }
} // namespace

TEST_CASE("random keys and pads lead to no screen without a way out") {
    // An empty function means that no run is started. "level" has a function that does nothing,
    // which still starts the run.
    struct {
        const char* screen;
        std::function<void(LevelStage&)> open;
    } places[] = {
        {"title", {}},
        {"hall", {}},
        {"level", [](LevelStage&) {}},
        {"seat", [](LevelStage&) { Level->getKolv("team1")->stations[0]->useHit(Tarrows->first()); }},
        {"find", [](LevelStage& level) { level.queueChoice("powercore", "team1", "player1"); }},
        {"end", [](LevelStage&) { Data->apply("team1.kolv.health", 0); }},
    };
    // SEED=7 and RUNS=20 go through the seeds 7 to 26.
    for (int seed = setting("SEED", 1), end = seed + setting("RUNS", 2); seed < end; ++seed) {
        CAPTURE(seed);
        // One generator serves all places of a seed. What happens in "find" thus depends on the
        // draws made in the places before it, and repeating it takes the whole seed.
        Random dice{uint64_t(seed)};
        for (auto& [screen, open] : places) {
            CAPTURE(std::string(screen));
            TemporaryFolder folder;
            Wanderer player(folder);
            input().connectPad(0, "pad");
            player.toTitle();
            if (screen != std::string_view("title")) {
                StageManager->startStage("stages/loadout/multiplayerloadout");
                player.seconds(2);
            }
            if (open) {
                REQUIRE(player.reachLevel());
                player.seconds(5);
                open(*as<LevelStage>(StageManager->currentStage));
                player.seconds(1);
            }
            player.pressAnything(dice);
            player.letGo();
            CAPTURE(StageManager->currentStage->name());
            CHECK(player.findsHome(dice));
            // another program may use the port
            std::erase(player.errors, "hosting failed: the port is taken");
        }
    }
}

TEST_CASE("random keys on three machines over a bad line lead to no screen without a way out") {
    for (int seed = setting("SEED", 1), end = seed + setting("RUNS", 1); seed < end; ++seed) {
        CAPTURE(seed);
        Random dice{uint64_t(seed)};
        Lost party(seed);
        party.meet();
        // In about one run of five the machines stay in the hall with the default loadout.
        if (dice.chance(0.8)) {
            party.chooseAnything(dice);
            CAPTURE((party[0], Level->loadout->modeId));
            REQUIRE(party.reachLevel());
            party.steps(240);
        }
        for (int count = 150; count > 0; --count) {
            size_t who = size_t(dice.whole(0, 2));
            if (party[who].isQuitting()) continue;
            // A guest who has wandered back to the title sometimes joins again, with a new client.
            // The host never does, as who must be above 0.
            if (StageManager->isInTitle() && !StageManager->isSwitchingStage() && who > 0 && dice.chance(0.1))
                Network->join(party.road->client(), ONLINE_ENET);
            party[who].pressAnything(dice, 5);
            // Enters the host, so the changes below are made on its data, and only while it is in
            // a level. The chances are drawn one by one, so several events can fall into the same
            // turn.
            if (party[0].isQuitting() || !StageManager->isInLevel()) continue;
            if (dice.chance(0.1)) Data->apply("team1.inventory.iron", dice.whole(0, 200));
            if (dice.chance(0.05)) Data->apply("team1.monsters.wavecooldown", 0);
            if (dice.chance(0.05)) {
                // The drawn player may have no tarrow at the moment; then nobody is offered a
                // find.
                auto finder = Tarrows->getTarrow(dice.pick({"player1", "player2"}));
                std::string find = dice.pick({"gadget", "powercore"});
                if (finder) Level->stage->queueChoice(find, finder->teamId, finder->playerId);
            }
            if (dice.chance(0.02)) Data->apply("team1.kolv.health", 0);
            if (dice.chance(0.02)) {
                Data->apply("team1.lastreliccarrier.playerid", "player1");
                Data->apply("team1.inventory.relic", 1);
            }
        }
        // Starts with a random machine and wraps around: first = 2 gives 2, 0, 1. The others keep
        // running while one looks for its way home.
        for (int first = dice.whole(0, 2), i = 0; i < 3; ++i) {
            size_t who = size_t(first + i) % 3;
            CAPTURE(who);
            if (party[who].isQuitting()) continue;
            party[who].letGo();
            bool isHome = party[who].findsHome(dice);
            CHECK_MESSAGE(isHome, StageManager->currentStage->name(), " with the focus at ",
                          party[who].focus());
        }
        // Random keys may host or join in vain, so just these two messages are taken out of the
        // list. Other errors stay in it.
        for (auto& player : party.players)
            for (auto expected : {"hosting failed: the port is taken", "nobody answers"})
                std::erase(player->errors, expected);
    }
}
