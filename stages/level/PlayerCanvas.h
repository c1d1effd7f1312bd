// The interface of one local player, over that player's view: HUD, popups, hints.
#pragma once
#include "engine/render/Layer.h"

class Control;
class Hud;
class Tarrow;

class PlayerCanvas : public Layer {
    NODE(PlayerCanvas, Layer)
public:
    std::string playerId, teamId;
    double scaling = 0.75; // smaller where several players share the screen
    Control* areaLimiter = nullptr;

    void init(Tarrow* tarrow);
    void add_popup(Node* popup);
    Hud* getHud() const { return hud; }

    void onBuilt() override;
    void onReady() override;

private:
    void fitArea();
    Hud* hud = nullptr;
};
