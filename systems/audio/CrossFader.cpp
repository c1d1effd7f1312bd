/*
 * Plays music on two players and turns one down while the other comes up. `leaving` marks the
 * player that fades out, and sounding() is simply the other one. play and stop go back to the
 * state of a finished fade, while fadeTo decides which player leaves and lets a tween drive
 * setFade from 0 to 1. onBuilt must find the children before music can be played, but volume and
 * bus may be set earlier and are applied then.
 */
#include "systems/audio/CrossFader.h"
#include "engine/audio/Bus.h"
#include "engine/audio/SoundPlayer.h"
#include "engine/scene/Tween.h"
#include "systems/logger/Logger.h"

REGISTER(CrossFader, c) {
    c.field("stream", &CrossFader::stream)
        .field("volume_db", &CrossFader::volumeDb, &CrossFader::setVolumeDb)
        .field("bus", &CrossFader::bus, &CrossFader::setBus);
}

void CrossFader::onBuilt() {
    playerA = child<SoundPlayer>("Player_01");
    leaving = playerB = child<SoundPlayer>("Player_02");
    for (auto player : {playerA, playerB})
        player->finished.connect(this, [this, player] {
            finishedPlayer(player);
            finished();
        });
    setBus(busName);
    setFade(1);
}

void CrossFader::play(double fromPosition) {
    endFade();
    playerB->stop();
    leaving = playerB;
    setFade(1);
    playerA->setStream(stream);
    playerA->play(fromPosition);
}
void CrossFader::stop() {
    endFade();
    playerA->stop();
    playerB->stop();
    setFade(1);
}

void CrossFader::fadeTo(const std::string& targetStream, double startAtPosition, double fadeDuration) {
    // `stream` already names the target of a fade under way, so asking for it again doesn't
    // restart that fade.
    if (targetStream == stream) return;
    if (tween_) Logger->warn("Trying to fade while already fading. Killing old fade", "CrossFader.fade_to");
    endFade();
    stream = targetStream;
    leaving = playerA->isPlaying() ? playerA : playerB;
    // Has to come before play, or the new music would begin at its player's old volume.
    setFade(0);
    sounding()->setStream(stream);
    sounding()->play(startAtPosition);
    Tween& next = tween();
    tween_ = &next;
    next.feed(0, 1, fadeDuration, [this](double progress) { setFade(progress); }).call([this] {
        leaving->stop();
        tween_ = nullptr;
    });
}
void CrossFader::endFade() {
    if (tween_) tween_->kill();
    tween_ = nullptr;
}

bool CrossFader::playing() const { return playerA->isPlaying() || playerB->isPlaying(); }
SoundPlayer* CrossFader::sounding() const { return leaving == playerA ? playerB : playerA; }
double CrossFader::getPlaybackPosition() const { return sounding()->position(); }

// ---- volume: during a fade both SoundPlayers together are as loud as one ----

void CrossFader::setVolumeDb(double decibels) {
    level = clamp(decibels, SILENCE, 6);
    setFade(fade);
}
void CrossFader::setFade(double progress) {
    fade = clamp(progress, 0, 1);
    if (!playerA) return;
    auto mix = [this](double share) { return clamp(level + decibels(share), SILENCE, 6); };
    // Halfway both shares are 0.707; their squares, 0.5 + 0.5, add up to 1, so the power stays the
    // same.
    leaving->setVolume(mix(std::cos(fade * TAU / 4)));
    sounding()->setVolume(mix(std::sin(fade * TAU / 4)));
}
void CrossFader::setBus(const std::string& name) {
    busName = name;
    if (!playerA) return;
    playerA->setBus(name);
    playerB->setBus(name);
}
