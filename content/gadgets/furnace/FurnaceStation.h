// Burns ore to hold the next waves back. Its lumps lie beside it; one of each kind burns for so many waves.
// All that it knows stands in properties, which the host alone writes.
#pragma once
#include "content/gadgets/CellarGadget.h"
#include "content/gadgets/furnace/Fuel.h"
#include "content/shared/Usable.h"

class Sprite;

class FurnaceStation : public CellarGadget, public UsedByTarrows {
    NODE(FurnaceStation, CellarGadget)
public:
    void fuelSelected(Tarrow* tarrow, const std::string& resource); // on that player's machine

    bool canFocusUse(Tarrow* tarrow) override;
    bool useHit(Tarrow* tarrow) override;
    bool useHold(Tarrow* tarrow) override { return useHit(tarrow); }
    void flip() override;
    void onReady() override;

private:
    void serverApplyFuel(std::string playerId, std::string resource);
    void playFuelSound(std::string resource);
    void waveCame(int cycle);
    void burn(const Fuel& fuel) const;
    void holdBack(double seconds) const;
    void setPlaces(int fuel, int count);
    void showStack(int fuel);
    void showFire();

    int lastCycle = -1;
    double side = 1; // to which its stacks lean
    std::array<std::vector<Sprite*>, FUELS.size()> stacks;
};
