// Follows a Tarrow softly through the rooms before a run and shows no rock that nobody has opened: it stops
// at the edge of what the mine has revealed. Of whoever sits in the Kolv it shows the battle.
#pragma once
#include "game/CameraBase.h"

class MultiplayerLoadoutCamera : public CameraBase {
    NODE(MultiplayerLoadoutCamera, CameraBase)
public:
    double scroll_speed = 3; // shares of the way a second
    double camMoveSpeed = 1; // the same toward a battle
    double zoomSpeed = 2;    // seconds that a change of the zoom takes
    void watch(CameraTarget* followed) override;
    void zoomTo(double zoomStage);
    void frame(double dt) override;

private:
    Vec2 follow(double dt) const;
    bool seesOpen(Vec2 middle, Vec2 halfSize) const;
    double zoomStagePx = 0; // that it is on its way to
    Weak<Tween> zooming;
};
