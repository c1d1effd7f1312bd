/*
 * Draws random numbers that are held near their mean, repairs loadouts, and offers small helpers
 * for paths, names, directions and icons. Both random functions take a plain draw from the current
 * program and pass it through `stabilized`, which corrects it by a sum kept in `Data` under
 * "delta." and the given name. A result therefore depends on earlier draws under that name. The
 * loadout repair checks each choice against the lists of `Data` and the unlocks of `GameWorld`,
 * and edits the loadout in place.
 */
#include "systems/data/StoreTools.h"
#include "engine/core/Text.h"
#include "engine/math/Numbers.h"
#include "engine/render/Texture.h"
#include "game/GameWorld.h"
#include "game/loadout/Loadout.h"
#include "systems/data/Content.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include <cmath>

// ---- random numbers ----

namespace {
// Moves a random number toward the mean if the sum of all deviations would exceed the threshold.
double stabilized(double draw, double mean, const std::string& name, double threshold, bool inWholes) {
    double change = draw - mean;
    double running = std::fabs(Data->ofOr("delta.", name, 0).real() + change);
    if (running > threshold) {
        // Pulls the draw back by the excess, against the direction of its own deviation. With
        // bounds 0 and 10, threshold 6 and a stored sum of 4, a draw of 9 has change 4 and running
        // 8, so the correction is -2: the draw becomes 7 and the sum 6.
        double correction = (threshold - running) * sign(change);
        // The mean of whole bounds may end in .5, as 2.5 for 1 and 4, and so may the correction.
        // Without rounding, the caller's cast to int would cut the draw, and the stored change
        // would no longer match it.
        if (inWholes) correction = std::round(correction);
        draw += correction;
        change += correction;
    }
    // Adds the corrected change, not the first one, so the sum matches the numbers handed out.
    // Elsewhere than on the server the sum is read but not changed here.
    if (Network->isServer()) Data->changeByInt("delta." + name, change);
    return draw;
}
void warnOutside(const char* operation) {
    Logger->warn(std::string(operation) + " returned value out of bounds. This can happen if the same "
                                          "deltaPropertyName is used by different calls");
}
} // namespace

int StoreTools::stabilizedRandomInt(int minBound, int maxBound, const std::string& deltaPropertyName,
                                    int threshold) const {
    int draw = Program::current->random.whole(minBound, maxBound);
    draw = int(stabilized(draw, (minBound + maxBound) * 0.5, deltaPropertyName, threshold, true));
    // The correction doesn't know the bounds, so a sum built up with other bounds can push the
    // draw past them. The number is returned as it is, with only a warning.
    if (draw < minBound || draw > maxBound) warnOutside("stabilizedRandomInt");
    return draw;
}
double StoreTools::stabilizedRandomFloat(double minBound, double maxBound,
                                         const std::string& deltaPropertyName, double threshold) const {
    double draw = Program::current->random.real(minBound, maxBound);
    draw = stabilized(draw, (minBound + maxBound) * 0.5, deltaPropertyName, threshold, false);
    // The small tolerance keeps rounding errors of the correction from raising the warning.
    if (draw < minBound - 1e-9 || draw > maxBound + 1e-9) warnOutside("stabilizedRandomFloat");
    return draw;
}

// ---- loadouts ----

void StoreTools::sanitizeLoadout(Loadout& loadout) const {
    // The fallback is the first entry, so the order of these lists matters. With an empty list the
    // id stays as it is.
    auto oneOf = [](std::string& id, const Ids& known) {
        if (!known.empty() && !holds(known, id)) id = known[0];
    };
    for (auto& kolv : loadout.kolvs) {
        oneOf(kolv->kolvId, Data->loadoutKolvs);
        oneOf(kolv->primaryGadgetId, Data->loadoutGadgets);
        // No pet and "pet0" are accepted without being in the list of unlocked pets.
        if (kolv->petId != "" && kolv->petId != "pet0") oneOf(kolv->petId, GameWorld->unlockedPets);
        std::erase_if(kolv->additionalGadgets, [](auto& id) { return !Data->gadgets.find(id); });
    }
    for (auto tarrows : {&loadout.tarrows, &loadout.tarrowTemplates}) {
        // Locked tarrows are removed first; those left but not offered for loadouts are then
        // replaced, not removed.
        std::erase_if(*tarrows, [](auto& tarrow) { return !GameWorld->isUnlocked(tarrow->tarrowId); });
        for (auto& tarrow : *tarrows) {
            oneOf(tarrow->tarrowId, Data->loadoutTarrows);
            // Must follow the check of `tarrowId`, which may have replaced it: the skin has to fit
            // the tarrow that stays.
            auto skins = GameWorld->unlockedSkins.find(tarrow->tarrowId);
            // All players have "skin0".
            if (skins != GameWorld->unlockedSkins.end() && tarrow->skinId != "skin0")
                oneOf(tarrow->skinId, skins->second);
        }
    }
    oneOf(loadout.modeId, Data->loadoutGameModes);
}

// ---- paths, names, directions ----

std::string StoreTools::worldScene(const std::string& worldId) {
    return "content/worlds/" + worldId + "/" + startCaptialized(worldId);
}
std::string StoreTools::startCaptialized(std::string text) {
    std::string first = firstOf(text, 1);
    // Skips as many bytes as `first` has instead of a fixed one, so the rest begins right behind
    // it.
    return upperCase(first) + text.substr(first.size());
}
std::string StoreTools::getKeyClass(const std::string& key) {
    size_t dot = key.find('.');
    return dot == key.npos ? "" : key.substr(dot);
}

Vec2 StoreTools::snapVectorToDirections(Vec2 v, double rad) {
    double angle = std::atan2(v.y, v.x);
    struct {
        double at;
        Vec2 direction;
    } static constexpr DIRECTIONS[] = {
        {0, {1, 0}}, {-PI / 2, {0, -1}}, {PI / 2, {0, 1}}, {PI, {-1, 0}}, {-PI, {-1, 0}}};
    // atan2 returns angles from -PI to PI, so left lies at both ends and has two entries: (-1,
    // -0.05) has an angle of about -3.09, which is near -PI but far from PI. If `rad` is so wide
    // that several axes match, the first in the table wins.
    for (auto& [at, direction] : DIRECTIONS)
        if (std::fabs(angle - at) < rad) return direction;
    return Vec2(std::cos(angle), std::sin(angle));
}

Shared<Texture> StoreTools::loadIconOrFallback(const std::string& path) {
    return Texture::load(Texture::exists(path) ? path : content::ICON_FALLBACK);
}
bool StoreTools::isDestructable(const Node* node) { return bool(node->mark("destructable")); }
