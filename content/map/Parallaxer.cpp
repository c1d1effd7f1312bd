/*
 * Stores the resting places of the moving layers once, then sets each layer from its resting place
 * every frame, so shifts don't add up.
 */
#include "content/map/Parallaxer.h"
#include "game/CameraBase.h"
#include "systems/input/InputSystem.h"
#include "systems/network/Network.h"

REGISTER(Parallaxer, c) {
    c.field("size", &Parallaxer::size)
        .field("start_offset", &Parallaxer::startOffset)
        .field("scaling", &Parallaxer::scaling);
}

void Parallaxer::onReady() {
    for (size_t i = 0; i + 1 < children().size(); ++i)
        if (auto layer = as<Node2D>(children()[i].get())) layers.push_back({layer, layer->position()});
}

void Parallaxer::frame(double) {
    auto camera = InputSystem->getCamera();
    if (!camera || Network->multiplayerMode != OFFLINE_SINGLEPLAYER || !isVisibleInTree()) return;
    Vec2 way = toLocal(camera->globalPosition()) - size / 2;
    double share = startOffset;
    for (auto& [layer, rest] : layers) {
        if (layer) layer->setPosition(rest + way * share);
        // With both values at 0.6 the shares are about 0.6, 0.28 and 0.13. A layer that is gone
        // still takes its step, so the others keep their shares.
        share *= std::pow(scaling, 1.5);
    }
}

void Parallaxer::disableParallax() {
    setFraming(false);
    for (auto& [layer, rest] : layers)
        if (layer) layer->setPosition(rest);
}
