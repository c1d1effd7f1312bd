// The second Kolv's main weapon: a blade on a carriage that moves quickly over the rail. Faster swings cut
// monsters more deeply. In a stab the blade flies out, can be steered, and returns along its trail. With an
// upgrade the player throws blades instead, after charging them. The base destroys shots, and with an upgrade
// throws them back.
//
// The peer with authority moves it, decides about stabs and throws, and does the damage. The other peers show
// the same.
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

    // ---- functions of all main weapons ----
    void init(CupolaPath* cupolaPath) override;
    void remove() override;
    void start() override;
    void stop() override;
    void inputs(Vec2 moveValue, double fireValue, double specialValue, Vec2 mouseGlobal) override;
    Bytes getDeltaData() override;
    void setDeltaData(const Bytes& buffer) override;
    Bytes getInitialData() override; // also contains how far the blade is out
    void setInitialData(const Bytes& buffer) override;
    std::string getFireName() const override;
    std::string getSpecialName() const override;

    // ---- the carriage ----
    double speed = 0; // shares of the rail a second

    // ---- the stab: the way out, the way back, and a cooldown ----
    bool extending = false, retracting = false;
    double bladeExtension = 0; // how many pixels it is out, along its trail
    double cooldown = 0;
    int remainingPierceDamage = 0; // damage that it can still do before it turns back
    double javelinCharge = 0;      // up to javelinMaxCharge
    Node2D* blade = nullptr;

    void onGameLost() override;
    void onBuilt() override;
    void physicsStep(double dt) override;
    void frame(double dt) override; // keys for developers who try its upgrades

private:
    Value value(std::string_view key) const { return Data->ofOr(teamId, key, 0); }
    double real(std::string_view key) const { return value(key).real(); }
    double range() const; // how far a stab reaches
    Sound* sound(std::string_view name) const;
    bool fights() const { return started; }
    bool isReady() const { return started && !extending && !retracting && cooldown <= 0; }
    void shake(double strength, double seconds) const;

    // Upgrades change the blade, the base, the fins and the lightning on the blade.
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

    // These functions are in SwordStab.cpp.
    void extend();
    void retract(double extension, int budget);
    void turnBack(); // also tells the other peers
    void fly(double dt);
    void skim();
    void beginWayHome();
    void comeHome(double dt);
    void sheathe();
    void recharge(double dt);
    void charge(double dt);
    void throwJavelin(Vec2 place, double angle);

    // These functions are in SwordHits.cpp.
    void strike(double dt);
    void stab();
    void slice();
    void recoil();
    void networkImpact();
    void impact();
    void burst(Vec2 place, double angle);
    void reflect(Area* area);

    // These functions are in SwordLook.cpp.
    void updateFilling();
    void showCharge();
    void showSpeed();
    void aim();
    void sparkOn();

    double fireValue = 0, specialValue = 0;
    double power = 0; // how strongly the steering works, 0 to 1
    double additionalBreakFromMouse = 0, brakeCooldownAfterBounce = 0;
    double extendRotation = 0, extendPause = 0; // turning speed of a stab; seconds of halt after its bomb
    // Extension at which the blade turned back; length of the present cooldown.
    double maxExtension = 0, maxCooldown = 0;
    bool calledBack = false; // the stab has to turn back at maxExtension
    bool javelinShot = false, lost = false;
    double pace = 0; // how fast the carriage really moved in the last step: faster swings cut more deeply
    std::map<int64_t, double> piercedMonsters;      // by UID: seconds until a stab may hurt the monster again
    std::vector<Weak<Area>> touched;                // areas touched since the last step
    std::vector<Shape*> followBladeCollisionShapes; // shapes at the blade's previous positions
    Vec2 lastHitAreaPosition;
    int model = 0, arrowHead = 0; // number of the blade; level of its fins, 0 for none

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
