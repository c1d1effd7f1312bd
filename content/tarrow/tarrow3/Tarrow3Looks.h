// The pictures and sounds of the third Tarrow, the jumper. Each peer derives them from what it knows of the
// jumper, mainly its motion, its speed and its player's stick. So hardly any of them need remote calls.
#pragma once
#include "content/tarrow/tarrow3/Tarrow3Motion.h"
#include <string>

class AnimatedSprite;
class Particles;
class Sound;
class Tarrow3;

class Tarrow3Looks {
public:
    explicit Tarrow3Looks(Tarrow3& jumper);
    void onBuilt();

    bool lastFacingRight = true;
    void applyFacingHint(double direction);
    void startThrow(std::string_view animation); // a name without its side, such as "throw_kunai_"
    void disappear();                            // for a teleport

    void showFirst(); // on a joining peer: takes over the present state without its sounds
    void show(double dt);
    void rest(); // resets the animations, dust and sounds
    void showStar();
    void creak(double length); // `length`: longest gap between two of the jumper's loads, in pixels

private:
    void faceFlight();
    std::string sided(std::string_view animation) const;
    bool plays(std::string_view beginning) const;
    bool isThrowing() const;

    void groundAnimation();
    void airAnimation();
    void wallAnimation();
    void climbAnimation();
    void chainAnimation();
    void applyChainHangAnimation();
    void updateLandingAnticipation();
    std::string resolveLandingAnimation(bool rolls) const;

    void applyJumpFeedback();
    void showHookThrow();
    void land();
    void spawnWallJumpDust(int way);
    void playStepDust(double strength);
    void onFrame(int frame);
    void playLoops(double dt);
    void hush();

    Tarrow3& jumper;
    const Tarrow3Motion& motion;
    Tarrow3Motion shown;
    bool fastFalls = false, landingAnticipationActive = false;
    std::string lastFallAnimation;
    double highest = 0; // y of the highest point of this fall
    double rattles = 0; // seconds for which the star on its back still rattles

    AnimatedSprite *sprite = nullptr, *star = nullptr;
    Particles *starShine = nullptr, *stepDust = nullptr, *wallSlideDust = nullptr;
    Sound *wallSliding = nullptr, *spinSound = nullptr, *moveShurikenSound = nullptr;
    Sound *carryLineStretch = nullptr, *carryLineContract = nullptr;
};
