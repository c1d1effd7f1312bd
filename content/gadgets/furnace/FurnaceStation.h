// A station that burns ore to hold back the next waves. Its stock of lumps lies beside it. Its whole state is
// in properties, which only the host writes.
#pragma once
#include "content/gadgets/CellarGadget.h"
#include "content/gadgets/furnace/Fuel.h"
#include "content/shared/Usable.h"

class Sprite;

class FurnaceStation : public CellarGadget, public UsedByTarrows {
    NODE(FurnaceStation, CellarGadget)
public:
    // Called on the machine of the Tarrow's player.
    void fuelSelected(Tarrow* tarrow, const std::string& resource);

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
    double side = 1; // direction in which the stacks lean: 1 or -1
    std::array<std::vector<Sprite*>, FUELS.size()> stacks;
};
