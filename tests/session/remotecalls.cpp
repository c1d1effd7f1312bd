// Tests every remote call of the game: from machines that may not make it, with arguments out of range, and
// with nonsense within the range. No program may crash, whatever a guest or a host sends.
#include "content/caves/Cave.h"
#include "content/kolv/Kolv.h"
#include "content/kolv/station/KolvStation.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/monster/Monster.h"
#include "content/monster/waves/Monsters.h"
#include "engine/net/Limits.h"
#include "engine/scene/Scene.h"
#include "game/Tarrows.h"
#include "systems/data/Content.h"
#include "systems/network/Lobby.h"
#include "systems/network/Rights.h"
#include "tests/Trip.h"
#include "tests/hunt/Hunt.h"
#include "tests/session/Nonsense.h"
#include <atomic>
#include <set>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {
struct Target {
    std::string name, path; // such as "Tiles.propagate_hit"; path of the node
    const ClassInfo::Operation* operation;
    bool isAllowed; // true if the sender may make this call
};

bool mayMake(const ClassInfo::Operation& operation, Node& node, int sender) {
    return operation.rule & (FromMember | FromAnyone) || (operation.rule & FromHost && sender == HOST) ||
           (operation.rule & FromOwner && node.authority() == sender);
}

// All remote calls of one node of each class that both machines have.
std::vector<Target> callsBetween(Session& session, size_t from, size_t to) {
    std::map<std::string, Target> found;
    int sender = session.id(from);
    session[to];
    auto look = [&](auto& self, Node& node) -> void {
        std::string path = node.treePath(), kind(node.classInfo().name);
        session[from];
        bool isThere = tree().root()->child(path);
        session[to];
        std::set<std::string_view> overridden;
        for (auto info = &node.classInfo(); info && isThere; info = info->base)
            for (auto& each : info->operations) {
                if (!(each.rule & ~Unreliable) || !overridden.insert(each.name).second) continue;
                std::string name = kind + "." + std::string(each.name);
                Target target{name, path, &each, mayMake(each, node, sender)};
                if (auto& known = found.try_emplace(name, target).first->second; !known.isAllowed)
                    known = target;
            }
        for (auto& child : node.children()) self(self, *child);
    };
    for (auto& child : tree().root()->children()) look(look, *child);
    std::vector<Target> all;
    for (auto& [name, target] : found) all.push_back(target);
    return all;
}

