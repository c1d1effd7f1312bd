/*
 * Feeds a shader with the number of lines, their roll and how far the picture is open. `teamId`
 * must be set before the node is ready, as onReady() builds the data key from it.
 */
#include "content/view/remote/RemoteStationScreenEffects.h"
#include "engine/scene/Tween.h"
#include "systems/data/Data.h"

REGISTER(RemoteStationScreenEffects, c) {}

void RemoteStationScreenEffects::onReady() {
    Data->follow(this, teamId + ".stationextension.resolution", &RemoteStationScreenEffects::setResolution);
}
void RemoteStationScreenEffects::setResolution(double resolution) {
    // A resolution of 0.5 gives 256 rows; zero or less keeps the present number.
    if (resolution > 0) ownMaterial().set("rows", std::floor(resolution * 512));
}

void RemoteStationScreenEffects::setOnVal(double value) {
    onAmount = value;
    ownMaterial().set("on_amount", value);
}
void RemoteStationScreenEffects::fadeTo(double value) {
    // Two running fades would both write the amount. The new one starts from the present value, so
    // a reversal at 0.4 doesn't jump.
    if (fade) fade->kill();
    fade = &tween().feed(onAmount, value, 0.5, [this](double now) { setOnVal(now); });
}

void RemoteStationScreenEffects::setEffectsActive(bool active) {
    ownMaterial().set("lines", active ? 1.0 : 0.0);
    if (active)
        tween()
            .feed(0, 1, 1.6, [this](double roll) { ownMaterial().set("roll", roll); })
            .ease(Easing::Cubic, Way::Out);
}
