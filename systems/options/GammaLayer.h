// Applies the brightness setting to the whole finished picture.
#pragma once
#include "engine/render/Layer.h"
#include "systems/data/Data.h"

class GammaLayer : public Layer, public PropertyListener {
    NODE(GammaLayer, Layer)
public:
    void onEnter() override;
    void propertyChanged(const std::string& key, const Value& oldValue, const Value& newValue) override;

private:
    void listenAgain();
    void show(double brightness);
};
