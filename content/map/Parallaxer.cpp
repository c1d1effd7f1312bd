#include "content/map/Parallaxer.h"
#include "game/CameraBase.h"
#include "systems/input/InputSystem.h"
#include "systems/network/Network.h"

REGISTER(Parallaxer, c) {
    c.field("start_offset", &Parallaxer::start_offset).field("scaling", &Parallaxer::scaling);
}

void Parallaxer::eachLayer(auto place) {
    for (size_t i = 0; i + 1 < children().size(); ++i)
        if (auto layer = as<Node2D>(children()[i].get())) place(*layer);
}

void Parallaxer::onReady() {
    if (auto first = child<Node2D>()) rest = first->position();
}

void Parallaxer::frame(double) {
    auto camera = InputSystem->getCamera();
    if (!camera || Network->multiplayer_mode != OFFLINE_SINGLEPLAYER) return;
    double share = start_offset;
    eachLayer([&](Node2D& layer) {
        layer.setPosition(rest + (camera->globalPosition() - layer.globalPosition()) * share);
        share *= std::pow(scaling, 1.5);
    });
}

void Parallaxer::disableParallax() {
    setFraming(false);
    eachLayer([this](Node2D& layer) { layer.setPosition(rest); });
}
