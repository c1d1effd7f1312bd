// Lives at a Kolv: sits somewhere, idles, now and then does something, and greets who comes home. Which there are
// and where they sit, `Pets` says.
#pragma once
#include "engine/math/Random.h"
#include "engine/scene/Node2D.h"
#include "game/Owned.h"
#include "systems/data/Data.h"

class AnimatedSprite;

class Pet : public Node2D, public Owned, public PropertyListener {
    NODE(Pet, Node2D)
public:
    std::string id; // "pet1"
    bool hatchedThisRun = false;
    std::string currentPos; // "pos3"

    bool supports(std::string_view pos) const;
    void setPlace(const Node2D& place, bool isMirrored, int64_t seed); // and how it will pass its time there
    void emote();

    void propertyChanged(const std::string& key, const Value& before, const Value& now) override;
    void onBuilt() override;
    void onEnter() override;
    void frame(double dt) override;

private:
    bool isAsleep() const { return currentPos == "pos4"; }
    void goOn(); // an animation is over
    AnimatedSprite* body = nullptr;
    Node2D* bubble = nullptr;
    Random dice;
    double greets = 0; // seconds
};
