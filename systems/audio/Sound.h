// A sound at a place in the world: softer with its distance from the nearest player of this machine, and out
// of earshot not played at all, though its time goes on. What has no place needs a maxAudibleDistance of 0.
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

    // ---- how it sounds; fixed by its scene or before it enters the tree ----
    double randomVolume = 3, randomPitch = 0.1;                 // as much up or down, by chance
    double maxAudibleDistance = 600.94, minAudibleDistance = 0; // pixels
    double fadeInTime = 0, fadeOutTime = 0;                     // seconds
    bool removeAfterPlaying = false, loop = false;              // loop: begins again with another pitch
    bool processOnlyOnce = false;                               // stays as loud as it began
    double doppler = 0;                                         // higher while its body comes nearer
    double baseVolume = 0, basePitch = 1;                       // taken from volume and pitch
    bool showNameOnPlay = false;                                // developers see in the log what they hear
    std::optional<Vec2> simulatedPosition;                      // instead of its own

    // ---- playing ----
    bool shouldPlay = false;
    Signal<> sound_duration_elapsed; // its length after each start, also if it was stopped meanwhile
    // Seconds into it; what has a place begins with the next frame.
    void startSound(double from_position = 0);
    void stop(bool noFade = false);
    void playDelayed(double delay);
    void startIfNotPlaying() { shouldPlay ? void() : startSound(); }
    void stopIfPlaying() { shouldPlay ? stop() : void(); }
    void prohibitStart() { prohibited = true; } // for good

    void setSimulatedPosition(Vec2 pos);
    double additionalVolume() const { return moreVolume; }
    void setAdditionalVolume(double v);
    double additionalPitch() const { return morePitch; }
    void setAdditionalPitch(double p);
    void updatePitch();
    double updateVolume(); // gives the attenuation; -1 if it is silent
    double getAttenuation() const;

    void onBuilt() override;
    void onEnter() override;
    void frame(double dt) override;

private:
    using SoundPlayer::play; // it would be heard at any distance
    void chooseHalf();
    std::optional<Vec2> source() const;
    std::optional<double> distance() const; // none without a listener or a place
    bool checkEarshot();
    void passUnheard(double dt);
    void comeBack();
    void shiftPitch(double attenuation);
    void onFinished();
    void end();
    void elapse();
    void fade(double from, double to, double time, std::function<void()> then);
    template <class Visit> void eachChild(Visit visit);

    std::vector<std::string> variants; // of `streams`: only a start chooses among them
    bool known = false, attenuates = true, prohibited = false;
    bool checked = false, inEarshot = true; // in this play
    double reached = 0;                     // where it would be, while it isn't heard
    double fadeVolume = 0, moreVolume = 0, morePitch = 0, dopplerPitch = 0;
    uint64_t elapsedIn = UINT64_MAX; // frame
    Weak<Tween> fading;
};
