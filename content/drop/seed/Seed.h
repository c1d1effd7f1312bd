// A seed that is let go on rock looks for a free tile, takes root there and becomes a mineral tree. Until
// then a player can pick it up and plant it elsewhere.
#pragma once
#include "content/drop/Drop.h"

class AnimatedSprite;

// Turns seeds into trees. The map has one as its child "Trees".
struct Nursery {
    virtual ~Nursery() = default;
    virtual void plant(int uid, const std::string& teamId, Vec2i cell) = 0; // on the host
};

class Seed : public Drop {
    NODE(Seed, Drop)
public:
    static constexpr double GROWTH_SECONDS = 30;
    enum class Phase : uint8_t { Loose, Settling, Rooted };
    Phase phase = Phase::Settling;
    double countDown = GROWTH_SECONDS;
    std::optional<Vec2i> tile() const; // on the host: the tile that the seed has chosen
    AnimatedSprite* rootsSprite = nullptr;

    // Whether a seed of the team has chosen this tile. The fourth Tarrow's goblins leave such tiles alone.
    static bool isSeeded(const std::string& teamId, Vec2i cell);
    static Vec2i down(); // upward in worlds with inverse gravity

    void onCarried(Carrier* carrier) override;
    void onDropped(Carrier* carrier) override;
    void onDropEvent(const Bytes& event) override;
    void keep(SaveRecord& save) override;
    void onReady() override;
    void tick(double dt) override;

private:
    void settle(double dt);
    std::optional<Vec2i> tileBelow() const;
    std::optional<Vec2i> freeTile() const;
    void take(Vec2i cell);
    void release();
    void tell(Phase next);
    void takeRoot();
    void uproot();

    std::vector<Vec2i> targeted;    // the chosen tile; empty: none yet
    double turning = 0, moving = 0; // running averages of spin and speed
    double pushing = 0;             // seconds for which it has moved towards its tile
};
