// Saves and restores the content of a run. Upgrades add their scenes again when they are restored; all else
// that should be saved must be in the group "saveable".
#include "content/drop/Drop.h"
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/map/chamber/Chamber.h"
#include "content/map/drops/Drops.h"
#include "content/monster/waves/Monsters.h"
#include "content/view/Viewports.h"
#include "engine/core/Text.h"
#include "engine/core/TextForm.h"
#include "engine/scene/Scene.h"
#include "game/CameraBase.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "stages/level/LevelStage.h"
#include "systems/Utils.h"
#include "systems/data/Data.h"
#include "systems/logger/Logger.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"
#include "systems/recorder/Recorder.h"
#include <cmath>
#include <typeinfo>

namespace {
// The part of a run that GameWorld holds. It must be read after the upgrades were added, as adding them
// changes some of these lists.
struct RunRecord : Saveable {
    void keep(SaveRecord& save) override {
        auto& world = *GameWorld.get();
        save("RunStats", world.runStats)("UpgradeLimits", world.upgradeLimits);
        save("BoughtUpgrades", world.boughtUpgrades)("LockedUpgrades", world.lockedUpgrades);
        save("unlockablePets", world.unlockablePets)("availableTechSlots", world.availableTechSlots);
        save("cycleSpeed", world.cycleSpeed)("RunStarted", world.runStarted)("RunTime", world.runTime);
        save("devModeActivated", world.devModeActivated)("newSkinsToUnlock", world.newSkinsToUnlock);
        save("runModifiersToUnlock", world.runModifiersToUnlock)("runId", world.runId);
        keep(save, "damageDealt", world.trackedDamageDealtByTeamId);
        keep(save, "damageReceived", world.trackedDamageReceivedByTeamId);
        save("achievementStats", world.achievementStats)("levelSeed", Level->levelSeed);
        save("additionalRunWeight", world.additionalRunWeight);
    }
    static void keep(SaveRecord& save, SaveRecord::Name name, std::map<std::string, Tally>& damage) {
        Dict teams;
        for (auto& [team, tally] : damage) {
            Dict sources;
            for (auto& [source, sum] : tally) sources.set(source, sum);
            teams.set(team, sources);
        }
        save(name, teams);
        if (!save.isReading()) return;
        for (auto& [team, sources] : teams) {
            Tally& tally = damage[team.text()] = {};
            for (auto& [source, sum] : sources.dict()) tally[source.text()] = sum.real();
        }
    }
};

// Sorts a table, so that equal tables give equal files.
Dict sorted(const Dict& table) {
    std::vector<std::pair<std::string, Value>> entries;
    for (auto& [key, value] : table) entries.emplace_back(key.text(), value);
    std::ranges::sort(entries, {}, [](auto& entry) -> auto& { return entry.first; });
    Dict all;
    for (auto& [key, value] : entries) all.set(key, value);
    return all;
}
Dict inside(const Value& text) { return fromText(text.text()).value_or(Value()).dict(); }
} // namespace

// ---- saveable objects ----

static Dict recordOf(const Node& node, const Saveable& thing, const std::string& path) {
    Dict record = thing.serialize();
    record.set("meta.name", node.name());
    record.set("meta.filename", node.scenePath());
    record.set("meta.path", path);
    record.set("meta.parent", node.parent()->name());
    auto placed = as<const Node2D>(&node);
    if (placed && record.get("meta.kind") != "station") {
        record.set("meta.position", toText(placed->globalPosition()));
        record.set("meta.rotation", placed->globalRotation());
    }
    if (Value team = getField(node, "teamId"); team.isText()) record.set("teamId", team);
    return record;
}

// True for a simple drop, such as ore, that nobody carries. There may be thousands, so they are saved in
// groups, and each only as a number, a place and an angle.
static bool isLoose(const Node& node) {
    auto drop = typeid(node) == typeid(Drop) ? as<const Drop>(&node) : nullptr;
    return drop && !drop->isDying() && !drop->isCarried() && drop->parent() == Level->drops.get() &&
           Level->drops->getDrop(drop->UID) == drop;
}
static List pieceOf(const Drop& drop) {
    constexpr double STEPS_PER_PIXEL = 100;
    return {drop.UID, toText((drop.globalPosition() * STEPS_PER_PIXEL).round() / STEPS_PER_PIXEL),
            std::round(drop.globalRotation() * STEPS_PER_PIXEL) / STEPS_PER_PIXEL};
}

