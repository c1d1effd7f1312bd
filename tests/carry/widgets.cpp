// Small parts that many scenes use.
#include "content/shared/LightLineOfSight.h"
#include "content/shared/Overlay.h"
#include "content/shared/PathProbe.h"
#include "content/shared/SplitLabel.h"
#include "content/shared/TarrowInUi.h"
#include "content/shared/Usable.h"
#include "content/shared/difficulty/DifficultyBadge.h"
#include "content/tarrow/Tarrow.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/Services.h"
#include "systems/audio/AmbienceFade.h"
#include "tests/Game.h"

namespace {
struct Widgets : Game {
    Widgets() { makeServices(*this); }
    template <class T> T* put(T* node) { return root()->add(node); }
};
struct Lever : Node2D, UsedByTarrows {
    NODE(Lever, Node2D)
public:
    Weak<Tarrow> friendOfIt;
    int pulls = 0;
    bool canFocusUse(Tarrow* tarrow) override { return tarrow == friendOfIt && pulls < 2; }
    // Gives true each time, as the count is at least 1 after the increment. The limit of two pulls
    // lies in canFocusUse alone, so Usable has to ask that first.
    bool useHit(Tarrow*) override { return ++pulls; }
    bool useHold(Tarrow*) override { return false; }
};
REGISTER(Lever, c) {}
} // namespace

TEST_CASE("a usable thing is highlighted only while the Tarrow beside it may use it") {
    Widgets game;
    auto lever = make<Lever>();
    auto usable = lever->add(make<Usable>());
    game.put(lever);
    auto one = game.put(make<Tarrow>()), other = game.put(make<Tarrow>());
    lever->friendOfIt = one;
    CHECK(lever->markedNode<Usable>("usable") == usable);
    // Even the right Tarrow can't use the lever before it has the focus.
    CHECK(!usable->useHit(one));
    usable->focusUse(other);
    CHECK(!usable->focussed);
    usable->focusUse(one);
    CHECK(lever->tint() != Colour::WHITE);
    CHECK(usable->useHit(one));
    CHECK(!usable->useHold(one));
    CHECK(usable->useHit(one));
    CHECK(lever->tint() == Colour::WHITE); // a lever that is worn out no longer shines
    CHECK(!usable->useHit(one));
    // The Tarrow is deleted while the Usable may still refer to it, and updateFocus must cope with
    // that.
    one->freeNow();
    usable->updateFocus();
    CHECK(lever->pulls == 2);
}

TEST_CASE("an overlay fades in and out, and comes back if it is shown again while it fades") {
    Widgets game;
    auto overlay = game.put(makeScene<Overlay>("content/shared/Overlay"));
    CHECK(!overlay->isVisible());
    overlay->showOverlay();
    game.seconds(0.4);
    CHECK(overlay->colour.a > 0.7);
    overlay->hideOverlay();
    game.seconds(0.1);
    // The fade-out has run for 0.1 seconds here. If it went on beside the new fade-in, the overlay
    // would be hidden 0.4 seconds later, as at the end of this test.
    overlay->showOverlay();
    game.seconds(0.4);
    CHECK(overlay->isVisible());
    CHECK(overlay->colour.a > 0.7);
    overlay->hideOverlay();
    game.seconds(0.4);
    CHECK(!overlay->isVisible());
}

TEST_CASE("an ambient sound fades out from its current volume, and starts again softly") {
    Widgets game;
    auto wind = make<AmbienceFade>();
    wind->setStream("ambience_mine_grey");
    game.put(wind);
    wind->start();
    game.seconds(0.5);
    double half = wind->volume();
    // The sound starts at -40, as the last check shows, and has gained about 20 after half a
    // second.
    CHECK(half == doctest::Approx(-20).epsilon(0.1));
    wind->stop();
    game.seconds(0.1);
    CHECK(wind->volume() < half);
    // A fall of less than 2 in 0.1 seconds shows that the fade starts at the volume just reached,
    // without a jump.
    CHECK(wind->volume() > half - 2);
    game.seconds(4);
    CHECK(!wind->isPlaying());
    wind->start();
    CHECK(wind->isPlaying());
    CHECK(wind->volume() == -40);
}

TEST_CASE("badges count skulls, labels share a text, lights have names of their own, probes follow a path") {
    Widgets game;
    auto badge = game.put(makeScene<DifficultyBadge>("content/shared/difficulty/DifficultyBadge"));
    // Pictures without a texture are left out, so the size is the number of skulls on show.
    auto skulls = [&] {
        std::vector<Texture*> shown;
        for (auto& child : badge->children())
            if (auto picture = as<Picture>(child.get()); picture->picture())
                shown.push_back(picture->picture().get());
        return shown;
    };
    badge->setStage(-2);
    auto mild = skulls();
    CHECK(mild.size() == 1);
    badge->setStage(2);
    CHECK(skulls().size() == 2);
    CHECK(skulls()[0] != mild[0]);
    badge->setStage(7);
    // Stage 7 shows no more skulls than stage 2: the count stops at two.
    CHECK(skulls().size() == 2);

    auto hint = make<SplitLabel>();
    for (auto name : {"Label1", "Label2"}) hint->add(make<Label>())->setName(name);
    hint->locId = "Press|to dig";
    game.put(hint);
    CHECK(hint->child<Label>("Label1")->text() == "Press");
    CHECK(hint->child<Label>("Label2")->text() == "to dig");

    auto portrait = game.put(makeScene<TarrowInUi>("content/shared/TarrowInUi"));
    auto miner = makeScene<Tarrow>("content/tarrow/tarrow1/Tarrow1");
    portrait->setTarrow(miner);
    CHECK(portrait->descendant<AnimatedSprite>("Portrait")->frames() == miner->tarrowSprite->frames());
    // The miner was never put into the tree, which would have freed it, so the test does it.
    miner->free();

    auto one = game.put(make<LightLineOfSight>()), other = game.put(make<LightLineOfSight>());
    CHECK(one->lightName != other->lightName);

    auto path = make<Path>();
    path->curve = CurveShape::fromValue(List{List{-100, 0}, List{100, 0}});
    auto probe = path->add(make<PathProbe>());
    auto gun = path->add(make<Node2D>());
    probe->actor = gun;
    probe->rotationCenter = {0, 50};
    game.put(path);
    CHECK(probe->moveTo(0.9) == doctest::Approx(0.9));
    // moveBy returns how far it got: from 0.9 the path's end at 1 leaves 0.1 of the 0.3.
    CHECK(probe->moveBy(0.3) == doctest::Approx(0.1));
    probe->moveTo(0.5);
    // The probe moves its actor in a step. Halfway from x -100 to 100 is x 0, and the rotation
    // centre lies straight below at y 50, which makes the angle 0.
    game.steps(1);
    CHECK(gun->position() == Vec2(0, 0));
    CHECK(gun->rotation() == doctest::Approx(0)); // the gun is upright, right above the middle
    CHECK(probe->getPathLengthModifier() == doctest::Approx(1));
}
