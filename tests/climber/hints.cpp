// The climber's hints: when each appears, and when its player has followed it.
#include "content/map/drops/Drops.h"
#include "content/shared/Carryable.h"
#include "content/tarrow/tarrow3/CooldownManager.h"
#include "content/tutorials/Tutorial.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Label.h"
#include "tests/climber/Course.h"

namespace {
// One open row more than the climber's own, and long enough to run both ways for 40 steps.
const Rows HALL{"1111111111111111111111111111", "1..........................1",
                "1.............T............1", "1111111111111111111111111111"};
// Puts one hint into a course without its manager. The name is only the middle part of the
// scene's: "Jump" loads Tarrow3JumpTutorial. The climber is entered as both parent and tarrow
// before the hint joins the tree.
struct Lesson : Course {
    Tutorial* hint = nullptr;
    explicit Lesson(const std::string& name) : Course(HALL) {
        hint = makeScene<Tutorial>("content/tarrow/tarrow3/tutorial/Tarrow3" + name + "Tutorial");
        REQUIRE(hint);
        hint->tutorialParent = climber;
        hint->tarrow = climber;
        root()->add(hint);
        CHECK(hint->descendant<Label>("LabelDesc1")->text() != "");
        CHECK(hint->descendant<Label>("LabelDesc2")->text() != "");
    }
    // Asks the hint in each frame whether it appears, as its manager does.
    bool comes() {
        // The confirmation is processed before the trigger, so asking whether a hint comes can
        // also mark it as confirmed.
        hint->processConfirm(STEP);
        return hint->processTrigger(STEP);
    }
    // Leaves the trigger alone and reads the flag that processConfirm has set, so it can be asked
    // right after the player's action.
    bool isUnderstood() {
        hint->processConfirm(STEP);
        return hint->confirmed;
    }
};
} // namespace

TEST_CASE("a climber's hint appears when it is useful, and goes once its player has followed it") {
    SUBCASE("jumping") {
        Lesson lesson("Jump");
        lesson.climber->setPosition({0, 100});
        CHECK(!lesson.comes());
        // The place is the same as in the check before, so the iron in the team's inventory alone
        // makes the hint appear.
        Data->apply("team1.inventory.iron", 1);
        CHECK(lesson.comes());
        CHECK(!lesson.isUnderstood());
        lesson.climber->setPosition({90, 100});
        CHECK(lesson.comes());
        lesson.climber->setPosition(lesson.trial->firstPlace());
        // Gives the climber time to come to rest on the floor, so that the press is a jump from
        // the ground.
        lesson.seconds(0.5);
        lesson.press("tarrow3_jump");
        lesson.steps(2);
        CHECK(lesson.isUnderstood());
    }
    SUBCASE("throwing") {
        struct Case {
            const char *name, *cooldown;
        };
        // Pairs each hint with the cooldown that its throw would start. Setting that cooldown by
        // hand stands in for the throw.
        for (auto& [name, cooldown] :
             {Case{"Mining", "kunai"}, {"Rope", "rope"}, {"Shuriken", "kunai_special"}}) {
            INFO(std::string(name));
            Lesson lesson(name);
            lesson.climber->setPosition({0, 20});
            lesson.steps(1);
            // The step in between has moved the climber, so it is put back to have the exact place
            // when the hint is asked.
            lesson.climber->setPosition({0, 20});
            lesson.climber->isInsideKolv = true;
            CHECK(!lesson.comes());
            lesson.climber->isInsideKolv = false;
            lesson.climber->setPosition({0, 201});
            // Outside and at y = 201 the hints for mining and the rope come at once. The one for
            // the shuriken still waits until the climber has it, which the next lines set.
            CHECK(lesson.comes() == (std::string(name) != "Shuriken"));
            lesson.set("tarrow3.hasshuriken", true);
            CHECK(lesson.comes());
            CHECK(!lesson.isUnderstood());
            lesson.climber->cooldownManager->setCooldown(cooldown, 1);
            CHECK(lesson.isUnderstood());
        }
    }
    SUBCASE("carrying") {
        Lesson ore("Carry");
        auto drop = Level->drops->networkSpawn({.type = "iron", .position = ore.place()});
        // A load that merely lies at the climber's place does not call for this hint; it has to be
        // attached first.
        CHECK(!ore.comes());
        ore.climber->attachCarry(drop);
        ore.steps(1);
        CHECK(ore.comes());
        CHECK(!ore.isUnderstood());
        ore.climber->dropCarry(drop);
        CHECK(ore.isUnderstood());
    }
    SUBCASE("picking up a find") {
        Lesson find("GadgetPickup");
        CHECK(!find.comes());
        auto gadget = Level->drops->networkSpawn({.type = "gadget", .position = find.place()});
        // The climber needs a few steps to notice the find. Unlike the hint for carrying, this one
        // comes before anything is attached, and attaching confirms it.
        find.steps(3);
        CHECK(find.comes());
        CHECK(!find.isUnderstood());
        find.climber->attachCarry(gadget);
        CHECK(find.isUnderstood());
    }
}

TEST_CASE("the big star is shown on the climber's back while it is ready, and ticks as the climber runs") {
    Course course(HALL);
    auto star = course.climber->descendant<AnimatedSprite>("SpecialKunaiStar");
    CHECK(!star->isVisible());
    course.set("tarrow3.hasshuriken", true);
    course.steps(1);
    CHECK(star->isVisible());
    for (auto action : {"ui_left", "tarrow3_jump", "ui_right"}) {
        course.press(action);
        for (int step = 0; step < 40; ++step) {
            course.steps(1);
            // Animation and frame are compared in every step, as a star that lagged by one picture
            // would come loose from the back.
            CHECK(star->animation() == course.look());
            CHECK(star->shownFrame() == course.climber->tarrowSprite->shownFrame());
        }
        // The ticking is asked for only while running, not in the jump.
        if (std::string(action) != "tarrow3_jump") CHECK(course.plays("MoveShurikenSound"));
        course.release(action);
        course.seconds(0.5);
    }
    course.climber->cooldownManager->setCooldown("kunai_special", 1);
    // The cooldown lasts one second: after 0.9 s the star is still hidden, after 1.1 s it is back.
    course.seconds(0.9);
    CHECK(!star->isVisible());
    course.seconds(0.2);
    CHECK(star->isVisible());
}
