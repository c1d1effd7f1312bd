#include "content/techtree/InPlay.h"
#include "content/shared/WaveDelay.h"
#include "engine/core/Text.h"
#include "engine/ui/Translations.h"
#include "game/GameWorld.h"
#include "game/mine/TileCodes.h"
#include "systems/data/Data.h"
#include "systems/data/Upgrade.h"
#include <cmath>

namespace {
// The number of hits for a usual tile of iron. Better drills are compared in deeper layers.
double hits(double strength, int tier) {
    constexpr double USUAL_HARDNESS = 1.4; // mean factor for the health of iron in generated mines
    double health =
        USUAL_HARDNESS * (Data->real("map.tileBaseHealth") + Data->real("map.ironadditionalhealth"));
    double deeper = std::pow(Data->real("map.tileHealthMultiplierPerLayer"), tier - 1);
    return std::ceil(std::round(health * deeper) / std::max(1.0, strength));
}
// The speed in percent with five loads; each load weighs more than the one before.
double speedUnderLoad(double lossPerPiece, int) {
    return std::max(0.0, 100 - lossPerPiece * (1 + 2 + 3 + 4 + 5));
}
// The damage that kills a walker under the rules of this run.
double toughness() {
    auto rule = [](std::string_view key) { return Data->ofOr("team1.monstermodifiers.", key, 1.0).real(); };
    return Data->real("walker.health") * rule("health") / std::max(0.01, rule("damagetaken"));
}
double burnTime(double damage, int) { return toughness() / std::max(1.0, damage); }
double itself(double value, int) { return value; }
double inTenSeconds(double pause, int) { return 10 / std::max(0.1, pause); }
double secondsFor(double rate, int) { return 1 / std::max(0.01, rate); }
double acrossTheField(double speed, int) { return 940 / std::max(1.0, speed); }
double bullets(double damage, int) { return std::ceil(toughness() / std::max(1.0, damage)); }
double heldBack(double cycles, int) { return waveDelay(cycles, GameWorld->getTimeBetweenWaves("team1")); }
double inTiles(double pixels, int) { return pixels / TILE_SIZE; }

const struct {
    std::string_view property;
    double (*measure)(double value, int tier);
    const char* form;
} MEASURES[] = {{"tarrow1.drillstrength", hits, "%0.0f"},
                {"tarrow1.speedlosspercarry", speedUnderLoad, "%0.0f"},
                {"tarrow1.maxspeed", itself, "%0.0f"},
                {"tarrow2.maxspeed", inTiles, "%0.1f"},
                {"tarrow2.totalspheres", itself, "%0.0f"},
                {"tarrow3.kunaidamage", hits, "%0.0f"},
                {"tarrow3.carrylimit", itself, "%0.0f"},
                {"tarrow3.kunaicooldown", inTenSeconds, "%0.0f"},
                {"tarrow4.punchstrength", hits, "%0.0f"},
                {"laser.dps", burnTime, "%0.1f"},
                {"tesla.chargepersecond", secondsFor, "%0.2f"},
                {"tesla.reticlemaxspeed", acrossTheField, "%0.1f"},
                {"turrets.machinegundamage", bullets, "%0.0f"},
                {"turrets.machineguntimebetweenshots", inTenSeconds, "%0.0f"},
                {"repellent.wavedelay", heldBack, "%0.0f"}};

double changeBy(const Upgrade& upgrade, const std::string& key) {
    double sum = 0;
    for (auto& change : upgrade.propertychanges)
        if (change.key == key && change.cumulative) sum += change.value.real();
    return sum;
}
// The value before this upgrade, as if only the upgrades that lead to it had been bought. It doesn't depend
// on what the player has.
double valueBefore(const Upgrade& upgrade, const std::string& key) {
    double value = Data->real(key);
    for (auto& id : GameWorld->boughtUpgrades)
        if (auto bought = GameWorld->upgrades.find(id)) value -= changeBy(**bought, key);
    for (auto before = &upgrade; before && !before->predecessors.empty();) {
        auto found = GameWorld->upgrades.find(before->predecessors[0]);
        before = found ? found->get() : nullptr;
        if (before) value += changeBy(*before, key);
    }
    return value;
}
} // namespace

std::string inPlay(std::string text, const Upgrade& upgrade) {
    if (text.find("{after}") == text.npos) return text;
    for (auto& change : upgrade.propertychanges)
        for (auto& [property, measure, form] : MEASURES) {
            if (!change.key.ends_with(property)) continue;
            double before = valueBefore(upgrade, change.key), after = before + changeBy(upgrade, change.key);
            text = replaced(text, "{before}", translations().number(form, measure(before, upgrade.tier)));
            return replaced(text, "{after}", translations().number(form, measure(after, upgrade.tier)));
        }
    return text;
}
