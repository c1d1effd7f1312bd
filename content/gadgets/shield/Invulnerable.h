// The glow of a Kolv that nothing can harm for a while.
#pragma once
#include "engine/scene/Node2D.h"
#include "systems/data/Data.h"

class Tween;

class Invulnerable : public Node2D, public PropertyListener {
    NODE(Invulnerable, Node2D)
public:
    void activate();
    void deactivate();
    void propertyChanged(const std::string& key, const Value& oldValue, const Value& newValue) override;
    void onReady() override;

private:
    Weak<Tween> fading;
};