// Collects all saveable objects by priority, which is the order of restoring. Those of equal priority are
// sorted by kind and path.
static Dict thingsOf(const Node& stage) {
    const std::string home = stage.treePath() + "/";
    // first key: priority; second key: kind and path
    std::map<std::string, std::map<std::pair<std::string, std::string>, Dict>> byPriority;
    std::map<std::pair<std::string, std::string>, std::map<int, List>> loose; // keys: scene and team, UID
    for (Node* node : tree().group("saveable")) {
        if (isLoose(*node)) {
            auto& drop = static_cast<Drop&>(*node);
            loose[{drop.scenePath(), drop.teamId()}][drop.UID] = pieceOf(drop);
            continue;
        }
        auto thing = as<Saveable>(node);
        std::string path = thing && !node->isDying() ? node->treePath() : "";
        if (!path.starts_with(home)) continue;
        path.erase(0, home.size());
        Dict record = recordOf(*node, *thing, path);
        byPriority[toText(record.get("meta.priority"))][{record.get("meta.kind").text(), path}] = record;
    }
    for (auto& [kind, byNumber] : loose) {
        auto& [scene, team] = kind;
        List pieces;
        for (auto& [number, piece] : byNumber) pieces.push(piece);
        byPriority["100"][{"loose", scene + team}] = {
            {"meta.kind", "loose"}, {"meta.filename", scene}, {"teamId", team}, {"pieces", pieces}};
    }
    Dict all;
    for (auto& [priority, records] : byPriority) {
        List list;
        for (auto& [place, record] : records) list.push(record);
        all.set(priority, list);
    }
    return all;
}

static void restore(Node& node, const Dict& record) {
    if (auto team = record.find("teamId")) setField(node, "teamId", *team);
    if (auto placed = as<Node2D>(&node); placed && record.has("meta.position")) {
        placed->setGlobalPosition(Utils::parseVector(record.get("meta.position")));
        placed->setGlobalRotation(record.get("meta.rotation").real());
    }
    as<Saveable>(&node)->deserialize(record);
}

// Makes an object from a save. As a file may name any scene, only classes that can be saved are accepted.
static Node* savedThing(const std::string& scene) {
    Node* node = scene.starts_with("content/") && sceneExists(scene) ? makeScene(scene) : nullptr;
    if (!node || (as<Saveable>(node) && node->isIn("saveable"))) return node;
    node->free();
    return nullptr;
}

// Earlier versions could give a team the same gadget twice. Its upgrade adds one station again; this adds the
// other one.
static Node* addTwin(const std::string& scene, Kolv& kolv) {
    for (auto [id, upgrade] : GameWorld->upgrades)
        for (auto& [slot, file] : upgrade->scenes) {
            bool isTwin = file == scene && ownerOf(id) == kolv.teamId && slot != "mineshaft";
            Node* station = isTwin ? savedThing(scene) : nullptr;
            if (station) return kolv.addGadget(station, kolv.teamId, slot), station;
        }
    return nullptr;
}

static void restoreLoose(const Dict& record) {
    for (auto& entry : record.get("pieces").list()) {
        List piece = entry.list();
        Node* node = piece.size() == 3 ? savedThing(record.get("meta.filename").text()) : nullptr;
        if (!node) {
            Logger->warn("Loose piece not loaded.", "LevelStage.restoreRun", entry);
            continue;
        }
        Level->drops->loadDrop(node);
        restore(*node, {{"teamId", record.get("teamId")},
                        {"UID", piece[0]},
                        {"meta.position", piece[1]},
                        {"meta.rotation", piece[2]}});
    }
}

void LevelStage::restoreThing(const Dict& record) {
    std::string kind = record.get("meta.kind").text(), path = record.get("meta.path").text(),
                scene = record.get("meta.filename").text();
    // Older saves also name the side of the cellar on which a gadget stood.
    for (auto side : {"/ContainerLeft/", "/ContainerRight/"}) path = replaced(path, side, "/Gadgets/");
    auto below = [this](const std::string& wanted) {
        bool leadsOut = wanted.empty() || wanted.starts_with('/') || wanted.find("..") != wanted.npos;
        return leadsOut ? nullptr : child(wanted);
    };
    auto lost = [&](const char* why) { Logger->warn(why, "LevelStage.restoreRun", record); };

    if (kind == "loose") return restoreLoose(record);
    if (kind == "chamber") {
        Vec2i at(Utils::parseVector(record.get("coord")));
        auto chamber = MAP->addChamber(at, record.get("meta.scenepath").text());
        return chamber ? restore(*chamber, record) : lost("Chamber not loaded.");
    }
    Node* there = below(path); // set if an upgrade or the mine has made the object already
    Node* place = below(path.substr(0, path.rfind('/')));
    Kolv* kolv = !there && place && kind == "station" ? place->ancestor<Kolv>() : nullptr;
    if (kolv) there = addTwin(scene, *kolv);
    if (as<Saveable>(there) && there->isIn("saveable")) return restore(*there, record);
    if (kind != "cave" && kind != "generic") return lost("Station not loaded.");
    Node* node = savedThing(scene);
    if (!node) return lost("Unknown kind of object");
    if (kind == "cave") return as<Saveable>(node)->deserialize(record); // caves find their place themselves
    if (!place) return node->free(), lost("Generic not loaded.");
    node->setName(record.get("meta.name").text());
    if (auto drops = as<Drops>(place)) // loadDrop adds the node to the tree a moment later
        drops->loadDrop(node);
    else
        place->add(node);
    restore(*node, record);
}

