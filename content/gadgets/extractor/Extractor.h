// A caged grub that smells iron. Let go near iron, it drifts there, clings to the ore, sends worms through
// all connected iron and spits it out lump by lump. The host decides, and all peers show it.
#pragma once
#include "content/shared/Carryable.h"
#include <optional>

class AnimatedSprite;
class Tile;

class Extractor : public Carryable {
    NODE(Extractor, Carryable)
public:
    enum class Phase : uint8_t { Idle, Drawn, Attaching, Finishing, Working, Vanishing };
    Phase phase = Phase::Idle;
    Vec2i tile; // the tile that it clings to, from the phase Attaching on
    bool sticks() const { return phase >= Phase::Attaching; }

    bool canFocusCarry(std::string_view teamId = "") const override;
    void onCarried(Carrier* carrier) override;
    void onDropped(Carrier* carrier) override;
    void onDropEvent(const Bytes& event) override;
    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void onReady() override;
    void tick(double dt) override;

private:
    // ---- the host decides ----
    void tell(Phase next, Vec2i where = {}, bool extracts = false);
    void search(double dt);
    std::optional<Vec2> nearestIron();
    void creep(double dt);
    void work(double dt);
    void spread();
    void extract();
    void infest(Vec2i cell);
    void emitDrop(double dt);
    Vec2 mouth() const;
    bool isCrowded() const;
    void end();
    std::vector<Vec2i> patch() const; // all tiles that the worms have reached

    // ---- every peer follows ----
    void enter(Phase next);
    void showPhase();
    void hold(bool firmly);
    void animationEnded();
    void showExtraction(Vec2i cell);

    AnimatedSprite* sprite = nullptr;
    // Seconds since the phase began, until the extractor looks for iron again, until its worms go on, and
    // until it spits out a lump.
    double inPhase = 0, untilLook = 0, timeUntilNextTick = 2, untilDrop = 0;
    std::optional<Vec2> scent;
    std::optional<Vec2i> tileToMine;
    std::map<Vec2i, int> additionalIronByTileCoord; // extra lumps, beyond what a tile yields by itself
};
