/*
 * Plays short interface sounds from a growing pool of players, changes the levels of the buses,
 * and switches between the mine ambiences. onBuilt has to run first, as it finds the child nodes,
 * fills the pool and notes the normal level of the music. A focus change leads through
 * playUiHoverSound to sound, which takes a player from the pool. Both ways of muting write the
 * same effect of the Sounds bus, so they share muteTween.
 */
#include "systems/audio/Audio.h"
#include "engine/audio/Mixer.h"
#include "engine/scene/Tween.h"
#include "engine/ui/Surface.h"
#include "systems/audio/AmbienceFade.h"
#include "systems/audio/CrossFader.h"
#include "systems/audio/Sound.h"
#include "systems/audio/SoundTable.h"
#include <algorithm>

REGISTER(AudioService, c) {}

namespace {
constexpr size_t FEWEST_SOUND_PLAYERS = 8, MOST_SOUND_PLAYERS = 20;
constexpr double MUTED_DECIBELS = -60, MUTE_SECONDS = 0.3;
constexpr double SAME_MOMENT_SECONDS = 0.03, LONGEST_CLICK_SECONDS = 0.15;
constexpr double PITCH_PER_LAYER = -0.02; // deeper layers sound darker

void play(AmbienceFade* ambience, bool on) {
    if (ambience) on ? ambience->start() : ambience->stop();
}
} // namespace

void AudioService::onBuilt() {
    music = child<CrossFader>("Music");
    music->finishedPlayer.connect(this, &AudioService::continueWithLoop);
    // Read before a stinger can change it: stinger counts its drop from this level, and the music
    // returns to it afterwards.
    musicBaseAmplification = mixer().effect("Music", 0).volume;
    battleMusic = child<SoundPlayer>("BattleMusic");
    stingerPlayer = child<Sound>("Stinger");
    stingerPlayer->soundDurationElapsed.connect(this, [this] { moveMusicLevel(musicBaseAmplification, 2); });
    for (auto name : SOUND_TABLE) mixer().load(name);
    mixer().load("landing_fall"); // loaded now, as it must start exactly when the Kolv falls
    while (soundPlayers.size() < FEWEST_SOUND_PLAYERS) addPlayer();
}
void AudioService::onReady() {
    Surface::of(this).focusChanged.connect(this, [this](Control* to) {
        if (to) playUiHoverSound();
    });
}

// ---- sounds of the interface ----

void AudioService::sound(std::string_view soundName) {
    if (!mixer().has(soundName))
        return Program::current->log.info("Sound \"" + std::string(soundName) + "\" is not defined");
    // A sound that several players cause at the same moment is played once: more copies would only make it
    // louder.
    bool isHeard = std::ranges::any_of(soundPlayers, [&](SoundPlayer* player) {
        // A copy that has run for 0.02 seconds swallows the request, one at 0.05 seconds doesn't.
        return player->isPlaying() && player->stream() == soundName &&
               player->position() < SAME_MOMENT_SECONDS;
    });
    if (isHeard) return;
    SoundPlayer* player = getAudioStream();
    player->setStream(std::string(soundName));
    // Clicks vary in pitch, as a held key repeats them quickly.
    player->pitchRange = player->length() < LONGEST_CLICK_SECONDS ? 0.04 : 0;
    player->play();
}

SoundPlayer* AudioService::getAudioStream() {
    for (auto player : soundPlayers)
        if (!player->isPlaying()) return player;
    // Reached when all are busy: the pool grows from 8 to at most 20 players, then the first is
    // taken from its present sound.
    return soundPlayers.size() < MOST_SOUND_PLAYERS ? addPlayer() : soundPlayers[0];
}
SoundPlayer* AudioService::addPlayer() {
    auto player = add(make<SoundPlayer>());
    player->setBus("UI");
    return soundPlayers.emplace_back(player);
}

void AudioService::playUiHoverSound() {
    // The flag is used up by one focus change, so the next one sounds again.
    if (!std::exchange(hoverIgnored, false)) sound("gui_hover");
}

// ---- buses ----

void AudioService::setBusVolume(std::string_view busname, double volume) {
    mixer().bus(busname).volume = clamp(volume, SILENCE, 6);
}
double AudioService::getBusVolume(std::string_view busname) const { return mixer().bus(busname).volume; }

void AudioService::enableDelayEffect(std::string_view bus, bool enabled) {
    for (auto& effect : mixer().bus(bus).effects)
        if (effect.kind == Effect::Kind::Delay) effect.on = enabled;
}

void AudioService::muteSoundAndUI() { setSoundAndUI(MUTED_DECIBELS); }
void AudioService::unmuteSoundAndUI() { setSoundAndUI(0); }
void AudioService::setSoundAndUI(double level) {
    // A fade still running would overwrite the level set here.
    if (muteTween) muteTween->kill();
    for (auto bus : {"Sounds", "UI"}) mixer().effect(bus, 0).volume = level;
}

void AudioService::muteSounds() { fadeSounds(MUTED_DECIBELS); }
void AudioService::unmuteSounds() { fadeSounds(0); }
void AudioService::fadeSounds(double to) {
    if (muteTween) muteTween->kill();
    Tween& next = tween();
    muteTween = &next;
    // Starts from the present level: an unmuting that comes when muting has reached -25 rises from
    // -25, not from -60.
    next.feed(mixer().effect("Sounds", 0).volume, to, MUTE_SECONDS,
              [](double level) { mixer().effect("Sounds", 0).volume = level; });
}

// ---- ambience ----

void AudioService::playMineAmbience(std::string biome, int layer) {
    if (!biome.empty()) biome[0] = char(std::toupper(biome[0]));
    // "iron" becomes the child node "AmbienceMineIron".
    auto wanted = biome.empty() ? nullptr : child<AmbienceFade>("AmbienceMine" + biome);
    if (wanted == currentMineAmbience) return;
    play(currentMineAmbience, false);
    currentMineAmbience = wanted;
    if (!wanted) return;
    // Layer 5 gives a pitch of 1 - 0.02 * 5 = 0.9.
    wanted->setPitch(1 + PITCH_PER_LAYER * layer);
    wanted->start();
}
