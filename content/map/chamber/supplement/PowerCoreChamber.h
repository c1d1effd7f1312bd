// A chamber with a power core. Once it is dug out, a glint of water shows what it needs. It opens when a
// player brings water.
#pragma once
#include "content/map/chamber/gadget/GadgetChamber.h"
#include "content/shared/StateSynchronizer.h"
#include "engine/scene/Task.h"

class ResourceGrabber;

class PowerCoreChamber : public GadgetChamber {
    NODE(PowerCoreChamber, GadgetChamber)
public:
    StateSynchronizer* synchronizer = nullptr;
    int getTileType() const override { return TILE_SUPPLEMENT; }
    void keep(SaveRecord& save) override;
    void onBuilt() override;

protected:
    void onExcavated() override;
    void onOpening() override;
    void showState() override;

private:
    Task shine();
    void openForAll();
    void powerCoreChamberOpen();

    ResourceGrabber* grabber = nullptr;
};
