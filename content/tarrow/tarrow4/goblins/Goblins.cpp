/*
 * Keeps the goblins, holes and squads of one Kolv, with the host deciding and the other peers
 * following. In each physics step the host sends out waiting squad members and, at most ten times
 * a second, matches idle goblins with tasks; about four times a second settle() brings workers and
 * squads in line with the players present. The host's decisions travel as packed states, and
 * place() and placeHole() create or update whatever has that UID. The same two functions serve the
 * host itself, saves and joining peers. Clients send requests, which the host checks before it
 * acts.
 */
#include "content/tarrow/tarrow4/goblins/Goblins.h"
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/tarrow/tarrow4/Tarrow4.h"
#include "content/tarrow/tarrow4/Tarrow4GameplaySettings.h"
#include "content/tarrow/tarrow4/goblins/Goblin.h"
#include "engine/net/Net.h"
#include "engine/scene/Path.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/network/Rights.h"
#include "systems/network/Synchronizer.h"
#include <algorithm>

namespace {
constexpr double FARTHEST_CALL_DISTANCE = 120; // a Tarrow may move on before its call arrives here

bool isForeman(const Tarrow& tarrow) { return tarrow.techId == "tarrow4"; }
bool isNear(const Tarrow* tarrow, Vec2 place) {
    return tarrow && isForeman(*tarrow) &&
           tarrow->globalPosition().distanceTo(place) <= FARTHEST_CALL_DISTANCE;
}
} // namespace

REGISTER(Goblins, c) {
    constexpr Limit holeAtHand{
        "a hole beside its player", [](const Limit&, const Object& goblins, const Value& uid) {
            auto hole = static_cast<const Goblins&>(goblins).getGoblinHole(uint32_t(uid.whole()));
            // A hole that isn't found passes the check, as clientPunchHole() then does nothing; a
            // late punch is no reason to refuse the sender. Otherwise one foreman of the sender
            // within reach is enough.
            return !hole || // the hole may have closed
                   std::ranges::any_of(Tarrows->getPeer(net().sender()).getAll(), [hole](auto tarrow) {
                       return isNear(tarrow, hole->globalPosition());
                   });
        }};
    c.remote("client_register_hole", &Goblins::clientRegisterHole, FromMember)
        .accepts(sendersPlayer)
        .remote("client_punch_hole", &Goblins::clientPunchHole, FromMember)
        .accepts(holeAtHand)
        .remote("trigger_squad", &Goblins::triggerSquad, FromMember)
        .accepts(sendersPlayer)
        .remote("update_goblin", &Goblins::updateGoblin, FromHost)
        .remote("free_goblin", &Goblins::freeGoblin, FromHost)
        .remote("network_update_hole", &Goblins::networkUpdateHole, FromHost);
}

namespace {
constexpr const char* GOBLIN_SCENE = "content/tarrow/tarrow4/goblins/Goblin";
// Seconds between counts of each player's goblins, and between searches for their tasks.
constexpr double DATA_UPDATE_INTERVAL = 0.25, MATCH_INTERVAL = 0.1;
template <class State> Bytes pack(const State& state) {
    PackedByteStream out;
    state.writeTo(out);
    return out.data;
}
// The counterpart of pack(), for bytes from the network. If they can't be read, the refusal is
// reported and the result is empty, so callers must test it before they place anything.
template <class State> std::optional<State> unpack(Bytes bytes, std::string_view what) {
    auto in = PackedByteStream::fromBytes(std::move(bytes));
    State state;
    if (state.readFrom(in)) return state;
    net().refuse(what, "it is cut short or makes no sense");
    return {};
}
} // namespace

void Goblins::onBuilt() { join("saveable"); }

Goblins* Goblins::of(const std::string& teamId) {
    Kolv* kolv = Level->getKolv(teamId);
    return kolv ? kolv->child<Goblins>("Goblins") : nullptr;
}
const std::string& Goblins::teamId() const {
    // The function returns a reference, so the empty answer needs a string that outlives the call.
    static const std::string NONE;
    auto kolv = ancestor<Kolv>();
    return kolv ? kolv->teamId : NONE;
}

