// A goblin, which works for a player of the fourth Tarrow. Most live in the Kolv's cellar: they come out of
// holes in the mine, fetch loose drops and, with upgrades, dig ore. Others come in squads, which dig the rock
// around their hole for a while.
//
// The host decides what it does, and sends each new state; every peer shows that state.
//   Goblin.cpp         the goblin and its states
//   GoblinAtHome.cpp   in the cellar, and between it and the mine
//   GoblinMoves.cpp    over floors, walls and vines; falls
//   GoblinWork.cpp     fetching and digging
//   GoblinLooks.cpp    pictures and sounds
#pragma once
#include "content/map/drops/GoblinCarrier.h"
#include "content/tarrow/tarrow4/goblins/GoblinState.h"
#include "engine/scene/Node2D.h"
#include "game/Listeners.h"
#include "systems/style/Style.h"
#include <optional>

class AnimatedSprite;
class Carryable;
class GoblinBurrow;
class Goblins;
class Particles;
class Sound;
class Tile;

class Goblin : public Node2D, public GoblinState, public GoblinCarrier, public PaletteListener {
    NODE(Goblin, Node2D)
public:
    Goblins* home = nullptr;            // set before it enters the tree
    void take(const GoblinState& news); // called on a client with the host's state
    GoblinState now() const;

    // ---- its target, on the host: a drop or a tile ----
    int targetResourceUid = NO_DROP;
    std::optional<Vec2i> targetTile, lastMined;
    std::optional<PathNode> ground; // the surface on which it stands
    Weak<GoblinBurrow> hole;        // the hole by which it enters or leaves the mine; squads dig around it
    bool isIdle() const { return state == CELLAR_WANDER && carriedResourceUid == NO_DROP; }
    bool isCarrying() const { return carriedResourceUid != NO_DROP; }
    bool isWaiting() const { return state == WAITING_FOR_PATH; }
    double getMiningSpeed() const;
    // For a while the goblin ignores a drop that it couldn't reach.
    void blacklistTarget(int drop);
    bool isTargetBlacklisted(int drop) const;

    // ---- tasks, on the host ----
    // Fetches targetResourceUid or digs targetTile, starting at the given hole.
    void assignTask(GoblinBurrow* exit);
    void acceptCellarResourceTask(const Carryable& drop);
    void acceptResourceTask(const Carryable& drop, SurfacePath way);
    void acceptMiningTask(Vec2i tile, SurfacePath way);
    void acceptReturnTask(GoblinBurrow* to, SurfacePath way);
    void wanderAlong(SurfacePath way); // walks around while it waits
    void emerge();                     // comes out of its hole
    void restored();                   // continues after a save was read
    void leave();                      // leaves for good

    // ---- GoblinCarrier ----
    std::string carryingTeam() const override;
    int64_t goblinId() const override { return UID; }
    void setCarriedResourceUid(int uid) override;
    void dropCarryInternal(Carryable* carryable) override;

    void updateStyleColor() override { setColor(); }
    void setColor();
    void onBuilt() override;
    void onReady() override;
    void onLeave() override;
    void frame(double dt) override;

private:
    void letGo(); // of its load
    // ---- states ----
    void become(State next, double time = 0); // called on the host, for all peers
    void begin(State before);                 // called on every peer
    void live(double dt);
    void decide(double dt, bool hasArrived); // called on the host
    bool isInterrupted(double dt);
    bool isAtWork() const; // true while it walks, waits or works in the mine
    void requestTask();
    void waitForTask(double firstRequest);
    void wait(double dt);

    // ---- at home ----
    void walkInCellar(double speed, double dt);
    void wander(double dt);
    void nap(double dt);
    void setAsTeleporting();
    void travel();
    void comeHome();
    void napOrWander();
    void throwCargo();
    Vec2 shaftTop() const;

    // ---- moves ----
    struct Hop { // a jump, on every peer
        Vec2 from, to;
        double height, duration, time = 0;
    };
    std::optional<Hop> hop;
    void hopTo(Vec2 to, double height, double duration);
    void fly(double dt);
    void landed();
    bool walk(double dt); // true at the end of its path
    void reachNode();
    bool approach(Vec2 aim, double speed, double dt);
    void face(Vec2 way);
    void setPath(SurfacePath way);
    bool isPathBroken(double dt);
    void climbOut(double dt);
    void slipIn(double dt);
    void fall(double dt);
    void beginFall();
    void digOut();

    // ---- work ----
    void fetch(bool hasArrived, double dt);
    void grab();
    void goToTile(bool hasArrived, double dt);
    void mine(double dt);
    void strike(Tile* tile);
    void extract(Tile& tile);
    void spawnOre(const Tile& tile);
    void forgetTargets();
    void hold(double dt);

    // ---- looks ----
    void voice(std::string_view sound) const;
    void greet();
    void throwDirt() const;
    void showPose();
    std::string_view pose() const;
    bool moves() const;

    Vec2 dropPosition; // position of the drop when the goblin set out
    Vec2 cargoFrom;    // position from which it took the drop
    double sinceGrab = 0, mineTimer = 0, untilRequest = 0, untilCheck = 0, sinceThrow = 0;
    bool isFetchingAtHome = false, hasGreeted = false;
    std::map<int, double> shunned; // drops to ignore, and until which time in seconds

    AnimatedSprite *sprite = nullptr, *pit = nullptr;
    Particles* stepDust = nullptr;
    Sound *digSound = nullptr, *wallSound = nullptr, *vineSound = nullptr;
};