// Runs the cases in other processes, as a case may crash or never end. Returns the cases that did.
std::vector<size_t> casualties(size_t cases, const std::function<bool(size_t)>& run) {
    std::vector<size_t> all;
    auto shared = mmap(nullptr, sizeof(size_t), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    std::atomic<size_t>& current = *new (shared) std::atomic<size_t>(0);
    for (size_t first = 0; first < cases; first = current + 1) {
        current = first;
        pid_t child = fork();
        if (child == 0) {
            for (; current < cases; ++current) {
                if (!run(current)) _exit(0); // the next case starts in a new process
            }
            _exit(0);
        }
        int result = 0;
        waitpid(child, &result, 0);
        if (result != 0) all.push_back(current);
    }
    munmap(shared, sizeof(size_t));
    return all;
}

// The things in one run, in which a guest sits at the weapons.
struct Cast {
    const char *tarrow, *kolv, *guard;
    Ids finds, caves, monsters;
};
const Cast CASTS[] = {
    {"tarrow1",
     "kolv1",
     "droneyard",
     {"spire", "chainsaw", "lift", "blastmining", "drillbot", "player2.suitblaster", "player1.suitblaster"},
     {"helmet", "bomb", "iron"},
     {"walker", "flyer", "beast", "bigtick", "bloater", "bolter"}},
    {"tarrow2",
     "kolv2",
     "orchard",
     {"missile", "autocannon", "drillingrig", "teleporter", "furnace", "player2.probe"},
     {"drone", "water", "nest"},
     {"breeder", "burrower", "butterfly", "diver", "driller", "hornet"}},
    {"tarrow3",
     "kolv3",
     "repellent",
     {"stunlaser", "stationextension", "mushroomfarm", "converter", "player2.resourcepacker"},
     {"mushroom", "scanner", "cobalt"},
     {"mucker", "phaser", "rockman", "scarab", "shifter"}},
    {"tarrow4",
     "kolv4",
     "shield",
     {"shockwave", "kolvsecondseat", "condenser", "extractor", "player2.tarrowonewayteleporter"},
     {"seed", "vovideded", "portal"},
     {"stag", "stingray", "tick", "tormentor", "worm"}},
};
constexpr int HANGING_SECONDS = 20; // longest time for one step
constexpr int CELLS_TO_SIDE = 12;   // half the width of the hall

struct Show : Hunt {
    explicit Show(const Cast& cast)
        : Hunt(
              1, withMeeting(),
              [&](LevelStartData& data) {
                  playAs(data, cast.tarrow, 0);
                  data.loadout->tarrows[1]->peerId = 0;
                  data.loadout->kolvs[0]->kolvId = cast.kolv;
                  data.loadout->kolvs[0]->primaryGadgetId = cast.guard;
                  for (int y = 0; y < CELLS_TO_SIDE; ++y)
                      for (int x = -CELLS_TO_SIDE; x <= CELLS_TO_SIDE; ++x) {
                          bool isRim = y == CELLS_TO_SIDE - 1 || std::abs(x) == CELLS_TO_SIDE,
                               isOpen = y < CELLS_TO_SIDE / 2;
                          data.tileData->setBiomev({x, y}, 0);
                          data.tileData->setHardnessv({x, y},
                                                      isRim ? HARDNESS_INDESTRUCTIBLE : HARDNESS_SOFT);
                          data.tileData->setResourcev({x, y}, isRim    ? TILE_BORDER
                                                              : isOpen ? TILE_EMPTY
                                                                       : TILE_DIRT_START);
                      }
              },
              2) {
        for (size_t i : {0, 1}) {
            (*this)[i];
            Vec2i corner(3 - CELLS_TO_SIDE, 1);
            for (auto& id : cast.caves) {
                auto cave = makeScene<Cave>(Cave::sceneOf(id));
                cave->updateUsedTileCoords();
                REQUIRE(Level->map->addLandmark(corner, cave));
                corner.x += 8;
                cave->tileRevealed(cave->coord);
            }
        }
        (*this)[0];
        Data->apply("team1.kolv.maxhealth", 1e6), Data->apply("team1.kolv.health", 1e6);
        for (auto& id : cast.finds) GameWorld->serverAddUpgrade(id, "team1");
        for (auto& kind : cast.monsters) Monsters::of("team1")->networkSpawnMonster(kind, "left");
        for (auto& [type, scene] : content::DROP_SCENES)
            if (type != "relic" && type != "pack" && type != "kunaicarrier")
                Level->drops->networkSpawn(
                    {.type = std::string(type), .position = Vec2(0, 50), .team = "team1"});
        seconds(1);
        (*this)[1];
        Level->getKolv("team1")->stations[0]->useHit(Tarrows->local.first());
        seconds(1);
    }
};

// ---- the stages in which a host and its guest can be ----

using Party = std::shared_ptr<Session>;
Stage::Kind stageOf(Session& party, size_t machine) {
    party[machine];
    return StageManager->currentStage ? StageManager->currentStage->kind() : Stage::Kind::Other;
}

Party inHall() {
    auto party = std::make_shared<Session>(1, Weather(), Files::besideProgram("kolv-tests"));
    party->seconds(4);
    return party;
}

// The guest claims to be still in the hall, so the host waits for it.
Party inLanding() {
    auto party = std::make_shared<Trip>(1);
    REQUIRE(party->reach(LOADOUT_STAGE_SYNC));
    (*party)[0].tap("ui_accept");
    for (int patience = 600; patience > 0 && stageOf(*party, 1) != Stage::Kind::ClientLanding; --patience)
        party->steps(1);
    Network->updateLocalConnectionState(LOADOUT_STAGE_SYNC);
    party->steps(6);
    return party;
}

// A saved run of three players that is about to continue.
Party inDeviceSelection() {
    auto party = std::make_shared<Session>(0);
    (*party)[0];
    auto loadout = Loadout::default_();
    loadout->tarrowTemplates.clear();
    for (auto player : {"player1", "player2", "player3"}) {
        loadout->tarrowTemplates.push_back(Loadout::createDefaultTarrow());
        loadout->tarrowTemplates.back()->playerId = player;
    }
    Lobby->resetState();
    Level->loadout = loadout;
    StageManager->startStage("stages/deviceselection/deviceselection");
    party->seconds(1);
    party->join();
    party->seconds(2);
    return party;
}

// The guest joins late, and chooses a Tarrow in the host's run.
Party besideRun() {
    auto party = std::make_shared<Hunt>(0);
    party->takesAnyTarrow = false;
    party->join();
    party->seconds(3);
    return party;
}

struct Place {
    const char* name;
    std::function<Party()> enter;
    Stage::Kind host, guest;
};
std::vector<Place> places() {
    using enum Stage::Kind;
    std::vector<Place> all{{"the hall", inHall, Loadout, Loadout},
                           {"the landing", inLanding, Landing, ClientLanding},
                           {"the choice of Tarrows", inDeviceSelection, DeviceSelection, DeviceSelection},
                           {"the choice of a Tarrow in a running level", besideRun, Level, DeviceSelection}};
    for (auto& cast : CASTS)
        all.push_back({cast.tarrow, [&cast] { return std::make_shared<Show>(cast); }, Level, Level});
    return all;
}
// True if both machines are still there and connected.
bool stands(const Place& place, Session& party) {
    for (size_t i : {1, 0}) {
        party[i];
        if (net().status() != Net::Status::Connected || net().peers().size() != 1) return false;
    }
    return stageOf(party, 0) == place.host && stageOf(party, 1) == place.guest;
}
Party enter(const Place& place) {
    INFO(place.name);
    auto party = place.enter();
    REQUIRE(stands(place, *party));
    for (size_t i : {0, 1}) (*party)[i].takeErrors();
    return party;
}
} // namespace

