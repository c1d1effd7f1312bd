// What all cameras of the game share: they follow a target and shake with what happens around it.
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
    std::string playerId; // whose view it shows
    Vec2 cameraRestPositionInKolv;
    virtual void watch(CameraTarget* followed); // from now on it shows that player's view

    // Fades over its duration; a weaker one than that which runs changes nothing. From a position it is felt
    // within 600 pixels.
    void shake(double strength, double duration = 0.2, double period = 16, std::optional<Vec2> pos = {});
    void process_shake(double delta); // in every frame
    static double getCameraRestPosition(double zoomLevel) { return 60 - 65 * (6 - zoomLevel); }
    std::string getRelatedTeam() const; // of the Tarrow that it follows
    Vec2 pointerInWorld() const;        // what the mouse points at, as it shows the world

    void onBuilt() override;

protected:
    Node2D* targetNode() const { return as<Node2D>(target); }
    std::optional<Noise> shake_noise;

private:
    int targetPad() const;
    double shake_noise_offset = 0, shake_strength = 0, shake_duration = 0, shake_duration_max = 0;
};
