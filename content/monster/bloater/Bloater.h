// A sac of eggs that circles high beside the Kolv and does no damage. It arrives wounded, and heals. Once it
// is healthy, it shrivels. If it is shot down, it swells for a second and bursts, and larvae fall out of its
// eggs. The host decides when it swells or shrivels.
#pragma once
#include "content/monster/FlyingMonster.h"
#include "engine/physics/Shape.h"
#include "engine/render/AnimatedSprite.h"

class BloaterEgg;

class Bloater : public FlyingMonster {
    NODE(Bloater, FlyingMonster)
public:
    enum Phase : uint8_t { ENTER, BLOAT, DIE, SHRIVEL }; // packets contain these numbers
    Phase phase = ENTER;

    static Bytes getSpawnData(const std::string& variant, const std::string& teamId);
    bool setSpawnData(PackedByteStream& in) override;
    void remoteSetPhase(int phase, PackedByteStream& in) override;

    void init() override;
    void subProcess(double dt) override;
    void stagger() override { calmDown(STEP); }
    void handleDamage() override;
    void hearHealth(float health) override;
    void animateDeath() override;
    void animationEnded() override;
    void startLeaving() override;
    void leave(double dt) override { rise(dt, 1, 0); }
    void onBuilt() override;
    Vec2 getCenter() const override { return skin->globalPosition(); } // moves a little with the health

protected:
    void record(Record& r) override;

private:
    struct Part { // a part of its back; it rises as the bloater loses health
        Node2D* node;
        double y, rise; // pixels: its y at full health, and how far it can rise
    };
    void fly(std::vector<Curve::Point> way);
    void circle();
    void tell(Phase next);
    void enter(Phase next);
    void swell();
    void shrivel();
    void burst();
    void throwLarvae();
    void calmDown(double dt);
    void wobble(double dt);
    void raiseBack(double dt);
    void showEggs(bool shown);
    double healthyShare() const; // the share of its full health with which it arrives

    std::vector<BloaterEgg*> eggs;
    std::vector<Part> back;
    std::vector<AnimatedSprite*> covers;
    Shape* skin = nullptr;
    AnimatedSprite *head = nullptr, *tail = nullptr;
    std::string side;
    Vec2 middle; // the point around which it circles
    int larvae = 0;
    float heard = 0; // the last health that the host has sent
    // Seconds since it began to swell; since the last hit; and since it began to move its head and tail.
    double swollen = 0, sinceHit = 1, time = 0;
    double eggsShown = 0;
};
