// A mining sphere: it bounces through the mine and breaks what it strikes, slows down in the end and
// vanishes. Its Tarrow's peer simulates it and decides; on the others it follows, and shows what it is told.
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

    int64_t UID = -1; // 32 bits; it is called by it, alike on all peers
    Weak<Tarrow2> tarrow;
    double size = 1;    // of its damage, its life and its looks
    int generation = 1; // one more with each split
    double lifeTime = 0, timeAlive = 0;
    double maxSpeed = 0, baseDamage = 0;
    double damageModNextHit = 0;    // bonus; each hit halves it
    bool is_destroyed = false;      // it is vanishing
    int consecutiveReflections = 0; // with one touch between them at most

    bool isSimulatedHere() const;
    // The peer that simulates it may ask for these; they happen on all.
    void destroy();
    void reflect(const Tarrow2& by);
    void explode(const Tarrow2& by);
    void split(Tarrow2& by);

    PositionBuffer position_buffer; // on the others

    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void onEnter() override;
    void onReady() override;
    void physicsStep(double dt) override;

private:
    struct SideHit {
        Vec2i cell, from; // from: the tile whose break causes it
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
    std::string playerId; // of a saved one, until it has found its Tarrow

    AnimatedSprite* sprite = nullptr;
    Particles* trail = nullptr;
    TileHitSounds* tileHitSounds = nullptr;
};
