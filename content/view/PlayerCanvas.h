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
    double scaling = 0.75; // smaller where several players share the screen
    Control* areaLimiter = nullptr;
    Overlay* overlay = nullptr; // dims the view, not the popups over it

    void init(Tarrow* tarrow); // with a new HUD, if the view passes from one player to another
    void begin();              // the player has the controls
    void end();                // and has left: an introduction would stay over the views of the others
    void updateScaling();      // after players came or left
    void add_popup(Node* popup);
    void show_event_text(const std::string& text);
    Hud* getHud() const { return hud; }

    void onBuilt() override;
    void onEnter() override;
    void onReady() override;
    void frame(double dt) override;

private:
    std::string aimKey() const; // of what the run is about
    void announceDisruption();
    void announceCorruption();
    void fitArea();
    void tellOfWave();
    void callHome(bool mayCall);
    std::string told;   // of which wave, last
    double resting = 0; // seconds: something is about to be said
    Weak<Tarrow> tarrow;
    Hud* hud = nullptr;
    TutorialManager* tutorialManager = nullptr;
    ActionHintPopup* actionHints = nullptr;
    SeatHint* seatHint = nullptr;
    EventLabel* eventLabel = nullptr;
    SoundPlayer *disruptionSound = nullptr, *corruptionSound = nullptr;
};
