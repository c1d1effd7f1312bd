/*
 * Takes an egg from loose through settling and warm to broken. The host alone decides this in
 * `tick`; `tell` sends the decision as a drop event, and `onDropEvent` carries it out, so that
 * phase, place and pet agree on all peers. Nothing happens until `grow` is called, as `tick`
 * passes over a loose egg. `stand` fixes the egg in place, whether an event, a save or entering
 * the scene calls for it.
 */
#include "content/drop/egg/Egg.h"
#include "content/map/drops/Drops.h"
#include "content/pets/Pets.h"
#include "engine/input/Input.h"
#include "engine/net/Net.h"
#include "engine/physics/Shape.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Tween.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/achievements/Achievements.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include <algorithm>

REGISTER(Egg, c) {}

namespace {
constexpr double RESTING_SPEED = 1, UPRIGHT_RADIANS = 0.05;
constexpr double WATCHED_ABOVE_Y = 400; // the egg doesn't hatch while a Tarrow of its team is higher up
constexpr double EGG_DISTANCE = 14;
constexpr double GLIDE_SECONDS = 0.4;
constexpr std::string_view LAST_PET = "pet8";
} // namespace

void Egg::onReady() {
    Super::onReady();
    if (phase >= Phase::Warm) stand();
}

void Egg::grow() {
    // Only a loose egg reacts, so a repeated call can't set back one that is already warm or
    // broken.
    if (phase == Phase::Loose) phase = Phase::Settling;
}

void Egg::tick(double dt) {
    if (!Network->isServer()) return;
    // It must be both slow and upright; 0.05 radians are about 3 degrees.
    if (phase == Phase::Settling && velocity().length() < RESTING_SPEED &&
        std::abs(rotation()) < UPRIGHT_RADIANS)
        return tell(Phase::Warm);
    if (phase != Phase::Warm) return;
    countDown -= dt;
    bool isRelicHome = Data->ofOr(teamId(), ".inventory.totalrelic", 0).real() > 0;
    // A relic at home ends the wait at once, and below it also overrules the test for watchers.
    if (isRelicHome || (GameWorld->devMode && input().justPressed("f4"))) countDown = 0;
    // `countDown` keeps falling below 0 while somebody watches, so the egg hatches in the first
    // step without a watcher. The host picks the pet and sends it, as random picks of the peers
    // would differ.
    if (countDown <= 0 && (isRelicHome || !isWatched())) tell(Phase::Broken, pet());
}
bool Egg::isWatched() const {
    return std::ranges::any_of(Tarrows->getAllOfTeam(teamId()),
                               [](Tarrow* tarrow) { return tarrow->globalPosition().y < WATCHED_ABOVE_Y; });
}
std::string Egg::pet() const {
    if (!forcePetId.empty()) return forcePetId;
    Ids lacking = GameWorld->unlockablePets;
    std::erase_if(lacking, [](auto& pet) { return holds(GameWorld->unlockedPets, pet); });
    if (!lacking.empty()) return Program::current->random.pick(lacking);
    // Once no pet is lacking, the last one is given if it isn't unlocked yet. Otherwise the id is
    // empty, and the egg breaks without a pet.
    return holds(GameWorld->unlockedPets, LAST_PET) ? "" : std::string(LAST_PET);
}

// ---- the host's decisions, carried out on every peer ----

// The next free place in the row of the team's eggs at home.
Vec2 Egg::placeToStand() const {
    auto stands = [this](auto& entry) {
        auto other = as<Egg>(entry.second);
        return other && other != this && other->phase >= Phase::Warm && other->teamId() == teamId();
    };
    // Broken eggs count too, so their places stay taken. With two eggs standing, the third goes 2
    // * 14 = 28 pixels to the left of where it came to rest.
    return position() - Vec2(EGG_DISTANCE * double(std::ranges::count_if(Level->drops->drops, stands)), 0);
}
void Egg::tell(Phase next, const std::string& pet) {
    PackedByteStream out;
    out.encodeU8(int(next));
    out.encodeVector(next == Phase::Warm ? placeToStand() : position());
    out.encodeVar(pet);
    dropEvent(out.data);
}
void Egg::onDropEvent(const Bytes& event) {
    auto in = PackedByteStream::fromBytes(event);
    auto next = Phase(in.decodeU8());
    Vec2 place = in.decodeVector();
    std::string pet = in.decodeVar().text();
    // Checks everything before the first change, so a refused event leaves the egg as it was.
    if (!in.ok() || (next != Phase::Warm && next != Phase::Broken) || !place.isFinite())
        return net().refuse("the event of an egg", "it is cut short or makes no sense");
    phase = next;
    Vec2 before = position();
    setPosition(place);
    stand();
    // Comes after `stand`, which rounds the position: the glide has to end at the rounded place.
    if (phase == Phase::Warm) tween().fromTo(this, "position", before, position(), GLIDE_SECONDS);
    if (phase != Phase::Broken) return;
    child<Sound>("BreakSound")->startSound();
    if (pet.empty()) return;
    petAdded(pet);
    // The signal goes out on every peer, but only the host adds the pet.
    if (Pets* pets = Pets::of(teamId()); pets && Network->isServer()) pets->addPet(pet, true);
}

void Egg::stand() {
    dropTargetRef = nullptr;
    followsHost = false;
    // From now on `DropEnterTrigger::getDeliverableDrop` returns no drop for this egg.
    setIndependent(true);
    // `stand` runs again when the egg breaks, hence the test.
    if (!deactivated) deactivate();
    setFrozenKind(Frozen::Still);
    setFrozen(true);
    child<Shape>()->setOff(true);
    setDrawOrder(3);
    setPosition({std::round(position().x), std::round(position().y)});
    setRotation(0);
    as<AnimatedSprite>(dropSprite)->play(phase == Phase::Broken ? "broken" : "rooting");
    Achievements->addIfOpen(this, "PET_FOUND", teamId());
}

void Egg::keep(SaveRecord& save) {
    Super::keep(save);
    save("phase", phase, Phase::Broken)("countDown", countDown)("forcePetId", forcePetId);
    // Covers a save read after `onReady` has run. Before that, `onReady` itself makes the egg
    // stand.
    if (save.isReading() && isInTree() && phase >= Phase::Warm) stand();
}
