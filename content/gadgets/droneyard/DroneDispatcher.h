// Sends drones for the ore that lies loose, and leads them home. The host decides who fetches what by which
// way, and tells the others each step; every peer flies its own copies. They belong to whoever has the
// dispatcher, right above it, and travel in what that keeps:
//
//   Dispatcher: { class: DroneDispatcher, drone: content/gadgets/droneyard/TransportDrone }
//
//   dispatcher->init(teamId);
//   dispatcher->setAmount(3);
#pragma once
#include "content/gadgets/droneyard/TransportDrone.h"
#include <map>

class Drop;
class Kolv;

class DroneDispatcher : public Node2D {
    NODE(DroneDispatcher, Node2D)
public:
    std::string drone; // its scene
    std::string teamId;
    void init(const std::string& teamId);
    void setAmount(int count);
    void setBaseSpeed(double speed);                   // of all its drones
    void networkSpawnDrone();                          // on the host: one more drone
    std::vector<TransportDrone*> getOwnDrones() const; // in the order in which they came
    void remove();                                     // all of them, on this peer
    void dispatch();                                   // on the host: a task for each that waits

    void keep(SaveRecord& save); // its drones with their errands
    void frame(double dt) override;
    void onLeave() override { remove(); }

private:
    void settleAmount();
    void take(const Errand& errand);
    void launch(TransportDrone* fresh, const Errand& errand);
    void tell(TransportDrone& drone, Errand next);
    void told(Bytes errand);
    void killDrone(int64_t uid);

    std::vector<Drop*> looseDrops() const;
    Vec2 shaft() const;
    std::vector<Vec2> findWay(Vec2 from, Vec2 to) const;
    bool isAtOthers(Vec2 place) const;
    std::vector<Vec2> findWayToDrop(Vec2 from, Vec2 drop) const;
    void pickUp(TransportDrone* drone);
    void sendHome(TransportDrone* drone);
    void retrieve(TransportDrone* drone);
    void stop(TransportDrone* drone);

    std::vector<Weak<TransportDrone>> drones;
    int amount = 0;
    double baseSpeed = 0;            // until it is set each flies at its own
    double clock = 0, nextPass = 0;  // seconds
    std::map<int, double> unreached; // drops to which no way led, and until when they are left alone
};
