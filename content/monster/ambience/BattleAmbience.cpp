/*
 * Makes a player for each monster sound that the mixer has, then counts the team's monsters in
 * every frame and passes each player the number for its breed. For loops, update() sets a goal
 * volume, and MonsterAmbience::frame() fades towards it. Counting begins once init() has named the
 * team, and a call also waits for waveStarts() to allow it.
 */
#include "content/monster/ambience/BattleAmbience.h"
#include "content/monster/Monster.h"
#include "content/monster/MonsterKind.h"
#include "engine/audio/Mixer.h"
#include "game/GameWorld.h"
#include "systems/data/Data.h"

REGISTER(BattleAmbience, c) {}
REGISTER(MonsterAmbience, c) {}

void BattleAmbience::onBuilt() {
    for (auto& kind : MonsterKind::all()) provide(kind.breed, false), provide(kind.breed, true);
}
void BattleAmbience::provide(std::string_view breed, bool isCall) {
    constexpr double CALL_DECIBELS = 15;
    std::string sound = std::string(breed) + (isCall ? "_call" : "_loop");
    if (!mixer().has(sound)) return;
    auto player = add(make<MonsterAmbience>());
    player->setName(sound);
    // This is a view, not a copy, so the kind's text must outlive the player.
    player->breed = breed;
    player->isCall = isCall;
    player->setStream(sound);
    player->setBus("World");
    if (isCall) player->setVolume(CALL_DECIBELS);
}

void BattleAmbience::init(const std::string& team) {
    teamId = team;
    for (auto& node : children())
        if (auto sound = as<MonsterAmbience>(node.get()); sound && team == "team2")
            sound->setBus("World-team2");
    Data->listen(this, teamId + ".monsters.wavepresent");
}
void BattleAmbience::propertyChanged(const std::string&, const Value&, const Value& newValue) {
    for (auto& node : children())
        if (auto sound = as<MonsterAmbience>(node.get()); sound && newValue) sound->waveStarts();
}

void BattleAmbience::frame(double) {
    if (teamId.empty()) return;
    bool runs = GameWorld->forceBattleAmbienceEnabled ||
                (!GameWorld->gameover && Data->flag(teamId, ".monsters.wavepresent"));
    std::map<std::string_view, int> counts;
    // While nothing runs, the map stays empty, so each player gets 0 and the loops fade out.
    if (runs) tree().each<Monster>(teamId + "-monster", [&](Monster& monster) { ++counts[monster.techId]; });
    for (auto& node : children())
        if (auto loop = as<MonsterAmbience>(node.get())) loop->update(counts[loop->breed]);
}

namespace {
constexpr double SINGLE_MONSTER_REDUCTION_DECIBELS = 15, FADE_DECIBELS = 20, FADE_DECIBELS_PER_SECOND = 30;
}

void MonsterAmbience::onReady() {
    baseVolume = goalVolume = volume() - SINGLE_MONSTER_REDUCTION_DECIBELS;
    setVolume(baseVolume);
}

void MonsterAmbience::update(int count) {
    if (isCall) {
        // mayCall is tested last, so it is used up only when the call really starts, and not while
        // there are no monsters or the sound still plays.
        if (count > 0 && !isPlaying() && std::exchange(mayCall, false)) play();
        return;
    }
    shouldStop = count == 0;
    if (shouldStop) {
        goalVolume = baseVolume - FADE_DECIBELS;
        return;
    }
    if (!isPlaying()) {
        setVolume(baseVolume - FADE_DECIBELS);
        play();
    }
    // One monster adds 7.5 decibels to baseVolume, and two or more add the full 15, which
    // onReady() had taken off.
    goalVolume = baseVolume + SINGLE_MONSTER_REDUCTION_DECIBELS * std::min(count / 2.0, 1.0);
}
void MonsterAmbience::frame(double dt) {
    if (!isPlaying()) return;
    // A loop stops only after it has faded to within 0.2 decibels of its goal. For a call,
    // shouldStop stays false, so it plays to its end.
    if (std::abs(volume() - goalVolume) > 0.2)
        setVolume(moveToward(volume(), goalVolume, FADE_DECIBELS_PER_SECOND * dt));
    else if (shouldStop)
        stop();
}
