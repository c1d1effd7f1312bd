// The camera of a player in the hall. It follows the Tarrow, or shows the part of the hall in which several
// players are together, but stops at the edge of the revealed area.
// While the player sits in the Kolv, it shows the monsters.
#pragma once
#include "game/CameraBase.h"

class MultiplayerLoadoutCamera : public CameraBase {
    NODE(MultiplayerLoadoutCamera, CameraBase)
public:
    double scrollSpeed = 3;  // per second: the higher, the faster the camera reaches its goal
    double camMoveSpeed = 1; // replaces `scrollSpeed` while the player sits in the Kolv
    double zoomSpeed = 2;    // seconds for a change of the zoom
    void watch(CameraTarget* followed) override;
    void zoomTo(double zoomStage);
    // The part of the hall in which all players of this machine are, or nullptr. One view shows it whole.
    static const Rect* sharedPart();
    void frame(double dt) override;

private:
    double hallZoom() const;
    Vec2 goal() const;
    void go(double seconds);
    void goThere(); // at once
    Vec2 follow(double dt) const;
    bool seesOpen(Vec2 middle, Vec2 halfSize) const;
    double zoomStagePx = 0; // the zoom that it is changing to
    Weak<Tween> zooming;
    std::pair<bool, Vec2> layout; // whether the screen is split, and the size of this view
};
