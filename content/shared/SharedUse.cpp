/*
 * Carries a use from the key press to the host's answer. `use` checks the press locally, notes it
 * in `asked` and sends it; `decide` checks it again on the host; `answered` closes the question
 * and calls `used` or `refused`. Local checks only save needless requests, as the host's decision
 * counts.
 */
#include "content/shared/SharedUse.h"
#include "content/map/drops/Drops.h"
#include "content/shared/Carryable.h"
#include "content/shared/StateSynchronizer.h"
#include "content/tarrow/Tarrow.h"
#include "engine/net/Net.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Owned.h"
#include "game/Tarrows.h"
#include "systems/network/Network.h"
#include <algorithm>

// Whether a Tarrow may use the thing: it belongs to the Tarrow's team or to no team.
static bool serves(const SharedUse& thing, const Tarrow& tarrow) {
    // `Owned` comes first, then `Carryable`. A thing that is neither has no owner and serves each
    // team.
    auto owned = as<const Owned>(&thing);
    auto carried = as<const Carryable>(&thing);
    std::string owner = owned ? owned->teamId : carried ? carried->teamId() : "";
    return owner.empty() || owner == tarrow.teamId;
}

bool SharedUse::use(Tarrow* tarrow, int what) {
    if (!serves(*this, *tarrow)) return false;
    if (!canUse(tarrow, what)) return refused(tarrow, what), false;
    auto unanswered = [this, player = tarrow->playerId, what] { answered(player, what, false); };
    // The same player's question about the same use is still open. The press counts as handled,
    // but `pressed` and the request aren't repeated.
    if (!asked.ask(*as<Node>(this), {tarrow->playerId, what}, unanswered)) return true;
    pressed(tarrow, what);
    if (auto carried = as<Carryable>(this))
        Level->drops->networkUse(carried, tarrow->playerId, what);
    else
        as<Node>(this)->child<StateSynchronizer>()->request(tarrow->playerId, what);
    return true;
}

// A wrong number or another team's thing is `Nonsense`. A player who has left, a pause or a use
// that is gone can simply result from delay and is `TooLate`.
SharedUse::Answer SharedUse::decide(const std::string& playerId, int what) const {
    auto refuse = [](const char* why) { return net().refuse("a use", why), Answer::Nonsense; };
    if (what < 0 || what >= uses()) return refuse("nothing can be used so");
    Tarrow* tarrow = Tarrows->getTarrow(playerId);
    if (!tarrow) return Answer::TooLate;
    if (!serves(*this, *tarrow)) return refuse("it is another team's");
    return !GameWorld->paused && canUse(tarrow, what) ? Answer::Granted : Answer::TooLate;
}

void SharedUse::answered(const std::string& playerId, int what, bool isGranted) {
    if (what < 0 || what >= uses()) return net().refuse("the answer to a use", "nothing can be used so");
    // Ends the question before `used` or `refused` runs. A grant takes effect whether or not this
    // machine asked, but a refusal matters only where the question was still open.
    bool wasAsked = asked.end({playerId, what});
    Tarrow* tarrow = Tarrows->getTarrow(playerId);
    if (isGranted)
        used(tarrow, what);
    else if (wasAsked)
        refused(tarrow, what);
    Usable::update(*as<Node>(this)); // the change may affect what is lit up
}
