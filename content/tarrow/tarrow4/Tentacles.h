// Controls the four arms of the fourth Tarrow: which claw lets go, where the next one grips, which ones hit
// and which one carries. The Tarrow moves the body; this class says how far it can go.
#pragma once
#include "content/tarrow/tarrow4/Tentacle.h"
#include "engine/math/ValueCurve.h"

class RayNode;

class Tentacles : public Node2D {
    NODE(Tentacles, Node2D)
public:
    static constexpr int TENTACLE_COUNT = 4;
    static constexpr double REACH = 65;    // pixels
    static constexpr double MIN_DIST = 10; // pixels between two holds

    std::vector<Tentacle*> tentacles;
    Signal<Vec2, Node*> tentacleAttached, tentacleDetached;
    Shared<ValueCurve> speedCurve;  // factor for a claw's speed along its way
    bool gridAttachEnabled = false; // true in the rooms before a run: claws may hold on to the air
    bool isSpreadMode = false;      // true while the body stands or digs
    double tarrowMoveSpeed = 50;

    // ---- climbing ----
    void updateFollow(Vec2 input, Vec2 velocity, const Node* tile, bool digs);
    void checkAndDetachOverstretched(); // lets go of holds out of reach, even the last one
    Vec2 constrainMovement(Vec2 desired, double dt) const;
    void forceAttachAll(const Node* tile, Vec2 direction);
    int getPlantedCount() const;
    bool isAllDetached() const; // true if no claw holds anything or is about to
    void letGo();
    void holdHandle(Node2D* next); // one claw stays at the moving handle; null: it lets go

    // ---- hitting ----
    void assignInitialMiningTentacles(Tentacle::Target target);
    void updateMiningTarget(std::optional<Tentacle::Target> target);
    void clearMiningTentacles();
    bool hasMiningTentacles() const { return !miningTentacles.empty(); }
    const std::vector<Tentacle*>& getMiningTentacles() const { return miningTentacles; }
    void setSpeedBuildup(double share);

    // ---- carrying: nullptr if there is no such arm ----
    Tentacle* getCarryingTentacle() const;
    Tentacle* getAvailableCarryingTentacle() const;
    Tentacle* getFarthestAvailableTentacle(Vec2 from) const;

    void setColor(const std::string& colorId);
    void onBuilt() override;
    void frame(double dt) override;

private:
    Vec2 body() const { return globalPosition(); }
    bool mayLetGo(const Tentacle& arm, Vec2 input, const Node* tile, bool digs);
    bool isCrowded(const Tentacle& arm) const;
    bool isBehind(const Tentacle& arm, Vec2 input) const;
    std::array<int, 4> plantedByQuadrant() const;

    void followHandle();
    void seekHold(Tentacle& arm, Vec2 input, const Node* tile);
    void reattachDuringMining(Tentacle& arm, const Node* tile);
    bool plantBeside(Tentacle& arm, double direction, int side, const Node* tile);
    bool probe(Tentacle& arm, double angle, const Node* tile, bool ahead = false);
    bool probeAbout(Tentacle& arm, double angle, double step, int steps, const Node* tile,
                    bool ahead = false);
    bool probeAround(Tentacle& arm, const Node* tile);
    bool holdAir(Tentacle& arm, double angle);
    bool isTaken(const Tentacle& arm, Vec2 point) const;
    std::optional<Vec2> idlePlace(const Tentacle& arm) const;

    Node2D* centre = nullptr;
    RayNode* ray = nullptr;
    std::vector<Tentacle*> miningTentacles; // in the order in which they take turns
    Weak<Node2D> handle;
    Vec2 velocity, lastInputDir, stabilityAnchorPosition;
    int spreadRedistributions = 0;
};
