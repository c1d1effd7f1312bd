// Plays one sound at a time, equally loud wherever the players are.
#pragma once
#include "engine/scene/Node.h"

class Mixer;

class SoundPlayer : public Node {
    NODE(SoundPlayer, Node)
public:
    SoundPlayer();
    ~SoundPlayer() override;

    std::vector<std::string> streams; // each start plays a random one of them
    double pitchRange = 0;            // each start changes the pitch at random, by up to this much
    bool autoplay = false;            // starts whenever it enters the tree, unless it is playing
    Signal<> finished;                // sent at the end of a sound, but not by a loop or by `stop`

    // The sound pauses while this node is outside the tree; a move to another parent doesn't interrupt it.
    void play(double from = 0); // from: seconds; a sound that is playing starts anew
    void stop();
    bool isPlaying() const { return playing; }
    double position() const; // seconds into the sound

    const std::string& stream() const { return sound; }
    void setStream(const std::string& sound); // a different sound stops the present one
    double length() const;
    bool loops() const;

    double volume() const { return level; } // decibels; may change every frame
    void setVolume(double decibels) { level = decibels; }
    double pitch() const { return speed; } // 2: an octave higher, and over in half the time
    void setPitch(double pitch);
    const std::string& bus() const { return busName; }
    void setBus(const std::string& name);

    void onBuilt() override;
    void onEnter() override;

private:
    friend class Mixer;
    double wholePitch() const;
    double endsAt() const; // seconds on the program's clock; infinite for a loop
    void setFrom(double position);
    void runOut(double moment);

    Mixer& mixer;
    std::string sound, busName = "Master";
    int busNumber = 0;
    double level = 0, speed = 1, chance = 0;

    bool playing = false;
    double from = 0, since = 0; // position in the sound at the time `since`, in seconds
    double ranOutAt = -1;       // set while `finished` is sent: a sound started then follows without a gap
};
