/*
 * Once the grabber reports its catch, fed has playResourceGrabbedVisuals run over the network,
 * which clears needsCobalt and starts the flight. A frame of the flying animation then sets isLit,
 * and from there on the egg can be taken through used. needsCobalt, isLit and hasFind hold the
 * state; showState derives from them what is visible and has to run after each change.
 */
#include "content/caves/dragoncave/LunarNewYearDragonCave.h"
#include "content/drop/egg/Egg.h"
#include "content/map/drops/Drops.h"
#include "content/shared/ResourceGrabber.h"
#include "content/shared/StateSynchronizer.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Tween.h"
#include "game/Level.h"
#include "systems/network/Network.h"

REGISTER(LunarNewYearDragonCave, c) {
    c.remote("playResourceGrabbedVisuals", &LunarNewYearDragonCave::playResourceGrabbedVisuals, FromHost);
}

namespace {
constexpr int LIGHTS_LANTERN_FRAME = 26; // frame of the animation "fly"
constexpr Vec2 FLIGHT_OFFSET{70, -150};
constexpr double RISE_SECONDS = 2, FLIGHT_SECONDS = 3;
constexpr const char* PET_ID = "pet8";
} // namespace

void LunarNewYearDragonCave::onBuilt() {
    Super::onBuilt();
    dragon = child<AnimatedSprite>("Dragon");
    dragon->frameShown.connect(this, &LunarNewYearDragonCave::frameShown);
    grabber = child<ResourceGrabber>();
    grabber->grabbedResource.connect(this, &LunarNewYearDragonCave::fed);
    showState();
}
void LunarNewYearDragonCave::onRevealed() {
    Super::onRevealed();
    sound("DiscoverSound");
}

void LunarNewYearDragonCave::fed() {
    child<StateSynchronizer>()->networkRpc(remote(this, &LunarNewYearDragonCave::playResourceGrabbedVisuals),
                                           HERE_TOO);
}
// The dragon leaves the cave in front of everything in the mine, and disappears.
void LunarNewYearDragonCave::playResourceGrabbedVisuals() {
    // exchange clears the flag while reading it, so a second call does nothing and the dragon
    // flies once.
    if (!std::exchange(needsCobalt, false) || !dragon) return;
    sound("ActivatedSound");
    dragon->show();
    dragon->play("fly");
    dragon->giveTo(Level->drops);
    // The target is computed after giveTo, from the position that the dragon has under its new
    // parent. Moving and fading share the 3 seconds that follow the wait of 2.
    dragon->tween()
        .wait(RISE_SECONDS)
        .to(dragon, "position", dragon->position() + FLIGHT_OFFSET, FLIGHT_SECONDS)
        .ease(Easing::Sine, Way::In)
        .withIt()
        .to(dragon, "opacity", 0, FLIGHT_SECONDS)
        .call([flown = dragon] {
            // The dragon may be gone before the flight is over, so the weak reference is tested
            // first.
            if (flown) flown->free();
        });
    showState();
}
void LunarNewYearDragonCave::frameShown(int frame) {
    // Frames shown before the feeding don't count, and isLit makes this happen once.
    if (needsCobalt || frame != LIGHTS_LANTERN_FRAME || isLit) return;
    isLit = true;
    showState();
    Usable::update(*this);
}

void LunarNewYearDragonCave::used(Tarrow* tarrow, int) {
    if (!hasFind) return;
    // Cleared before the egg is handed out, so that a second use gets nothing.
    hasFind = false;
    sound("TakenSound");
    if (auto egg = as<Egg>(Level->drops->handOut("egg", child<Node2D>("Egg")->globalPosition(), tarrow)))
        egg->forcePetId = PET_ID;
    showState();
}

void LunarNewYearDragonCave::showState() {
    child<Node2D>("Egg")->setVisible(hasFind && isLit);
    child<Node2D>("CobaltDelivered")->setVisible(!needsCobalt);
    grabber->child<Node2D>("Wanted")->setVisible(needsCobalt);
    child<AnimatedSprite>("Lamp")->play(isLit && hasFind ? "lit" : "dark");
    child<AnimatedSprite>("Tail")->setVisible(needsCobalt);
}

// Once the dragon was fed, loaded runs and joining players don't show its flight: an egg that is left can be
// taken at once.
void LunarNewYearDragonCave::keep(SaveRecord& save) {
    Super::keep(save);
    save("needsCobalt", needsCobalt);
    if (!save.isReading()) return;
    // isLit isn't saved itself. It follows from needsCobalt, even if the run was saved before the
    // lantern frame.
    grabber->spent = isLit = !needsCobalt;
    showState();
}
