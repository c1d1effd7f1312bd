/*
 * Plays a sound with random variation, fades and, if it has an audible range, a volume that
 * depends on the nearest local listener. A sound without a range plays at once in startSound. For
 * one with a range, startSound just notes what should play: frame then checks earshot, sets the
 * volume and starts the player, or stops it and counts on unheard until it comes back. shouldPlay
 * holds the wish and isPlaying the fact; they differ during a fade-out and out of earshot.
 * startSound and stop are passed on to child sounds.
 */
#include "systems/audio/Sound.h"
#include "engine/audio/Bus.h"
#include "engine/physics/Body.h"
#include "engine/scene/Tween.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"

REGISTER(Sound, c) {
    c.field("randomVolume", &Sound::randomVolume)
        .field("randomPitch", &Sound::randomPitch)
        .field("maxAudibleDistance", &Sound::maxAudibleDistance)
        .field("minAudibleDistance", &Sound::minAudibleDistance)
        .field("fadeInTime", &Sound::fadeInTime)
        .field("fadeOutTime", &Sound::fadeOutTime)
        .field("removeAfterPlaying", &Sound::removeAfterPlaying)
        .field("loop", &Sound::loop)
        .field("doppler", &Sound::doppler)
        .field("showNameOnPlay", &Sound::showNameOnPlay)
        .field("processOnlyOnce", &Sound::processOnlyOnce);
}

namespace {
constexpr double DECIBELS_AT_EDGE_OF_EARSHOT = -30;
constexpr double LOWEST_PITCH = 0.1;
constexpr double TOLERANCE_SECONDS = 1e-6; // otherwise rounding could delay the end of a sound by a frame

double vary(double spread) { return spread > 0 ? Program::current->random.real(-spread, spread) : 0; }
} // namespace

template <class Visit> void Sound::eachChild(Visit visit) {
    for (auto& node : children())
        if (auto sound = as<Sound>(node.get())) visit(*sound);
}

void Sound::onBuilt() {
    Super::onBuilt();
    finished.connect(this, &Sound::onFinished);
}
void Sound::onEnter() {
    // Done on the first entry alone: later the volume and pitch contain fades and variations and
    // would be wrong as a base.
    if (!std::exchange(known, true)) {
        baseVolume = volume();
        basePitch = pitch();
        attenuates = maxAudibleDistance != 0;
        setFraming(false);
    }
    if (bus() == "World") later([this] { chooseHalf(); });
    if (autoplay) startSound();
}

// In a run with two Kolvs, each half of the world has a bus of its own.
void Sound::chooseHalf() {
    auto& kolvs = Level->kolvsByTeamId;
    auto place = source();
    if (kolvs.size() < 2 || !place) return;
    double middle = 0;
    // The middle is the mean of the Kolvs' x: with -1000 and 1000 it is 0, and a sound at x = 300
    // moves to the second bus.
    for (auto& [team, kolv] : kolvs) middle += Level->placeOf(team).value_or(Vec2()).x / double(kolvs.size());
    if (place->x > middle) setBus("World-team2");
}

// ---- start and stop ----

void Sound::startSound(double fromPosition) {
    if (showNameOnPlay && GameWorld->devMode) Program::current->log.info("Sound:" + name());
    if (prohibited) return;
    if (!streams.empty()) variants = std::exchange(streams, {});
    if (!variants.empty()) setStream(Program::current->random.pick(variants));
    updatePitch();
    // Reports the end by time, so soundDurationElapsed also comes when the sound is out of
    // earshot.
    if (!stream().empty()) after(length() - fromPosition, [this] { elapse(); });

    // An old fade-out would call end and stop the new sound.
    if (fading) fading->kill();
    bool fadesIn = fadeInTime > 0 && !std::exchange(shouldPlay, true);
    shouldPlay = true;
    fadeVolume = 0;
    double target = baseVolume + moreVolume + vary(randomVolume);
    setVolume(target);
    if (fadesIn) fade(FADE_OUT_TARGET, attenuates ? 0 : target, fadeInTime, [] {});

    if (attenuates) {
        SoundPlayer::stop();
        // Forces a fresh check of earshot in the next frame instead of waiting for the interval.
        checked = false;
        reached = fromPosition;
        setFraming(true);
    } else
        SoundPlayer::play(fromPosition);
    eachChild([](Sound& sound) { sound.startSound(); });
}

void Sound::stop(bool noFade) {
    shouldPlay = false;
    if (fading) fading->kill();
    eachChild([](Sound& sound) { sound.stop(); });
    if (noFade || fadeOutTime <= 0 || !isPlaying()) return end();
    fade(attenuates ? fadeVolume : volume(), FADE_OUT_TARGET, fadeOutTime, [this] { end(); });
}

void Sound::playDelayed(double delay) {
    if (delay <= 0) return startSound();
    after(delay, [this] { startSound(); });
}

void Sound::fade(double from, double to, double time, std::function<void()> then) {
    Tween& next = tween();
    fading = &next;
    // frame works out the volume of a sound with a range again and again, so its fade goes into a
    // summand; other sounds get it directly.
    auto apply = [this](double level) { attenuates ? void(fadeVolume = level) : setVolume(level); };
    apply(from);
    next.feed(from, to, time, apply).call(std::move(then));
}

