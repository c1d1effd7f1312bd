// Presses anything at any time. SEED=7 RUNS=20 ./check found plays others; each line of error makes a run
// fail.
#include "content/kolv/Kolv.h"
#include "content/kolv/station/KolvStation.h"
#include "content/tarrow/Tarrow.h"
#include "engine/input/Input.h"
#include "engine/math/Random.h"
#include "engine/render/Window.h"
#include "engine/ui/Control.h"
#include "engine/ui/Surface.h"
#include "systems/input/InputSystem.h"
#include "game/Tarrows.h"
#include "stages/landing/LandingStage.h"
#include "tests/Trip.h"
#include "tests/level/Night.h"

namespace {
const std::vector<std::string> KEYS{
    "ui_up",         "ui_down",    "ui_left",       "ui_right",       "ui_select",      "ui_accept",
    "ui_cancel",     "escape",     "pause",         "tarrow1_pickup", "tarrow1_drop",   "kolv_battle",
    "kolv_upgrades", "kolv1_fire", "kolv_ability1", "kolv_ability2",  "tarrow_gadget1", "tarrow_gadget2"};
// A variable that is set but isn't a number counts as 0, as atoi has it.
int setting(const char* name, int otherwise) { return getenv(name) ? atoi(getenv(name)) : otherwise; }

// Whoever plays in this program gets a key, now and then a seat.
void act(Game& game, Random& dice, int device) {
    const std::string& key = dice.pick(KEYS);
    // Six times in ten a press, else a release, whatever was done before. So keys can stay held
    // over many rounds, and some are released that nobody pressed.
    dice.chance(0.6) ? game.press(key, device) : game.release(key, device);
    Kolv* kolv = StageManager->isInLevel() ? Level->getKolv("team1") : nullptr;
    // The checks for emptiness come before the dice, as there must be a station and a player to
    // pick. The roll is made only if the rest holds.
    if (kolv && !kolv->stations.empty() && !Tarrows->local.getAll().empty() && dice.chance(0.02))
        kolv->stations[0]->useHit(dice.pick(Tarrows->local.getAll()));
}
// The host's rules bring what else takes minutes.
void hurry(Random& dice) {
    // The rolls below are made once a round, and only inside a level. With at most 3000 rounds, a
    // chance of 0.003 comes to about 9 times and 0.0004 to about 1.2.
    if (!StageManager->isInLevel()) return;
    if (dice.chance(0.003)) Data->apply("team1.inventory.iron", dice.whole(0, 200));
    if (dice.chance(0.003)) Data->apply("team1.monsters.wavecooldown", 0);
    if (dice.chance(0.0004)) Data->apply("team1.kolv.health", 0);
    if (dice.chance(0.0003)) Data->apply("team1.inventory.relic", 1);
}
} // namespace

TEST_CASE("random keys at one screen: players leave, pads come and go") {
    // SEED=7 with RUNS=20 plays seeds 7 to 26; without them it is 1 to 3.
    for (int seed = setting("SEED", 1), end = seed + setting("RUNS", 3); seed < end; ++seed) {
        MESSAGE("seed " << seed);
        // The test's own choices all come from this one generator, so the order of the rolls is
        // part of a seed: a new roll anywhere changes those that follow it.
        Random dice{uint64_t(seed)};
        Night night;
        int players = dice.whole(1, 4), length = dice.whole(100, 3000);
        if (players > 1) Network->multiplayer_mode = OFFLINE_SPLITSCREEN;
        for (int device = 0; device < players; ++device) Lobby->simple_add(players > 1 ? device : -1);
        night.start();
        for (int i = 0; i < length && !night.isQuitting(); ++i) {
            act(night, dice, dice.whole(0, players - 1));
            hurry(dice);
            // The last player at the screen isn't removed, so there is somebody left to play.
            if (dice.chance(0.0025) && Tarrows->local.getCount() > 1)
                Lobby->remove(dice.pick(Tarrows->local.getAll())->deviceId, int(Tarrows->local.getCount()));
            if (dice.chance(0.003)) night.room<Window>().focusLost(), night.room<Window>().focusRegained();
            if (dice.chance(0.002))
                input().connectPad(dice.whole(0, 2), "pad"), input().disconnectPad(dice.whole(0, 2));
            night.steps(dice.whole(1, 12));
            if (StageManager->isInLanding()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        // Whoever wants to leave finds a way to the title.
        for (auto& key : KEYS)
            for (int device = 0; device < 4; ++device) night.release(key, device);
        int taps = 0;
        auto out = [&] { return night.isQuitting() || StageManager->isInTitle(); };
        for (; taps < 3000 && !out(); ++taps) {
            auto devices = Tarrows->local.getAll();
            // A lone player was added with device -1, which becomes 0 here, the device that act()
            // presses for it too.
            int device = devices.empty() ? 0 : std::max(0, dice.pick(devices)->deviceId);
            // ui_accept is listed twice so that it is picked more often than the others.
            night.tap(dice.pick({"ui_up", "ui_down", "ui_accept", "ui_accept", "escape", "ui_cancel"}), device);
            night.steps(12);
            if (StageManager->isInLanding()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        MESSAGE("out after " << taps);
        // FAIL_CHECK doesn't end the case, so the next seed is still played after a run that found
        // no way out.
        if (!out()) {
            auto stage = StageManager->currentStage;
            auto focused = Surface::of(stage).focused();
            FAIL_CHECK("no way out of " << (stage ? stage->treePath() : "nothing") << ", focus " << (focused ? focused->treePath() : "none")
                       << " leaf " << InputSystem->getLastChild(0)->name() << " paused " << GameWorld->paused << " over " << GameWorld->gameover);
        }
    }
}

