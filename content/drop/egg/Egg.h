// An egg from a nest. Brought home, it warms up, and hatches once no player is near.
#pragma once
#include "content/drop/Drop.h"
#include "content/kolv/cellar/DropPoints.h"

class Egg : public Drop, public Hatching {
    NODE(Egg, Drop)
public:
    enum class Phase : uint8_t { Loose, Settling, Warm, Broken };
    Phase phase = Phase::Loose;
    double countDown = 50;        // seconds at home until it can hatch
    std::string forcePetId;       // the pet in the egg; empty: one that the host's player still lacks
    Signal<std::string> petAdded; // emitted on every peer when it hatches, with the pet's id

    void grow() override;
    void onDropEvent(const Bytes& event) override;
    void keep(SaveRecord& save) override;
    void onReady() override;
    void tick(double dt) override;

private:
    bool isWatched() const;
    std::string pet() const;
    Vec2 placeToStand() const;
    void tell(Phase next, const std::string& pet = "");
    void stand(); // fixes the egg in place for good
};
