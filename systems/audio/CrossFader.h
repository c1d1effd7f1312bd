// Fades from one piece of music into another. Both have a player of their own and share one volume.
#pragma once
#include "engine/scene/Node.h"

class SoundPlayer;
class Tween;

class CrossFader : public Node {
    NODE(CrossFader, Node)
public:
    std::string stream; // what `play` starts; `fade_to` changes it
    Signal<SoundPlayer*> finished_player;
    Signal<> finished;

    void play(double from_position = 0);
    void stop();
    void fade_to(const std::string& target_stream, double start_at_position = 0, double fade_duration = 3);
    bool playing() const;
    SoundPlayer* sounding() const; // during a fade, the player that gets louder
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
