// The title with the main menu.
//
//   TitleStage.cpp    the start: messages and questions, then the menu
//   TitleMenus.cpp    what the buttons do
//   TitlePopups.cpp   popups over the menus
#pragma once
#include "game/stage/Stage.h"
#include "gui/buttons/ReadingTime.h"

class Button;
class Control;
class Overlay;
class PopupInput;

class TitleStage : public Stage {
    NODE(TitleStage, Stage)
public:
    Kind kind() const override { return Kind::Title; }
    // `data` contains a start mode and two texts. Const::SHOW_MESSAGE shows these texts, which say why a
    // session has ended; `triesAgain` then opens the panel for joining, as the player couldn't join. JOIN opens
    // that panel at once, with the address that was typed before.
    static constexpr auto JOIN = "join";
    std::string startMode, messageToShow, additionalMessageToShow; // messages: text keys or plain texts
    bool triesAgain = false;
    void build(const StageData& data) override;
    void beforeStart() override;
    void onBuilt() override;

    // ---- popups over the menus; each takes all keys until it closes ----
    // Asks about online services. The player has to answer, unless `canClose` of the returned input is set.
    PopupInput* openTelemetryPopup();
    PopupInput* openMessagePopup(const std::string& message, const std::string& additional,
                                 Control* focusAfterwards, bool hidesOverlay = true);
    void closePopup(Control* popup, Control* focusAfterwards, bool frees = false, bool hidesOverlay = true);

private:
    static constexpr double moveDuration = 0.6, defaultDelay = 1.6; // seconds
    Button* button(std::string_view name) const;
    void showBuild();
    void connectFocus();
    void greet(); // opens a message or question if there is one, else the menu
    void moveMenuIn(double delay = defaultDelay);
    void slideIn(std::string_view menu, double delay, bool fromAbove = false);

    void connectMenus();
    void openMenu(Control* menu);
    void closeMenus();
    bool canContinue(bool alone) const;
    void continueGame();
    void continueRun(const std::string& folder);
    void newGame();
    // Warns that a saved run will be lost. Returns false without such a run, or once the player was warned.
    bool replacesRun(bool alone, Button* pressed);
    ReadingTime replacesReading;
    void playAlone();
    void playTogether();
    bool startLoadout();
    void hostGame();
    void joinGame();
    void goOnline(Button* from, const std::string& panel);
    void sendLog(); // sends the log to the developers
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
