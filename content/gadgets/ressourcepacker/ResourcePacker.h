// Draws the ore around its wearer together and ties it into one pack. The host keeps count of the charges,
// which come back one after the other.
#pragma once
#include "content/shared/SpecialAction.h"
#include "engine/scene/Node2D.h"
#include "systems/data/SaveRecord.h"

class ResourcePacker : public Node2D, public SpecialAction, public Saveable {
    NODE(ResourcePacker, Node2D)
public:
    double remainingRechargeTime = 0, totalRechargeTime = 0; // seconds; a total of 0: nothing recharges
    double useCooldown = 0;

    bool canUseSpecial1(Tarrow* tarrow) const;
    bool executeSpecial1(Tarrow* tarrow) override;
    void tellPacked(int uid); // by the host's field
    void keep(SaveRecord& save) override;
    void onReady() override;
    void frame(double dt) override;

private:
    int charges() const;
    int mostCharges() const;
    void setMostCharges(int most);
    void onlyFalls(std::string key, double now, double before);
    void checkStartRecharge();
    void setRechargeTime(double seconds);
    void serverExecuteSpecial1(std::string wearerId);
    void spawnResourcePackerEffect(int uid, Vec2 place);
    void showPacked(int uid);

    int most = 0;
};
