/*
 * Creates probes that start at half of the path and carry an actor along it. The path needs a
 * child "RotationCenter", whose position becomes the probe's centre of rotation.
 */
#include "content/kolv/CupolaPath.h"
#include "content/shared/PathProbe.h"
#include "engine/scene/Scene.h"
#include "systems/data/Content.h"

REGISTER(CupolaPath, c) { c.field("axisModulation", &CupolaPath::axisModulation); }

Vec2 CupolaPath::getRotationCenter() const { return child<Node2D>("RotationCenter")->position(); }

PathProbe* CupolaPath::createPathProbe(Node2D* actor) {
    auto probe = add(makeScene<PathProbe>(content::PATH_PROBE));
    probe->setShare(0.5);
    probe->axisModulation = axisModulation;
    probe->rotationCenter = getRotationCenter();
    probe->actor = actor;
    return probe;
}
