// The books of a run, kept on the host beside the game's own: what broke out of the rock, who got it, and what
// it bought.
//   Ledger ledger;
//   game.steps(1), ledger.look();         // after each step in the level
//   CHECK(ledger.findings == Ids());      // each entry names a fault, such as ore that was lost
#pragma once
#include "engine/core/Object.h"
#include "engine/math/Vec2.h"
#include "systems/data/Upgrade.h"
#include <map>

class Carryable;

class Ledger { // of one level: a continued run needs a new one
public:
    void look();
    Ids findings; // each kind once, with its first case

private:
    using Sums = std::map<std::string, int64_t>; // by kind of drop
    struct Piece {
        Weak<Carryable> body;
        std::string type;
        double reachedAt = 0;   // the last time at which a player could take it, in seconds of the run
        bool isGrabbed = false; // a machine in the mine is taking it
    };
    void find(const std::string& kind, const std::string& what);
    void open();
    void lookAtDrops();
    void lookAtPurchases();
    void lookAtMonsters();
    void lookAtAbilities();
    void lookAtScore();
    void lookAtFinds();
    void balance();
    Sums missing() const;

    bool isOpen = false, hasPrices = false;
    uint64_t looks = 0;
    std::map<uint64_t, Piece> pieces;
    std::map<uint64_t, Vec2> monsters; // where they were when they last moved
    Sums grabbed, missingAtFirst, lastMissing;
    std::map<std::string, int> prices; // in iron, by upgrade
    int64_t spent = 0, price = 0;      // iron: spent in all, and the price of purchases since the last look
    int64_t score = 0, scoredWave = 0;
    Ids nights;                                          // teams in a wave
    double balancedAt = 0, answeredAt = 0, battleAt = 0; // seconds of the run
    double harm = 0;                                     // damage to the Kolvs
};
