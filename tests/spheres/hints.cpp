// Hints for the second Tarrow, the sphere shooter: when each appears, and when its player has followed it.
#include "content/tarrow/tarrow2/BallExplodeArea.h"
#include "content/tutorials/Tutorial.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Label.h"
#include "tests/spheres/Range.h"

namespace {
// A range with one hint in it. The name picks the scene, so "Split" loads Tarrow2SplitTutorial,
// and the tests ask the hint directly instead of waiting for it to show.
struct Lesson : Range {
    Tutorial* hint;
    explicit Lesson(const std::string& name) {
        hint = makeScene<Tutorial>("content/tarrow/tarrow2/tutorial/Tarrow2" + name + "Tutorial");
        REQUIRE(hint);
        // The hint gets its parent and its Tarrow before it joins the tree, so it has both from
        // its first step on.
        hint->tutorialParent = tarrow;
        hint->tarrow = tarrow;
        root()->add(hint);
        for (auto label : {"LabelDesc1", "LabelDesc2"}) CHECK(hint->descendant<Label>(label)->text() != "");
    }
    bool comes() { return hint->processTrigger(STEP); }
    bool isUnderstood() {
        // Runs the check by hand for one step and then reads the flag that it leaves.
        hint->processConfirm(STEP);
        return hint->confirmed;
    }
    void scatterOre() {
        // Four pieces at -9, -3, 3 and 9, a little above the Tarrow.
        for (int i = 0; i < 4; ++i) spawn("iron", at() + Vec2(i * 6 - 9, -20));
        steps(3);
    }
};
} // namespace

TEST_CASE("each hint appears once it is useful, and counts as understood once the player has done it") {
    SUBCASE("hints about bundles") {
        for (std::string name : {"Bundle", "Guidance"}) {
            INFO(name);
            Lesson lesson(name);
            CHECK(!lesson.comes());
            lesson.scatterOre();
            // Ore nearby is enough for the hint about bundles, but the one about guidance also
            // waits for its upgrade, set in the next line.
            CHECK(lesson.comes() == (name == "Bundle"));
            lesson.set("bundleguide", true);
            CHECK(lesson.comes());
            CHECK(!lesson.isUnderstood());
            // Does what the hint asks for: takes a load and sends it off.
            lesson.tarrow->attachCarry(lesson.tarrow->carryables[0]);
            lesson.tarrow->ballHit();
            lesson.steps(2);
            CHECK(lesson.isUnderstood());
        }
    }
    SUBCASE("hints about spheres in flight") {
        // Three games exist at once, so each has to be entered again before anything in it is
        // used.
        Lesson reflect("Reflect"), split("Split"), explode("Explode");
        for (Lesson* lesson : {&reflect, &split, &explode}) {
            lesson->enter();
            CHECK(!lesson->comes());
            lesson->shoot({1, 0});
            CHECK(lesson->comes());
            CHECK(!lesson->isUnderstood());
        }
        reflect.enter();
        // Sets the trace that a used disc leaves, a running cooldown, without playing it through.
        // The other two hints get theirs in the same way: a sphere of the second generation and a
        // sphere counted by the implosion.
        reflect.tarrow->ballActionCooldown = 3;
        CHECK(reflect.isUnderstood());
        split.enter();
        spheresOf(*split.tarrow)[0]->generation = 2;
        CHECK(split.isUnderstood());
        explode.enter();
        explode.tarrow->ballExplodeArea->countSphere();
        CHECK(explode.isUnderstood());
    }
}
