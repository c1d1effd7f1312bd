/*
 * Moves the seat along its path and keeps its pictures in step. Entering and leaving only change
 * the sprites and the entered flag; start() and stop(), which come from the battle, do the riding.
 * Both go through ride(), which replaces a ride still under way.
 */
#include "content/kolv/kolv4/Station4.h"
#include "content/weapons/PrimaryWeapon.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Particles.h"
#include "engine/scene/Path.h"

REGISTER(Station4, c) {}

namespace {
constexpr double WHOLE_RIDE_SECONDS = 0.75;
constexpr double BOTTOM_SHARE = 0.001, TOP_SHARE = 0.999; // of the seat's path
constexpr double SPARKS_START_SHARE = 0.2;                // of the ride
} // namespace

void Station4::onBuilt() {
    KolvStation::onBuilt();
    seat = child<PathFollower>("SeatPath/Seat");
    sprite = seat->child<AnimatedSprite>("Sprite");
    sparks = seat->child<Particles>("Sparks");
    // Once "off" has played, the seat goes idle, whether the clip reports its end as finished or
    // as looped. "on" is left alone.
    auto goOn = [this] {
        if (sprite->animation() == "off") sprite->play("idle");
    };
    sprite->finished.connect(this, goOn);
    sprite->looped.connect(this, goOn);
}
void Station4::onReady() {
    KolvStation::onReady();
    if (!teamId.empty()) join(teamId + "-battle-start-stop-listener");
}

void Station4::tarrowEnteredStation() {
    entered = true;
    auto guest = seat->child<AnimatedSprite>("Guest");
    guest->setAnimation(guestColour());
    guest->show();
    sprite->play("on");
}
void Station4::tarrowExitedStation() {
    entered = false;
    seat->child<AnimatedSprite>("Guest")->hide();
    sprite->play("off");
}
std::optional<Vec2> Station4::getVisualGlobalPosition() const { return sprite->globalPosition(); }
std::optional<Vec2> Station4::carryLineEnd() const { return seat->globalPosition() + Vec2(-6, 9); }

// ---- the ride: it begins where the seat is now ----

Tween& Station4::ride(double goal, double seconds, double sparksFrom) {
    // A killed ride no longer runs its later calls, so a seat turned back on its way up doesn't
    // emit stationHitTop.
    if (riding) riding->kill();
    Tween& way = tween()
                     .to(seat, "share", goal, seconds)
                     .ease(Easing::Expo, Way::In)
                     .withIt()
                     .call([this] { sparks->setEmitting(true); })
                     .delay(sparksFrom * seconds)
                     .call([this] { sparks->setEmitting(false); });
    riding = &way;
    return way;
}
void Station4::start() {
    // The time shrinks with the way that is left: from share 0.5 the ride takes 0.5 * 0.75 = 0.375
    // seconds, and the sparks begin 0.075 seconds after its start.
    if (entered)
        ride(TOP_SHARE, (1 - seat->share()) * WHOLE_RIDE_SECONDS, SPARKS_START_SHARE).call([this] {
            stationHitTop();
        });
}
void Station4::stop() {
    if (std::ranges::any_of(getControlledWeapons(), &PrimaryWeapon::started))
        return; // only the other seat's stopped
    ride(BOTTOM_SHARE, seat->share() * WHOLE_RIDE_SECONDS, 0);
}
