// A packer on a Tarrow. It draws the ore around its wearer together and ties it into one pack. The host
// counts the charges, which come back one after the other.
#pragma once
#include "content/gadgets/SuitGadget.h"
#include "systems/data/SaveRecord.h"

class ResourcePacker : public SuitGadget, public Saveable {
    NODE(ResourcePacker, SuitGadget)
public:
    double remainingRechargeTime = 0, totalRechargeTime = 0; // seconds; a total of 0: nothing recharges
    double useCooldown = 0;

    bool executeSpecial1(Tarrow* tarrow) override;
    void tellPacked(int uid); // called by the host's ResourcePackerEffect
    void keep(SaveRecord& save) override;
    void onReady() override;
    void frame(double dt) override;

protected:
    bool isReady() const override { return useCooldown <= 0 && charges() > 0; }
    void pressed() override;
    void setOff(Tarrow& wearer) override;

private:
    int charges() const;
    int mostCharges() const;
    void setMostCharges(int most);
    void onlyFalls(std::string key, double now, double before);
    void checkStartRecharge();
    void setRechargeTime(double seconds);
    void spawnResourcePackerEffect(int uid, Vec2 place);
    void showPacked(int uid);

    int most = 0;
};
