#include "content/pets/Pet.h"
#include "engine/core/ClassInfo.h"
#include "engine/render/AnimatedSprite.h"
#include "game/GameWorld.h"
#include "systems/audio/Sound.h"
#include "systems/style/Style.h"
#include <cmath>

REGISTER(Pet, c) {
    c.field("id", &Pet::id).field("hatchedThisRun", &Pet::hatchedThisRun).field("teamId", &Pet::teamId);
}

namespace {
constexpr double GREETING = 1.5, TURNS = 10, LEANS = 0.15; // seconds, a second, radians
constexpr double ACTS = 0.5;                               // chance, each time it has idled
} // namespace

void Pet::onBuilt() {
    join("pets");
    body = child<AnimatedSprite>("Sprite");
    bubble = child<Node2D>("EmoteSprite");
    body->looped.connect(this, &Pet::goOn);
    body->finished.connect(this, &Pet::goOn);
}
void Pet::onEnter() {
    Style->init(this);
    Data->listen(this, teamId + ".event.tarrows.insidekolv");
}

// ---- where it sits ----

bool Pet::supports(std::string_view pos) const { return body->hasAnimation(std::string(pos) + "_idle"); }

void Pet::setPlace(const Node2D& place, bool isMirrored, int64_t seed) {
    currentPos = "pos" + place.name().substr(std::string_view("Position").size(), 1);
    setPosition(place.position());
    setDrawOrder(place.drawOrder());
    body->flipX = isMirrored;
    dice.setSeed(uint64_t(seed));
    body->play(currentPos + "_idle");
}

void Pet::goOn() {
    std::string idle = currentPos + "_idle", action = currentPos + "_action";
    bool acts = body->animation() == idle && body->hasAnimation(action) && dice.chance(ACTS);
    body->play(acts ? action : idle);
}

// ---- it greets ----

void Pet::propertyChanged(const std::string&, const Value& before, const Value& now) {
    if (bool(now) && !bool(before) && !isAsleep()) emote();
}
void Pet::emote() {
    if (auto sound = child<Sound>("GreetingSound")) sound->startSound();
    bubble->show();
    greets = GREETING;
}
void Pet::frame(double dt) {
    if (greets <= 0 || GameWorld->paused) return;
    greets -= dt;
    bubble->setRotation(int(greets * TURNS) % 2 ? LEANS : -LEANS);
    if (greets <= 0) bubble->hide();
}
