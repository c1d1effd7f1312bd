#include "content/pets/Pets.h"
#include "content/kolv/Kolv.h"
#include "content/pets/Pet.h"
#include "content/shared/StateSynchronizer.h"
#include "engine/core/Text.h"
#include "engine/input/Input.h"
#include "engine/math/Hash.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/logger/Logger.h"
#include "systems/network/Network.h"
#include <algorithm>

REGISTER(Pets, c) {}

namespace {
constexpr double SHORTEST_STAY_SECONDS = 30;
constexpr double OUT_OF_SIGHT_BELOW_Y = 300; // a player whose Tarrow is above this y could see a pet move
constexpr double TRIAL_SECONDS = 2;          // how long pets stay at each place after the key F2
std::string sceneOf(const std::string& id) { return "content/pets/" + id + "/" + upperCamel(id); }
bool isPet(const std::string& id) {
    return id.starts_with("pet") && id.find_first_not_of("0123456789", 3) == id.npos &&
           sceneExists(sceneOf(id));
}
} // namespace

Pets* Pets::of(std::string_view teamId) {
    Kolv* kolv = Level->getKolv(teamId);
    return kolv ? kolv->child<Pets>("Pets") : nullptr;
}

void Pets::onBuilt() { join("saveable"); }

// ---- the pets ----

void Pets::addPet(const std::string& id, bool hasHatched) {
    if (!isPet(id)) return Logger->error("there is no such pet", "Pets.addPet", id);
    if (pets.empty()) dice.setSeed(uint64_t(Level->levelSeed) + std::hash<std::string>()(id) % 1000);
    Kept kept;
    kept.record = {.id = id, .uid = dice.whole(), .hatchedThisRun = hasHatched};
    pets.push_back(kept);
    put(pets.back());
    findRandomPlace(pets.back());
}

void Pets::only(const std::string& id) {
    bool isNone = id.empty() || id == "pet0";
    if (isNone ? pets.empty() : pets.size() == 1 && pets[0].record.id == id) return;
    take({});
    isNone ? changed() : addPet(id);
}

void Pets::put(Kept& kept) {
    auto pet = makeScene<Pet>(sceneOf(kept.record.id));
    pet->teamId = ancestor<Kolv>()->teamId;
    pet->hatchedThisRun = kept.record.hatchedThisRun;
    kept.pet = add(pet);
}

// ---- their places ----

// The node with the places where a pet may sit. They are the same for all pets, unless the pet's own folder
// has a scene with other places.
Node* Pets::places(Pet& pet) const {
    if (Node* there = pet.child("Places")) return there;
    std::string name = "Positions" + upperCamel(ancestor<Kolv>()->techId),
                own = "content/pets/" + pet.id + "/" + name,
                scene = sceneExists(own) ? own : "content/pets/" + name;
    if (!sceneExists(scene)) {
        Logger->error("pet positions missing", "Pet.ready", scene);
        return nullptr;
    }
    Node* places = makeScene(scene);
    places->setName("Places");
    return pet.add(places);
}

std::vector<Node2D*> Pets::placesFor(const Kept& kept) const {
    std::vector<Node2D*> all;
    if (Node* there = kept.pet ? places(*kept.pet) : nullptr)
        for (auto& node : there->children())
            if (Node2D* place = node->as2D(); kept.pet->supports(Pet::posOf(*place))) all.push_back(place);
    return all;
}

void Pets::findRandomPlace(Kept& kept) {
    auto candidates = placesFor(kept);
    if (candidates.size() > 1)
        std::erase_if(candidates, [&](Node2D* place) { return place->name() == kept.record.place; });
    auto isFree = [&](Node2D* place) {
        return std::ranges::none_of(
            pets, [&](Kept& other) { return &other != &kept && other.record.place == place->name(); });
    };
    if (std::ranges::any_of(candidates, isFree)) std::erase_if(candidates, std::not_fn(isFree));
    if (!candidates.empty())
        move(kept, *dice.pick(candidates));
    else if (kept.pet)
        kept.pet->hide();
}

