// What was found and brought home: who chooses, when, and what comes of it.
#include "content/drop/DropTarget.h"
#include "content/map/drops/Drops.h"
#include "content/tarrow/Tarrow.h"
#include "engine/core/Text.h"
#include "engine/ui/Button.h"
#include "game/Tarrows.h"
#include "stages/level/GadgetChoice.h"
#include "stages/level/GadgetChoicePopup.h"
#include "stages/level/OfferQueue.h"
#include "tests/level/Night.h"

namespace {
LevelStage& level() { return *as<LevelStage>(Level->stage); }
OfferQueue& queue() { return *level().child<OfferQueue>("OfferQueue"); }

template <class T> std::vector<T*> all(Node* from) {
    std::vector<T*> found;
    auto look = [&](auto& look, Node* node) -> void {
        if (T* it = as<T>(node)) found.push_back(it);
        for (auto& child : node->children()) look(look, child.get());
    };
    look(look, from);
    return found;
}
GadgetChoicePopup* popup() {
    auto open = all<GadgetChoicePopup>(tree().root());
    std::erase_if(open, [](auto popup) { return !popup->isIn; });
    return open.empty() ? nullptr : open[0];
}
Ids offered() {
    Ids ids;
    if (auto shown = popup())
        for (auto panel : all<GadgetChoice>(shown)) ids.push_back(panel->gadgetId);
    return ids;
}
void find(const char* type, const char* player = "player1") { level().queueChoice(type, "team1", player); }

struct Home : Night {
    Home() {
        start();
        seconds(3);
    }
};
} // namespace

TEST_CASE("one direction, one press: the game waits, and the supplement works at once") {
    Home run;
    find("powercore");
    run.seconds(0.3);
    REQUIRE(popup());
    CHECK(GameWorld->paused);
    Ids ids = offered();
    REQUIRE(ids.size() == 3);
    CHECK(ids[2] == SHRED);
    run.tap("ui_accept"); // too early: that was meant for the mine
    run.seconds(0.7);
    REQUIRE(popup());
    run.tap("ui_right");
    run.steps(3);
    run.tap("ui_accept");
    run.seconds(0.5);
    CHECK_FALSE(popup());
    CHECK_FALSE(GameWorld->paused);
    CHECK(holds(GameWorld->boughtUpgrades, ids[1]));
    CHECK(GameWorld->upgrades.find(ids[1]));
    CHECK(GameWorld->runStats["team1.powercores_chosen"] == 1);
}

TEST_CASE("sand instead: two pieces, whatever is pressed how often") {
    Home run;
    find("powercore");
    run.seconds(1);
    for (int i = 0; i < 2; ++i) run.tap("ui_right"), run.steps(2);
    size_t before = Level->drops->get_all_drops().size();
    for (int i = 0; i < 5; ++i) run.tap("ui_accept"), run.steps(1);
    CHECK(Level->drops->get_all_drops().size() == before + SAND);
    CHECK(GameWorld->runStats["team1.powercores_shredded"] == 1);
}

TEST_CASE("one find after the other, and none once the run is decided") {
    Home run;
    for (int i = 0; i < 3; ++i) find("powercore");
    for (int i = 0; i < 2; ++i) {
        run.seconds(1.1);
        REQUIRE(popup());
        run.tap("ui_accept");
        run.steps(2);
        CHECK_FALSE(popup());
        run.seconds(0.4);
        CHECK_FALSE(popup());
    }
    CHECK(queue().serialize().get("finds").list().size() == 1);
    GameWorld->won = true;
    run.seconds(1);
    CHECK_FALSE(popup());
    GameWorld->won = false;
}
