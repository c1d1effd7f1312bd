// Sounds of the interface, music and ambience. What sounds at a place in the world does so itself.
#pragma once
#include "engine/math/Vec2.h"
#include "engine/scene/Service.h"

class AmbienceFade;
class CrossFader;
class Sound;
class SoundPlayer;
class Tween;

class AudioService : public Node {
    NODE(AudioService, Node)
public:
    // ---- the interface ----
    void sound(std::string_view soundName); // "gui_select"
    SoundPlayer* getAudioStream();          // a free player; if none is left, the first
    void playUiHoverSound();
    void ignoreNextHover() { hoverIgnored = true; } // code moves the focus, not the player

    // ---- buses: settings act on their volume, all else on their effects ----
    void set_bus_volume(std::string_view busname, double volume); // decibels
    double get_bus_volume(std::string_view busname) const;
    void enableDelayEffect(std::string_view bus, bool enabled);
    void muteSoundAndUI();
    void unmuteSoundAndUI();
    void muteSounds(); // softly
    void unmuteSounds();

    // ---- music: Music.cpp. The last call wins ----
    std::vector<std::string> currentTrackList;
    void updateTrackList(); // the mining music of a new run
    void startMusic(int i, double delay = 0);
    void stopMusic(double delay = 0, double fade = 6);
    bool isMusicPlaying() const;
    void startIntro(); // of the title; plays on if it sounds
    void fadeIntro();  // to that of another Tarrow, in step
    void startEnding(double delay = 0, bool alternate_ending = false);
    void startGameOver(double delay = 0);
    std::string get_music_tarrowId() const; // whose music it is
    void startBattleMusic();                // a wave has come: that of the last one ends
    void stopBattleMusic();                 // softly

    void playMineAmbience(std::string biome, int layer); // "": none; it may be said in every frame

    void stinger(std::string_view soundName, Vec2 inPosition);               // the music makes room for it
    std::string get_closest_tarrowId_or_music_override(Vec2 position) const; // whose stinger fits there

    void onBuilt() override;
    void onReady() override;

private:
    SoundPlayer* addPlayer();
    void fadeSounds(double to);
    void setSoundAndUI(double level);

    std::string titleIntro() const;
    bool soundsLike(const std::string& intro) const;
    Tween& newMusicTween();
    void playPiece(const std::string& piece, double delay = 0);
    void startAfterFade(const std::string& family, double delay, double volume = 0); // of its start: decibels
    void fadeMusic(double delay, double fade, double rest, std::function<void()> next);
    void continueWithLoop(SoundPlayer* player);

    void moveMusicLevel(double to, double time);

    std::vector<SoundPlayer*> soundPlayers;
    bool hoverIgnored = false;
    Weak<Tween> muteTween, musicTween, battleTween, stingerTween;
    SoundPlayer* battleMusic = nullptr;
    Sound* stingerPlayer = nullptr;
    double musicBaseAmplification = 0;
    CrossFader* music = nullptr;
    bool introWaits = false; // for the end of a fade
    Weak<AmbienceFade> currentMineAmbience;
};

inline Service<AudioService> Audio;