// ---- the list of goblins ----

std::vector<Goblin*> Goblins::all() const {
    // Callers get a list of their own, so they can add or free goblins while they go through it,
    // as settle() does.
    std::vector<Goblin*> living;
    for (auto& goblin : goblins)
        if (goblin && !goblin->isDying()) living.push_back(goblin);
    return living;
}
Goblin* Goblins::find(uint32_t uid) const {
    for (auto goblin : all())
        if (goblin->UID == uid) return goblin;
    return nullptr;
}
GoblinCarrier* Goblins::findGoblin(int64_t id) const { return find(uint32_t(id)); }
std::vector<Goblin*> Goblins::workersOf(const std::string& playerId) const {
    auto workers = all();
    std::erase_if(workers,
                  [&](auto goblin) { return goblin->isSquadGoblin || goblin->playerId != playerId; });
    return workers;
}
std::vector<GoblinBurrow*> Goblins::holes() const {
    std::vector<GoblinBurrow*> own;
    // Closing holes are left out, so a lookup by UID no longer finds a hole once it has begun to
    // close. Squads, punches and saved goblins then treat it as gone.
    for (Node* node : tree().group(teamId() + "-goblin_holes"))
        if (auto hole = as<GoblinBurrow>(node); hole && !hole->isDying() && !hole->isClosing())
            own.push_back(hole);
    return own;
}
GoblinBurrow* Goblins::getGoblinHole(uint32_t uid) const {
    for (auto hole : holes())
        if (hole->UID == uid) return hole;
    return nullptr;
}
uint32_t Goblins::freeUid() const {
    // Zero only starts the loop and is never handed out. Goblins and holes share one range of
    // numbers, so a draw is repeated while either uses it.
    uint32_t uid = 0;
    while (uid == 0 || find(uid) || getGoblinHole(uid)) uid = Program::current->random.whole();
    return uid;
}

// ---- the cellar ----

const Path& Goblins::way(std::string_view name) const { return *child<Path>(name); }
Vec2 Goblins::entrance() const {
    auto& jump = way("HoleJumpPath");
    return jump.toGlobal(jump.curve->at(0));
}
static std::string_view wanderPath() {
    return GoblinNavigator::down() > 0 ? "WanderPath" : "WanderPathUpside";
}
double Goblins::cellarLength() const { return way(wanderPath()).curve->length(); }
Vec2 Goblins::cellarPoint(double progress) const {
    auto& path = way(wanderPath());
    return path.toGlobal(path.curve->at(progress));
}
// The reverse of cellarPoint(): gives the distance along the wander path at which the path comes
// closest to the place. The place itself needn't lie on the path.
double Goblins::cellarProgress(Vec2 near) const {
    auto& path = way(wanderPath());
    return path.curve->nearestDistance(path.toLocal(near));
}

// ---- each step ----

void Goblins::physicsStep(double dt) {
    untilSettled -= dt;
    // This runs on clients too, as they also have to colour their goblins and show or hide the
    // entrance. The parts for the host come after a check in settle().
    if (untilSettled <= 0) settle();
    if (!Network->isServer() || goblins.empty()) return;
    for (auto& squad : squads) sendOut(squad);
    untilMatch -= dt;
    if (untilMatch > 0) return;
    untilMatch = MATCH_INTERVAL;
    tasks.matchPendingTasks();
}

