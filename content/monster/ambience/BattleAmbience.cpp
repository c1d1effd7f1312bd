#include "content/monster/ambience/BattleAmbience.h"
#include "content/monster/Monster.h"
#include "engine/core/Text.h"
#include "game/GameWorld.h"
#include "systems/data/Data.h"

REGISTER(BattleAmbience, c) {}
REGISTER(MonsterAmbience, c) {
    c.field("beginAt", &MonsterAmbience::beginAt)
        .field("maximumAt", &MonsterAmbience::maximumAt)
        .field("one_shot", &MonsterAmbience::one_shot);
}

void BattleAmbience::init(const std::string& team) {
    teamId = team;
    Data->listen(this, teamId + ".monsters.wavepresent");
}
void BattleAmbience::propertyChanged(const std::string&, const Value&, const Value& newValue) {
    for (auto& node : children())
        if (auto sound = as<MonsterAmbience>(node.get()); sound && newValue) sound->roundStarts();
}

void BattleAmbience::frame(double) {
    if (teamId.empty()) return;
    bool runs = GameWorld->forceBattleAmbienceEnabled ||
                (!GameWorld->gameover && Data->flag(teamId, ".monsters.wavepresent"));
    std::map<std::string, int> counts;
    if (runs) tree().each<Monster>(teamId + "-monster", [&](Monster& monster) { ++counts[monster.techId]; });
    for (auto& node : children())
        if (auto loop = as<MonsterAmbience>(node.get()))
            loop->update(counts[lowerCase(loop->name().substr(0, loop->name().find('_')))]);
}

namespace {
constexpr double QUIETER = 15, FADE = 20, PACE = 30; // decibels; the last a second
}

void MonsterAmbience::onReady() {
    baseVolume = goalVolume = volume() - QUIETER;
    setVolume(baseVolume);
}

void MonsterAmbience::update(int count) {
    if (one_shot) {
        if (count > 0 && !isPlaying() && std::exchange(startOneShot, false)) play();
        return;
    }
    shouldStop = count < beginAt;
    if (shouldStop) {
        goalVolume = baseVolume - FADE;
        return;
    }
    if (!isPlaying()) {
        setVolume(baseVolume - FADE);
        play();
    }
    goalVolume = baseVolume + QUIETER * clamp((1 + count - beginAt) / (1 + maximumAt - beginAt), 0, 1);
}
void MonsterAmbience::frame(double dt) {
    if (!isPlaying()) return;
    if (std::abs(volume() - goalVolume) > 0.2)
        setVolume(moveToward(volume(), goalVolume, PACE * dt));
    else if (shouldStop)
        stop();
}
