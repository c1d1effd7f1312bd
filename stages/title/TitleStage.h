// The main menu, with the first world at dusk behind it.
#pragma once
#include "stages/manager/Stage.h"

class Button;
class Node2D;

class TitleStage : public Stage {
    NODE(TitleStage, Stage)
public:
    // [start mode, message, additional message]: Const::SHOW_MESSAGE tells why a session ended.
    std::string message, additionalMessage; // text keys; empty if there is nothing to say
    void build(const StageData& data) override;
    void beforeStart() override;
    void frame(double dt) override;
    void onBuilt() override;

private:
    void newGame();
    void quit();
    void closeMessage();

    Button* newGameButton = nullptr;
    Node2D *clouds = nullptr, *notice = nullptr;
};
