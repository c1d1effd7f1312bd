// The station of a teleporter. At first it holds the pod, which a player carries into the mine. After that it
// teleports players to the pod.
#pragma once
#include "content/gadgets/CellarGadget.h"
#include "content/shared/SharedUse.h"

class Teleporter;

class TeleporterStation : public CellarGadget, public SharedUse {
    NODE(TeleporterStation, CellarGadget)
public:
    static TeleporterStation* of(const std::string& teamId);
    bool hasTeleporter = true;
    Teleporter* teleporter() const; // none while the pod is still in the station
    Vec2 teleportPosition() const;  // where players arrive at home

    bool canUse(Tarrow*, int) const override { return hasTeleporter; }
    bool canFocusUse(Tarrow* tarrow) override;
    bool useHit(Tarrow* tarrow) override;
    bool useHold(Tarrow* tarrow) override { return hasTeleporter && use(tarrow); }
    void pressed(Tarrow* tarrow, int what) override;
    void used(Tarrow* tarrow, int what) override;
    void keep(SaveRecord& save) override;
    void onReady() override;
    void frame(double dt) override;

private:
    void show();
};
