// Sends drones to fetch loose ore and leads them home. The host decides which drone fetches what and by which
// path; the other peers hear each decision and move their own copies.
//
//   Dispatcher: { class: DroneDispatcher, drone: content/gadgets/droneyard/TransportDrone }
//
//   dispatcher->init(teamId);
//   dispatcher->setAmount(3);
//   dispatcher->keep(save); // in the parent's `keep`, which saves and sends the drones with its own state
#pragma once
#include "content/gadgets/droneyard/TransportDrone.h"
#include <map>

class Drop;
class Kolv;

class DroneDispatcher : public Node2D {
    NODE(DroneDispatcher, Node2D)
public:
    std::string drone; // path of the drone's scene
    std::string teamId;
    void init(const std::string& teamId);
    void setAmount(int count);
    void setBaseSpeed(double speed);                   // for all of its drones
    void networkSpawnDrone();                          // on the host: one more drone
    std::vector<TransportDrone*> getOwnDrones() const; // in the order in which they were added
    void remove();                                     // removes all drones on this peer
    void dispatch();                                   // on the host: sends waiting drones to loose ore

    void keep(SaveRecord& save); // saves and restores the drones and their errands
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
    double baseSpeed = 0;            // 0: each drone has the speed of its scene
    double clock = 0, nextPass = 0;  // seconds; at `nextPass` the host calls `dispatch` again
    std::map<int, double> unreached; // drops that no path led to, and the time until which they are ignored
};
