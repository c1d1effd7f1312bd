// Two players behind one volume: one piece of music turns into another, at any place in it.
#pragma once
#include "engine/scene/Node.h"

class SoundPlayer;
class Tween;

class CrossFader : public Node {
    NODE(CrossFader, Node)
public:
    std::string stream; // what play starts, or the last fade led to
    Signal<SoundPlayer*> finished_player;
    Signal<> finished;

    void play(double from_position = 0);
    void stop();
    void fade_to(const std::string& target_stream, double start_at_position = 0, double fade_duration = 3);
    bool playing() const;
    SoundPlayer* sounding() const; // the one that stays, while two are heard
    double get_playback_position() const;

    double volume_db() const { return level; }
    void set_volume_db(double decibels);
    const std::string& bus() const { return busName; }
    void set_bus(const std::string& name);

    void onBuilt() override;

private:
    void setFade(double progress);
    void endFade();

    SoundPlayer *player_a = nullptr, *player_b = nullptr, *leaving = nullptr;
    std::string busName = "Master";
    double level = 0, fade = 1;
    Weak<Tween> tween_;
};
