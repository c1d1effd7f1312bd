#include "content/pets/Pet.h"
#include "content/kolv/Kolv.h"
#include "engine/core/ClassInfo.h"
#include "engine/core/Text.h"
#include "engine/render/AnimatedSprite.h"
#include "systems/audio/Sound.h"
#include "systems/style/Style.h"
#include <algorithm>

REGISTER(Pet, c) {
    c.field("id", &Pet::id).field("hatchedThisRun", &Pet::hatchedThisRun).field("teamId", &Pet::teamId);
    c.field("looksLeft", &Pet::looksLeft).field("randomAction", &Pet::randomAction);
    c.field("offsetXWhenFlipped", &Pet::offsetXWhenFlipped)
        .field("sleepingPositions", &Pet::sleepingPositions);
    c.field("emotePositionByAnimationPos", &Pet::emotePositionByAnimationPos);
    c.field("zIndexByKolv", &Pet::zIndexByKolv);
}

namespace {
constexpr double GREETING_SECONDS = 1.5, SWAYS_PER_SECOND = 10, SWAY_RADIANS = 0.15;
constexpr double ACTION_CHANCE = 0.5; // after each idle animation
} // namespace

void Pet::onBuilt() {
    join("pets");
    body = child<AnimatedSprite>("Sprite");
    bubble = child<Node2D>("EmoteSprite");
    overHead = bubble->position();
    body->looped.connect(this, &Pet::goOn);
    body->finished.connect(this, &Pet::goOn);
}
void Pet::onEnter() {
    Style->init(this);
    Data->listen(this, teamId + ".event.tarrows.insidekolv");
}

// ---- its place ----

// The short name of a place: "pos2" for "Position2_left".
std::string Pet::posOf(const Node2D& place) {
    std::string_view name = place.name();
    name.remove_prefix(std::min(name.size(), std::string_view("Position").size()));
    return "pos" + std::string(name.substr(0, name.find('_')));
}
bool Pet::supports(std::string_view pos) const { return body->hasAnimation(std::string(pos) + "_idle"); }

void Pet::setPlace(const Node2D& place, bool isMirrored, int64_t seed) {
    currentPos = posOf(place);
    setPosition(place.position());
    setDrawOrder(drawOrderAt(place));
    body->flipX = isMirrored;
    body->offset.x = isMirrored ? float(offsetXWhenFlipped) : 0;
    Vec2 over = emotePositionByAnimationPos.get(currentPos, overHead);
    bubble->setPosition({isMirrored ? -over.x : over.x, over.y});
    dice.setSeed(uint64_t(seed));
    start(currentPos + "_idle");
}
int Pet::drawOrderAt(const Node2D& place) const {
    auto kolv = ancestor<Kolv>();
    Dict own = kolv ? zIndexByKolv.get(kolv->techId, Dict()) : Dict();
    return own.get(currentPos, place.drawOrder());
}

// ---- actions: the same on all machines, as all use the same random numbers ----

std::vector<std::string> Pet::actions() const {
    auto names = body->animationNames();
    std::erase_if(names, [this](auto& name) {
        return !name.starts_with(currentPos + "_") || name.find("action") == name.npos;
    });
    return names;
}
void Pet::goOn() {
    if (!isVisible()) return;
    auto all = actions();
    auto now = std::ranges::find(all, body->animation());
    bool idles = now == all.end();
    if (idles && !all.empty() && dice.chance(ACTION_CHANCE))
        start(randomAction ? dice.pick(all) : all[0]);
    else if (!idles && !randomAction && now + 1 != all.end())
        start(now[1]);
    else
        start(currentPos + "_idle");
}
void Pet::start(const std::string& animation) {
    body->play(animation);
    auto own = child<Sound>(upperCamel(animation));
    if (heard && heard != own) heard->stopIfPlaying();
    heard = own;
    if (heard) heard->startSound();
}

// ---- greetings ----

void Pet::propertyChanged(const std::string&, const Value& before, const Value& now) {
    bool isAsleep = std::ranges::find(sleepingPositions, currentPos) != sleepingPositions.end();
    if (bool(now) && !bool(before) && !isAsleep) emote();
}
void Pet::emote() {
    if (auto sound = child<Sound>("GreetingSound")) sound->startSound();
    bubble->show();
    greets = GREETING_SECONDS;
}
void Pet::frame(double dt) {
    if (greets <= 0) return;
    greets -= dt;
    bubble->setRotation(int(greets * SWAYS_PER_SECOND) % 2 ? SWAY_RADIANS : -SWAY_RADIANS);
    if (greets <= 0) bubble->hide();
}