// ---- the end of a sound ----

void Sound::onFinished() {
    if (!loop || removeAfterPlaying) {
        shouldPlay = false;
        return end();
    }
    updatePitch();
    reached = 0;
    // A sound with a place starts again in the next frame.
    attenuates ? setFraming(true) : SoundPlayer::play();
}
void Sound::end() {
    SoundPlayer::stop();
    if (!removeAfterPlaying || isDying()) return;
    elapse();
    free();
}
void Sound::elapse() {
    uint64_t now = Program::current->frames;
    // The timer of startSound and end can meet in one frame; that counts once.
    if (std::exchange(elapsedIn, now) != now) soundDurationElapsed();
}

// ---- distance to the players ----

void Sound::frame(double dt) {
    // A sound that fades out still plays and needs its frames until the player has stopped.
    if (!shouldPlay && !isPlaying()) return setFraming(false);
    if (!checkEarshot()) return processOnlyOnce ? stop(true) : passUnheard(dt);
    // Set before comeBack, so that the player doesn't start at an outdated volume.
    double attenuation = updateVolume();
    if (shouldPlay && !isPlaying()) comeBack();
    if (doppler > 0) shiftPitch(attenuation);
    if (processOnlyOnce) setFraming(false);
}

bool Sound::checkEarshot() {
    if (std::exchange(checked, true) && Program::current->frames % TOO_FAR_FRAME_INTERVAL != 0)
        return inEarshot;
    // Without a place or a listener the distance counts as 0, so the sound runs on, but
    // getAttenuation gives 1 and updateVolume keeps it at SILENCE.
    return inEarshot = distance().value_or(0) <= maxAudibleDistance;
}
void Sound::passUnheard(double dt) {
    // Taken over as the player falls silent; from then on dt moves the position.
    if (isPlaying()) reached = position();
    reached += dt;
    SoundPlayer::stop();
    if (!shouldPlay || !removeAfterPlaying || loop || loops() || reached < length() - TOLERANCE_SECONDS)
        return;
    shouldPlay = false;
    end();
}
void Sound::comeBack() {
    double whole = length();
    if (reached > whole && !loop && !loops()) {
        shouldPlay = false;
        return end();
    }
    // A loop of 2 seconds that has reached 2.5 goes on at 0.5; a length of 0 must not get into
    // fmod.
    SoundPlayer::play(whole > 0 ? std::fmod(reached, whole) : 0);
}

std::optional<Vec2> Sound::source() const {
    auto place = simulatedPosition;
    for (Node* node = parent(); node && !place; node = node->parent())
        if (auto above = node->as2D()) place = above->globalPosition();
    return place;
}
std::optional<double> Sound::distance() const {
    auto place = source();
    if (!place) return {};
    std::optional<double> least;
    for (auto listener : Tarrows->local.getAll()) {
        double away = place->distanceTo(listener->getSoundListenerGlobalPosition());
        least = std::min(least.value_or(away), away);
    }
    return least;
}

double Sound::getAttenuation() const {
    auto away = distance();
    // With a range of 400 and no minimum, 200 away gives 0.5, which updateVolume turns into -15
    // decibels.
    return away ? clamp((*away - minAudibleDistance) / maxAudibleDistance, 0.001, 1) : 1;
}

// ---- volume and pitch ----

double Sound::updateVolume() {
    if (!shouldPlay && !isPlaying()) return -1;
    if (!attenuates) {
        setVolume(baseVolume + fadeVolume + moreVolume + vary(randomVolume));
        return 0;
    }
    double share = getAttenuation();
    setVolume(share >= 1 ? SILENCE
                         : baseVolume + DECIBELS_AT_EDGE_OF_EARSHOT * share + fadeVolume + moreVolume);
    return share;
}
void Sound::updatePitch() {
    setPitch(std::max(basePitch + dopplerPitch + morePitch + vary(randomPitch), LOWEST_PITCH));
}

void Sound::shiftPitch(double attenuation) {
    auto body = as<Body>(parent());
    Tarrow* listener = body ? Tarrows->local.getClosest(body->globalPosition()) : nullptr;
    if (!listener) return;
    Vec2 way = body->globalPosition().directionTo(listener->globalPosition());
    // Direction counts, not speed: with doppler 0.2, moving straight at the listener adds about
    // 0.2 up close and 0.1 at a share of 0.5; moving away subtracts it.
    dopplerPitch = doppler * body->velocity().normalized().dot(way) * (1 - attenuation);
    updatePitch();
}

void Sound::setAdditionalVolume(double v) {
    if (std::exchange(moreVolume, v) == v) return;
    updateVolume();
    eachChild([v](Sound& sound) { sound.setAdditionalVolume(v); });
}
void Sound::setAdditionalPitch(double p) {
    // An unchanged value is skipped, as updatePitch would draw a new random pitch.
    if (std::exchange(morePitch, p) != p) updatePitch();
}
void Sound::setSimulatedPosition(Vec2 pos) {
    simulatedPosition = pos;
    eachChild([pos](Sound& sound) { sound.setSimulatedPosition(pos); });
}
