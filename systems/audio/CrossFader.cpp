#include "systems/audio/CrossFader.h"
#include "engine/audio/Bus.h"
#include "engine/audio/SoundPlayer.h"
#include "engine/scene/Tween.h"
#include "systems/logger/Logger.h"

REGISTER(CrossFader, c) {
    c.field("stream", &CrossFader::stream)
        .field("volume_db", &CrossFader::volume_db, &CrossFader::set_volume_db)
        .field("bus", &CrossFader::bus, &CrossFader::set_bus);
}

void CrossFader::onBuilt() {
    player_a = child<SoundPlayer>("Player_01");
    leaving = player_b = child<SoundPlayer>("Player_02");
    for (auto player : {player_a, player_b})
        player->finished.connect(this, [this, player] {
            finished_player(player);
            finished();
        });
    set_bus(busName);
    setFade(1);
}

void CrossFader::play(double from_position) {
    endFade();
    player_b->stop();
    leaving = player_b;
    setFade(1);
    player_a->setStream(stream);
    player_a->play(from_position);
}
void CrossFader::stop() {
    endFade();
    player_a->stop();
    player_b->stop();
    setFade(1);
}

void CrossFader::fade_to(const std::string& target_stream, double start_at_position, double fade_duration) {
    if (target_stream == stream) return;
    if (tween_) Logger->warn("Trying to fade while already fading. Killing old fade", "CrossFader.fade_to");
    endFade();
    stream = target_stream;
    leaving = player_a->isPlaying() ? player_a : player_b;
    setFade(0);
    sounding()->setStream(stream);
    sounding()->play(start_at_position);
    Tween& next = tween();
    tween_ = &next;
    next.feed(0, 1, fade_duration, [this](double progress) { setFade(progress); }).call([this] {
        leaving->stop();
        tween_ = nullptr;
    });
}
void CrossFader::endFade() {
    if (tween_) tween_->kill();
    tween_ = nullptr;
}

bool CrossFader::playing() const { return player_a->isPlaying() || player_b->isPlaying(); }
SoundPlayer* CrossFader::sounding() const { return leaving == player_a ? player_b : player_a; }
double CrossFader::get_playback_position() const { return sounding()->position(); }

// ---- volume: during a fade both players together are as loud as one ----

void CrossFader::set_volume_db(double decibels) {
    level = clamp(decibels, SILENCE, 6);
    setFade(fade);
}
void CrossFader::setFade(double progress) {
    fade = clamp(progress, 0, 1);
    if (!player_a) return;
    auto mix = [this](double share) { return clamp(level + decibels(share), SILENCE, 6); };
    leaving->setVolume(mix(std::cos(fade * TAU / 4)));
    sounding()->setVolume(mix(std::sin(fade * TAU / 4)));
}
void CrossFader::set_bus(const std::string& name) {
    busName = name;
    if (!player_a) return;
    player_a->setBus(name);
    player_b->setBus(name);
}
