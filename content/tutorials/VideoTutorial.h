// An introduction in three pages, each a short film above a few words. It appears by itself, pauses the
// game except over a network, and closes after the last page.
//   scene: content/tutorials/VideoTutorial      # its pages have "VideoPlayer1", "Text1" and so on
// A label "Aim" tells how the player aims with the device in hand.
#pragma once
#include "content/tutorials/Tutorial.h"
#include "gui/buttons/Action.h"

class VideoTutorial : public Tutorial, public MenuOfDevice, public GamepadListener {
    NODE(VideoTutorial, Tutorial)
public:
    void showAllVideos(); // shows all films side by side without buttons, for the list of all hints
    void onEnter() override;
    void onReady() override;
    void onMovedIn() override;
    void onInputMethodChanged() override;

private:
    void createInputAndStart();
    void leaf(int pages);
    void updatePlayers();
    void allowBack(bool allow);
    void showOtherKeys(); // beside each sign, for players of this machine with another kind of device
    Control* textOf(int page) const;
    int stage = 1;          // number of the present page
    bool isTurning = false; // for a moment after a page was turned
};
