// Plays one sound at a time, without a place in the world.
#pragma once
#include "engine/scene/Node.h"

class Mixer;

class SoundPlayer : public Node {
    NODE(SoundPlayer, Node)
public:
    SoundPlayer();
    ~SoundPlayer() override;

    std::vector<std::string> streams; // each start takes one of them by chance
    double pitchRange = 0;            // and is so much higher or lower, by chance
    bool autoplay = false;            // whenever it comes into the tree and doesn't play
    Signal<> finished;                // ran out; not when stopped, and a loop never does

    // Outside the tree it stands still; moved to another parent it plays on.
    void play(double from = 0); // seconds; anew if it plays
    void stop();
    bool isPlaying() const { return playing; }
    double position() const; // seconds into the sound

    const std::string& stream() const { return sound; }
    void setStream(const std::string& sound); // another one ends what plays
    double length() const;
    bool loops() const;

    double volume() const { return level; } // decibels; may change every frame
    void setVolume(double decibels) { level = decibels; }
    double pitch() const { return speed; } // 2 is an octave up, and over in half the time
    void setPitch(double pitch);
    const std::string& bus() const { return busName; }
    void setBus(const std::string& name);

    void onBuilt() override;
    void onEnter() override;

private:
    friend class Mixer;
    double wholePitch() const;
    double endsAt() const; // on the program's clock; never for a loop
    void setFrom(double position);
    void runOut(double moment);

    Mixer& mixer;
    std::string sound, busName = "Master";
    int busNumber = 0;
    double level = 0, speed = 1, chance = 0;

    bool playing = false;
    double from = 0, since = 0; // it was there when the clock said this
    double ranOutAt = -1;       // while `finished` tells of it: what starts now follows without a gap
};
