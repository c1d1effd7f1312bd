// Lets a Tarrow shrink away in one place and appear in another. A teleporter calls these in turn:
//   tarrow->startTeleportation(this, 0.8, mouth, goal, false);
//   co_await seconds(0.8);
//   tarrow->teleportComplete();
//   tarrow->grow(0.8, 0.3);
//   tarrow->teleport(goal);
#include "content/shared/Carryable.h"
#include "content/shared/Usable.h"
#include "content/tarrow/Disabler.h"
#include "content/tarrow/Seat.h"
#include "content/tarrow/Tarrow.h"
#include "content/tarrow/TarrowLight.h"
#include "content/tarrow/TarrowSynchronizer.h"
#include "content/view/Viewports.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Tween.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "systems/Const.h"
#include "systems/audio/Sound.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

namespace {
const Colour TELEPORT_COLOUR = Colour::fromHex("#304c8c"); // an index colour; shown twice as bright
constexpr double ARRIVES_BEFORE_GROWN = 0.55, FADES_BEFORE_GROWN = 0.4, FREE_BEFORE_GROWN = 0.1;

// A load with canTeleport goes by allowSmall alone, whatever its type. Of the rest, power cores
// and gadgets need allowLarge, and other loads are left behind in any case.
bool comesAlong(const Carryable& carryable, bool allowSmall, bool allowLarge) {
    if (carryable.canTeleport) return allowSmall;
    return allowLarge && (carryable.type == Const::POWERCORE || carryable.type == Const::GADGET);
}
} // namespace

void Tarrow::startTeleportation(Node* source, double duration, Vec2 fromPos, Vec2 goalPos,
                                bool allowCarryableTeleportation, bool allowLargeDropTeleportation) {
    if (teleportInit) teleportInit->startSound();
    // Loops over a copy, as dropCarry() may take the load out of carriedCarryables.
    if (Network->isServer())
        for (auto& each : std::vector(carriedCarryables))
            if (each && !comesAlong(*each, allowCarryableTeleportation, allowLargeDropTeleportation))
                dropCarry(each);
    disabled = true;
    disableSource = source;
    disableEffects();
    tarrowSprite->play("default" + animationSuffix);

    Colour bright = Style->mapColor(TELEPORT_COLOUR);
    // Doubled only after the mapping, as mapColor() needs the index colour unchanged.
    bright = {bright.r * 2, bright.g * 2, bright.b * 2, 1};
    // With a duration of 0.8 the tint takes all of it, but the way to fromPos only 0.7, so the
    // Tarrow is in place shortly before it has its full colour.
    newTeleportation()
        .to(tarrowSprite, "tint", bright, duration)
        .ease(Easing::Cubic, Way::In)
        .withIt()
        .to(this, "position", fromPos, std::max(0.0, duration - 0.1))
        .ease(Easing::Cubic, Way::Out);
    if (isPlayedHere() && Level->viewports)
        Level->viewports->startTeleportAnimation(this, duration, fromPos, goalPos, duration * 0.75);
}

Tween& Tarrow::newTeleportation() {
    // Two of these animations at once would fight over the tint.
    if (teleportation) teleportation->kill();
    Tween& next = tween();
    teleportation = &next;
    return next;
}

void Tarrow::teleportComplete() {
    if (teleportation) teleportation->kill();
    // The lamp stays at size zero, as TarrowLight starts no flicker while the Tarrow is
    // `disabled`.
    if (tarrowLight) tarrowLight->setScale({});
    tarrowSprite->setOpacity(0);
    hide();
}

void Tarrow::grow(double duration, double delay) {
    if (mark("isOut")) return;
    double grown = duration + delay;
    // Times count from the start of the animation. grow(0.8, 0.3) has grown after 1.1 seconds:
    // teleportArrive() comes at 0.55, the fade runs from 0.7 to 1.1, and the Tarrow is free at
    // 1.0. If it takes only 0.3 in all, arrival and fade begin at 0, and it is free at 0.2.
    auto before = [grown](double lead) { return std::max(0.0, grown - lead); };
    Tween& way = newTeleportation();
    if (tarrowLight)
        way.fromTo(tarrowLight, "scale", Vec2::ZERO, Vec2::ONE, duration)
            .ease(Easing::Cubic)
            .delay(delay)
            .withIt();
    // Changes only the colour, as the opacity has an animation of its own.
    auto colour = [sprite = tarrowSprite](const Value& tint) {
        sprite->setTint(tint.colour().withAlpha(sprite->opacity()));
    };
    way.feedValue(tarrowSprite->tint(), Colour::WHITE, duration, colour, tarrowSprite).delay(delay).withIt();
    way.fromTo(tarrowSprite, "tint:a", 0.0, 1.0, std::min(grown, FADES_BEFORE_GROWN))
        .delay(before(FADES_BEFORE_GROWN))
        .withIt();
    way.call([this] { teleportArrive(); }).delay(before(ARRIVES_BEFORE_GROWN)).withIt();
    way.call([this] {
           disabled = false;
           disableSource = nullptr;
           // teleportArrive() may have left the Tarrow hidden in a lost game; its effects then
           // stay off.
           if (isVisible()) enableEffects();
       })
        .delay(before(FREE_BEFORE_GROWN));
}

void Tarrow::teleportArrive() {
    if (GameWorld->lost && getIsInsideKolv()) return; // otherwise it would appear in the ruins of the Kolv
    show();
    add(makeScene<Node2D>("content/gadgets/teleporter/TeleportEffect"));
    if (teleportDone) teleportDone->startSound();
}

void Tarrow::teleport(Vec2 pos) {
    unfocusUsable();
    move = moveDirectionInput = {};
    // Noted before the move, since jumpedFrom() needs the old place and reads the new one itself.
    Vec2 before = globalPosition();
    setPosition(pos);
    if (synchronizer) synchronizer->jumpedFrom(before);
    showAtOnce();
    for (auto& carryable : carriedCarryables) {
        if (!carryable) continue;
        double angle = Program::current->random.real(-PI, PI);
        // Lies between 3 and 10; a random 0.5 gives 6.5. As each load gets its own angle and
        // distance, they don't all land on one point.
        double distance = 3 + 7 * Program::current->random.real();
        carryable->teleport(pos + Vec2::fromAngle(angle) * distance);
    }
    if (station) station->forceTarrowExit(); // also frees the seat
}
