// A run in which everything is at work: all gadgets, caves and kinds of monsters at once, and by turns each
// Kolv, Tarrow, pet and weather.
//   bustle::prepare(startData, 3);      // before the level is put up
//   bustle::begin(3);                   // on the host, once it stands
//   game.seconds(20);
//   bustle::Picture before = bustle::lookAtWorld(isLeftOut);
#pragma once
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/monster/MonsterKind.h"
#include "content/monster/waves/Monsters.h"
#include "content/pets/Pets.h"
#include "content/weather/WeatherSystem.h"
#include "content/worlds/Worldd.h"
#include "engine/core/Text.h"
#include "engine/core/TextForm.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Particles.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/LevelStartData.h"
#include "game/Tarrows.h"
#include "systems/Utils.h"
#include "systems/audio/Sound.h"
#include "systems/data/Content.h"
#include "tests/level/Night.h"

namespace bustle {
constexpr int TURNS = 4;
constexpr double INAUDIBLE = -50; // decibels
constexpr const char* PRIMARY[] = {"shield", "repellent", "orchard", "droneyard"};

// A mine with a hall below each Kolv: a shaft in its middle, ore at its bottom, and caves on both sides.
inline void prepare(LevelStartData& start, int turn) {
    constexpr int WIDE = 9, DEEP = 36, FLOOR = 32;
    auto mine = std::make_shared<MapData>();
    auto& kolvs = start.loadout->kolvs;
    for (int entry = 0; entry < int(kolvs.size()); ++entry) {
        kolvs[size_t(entry)]->kolvId = "kolv" + std::to_string(turn % TURNS + 1);
        kolvs[size_t(entry)]->primaryGadgetId = PRIMARY[turn % TURNS];
        for (int y = -2; y <= DEEP; ++y)
            for (int x = -WIDE; x <= WIDE; ++x) {
                Vec2i cell(x + entry * 20, y);
                bool isDoor = y < 0 && x == 0, isRim = !isDoor && (y < 0 || y == DEEP || std::abs(x) == WIDE);
                if (y == -2 && !isDoor) continue;
                mine->setBiomev(cell, 0);
                mine->setHardnessv(cell, isRim ? HARDNESS_INDESTRUCTIBLE : HARDNESS_SOFT);
                mine->setResourcev(cell, isRim              ? TILE_BORDER
                                         : y < FLOOR        ? TILE_EMPTY
                                         : (x + y) % 3 == 0 ? TILE_IRON
                                                            : TILE_DIRT_START);
            }
    }
    start.tileData = mine;
    start.cavePlacements.clear();
    int place = 0;
    auto add = [&](std::string_view id) {
        start.cavePlacements[std::string(id)] = {Vec2i(place % 2 ? 2 : -8, 1 + place / 2 * 4)};
        ++place;
    };
    for (auto& [id, scene] : content::CAVE_SCENES) add(id);
    for (auto& [id, scene] : content::SPECIAL_CAVE_SCENES) add(id);
    for (auto& tarrow : start.loadout->tarrows) {
        tarrow->tarrowId = "tarrow" + std::to_string(turn % TURNS + 1);
        tarrow->tutorialsActive = false;
    }
}

// Buys all upgrades for the things that the team has. Their ids begin with the id of the thing.
inline void improve(const std::string& team) {
    std::vector<std::string> owned;
    for (auto& id : GameWorld->boughtUpgrades) owned.emplace_back(plainOf(id));
    for (auto [id, upgrade] : Data->upgrades) {
        bool isMeant = upgrade->scenes.empty() && std::ranges::any_of(owned, [&](auto& thing) {
                           return id != thing && std::string_view(id).starts_with(thing);
                       });
        if (isMeant && upgrade->type != "supplement") GameWorld->serverAddUpgrade(std::string(id), team);
    }
}

// Starts everything on the host, for every team. The first player sits down and fights.
inline void begin(int turn) {
    for (auto& team : Level->teams) {
        Data->apply(team + ".kolv.maxhealth", 1e6), Data->apply(team + ".kolv.health", 1e6);
        for (auto [id, gadget] : Data->gadgets)
            if (gadget->type == "gadget") GameWorld->serverAddUpgrade(std::string(id), team);
        for (int pet = turn % TURNS + 1; pet <= 13; pet += TURNS)
            if (Pets* pets = Pets::of(team)) pets->addPet("pet" + std::to_string(pet));
        if (auto world = Worldd::of(team))
            world->weather()->updateWeather(turn % (WeatherSystem::ACID_RAIN + 1), 1);
        int row = 4;
        double middle = Utils::getKolvPosition(team).x;
        for (auto& [type, scene] : content::DROP_SCENES)
            if (type != "pack" && type != "kunaicarrier" && type != "relic")
                Level->drops->networkSpawn({.type = std::string(type),
                                            .position = Vec2(middle, Level->map->getTilePos({0, row += 2}).y),
                                            .team = team});
        auto director = Monsters::of(team);
        for (auto& icon : content::monsterIcons)
            if (MonsterKind::named(icon.id))
                director->networkSpawnMonster(std::string(icon.id), turn % 2 ? "left" : "right");
        improve(team);
    }
}

// ---- what players see and hear of each node, by its path ----
using Picture = std::map<std::string, std::string>;
inline int hundredths(double seconds) { return int(std::round(100 * seconds)); }
inline void look(const Node* node, Picture& picture, const std::function<bool(const Node&)>& isLeftOut) {
    if (isLeftOut(*node)) return;
    std::string& seen = picture[node->treePath()];
    auto place = as<const Node2D>(node);
    if (place && place->isVisibleInTree())
        seen = toText(Value(place->globalPosition())) + toText(Value(place->tint())) +
               toText(Value(place->scale()));
    if (auto sprite = as<const AnimatedSprite>(node); sprite && place->isVisibleInTree())
        seen += sprite->animation() + std::to_string(sprite->shownFrame());
    if (auto particles = as<const Particles>(node); particles && particles->count() > 0)
        seen += toText(Value(particles->extent().value_or(Rect()).position));
    if (auto sound = as<const SoundPlayer>(node); sound && sound->isPlaying() && sound->volume() > INAUDIBLE)
        seen += sound->stream() +
                std::to_string(hundredths(sound->position()) % std::max(1, hundredths(sound->length())));
    for (auto& child : node->children()) look(child.get(), picture, isLeftOut);
}
inline Picture lookAtWorld(const std::function<bool(const Node&)>& isLeftOut) {
    Picture picture;
    for (Node* part : tree().group("world")) look(part, picture, isLeftOut);
    return picture;
}
// Lists the nodes that look or sound different in `after`: the path of each, and both states.
inline std::string changes(const Picture& before, const Picture& after) {
    std::string all;
    for (auto& [path, seen] : before)
        if (auto same = after.find(path); same == after.end())
            all += "\ngone: " + path;
        else if (same->second != seen)
            all += "\n" + path + ": " + seen + " -> " + same->second;
    for (auto& [path, seen] : after)
        if (!before.contains(path)) all += "\nnew: " + path;
    return all;
}
} // namespace bustle
