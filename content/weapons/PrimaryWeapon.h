// A main weapon of a Kolv. Every peer shows its shots. Only the peer with authority, whose player sits at the
// weapon, decides what they hit. It sends the hits to the host, which applies them to the real monsters.
#pragma once
#include "engine/core/Value.h"
#include "engine/net/Call.h"
#include "engine/scene/Node2D.h"

class CupolaPath;
class PackedByteStream;
struct Hittable;

class PrimaryWeapon : public Node2D {
    NODE(PrimaryWeapon, Node2D)
public:
    // ---- set before it is used ----
    std::string teamId;        // set before it enters the tree
    int64_t UID = 0;           // the same on all peers; 32 bits
    bool showcaseMode = false; // in menus: ignores the mouse
    int deviceId = 0;          // device of the player who sits at it

    // ---- for derived classes ----
    virtual void init(CupolaPath*) {}
    bool started = false;   // true while a player fights with it
    virtual void start() {} // called on every peer
    // Called on every peer, right after a call of `inputs` with zeros. That call matters only on the peer
    // with authority.
    virtual void stop() {}
    // Called in each step of a battle, only on the machine of the player who fights. Steering goes from -1 to
    // 1, both triggers from 0 to 1. `mouseGlobal` is the pointer's position in the world, or zero.
    virtual void inputs(Vec2 /*move*/, double /*fire*/, double /*special*/, Vec2 /*mouseGlobal*/) {}
    virtual Bytes getDeltaData() { return {}; } // must always have the same length
    virtual void setDeltaData(const Bytes&) {}  // must ignore data of another length
    // The state for a client that joins, also between battles: orbs and other things in the world.
    virtual Bytes getInitialData() { return getDeltaData(); }
    virtual void setInitialData(const Bytes& data) { setDeltaData(data); }
    virtual std::string getFireName() const { return ""; } // the key of a text; empty: no hint
    virtual std::string getSpecialName() const { return ""; }

    // ---- helpers for all kinds ----
    bool isMine() const; // true if this peer has authority over it
    // Runs a shot or an impact on all peers, reliably, and on this one first. Only the peer with authority
    // may call this, and the class record must list the call with `FromOwner`.
    //   showToAll(remote(this, &SwordWeapon::throwJavelin, place, angle));
    static void showToAll(const Call& call);
    Vec2 move; // present steering, from -1 to 1; most weapons only use x
    // The place at which the weapon should point. A second weapon on the same rail mirrors the first.
    Vec2 goalOf(Vec2 mouseGlobal) const;
    bool followsPointer(Vec2 mouseGlobal) const; // true if the player aims with the mouse
    // Returns false if the player doesn't aim with the mouse. Otherwise sets `move` so that the barrel turns
    // toward the pointer, faster the farther it has to turn, and sets `speed` to 0 if the direction changes.
    bool steerToPointer(Vec2 mouseGlobal, const Node2D& barrel, double eagerness, double& speed);

    // ---- hits ----
    void hitMonster(Hittable* monster, std::string source, double damage, double stun);
    struct Hit {
        int64_t uid = 0;
        std::string source;
        double damage = 0, stun = 0;
    };
    std::vector<Hit> hitMonsterUIDs;           // hits that the host doesn't know yet
    Bytes getHitData();                        // also empties hitMonsterUIDs
    void setHitData(const Bytes& bytes) const; // called on the host; a damaged packet has no effect at all

    void onEnter() override { join(teamId + "-primaryweapon"); }
};

class PathProbe;
// A weapon that rides on the rail over the hull. The second weapon of a station is `inverse`: it mirrors the
// first one.
struct PathRider {
    virtual ~PathRider() = default;
    bool inverse = false;
    double remotePosition = 0;
    Weak<PathProbe> pathProbe;
    virtual void remove() = 0;
};
