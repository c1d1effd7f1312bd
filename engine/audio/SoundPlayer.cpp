/*
 * Keeps the state of one playing sound and tells the mixer when it starts and ends. The position
 * isn't counted up each frame: `from` is the place in the sound at clock time `since`, and the
 * rest follows from the clock and the pitch. Whatever changes the pitch of a playing sound must
 * therefore renew both first.
 */
#include "engine/audio/SoundPlayer.h"
#include "engine/audio/Mixer.h"
#include <algorithm>

constexpr double LOWEST_PITCH = 0.01;

REGISTER(SoundPlayer, c) {
    c.field("stream", &SoundPlayer::stream, &SoundPlayer::setStream)
        .field("streams", &SoundPlayer::streams)
        .field("volume", &SoundPlayer::volume, &SoundPlayer::setVolume)
        .field("pitch", &SoundPlayer::pitch, &SoundPlayer::setPitch)
        .field("pitchRange", &SoundPlayer::pitchRange)
        .field("bus", &SoundPlayer::bus, &SoundPlayer::setBus)
        .field("autoplay", &SoundPlayer::autoplay);
}

SoundPlayer::SoundPlayer() : mixer(::mixer()) {}
SoundPlayer::~SoundPlayer() { mixer.end(this); }

void SoundPlayer::onBuilt() {
    for (auto& one : streams) mixer.loadIfShort(one);
}
void SoundPlayer::onEnter() {
    if (autoplay && !playing) play();
}

void SoundPlayer::play(double start) {
    auto& random = Program::current->random;
    if (!streams.empty()) sound = random.pick(streams);
    chance = pitchRange > 0 ? random.real(-pitchRange, pitchRange) : 0;
    double end = length();
    // The negated test also turns NaN into 0. In a sound of 4 seconds, a start at 10 becomes 2 if
    // it loops and 4 if not.
    from = !(start > 0) || end == 0 ? 0 : loops() ? std::fmod(start, end) : std::min(start, end);
    since = ranOutAt >= 0 ? ranOutAt : mixer.clock();
    playing = true;
    mixer.start(this);
}
void SoundPlayer::stop() {
    playing = false;
    mixer.end(this);
}
void SoundPlayer::runOut(double moment) {
    stop();
    // A receiver of `finished` may delete this player, so it is checked before the member is
    // touched again.
    Weak<SoundPlayer> self = this;
    ranOutAt = moment;
    finished();
    if (self) ranOutAt = -1;
}

// Stays above zero, as `endsAt` divides by it.
double SoundPlayer::wholePitch() const { return std::fmax(speed + chance, LOWEST_PITCH); }
double SoundPlayer::position() const {
    if (!playing) return 0;
    double at = from + (mixer.clock() - since) * wholePitch(), end = length();
    if (at < end) return at;
    return loops() && end > 0 ? std::fmod(at, end) : end;
}
double SoundPlayer::endsAt() const {
    // With a length of 3, a start at 1 and pitch 2, the sound ends 1 second after `since`.
    return loops() ? INFINITY : since + std::max(length() - from, 0.0) / wholePitch();
}
void SoundPlayer::setFrom(double position) {
    from = position;
    since = mixer.clock();
}

void SoundPlayer::setStream(const std::string& name) {
    if (name == sound) return;
    stop();
    sound = name;
    mixer.loadIfShort(name);
}
double SoundPlayer::length() const { return mixer.length(sound); }
bool SoundPlayer::loops() const { return mixer.loops(sound); }

void SoundPlayer::setPitch(double pitch) {
    // Otherwise the time already played would count at the new pitch: 2 seconds in, a change from
    // 1 to 2 would jump to 4.
    if (playing) setFrom(position());
    speed = pitch;
}
void SoundPlayer::setBus(const std::string& name) {
    busName = name;
    busNumber = mixer.busNumber(name);
    if (busNumber >= 0) return;
    // An unknown bus falls back to number 0, though `bus` still returns the given name.
    busNumber = 0;
    Program::current->log.error("there is no bus '" + name + "'");
}
