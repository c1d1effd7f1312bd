// The second Kolv's main weapon: a blade on a carriage that races over the rail. Swung through monsters it
// cuts them, the more the faster it is; stabbed out it flies where one steers it, and comes home along its
// own trail; charged long enough it is thrown. Its base strikes shots out of the air.
//
// Whoever has authority over it moves it, decides each stab and throw, and hits; it tells all others, who
// show the same.
#pragma once
#include "content/weapons/PrimaryWeapon.h"
#include "engine/physics/Area.h"
#include "game/Listeners.h"
#include "systems/data/Data.h"
#include <map>

class AnimatedSprite;
class Line;
class Particles;
class RayNode;
class Shape;
class Sound;
class Sprite;

class SwordWeapon : public PrimaryWeapon, public PathRider, public LossListener {
    NODE(SwordWeapon, PrimaryWeapon)
public:
    static constexpr int BLADES = 6;
    static constexpr double javelinMaxCharge = 0.6;

    // ---- what every main weapon does ----
    void init(CupolaPath* cupolaPath) override;
    void remove() override;
    void start() override;
    void stop() override;
    void inputs(Vec2 moveValue, double fireValue, double specialValue, Vec2 mouseGlobal) override;
    Bytes get_delta_data() override;
    void set_delta_data(const Bytes& buffer) override;
    Bytes get_initial_data() override; // and how far the blade is out
    void set_initial_data(const Bytes& buffer) override;
    std::string getFireName() const override;
    std::string getSpecialName() const override;

    // ---- the carriage ----
    double speed = 0; // in shares of the rail a second

    // ---- the stab: out, back, and a rest ----
    bool extending = false, retracting = false;
    double bladeExtension = 0; // pixels along its trail
    double cooldown = 0;
    int remainingPierceDamage = 0; // what it can still do before it turns back
    double javelinCharge = 0;      // up to javelinMaxCharge
    Node2D* blade = nullptr;

    void onGameLost() override;
    void onBuilt() override;
    void physicsStep(double dt) override;
    void frame(double dt) override; // developers try its upgrades by keys

private:
    Value value(std::string_view key) const { return Data->ofOr(teamId, key, 0); }
    double real(std::string_view key) const { return value(key).real(); }
    double range() const; // of a stab
    Sound* sound(std::string_view name) const;
    bool fights() const { return started; }
    bool isReady() const { return started && !extending && !retracting && cooldown <= 0; }
    void shake(double strength, double seconds) const;

    // What its upgrades change.
    void setBlade(int number);
    void setBase(int level);
    void setArrowHead(int stage);
    void setElectricity(double damage);
    void playBlade(const std::string& animation);

    void ride(double dt);
    double steer(double dt);
    void meetEnd(double place);
    void sweep();
    void rest();

    // SwordStab.cpp
    void extend();
    void retract(double extension, int budget);
    void turnBack(); // tells it
    void fly(double dt);
    void skim();
    void beginWayHome();
    void comeHome(double dt);
    void sheathe();
    void recharge(double dt);
    void charge(double dt);
    void throwJavelin(Vec2 place, double angle);

    // SwordHits.cpp
    void strike(double dt);
    void stab();
    void slice();
    void recoil();
    void networkImpact();
    void impact();
    void burst(Vec2 place, double angle);
    void reflect(Area* area);

    // SwordLook.cpp
    void updateFilling();
    void showCharge();
    void showSpeed();
    void aim();
    void sparkOn();

    double fireValue = 0, specialValue = 0;
    double power = 0; // 0 to 1: how much of the steering is felt
    double additionalBreakFromMouse = 0, brakeCooldownAfterBounce = 0;
    double extendRotation = 0, extendPause = 0; // turn rate of a stab; seconds that a bang holds it
    double maxExtension = 0, maxCooldown = 0;   // where it turned back; what it then had to rest
    bool calledBack = false;                    // the stab is to turn back at maxExtension
    bool javelinShot = false, lost = false;
    double pace = 0; // how fast the carriage moved in the last step, in which it touched whom it now hits
    std::map<int64_t, double> piercedMonsters;      // by number: seconds until a stab may hurt them again
    std::vector<Weak<Area>> touched;                // since the last step
    std::vector<Shape*> followBladeCollisionShapes; // where the blade has just been
    Vec2 lastHitAreaPosition;
    int model = 0, arrowHead = 0; // the blade's number; its fins' stage, 0: none

    AnimatedSprite *bladeSprite = nullptr, *base = nullptr, *baseEffect = nullptr, *sparks = nullptr,
                   *javelinGlow = nullptr;
    Sprite *filling = nullptr, *bombTip = nullptr, *arrowLeft = nullptr, *arrowRight = nullptr;
    Area *hitArea = nullptr, *reflectionArea = nullptr;
    Shape *bladeShape = nullptr, *arrowShape = nullptr;
    RayNode* aimRay = nullptr;
    Line *aimLine = nullptr, *trail = nullptr;
    Particles *moveParticles = nullptr, *bladeParticles = nullptr, *chargeParticles = nullptr;
    Sound* moveSound = nullptr;
};
