/*
 * Hides the level while the crash plays and brings it back in steps. onReady() starts the clip
 * "landing"; the operations impact(), reveal() and allowEnd() throw up the debris, show the level
 * and announce the landing. Only after allowEnd() does frame() count down, zoom the cameras in and
 * free the node.
 */
#include "stages/landing/Impact.h"
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/tarrow/Tarrow.h"
#include "content/worlds/Worldd.h"
#include "engine/audio/SoundPlayer.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Particles.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Timeline.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/input/InputSystem.h"
#include "systems/style/Style.h"

REGISTER(Impact, c) {
    c.operation("impact", &Impact::impact)
        .operation("reveal", &Impact::reveal)
        .operation("allowEnd", &Impact::allowEnd);
}

void Impact::onReady() {
    crash = child<AnimatedSprite>("Crash");
    Style->init(this);
    showAll(false);
    if (kolv) setPosition(kolv->position());
    child<Timeline>()->play("landing");
}

void Impact::showAll(bool visible) {
    if (kolv) kolv->setVisible(visible);
    for (Tarrow* tarrow : Tarrows->getAll()) tarrow->setVisible(visible);
    // The map, the drops and the Kolv may each be absent, so each is tested before use.
    if (Map* map = Level->map) visible ? map->showTiles() : map->hideTiles();
    if (Level->drops) Level->drops->setVisible(visible); // also hides drones, which are its children
}

void Impact::impact() {
    constexpr int DEBRIS_PIECES = 20;
    crash->play("impact");
    child<Particles>("Smoke")->restart();
    child<SoundPlayer>("CrashSound")->play();
    if (kolv) InputSystem->teamShake(kolv->teamId, 200, 4);
    for (auto& [team, world] : Level->worldsByTeamId)
        if (auto place = as<Worldd>(world)) place->kolvImpact();
    for (int i = 0; i < DEBRIS_PIECES; ++i) add(makeScene("stages/landing/Debris"));
}
void Impact::reveal() {
    showAll(true);
    // Emitted after showAll(), so listeners find the level already visible.
    revealed();
}
void Impact::allowEnd() {
    landed();
    canEnd = true;
}

// Lets the cameras zoom in when a player moves or the countdown ends, so that players have time to look.
void Impact::frame(double dt) {
    if (!canEnd) return;
    // The countdown starts with allowEnd(), not with the crash, so players get the full 8 seconds.
    countdown -= dt;
    bool moves = std::ranges::any_of(Tarrows->getAll(),
                                     [](Tarrow* tarrow) { return tarrow->moveDirectionInput != Vec2(); });
    if (!moves && countdown > 0) return;
    canEnd = false;
    // LandingStage sets 2 before a fall, so this doubles the zoom.
    for (Tarrow* tarrow : Tarrows->getAll()) tarrow->goalCameraZoom = 4;
    free();
}
