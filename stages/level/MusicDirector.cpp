#include "stages/level/MusicDirector.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "stages/level/LevelStage.h"
#include "systems/Utils.h"
#include "systems/audio/Audio.h"
#include "systems/network/Network.h"
#include "systems/options/Options.h"

REGISTER(MusicDirector, c) {}

namespace {
constexpr double SILENCE_SECONDS_BETWEEN_PIECES = 20;
constexpr double KEEPS_PIECE_BELOW_SECONDS = 40; // to the wave; earlier, a piece that can't start is skipped
constexpr double STOP_SECONDS_BEFORE_WAVE = 2, FADE_SECONDS = 10;
constexpr double NO_WAVE_SECONDS = 999;

std::string localTeam() { return Utils::getLocalTeamId(Network->peerId()); }

double untilMonsters(const std::string& team) {
    double wait = Data->ofOr(team, ".monsters.wavedelay", 0.0).real() +
                  Data->ofOr(team, ".monsters.wavecooldown", 0.0).real();
    double limit = Data->ofOr("team1.game.fixedtimelimit", 0).real() * 60;
    return std::min(NO_WAVE_SECONDS, wait) + (limit > 0 ? limit - GameWorld->runTime : 0);
}
} // namespace

void MusicDirector::listen() {
    for (auto& team : Level->teams) Data->listen(this, team + ".monsters.wavepresent");
}

void MusicDirector::frame(double dt) {
    std::string team = localTeam();
    if (GameWorld->won || GameWorld->lost || team.empty() || team == "mixed") return;
    double left = untilMonsters(team);
    bool isAudible = Audio->isMusicPlaying();
    if (!isAudible) timeWithoutMusic += dt;

    if (Tarrows->local.oneInsideMine()) {
        bool isBlocked = Level->stage->blockMusic;
        if (shouldPlayMusic && !isBlocked && Options->musicVolume > 0 &&
            timeWithoutMusic > SILENCE_SECONDS_BETWEEN_PIECES) {
            timeWithoutMusic = 0;
            Audio->startMusic(GameWorld->currentMusicIndex++, 2 + Program::current->random.real());
            shouldPlayMusic = false;
        }
        // Once a piece has started or was skipped, the music may fade out before the next wave.
        bool isDecided = isBlocked || !shouldPlayMusic || Data->flag(team + ".monsters.wavepresent") ||
                         left > KEEPS_PIECE_BELOW_SECONDS || isAudible;
        if (!shouldStopMusic && isDecided) {
            shouldPlayMusic = false;
            shouldStopMusic = true;
        }
    }

    if (left > STOP_SECONDS_BEFORE_WAVE) return void(isLeaving = false);
    if (!std::exchange(shouldStopMusic, false) || isLeaving) return; // only one fade for each wave
    isLeaving = true;
    if (GameWorld->isUpgradeLimitAvailable(team + ".hostile")) Audio->stopMusic(0, FADE_SECONDS);
}

// ---- waves ----

void MusicDirector::propertyChanged(const std::string& key, const Value&, const Value& newValue) {
    if (key != localTeam() + ".monsters.wavepresent") return;
    if (!newValue) return waveEnded();
    // The relic and the last wave have music of their own.
    bool isHome = Data->ofOr(localTeam(), ".inventory.relic", 0).real() > 0;
    isHome || Level->stage->blockMusic ? Audio->stopBattleMusic() : Audio->startBattleMusic();
    Audio->sound("wavestart");
}

// Lets a piece begin after some waves, and chooses how many pass before the next one: the number in the
// options and a random extra.
void MusicDirector::waveEnded() {
    Audio->stopBattleMusic();
    if (shouldPlayMusic) return;
    if (GameWorld->musicCountdown-- > 0) return;
    int rest = Options->cyclesWithoutMusic;
    GameWorld->musicCountdown = rest + (rest > 0 ? Program::current->random.whole(0, rest - 1) : 0);
    shouldPlayMusic = true;
}
