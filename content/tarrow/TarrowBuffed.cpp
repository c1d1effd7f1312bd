/*
 * In a level stage, registers its light, tinted to double brightness, with the map's lights.
 */
#include "content/tarrow/TarrowBuffed.h"
#include "content/map/lights/MapLights.h"
#include "game/GameWorld.h"
#include "systems/style/Style.h"

REGISTER(TarrowBuffed, c) {}

void TarrowBuffed::onReady() {
    if (!GameWorld->isCurrentStageLevelStage()) return;
    Style->init(this);
    auto light = child<Node2D>("LightNode");
    auto lights = MapLights::ofLevel();
    if (!light || !lights) return;
    light->setTint({2, 2, 2});
    lights->addSimpleLight(this, light);
    // The signal reports only later changes, so the first state is set here.
    light->setVisible(isVisible());
    visibilityChanged.connect(light, [this, light] { light->setVisible(isVisible()); });
}
