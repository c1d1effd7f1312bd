/*
 * Animates the mortar's barrel and throws out its empty shells; the grenade itself is not made
 * here. shoot() pushes the barrel parts back, and they stay there until reloadComplete() lets them
 * slide home. In a multi-shot a shell is thrown out at each shot and the hatch stays open in
 * between; otherwise the shell comes out only on reloading. Each moving part has a tween that is
 * stopped before a new one takes over.
 */
#include "content/weapons/artillery/MortarBarrel.h"
#include "content/weapons/Battlefield.h"
#include "content/weapons/artillery/MortarShellEmpty.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Scene.h"
#include "systems/data/Data.h"

REGISTER(MortarBarrel, c) {}

namespace {
struct Model {
    double recoil, length; // of the barrel, in pixels
};
constexpr Model MODELS[] = {{4, 16}, {7, 18}, {5, 19}, {6, 21}, {7, 23}, {4, 24}};
constexpr double TOP_FOOT_Y = -22;            // lower end of the barrel's upper part
constexpr double OPEN_HATCH_RADIANS = PI / 3; // the right hatch turns the other way
constexpr double OPENING_SECONDS = 0.2, EJECTION_DELAY_SECONDS = 0.02, CLOSING_SECONDS = 0.1;
constexpr Vec2 EJECTION_IMPULSE{200, 120};
} // namespace

void MortarBarrel::onBuilt() {
    top = child<Sprite>("Top");
    lower = child<Sprite>("Lower");
    base = child<Node2D>("Base");
    muzzle = child<Node2D>("SpawnPoint");
    leftSide.hatch = base->child<Sprite>("OpeningLeft");
    rightSide.hatch = base->child<Sprite>("OpeningRight");
    setBarrelSize(0);
}

void MortarBarrel::setBarrelSize(int64_t index) {
    size = int(clamp<int64_t>(index, 0, std::size(MODELS) - 1));
    top->setFrame(size);
    lower->setFrame(size);
    // Up is negative, so the smallest barrel has its muzzle at -22 - 16 = -38 and the longest at
    // -46.
    muzzle->setPosition({0, TOP_FOOT_Y - MODELS[size].length});
    base->setPosition({});
}
Vec2 MortarBarrel::getSpawnPoint() const { return muzzle->globalPosition(); }

// ---- a shot ----

void MortarBarrel::shoot(bool isMultiShot) {
    auto smoke = makeScene<Node2D>("content/weapons/artillery/effects/MortarMuzzleSmoke");
    smoke->setPosition(getSpawnPoint());
    smoke->setRotation(globalRotation());
    Battlefield::addEffect(smoke);

    double way = MODELS[size].recoil;
    if (sliding) sliding->kill();
    // The upper part jumps back first, and the lower part and the base follow 0.06 seconds later.
    // The lower part goes half as far again: 6 pixels for a recoil of 4.
    sliding = &tween()
                   .to(top, "position:y", way, 0.04)
                   .ease(Easing::Expo, Way::Out)
                   .withIt()
                   .to(lower, "position:y", way * 1.5, 0.2)
                   .ease(Easing::Bounce, Way::Out)
                   .delay(0.06)
                   .withIt()
                   .to(base, "position:y", way, 0.2)
                   .ease(Easing::Bounce, Way::Out)
                   .delay(0.06);

    if (!isMultiShot) return closeHatches();
    bool right = ejectsRight();
    double open = right ? -OPEN_HATCH_RADIANS : OPEN_HATCH_RADIANS;
    bool isOpen = side(right).hatch->rotation() != 0;
    // A hatch that is still open from the last shot only jerks, from 80% of its angle (48 degrees)
    // back to the full 60.
    swing(right, isOpen ? open * 0.8 : 0, open, OPENING_SECONDS, Easing::Bounce, Way::Out);
    // The side is chosen once and carried along, so that the shell leaves through the hatch that
    // was opened.
    after(EJECTION_DELAY_SECONDS, [this, right] { ejectShell(right); });
}

void MortarBarrel::reloadComplete() {
    if (sliding) sliding->kill();
    Tween& back = tween();
    // The casts give the list a single element type, which the loop needs.
    for (Node2D* part : {static_cast<Node2D*>(top), static_cast<Node2D*>(lower), base})
        back.to(part, "position:y", 0, 0.2).ease(Easing::Bounce, Way::Out).withIt();
    sliding = &back;

    // Here the team's number of grenades decides, not isMultiShot, so the two have to agree.
    // Otherwise a shell would be thrown out twice or not at all.
    if (Data->real(teamId, ".artillery.grenades") > 1) return closeHatches();
    bool right = ejectsRight();
    swing(right, 0, right ? -OPEN_HATCH_RADIANS : OPEN_HATCH_RADIANS, OPENING_SECONDS, Easing::Bounce,
          Way::Out);
    ejectShell(right);
    // Opening takes 0.2 seconds, so the hatch rests open for another 0.15 before it closes.
    after(0.35, [this] { closeHatches(); });
}

// ---- the empty shells ----

void MortarBarrel::swing(bool right, double from, double to, double seconds, Easing easing, Way way,
                         double wait) {
    auto& [hatch, moving] = side(right);
    // Without this, the old and the new tween would both turn the same hatch.
    if (moving) moving->kill();
    moving = &tween().fromTo(hatch, "rotation", from, to, seconds).ease(easing, way).delay(wait);
}
void MortarBarrel::closeHatches() {
    for (bool right : {false, true})
        swing(right, side(right).hatch->rotation(), 0, CLOSING_SECONDS, Easing::Expo, Way::Out);
}

void MortarBarrel::ejectShell(bool isRight) {
    auto shell = makeScene<MortarShellEmpty>("content/weapons/artillery/MortarShellEmpty");
    shell->setPosition(base->child<Node2D>(isRight ? "ShellRight" : "ShellLeft")->globalPosition());
    // The impulse is meant for an upright barrel, mirrored for the left side, (-200, 120), and
    // then turned with the barrel. The random factor makes its strength vary between about 163 and
    // 257.
    Vec2 way(isRight ? EJECTION_IMPULSE.x : -EJECTION_IMPULSE.x, EJECTION_IMPULSE.y);
    shell->initialImpulse = way.rotated(globalRotation()) * Program::current->random.real(0.7, 1.1);
    Battlefield::add(shell);
}
