// A cave with one thing in it, for the first player who takes it.
//   scene: content/caves/FindCave
//   find: Bomb             # the child that shows the find; saves contain it as "hasBomb"
//   gives: cavebomb        # a drop for the player who takes it; derived classes may give something else
#pragma once
#include "content/caves/Cave.h"
#include "content/shared/SharedUse.h"

class FindCave : public Cave, public SharedUse {
    NODE(FindCave, Cave)
public:
    std::string find, gives;
    bool fallsSilent = false; // true: the ambient sound comes from the find, and ends when that is taken
    bool hasFind = true;

    bool canUse(Tarrow*, int) const override { return hasFind; }
    void used(Tarrow* tarrow, int what) override;
    void keep(SaveRecord& save) override;

protected:
    void startVoice() override;
    virtual void take(Tarrow& tarrow); // called on every peer
    virtual void showState();          // shows or hides the find
};
