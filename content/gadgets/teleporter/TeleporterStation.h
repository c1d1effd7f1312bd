// Where a teleporter is at home. At first it holds the pod, for somebody to carry into the mine; then it
// leads there.
#pragma once
#include "content/gadgets/CellarGadget.h"
#include "content/shared/SharedUse.h"

class Teleporter;

class TeleporterStation : public CellarGadget, public SharedUse {
    NODE(TeleporterStation, CellarGadget)
public:
    static TeleporterStation* of(const std::string& teamId);
    bool hasTeleporter = true;
    Teleporter* teleporter() const; // once it has been taken out
    Vec2 teleportPosition() const;  // where players come home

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
