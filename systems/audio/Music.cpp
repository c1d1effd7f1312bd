// The part of AudioService that chooses and starts the music. A piece that has a loop, such as the intro of
// the title, leads into it.
#include "engine/audio/Mixer.h"
#include "engine/audio/SoundPlayer.h"
#include "engine/math/Shuffle.h"
#include "engine/scene/Tween.h"
#include "game/GameWorld.h"
#include "game/Tarrows.h"
#include "systems/audio/Audio.h"
#include "systems/audio/CrossFader.h"
#include "systems/audio/Sound.h"
#include "systems/logger/Logger.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"
#include "systems/options/Options.h"
#include <algorithm>

namespace {
constexpr double INAUDIBLE_DECIBELS = -40, FADED_DECIBELS = -60;
// If other music is playing at the end of a run, the final music starts this much later.
constexpr double TIME_TO_FADE_SECONDS = 1;

// The loop that follows a piece: "m_intro_loop_tarrow1" after "m_intro_tarrow1".
std::string loopOf(const std::string& intro) {
    // rfind gives npos if there is no underscore; min turns that into the end, so "theme" becomes
    // "theme_loop".
    size_t kind = std::min(intro.rfind('_'), intro.size());
    return intro.substr(0, kind) + "_loop" + intro.substr(kind);
}
} // namespace

// ---- choosing the music ----

std::string AudioService::getMusicTarrowId() const {
    // With fixed tracks each call picks anew, so a caller that needs the same Tarrow twice has to
    // keep the result.
    auto& fixed = Options->fixedOstTracks;
    return Options->adaptiveOst || fixed.empty() ? GameWorld->ostTarrowId
                                                 : Program::current->random.pick(fixed);
}

// The title's music. Players may choose several soundtracks in the options: if one of them is playing, it
// goes on, otherwise a random one starts.
std::string AudioService::titleIntro() const {
    if (GameWorld->isChristmas) return "m_intro_christmas";
    if (!Options->adaptiveOst)
        for (auto& id : Options->fixedOstTracks)
            if (soundsLike("m_intro_" + id)) return "m_intro_" + id;
    return "m_intro_" + getMusicTarrowId();
}
bool AudioService::soundsLike(const std::string& intro) const {
    // Both names occur: continueWithLoop leaves the intro's name in music->stream, while fadeIntro
    // can put the loop's name there.
    return isMusicPlaying() && (music->stream == intro || music->stream == loopOf(intro));
}
bool AudioService::isMusicPlaying() const {
    // In the last part of a fade, from -40 decibels down, music counts as ended although its
    // player still runs.
    return music->playing() && music->volumeDb() > INAUDIBLE_DECIBELS;
}

void AudioService::updateTrackList() {
    bool adaptive =
        (Options->adaptiveOst || Options->fixedOstTracks.empty()) && !GameWorld->ostTarrowId.empty();
    std::vector<std::string> kinds;
    if (!adaptive)
        kinds = Options->fixedOstTracks;
    else if (Network->multiplayerMode == OFFLINE_SINGLEPLAYER)
        kinds = {GameWorld->ostTarrowId};
    else
        for (auto& member : Lobby->members) {
            std::string kind = "tarrow" + std::to_string(member->tarrowId);
            // Takes the Tarrows of this peer, and two of the same kind once, so their tracks
            // aren't listed twice.
            if (member->peerId == Network->peerId() && !holds(kinds, kind)) kinds.push_back(kind);
        }

    currentTrackList.clear();
    for (auto& kind : kinds) {
        std::string family = "m_mining_" + kind;
        size_t before = currentTrackList.size();
        // Tracks are numbered from 1 without gaps: if _3 is missing, _4 is never found.
        for (int i = 1; mixer().has(family + "_" + std::to_string(i)); ++i)
            currentTrackList.push_back(family + "_" + std::to_string(i));
        if (currentTrackList.size() == before)
            return Logger->error("no music found for tarrow", "Audio.updateTrackList", family);
    }
    // The tracks of a single adaptive kind keep their order, so the index given to startMusic
    // names a fixed track.
    if (!adaptive || kinds.size() > 1) shuffle(currentTrackList, Program::current->random);
}

// ---- starting music ----

Tween& AudioService::newMusicTween() {
    if (musicTween) musicTween->kill();
    // New music or a new fade overrides a title intro that waited for the old one.
    introWaits = false;
    Tween& next = tween();
    musicTween = &next;
    return next;
}

void AudioService::playPiece(const std::string& piece, double delay) {
    // Comes first, as an old fade would go on to lower and stop the new piece.
    Tween& start = newMusicTween();
    music->stop();
    music->stream = piece;
    // Needed after fadeMusic, which leaves the volume at -60 decibels.
    music->setVolumeDb(0);
    // The loop must follow without a gap, so it is loaded now.
    if (mixer().has(loopOf(piece))) mixer().load(loopOf(piece));
    if (delay <= 0) return start.kill(), music->play();
    start.wait(delay).call([this] { music->play(); });
}

void AudioService::continueWithLoop(SoundPlayer* player) {
    // The chain ends by itself: "m_intro_loop_tarrow1" would need "m_intro_loop_loop_tarrow1", and
    // a name the mixer doesn't have is left alone.
    std::string loop = loopOf(player->stream());
    if (!mixer().has(loop)) return;
    // Changes the player alone; music->stream keeps the piece's name, which soundsLike expects.
    player->setStream(loop);
    player->play();
}

