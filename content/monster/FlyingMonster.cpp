#include "content/monster/FlyingMonster.h"
#include "content/monster/DirectProjectile.h"
#include "content/worlds/FlyerPaths.h"
#include "content/worlds/Worldd.h"
#include "engine/scene/Scene.h"
#include "systems/Utils.h"
#include "systems/data/Data.h"

REGISTER(FlyingMonster, c) {}

Node2D* FlyingMonster::startMark(std::string_view techId, const std::string& variant,
                                 const std::string& teamId) {
    auto world = Worldd::of(teamId);
    auto marks = world ? world->getFlyerPathProvider() : nullptr;
    Node2D* mark = marks ? marks->getSpawn(Data->text(techId, ".spawnpoint") + "_" + variant) : nullptr;
    if (!mark)
        Logger->error(std::string(techId) + " finds no way from the " + variant, "FlyingMonster.startMark");
    return mark;
}

bool FlyingMonster::flyOn(double dt) {
    bool isThere = flight.isOver();
    setPosition(flight.place());
    flight.step(dt * pace());
    return isThere;
}

DirectProjectile* FlyingMonster::shootAt(Vec2 aim, std::string_view scene) {
    auto shot = makeScene<DirectProjectile>(scene);
    shot->teamId = teamId;
    shot->damageSource = damageSource;
    shot->origin = position();
    shot->target = aim;
    shot->damage = int(Data->real(techId, ".damage") * damageModifier);
    shot->speed = Data->real(techId, ".shotspeed");
    shot->setPosition(position() + child<Node2D>("ProjectilePosition")->position());
    return parent()->add(shot);
}

void FlyingMonster::record(Record& r) { Super::record(r), flight.record(r); }

void FlyingMonster::onGameLost() {
    if (!alive() || leaving) return;
    Super::onGameLost();
    animation("fly");
}
void FlyingMonster::leave(double dt) {
    constexpr double RISE = 50, DRIFT = 0.1;
    double aside = position().x - Utils::get_kolv_position(teamId).x;
    setPosition(position() + Vec2(aside * DRIFT, -RISE) * dt);
}
