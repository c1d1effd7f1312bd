/*
 * Gathers ore for a short time and replaces it with one pack. physicsStep counts `lifetime` down
 * on every peer; on the host it also pulls the ore within "Reach" and, when the time is up, packs
 * what lies in "InnerArea". There `brake` damps the lumps so that they settle. After packing, the
 * host tells the packer, which calls `succeed` on the peers' copies. The node outlives the packing
 * by two seconds and then frees itself.
 */
#include "content/gadgets/ressourcepacker/ResourcePackerEffect.h"
#include "content/drop/packeddrop/PackedDrop.h"
#include "content/gadgets/ressourcepacker/ResourcePacker.h"
#include "content/map/drops/DropBundle.h"
#include "content/map/drops/Drops.h"
#include "content/tarrow/Tarrow.h"
#include "engine/physics/Area.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Particles.h"
#include "game/Level.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"
#include <algorithm>

REGISTER(ResourcePackerEffect, c) {}

namespace {
constexpr double CORE_DAMPING = 10;
constexpr double FIRST_PULL_SECONDS = 1.2, FULL_PULL_SECONDS = 0.3; // seconds before the ore is packed
constexpr double FIRST_WIGGLE_SECONDS = 1.5, LINGER_SECONDS = 2;
} // namespace

void ResourcePackerEffect::onReady() {
    Style->init(this);
    child<AnimatedSprite>("Ring")->restart("tighten");
    child<Sound>("PackingLoop")->startSound();
    // Without a packer the effect is only shown to load its pictures.
    if (!packer) return after(1, [this] { free(); });
    after(lifetime + LINGER_SECONDS, [this] { free(); });
    auto core = child<Area>("InnerArea");
    core->bodyEntered.connect(this, [this](Body* body) { brake(true, body); });
    core->bodyLeft.connect(this, [this](Body* body) { brake(false, body); });
}
void ResourcePackerEffect::onLeave() {
    // The damping belongs to the drops, not to this node, so it is taken off here from those still
    // inside.
    for (Body* body : child<Area>("InnerArea")->bodies()) brake(false, body);
}
void ResourcePackerEffect::brake(bool inside, Body* body) {
    auto drop = as<Drop>(body);
    if (!drop) return;
    // Removing first means that a drop which enters again doesn't end up with two overrides from
    // this effect.
    drop->removePhysicsOverride(this);
    if (!inside) return;
    drop->addPhysicsOverride({.creator = this, .linearDamp = CORE_DAMPING});
    child<Sound>("ResourceEnterSound")->startSound();
}

double ResourcePackerEffect::setting(std::string_view name, double otherwise) const {
    return Data->ofOr(packer->teamId, name, otherwise).real();
}

// The nearest ore in the area, as many lumps as fit into one pack.
std::vector<Drop*> ResourcePackerEffect::oreIn(const Area& area) const {
    std::vector<Drop*> ore;
    for (Body* body : area.bodies())
        if (auto drop = as<Drop>(body);
            drop && !drop->absorbed && !drop->independent && PackedDrop::oreOf(drop->type))
            ore.push_back(drop);
    auto distance = [this](Drop* drop) { return drop->globalPosition().distanceSquaredTo(globalPosition()); };
    std::ranges::sort(ore, {}, distance);
    // The list is sorted by now, so the cut drops the farthest lumps. A negative count becomes 0
    // before the conversion to size_t, which can't hold it. Without a setting nothing is pulled or
    // packed.
    size_t most =
        std::min(PackedDrop::MOST_LUMPS, size_t(std::max(0.0, setting(".resourcepacker.packcount", 0))));
    if (ore.size() > most) ore.resize(most);
    return ore;
}

void ResourcePackerEffect::physicsStep(double dt) {
    // Once the lifetime has run out nothing more happens here, which keeps `pack` from running
    // twice.
    if (lifetime <= 0 || !packer) return;
    if ((lifetime -= dt) <= 0) child<Sound>("PackingLoop")->stop();
    if (!Network->isServer()) return;
    auto core = oreIn(*child<Area>("InnerArea"));
    // A single lump is left as it is; a pack needs at least two.
    if (lifetime > 0)
        pull(core);
    else if (core.size() > 1)
        pack(core);
}

void ResourcePackerEffect::pull(const std::vector<Drop*>& core) {
    Random& dice = Program::current->random;
    // Lumps in the core jitter by up to a pixel each way. The chance per step is 0 with a second
    // or more left and grows to 0.75 at 0.25 seconds.
    if (lifetime < FIRST_WIGGLE_SECONDS)
        for (Drop* drop : core)
            if (dice.chance(1 - std::min(lifetime, 1.0)))
                drop->setPosition(drop->position() + Vec2(dice.whole(-1, 1), dice.whole(-1, 1)));
    // Both differences are negative, so the strength grows as the time runs down: 0 at 1.2 seconds
    // left, 0.5 at 0.75 and 1 from 0.3 on.
    double strength = clamp((lifetime - FIRST_PULL_SECONDS) / (FULL_PULL_SECONDS - FIRST_PULL_SECONDS), 0, 1);
    if (strength <= 0) return;
    for (Drop* drop : oreIn(*child<Area>("Reach"))) {
        drop->wake();
        // The impulse grows with the distance: at half strength a lump 100 pixels away gets 50,
        // one at 10 pixels gets 5.
        drop->impulse((globalPosition() - drop->globalPosition()) * strength);
    }
}

void ResourcePackerEffect::pack(const std::vector<Drop*>& core) {
    Vec2 middle;
    for (Drop* drop : core) middle += drop->globalPosition() / double(core.size());
    PackedDrop::Contents contents;
    contents.size = clamp(setting(".resourcepacker.packscale", 1), 0.1, 1);
    contents.isNew = true;
    std::vector<std::string> carriers;
    auto wearer = as<Tarrow>(packer->parent());
    for (Drop* drop : core) {
        // Places are kept relative to the middle, where the pack will spawn. Lumps at x 10 and 30
        // have their middle at 20 and offsets of -10 and 10.
        contents.lumps.push_back(
            {*PackedDrop::oreOf(drop->type), drop->globalPosition() - middle, drop->rotation()});
        bool isNear = wearer && wearer->globalPosition().distanceTo(globalPosition()) <= maxCarryDistance;
        // One carried lump is enough to hand the whole pack to the wearer; `carriers` gets no
        // second entry.
        if (carriers.empty() && isNear && drop->isCarried() && drop->canFocusCarry())
            carriers = {wearer->playerId};
        // If the lumps hang on different bundles, the last one in the list decides the bundle and
        // its pull.
        if (auto pulled = drop->getCarryInfluence(); pulled && pulled->isBundled()) {
            contents.bundle = as<DropBundle>(pulled->getBundle())->UID;
            contents.pull = float(pulled->strength);
        }
        // How the lump is carried has to be read above, before this makes everybody let go of it.
        Level->drops->networkDropFromAll(drop);
        // Not `Drop::remove`, as the lump in the pack still counts as loose ore.
        Level->drops->networkFreeDrop(drop->UID);
    }
    Level->drops->networkSpawn({.type = "pack",
                                .position = middle,
                                .team = packer->teamId,
                                .carriers = carriers,
                                .data = contents.bytes()});
    packer->tellPacked(UID);
}

void ResourcePackerEffect::succeed() {
    child<AnimatedSprite>("Ring")->restart("clack");
    child<Particles>("SuccessParticles")->restart();
    // The message may reach a peer whose own countdown hasn't ended yet, so the loop is stopped
    // here too.
    child<Sound>("PackingLoop")->stop();
    child<Sound>("PackedSound")->startSound();
}