void AudioService::startMusic(int i, double delay) {
    if (currentTrackList.empty()) updateTrackList();
    music->stop();
    if (currentTrackList.empty()) return Logger->error("track list is empty", "Audio.startMusic");
    // The index wraps around: with 3 tracks, 4 plays the second one, and a negative number the
    // first.
    playPiece(currentTrackList[size_t(std::max(i, 0)) % currentTrackList.size()], delay);
}

void AudioService::startIntro() {
    std::string intro = titleIntro();
    if (!soundsLike(intro)) return playPiece(intro);
    // If the same music is just fading out, it starts again afterwards.
    introWaits = musicTween && !musicTween->isOver();
}

void AudioService::fadeIntro() {
    std::string intro = titleIntro();
    // Asks the player, as music->stream still holds the intro's name after continueWithLoop. Loop
    // fades to loop and intro to intro, so that the position fits.
    bool inLoop = mixer().loops(music->sounding()->stream());
    if (!soundsLike(intro)) music->fadeTo(inLoop ? loopOf(intro) : intro, music->getPlaybackPosition());
}

void AudioService::startEnding(double delay, bool alternateEnding) {
    startAfterFade(alternateEnding ? "m_ending_2_" : "m_ending_", delay);
}
// This music starts softer, and reaches the normal volume when its loop begins.
void AudioService::startGameOver(double delay) {
    constexpr double DECIBELS_AT_START = -5;
    startAfterFade("m_game_over_", delay, DECIBELS_AT_START);
}

void AudioService::startAfterFade(const std::string& family, double delay, double volume) {
    // With music playing, a delay of 2 becomes 3: a fade of 2.7 seconds and a rest of 0.3.
    if (music->playing()) delay += TIME_TO_FADE_SECONDS;
    auto start = [this, family, volume] {
        std::string piece = family + getMusicTarrowId();
        playPiece(piece);
        if (volume == 0) return;
        // Must follow playPiece, which sets the volume to 0 and ends the music tween.
        music->setVolumeDb(volume);
        newMusicTween().to(music, "volume_db", 0, mixer().length(piece));
    };
    if (delay <= 0) return start();
    fadeMusic(0, 0.9 * delay, 0.1 * delay, start);
}

// ---- ending music ----

void AudioService::stopMusic(double delay, double fade) {
    fadeMusic(delay, fade, 0, [] {});
}

// Runs its steps in a row: wait, fade, stop, rest, next. The volume to fade from is read at the
// call, before the wait. If startIntro was called meanwhile for the same music, the intro starts
// in place of `next`.
void AudioService::fadeMusic(double delay, double fade, double rest, std::function<void()> next) {
    newMusicTween()
        .wait(delay)
        .feed(music->volumeDb(), FADED_DECIBELS, fade, [this](double volume) { music->setVolumeDb(volume); })
        .call([this] { music->stop(); })
        .wait(rest)
        .call([this, next] { introWaits ? startIntro() : next(); });
}

// ---- battles ----

void AudioService::startBattleMusic() {
    constexpr double BATTLE_DECIBELS = -7;
    // The old fade would otherwise stop the music of the new wave at its end.
    if (battleTween) battleTween->kill();
    battleMusic->setVolume(BATTLE_DECIBELS);
    battleMusic->play();
}
void AudioService::stopBattleMusic() {
    constexpr double FADE_SECONDS = 6;
    if (!battleMusic->isPlaying()) return;
    if (battleTween) battleTween->kill();
    Tween& next = tween();
    battleTween = &next;
    next.feed(battleMusic->volume(), FADED_DECIBELS, FADE_SECONDS,
              [this](double volume) { battleMusic->setVolume(volume); })
        .call([this] { battleMusic->stop(); });
}

// ---- stingers: the nearer their place, the softer the music gets ----

void AudioService::stinger(std::string_view soundName, Vec2 inPosition) {
    constexpr double LARGEST_DROP_DECIBELS = 42, NEAR_DISTANCE = 400, FAR_DISTANCE = 600;
    if (!mixer().has(soundName))
        return Program::current->log.info("Sound \"" + std::string(soundName) + "\" is not defined");
    Tarrow* nearest = Tarrows->local.getClosest(inPosition);
    // Without a local Tarrow the distance counts as 600, so the music isn't lowered.
    double away = nearest ? (nearest->globalPosition() - inPosition).length() : FAR_DISTANCE;
    stingerPlayer->setSimulatedPosition(inPosition);
    stingerPlayer->setStream(std::string(soundName));
    stingerPlayer->playDelayed(0.15);
    // At 500 away the drop is 42 * 100 / 200 = 21 decibels, from 400 inwards the full 42. It
    // counts from the normal level, so stingers in a row don't add up.
    moveMusicLevel(musicBaseAmplification -
                       clamp(LARGEST_DROP_DECIBELS * (FAR_DISTANCE - away) / (FAR_DISTANCE - NEAR_DISTANCE),
                             0, LARGEST_DROP_DECIBELS),
                   0.25);
}

std::string AudioService::getClosestTarrowIdOrMusicOverride(Vec2 position) const {
    if (!Options->adaptiveOst && !Options->fixedOstTracks.empty())
        return Program::current->random.pick(Options->fixedOstTracks);
    Tarrow* nearest = Tarrows->getClosestTarrow(position);
    return nearest ? nearest->techId : GameWorld->ostTarrowId;
}

// Works on the effect of the Music bus, not on the volume of `music`, so a stinger and a music
// fade don't overwrite each other.
void AudioService::moveMusicLevel(double to, double time) {
    if (stingerTween) stingerTween->kill();
    Tween& next = tween();
    stingerTween = &next;
    next.feed(mixer().effect("Music", 0).volume, to, time,
              [](double level) { mixer().effect("Music", 0).volume = level; });
}
