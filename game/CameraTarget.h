// Ability of nodes that a camera can follow: Tarrows, and the places of distant Kolvs that a player watches.
// Such a node must also be a Node2D.
#pragma once
#include <string>

class CameraBase;

struct CameraTarget {
    virtual ~CameraTarget() = default;
    std::string playerId, teamId;
    double goalCameraZoom = 4; // normal zoom: units of the interface for each pixel of the world
    bool isInsideKolv = false;
    virtual bool getIsInsideKolv() const { return isInsideKolv; } // also true while watching a Kolv from afar
    virtual double currentSpeed() const { return 0; } // pixels a second, so that the camera can keep up
    virtual void registerCamera(CameraBase*) {}       // called by a camera that begins to follow this target
};
