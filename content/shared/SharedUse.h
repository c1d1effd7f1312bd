// What several players may reach for at once, while one of them gets it: a nest, a ripe fruit, a battery.
//
//   bool Farm::canUse(Tarrow*, int) const { return ripe; } // lights it up; the host asks again
//   void Farm::used(Tarrow* tarrow, int) {                 // on every peer, in the host's order
//       ripe = false, showGrowth();
//       handOut("spore", tarrow);                          // the host's copy alone does
//   }
//
// `what` is one of several uses: a fruit, a fuel, a trade. A press goes to the host through the
// StateSynchronizer of the thing's scene; what is carried about has none and goes through the drops.
#pragma once
#include "content/shared/Usable.h"
#include <string>
#include <vector>

struct SharedUse : UsedByTarrows {
    virtual bool canUse(Tarrow* tarrow, int what) const = 0;
    virtual void used(Tarrow* tarrow, int what) = 0; // no Tarrow if its player has just left
    virtual int uses() const { return 1; } // how many there are: a call that names another is refused
    virtual void pressed(Tarrow*, int) {}  // on the player's machine, at once
    virtual void refused(Tarrow*, int) {}  // there alone: somebody was quicker

    // A press on this machine. The host hears of it once, however long the key is held.
    bool use(Tarrow* tarrow, int what = 0);
    bool canFocusUse(Tarrow* tarrow) override { return canUse(tarrow, 0); }
    bool useHit(Tarrow* tarrow) override { return use(tarrow); }
    bool useHold(Tarrow* tarrow) override { return use(tarrow); }

    // ---- for those who carry the press ----
    enum class Answer : uint8_t { Nonsense, TooLate, Granted };
    // On the host, for the sender of the present call.
    Answer decide(const std::string& playerId, int what) const;
    void answered(const std::string& playerId, int what, bool isGranted);

private:
    std::vector<std::pair<std::string, int>> asked; // what the host has not answered yet
};