// Gives each player of the fourth Tarrow as many workers as bought, and frees those of players who left.
void Goblins::settle() {
    untilSettled = DATA_UPDATE_INTERVAL;
    std::vector<Tarrow*> foremen;
    for (Tarrow* tarrow : Tarrows->getAllOfTeam(teamId()))
        if (isForeman(*tarrow)) foremen.push_back(tarrow);
    child<Node2D>("Entrance")->setVisible(!foremen.empty());
    for (auto goblin : all()) goblin->setColor(); // the player may have chosen another colour
    // While a savegame loads, keep() puts off the saved goblins until the end. Counting workers
    // before that would find them missing and create them a second time.
    if (!Network->isServer() || SaveGame->currentLoadingSavegame) return;
    if (Level->map) Level->map->tileDestroyed.connect(this, &Goblins::mineChanged);

    auto dug = holes();
    std::erase_if(dug, [](auto hole) { return !hole->isDugOut(); });
    // The navigator gets only holes that are dug out. As settle() runs several times a second, the
    // paths are rebuilt only if this list differs from the last one.
    if (navigator.holes != dug) navigator.rebuildSoon();
    navigator.holes = dug;
    auto isLed = [&](auto& worker) {
        return std::ranges::find(foremen, worker.playerId, &Tarrow::playerId) != foremen.end();
    };
    for (auto goblin : all())
        if (!isLed(*goblin)) goblin->leave();
    for (auto& squad : squads)
        if (!isLed(squad)) squad.remaining = 0;
    // A squad stays listed until nobody is left to come out and its last goblin is gone, because
    // callSquad() counts the listed squads against the player's limit. A squad with 0 remaining
    // and one goblin still at work therefore takes up a place.
    std::erase_if(squads, [&](auto& squad) {
        return squad.remaining <= 0 &&
               std::ranges::none_of(all(), [&](auto goblin) { return goblin->squadId == squad.id; });
    });
    for (Tarrow* tarrow : foremen) {
        auto& player = tarrow->playerId;
        // Squad goblins don't count as workers. The number can be negative, as with 3 bought and 5
        // present; the loop then does nothing, and the surplus workers stay.
        int missing =
            int(Data->ofOr(player, ".tarrow4.catgoblincount", 0).whole()) - int(workersOf(player).size());
        for (; missing > 0; --missing) {
            GoblinState worker;
            worker.UID = freeUid();
            worker.playerId = player;
            worker.wanderProgress = Program::current->random.real(0, cellarLength());
            // The spot is derived from the progress, so that the two agree and the new worker
            // starts on its path.
            worker.spot = cellarPoint(worker.wanderProgress);
            networkUpdateGoblin(*place(worker));
        }
        publish(player);
    }
}

void Goblins::publish(const std::string& playerId) const {
    // Works out what the player's data shows: the time left for up to two squads, in the order in
    // which they were called, and the number of idle workers. Clients rely on the squad times in
    // getSquadData(), as they don't get the squads themselves.
    double left[2] = {};
    size_t slot = 0;
    for (auto& squad : squads) {
        if (squad.playerId != playerId || slot == std::size(left)) continue;
        for (auto goblin : all())
            if (goblin->squadId == squad.id) left[slot] = std::max(left[slot], goblin->squadTimer);
        // The time left is the longest timer among the squad's goblins, but the full duration
        // while some are still to come. With a duration of 20 and timers of 12 and 9, that gives
        // 20 if one more is to come, and 12 if not.
        if (squad.remaining > 0) left[slot] = std::max(left[slot], squad.duration);
        ++slot;
    }
    auto set = [&](std::string_view what, const Value& value) {
        // Writes only what has changed. A missing value reads as -1, which differs from 0, so a
        // first zero is written as well.
        if (Data->ofOr(playerId, what, -1) != value) Data->apply(playerId, what, value);
    };
    set(".tarrow4.squad1remainingduration", left[0]);
    set(".tarrow4.squad2remainingduration", left[1]);
    set(".tarrow4.idlegoblins", std::ranges::count_if(workersOf(playerId), &Goblin::isIdle));
}

// ---- from the host to all peers ----

void Goblins::toAll(const Call& call) const { child<Synchronizer>("Synchronizer")->networkRpc(call); }
void Goblins::networkUpdateGoblin(const Goblin& goblin) {
    if (Network->isServer()) toAll(remote(this, &Goblins::updateGoblin, pack(goblin.now())));
}
void Goblins::updateGoblin(Bytes bytes) {
    if (auto state = unpack<GoblinState>(std::move(bytes), "the state of a goblin")) place(*state);
}
void Goblins::networkFreeGoblin(Goblin& goblin) {
    if (Network->isServer()) toAll(remote(this, &Goblins::freeGoblin, int64_t(goblin.UID)));
    goblin.free();
}
void Goblins::freeGoblin(int64_t uid) {
    if (Goblin* goblin = find(uint32_t(uid))) goblin->free();
}

