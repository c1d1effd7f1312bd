// A sphere that bounces through the mine, breaks the tiles that it hits, slows down and vanishes. The peer of
// its Tarrow's player simulates it, and tells the others its positions and the effects to show.
#pragma once
#include "engine/physics/RigidBody.h"
#include "systems/data/SaveRecord.h"
#include "systems/network/PositionBuffer.h"

class AnimatedSprite;
class Call;
class Particles;
class Sound;
class Tarrow2;
class Tile;
class TileHitSounds;

class Pinball : public RigidBody, public Saveable {
    NODE(Pinball, RigidBody)
public:
    static constexpr std::string_view SCENE = "content/tarrow/tarrow2/Pinball";
    static constexpr double SMALLEST_TO_SPLIT = 0.3;

    int64_t UID = -1; // 32 bits; part of the node's name, which must be the same on all peers
    Weak<Tarrow2> tarrow;
    double size = 1;    // factor for its damage, its lifetime and its picture
    int generation = 1; // 1 for a shot sphere, and one more for each split
    double lifeTime = 0, timeAlive = 0;
    double maxSpeed = 0, baseDamage = 0;
    double damageModNextHit = 0; // bonus for the next hit; each hit halves it
    bool isDestroyed = false;    // it is vanishing
    // Reflections in a row, without the first one. Each came after at most one bounce since the last.
    int consecutiveReflections = 0;

    bool isSimulatedHere() const;
    // These are called on the peer that simulates the sphere; all peers carry them out.
    void destroy();
    void reflect(const Tarrow2& by);
    void explode(const Tarrow2& by);
    void split(Tarrow2& by);

    PositionBuffer positionBuffer; // used on peers that don't simulate the sphere

    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void onEnter() override;
    void onReady() override;
    void physicsStep(double dt) override;

private:
    struct SideHit {
        Vec2i cell, from; // the cell to damage, and the cell beside it that the sphere hit
        double delay = 0, damage = 0;
        void keep(SaveRecord& save) { save("cell", cell)("from", from)("delay", delay)("damage", damage); }
    };

    void tell(const Call& call) const;
    void onPinballDestroyed();
    void onPinballReflected(const std::string& by);
    void onPinballExploded(const std::string& by, Vec2 place);
    void onPinballCaught(const std::string& by);
    void playBounceSound(double steepness);
    void showHitEffect(Vec2i cell, double scale, bool buffed, Vec2 place);
    void vanish(std::string_view sound, double braking);
    void endOnceUnseenAndUnheard();

    void begin();
    void live(double dt);
    double heft() const;
    void showSpeed();
    void onTouched(Body* body);
    void strike(Tile& tile, double speed, double steepness);
    void strikeAside(const Tile& tile, double damage);
    void breakAside(double dt);

    std::vector<SideHit> destroyTileCooldown;
    int consecutiveIndestructibleHits = 0, reflectCounter = 0, removeBlockers = 2;
    bool isRestored = false;
    std::string playerId; // by which a sphere from a save finds its Tarrow

    AnimatedSprite* sprite = nullptr;
    Particles* trail = nullptr;
    TileHitSounds* tileHitSounds = nullptr;
};
