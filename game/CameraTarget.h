// What a camera can follow: a Tarrow, or what stands in for one. It is a Node2D as well.
#pragma once
#include <string>

class CameraBase;

struct CameraTarget {
    virtual ~CameraTarget() = default;
    std::string playerId, teamId;
    double goalCameraZoom = 4; // how near the camera stands at peace: screen pixels to one of the world
    bool isInsideKolv = false;
    virtual bool getIsInsideKolv() const { return isInsideKolv; } // on its way in counts already
    virtual double currentSpeed() const { return 0; } // pixels a second; the camera keeps up with it
    virtual void registerCamera(CameraBase*) {}       // that shows it from now on
};
