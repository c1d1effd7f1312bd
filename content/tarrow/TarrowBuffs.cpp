// A buff raises a property of one player for a while. The host changes the property; every peer counts down
// the time.
#include "content/tarrow/Tarrow.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include <algorithm>

static void change(const std::string& playerId, const std::string& property, double amount) {
    if (Network->isServer()) Data->changeByInt(playerId + "." + property, amount);
}

void Tarrow::addTemporaryBuff(const std::string& property, double amount, double duration,
                              const std::string& origin) {
    // A buff of 0 leaves no entry. The same property and origin may be added twice; both then
    // count, each with its own time.
    if (amount == 0) return;
    change(playerId, property, amount);
    temporaryBuffs.push_back({property, amount, duration, origin});
}

TemporaryBuff* Tarrow::getTemporaryBuff(std::string_view property, std::string_view origin) {
    auto found = std::ranges::find_if(
        temporaryBuffs, [=](auto& buff) { return buff.property == property && buff.origin == origin; });
    // Points into temporaryBuffs, so it is good only until a buff is added or ends.
    return found == temporaryBuffs.end() ? nullptr : &*found;
}

void Tarrow::ageBuffs(double dt) {
    for (size_t i = 0; i < temporaryBuffs.size();) {
        if ((temporaryBuffs[i].remainingDuration -= dt) > 0) {
            ++i;
            continue;
        }
        // Copied, as erase() destroys the entry. i stays, because the next buff moves into its
        // place. The amount is taken back with the opposite sign: +2 ends as -2.
        TemporaryBuff over = temporaryBuffs[i];
        temporaryBuffs.erase(temporaryBuffs.begin() + long(i));
        change(playerId, over.property, -over.amount);
    }
}
