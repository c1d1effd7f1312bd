// Plays music, ambience and the sounds of the interface. Sounds with a place in the world are nodes of their
// own, see Sound.h.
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
    SoundPlayer* getAudioStream();          // a free player, or a new one; if there are too many, the first
    void playUiHoverSound();
    // Call it before code moves the focus: only a player's own moves should be heard.
    void ignoreNextHover() { hoverIgnored = true; }

    // ---- buses: the player's settings change their volume, the game changes their effects ----
    void setBusVolume(std::string_view busname, double volume); // decibels
    double getBusVolume(std::string_view busname) const;
    void enableDelayEffect(std::string_view bus, bool enabled);
    void muteSoundAndUI();
    void unmuteSoundAndUI();
    void muteSounds(); // with a short fade, like unmuteSounds
    void unmuteSounds();

    // ---- music, see Music.cpp ----
    std::vector<std::string> currentTrackList;
    void updateTrackList(); // chooses the mining music for a new run
    void startMusic(int i, double delay = 0);
    void stopMusic(double delay = 0, double fade = 6);
    bool isMusicPlaying() const;
    void startIntro(); // the title's music; goes on if it is playing
    void fadeIntro();  // changes to another Tarrow's title music, at the same position
    void startEnding(double delay = 0, bool alternateEnding = false);
    void startGameOver(double delay = 0);
    std::string getMusicTarrowId() const; // whose music to play next; random if several are chosen
    void startBattleMusic();              // for a new wave; starts again if it is playing
    void stopBattleMusic();               // fades out

    // An empty `biome` ends the ambience. May be called in every frame.
    void playMineAmbience(std::string biome, int layer);

    // Plays a short tune, while the music gets softer.
    void stinger(std::string_view soundName, Vec2 inPosition);
    // Each Tarrow has stingers of its own. Returns the Tarrow whose stinger fits an event at this place.
    std::string getClosestTarrowIdOrMusicOverride(Vec2 position) const;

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
    // `volume`: decibels at the start of the new music.
    void startAfterFade(const std::string& family, double delay, double volume = 0);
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
    bool introWaits = false; // true: the title's music starts once the present fade has ended
    Weak<AmbienceFade> currentMineAmbience;
};

inline Service<AudioService> Audio;
