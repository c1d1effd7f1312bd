// Events, such as a guest who leaves, come in the middle of longer actions, such as a fight. Afterwards all
// players must be able to play on, or to leave the panel at the end of the run. Each action meets only one
// event, and is done by the host or the client in turn; EVERY=1 tries all pairs with both.
#include "content/caves/Cave.h"
#include "content/gadgets/PrimaryGadget.h"
#include "content/kolv/Kolv.h"
#include "content/kolv/station/KolvStation.h"
#include "content/map/drops/Drops.h"
#include "content/monster/waves/Monsters.h"
#include "content/shared/SharedUse.h"
#include "content/view/CameraMineViewInputProcessor.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "game/RunStage.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "systems/input/InputSystem.h"
#include "systems/options/Options.h"
#include "tests/hunt/Hunt.h"
#include "tests/modes/EndPanels.h"

namespace {
// A session with a host, machine 0, and a guest, machine 1; `actor` says which of them does the
// deeds. Indexing a run makes that machine current, and globals such as Level, GameWorld and
// Network then belong to it. Code that uses them must therefore index first, and again after
// `seconds`, which runs the machines.
struct Run : Hunt {
    explicit Run(size_t actor)
        : Hunt(0, withMeeting(),
               [](LevelStartData& data) {
                   GameWorld->grantContent();
                   data.loadout->saveTarrowsToTemplates();
                   playAs(data, "tarrow1", 12);
                   for (size_t seat : {1, 2}) data.loadout->tarrows[seat]->peerId = 0;
               }),
          actor(actor), player("player" + std::to_string(actor + 1)) {
        road->weather = {.delay = 0.1, .loss = 0.02};
        come();
        (*this)[0];
        GameWorld->serverAddUpgrade(player + ".tarrowonewayteleporter", "team1");
        // Both machines get the pad and the cave by hand, at the same tile, so that the deeds with
        // a pad or a cave work for either actor.
        for (size_t machine : {0, 1}) {
            (*this)[machine];
            input().connectPad(0, "pad");
            auto cave = makeScene<Cave>(Cave::sceneOf("helmet"));
            cave->updateUsedTileCoords();
            Level->map->addLandmark({3, 3}, cave);
        }
        seconds(0.5);
    }
    // Leaves `machine` current as a side effect; `sit` relies on this when it asks Level for the
    // station right afterwards.
    Tarrow* tarrow(size_t machine) { return (*this)[machine], Tarrows->local.first(); }
    void sit() {
        Tarrow* own = tarrow(actor);
        Level->getKolv("team1")->stations[0]->useHit(own);
        seconds(1);
    }
    void tap(const char* action, int device = 0) { (*this)[actor].tap(action, device), seconds(0.4); }
    void apply(const char* key, const Value& value) { (*this)[0], Data->apply(key, value); }
    void find(const char* type) { (*this)[0], Level->stage->queueChoice(type, "team1", player), seconds(1); }

    // Holds three directions in turn and takes the farthest shift, since a wall may block some of
    // them. The pointer is weak because the tarrow can vanish while time passes. A shift of 6 or
    // less does not count as moving.
    bool moves(size_t machine) {
        Weak<Tarrow> own = tarrow(machine);
        double farthest = 0;
        for (auto way : {"ui_down", "ui_left", "ui_right"}) {
            if (!own) return false;
            Vec2 before = own->globalPosition();
            (*this)[machine].press(way), seconds(0.4);
            (*this)[machine].release(way);
            if (own) farthest = std::max(farthest, own->globalPosition().distanceTo(before));
        }
        return farthest > 6;
    }
    // Presses keys as a player does who wants to go on. Returns what still blocks the way.
    std::string goOn(size_t machine) {
        // The fixed seed repeats the same choice of keys, so a failure can be reproduced.
        Random dice{1};
        for (int patience = 80; patience > 0; --patience) {
            (*this)[machine];
            if (StageManager->isInTitle() || StageManager->isInLoadout()) return "";
            // The level is asked for first, so that `gameover` counts only while a level is the
            // current stage.
            bool isOver = StageManager->isInLevel() && GameWorld->gameover;
            if (isOver && endPanels() > 1) return "the end has come twice";
            if (!isOver && StageManager->isInLevel() && moves(machine)) return "";
            // During a run these keys lead out of panels; after its end the others lead through
            // the last panel. Keys listed twice are likelier to be picked.
            static const std::vector<std::string> OUT{"ui_cancel", "ui_cancel", "escape", "ui_accept"},
                ON{"ui_accept", "ui_accept", "ui_left", "ui_right", "ui_down"};
            // While the player looks around, this processor is the last child and gets the keys,
            // so `ui_cancel` is sent until it is gone.
            bool looksAround = as<CameraMineViewInputProcessor>(InputSystem->getLastChild());
            (*this)[machine].tap(looksAround ? "ui_cancel" : dice.pick(isOver ? ON : OUT));
            seconds(0.7);
        }
        (*this)[machine];
        Node* keys = InputSystem->getLastChild();
        return StageManager->currentStage->name() + ", keys go to " + (keys ? keys->name() : "nobody");
    }

