// A bomb that kills all monsters that attack a team: an orb gathers light over the Kolv, beams find each
// monster, and then the screen turns white. Each peer creates its own copy.
//   auto bomb = makeScene<CobaltBomb>("content/gadgets/cobaltbomb/CobaltBomb");
//   bomb->teamId = "team1";
//   Level->viewports->addElement(bomb); // leave it at the world's origin; it frees itself
//
// The timeline "boom" in its scene says when it scans, when the ground bursts and when it explodes.
#pragma once
#include "engine/scene/Node2D.h"

class CobaltEffect;
class Line;
class Monster;
class Timer;

class CobaltBomb : public Node2D {
    NODE(CobaltBomb, Node2D)
public:
    std::string teamId;
    struct Target {
        Weak<Monster> monster;
        Line* line;
        CobaltEffect* flash;
    };
    std::vector<Target> monsters;

    void startMonsterScan();
    void groundBursts();
    void explode();

    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;

private:
    void scan();
    void killMonster(Monster* monster);
    CobaltEffect* showEffect(const char* name, Vec2 at);
    void end();

    Node2D* orbs = nullptr;
    Timer* scanTimer = nullptr;
    bool bright = false; // the beams flicker: bright in every other frame
};
