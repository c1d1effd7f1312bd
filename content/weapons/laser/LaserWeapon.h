// The first Kolv's main weapon: a cannon that rides over the hull and burns the first monster in its beam.
// The peer with authority moves it and does the damage; all peers show the beam.
#pragma once
#include "content/weapons/PrimaryWeapon.h"
#include "systems/data/Data.h"

class AnimatedSprite;
class Collider;
class Laser;
class Line;
class RayNode;
class Sound;
class Sprite;

class LaserWeapon : public PrimaryWeapon, public PathRider {
    NODE(LaserWeapon, PrimaryWeapon)
public:
    static constexpr int VARIANTS = 5;
    void init(CupolaPath* cupolaPath) override;
    void remove() override;
    void start() override;
    void stop() override;
    void inputs(Vec2 moveValue, double fireValue, double specialValue, Vec2 mouseGlobal) override;
    Bytes getDeltaData() override;
    void setDeltaData(const Bytes& data) override;
    std::string getFireName() const override { return "level.station.battle.navbar.shoot"; }
    void setLaserVariant(int64_t variant);

    bool inputReady = false; // true once it has unfolded
    bool firing = false;
    double currentSpeed = 0; // shares of the rail a second
    int variant = 0;
    Laser* laser = nullptr;

    void onBuilt() override;
    void physicsStep(double dt) override;

private:
    void setHitsProjectiles(bool learned);
    void setBends(bool learned);
    struct Sight {
        Collider* target; // null if the way is free
        double bend;      // angle from straight ahead to the target
        Vec2 end;         // end of the beam as if it didn't bend
    };
    Value value(std::string_view key) const { return Data->ofOr(teamId, key, 0); }
    bool isPlaying(std::string_view state) const;
    void play(std::string_view state);
    void onCannonFinished();

    double drive(double dt);
    double follow();
    Sight look() const;
    void aim(const Sight& sight);
    void burn(const Sight& sight, double dt);
    void rollWheels(double way);

    void startFiring();
    void stopFiring();
    void scatterBeam(double from, double to, double density); // creates sparks along a part of the beam

    std::vector<RayNode*> rays; // the beam follows the first ray that hits something
    Line* aimLine = nullptr;
    Sprite *base = nullptr, *extension = nullptr;
    AnimatedSprite* cannon = nullptr;
    Sound* moveSound = nullptr;
    double acceleration = 0; // how closely the speed follows its goal, 0 to 1
    double wheels = 0;       // frame of the base's picture
    bool skipFrame = false;  // true while the beam has no length yet
    int hitState = 0;        // 1: burns a target; 0: has just lost it; -1: no target
};
