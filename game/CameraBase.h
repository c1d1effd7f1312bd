// Base of the game's cameras: they follow a target and can shake.
#pragma once
#include "engine/math/Noise.h"
#include "engine/render/Camera.h"
#include "game/CameraTarget.h"
#include <optional>

class CameraBase : public Camera {
    NODE(CameraBase, Camera)
public:
    static constexpr double SHAKE_NOISE_SCROLL_SPEED = 100, SHAKE_CAMERA_MAX_OFFSET = 3;

    Weak<CameraTarget> target;
    std::string playerId; // the player whose view it is
    Vec2 cameraRestPositionInKolv;
    virtual void watch(CameraTarget* followed);

    // A shake fades over its duration. It is ignored if a stronger one is running, or if the camera's target
    // is more than 600 pixels from `pos`.
    void shake(double strength, double duration = 0.2, double period = 16, std::optional<Vec2> pos = {});
    void processShake(double delta); // call it each frame
    static double getCameraRestPosition(double zoomLevel) { return 60 - 65 * (6 - zoomLevel); }
    std::string getRelatedTeam() const; // the team of the Tarrow that the camera follows
    Vec2 pointerInWorld() const;        // the place in the world under the pointer

    void onBuilt() override;

protected:
    Node2D* targetNode() const { return as<Node2D>(target); }
    std::optional<Noise> shakeNoise;

private:
    int targetPad() const;
    double shakeNoiseOffset = 0, shakeStrength = 0, shakeDuration = 0, shakeDurationMax = 0;
};
