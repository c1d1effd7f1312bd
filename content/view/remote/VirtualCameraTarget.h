// Shows a distant Kolv to one player, like on an old screen. The cabin in the shaft shows its own team's
// Kolv, the spy camera the other team's.
//   view->teamId = "team1";
//   view->open(tarrow);     // the picture appears a second later
//   view->close();          // possible at any time; emits `closed` at the end
// If its player leaves the game, it closes by itself.
#pragma once
#include "engine/scene/Node2D.h"
#include "engine/scene/Task.h"
#include "game/CameraTarget.h"

class RemoteStationScreenEffects;
class Tarrow;

class VirtualCameraTarget : public Node2D, public CameraTarget {
    NODE(VirtualCameraTarget, Node2D)
public:
    VirtualCameraTarget();
    void open(Tarrow* tarrow);
    void close();
    Signal<> opened, returned; // the camera shows the distant Kolv; the camera is back at its Tarrow
    Signal<> closed;           // emitted when nothing covers the player's view any more

    double currentSpeed() const override { return 100; }
    void frame(double dt) override;
    void onLeave() override { end(); }

private:
    Task goThere();
    Task goBack();
    void look(CameraTarget* place);
    void comeBack();
    void end();
    void finish();

    Weak<Tarrow> viewer;
    Weak<RemoteStationScreenEffects> screen;
    bool isThere = false; // true while the camera shows the distant Kolv
    Task way;
};