Goblin* Goblins::place(const GoblinState& state) {
    // The UID decides between creating and updating, so a state that arrives twice doesn't make a
    // second goblin.
    Goblin* goblin = find(state.UID);
    if (!goblin) {
        goblin = makeScene<Goblin>(GOBLIN_SCENE);
        goblin->home = this;
        goblin->playerId = state.playerId;
        goblin->isSquadGoblin = state.isSquadGoblin;
        // The list holds weak references and doesn't notice when a goblin is freed. Clearing the
        // dead ones whenever one is added keeps it from growing without end.
        std::erase_if(goblins, &Weak<Goblin>::gone);
        goblins.emplace_back(goblin);
        add(goblin);
    }
    goblin->take(state);
    return goblin;
}

// ---- holes ----

void Goblins::spawnHole(const std::string& playerId, Vec2 position) {
    remote(this, &Goblins::clientRegisterHole, playerId, position).toHost();
}
void Goblins::clientRegisterHole(std::string playerId, Vec2 position) {
    Tarrow* tarrow = Tarrows->getTarrow(playerId);
    Map* map = Level->map;
    // isNear() is false without a Tarrow, so it has to come before the team is read.
    if (!map || !isNear(tarrow, position) || tarrow->teamId != teamId())
        return net().refuse("client_register_hole", "no Tarrow of that player could punch there");
    Vec2i cell = map->getTileCoord(position);
    if (!map->isTileEmpty(cell) || map->isLandmarkTile(cell))
        return net().refuse("client_register_hole", "there is no room for one");
    // Unlike holes(), this looks through a group that isn't bound to a team, so a hole of another
    // team blocks the cell too.
    bool isTaken = tree().each<GoblinBurrow>(
        "goblin_holes", [&](auto& hole) { return !hole.isClosing() && hole.cell() == cell; });
    if (isTaken) return; // another player has already made a hole there
    GoblinHoleState hole;
    hole.UID = freeUid();
    hole.playerId = playerId;
    hole.spot = map->getTilePos(cell);
    placeHole(hole);
    toAll(remote(this, &Goblins::networkUpdateHole, pack(hole)));
}
void Goblins::networkUpdateHole(Bytes bytes) {
    if (auto state = unpack<GoblinHoleState>(std::move(bytes), "the state of a hole")) placeHole(*state);
}
void Goblins::placeHole(const GoblinHoleState& state) {
    GoblinBurrow* hole = getGoblinHole(state.UID);
    // A closing state for an unknown hole creates nothing; otherwise a late message would bring a
    // closed hole back.
    if (!hole && state.progress != GoblinHoleState::CLOSING && Level->map) {
        hole = makeScene<GoblinBurrow>(GoblinBurrow::SCENE);
        hole->teamId = teamId();
        hole->UID = state.UID;
        hole->playerId = state.playerId;
        hole->setPosition(state.spot);
        Level->map->add(hole);
    }
    if (hole) hole->reach(state.progress);
}

void Goblins::punched(const GoblinBurrow& hole) {
    if (!Network->isServer()) remote(this, &Goblins::clientPunchHole, int64_t(hole.UID)).toHost();
}
void Goblins::clientPunchHole(int64_t uid) {
    if (GoblinBurrow* hole = getGoblinHole(uint32_t(uid))) hole->receivePunch();
}

