// Hints for the third Tarrow, the jumper: when each appears, and when its player has followed it.
#include "content/map/drops/Drops.h"
#include "content/shared/Carryable.h"
#include "content/tarrow/tarrow3/CooldownManager.h"
#include "content/tutorials/Tutorial.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Label.h"
#include "tests/jumper/Course.h"

namespace {
// Puts the jumper into the situation that a hint is meant for and polls the hint by hand, then
// checks the star on the jumper's back. A Lesson loads one hint scene, ties it to the jumper of
// its Course, and leaves it to the case to change the jumper and ask comes() or isUnderstood().
// Both of these run the hint's confirm step first, so each question is also a frame for the hint.
const Rows HALL{"1111111111111111111111111111", "1..........................1",
                "1.............T............1", "1111111111111111111111111111"};
struct Lesson : Course {
    Tutorial* hint = nullptr;
    // The name is the middle of the scene's path: "Jump" loads Tarrow3JumpTutorial.
    explicit Lesson(const std::string& name) : Course(HALL) {
        hint = makeScene<Tutorial>("content/tarrow/tarrow3/tutorial/Tarrow3" + name + "Tutorial");
        REQUIRE(hint);
        // Both links are set before the hint joins the tree, so it already knows its jumper there.
        hint->tutorialParent = jumper;
        hint->tarrow = jumper;
        root()->add(hint);
        CHECK(hint->descendant<Label>("LabelDesc1")->text() != "");
        CHECK(hint->descendant<Label>("LabelDesc2")->text() != "");
    }
    // Asks the hint in each frame whether it appears, as its manager does.
    bool comes() {
        hint->processConfirm(STEP);
        return hint->processTrigger(STEP);
    }
    bool isUnderstood() {
        hint->processConfirm(STEP);
        return hint->confirmed;
    }
};
} // namespace

TEST_CASE("a jumper's hint appears when it is useful, and goes once its player has followed it") {
    SUBCASE("jumping") {
        Lesson lesson("Jump");
        lesson.jumper->setPosition({0, 100});
        CHECK(!lesson.comes());
        // One iron is all that changes between the two checks, so it must be what calls the hint.
        Data->apply("team1.inventory.iron", 1);
        CHECK(lesson.comes());
        CHECK(!lesson.isUnderstood());
        lesson.jumper->setPosition({90, 100});
        CHECK(lesson.comes());
        lesson.jumper->setPosition(lesson.trial->firstPlace());
        // Half a second lets the jumper settle at its start, so the press is a real jump.
        lesson.seconds(0.5);
        lesson.press("tarrow3_jump");
        lesson.steps(2);
        CHECK(lesson.isUnderstood());
    }
    SUBCASE("throwing") {
        struct Case {
            const char *name, *cooldown;
        };
        for (auto& [name, cooldown] :
             {Case{"Mining", "kunai"}, {"Rope", "rope"}, {"Shuriken", "kunai_special"}}) {
            INFO(std::string(name));
            Lesson lesson(name);
            lesson.jumper->setPosition({0, 20});
            lesson.steps(1);
            // The step before may have moved the jumper, so it is put back. No step follows, and
            // what is set by hand stays as it is.
            lesson.jumper->setPosition({0, 20});
            lesson.jumper->isInsideKolv = true;
            CHECK(!lesson.comes());
            lesson.jumper->isInsideKolv = false;
            lesson.jumper->setPosition({0, 201});
            // The hint for the shuriken also waits for the property that is set next; the other
            // two appear without it.
            CHECK(lesson.comes() == (std::string(name) != "Shuriken"));
            lesson.set("tarrow3.hasshuriken", true);
            CHECK(lesson.comes());
            CHECK(!lesson.isUnderstood());
            // A running cooldown is what the hint takes as a throw, so nothing has to be thrown.
            lesson.jumper->cooldownManager->setCooldown(cooldown, 1);
            CHECK(lesson.isUnderstood());
        }
    }
    SUBCASE("carrying") {
        Lesson ore("Carry");
        auto drop = Level->drops->networkSpawn({.type = "iron", .position = ore.place()});
        CHECK(!ore.comes());
        ore.jumper->attachCarry(drop);
        ore.steps(1);
        CHECK(ore.comes());
        CHECK(!ore.isUnderstood());
        ore.jumper->dropCarry(drop);
        CHECK(ore.isUnderstood());
    }
    SUBCASE("picking up a find") {
        Lesson find("GadgetPickup");
        CHECK(!find.comes());
        auto gadget = Level->drops->networkSpawn({.type = "gadget", .position = find.place()});
        find.steps(3);
        CHECK(find.comes());
        CHECK(!find.isUnderstood());
        find.jumper->attachCarry(gadget);
        CHECK(find.isUnderstood());
    }
}

TEST_CASE("the big star is shown on the jumper's back while it is ready, and ticks as the jumper runs") {
    Course course(HALL);
    auto star = course.jumper->descendant<AnimatedSprite>("SpecialKunaiStar");
    CHECK(!star->isVisible());
    course.set("tarrow3.hasshuriken", true);
    course.steps(1);
    CHECK(star->isVisible());
    for (auto action : {"ui_left", "tarrow3_jump", "ui_right"}) {
        course.press(action);
        for (int step = 0; step < 40; ++step) {
            course.steps(1);
            // Compared after each step, because the star must never lag behind the jumper's sprite
            // by a frame.
            CHECK(star->animation() == course.look());
            CHECK(star->shownFrame() == course.jumper->tarrowSprite->shownFrame());
        }
        if (std::string(action) != "tarrow3_jump") CHECK(course.plays("MoveShurikenSound"));
        course.release(action);
        course.seconds(0.5);
    }
    course.jumper->cooldownManager->setCooldown("kunai_special", 1);
    // The cooldown lasts one second: the star is still hidden at 0.9 and is back at 1.1.
    course.seconds(0.9);
    CHECK(!star->isVisible());
    course.seconds(0.2);
    CHECK(star->isVisible());
}
