// The stage of a run. Builds the level from its LevelStartData: Kolvs, mine, a Tarrow for each player, and
// the mode. Then it handles the players' input and pauses, and shows a panel at the end.
//
//   LevelStage.cpp   builds and removes the level
//   LevelPeers.cpp   players who join and leave
//   LevelInput.cpp   input, pauses and popups
//   LevelEnd.cpp     the end of a run, and the view of the mine after it
//   LevelSave.cpp    saving and loading the level
//   OfferQueue.h     players choose what their finds become
//   MusicDirector.h  decides when music plays
#pragma once
#include "engine/scene/Task.h"
#include "game/GameWorld.h"
#include "game/LevelStartData.h"
#include "game/Listeners.h"
#include "stages/level/PlayedStage.h"
#include "systems/data/Data.h"
#include "systems/network/Joining.h"

class AbandonedPopup;
class Control;
class LevelCanvas;
class LevelTarrowSpawner;
class Map;
class OfferQueue;
class Tarrow;
class Viewports;
class Vignette;
struct InputEvent;
struct Member;

class LevelStage : public PlayedStage,
                   public HostingStage,
                   public JoiningStage,
                   public LossListener,
                   public TarrowsChangedListener {
    NODE(LevelStage, PlayedStage)
public:
    Kind kind() const override { return Kind::Level; }
    void onBuilt() override;
    void onEnter() override;
    void frame(double) override;
    void beforeReady() override;
    void build(const StageData& data) override; // `data` contains `true` for a restarted run
    void beforeStart() override;
    void beforeEnd() override;
    void end() override;

    Map* MAP = nullptr;
    LevelTarrowSpawner* levelTarrowSpawner = nullptr;
    bool isRevealed = false; // true once the landing has shown the Kolv and the mine
    bool tarrowsSpawned = false;
    Signal<> revealed;

    void addKolv(Kolv* kolv, const std::string& teamId) override;
    void addTarrow(Tarrow* tarrow) override;
    void tarrowsChanged() override;
    void updateDifficulty(); // adapts monsters and rock to the number of players
    static double strengthOf(int tarrows);

    // ---- players who join and leave ----
    void sendStageSpawnPackets(int peerId) override;
    void invite(const Client& client) override;
    void sendMap(const Client& client) override;
    void welcome(const Client& client) override;
    void catchUp(const Client& client) override;
    void remoteSetUpgradeData(const Dict& upgradeData) override { GameWorld->setUpgradeData(upgradeData); }
    void remoteSetTileStateData(const Bytes& states) override;
    static Vec2 getRandomTarrowStartPosition(const std::string& teamId);

    Dict saveRun() override;
    void restoreRun(const Dict& run) override;

    // ---- keys and pauses ----
    // Gives control to all players of this machine. They can use things after `usesAfter` seconds.
    void startTarrowInput(double usesAfter = 0);
    void stopTarrowInput() override;
    void takeSeat(const InputEvent& event); // a press on a device that has no player
    bool tarrowInputStarted = false;
    void pause(bool byPlayer) override; // works in single player only
    void unpause(bool byPlayer) override;
    using RunStage::pause, RunStage::unpause;
    void openPauseMenu(Tarrow* tarrow) override;
    void steamOverlayToggled(bool active); // the store's menu over the game was opened or closed
    void startStationInput(Tarrow* tarrow, KolvStation* station) override;
    void startUpgradesInput(Tarrow* tarrow) override;
    void startStationAbandonedInput(); // for exhibitions: returns to the title when nobody plays
    void toggleCheats() override;      // see stages/level/cheats
    void checkForGroupPause();         // only on the host: pauses while all machines have their menu open
    enum PopupCanvas { GLOBAL, PLAYER_UI, PLAYER_WORLD };
    void showPopup(Node* popup, const Tarrow* tarrow = nullptr, const std::string& placement = "",
                   PopupCanvas canvas = PLAYER_UI);
    void openOverAll(Node* popup) override { showPopup(popup); }
    void openOver(Node* popup, const Tarrow* tarrow) override { showPopup(popup, tarrow); }
    void queueChoice(const std::string& type, const std::string& teamId,
                     const std::string& playerId) override;
    Vignette* getVignette(const Tarrow* tarrow) const;
    static void hideGUI() { setGUI(false); } // hides the interface of all players at this machine
    static void showGUI() { setGUI(true); }
    void hideOverlays() const; // overlays that darken the players' views
    void showOverlays() const;

    // ---- the end ----
    void onGameLost() override;
    double playGameLostAnimation() override;
    void revealAllMap();
    // Lets the players look at the mine from the panel at the end.
    void startMineView(const InputEvent* input = nullptr) override;
    void stopMineView();
    void showEndingPanel(EndingPanel* panel) override;

private:
    void setCycleSpeed(double speed);
    Task assemble(std::shared_ptr<LevelStartData> start, bool restartedRun);
    void putUpWorlds(const LevelStartData& start);
    void layOutMine(const LevelStartData& start);
    void placeTarrows(bool restartedRun, bool goesOn);
    void restoreThing(const Dict& record);
    static void restoreUpgrades(const Dict& run);
    void bindCanvases();
    void bendPhysics();
    void straightenPhysics();
    static void chooseStarts();
    void spawnMembers();
    static std::shared_ptr<LoadoutTarrow> recordOf(const Member& member);
    void startRules();
    Task tellNotSaved();
    void mountGadgets();
    void showBoughtElements();
    void reveal(bool atOnce);

    void memberAdded(std::shared_ptr<Member> member);
    void memberRemoved(std::shared_ptr<Member> member);
    void tarrowSpawned(Tarrow* tarrow);
    void tarrowUnregistered(Tarrow* tarrow);
    void setStageSpawnData(Bytes data);
    static void sendGadgets(const Client& client);
    void setRunTime(double time);
    void attemptToStartSync();

    void pauseClosed() override;
    void markPauseOpen();
    void markPauseClosed();
    void groupPause();
    void groupUnpause();
    static void setGUI(bool shown);
    void openMenuUnasked(); // opens the first player's pause menu, unless the game is paused or ending
    void startInputOf(Tarrow* tarrow, double usesAfter = 0);
    void onFocusLost();
    void onPadChanged(int pad, bool connected);

    Viewports* viewports = nullptr;
    LevelCanvas* canvas = nullptr;
    OfferQueue* offers = nullptr;
    Weak<EndingPanel> endingPanel;
    Weak<AbandonedPopup> abandoned;  // only at exhibitions
    Weak<Tarrow> withoutPad;         // its player's pad died in a pause
    std::vector<int> inPauseMenu;    // only on the host: peers in the pause menu
    std::vector<Value> usualPhysics; // gravity and damping from before this run, to restore them
    std::optional<Bytes> waitingSpawnData;
    bool areViewportsInitialized = false;
};
