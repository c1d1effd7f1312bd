// The four arms of the fourth Tarrow as one: which claw lets go, where the next one grips, which strike and
// which one carries. How the body moves is the Tarrow's business; this says what it can reach.
#pragma once
#include "content/tarrow/tarrow4/Tentacle.h"
#include "engine/math/ValueCurve.h"

class RayNode;

class Tentacles : public Node2D {
    NODE(Tentacles, Node2D)
public:
    static constexpr int TENTACLE_COUNT = 4;
    static constexpr double REACH = 65;    // pixels
    static constexpr double MIN_DIST = 10; // between two holds

    std::vector<Tentacle*> tentacles;
    Signal<Vec2, Node*> tentacle_attached, tentacle_detached;
    Shared<ValueCurve> speed_curve;   // of a claw on its way
    bool grid_attach_enabled = false; // where there are no walls it holds on to the air
    bool is_spread_mode = false;      // the body stands, or digs
    double tarrow_move_speed = 50;

    // ---- climbing ----
    void update_follow(Vec2 input, Vec2 velocity, const Node* tile, bool digs);
    void check_and_detach_overstretched(); // the last one too
    Vec2 constrain_movement(Vec2 desired, double dt) const;
    void force_attach_all(const Node* tile, Vec2 direction);
    int get_planted_count() const;
    bool is_all_detached() const; // and none on its way
    void let_go();
    void holdHandle(Node2D* next); // one hand stays at it while it moves; none: that lets go

    // ---- striking ----
    void assign_initial_mining_tentacles(Tentacle::Target target);
    void update_mining_target(std::optional<Tentacle::Target> target);
    void clear_mining_tentacles();
    bool has_mining_tentacles() const { return !mining_tentacles.empty(); }
    const std::vector<Tentacle*>& get_mining_tentacles() const { return mining_tentacles; }
    void set_speed_buildup(double share);

    // ---- carrying; none if it has no such arm ----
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
