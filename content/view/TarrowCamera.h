// Follows a local player's Tarrow: down the mine, into the Kolv, and back to frame the battle around it.
//
// A zoom stage is the number of screen pixels that one of the world takes in a view of 1920 x 1080.
#pragma once
#include "engine/math/Easing.h"
#include "game/CameraBase.h"

class TarrowCamera : public CameraBase {
    NODE(TarrowCamera, CameraBase)
public:
    // Of the battle around the Kolv these stay in view, seen from its middle.
    static constexpr Vec2 BATTLE_TOP_RIGHT_LOCAL_FOCUS_POINT{450, -465};
    static constexpr Vec2 BATTLE_BOTTOM_LOCAL_FOCUS_POINT_TWO_LOCAL_PLAYERS{0, 24};
    static constexpr Vec2 BATTLE_BOTTOM_LOCAL_FOCUS_POINT_THREE_AND_MORE_LOCAL_PLAYERS{0, 70};

    double zoomStagePx = 4;
    double camMoveSpeed = 1;
    double zoomSpeed = 3; // seconds that a change of the zoom takes
    bool isFlown = false; // by somebody who looks over the mine: it follows no more
    Vec2 targetOffset;    // where a Tarrow in the mine looks

    void watch(CameraTarget* followed) override;
    void zoomTo(double stage);
    void jump() { setPosition(position() + getCamDelta()); } // to its goal at once
    void updateCameraRestPosition();                         // after it got a target of another Kolv
    Vec2 getKolvRestPos() const { return {0, cameraRestPositionInKolv.y}; }
    // The height from which backdrops measure it; lower during a battle.
    double getCurrentParallaxRestPosition(double zoomLevel) const;
    bool hasValidTarget() const { return target; }
    void screen_size_changed();

    void frame(double dt) override;

private:
    struct Glide { // of one value, from where it was when it began
        double from = 0, to = 0, seconds = 0, passed = 0;
        bool runs() const { return passed < seconds; }
        double advance(double dt, Easing easing);
    };

    bool isWavePresent() const;
    void chooseZoom(bool wave);
    double _getKolvPeaceZoom() const;
    void glide(double dt);
    Vec2 getCamDelta() const;
    Vec2 lead() const; // how far ahead of its Tarrow it looks
    void follow(double dt);
    void lookAhead(double dt);

    Vec2 visibleSize() const; // in units of its view
    double battleBottom() const;
    Vec2 _calcCameraBattleRestPositionInKolv() const;
    double _calcZoomToFitPoints() const;

    Vec2 lastPlace, drift; // of its Tarrow: where it was, and how fast it has been going, smoothed
    Glide zoomGlide, restGlide;
    double _timeSinceWave = 1e9; // none yet
};
