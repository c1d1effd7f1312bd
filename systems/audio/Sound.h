// A sound at a place in the world. It gets softer with the distance from the nearest player of this machine.
// Out of earshot it isn't played, but its time goes on. A maxAudibleDistance of 0 is for sounds without a
// place.
#pragma once
#include "engine/audio/SoundPlayer.h"
#include "engine/math/Vec2.h"
#include <optional>

class Tween;

class Sound : public SoundPlayer {
    NODE(Sound, SoundPlayer)
public:
    static constexpr double FADE_OUT_TARGET = -50;
    static constexpr int TOO_FAR_FRAME_INTERVAL = 5;

    // ---- how it sounds: set these in the scene, or before the sound enters the tree ----
    double randomVolume = 3, randomPitch = 0.1;                 // largest random changes, up or down
    double maxAudibleDistance = 600.94, minAudibleDistance = 0; // pixels
    double fadeInTime = 0, fadeOutTime = 0;                     // seconds
    bool removeAfterPlaying = false, loop = false;              // loop: starts again with another pitch
    bool processOnlyOnce = false;                               // keeps the volume that it has at its start
    // How much the pitch rises while the parent comes nearer.
    double doppler = 0;
    double baseVolume = 0, basePitch = 1; // without random changes; at first those of the scene
    // In developer mode, each start of the sound writes its name to the log.
    bool showNameOnPlay = false;
    std::optional<Vec2> simulatedPosition; // heard from here instead of the parent's place

    // ---- playing ----
    bool shouldPlay = false;
    Signal<> soundDurationElapsed; // sent when its length has passed, even if it was stopped before
    // fromPosition: seconds. A sound with a place starts in the next frame.
    void startSound(double fromPosition = 0);
    void stop(bool noFade = false);
    void playDelayed(double delay);
    void startIfNotPlaying() { shouldPlay ? void() : startSound(); }
    void stopIfPlaying() { shouldPlay ? stop() : void(); }
    void prohibitStart() { prohibited = true; } // the sound never starts again

    void setSimulatedPosition(Vec2 pos);
    double additionalVolume() const { return moreVolume; }
    void setAdditionalVolume(double v);
    double additionalPitch() const { return morePitch; }
    void setAdditionalPitch(double p);
    void updatePitch();
    double updateVolume(); // returns the attenuation, 0 to 1; -1 if it isn't playing
    double getAttenuation() const;

    void onBuilt() override;
    void onEnter() override;
    void frame(double dt) override;

private:
    using SoundPlayer::play; // private, as it would be heard at any distance
    void chooseHalf();
    std::optional<Vec2> source() const;
    // Pixels to the nearest listener; none without a listener or a place.
    std::optional<double> distance() const;
    bool checkEarshot();
    void passUnheard(double dt);
    void comeBack();
    void shiftPitch(double attenuation);
    void onFinished();
    void end();
    void elapse();
    void fade(double from, double to, double time, std::function<void()> then);
    template <class Visit> void eachChild(Visit visit);

    std::vector<std::string> variants; // taken from `streams`; startSound picks one at random
    bool known = false, attenuates = true, prohibited = false;
    bool checked = false, inEarshot = true; // `checked`: false until the first check for earshot
    double reached = 0;                     // seconds into the sound while it isn't heard
    double fadeVolume = 0, moreVolume = 0, morePitch = 0, dopplerPitch = 0;
    uint64_t elapsedIn = UINT64_MAX; // the frame in which soundDurationElapsed was last sent
    Weak<Tween> fading;
};
