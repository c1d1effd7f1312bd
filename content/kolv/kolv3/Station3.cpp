/*
 * Turns a player's arrival and departure into the animations of the tank. Entering starts the
 * water timeline together with the sprites; the end of its "fill" clip leads through filled() to
 * the idle water and the active cables. Leaving stops the timeline and sets everything back.
 */
#include "content/kolv/kolv3/Station3.h"
#include "content/tarrow/Tarrow.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Particles.h"
#include "engine/scene/Timeline.h"

REGISTER(Station3, c) {}

void Station3::onBuilt() {
    KolvStation::onBuilt();
    front = child<AnimatedSprite>("Fill");
    back = child<AnimatedSprite>("FillBG");
    cables = child<AnimatedSprite>("Cables");
    guest = child<AnimatedSprite>("TarrowSprite");
    bubbles = child<Particles>("AirBubbles");
    water = child<Timeline>("AnimationPlayer");
    water->finished.connect(this, &Station3::filled);
}

void Station3::play(std::string_view animation) {
    front->restart(animation);
    back->restart(animation);
}

void Station3::tarrowEnteredStation() {
    if (auto looks = getTarrowInStation()->tarrowSprite) guest->setFrames(looks->frames());
    play("fill");
    water->play("fill");
    bubbles->show();
    bubbles->setEmitting(true);
    guest->show();
}
void Station3::filled(const std::string& clip) {
    // Other clips of the same timeline may end here too; only the filling one leads on.
    if (clip != "fill") return;
    water->play("idle");
    cables->play("active");
}

void Station3::tarrowExitedStation() {
    water->stop();
    // Comes after the stop, so that the timeline can't write over it.
    guest->ownMaterial().set("water_strength", 0.0);
    play("flush");
    cables->play("default");
    bubbles->setEmitting(false);
    bubbles->hide();
    guest->hide();
}
