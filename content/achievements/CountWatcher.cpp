/*
 * Each frame turns the change of value() into deeds, which the host adds to the team's count. The
 * check for ten runs on every machine.
 */
#include "content/achievements/CountWatcher.h"
#include "engine/core/Text.h"
#include "game/SaveGame.h"
#include "systems/network/Network.h"

REGISTER(CountWatcher, c) {}

std::string CountWatcher::key() const { return "achievement." + replaced(lowerCase(id), "_", "."); }

void CountWatcher::onEnter() { last = value(); }
void CountWatcher::frame(double) {
    // What a loaded save contains was counted before it was saved.
    if (SaveGame->currentLoadingSavegame) return onEnter();
    std::string own = teamId() + "." + key();
    int now = value(), more = counted(std::exchange(last, now), now);
    // A team without its own count starts from the one without a team, or from 0.
    int count = int(Data->ofOr(own, Data->ofOr(key(), 0)).whole());
    if (more > 0 && Network->isServer()) Data->apply(own, count += more);
    if (count >= 10) trigger();
}
