/*
 * Keeps a player's probe charges in Data and turns a press into an impulse on the map. Charges
 * come back in three ways: all at once when the team's maximum changes or, with one upgrade, after
 * a wave, and singly over time with another. The host does the refilling. Markers that are already
 * up reach a joining peer by request and a save through keep(), both in the form of the same
 * Answers list.
 */
#include "content/gadgets/probe/Probe.h"
#include "content/gadgets/probe/ProbeImpulse.h"
#include "content/gadgets/probe/ProbeMarker.h"
#include "content/map/Map.h"
#include "engine/net/Net.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "systems/achievements/Achievements.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/network/Synchronizer.h"
#include "systems/telemetry/Backend.h"

REGISTER(Probe, c) {
    c.remote("spawnProbeImpulse", &Probe::spawnProbeImpulse, FromHost)
        .remote("sendMarkers", &Probe::sendMarkers, FromMember)
        .remote("takeMarkers", &Probe::takeMarkers, FromHost);
}

static const std::string CHARGES_KEY = ".probe.chargesremaining";

int Probe::chargesOf(const std::string& playerId) {
    return int(Data->ofOr(playerId, CHARGES_KEY, 0).whole());
}
int Probe::mostCharges(const std::string& teamId) {
    return int(Data->ofOr(teamId, ".probe.charges", 0).whole());
}
void Probe::refill(const std::string& playerId, const std::string& teamId) {
    if (Network->isServer()) Data->apply(playerId, CHARGES_KEY, mostCharges(teamId));
}

void Probe::onReady() {
    // Must be set before setMostCharges() is connected, so that a call with the same number counts
    // as no change and doesn't refill the charges of a returning player.
    most = mostCharges(teamId);
    // A player who returns keeps the remaining charges.
    if (!Data->has(playerId, CHARGES_KEY)) refill(playerId, teamId);
    Data->follow(this, teamId + ".probe.charges", &Probe::setMostCharges);
    Data->follow(this, teamId + ".monsters.wavepresent", &Probe::waveChanged);
    if (!Network->isServer()) remote(this, &Probe::sendMarkers).toHost();
    Level->addTutorial(this, "probe", playerId);
    Achievements->addIfOpen(this, "PROBE_USE", playerId);
}

// ---- charges ----

void Probe::setMostCharges(int now) {
    // Any change sets the charges to the new maximum, a lower one too: going from 3 to 2 leaves 2.
    if (std::exchange(most, now) != now) refill(playerId, teamId);
}

void Probe::waveChanged(bool isPresent) {
    // True only on the step from a wave to none, so a first call with false doesn't refill
    // anything.
    bool isOver = std::exchange(inWave, isPresent) && !isPresent;
    if (!isOver || !Data->ofOr(teamId, ".probe.rechargeafterbattle", false)) return;
    child<Sound>("ReadySound")->startSound();
    after(0.5, [this] { refill(playerId, teamId); });
}

void Probe::frame(double dt) {
    if (!Network->isServer() || chargesOf(playerId) >= most || GameWorld->softPaused(teamId) ||
        !Data->ofOr(teamId, ".probe.autorecharge", false))
        return;
    double& left = remainingTimeToRechargeOneCharge;
    // Zero or less means that no countdown is running, and a new one starts. With 60 seconds
    // between waves and a factor of 0.5 it takes 30 seconds, or 15 at a cycle speed of 2. While
    // the charges are full or the game is paused, the time left is kept.
    if (left <= 0)
        left = GameWorld->getTimeBetweenWaves(teamId) * Data->ofOr(teamId, ".probe.rechargetime", 1).real();
    if ((left -= dt * GameWorld->cycleSpeed) <= 0) Data->changeByInt(playerId + CHARGES_KEY, 1);
}

// ---- a press ----

void Probe::setOff(Tarrow&) {
    // Takes the charge without a check, so the caller must have made sure that one is left.
    Data->changeByInt(playerId + CHARGES_KEY, -1);
    Backend->event("gadget_used", {{"gadget", "probe"}});
    child<Synchronizer>()->networkRpc(remote(this, &Probe::spawnProbeImpulse, globalPosition()), HERE_TOO);
}

void Probe::spawnProbeImpulse(Vec2 position) {
    // Without a map there is nothing to lay the impulse on, and the call is dropped.
    if (!Level->map) return;
    auto impulse = makeScene<ProbeImpulse>("content/gadgets/probe/ProbeImpulse");
    impulse->teamId = teamId;
    Level->map->addTileOverlayEffect(impulse);
    impulse->start(position);
}

// ---- the markers, for peers that join and for saves ----

namespace {
struct Answer {
    Vec2i tileCoord;
    double timeLeft = 0;
    void keep(SaveRecord& save) { save("tileCoord", tileCoord)("timeLeft", timeLeft); }
};
struct Answers : Saveable {
    std::vector<Answer> all;
    void keep(SaveRecord& save) override { save("answers", all); }
};

Answers answersTo(const std::string& teamId) {
    Answers answers;
    // The wait before the ping and the time after it become one number: 2 and 10 seconds are sent
    // as 12. putUp() then passes no wait, so the marker still ends at the same time.
    for (ProbeMarker* marker : ProbeMarker::allOf(teamId))
        answers.all.push_back({marker->tileCoord, marker->untilPing() + marker->timeLeft});
    return answers;
}
void putUp(const Answers& answers, const std::string& teamId) {
    for (auto& answer : answers.all)
        if (Level->map) ProbeMarker::put(teamId, answer.tileCoord, 0, answer.timeLeft);
}
} // namespace

// A peer that joins asks for the markers, as the host can't tell when that peer has created its copy of the
// probe.
void Probe::sendMarkers() {
    Answers answers = answersTo(teamId);
    PackedByteStream out;
    answers.writeTo(out);
    // With no markers up, the peer gets no answer at all, and it doesn't wait for one.
    if (!answers.all.empty()) remote(this, &Probe::takeMarkers, out.data).to(net().sender());
}
void Probe::takeMarkers(Bytes bytes) {
    auto in = PackedByteStream::fromBytes(std::move(bytes));
    Answers answers;
    // Nothing is put up unless the whole list could be read.
    if (!answers.readFrom(in)) return net().refuse("markers", "they are cut short or make no sense");
    putUp(answers, teamId);
}

void Probe::keep(SaveRecord& save) {
    save.as("station", 200).forSaves("remainingTimeToRechargeOneCharge", remainingTimeToRechargeOneCharge);
    // Serves both ways: in writing, the present markers go into the save; in reading, the list
    // comes from the save and is put up below.
    Answers answers = answersTo(teamId);
    save.forSaves("markers", answers);
    if (save.isReading()) putUp(answers, teamId);
}
