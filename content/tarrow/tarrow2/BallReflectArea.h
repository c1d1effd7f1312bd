// A disc that stays in the mine for a while and reflects each sphere that flies into it.
#pragma once
#include "content/tarrow/tarrow2/BallHandlerArea.h"
#include "systems/data/SaveRecord.h"

class AnimatedSprite;

class BallReflectArea : public BallHandlerArea, public Saveable {
    NODE(BallReflectArea, BallHandlerArea)
public:
    static constexpr std::string_view SCENE = "content/tarrow/tarrow2/BallReflectArea";

    double lifetime = 0; // seconds left
    void playReflectionAnimation();
    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void onReady() override;
    void physicsStep(double dt) override;

private:
    void onBodyEntered(Body* body);
    void end();
    AnimatedSprite* sprite = nullptr;
    bool done = false;
};