void Pets::move(Kept& kept, const Node2D& place) {
    kept.record.place = place.name();
    kept.record.isMirrored = isMirrored(kept, place);
    kept.record.seed = dice.whole();
    kept.rests = SHORTEST_STAY_SECONDS;
    sit(kept);
    changed();
}
// Whether the pet is mirrored. At places whose names end with a side, it looks outward.
bool Pets::isMirrored(const Kept& kept, const Node2D& place) {
    bool either = dice.chance(0.5), looksLeft = kept.pet && kept.pet->looksLeft;
    if (place.name().ends_with("left")) return !looksLeft;
    return place.name().ends_with("right") ? looksLeft : either;
}

bool Pets::sit(const Kept& kept) const {
    Node* all = kept.pet ? places(*kept.pet) : nullptr;
    for (size_t i = 0; all && i < all->children().size(); ++i)
        if (Node* place = all->children()[i].get(); place->name() == kept.record.place) {
            kept.pet->setPlace(*place->as2D(), kept.record.isMirrored, kept.record.seed);
            return true;
        }
    return false;
}

// Whether a player may see the pets now. Seated players always count, as some seats show a distant Kolv.
bool Pets::isWatched() const {
    return std::ranges::any_of(Tarrows->getAll(), [team = ancestor<Kolv>()->teamId](Tarrow* tarrow) {
        return tarrow->isInsideStation || tarrow->virtuallyIsInsideKolv ||
               (tarrow->teamId == team && tarrow->globalPosition().y < OUT_OF_SIGHT_BELOW_Y);
    });
}

void Pets::physicsStep(double dt) {
    if (pets.empty() || !Network->isServer() || GameWorld->lost) return;
    for (Kept& kept : pets)
        if (kept.rests > 0)
            kept.rests -= dt;
        else if (!isWatched())
            findRandomPlace(kept);
}

// Keys for developers: F4 moves the pets to random places, F3 to the next ones. F5 starts their actions anew.
// F2 shows them at each place in turn, only on this machine.
void Pets::frame(double) {
    if (!GameWorld->devMode || !Network->isServer()) return;
    for (Kept& kept : pets) {
        auto all = placesFor(kept);
        auto now = std::ranges::find(all, kept.record.place, [](Node2D* place) { return place->name(); });
        if (now == all.end()) continue;
        if (input().justPressed("f4")) findRandomPlace(kept);
        if (input().justPressed("f3")) move(kept, now + 1 == all.end() ? *all.front() : *now[1]);
        if (input().justPressed("f5")) move(kept, **now);
        if (!input().justPressed("f2")) continue;
        for (double later = 0; Node2D * place : all) {
            kept.pet->after(later, [=, pet = kept.pet.get(), turns = isMirrored(kept, *place)] {
                pet->setPlace(*place, turns, 0);
            });
            later += TRIAL_SECONDS;
        }
    }
}

// ---- saves and peers ----

void Pets::changed() const {
    if (auto sync = child<StateSynchronizer>(); sync && Network->isServer()) sync->changed();
}

void Pets::Record::keep(SaveRecord& save) {
    save("id", id)("place", place)("uid", uid)("seed", seed)("mirrored", isMirrored);
    save("hatchedThisRun", hatchedThisRun);
}
void Pets::keep(SaveRecord& save) {
    save.as("generic", 100);
    std::vector<Record> all;
    for (Kept& kept : pets) all.push_back(kept.record);
    save("pets", all);
    if (save.isReading()) take(all);
}

void Pets::take(const std::vector<Record>& wanted) {
    std::erase_if(pets, [&](Kept& kept) {
        if (std::ranges::count(wanted, kept.record.uid, &Record::uid) > 0) return false;
        if (kept.pet) kept.pet->free();
        return true;
    });
    for (const Record& record : wanted) {
        auto known = std::ranges::find(pets, record.uid, [](auto& kept) { return kept.record.uid; });
        bool isNew = known == pets.end(), isGood = isPet(record.id);
        if (!isNew && known->record.seed == record.seed) continue;
        Kept next{.record = record, .pet = isNew ? Weak<Pet>() : known->pet, .rests = SHORTEST_STAY_SECONDS};
        if (isGood && isNew) put(next);
        isGood = isGood && sit(next);
        if (!isGood) {
            Logger->error("no such pet, or no place for it", "Pets", record.id + " " + record.place);
            if (isNew && next.pet) next.pet->free();
        } else if (isNew)
            pets.push_back(next);
        else
            *known = next;
    }
    changed();
}
