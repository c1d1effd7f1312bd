// Something that several players may want to use at the same time, but only one of them gets: a nest, a ripe
// fruit, a battery.
//
//   bool Farm::canUse(Tarrow*, int) const { return ripe; } // true: it lights up. The host checks it again
//   void Farm::used(Tarrow* tarrow, int) {                 // on every peer, in the host's order
//       ripe = false, showGrowth();
//       handOut("spore", tarrow);                          // only the host creates the drop
//   }
//
// If a thing has several uses, such as several fruits or trades, `what` is the number of the use. The
// StateSynchronizer in the thing's scene sends each press to the host. Carryables don't need one, as `Drops`
// does this for them.
#pragma once
#include "content/shared/Usable.h"
#include "engine/net/Questions.h"
#include <string>

struct SharedUse : UsedByTarrows {
    virtual bool canUse(Tarrow* tarrow, int what) const = 0;
    virtual void used(Tarrow* tarrow, int what) = 0; // the Tarrow is null if its player has just left
    virtual int uses() const { return 1; }           // number of different uses; `what` is counted from 0
    virtual void pressed(Tarrow*, int) {} // called at once on the machine of the player who pressed
    // Called on the player's machine if the use isn't possible or the host doesn't answer.
    virtual void refused(Tarrow*, int) {}

    // A press on this machine. Until the host has answered, a held key doesn't send it again.
    bool use(Tarrow* tarrow, int what = 0);
    bool canFocusUse(Tarrow* tarrow) override { return canUse(tarrow, 0); }
    bool useHit(Tarrow* tarrow) override { return use(tarrow); }
    bool useHold(Tarrow* tarrow) override { return use(tarrow); }

    // ---- for the classes that send the press ----
    enum class Answer : uint8_t { Nonsense, TooLate, Granted };
    // Checks a use on the host, for the sender of the running remote call.
    Answer decide(const std::string& playerId, int what) const;
    void answered(const std::string& playerId, int what, bool isGranted);

private:
    Questions<std::pair<std::string, int>> asked; // by player and use
};
