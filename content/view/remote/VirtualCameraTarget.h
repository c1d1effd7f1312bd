// Shows one player a Kolv from afar, as the picture of an old screen: the cabin in the shaft that of its
// team, the spy camera that of the others.
//   view->teamId = "team1";
//   view->open(tarrow);     // a second later the picture is there
//   view->close();          // at any time: the way back, and then `closed`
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
    Signal<> opened, returned; // the camera stands here; it stands at its Tarrow again
    Signal<> closed;           // and nothing lies over the player's view any more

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
    bool isThere = false; // the camera
    Task way;
};