void Goblins::holeChanged(GoblinBurrow& hole) {
    if (!Network->isServer()) return;
    navigator.rebuildSoon();
    toAll(remote(this, &Goblins::networkUpdateHole, pack(hole.now())));
    if (!hole.isDugOut()) return;
    auto wantsSquad = [](const std::string& player) {
        return Tarrows->hasTarrow(player) && Data->ofOr(player, ".tarrow4.autospawnminers", false);
    };
    // The maker is listed again among the team, which does no harm, as the search stops at the
    // first match. The maker may also have left, hence the check for a Tarrow. Only the first
    // player who wants a squad is tried: if callSquad() refuses, nobody else is asked.
    Ids players{hole.playerId}; // the player who made the hole comes first
    for (Tarrow* tarrow : Tarrows->getAllOfTeam(teamId())) players.push_back(tarrow->playerId);
    if (auto caller = std::ranges::find_if(players, wantsSquad); caller != players.end())
        callSquad(*caller, hole);
}
// A hole is in use while a goblin refers to it or a squad still has members to send through it. A
// squad that is fully out counts only through its goblins.
bool Goblins::isUsed(const GoblinBurrow& hole) const {
    return std::ranges::any_of(all(), [&](auto goblin) { return goblin->hole == &hole; }) ||
           std::ranges::any_of(squads,
                               [&](auto& squad) { return squad.hole == hole.UID && squad.remaining > 0; });
}

// ---- squads ----

// The player's squads. On a client they are empty, as it knows only how many there are.
std::vector<GoblinCaller::SquadContext> Goblins::getSquadData(const std::string& playerId) const {
    std::vector<SquadContext> data;
    if (Network->isServer()) {
        for (auto& squad : squads)
            if (squad.playerId == playerId) data.push_back({getGoblinHole(squad.hole), squad.remaining});
        return data;
    }
    // These are the values that publish() writes. Each one above zero stands for one squad,
    // without its hole or its number of goblins.
    for (auto slot : {".tarrow4.squad1remainingduration", ".tarrow4.squad2remainingduration"})
        if (Data->ofOr(playerId, slot, 0).real() > 0) data.emplace_back();
    return data;
}
void Goblins::networkTriggerSquad(Tarrow* tarrow, Node* hole) {
    if (auto burrow = as<GoblinBurrow>(hole))
        remote(this, &Goblins::triggerSquad, tarrow->playerId, int64_t(burrow->UID)).toHost();
}
void Goblins::triggerSquad(std::string playerId, int64_t uid) {
    GoblinBurrow* hole = getGoblinHole(uint32_t(uid));
    if (!hole) return;
    Tarrow* tarrow = Tarrows->getTarrow(playerId);
    if (!isNear(tarrow, hole->globalPosition()) || tarrow->teamId != teamId())
        return net().refuse("trigger_squad", "no Tarrow of that player knocks there");
    // The horn sounds only if a squad really comes. The cast relies on isNear(), which lets only
    // the fourth Tarrow through.
    if (callSquad(playerId, *hole)) as<Tarrow4>(tarrow)->soundHorn();
}
bool Goblins::callSquad(const std::string& playerId, const GoblinBurrow& hole) {
    auto setting = [&](std::string_view name) { return Data->ofOr(playerId, name, 0).real(); };
    auto isOwn = [&](auto& squad) { return squad.playerId == playerId; };
    auto isStillComing = [&](auto& squad) {
        return isOwn(squad) && squad.hole == hole.UID && squad.remaining > 0;
    };
    Squad squad{.remaining = int(setting(".tarrow4.holesquad")),
                .playerId = playerId,
                .hole = hole.UID,
                .duration = setting(".tarrow4.holesquadduration")};
    // The limit covers all listed squads of the player, also those whose goblins are already out.
    // Besides, a player can't call a second squad to a hole while the first is still coming out of
    // it; other players can.
    if (!hole.isDugOut() || double(std::ranges::count_if(squads, isOwn)) >= setting(".tarrow4.squadcount") ||
        squad.remaining <= 0 || squad.duration <= 0 || std::ranges::any_of(squads, isStillComing))
        return false;
    // The new id is one above the highest in the list, so 3 and 5 lead to 6. An id can return
    // after its squad is removed, which settle() does only when no goblin bears it any more.
    for (auto& other : squads) squad.id = std::max(squad.id, other.id);
    ++squad.id;
    squads.push_back(squad);
    return true;
}

