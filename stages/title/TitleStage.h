// The main menu, with the first world at dusk behind it.
//
//   TitleStage.cpp    coming in: what happened, what must be asked first, and then the menus
//   TitleMenus.cpp    what the buttons do
//   TitlePopups.cpp   what opens over the menus
#pragma once
#include "game/stage/Stage.h"

class Button;
class Control;
class Overlay;
class PopupInput;

class TitleStage : public Stage {
    NODE(TitleStage, Stage)
public:
    Kind kind() const override { return Kind::Title; }
    // [start mode, message, additional message]: Const::SHOW_MESSAGE tells why a session ended, JOIN goes
    // back to the address that was typed.
    static constexpr auto JOIN = "join";
    std::string startMode, messageToShow, additionalMessageToShow; // text keys or plain texts
    void build(const StageData& data) override;
    void beforeStart() override;
    void onBuilt() override;

    // ---- over the menus; each takes the keys until it closes ----
    PopupInput* openTelemetryPopup(); // the player can't leave it without an answer
    void openMessagePopup(const std::string& message, const std::string& additional, Control* focusAfterwards,
                          bool hidesOverlay = true);
    void close_popup(Control* popup, Control* focusAfterwards, bool frees = false, bool hidesOverlay = true);

private:
    static constexpr double moveDuration = 0.6, defaultDelay = 1.6; // seconds
    Button* button(std::string_view name) const;
    void showBuild();
    void connectFocus();
    void greet(); // with what must be told or asked first, else with the menu
    void moveMenuIn(double delay = defaultDelay);
    void slideIn(std::string_view menu, double delay, bool fromAbove = false);

    void connectMenus();
    void openMenu(Control* menu);
    void closeMenus();
    bool canContinue(bool alone) const;
    void continueGame();
    void continueRun(const std::string& folder);
    void newGame();
    bool replacesRun(
        bool alone,
        Button* pressed); // warns and answers true, unless there is no saved run or the player was warned
    void playAlone();
    void playTogether();
    bool startLoadout();
    void hostGame();
    void joinGame();
    void goOnline(Button* from, const std::string& panel);
    void sendLog(); // for developers
    void quitGame();

    PopupInput* openPopup(Control* popup, Control* opener, bool frees);
    void openPanel(std::string_view name, Button* opener);
    void openScene(const std::string& scene, Button* opener);
    void openKeybindingPopup();
    void decideAboutOnline(bool allowed);

    Overlay* overlay = nullptr;
    Node* canvas = nullptr;
    Control *newGameMenu = nullptr, *continueGameMenu = nullptr;
    bool isMenuIn = false;
};
