// A run. It puts a level up from its start record: worlds with their Kolvs, the mine below, a Tarrow for each
// player, the rules. Then it leads the players' keys, stands still for them, and ends with a panel.
//
//   LevelStage.cpp   how the level is put up and taken down
//   LevelPeers.cpp   who comes and goes, on every machine
//   LevelInput.cpp   whose keys do what, pauses, popups
//   LevelEnd.cpp     the run is lost or won, and what may be looked at then
//   LevelSave.cpp    what is saved of it, and how it comes back
//   OfferQueue.h     what players choose from what they have found
//   MusicDirector.h  when one hears music
#pragma once
#include "engine/scene/Task.h"
#include "game/GameWorld.h"
#include "game/LevelStartData.h"
#include "game/Listeners.h"
#include "stages/level/PlayedStage.h"
#include "systems/data/Data.h"
#include "systems/network/Joining.h"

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
    void beforeReady() override;
    void build(const StageData& data) override; // [restarted run], and the start record
    void beforeStart() override;
    void beforeEnd() override;
    void end() override;

    Map* MAP = nullptr;
    LevelTarrowSpawner* levelTarrowSpawner = nullptr;
    bool is_revealed = false; // the Kolv has landed
    bool tarrows_spawned = false;
    Signal<> revealed;

    void addKolv(Kolv* kolv, const std::string& teamId) override;
    void addTarrow(Tarrow* tarrow) override;
    void tarrows_changed() override;
    void updateDifficulty(); // more players, stronger monsters and harder rock
    static double strengthOf(int tarrows);

    // ---- peers ----
    void sendStageSpawnPackets(int peerId) override;
    void invite(const Client& client) override;
    void sendMap(const Client& client) override;
    void welcome(const Client& client) override;
    void catchUp(const Client& client) override;
    void remote_set_upgrade_data(const Dict& upgradeData) override { GameWorld->setUpgradeData(upgradeData); }
    void remote_set_tile_state_data(const Bytes& states) override;
    static Vec2 getRandomTarrowStartPosition(const std::string& teamId);

    Dict saveRun() override;
    void restoreRun(const Dict& run) override;

    // ---- keys and pauses ----
    void startTarrowInput(double usesAfter = 0); // of all players of this machine
    void stopTarrowInput() override;
    bool tarrowInputStarted = false;
    void pause(bool byPlayer) override; // alone on this machine; with others all must want it
    void unpause(bool byPlayer) override;
    using RunStage::pause, RunStage::unpause;
    void openPauseMenu(Tarrow* tarrow) override;
    void steam_overlay_toggled(bool active); // the store's own menus lie over the game
    void startStationInput(Tarrow* tarrow, KolvStation* station) override;
    void startUpgradesInput(Tarrow* tarrow) override;
    void startStationAbandonedInput(); // where guests play: the title comes back when they have gone
    void toggleCheats() override;      // see stages/level/cheats
    void checkForGroupPause();         // on the host: do all have their menu open?
    enum PopupCanvas { GLOBAL, PLAYER_UI, PLAYER_WORLD };
    void showPopup(Node* popup, const Tarrow* tarrow = nullptr, const std::string& placement = "",
                   PopupCanvas canvas = PLAYER_UI);
    void openOverAll(Node* popup) override { showPopup(popup); }
    void openOver(Node* popup, const Tarrow* tarrow) override { showPopup(popup, tarrow); }
    void queueChoice(const std::string& type, const std::string& teamId,
                     const std::string& playerId) override;
    Vignette* getVignette(const Tarrow* tarrow) const;
    static void hideGUI() { setGUI(false); } // of all players, for a clear view
    static void showGUI() { setGUI(true); }
    void hideOverlays() const; // that dim the players' views
    void showOverlays() const;

    // ---- the end ----
    void onGameLost() override;
    double playGameLostAnimation() override;
    void revealAllMap();
    // From the panel at the end into the mine and back, as often as the players like.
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
    void attempt_to_start_sync();

    void pauseClosed() override;
    void markPauseOpen();
    void markPauseClosed();
    void groupPause();
    void groupUnpause();
    static void setGUI(bool shown);
    void openMenuUnasked(); // for the first player, unless the game stands or ends anyway
    void startInputOf(Tarrow* tarrow, double usesAfter = 0);
    void onFocusLost();
    void onPadChanged(int pad, bool connected);

    Viewports* viewports = nullptr;
    LevelCanvas* canvas = nullptr;
    OfferQueue* offers = nullptr;
    Weak<EndingPanel> endingPanel;
    std::vector<int> inPauseMenu;    // on the host: peers
    std::vector<Value> usualPhysics; // as it was before this run
    std::optional<Bytes> waitingSpawnData;
    bool areViewportsInitialized = false;
};
