// Let go on rock, it looks for a tile of its own, takes root there and becomes a mineral tree. Whoever picks
// it up meanwhile may plant it elsewhere.
#pragma once
#include "content/drop/Drop.h"

class AnimatedSprite;

// Where seeds become trees: "Trees" in the mine.
struct Nursery {
    virtual ~Nursery() = default;
    virtual void plant(int uid, const std::string& teamId, Vec2i cell) = 0; // on the host
};

class Seed : public Drop {
    NODE(Seed, Drop)
public:
    static constexpr double GROWS_AFTER = 30; // seconds
    enum class Phase : uint8_t { Loose, Settling, Rooted };
    Phase phase = Phase::Settling;
    double countDown = GROWS_AFTER;
    std::optional<Vec2i> tile() const; // on the host: where it wants to root, or does
    AnimatedSprite* roots_sprite = nullptr;

    // Which tiles the seeds of a team have taken, for all that would eat or dig them.
    static bool isSeeded(const std::string& teamId, Vec2i cell);
    static Vec2i down(); // upward in worlds with inverse gravity

    void onCarried(Carrier* carrier) override;
    void onDropped(Carrier* carrier) override;
    void on_drop_event(const Bytes& event) override;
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

    std::vector<Vec2i> targeted;    // its tile, or none
    double turning = 0, moving = 0; // running averages
    double pushing = 0;             // seconds on the way to its tile
};
