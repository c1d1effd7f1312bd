// Shows the logo when the game starts.
#pragma once
#include "game/stage/Stage.h"

class Node2D;
class Timeline;

class IntroStage : public Stage {
    NODE(IntroStage, Stage)
public:
    void onBuilt() override;
    void beforeStart() override;
    void start() override;

private:
    void endAnimation();
    void appear(Node2D* picture, double secondsUntilEnd);
    void finishStage() { requestEnd(); }

    // These are null until onBuilt() finds them. When start() shows the splash, it frees the node
    // of logoAnimation, and the pointer isn't reset.
    Node2D *publisherLogo = nullptr, *portingSplash = nullptr;
    Timeline* logoAnimation = nullptr;
};
