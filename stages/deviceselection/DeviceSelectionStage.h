// Who plays which Tarrow of a run that goes on: a saved one, or a level that a client comes into. Each device
// is a marker that flies about; whoever uses the picture of a Tarrow takes it over, and gives it back in
// another field.
//
// With the host of a saved run all are in one room. A client of a running level is alone in its own and asks
// nobody until it has chosen.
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
    std::map<std::string, std::string> playerIdByPeerDeviceId; // whom each device has taken over
    bool startedRun = false;

    void changeTarrow(Tarrow* tarrow, const std::string& playerId); // it takes that one over
    void on_cancel_tarrow_select(Tarrow* tarrow);                   // it gives back what it has
    void takeFirstFree(); // of a running level, and in: for whoever doesn't care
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