// Lets the goblins of a squad come out one by one.
void Goblins::sendOut(Squad& squad) {
    if (squad.remaining <= 0) return;
    GoblinBurrow* hole = getGoblinHole(squad.hole);
    // The hole has closed, so the goblins that haven't come out yet are lost. Those already
    // outside stay.
    if (!hole) return void(squad.remaining = 0);
    if (!navigator.knows(*hole)) return; // otherwise its goblins would find no path
    // The next goblin waits while one of the same squad is still hopping out. Other squads don't
    // hold it up.
    for (auto goblin : all())
        if (goblin->squadId == squad.id && goblin->state == Goblin::HOPPING_FROM_HOLE) return;
    --squad.remaining;
    GoblinState state;
    state.UID = freeUid();
    state.playerId = squad.playerId;
    state.isSquadGoblin = true;
    state.squadId = squad.id;
    state.squadTimer = squad.duration;
    state.isInCellar = false;
    state.state = Goblin::TELEPORTING;
    state.spot = hole->globalPosition();
    Goblin* goblin = place(state);
    goblin->hole = hole;
    goblin->emerge();
}

// ---- sounds ----

// Plays a sound. Only a few can play at once, so that a crowd isn't louder.
void Goblins::voice(std::string_view sound, bool isDeep, Vec2 from) {
    const bool isWay = sound == "jump" || sound == "into_hole" || sound == "out_from_hole";
    // At most 6 copies play at once for the sounds of coming and going and 4 for the rest; for
    // deep voices it is 3 for jumps and 2 for the rest. A fifth simultaneous "extract" is simply
    // not heard.
    const size_t most = !isDeep ? (isWay ? 6 : 4) : sound == "jump" ? 3 : 2;
    auto& some = voices[std::string(sound) + (isDeep ? " deep" : "")];
    auto free = std::ranges::find(some, false, &Sound::shouldPlay);
    if (free == some.end()) {
        auto source = child<Sound>("Voices/" + std::string(sound));
        if (some.size() == most || !source) return;
        // A new copy is made only when all existing ones are busy, and is then kept for reuse. The
        // pitch is changed on the copy, so that the source keeps its own for normal voices.
        auto copy = as<Sound>(copyOf(source));
        if (isDeep) copy->basePitch *= 0.5;
        child("Voices")->add(copy);
        free = some.insert(some.end(), copy);
    }
    (*free)->setSimulatedPosition(from);
    (*free)->startSound();
}

// ---- saves and joining peers ----

void Goblins::Squad::keep(SaveRecord& save) {
    save("id", id)("remaining", remaining)("playerId", playerId)("hole", hole)("duration", duration);
}
void Goblins::keep(SaveRecord& save) {
    save.as("station", 160);
    std::vector<GoblinState> states;
    std::vector<GoblinHoleState> burrows;
    for (auto goblin : all()) states.push_back(goblin->now());
    for (auto hole : holes()) burrows.push_back(hole->now());
    // Holes go only to joining peers, and squads only into saves.
    save("goblins", states).forPeers(burrows).forSaves("squads", squads);
    if (!save.isReading()) return;
    if (save.isForPeers()) {
        for (auto& hole : burrows) placeHole(hole);
        for (auto& goblin : states) place(goblin);
    } else if (SaveGame->currentLoadingSavegame)
        GameWorld->savegameLoaded.connect(this, [this, states] { restore(states); }).once();
    else
        restore(states);
}
void Goblins::restore(std::vector<GoblinState> states) {
    navigator.forget();
    // Makes the next physics step settle at once, which hands the navigator its holes again and
    // adds workers that are still missing.
    untilSettled = 0;
    for (auto& state : states) {
        if (!Tarrows->hasTarrow(state.playerId) || find(state.UID)) continue;
        // A goblin's hole is found by way of its squad: the squad's id leads to the squad, and
        // that to the UID of the hole. Workers may go without one, but a squad goblin whose squad
        // or hole is gone isn't restored.
        auto squad = std::ranges::find(squads, state.squadId, &Squad::id);
        GoblinBurrow* hole = squad == squads.end() ? nullptr : getGoblinHole(squad->hole);
        if (state.isSquadGoblin && !hole) continue;
        Goblin* goblin = place(state);
        goblin->hole = hole;
        goblin->restored();
    }
}
