// A program that starts in the title and is played with keys and pads, also on into a run.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Surface.h"
#include "game/stage/StageManager.h"
#include "tests/records/Start.h"
#include "tool/departure/Departure.h"
#include <thread>

struct Player : Start {
    explicit Player(const TemporaryFolder& folder, bool hasDecided = true) : Start(Folder(folder.path)) {
        if (hasDecided) Options->onlineMultiplayerDecided = true;
    }
    void toTitle(const StageData& data = {}) {
        StageManager->startStage("stages/title/title", data);
        seconds(3);
        REQUIRE(StageManager->isInTitle());
    }
    template <class T = Button> T* find(std::string_view name) const {
        return StageManager->currentStage->descendant<T>(name);
    }
    std::string focus() const {
        auto control = Surface::of(StageManager->currentStage).focused();
        return control ? control->name() : "nothing";
    }
    void tapAll(std::initializer_list<const char*> actions, int device = 0) {
        for (auto action : actions) {
            tap(action, device);
            steps(5);
        }
    }
    bool reachLevel() { // goes through the hall; sleeps in between, as threads make the mine
        seconds(1);
        if (StageManager->isInLoadout()) setOff();
        for (int frame = 0;
             frame < 20'000 && !(StageManager->isInLevel() && !StageManager->isSwitchingStage()); ++frame) {
            steps(1);
            if (frame % 10 == 0) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return StageManager->isInLevel();
    }
};
