// Lets players choose a Tarrow of an existing run, either a saved one or one that a client joins. Each input
// device has a marker that its player moves: using the panel of a Tarrow takes that Tarrow over, and using
// the panel "Choose again" gives it back.
//
// For a saved run all players are in the host's room. A client that joins a running level has a room of its
// own, and tells the host only its final choice.
#pragma once
#include "engine/net/Call.h"
#include "game/mine/MapData.h"
#include "stages/loadout/RoomStage.h"
#include "systems/options/Options.h"
#include <map>

class LoadoutChoice;
class StartRunArea;

class DeviceSelectionStage : public RoomStage, public LocaleListener {
    NODE(DeviceSelectionStage, RoomStage)
public:
    Kind kind() const override { return Kind::DeviceSelection; }
    std::map<std::string, std::string> playerIdByPeerDeviceId; // the player taken over by each device
    bool startedRun = false;

    // The device that steers `tarrow` takes over the Tarrow of the player `playerId` instead.
    void changeTarrow(Tarrow* tarrow, const std::string& playerId);
    void onCancelTarrowSelect(Tarrow* tarrow); // gives the chosen Tarrow back
    void takeFirstFree(); // for tests: takes the first free Tarrow, and joins when called again
    void startRun();

    void invite(const Client& client) override;
    void catchUp(const Client& client) override;
    void onLocaleChanged() override;

    void onBuilt() override;
    void beforeReady() override;
    void build(const StageData& data) override;
    void beforeEnd() override;

protected:
    bool canAddNewDevice(int peerId) const override;
    int numberOfNewPlayer() const override;
    std::shared_ptr<LoadoutTarrow> recordOf(Member& member) const override;
    void tarrowSpawned(Tarrow* tarrow) override;
    void onTarrowsChanged() override;
    void memberLeft(const Member& member) override;
    std::string nameTagOf(const Tarrow& tarrow) const override;

private:
    bool takeOver(const StageData& data);
    void showTemplates();
    Dict claimsToSend() const;
    void updateTarrowChoices(Dict claims);
    void tellClaims();
    bool isClaimed(const Tarrow& tarrow) const;

    void serverChangeTarrow(std::string currentPlayerId, std::string newPlayerId);
    void cancelTarrowSelection(std::string playerId);
    void exchange(Tarrow& former, std::shared_ptr<LoadoutTarrow> record);

    void updateStartRunButton();
    void serverStartRunSelected();
    void clientStartRunSelected();

    MapData grid;
    std::map<std::string, LoadoutChoice*> containerByPlayerId;
    StartRunArea* startArea = nullptr;
};
