/*
 * Derives a pack's pictures, collision circles, mass and delivered types from the lumps in `pack`.
 * `keep` checks contents that it reads before they replace the old ones. `fill` then makes a
 * sprite and a shape for each lump, and `squeeze` places and scales them. These two match lump `i`
 * with sprite `i` and with the shape named "Lump" and `i`, so after any change of the list `fill`
 * must run before `squeeze`.
 */
#include "content/drop/packeddrop/PackedDrop.h"
#include "content/map/drops/DropBundle.h"
#include "content/map/drops/Drops.h"
#include "engine/net/Net.h"
#include "engine/physics/Shape.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Tween.h"
#include "game/Level.h"
#include "systems/data/Content.h"

REGISTER(PackedDrop, c) {}

namespace {
constexpr double LUMP_RADIUS = 6, SHRINK_SECONDS = 0.3;
// Lumps are drawn larger than their collision shapes, so that players see what is in the pack.
constexpr double SHOWN_SCALE = 1.5;
constexpr double MASS_FACTOR = 0.75; // times the square root of the number of lumps
constexpr double SMALLEST_NET_RADIUS = 7, NET_RADIUS_STEP = 2;

// Uses the ore as an index, so the order of `Ore` has to match that of `DROP_SCENES`.
std::string typeOf(PackedDrop::Ore ore) { return std::string(content::DROP_SCENES[ore].first); }
} // namespace

std::optional<PackedDrop::Ore> PackedDrop::oreOf(std::string_view type) {
    int code = content::dropCode(type);
    // Codes outside the range from `IRON` to `SAND` belong to things that can't be packed, and
    // give none.
    return code >= IRON && code <= SAND ? std::optional(Ore(code)) : std::nullopt;
}

// ---- contents ----

void PackedDrop::Lump::keep(SaveRecord& save) { save("ore", ore, SAND)("at", at)("turn", turn); }
void PackedDrop::Contents::keep(SaveRecord& save) {
    save("lumps", lumps)("size", size).forPeers(isNew).forPeers(bundle).forPeers(pull);
}
Bytes PackedDrop::Contents::bytes() const {
    // Wraps a copy so that the bytes are written by `Contents::keep`, the same method that reads
    // them. A new field thus has to be added only there.
    struct : Saveable {
        Contents all;
        void keep(SaveRecord& save) override { all.keep(save); }
    } record;
    record.all = *this;
    PackedByteStream out;
    record.writeTo(out);
    return out.data;
}

void PackedDrop::keep(SaveRecord& save) {
    Super::keep(save);
    // Reads into a copy, so that refused contents never reach `pack`.
    Contents taken = pack;
    taken.keep(save);
    if (!save.isReading()) return;
    if (taken.lumps.size() > MOST_LUMPS || taken.size <= 0 || taken.size > 1)
        return net().refuse("a pack", "nobody could have packed it so");
    pack = taken;
    // Outside the tree this can wait, as `onReady` fills the pack.
    if (isInTree()) fill();
}
std::vector<std::string> PackedDrop::contents() const {
    std::vector<std::string> types;
    for (auto& lump : pack.lumps) types.push_back(typeOf(lump.ore));
    return types;
}

// ---- pictures and collision shapes ----

void PackedDrop::onBuilt() {
    Super::onBuilt();
    isRestored = true; // the pack's lumps were already counted when they fell out of the rock
}
void PackedDrop::onReady() {
    fill();
    Super::onReady();
    squeeze(pack.size);
    if (pack.isNew)
        tween()
            .feed(1, pack.size, SHRINK_SECONDS, [this](double size) { squeeze(size); })
            .ease(Easing::Bounce, Way::Out);
    // Cleared so that contents taken from `pack` later don't shrink a second time.
    pack.isNew = false;
    flyOn();
}
void PackedDrop::flyOn() {
    // Takes the UID out while reading it, so the pack joins its bundle at most once.
    uint32_t uid = std::exchange(pack.bundle, 0);
    if (uid == 0 || !Level->drops) return;
    if (auto known = Level->drops->bundles.find(uid); known != Level->drops->bundles.end() && known->second)
        known->second->addCarryable(this, pack.pull);
}

// Frees the old nodes at once: both loops run until none is left, and `squeeze` finds sprites by
// index and shapes by name.
void PackedDrop::fill() {
    // Removes the pictures and shapes of earlier contents.
    while (!dropSprite->children().empty()) dropSprite->children()[0]->freeNow();
    while (auto shape = child<Shape>()) shape->freeNow();
    // The root makes mass grow slowly: 16 lumps weigh 0.75 * 4 = 3, four times as much as one. An
    // empty pack counts as one lump, so the mass stays above 0.
    setMass(MASS_FACTOR * std::sqrt(double(std::max<size_t>(pack.lumps.size(), 1))));
    for (size_t i = 0; i < pack.lumps.size(); ++i) {
        auto sprite = dropSprite->add(make<Sprite>());
        std::string type = typeOf(pack.lumps[i].ore);
        sprite->setFrames(Sheet::load("content/drop/" + type + "/" + type));
        sprite->setFrame(int(i % 4));
        sprite->setRotation(pack.lumps[i].turn);
        add(make<Shape>())->setName("Lump" + std::to_string(i));
    }
    squeeze(pack.size);
}

void PackedDrop::squeeze(double size) {
    // Distance from the middle to the outermost edge of a collision circle; it decides the size of
    // the net.
    double reach = 0;
    for (size_t i = 0; i < pack.lumps.size(); ++i) {
        Vec2 place = pack.lumps[i].at * size;
        auto sprite = dropSprite->children()[i]->as2D();
        sprite->setPosition(place);
        // Pictures never exceed full size: a `size` of 0.5 shows them at 0.75, and 0.8 shows them
        // at 1 instead of 1.2.
        double shown = std::min(1.0, size * SHOWN_SCALE);
        sprite->setScale({shown, shown});
        auto shape = child<Shape>("Lump" + std::to_string(i));
        shape->setPosition(place);
        shape->setCircle(LUMP_RADIUS * size);
        reach = std::max(reach, place.length() + LUMP_RADIUS * size);
    }
    // Rounds up, so that the net encloses the lumps: a reach of 12 gives ceil(2.5) = 3, the frame
    // with radius 13. A reach below 7 takes frame 0.
    int net = std::max(0, int(std::ceil((reach - SMALLEST_NET_RADIUS) / NET_RADIUS_STEP)));
    for (auto line : {child<Sprite>("Net"), as<Sprite>(focusSprite), as<Sprite>(carrySprite)})
        line->setFrame(net);
}
