// The pause menu: go on, restart or leave; beside it a card shows what the keys do.
#pragma once
#include "engine/render/Layer.h"
#include "gui/buttons/Action.h"
#include "gui/buttons/ReadingTime.h"
#include "systems/options/Options.h"

class Button;
class ColourRect;
class Control;
class HelpCard;
class Label;
class Tween;

class PauseMenu : public Layer, public GamepadListener, public MenuOfDevice {
    NODE(PauseMenu, Layer)
public:
    bool closed = false; // true while it fades out or another stage is about to start
    // Address of a web page on which players chat. Its button is shown only if the address begins with https.
    std::string chatAddress;
    Signal<> close; // asks its input processor to end, which closes the menu

    void fadeIn(double t);
    void fadeOut(double t);
    void enterQuitConfirmation();
    void exitQuitConfirmation();
    void hideRestartConfirmation();

    void onBuilt() override;
    void onReady() override;
    void frame(double) override { showTitle(), showJoinCode(), placeNotice(); }
    void onInputMethodChanged() override;

private:
    void connectButtons();
    void chooseButtons();
    void showTitle();
    void showJoinCode();
    void showVersion();
    void ask(Control* notice, const Button* beside); // shows a notice that asks for a second press
    void placeNotice();
    void dismiss(Control* notice);
    void dismissWithoutFocus();

    void resume();
    void openScreen(const std::string& scene, Button* from);
    void restartRun();
    void backToTitle();
    void quitGame();
    void leave(const InputEvent& event);
    void depart(std::string_view event);

    Button *resumeButton = nullptr, *restartButton = nullptr, *titleButton = nullptr, *quitButton = nullptr,
           *leaveButton = nullptr;
    Control *menu = nullptr, *left = nullptr, *right = nullptr;
    Control *quitNotice = nullptr, *restartNotice = nullptr, *leaveNotice = nullptr, *makerBox = nullptr;
    Control* asking = nullptr; // the notice that waits for the second press
    const Button* askingBeside = nullptr;
    ReadingTime reading;
    Weak<Tween> noticeFade;
    Label* title = nullptr;
    ColourRect* backdrop = nullptr;
    HelpCard* help = nullptr;
    bool concluded = false; // the player has resumed or left the game
};
