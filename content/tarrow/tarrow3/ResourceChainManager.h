// The loads that hang in a row behind a jumper or a blade, each on the one before it. The host pulls them;
// the other peers only keep their copies from falling too far behind.
//   chain->carrier = this, chain->loads = &carriedCarryables;      // in the order in which they hang
//   chain->setupCarryable(load);                                   // and detachBody, once the load is let go
//   chain->updateChains(dt, velocity());                           // in each step of the carrier
#pragma once
#include "content/shared/Carryable.h"
#include "engine/render/Line.h"

class ResourceChainManager : public Line {
    NODE(ResourceChainManager, Line)
public:
    static constexpr std::string_view SCENE = "content/tarrow/tarrow3/ResourceChain";
    static constexpr double CARRY_FOLLOW_REST_DISTANCE = 14, CARRY_CARRIED_GRAVITY_SCALE = 2.8;

    Node2D* carrier = nullptr; // the parent of this node
    Node2D* hook = nullptr;    // where the first link begins; none: at the carrier
    std::vector<Weak<Carryable>>* loads = nullptr;
    // Emitted for a load that is stuck, and for each load behind it: they have to be dropped.
    Signal<Carryable*> caught;

    void setupCarryable(Carryable* load);
    void detachBody(Carryable* load);
    void updateChains(double dt, Vec2 carrierVelocity);
    void gather();           // pulls the loads to the carrier, to hand them over
    bool isGathered() const; // true if the first load is near the carrier and hardly moves

    void onReady() override;
    void frame(double dt) override;

private:
    struct Link {
        Weak<Carryable> load;
        // What `detachBody` restores: whether the load collided with drops, drops with the load, and the load
        // with rock.
        bool metDrops, stoodAmongDrops, metRock;
        double stuck = 0; // seconds for which the load has been stuck
        Vec2 last;
    };
    Link* linkOf(const Carryable* load);
    void pull(double dt, Vec2 carrierVelocity);
    void keepClose(Vec2 carrierVelocity);
    bool isStuck(Link& link, Vec2 previous, double dt);

    std::vector<Link> links;
};
