// Achievements for gadgets and points: none just below the threshold, and one as it is reached.
#include "content/gadgets/condenser/Condenser.h"
#include "content/gadgets/converter/Converter.h"
#include "systems/achievements/Achievements.h"
#include "systems/data/Data.h"
#include "tests/gadgets/Found.h"
#include "tests/level/Night.h"

namespace {
// Checks one achievement on both sides of its threshold: isOpen must still hold after almost, and
// must no longer hold after done. The state that almost leaves behind is kept, so done adds to it:
// 9 units and then 1 make 10.
void watch(Found& hall, Node* thing, const char* id, const std::function<void()>& almost,
           const std::function<void()>& done) {
    CAPTURE(std::string(id));
    Achievements->clearCache();
    Achievements->add(thing, id);
    hall.steps(2);
    // After the steps, machine 0 is chosen again, because Achievements and Data are read through
    // the current machine.
    hall.on(0);
    almost();
    hall.steps(2);
    hall.on(0);
    CHECK(Achievements->isOpen(id));
    done();
    hall.steps(2);
    hall.on(0);
    CHECK_FALSE(Achievements->isOpen(id));
}
} // namespace

// Each condenser gives 5 units, and the test below shows that 9 are too few and 10 are enough. So
// neither condenser could bring the achievement alone.
TEST_CASE("what two gadgets of a team do counts toward one achievement") {
    Found hall("condenser");
    auto first = hall.at<Condenser>(0);
    auto second = makeScene<Condenser>("content/gadgets/condenser/Condenser");
    second->teamId = "team1";
    first->parent()->add(second);
    Achievements->clearCache();
    for (Condenser* each : {first, second}) {
        Achievements->add(each, "CONDENSER_USE");
        each->resourceCount = 5;
    }
    hall.steps(2);
    hall.on(0);
    // Full condensers don't count yet. The uses are counted when resourceCount falls, here from 5
    // to 0 in both.
    CHECK(Achievements->isOpen("CONDENSER_USE"));
    for (Condenser* each : {first, second}) each->resourceCount = 0;
    hall.steps(2);
    hall.on(0);
    CHECK_FALSE(Achievements->isOpen("CONDENSER_USE"));
}

TEST_CASE("gadgets that are used often enough, and high scores, bring achievements") {
    {
        Found hall("condenser");
        auto condenser = hall.at<Condenser>(0);
        // The step lets the achievement see the full condenser before it is emptied. The fall to 0
        // is noticed only in the steps that watch runs afterwards.
        auto take = [&](int units) {
            condenser->resourceCount = uint8_t(units);
            hall.steps(1);
            hall.on(0);
            condenser->resourceCount = 0;
        };
        watch(hall, condenser, "CONDENSER_USE", [&] { take(9); }, [&] { take(1); });
    }
    {
        Found hall("converter");
        auto converter = hall.at<Converter>(0);
        // Each round goes to OPENING and back to IDLE, so a round is one use: 9 rounds and then 1
        // make 10.
        auto open = [&](int times) {
            while (times-- > 0)
                for (auto state : {Converter::State::OPENING, Converter::State::IDLE}) {
                    converter->state = state;
                    // Without a step after each state, IDLE would overwrite OPENING before the
                    // achievement could notice it.
                    hall.steps(1);
                    hall.on(0);
                }
        };
        watch(hall, converter, "CONVERTER_USE", [&] { open(9); }, [&] { open(1); });
    }
    Found hall("condenser");
    auto node = hall.at<Condenser>(0); // any gadget will do, as these achievements don't depend on it
    auto write = [](const char* key, const Value& value) {
        Data->apply(std::string("team1.prestige.") + key, value);
    };
    write("score", 0);
    // From 0 the score first rises by 199, and then by 200, from 199 to 399.
    watch(hall, node, "PRESTIGE_CHUNK", [&] { write("score", 199); }, [&] { write("score", 399); });
    watch(
        hall, node, "PRESTIGE_MULTIPLIER", [&] { write("multiplier", 9.9); },
        [&] { write("multiplier", 10); });
    auto win = [&](int score) {
        // The score must be there before the game is marked as won, as it is the score at that
        // moment that decides.
        write("score", score);
        Data->apply("game.over", "");
        Data->apply("game.over", "won");
    };
    watch(hall, node, "PRESTIGE_WIN", [&] { win(999); }, [&] { win(1000); });
}

TEST_CASE("the final wave brings new uses of an ability, even if it begins during another wave") {
    // Each entry holds the gadget, the key of the uses that are left, and the key of the uses that
    // a wave grants. The last key is named differently for the orchard.
    for (auto [gadget, left, each] :
         {std::tuple{"repellent", ".repellent.remainingbattleuses", ".repellent.battleuses"},
          {"orchard", ".orchard.remainingbattleuses", ".orchard.battleabilityuses"}}) {
        CAPTURE(std::string(gadget));
        Night night;
        // This has to be set before start(), so that the run begins with this gadget as the
        // primary one.
        night.spoil = [&](LevelStartData& data) { data.loadout->kolvs[0]->primaryGadgetId = gadget; };
        night.start();
        night.seconds(4);
        auto set = [](std::string_view key, const Value& value) { Data->apply("team1", key, value); };
        set(".kolv.maxhealth", 1e6), set(".kolv.health", 1e6), set(each, 2);
        GameWorld->runStarted = true;
        set(".monsters.wavecooldown", 0.01);
        night.seconds(3);
        // This shows that the ordinary wave has granted its 2 uses. They are then set to 0, so a 2
        // at the end can only come from a second grant.
        REQUIRE(Data->whole("team1", left) == 2);
        set(left, 0); // used up
        set(".inventory.relic", 1);
        night.seconds(5);
        CHECK(Data->whole("team1", left) == 2);
    }
}
