// An introduction in three pages, each a short film above a few words. It comes by itself, halts all who play
// at one screen, and goes when it was leafed through.
//   scene: content/tutorials/VideoTutorial      # with "VideoPlayer1" to 3 and "Text1" to 3 on its pages
#pragma once
#include "content/tutorials/Tutorial.h"
#include "gui/buttons/Action.h"

class VideoTutorial : public Tutorial, public MenuOfDevice {
    NODE(VideoTutorial, Tutorial)
public:
    void showAllVideos(); // side by side, without its buttons: in the list of all hints
    void onEnter() override;
    void onReady() override;
    void onMovedIn() override;

private:
    void createInputAndStart();
    void leaf(int pages);
    void updatePlayers();
    void allowBack(bool allow);
    Control* textOf(int page) const;
    int stage = 1; // the page that it shows
};
