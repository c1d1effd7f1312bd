// The hall between two runs. Each player flies a Tarrow there, goes up to panels and chooses by using them;
// the hall grows with the choices. Above stands the chosen Kolv, whose weapon may be tried. Once all stand in
// the start area one press sets off.
//
//   MultiplayerLoadoutStage.cpp   how the hall is put up, and how a run starts
//   Hall.cpp                      what of it is open, and the Kolv above
//   LoadoutChoices.h              what is chosen: asked of the host, told to all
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
    static std::string startHint(); // what is still missing; "loadout.secondstage.start" if nothing is
    void updateStartRunButton();
    void startRun();               // on the host, whoever is where
    void serverStartRunSelected(); // what guests ask for; all must stand in the start area
    bool startedRun = false;

    // ---- Tarrows: "tarrow3-skin1" is a kind and a skin ----
    void networkChangeTarrow(Tarrow* tarrow, const std::string& techId);
    void changeTarrow(std::string playerId, std::string techId); // on the host

    void addKolv(Kolv* kolv, const std::string& teamId) override;
    void startStationInput(Tarrow* tarrow, KolvStation* station) override; // straight to the weapon
    void tileRevealed(Vec2i coord) override;                               // a newcomer has found the way

    void invite(const Client& client) override;
    void catchUp(const Client& client) override;

    void onBuilt() override;
    void beforeReady() override;
    void build(const StageData& data) override;
    void start() override;
    void beforeEnd() override;

protected:
    std::shared_ptr<LoadoutTarrow> recordOf(Member& member) const override;
    Vec2 spawnPlace() const override;
    void tarrowReplaced(Tarrow* tarrow, Tarrow* old) override;
    void onTarrowsChanged() override;

private:
    void offerOpenChoice();
    void fetchOffers(); // else the picture would halt at the first choice of a Kolv
    bool takeOver(const StageData& data);
    List startForClients();

    // ---- Hall.cpp ----
    void showLoadout(); // all that the choices change
    void updateBlockVisibility(bool forceRebuild = false);
    Ids sections() const; // that are open, by the names of their pieces
    MapData gridOf(const Ids& sections) const;
    const std::set<Vec2i>& dugTileCoordinates(); // in all sections so far
    void setDug(std::vector<Vec2i> cells);
    void clearDrops();
    void openShaft();
    void ensure_player_in_bounds();
    void showKolv();
    void emptySeats();

    LoadoutPanels* panels = nullptr;
    MonstersMock* monsters = nullptr;
    StartRunArea* startArea = nullptr;
    Ids lastStackedTileData; // what is open now
    MapData plainGrid;       // the same before anybody dug there
    std::set<Vec2i> dug;
    std::string mountedGadget;
};
