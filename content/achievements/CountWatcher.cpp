#include "content/achievements/CountWatcher.h"
#include "engine/core/Text.h"
#include "game/SaveGame.h"
#include "systems/network/Network.h"

REGISTER(CountWatcher, c) {}

std::string CountWatcher::key() const { return "achievement." + replaced(lowerCase(id), "_", "."); }

void CountWatcher::onEnter() {
    last = value();
    count = int(Data->ofOr(teamId() + "." + key(), Data->ofOr(key(), 0)).whole());
}
void CountWatcher::frame(double) {
    // What a loaded save contains was counted before it was saved.
    if (SaveGame->currentLoadingSavegame) return onEnter();
    int now = value(), more = counted(std::exchange(last, now), now);
    count += more;
    if (more > 0 && Network->isServer()) Data->apply(teamId() + "." + key(), count);
    if (count >= 10) trigger();
}
