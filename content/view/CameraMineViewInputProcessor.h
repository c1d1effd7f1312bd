// After a run the players look over their mine: the camera tours from one chamber or cave to the next by
// itself, until a player steers it.
#pragma once
#include "systems/input/InputProcessor.h"

class CameraBase;
class Map;
class MineViewPopup;

class CameraMineViewInputProcessor : public InputProcessor {
    NODE(CameraMineViewInputProcessor, InputProcessor)
public:
    Signal<> revealResources;  // emitted when the player wants to see all resources
    Weak<MineViewPopup> popup; // set this before the processor starts
    double autoSpeed = 30;     // pixels a second
    void setAutoMove(bool on);

    void onBuilt() override;
    void handleStart() override;
    void handleStop() override;
    bool buttonEvent(const InputEvent& event) override;
    bool stickMove(const InputEvent& event) override;
    bool mouseMove(const InputEvent& event) override;
    void frame(double dt) override;

    // ---- public for tests ----
    Weak<CameraBase> cam;
    Vec2 keepInBounds(Vec2 position) const;

private:
    static constexpr double MIN_BETWEEN_KOLV_SURFACE_DISTANCE = 200, SLOWEST_SPEED = 120, FASTEST_SPEED = 450;
    void moveBy(Vec2 pixels); // of the view
    void steer(double dt);
    void showAll(double dt);
    void tour(double dt);
    Vec2 nextGoal();
    void updateNextPoI();
    void updateEmptyTravelPoint();
    Map* map() const;
    Vec2 getPositionOfCloserKolv(Vec2 position) const;
    static bool isPositionBetweenKolvs(Vec2 position);

    bool showsAll = false; // the whole mine stays in view until a player steers
    bool isDragged = false;
    bool leftKeyDown = false, rightKeyDown = false, upKeyDown = false, downKeyDown = false;
    Vec2 leftStickMove, camDirection;
    double manualSpeed = SLOWEST_SPEED;
    Weak<Node2D> nextPoI;
    std::optional<Vec2> emptyTravelPoint; // the goal if no chamber or cave has been found
};
