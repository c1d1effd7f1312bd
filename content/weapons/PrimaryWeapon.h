// A main weapon of a Kolv. Every peer shows its shots, but only the one with authority over it, whose player
// sits at it, decides what they hit; the host hears of those hits and applies them to the real monsters.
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
    // ---- told before it is used ----
    std::string teamId;        // before it enters the tree
    int64_t UID = 0;           // the same on all peers, 32 bits
    bool showcaseMode = false; // in menus: deaf to the pointer
    int deviceId = 0;          // of the player who sits at it

    // ---- what each kind does ----
    virtual void init(CupolaPath*) {}
    bool started = false;   // in battle
    virtual void start() {} // on every peer
    virtual void stop() {}  // comes after an input of zeros, which only the peer with authority heeds
    // In every step of a battle: steering -1 to 1, both triggers 0 to 1, the pointer in the world or zero.
    virtual void inputs(Vec2 /*move*/, double /*fire*/, double /*special*/, Vec2 /*mouseGlobal*/) {}
    virtual Bytes get_delta_data() { return {}; } // its length never changes
    virtual void set_delta_data(const Bytes&) {}  // ignores data of another length; called only in battle
    // For a client that joins, also between battles: orbs and other things that hang in the world.
    virtual Bytes get_initial_data() { return get_delta_data(); }
    virtual void set_initial_data(const Bytes& data) { set_delta_data(data); }
    virtual std::string getFireName() const { return ""; } // keys of texts; empty: no hint
    virtual std::string getSpecialName() const { return ""; }

    // ---- what helps all kinds ----
    bool isMine() const; // this peer drives it
    // Runs a shot or an impact on all peers, reliably, and on this one first. Only the peer that drives the weapon
    // calls this: the record of the call says `FromOwner`.
    //   showToAll(remote(this, &SwordWeapon::throwJavelin, place));
    static void showToAll(const Call& call);
    Vec2 move;                           // -1 to 1; most only steer by x
    Vec2 goalOf(Vec2 mouseGlobal) const; // where it is to point: the second on a rail mirrors the first
    // Turns a barrel towards the pointer, faster the farther it has to turn. False if the player steers by keys.
    bool followsPointer(Vec2 mouseGlobal) const;
    bool steerToPointer(Vec2 mouseGlobal, const Node2D& barrel, double eagerness, double& speed);

    // ---- hits ----
    void hitMonster(Hittable* monster, std::string source, double damage, double stun);
    struct Hit {
        int64_t uid = 0;
        std::string source;
        double damage = 0, stun = 0;
    };
    std::vector<Hit> hitMonsterUIDs;             // that the host doesn't know yet
    Bytes get_hit_data();                        // empties hitMonsterUIDs
    void set_hit_data(const Bytes& bytes) const; // on the host: all of them or none

    void onEnter() override { join(teamId + "-primaryweapon"); }
};

// One that rides the cupola path and may be the second of its station: it starts at the other end.
class PathProbe;
struct PathRider {
    virtual ~PathRider() = default;
    bool inverse = false;
    double remotePosition = 0;
    Weak<PathProbe> pathProbe;
    virtual void remove() = 0;
};
