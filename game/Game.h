// The main scene's node: starts the services in their order and opens the first stage. While the game runs
// it takes screenshots and serves those who test it.
#pragma once
#include "engine/io/Files.h"
#include "engine/scene/Node.h"
#include "systems/Const.h"

class Game : public Node {
    NODE(Game, Node)
public:
    // ---- switches that a build's main scene sets ----
    Const::BUILD_TYPE build = Const::DEMO;
    bool devMode = true, resetBetweenRuns = false, qaOptions = false, unlockAllButton = false;
    bool useSteamPlatformInEditor = false, useRandomPort = false;
    int fixedWorld = 0; // of the developer's own start: "world" and this number
    std::string fixedMap, fixedIpJoin, fixedLocale;
    std::string savePhrase; // seals the player's files: another one can't read what is there

    int screenshotIndex = 0;

    void onReady() override;
    void frame(double dt) override;

private:
    void readDeveloperState();
    void describeVersion() const;
    void printMachine() const;
    void countScreenshots();
    bool startSession(); // if the command line asks for one
    void startFirstStage();
    void startDeveloperLevel();
    void takeScreenshot();
    void cycleWindowSize();

    Folder screenshots;
};
