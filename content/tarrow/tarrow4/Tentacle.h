// One arm of the fourth Tarrow: its claw plants itself on a surface and holds it while the body climbs,
// carries up to three things, or strikes as a fist.
//
// The claw's position is kept in the world, so it stands still while the body moves. Arms aren't
// synchronised: each peer moves them according to its copy of the Tarrow.
#pragma once
#include "content/tarrow/tarrow4/Tarrow4GameplaySettings.h"
#include "engine/scene/Node2D.h"
#include <optional>

class AnimatedSprite;
class Carryable;
class Line;
class Particles;
class Tarrow;
class Texture;
class Tentacles;

class Tentacle : public Node2D {
    NODE(Tentacle, Node2D)
public:
    static constexpr int MAX_CARRIED = Tarrow4GameplaySettings::MAX_CARRY;
    int side = 1; // 1: on the right of the body, -1: on the left

    // ---- holding on to a surface, or to a point in the air where there are no walls ----
    Signal<Vec2, Node*> attached, detached; // the place, and the thing if it still exists
    Vec2 attachmentPoint;                   // moves together with the thing that it holds
    double cooldownTimer = 0;               // seconds for which it doesn't let go by itself
    double attachmentCooldown = 0.2;
    void attachTo(Node* target, Vec2 point, Vec2 from, Vec2 normal = {});
    void detach();
    bool isGrounded() const { return grip == Grip::Planted && !held.gone(); }
    // True if the claw holds on to something, or is on its way there.
    bool isAttached() const { return grip == Grip::Travelling || isGrounded(); }
    bool canDetach() const { return cooldownTimer <= 0; }
    Node* attachedTile() const { return held; }
    Vec2 getClawPos() const { return claw; }
    void setIdlePos(Vec2 world) { idleTarget = world; }

    // ---- carrying: see TentacleCarrying.cpp ----
    std::vector<Weak<Carryable>> carriedResources; // in the order in which it took them
    bool isGrabbing = false;                       // true while the claw reaches for the newest load
    bool isCarrying() const { return !carriedResources.empty(); }
    bool canCarry() const { return int(carriedResources.size()) < MAX_CARRIED; }
    void grabResource(Carryable* load);
    void dropResource(Carryable* load);
    static Vec2 getCarryOffset(size_t slot);

    // ---- striking: see TentacleMining.cpp ----
    struct Target {
        Vec2 centre;
        bool isPoint = false; // hit this point itself, not the near side of a tile
        bool operator==(const Target&) const = default;
    };
    bool isMining = false;
    void setMiningMode(std::optional<Target> target); // without a target it waits at the shoulder
    void leaveMiningMode();
    bool canHit() const { return isMining && miningTarget && motion != Motion::Punch; }
    void startHit(double duration); // a short punch from the present position
    bool canStartMiningAttack() const { return isMining && miningTarget && !isStriking(); }
    void startMiningAttack(double duration); // a full blow with a swing
    bool isStriking() const { return motion == Motion::Strike; }
    // True if a blow has landed since the last call.
    bool acknowledgeMiningAttack() { return std::exchange(hasLanded, false); }
    void setSpeedBuildup(double share); // for the trail behind the fist; 1: full speed

    void setTexture(const Shared<Texture>& texture);
    void onBuilt() override;
    void onReady() override;
    void physicsStep(double dt) override;
    void frame(double dt) override;

private:
    friend class Tentacles;
    enum class Grip : uint8_t { None, Travelling, Planted };
    enum class Motion : uint8_t { Home, Punch, Ready, Strike };

    Vec2 body() const;
    void travel(double dt);
    void moveClaw(Vec2 to, double dt);
    void spring(Vec2 to, double stiffness, double damping, double dt);
    void idle(double dt);

    void carry(double dt);
    void pullAnchor(Carryable& anchor, Vec2 goal) const;
    Carryable* heaviest() const;

    void mine(double dt);
    void punch(double dt);
    void strike(double dt);
    void aim(double penetration, double aside);
    void lookAtTarget();
    Vec2 shoulder() const;

    void draw(Vec2 end, double dt);
    std::vector<Vec2> holdingCurve(Vec2 end, double dt);
    std::vector<Vec2> hangingCurve(Vec2 end, double sag) const;
    std::vector<Vec2> strikingCurve(Vec2 end) const;

    Tentacles* parentTentacles = nullptr;
    Tarrow* tarrow = nullptr;
    AnimatedSprite* clawSprite = nullptr;
    Line* arm = nullptr;
    Particles *hitParticles = nullptr, *speedParticles = nullptr;

    Vec2 claw, clawVelocity, idleTarget; // in the world
    Vec2 clawBefore, bodyBefore;         // positions one step earlier
    Grip grip = Grip::None;
    Weak<Node> held;
    Vec2 attachedNormal, arcStart;
    double arcProgress = 0;

    Motion motion = Motion::Home;
    std::optional<Target> miningTarget;
    bool hasLanded = false;
    double elapsed = 0, duration = 0, strikeAngle = 0, clawAngle = 0;
    Vec2 motionStart, strikePoint;

    // How far the drawn arm bends, and into which form: -1 is an S, 1 an arc.
    double viewCurveBase = 0, currentSFactor = 1;
    Vec2 currentBendVec;
};