TEST_CASE("a remote call from the wrong machine, or with an argument out of its range, is refused") {
    Dict manyEntries;
    for (int i = 0; i < 1000; ++i) manyEntries.set(i, i);
    const std::vector<Value> harmless{false, 0, 0.0, "", Vec2(), Vec2i(), List(), Dict(), Bytes()},
        extreme{int64_t(1) << 60,
                1e30,
                std::string(200'000, 'x'),
                Vec2(1e7f, 0),
                Vec2i(1 << 30, 0),
                std::vector<int>(30'000),
                std::vector<std::string>(30'000),
                std::vector<Vec2i>(30'000),
                Bytes(200'000),
                manyEntries};
    auto firstFor = [](const ClassInfo::Operation& operation, size_t argument, auto& values) {
        auto fits = [&](const Value& value) { return operation.accepts(value, argument); };
        auto found = std::ranges::find_if(values, fits);
        return found == values.end() ? Value() : *found;
    };
    std::set<std::string> tried;
    std::string open;
    for (auto& place : places()) {
        CAPTURE(place.name);
        auto party = enter(place);
        auto& show = *party;
        for (size_t i : {0, 1}) show[i].log.listen([](auto, auto) {}, true);
        for (size_t from : {1, 0}) {
            size_t to = 1 - from;
            for (auto& call : callsBetween(show, from, to)) {
                if (!tried.insert((from ? "guest " : "host ") + call.name).second) continue;
                auto& operation = *call.operation;
                std::vector<Value> arguments;
                for (size_t i = 0; i < operation.arguments; ++i)
                    arguments.push_back(firstFor(operation, i, harmless));
                int peer = show.id(to);
                auto isRefused = [&](const std::vector<Value>& wrong) {
                    show[to];
                    auto before = net().refused;
                    show[from];
                    Call(tree().root()->child(call.path), call.operation, wrong).to(peer);
                    show.steps(1);
                    show[to];
                    return net().refused > before;
                };
                CAPTURE(call.name);
                CAPTURE(from);
                CHECK(operation.limits.size() <= operation.arguments);
                if (!call.isAllowed) CHECK(isRefused(arguments));
                for (size_t i = 0; i < arguments.size() && call.isAllowed; ++i) {
                    auto limit = i < operation.limits.size() ? operation.limits[i] : usualLimit;
                    Value worst = firstFor(operation, i, extreme);
                    if (limit.allows == limits::isSendersPlayer)
                        worst = worst.isText() ? Value("player1") : Value(1);
                    if (limit.allows == limits::isSendersTeam) worst = "team2";
                    auto isOneOf = [&](auto... known) { return ((limit.allows == known) || ...); };
                    using namespace limits;
                    bool isRange = isOneOf(isUsual, isBetween, isShort, isNear),
                         isAboutSender = isOneOf(isSender, isSendersPlayer, isSendersTeam, isNearSender);
                    if (limit.allows == isUsual && (worst.isBytes() || worst.isDict()))
                        continue; // this limit allows any length
                    // Limits that concern the sender are tested only for guests, as a host may speak for
                    // others. A class's own limits aren't tested, as they may allow any value.
                    if (worst.isNone() || !(isRange || (isAboutSender && from == 1))) continue;
                    auto wrong = arguments;
                    wrong[i] = worst;
                    CAPTURE(i);
                    CHECK(isRefused(wrong));
                }
                bool statesNothing =
                         operation.limits.empty() && !operation.isTheirs && !(operation.rule & FromAnyone),
                     canBeWrong = !std::ranges::all_of(arguments, &Value::isBool);
                if (from == 1 && call.isAllowed && canBeWrong && statesNothing) open += "\n  " + call.name;
            }
        }
    }
    INFO("calls from guests that state nothing about their arguments: see engine/net/Limits.h");
    CHECK(open == "");
}

TEST_CASE("nonsense in every remote call ends nobody's program") {
    constexpr int CALLS = 10; // tries for each call
    std::string ended;
    for (auto& place : places()) {
        auto party = enter(place);
        auto& show = *party;
        Nonsense nonsense;
        show[0];
        if (Level->drops)
            for (auto& [uid, drop] : Level->drops->getAllDrops()) nonsense.known.push_back(int64_t(uid));
        for (Node* monster : tree().group("team1-monster"))
            if (auto known = as<Monster>(monster)) nonsense.known.push_back(int64_t(known->UID));
        for (size_t from : {1, 0}) {
            size_t to = 1 - from;
            auto calls = callsBetween(show, from, to);
            std::erase_if(calls, [](auto& each) { return !each.isAllowed; });
            auto talk = [&](size_t i) {
                int peer = show.id(to);
                for (int count = 0; count < CALLS && stands(place, show); ++count) {
                    show[from];
                    Node* node = tree().root()->child(calls[i].path);
                    if (!node) break;
                    auto arguments = nonsense.argumentsFor(*calls[i].operation, *node);
                    Call(node, calls[i].operation, arguments).to(peer);
                    alarm(HANGING_SECONDS);
                    if (count % 5 == 4) show.steps(1);
                }
                return stands(place, show);
            };
            for (size_t i : casualties(calls.size(), talk))
                ended += (from ? "\n  a guest's " : "\n  a host's ") + calls[i].name + " in " + place.name;
        }
    }
    CHECK(ended == "");
}
