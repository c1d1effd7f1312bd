// Fades from one piece of music into another. Each has its own SoundPlayer; volume and bus are set for both
// together.
#pragma once
#include "engine/scene/Node.h"

class SoundPlayer;
class Tween;

class CrossFader : public Node {
    NODE(CrossFader, Node)
public:
    std::string stream; // the music that `play` starts; `fadeTo` changes it
    Signal<SoundPlayer*> finishedPlayer;
    Signal<> finished;

    void play(double fromPosition = 0);
    void stop();
    void fadeTo(const std::string& targetStream, double startAtPosition = 0, double fadeDuration = 3);
    bool playing() const;
    SoundPlayer* sounding() const; // during a fade, the player that gets louder
    double getPlaybackPosition() const;

    double volumeDb() const { return level; }
    void setVolumeDb(double decibels);
    const std::string& bus() const { return busName; }
    void setBus(const std::string& name);

    void onBuilt() override;

private:
    void setFade(double progress);
    void endFade();

    SoundPlayer *playerA = nullptr, *playerB = nullptr, *leaving = nullptr;
    std::string busName = "Master";
    double level = 0, fade = 1;
    Weak<Tween> tween_;
};