    const size_t actor;
    const std::string player;
};

using Deed = std::pair<const char*, std::function<void(Run&)>>;
// Each deed stops halfway on purpose: panels stay open, and keys may stay pressed, so that the
// event strikes in the middle of the action.
const std::vector<Deed> THINGS{
    {"a find", [](Run& run) { run.find("gadget"); }},
    {"a power core", [](Run& run) { run.find("powercore"); }},
    {"upgrades", [](Run& run) { run.sit(), run.tap("kolv_upgrades"); }},
    {"a fight",
     [](Run& run) {
         // `apply` leaves the host current, and the monster is spawned there. The actor then
         // presses fire and keeps holding it until `meet` lets go.
         run.sit(), run.tap("kolv_battle");
         run.apply("team1.monsters.wavepresent", true);
         Monsters::of("team1")->networkSpawnMonster("walker", "left");
         run[run.actor].press("kolv1_fire"), run.seconds(1);
     }},
    {"the relic in tow",
     [](Run& run) {
         // The place is read on the actor's machine before the host becomes current to spawn the
         // relic.
         Vec2 place = run.tarrow(run.actor)->globalPosition() + Vec2(0, 10);
         run[0], Level->drops->networkSpawn({.type = "relic", .position = place, .carriers = {run.player}});
         run.seconds(1.5);
     }},
    {"the last wave", [](Run& run) { run.apply("team1.inventory.relic", 1), run.seconds(3); }},
    {"a teleport",
     [](Run& run) {
         run.tarrow(run.actor)->teleport(Level->map->getTilePos({0, 8})), run.seconds(1);
         run[run.actor].press("tarrow_gadget1"), run.seconds(0.7);
     }},
    {"a cave",
     [](Run& run) {
         Tarrow* own = run.tarrow(run.actor);
         tree().each<Cave>("cave", [&](Cave& cave) { as<SharedUse>(&cave)->use(own); });
         run.seconds(0.5);
     }},
    {"an overcharge",
     [](Run& run) {
         run[0], Level->getKolv("team1")->descendant<PrimaryGadget>("ShieldBattery")->overchargeForAll();
         run.seconds(0.5);
     }},
    {"the options",
     [](Run& run) { run.tap("escape"), run.tap("ui_down"), run.tap("ui_down"), run.tap("ui_accept"); }},
    {"the end", [](Run& run) { run.apply("team1.kolv.health", 0), run.seconds(3); }},
    {"the panel of the end", [](Run& run) { run.apply("team1.kolv.health", 0), run.seconds(12); }},
    {"the panel of a win",
     [](Run& run) {
         // "the last wave" sets the same relic value. Here one `team1.hostile` is dropped from the
         // limits first, so that the run ends in a win instead.
         run[0], dropOne(GameWorld->upgradeLimits, "team1.hostile");
         run.apply("team1.inventory.relic", 1), run.seconds(9);
     }},
    {"the film of the mine",
     [](Run& run) {
         run.apply("team1.kolv.health", 0), run.seconds(12);
         run.tap("ui_up"), run.tap("ui_accept"), run.seconds(1);
     }},
};
const std::vector<Deed> EVENTS{
    {"Escape", [](Run& run) { run.tap("escape"); }},
    {"another language",
     [](Run& run) {
         // The wait after each change runs the machines, so the actor's has to be made current
         // again in each round.
         for (auto language : {"de_DE", "en_US"})
             run[run.actor], Options->transitionToLocale(language), run.seconds(1.5);
     }},
    {"a guest who leaves", [](Run& run) { run[1], Network->closeSession(); }},
    {"a pause", [](Run& run) { run[0].tap("pause"), run.seconds(0.5), run[0].tap("pause"); }},
    {"a pad that goes",
     [](Run& run) {
         run.tap("ui_down", 1);
         input().disconnectPad(0), run.seconds(1);
         run[run.actor], input().connectPad(0, "pad");
     }},
    {"a guest who comes", [](Run& run) { run.come(); }},
    {"a defeat", [](Run& run) { run.apply("team1.kolv.health", 0); }},
    {"a wave", [](Run& run) { run.apply("team1.monsters.wavecooldown", 0), run.seconds(3); }},
    {"the relic at home", [](Run& run) { run.apply("team1.inventory.relic", 1); }},
    {"the end of a wave",
     [](Run& run) {
         for (bool isThere : {true, false}) run.apply("team1.monsters.wavepresent", isThere), run.seconds(1);
     }},
    {"another run", [](Run& run) { run[0], Network->restartRun(), run.seconds(14); }},
};

// Plays one pair in a fresh run, so nothing carries over from the pair before. The captures name
// the pair when a check fails.
void meet(const Deed& thing, const Deed& event, size_t actor) {
    CAPTURE(std::string(thing.first));
    CAPTURE(std::string(event.first));
    CAPTURE(actor);
    Run run(actor);
    thing.second(run);
    event.second(run);
    run.seconds(1);
    // Some deeds leave these keys pressed; held any longer, they would mix with the keys that
    // `goOn` taps.
    for (auto key : {"kolv1_fire", "tarrow_gadget1"}) run[actor].release(key);
    // The size is read after the event, so a guest who has just come is tested as well.
    for (size_t machine = 0; machine < run.size(); ++machine) {
        CAPTURE(machine);
        CHECK(run.goOn(machine) == "");
    }
}
} // namespace

// Without EVERY each thing meets one event: thing 3, "a fight", meets event 3, "a pause", done by
// the guest since 3 % 2 is 1. Thing 11 starts again at event 0. A new row in either list therefore
// shifts later pairs. With EVERY set, to whatever value, all 14 * 11 * 2 = 308 combinations run.
TEST_CASE("players can go on after any event in the middle of a find, a fight or the end of a run") {
    bool all = getenv("EVERY");
    for (size_t thing = 0; thing < THINGS.size(); ++thing)
        for (size_t event = 0; event < EVENTS.size(); ++event)
            for (size_t actor : {0, 1})
                if (all || (event == thing % EVENTS.size() && actor == thing % 2))
                    meet(THINGS[thing], EVENTS[event], actor);
}
