// The interface of one local player, over that player's view: HUD, popups, hints, short messages.
#pragma once
#include "engine/render/Layer.h"
#include "systems/data/Data.h"

class ActionHintPopup;
class Control;
class EventLabel;
class Hud;
class Overlay;
class SeatHint;
class SoundPlayer;
class Tarrow;
class TutorialManager;

class PlayerCanvas : public Layer {
    NODE(PlayerCanvas, Layer)
public:
    std::string playerId, teamId;
    double scaling = 0.75; // 1 for a single player at this machine, 0.75 for several
    Control* areaLimiter = nullptr;
    Overlay* overlay = nullptr; // darkens the view, but not the popups in front of it

    void init(Tarrow* tarrow); // also creates a new HUD if the view gets another player
    void begin();              // called when the player gets the controls
    // Called when the player leaves: a hint over the whole picture would otherwise cover the other views.
    void end();
    void updateScaling(); // call this after players came or left
    void addPopup(Node* popup);
    void showEventText(const std::string& text);
    Hud* getHud() const { return hud; }

    void onBuilt() override;
    void onEnter() override;
    void onReady() override;
    void frame(double dt) override;

private:
    std::string aimKey() const; // text key for the aim of the run
    void tellAim(double dt);
    void announceDisruption();
    void announceCorruption();
    void fitArea();
    void tellOfWave();
    void callHome(bool mayCall);
    std::string told;    // the last text about a wave
    double aimDelay = 0; // seconds until the aim of the run is told, and then hints; 0: it has been told
    Weak<Tarrow> tarrow;
    Hud* hud = nullptr;
    TutorialManager* tutorialManager = nullptr;
    ActionHintPopup* actionHints = nullptr;
    SeatHint* seatHint = nullptr;
    EventLabel* eventLabel = nullptr;
    SoundPlayer *disruptionSound = nullptr, *corruptionSound = nullptr;
};