// ---- the whole run ----

Dict LevelStage::saveRun() {
    Level->drops->bookOpenCredits();
    Dict run, directors, upgrades, cameras;
    for (auto& [team, node] : Level->monstersByTeamId)
        if (auto director = as<Monsters>(node)) directors.set(team, director->serialize());
    for (auto [id, upgrade] : GameWorld->upgrades) upgrades.set(id, upgrade->toDict());
    for (auto& record : Level->loadout->tarrows) {
        if (Tarrow* tarrow = Tarrows->getTarrow(record->playerId)) record->position = tarrow->position();
        if (auto camera = viewports->getPlayerCam(record->playerId))
            cameras.set(record->playerId, toText(camera->position()));
    }
    Ids here;
    for (Tarrow* tarrow : Tarrows->local.getAll()) here.push_back(tarrow->playerId);

    run.set("Monsters", toText(directors));
    run.set("Objects", thingsOf(*this));
    run.set("Upgrades", toText(sorted(upgrades)));
    GameWorld->incrementRunStat("saves", "team1");
    run.merge(RunRecord().serialize());
    run.set("Data", toText(sorted(Data->serialize())));
    run.set("Map", MAP->serialize());
    run.set("Recorder", Recorder->serialize());
    run.set("loadout", Level->loadout->serialize());
    run.set("camPositionsByPlayerId", cameras);
    run.set("tarrows", Tarrows->serialize());
    run.set("localPlayers", here);
    run.set("MultiplayerMode", Network->multiplayerMode);
    run.set("platformInfo", Lobby->serializePlatformInfo());
    return run;
}

// Restores the mine first, then its objects. The properties are restored before and after: objects need them,
// but may also change them.
void LevelStage::restoreRun(const Dict& run) {
    Dict store = inside(run.get("Data")), directors = inside(run.get("Monsters"));
    Data->deserialize(store);
    MAP->deserialize(run.get("Map").dict());
    for (auto& [team, node] : Level->monstersByTeamId)
        if (auto director = as<Monsters>(node)) director->deserialize(directors.get(team).dict());
    restoreUpgrades(run);

    Dict things = sorted(run.get("Objects").dict());
    for (auto& [priority, records] : things)
        for (auto& record : records.list()) restoreThing(record.dict());
    Tarrows->deserialize(run.get("tarrows").dict());
    for (auto& [playerId, place] : run.get("camPositionsByPlayerId").dict())
        if (auto camera = viewports->getPlayerCam(playerId.text()))
            camera->setPosition(Utils::parseVector(place));
    // Players of the saved run who join later count as returning ones, as the save already contains the
    // effects of their Tarrows.
    for (auto& known : Level->loadout->tarrowTemplates)
        if (!holds(presentPlayerIds, known->playerId)) presentPlayerIds.push_back(known->playerId);
    RunRecord().deserialize(run);
    GameWorld->runStarted = false; // no waves until everything is restored
    GameWorld->incrementRunStat("loads", "team1");
    Data->deserialize(store);
    for (auto& client : Network->clients)
        if (client->connectionState == LEVEL_STAGE_MAP_DATA) sendMap(*client);
}

// Adds all upgrades with their scenes, except Kolvs and Tarrows, which exist already.
void LevelStage::restoreUpgrades(const Dict& run) {
    auto read = [records = inside(run.get("Upgrades"))] {
        GameWorld->upgrades.clear();
        for (auto& [id, record] : records)
            GameWorld->upgrades.set(id.text(), std::make_shared<Upgrade>(Upgrade::fromDict(record.dict())));
    };
    auto teamOf = [](std::string_view owner) {
        if (owner.starts_with("team")) return std::string(owner);
        return Level->loadout->getLoadoutTarrowByPlayerId(owner)->teamId;
    };
    auto isTarrow = [](const std::string& id) {
        auto known = GameWorld->upgrades.find(id);
        return known &&
               std::ranges::any_of((*known)->scenes, [](auto& each) { return each.first == "tarrow"; });
    };
    read();
    for (auto& id : run.get("BoughtUpgrades").as<Ids>())
        if (!holds(GameWorld->boughtUpgrades, id) && !isTarrow(id))
            GameWorld->addUpgrade(id, teamOf(ownerOf(id)));
    read(); // read again, as adding upgrades has changed the records
}
