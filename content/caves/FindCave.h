// A cave with one thing in it, for whoever reaches for it first.
//   scene: content/caves/FindCave
//   find: Bomb             # the part that shows it; it is kept as "hasBomb"
//   gives: cavebomb        # a drop into the hands of its taker; other gifts are up to the kind
#pragma once
#include "content/caves/Cave.h"
#include "content/shared/SharedUse.h"

class FindCave : public Cave, public SharedUse {
    NODE(FindCave, Cave)
public:
    std::string find, gives;
    bool fallsSilent = false; // it was the find that one heard
    bool hasFind = true;

    bool canUse(Tarrow*, int) const override { return hasFind; }
    void used(Tarrow* tarrow, int what) override;
    void keep(SaveRecord& save) override;

protected:
    void startVoice() override;
    virtual void take(Tarrow& tarrow); // on every peer
    virtual void showState();          // whether it is there
};
