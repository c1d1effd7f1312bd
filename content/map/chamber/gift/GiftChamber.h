// A parcel that somebody has left in the mine for the holidays.
#pragma once
#include "content/map/chamber/gadget/GadgetChamber.h"

class GiftChamber : public GadgetChamber {
    NODE(GiftChamber, GadgetChamber)
public:
    std::string giftType; // "skin3" to wear, "pet7" in its egg

    void setContent(const std::string& key) override { giftType = key; }
    static void giveSkin(const std::string& skin, Tarrow& tarrow); // to wear, and for good
    void used(Tarrow* tarrow, int what) override;
    void keep(SaveRecord& save) override;

protected:
    void onRevealed() override;
    void onOpening() override;
    void onUsed() override;
};
