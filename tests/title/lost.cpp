// Whoever presses anything at all, on any screen, finds back to the title by Escape.
//   SEED=7 RUNS=20 build/check/test-title -tc="random*"
#include "content/kolv/Kolv.h"
#include "content/kolv/station/KolvStation.h"
#include "content/pause/PauseMenu.h"
#include "content/tarrow/Tarrow.h"
#include "engine/math/Random.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "stages/level/LevelStage.h"
#include "systems/data/Data.h"
#include "tests/title/Player.h"
#include <algorithm>

namespace {
struct Wanderer : Player {
    using Player::Player;

    void wait(int frames) {
        steps(frames);
        if (StageManager->isInLanding())
            std::this_thread::sleep_for(std::chrono::milliseconds(frames / 4 + 1));
    }
    void pressAnything(Random& dice) {
        static const std::vector<std::string> often{"ui_accept", "ui_up", "ui_down", "ui_left", "ui_right"};
        for (int count = 250; count > 0 && !isQuitting(); --count) {
            std::string action = dice.pick(dice.chance(0.6) ? often : all);
            int device = dice.whole(0, 1);
            if (!reaches(action, device)) continue;
            press(action, device);
            wait(dice.whole(1, 20));
            if (dice.chance(0.8)) release(action, device);
        }
        for (auto& action : all)
            for (int device : {0, 1})
                if (reaches(action, device)) release(action, device);
        steps(2);
    }
    bool isHome() const {
        if (!StageManager->isInTitle() || StageManager->isSwitchingStage()) return false;
        auto control = Surface::of(StageManager->currentStage).focused();
        return control && (control->parent()->name() == "MainMenuButtons" ||
                           control->parent()->name() == "AdditionalButtons");
    }
    // Escape closes whatever is open; the menu that it opens in the end leads out.
    bool findsHome(Random& dice) {
        for (int patience = 150; patience > 0 && !isHome(); --patience) {
            auto menu = tree().first<PauseMenu>("pauseMenu");
            auto leave = menu ? menu->descendant<Button>("ButtonBackToTitle") : nullptr;
            auto focused = menu ? Surface::of(menu).focused() : nullptr;
            bool isInMenu = focused && focused->parent() == leave->parent();
            // A find, a film or the end wants an answer, which may take a few tries.
            bool isAsked = StageManager->isInLevel() && patience % 2 == 0;
            tap(isInMenu  ? focused == leave ? "ui_accept" : "ui_down"
                : isAsked ? dice.pick({"ui_accept", "ui_up", "ui_down", "ui_left", "ui_right"})
                          : "escape");
            wait(isInMenu ? 10 : 40);
        }
        return isHome();
    }

private:
    static bool reaches(std::string_view action, int device) {
        return std::ranges::any_of(input().bindings(action),
                                   [=](const Binding& each) { return each.isPad() == (device > 0); });
    }
    const std::vector<std::string> all = input().actionNames();
};
int setting(const char* name, int otherwise) { return getenv(name) ? atoi(getenv(name)) : otherwise; }
} // namespace

TEST_CASE("random keys and pads lead to no screen without a way out") {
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
    for (int seed = setting("SEED", 1), end = seed + setting("RUNS", 2); seed < end; ++seed) {
        CAPTURE(seed);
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
            CAPTURE(StageManager->currentStage->name());
            CHECK((player.isQuitting() || player.findsHome(dice)));
            std::erase(player.errors, "hosting failed: the port is taken"); // by another program, maybe
        }
    }
}
