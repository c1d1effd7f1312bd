// A bundle of drops that moves by itself. It flies in the direction in which it was shot, or follows its
// player's Tarrow. It falls apart once the pull on its members has run out.
//
// The host moves the members and decides which ones are lost. `Drops` creates the bundle on all peers and
// sends its position.
#pragma once
#include "content/map/drops/DropBundle.h"

class Carryable;
class Line;
class Tarrow;

class Bundle : public DropBundle {
    NODE(Bundle, DropBundle)
public:
    std::string playerId;
    Vec2 direction;       // zero: it stays where it is
    double goalSpeed = 0; // pixels a second
    bool isLed = false;   // true: follows its player's Tarrow

    void start(const std::vector<Carryable*>& group, const std::string& playerId, Vec2 aim,
               bool isLed) override;
    void addCarryable(Carryable* carryable, double duration) override;
    std::vector<Carryable*> members() const;

    bool startedInCenter() const override;
    void removeCarryInfluence(CarryInfluence* influence) override;

    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void onReady() override;
    void physicsStep(double dt) override;

private:
    struct Member {
        uint16_t uid = 0;
        float strength = 0;
        void keep(SaveRecord& save) { save("uid", uid)("strength", strength); }
    };
    struct Lead {
        Vec2 way;
        double far = 0, strength = 1, nearest = 0, speed = 0;
    };

    void release(Carryable& carryable) const;
    double asideOfKolv(Vec2 place) const;
    Lead follow(const Tarrow& leader) const;
    Vec2 goal(const Lead& lead, bool& stopsInShaft) const;
    void moveMembers(const Lead& lead, double dt);
    void showLine(const Tarrow* leader, const Lead& lead);

    std::vector<Weak<CarryInfluence>> carryInfluences; // of the members, in the order in which they joined
    std::vector<Member> awaited;                       // members that may not be in the tree yet
    Vec2 lastCenterPos, velocity;
    bool hasCenter = false;
    Line* leaderLine = nullptr;
    Node2D* marker = nullptr; // the middle of the bundle, where its sounds come from
};
