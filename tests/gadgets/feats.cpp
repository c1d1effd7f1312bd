// Achievements for gadgets and points: none just below the threshold, and one as it is reached.
#include "content/gadgets/condenser/Condenser.h"
#include "content/gadgets/converter/Converter.h"
#include "systems/achievements/Achievements.h"
#include "tests/gadgets/Found.h"

namespace {
void watch(Found& hall, Node* thing, const char* id, const std::function<void()>& almost,
           const std::function<void()>& done) {
    CAPTURE(std::string(id));
    Achievements->clearCache();
    Achievements->add(thing, id);
    hall.steps(2);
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
        auto open = [&](int times) {
            while (times-- > 0)
                for (auto state : {Converter::State::OPENING, Converter::State::IDLE}) {
                    converter->state = state;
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
    watch(hall, node, "PRESTIGE_CHUNK", [&] { write("score", 199); }, [&] { write("score", 399); });
    watch(
        hall, node, "PRESTIGE_MULTIPLIER", [&] { write("multiplier", 9.9); },
        [&] { write("multiplier", 10); });
    auto win = [&](int score) {
        write("score", score);
        Data->apply("game.over", "");
        Data->apply("game.over", "won");
    };
    watch(hall, node, "PRESTIGE_WIN", [&] { win(999); }, [&] { win(1000); });
}
