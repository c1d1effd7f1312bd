// A camera that follows a local player's Tarrow in the mine and in the Kolv, and shows the battle around the
// Kolv.
//
// A zoom stage is the number of screen pixels for one pixel of the world, in a view of 1920 x 1080.
#pragma once
#include "engine/math/Easing.h"
#include "game/CameraBase.h"

class TarrowCamera : public CameraBase {
    NODE(TarrowCamera, CameraBase)
public:
    // The area of the battle that stays in view, relative to the Kolv's middle.
    static constexpr Vec2 BATTLE_TOP_RIGHT_LOCAL_FOCUS_POINT{450, -465};
    static constexpr Vec2 BATTLE_BOTTOM_LOCAL_FOCUS_POINT_TWO_LOCAL_PLAYERS{0, 24};
    static constexpr Vec2 BATTLE_BOTTOM_LOCAL_FOCUS_POINT_THREE_AND_MORE_LOCAL_PLAYERS{0, 70};

    double zoomStagePx = 4;
    double camMoveSpeed = 1;
    double zoomSpeed = 3; // duration of a change of zoom in seconds
    // True after a run, while players look over their mine: the camera doesn't follow the Tarrow then.
    bool isFlown = false;
    Vec2 targetOffset; // added to the Tarrow's position, to show what is ahead, such as a thrown hook

    void watch(CameraTarget* followed) override;
    void zoomTo(double stage);
    void jump() { setPosition(position() + getCamDelta()); } // moves to its goal at once
    void updateCameraRestPosition();                         // call this when `target` was replaced
    Vec2 getKolvRestPos() const { return {0, cameraRestPositionInKolv.y}; }
    // The y of the camera at which the backdrops aren't shifted: that of the battle during a wave, and
    // afterwards gradually that of the rest position.
    double getCurrentParallaxRestPosition(double zoomLevel) const;
    bool hasValidTarget() const { return target; }
    void screenSizeChanged();

    void frame(double dt) override;

private:
    struct Glide { // a smooth change of one value from its present state
        double from = 0, to = 0, seconds = 0, passed = 0;
        bool runs() const { return passed < seconds; }
        double advance(double dt, Easing easing);
    };

    bool isWavePresent() const;
    void chooseZoom(bool wave);
    double getKolvPeaceZoom() const;
    void glide(double dt);
    Vec2 getCamDelta() const;
    Vec2 lead() const; // how far the camera looks ahead of its Tarrow
    void follow(double dt);
    void lookAhead(double dt);

    Vec2 visibleSize() const; // in units of the view
    double battleBottom() const;
    Vec2 calcCameraBattleRestPositionInKolv() const;
    double calcZoomToFitPoints() const;

    Vec2 lastPlace, drift; // of its Tarrow: the last position, and the smoothed velocity
    Glide zoomGlide, restGlide;
    double timeSinceWave = 1e9; // a large value: there has been no wave yet
};
