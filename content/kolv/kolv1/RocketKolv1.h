// A small decorative rocket beside the Kolv. It takes off when the run is won.
#pragma once
#include "engine/render/AnimatedSprite.h"
#include "systems/data/PropertyListeners.h"

class RocketKolv1 : public AnimatedSprite, public PropertyListener {
    NODE(RocketKolv1, AnimatedSprite)
public:
    void start() { restart("start"); }
    void propertyChanged(const std::string& key, const Value& before, const Value& now) override;
    void onBuilt() override;
    void onReady() override;

private:
    void goOn();
};
