// A parcel that lies in the mine around Christmas, with a present in it.
#pragma once
#include "content/map/chamber/gadget/GadgetChamber.h"

class GiftChamber : public GadgetChamber {
    NODE(GiftChamber, GadgetChamber)
public:
    std::string giftType; // "skin3": a suit; "pet7": a pet's egg

    void setContent(const std::string& key) override { giftType = key; }
    // Dresses the Tarrow. If the run is won, the suit is unlocked for good.
    static void giveSkin(const std::string& skin, Tarrow& tarrow);
    void used(Tarrow* tarrow, int what) override;
    void keep(SaveRecord& save) override;

protected:
    void onRevealed() override;
    void onOpening() override;
    void onUsed() override;
};
