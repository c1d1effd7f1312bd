// The root of the main scene: starts the services and opens the first stage. It also takes screenshots and
// handles the keys of testers.
#pragma once
#include "engine/io/Files.h"
#include "engine/scene/Node.h"
#include "systems/Const.h"

class Game : public Node {
    NODE(Game, Node)
public:
    // ---- switches, set in the main scene of each build ----
    Const::BUILD_TYPE build = Const::DEMO;
    bool devMode = true, resetBetweenRuns = false, qaOptions = false, unlockAllButton = false;
    bool useSteamPlatformInEditor = false, useRandomPort = false;
    int fixedWorld = 0; // for developers: the number of the world in which their runs start; 0: any
    std::string fixedMap, fixedIpJoin, fixedLocale;
    std::string savePhrase; // encrypts the player's files: with another phrase old files can't be read

    int screenshotIndex = 0;

    void onReady() override;
    void frame(double dt) override;

private:
    void readDeveloperState();
    void describeVersion() const;
    void printMachine() const;
    void countScreenshots();
    bool startSession(); // starts a session if the command line says so
    void startFirstStage();
    void startDeveloperLevel();
    void takeScreenshot();
    void cycleWindowSize();

    Folder screenshots;
};
