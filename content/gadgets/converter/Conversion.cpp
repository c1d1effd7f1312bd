/*
 * Works out what a conversion costs, yields and takes in time. The type picks a row of TRADES, and
 * the names in it lead to the team's properties. Without a positive rate the amounts stay 0, which
 * marks the conversion as not offered.
 */
#include "content/gadgets/converter/Conversion.h"
#include "game/GameWorld.h"
#include "systems/data/Data.h"

namespace {
constexpr double MOST_PIECES = 255; // from one conversion: saves and packets have one byte for the number

struct Trade {
    const char *from = "", *to = "", *rate = "", *time = "";
    bool isPrice = false; // true: `rate` is the price of one piece; false: `rate` is the yield of one piece
};
// Indexed by ConversionType, so the rows must keep the order of that enum.
constexpr Trade TRADES[] = {
    {},
    {"water", "iron", ".converter.watertoiron", ".converter.ironwatertime"},
    {"iron", "water", ".converter.ironperwater", ".converter.ironwatertime", true},
    {"sand", "iron", ".converter.cobalttoiron", ".converter.ironcobalttime"},
    {"iron", "sand", ".converter.ironpercobalt", ".converter.ironcobalttime", true},
    {"iron", "iron", ".converter.irontoiron", ".converter.ironirontime"},
};
} // namespace

Conversion Conversion::of(ConversionType type, const std::string& teamId) {
    const Trade& trade = TRADES[size_t(type)];
    Conversion made{trade.from, trade.to};
    double rate = type == ConversionType::NONE ? 0 : Data->ofOr(teamId, trade.rate, 0).real();
    if (rate <= 0) return made;
    double in = trade.isPrice ? rate : 1, out = trade.isPrice ? 1 : rate;
    // A price below one piece becomes a larger yield: 0.5 in for 1 out turns into 1 in for 2 out.
    if (in < 1) out /= in, in = 1;
    made.resourcesIn = int(in), made.resourcesOut = int(std::min(out, MOST_PIECES));
    made.time = Data->ofOr(teamId, trade.time, 0).real();
    return made;
}

bool Conversion::enoughResources(const std::string& teamId) const {
    // Without isOffered() a cost of 0 would pass even with an empty store.
    return isOffered() && Data->getInventory(from, teamId) >= resourcesIn;
}
double Conversion::seconds(const std::string& teamId) const {
    return time * GameWorld->getTimeBetweenWaves(teamId);
}
