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
    Signal<Vec2, Node*> tentacle_attached, tentacle_detached;
    Shared<ValueCurve> speed_curve;   // speed of a claw along its way
    bool grid_attach_enabled = false; // it can hold on to the air, where there are no walls
    bool is_spread_mode = false;      // true while the body stands or digs
    double tarrow_move_speed = 50;

    // ---- climbing ----
    void update_follow(Vec2 input, Vec2 velocity, const Node* tile, bool digs);
    void check_and_detach_overstretched(); // of all claws, even the last one that holds the body
    Vec2 constrain_movement(Vec2 desired, double dt) const;
    void force_attach_all(const Node* tile, Vec2 direction);
    int get_planted_count() const;
    bool is_all_detached() const; // true if no claw holds anything or is about to
    void let_go();
    void holdHandle(Node2D* next); // one claw stays at the moving handle; null: it lets go

    // ---- hitting ----
    void assign_initial_mining_tentacles(Tentacle::Target target);
    void update_mining_target(std::optional<Tentacle::Target> target);
    void clear_mining_tentacles();
    bool has_mining_tentacles() const { return !mining_tentacles.empty(); }
    const std::vector<Tentacle*>& get_mining_tentacles() const { return mining_tentacles; }
    void set_speed_buildup(double share);

    // ---- carrying; none if there is no such arm ----
    Tentacle* get_carrying_tentacle() const;
    Tentacle* get_available_carrying_tentacle() const;
    Tentacle* get_farthest_available_tentacle(Vec2 from) const;

    void set_color(const std::string& colorId);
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
    void reattach_during_mining(Tentacle& arm, const Node* tile);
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
    std::vector<Tentacle*> mining_tentacles; // in the order in which they take turns
    Weak<Node2D> handle;
    Vec2 velocity, last_input_dir, stability_anchor_position;
    int spread_redistributions = 0;
};
