// The hall, in which players prepare a run. They fly Tarrows and choose by using panels; more of the hall
// opens with their choices. They can try the weapon of the chosen Kolv above. The run starts once all players
// are in the start area and one of them presses a button.
//
//   MultiplayerLoadoutStage.cpp   builds the hall and starts the run
//   Hall.cpp                      the open parts of the hall, and the Kolv above
//   LoadoutChoices.h              the choices, made by the host for all
//   LoadoutPanels.h               the panels
#pragma once
#include "content/map/Map.h"
#include "stages/loadout/RoomStage.h"
#include "systems/data/Upgrade.h"
#include <set>

class LoadoutChoices;
class LoadoutPanels;
class MonstersMock;
class StartRunArea;

class MultiplayerLoadoutStage : public RoomStage, public TileRevealedListener {
    NODE(MultiplayerLoadoutStage, RoomStage)
public:
    Kind kind() const override { return Kind::Loadout; }
    LoadoutChoices* choices = nullptr;

    // ---- the run ----
    static std::string startHint(); // text key: what is missing, or "loadout.secondstage.start"
    void updateStartRunButton();
    void startRun();               // only on the host; doesn't check where the players are
    void serverStartRunSelected(); // on the host, when a player starts the run: all must be in the start area
    bool startedRun = false;

    // ---- Tarrows: techId is a Tarrow and a skin, "tarrow3-skin1" ----
    void networkChangeTarrow(Tarrow* tarrow, const std::string& techId);
    void changeTarrow(std::string playerId, std::string techId); // only on the host

    void addKolv(Kolv* kolv, const std::string& teamId) override;
    // In the hall, a player who sits down takes the weapon at once.
    void startStationInput(Tarrow* tarrow, KolvStation* station) override;
    void tileRevealed(Vec2i coord) override; // opens the hall once a new player has dug a way to it

    void invite(const Client& client) override;
    void catchUp(const Client& client) override;

    void onBuilt() override;
    void beforeReady() override;
    void build(const StageData& data) override;
    void start() override;
    void beforeEnd() override;
    void frame(double dt) override;

protected:
    std::shared_ptr<LoadoutTarrow> recordOf(Member& member) const override;
    Vec2 spawnPlace() const override;
    void tarrowReplaced(Tarrow* tarrow, Tarrow* old) override;
    void onTarrowsChanged() override;

private:
    void offerOpenChoice();
    void fetchOffers(); // loads Kolvs and gadgets early, as loading one later would stop the picture
    bool takeOver(const StageData& data);
    List startForClients();

    // ---- Hall.cpp ----
    void showLoadout(); // updates all that depends on the loadout
    void updateBlockVisibility(bool forceRebuild = false);
    Ids sections() const; // names of the open parts
    MapData gridOf(const Ids& sections) const;
    const std::set<Vec2i>& dugTileCoordinates(); // dug cells of all sections
    void setDug(std::vector<Vec2i> cells);
    void clearDrops();
    void openShaft();
    void ensurePlayerInBounds();
    void showKolv();
    void emptySeats();

    LoadoutPanels* panels = nullptr;
    MonstersMock* monsters = nullptr;
    StartRunArea* startArea = nullptr;
    Ids lastStackedTileData; // names of the parts that are open now
    MapData plainGrid;       // cells of the open parts, as they were before players dug there
    std::set<Vec2i> dug;
    std::string mountedGadget;
    double secondsTogether = INFINITY;
};
