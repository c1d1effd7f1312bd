// Base of the rooms before a run, the hall and the DeviceSelectionStage: a small mine to dig in, and a Tarrow
// for each member of the lobby. On a split screen, using a further device adds a player, and unplugging it
// removes the player.
#pragma once
#include "stages/level/PlayedStage.h"
#include "systems/network/Joining.h"

class Call;
class LevelCanvas;
class Map;
class MapData;
class MultiplayerLoadoutInputProcessor;
class PlayerCanvas;
class TarrowInputProcessor;
class TarrowSpawner;
class Viewports;
struct LoadoutTarrow;
struct Member;

class RoomStage : public PlayedStage, public HostingStage {
    NODE(RoomStage, PlayedStage)
public:
    Map* MAP = nullptr;
    Viewports* viewports = nullptr;
    TarrowSpawner* spawner = nullptr;
    Weak<MultiplayerLoadoutInputProcessor> loadoutInputProcessor;

    void addTarrow(Tarrow* tarrow) override;
    void openOver(Node* popup, const Tarrow* tarrow) override;
    void openOverAll(Node* popup) override;
    void pause(bool byPlayer) override; // does nothing while there are several players
    void unpause(bool byPlayer) override;
    using RunStage::pause, RunStage::unpause;

    void sendStageSpawnPackets(int peerId) override;
    void addNewDevice(int deviceId); // asks the host to add a player who uses this device
    bool isHost() const;

    void onBuilt() override;
    void onEnter() override;
    void beforeReady() override;
    void beforeStart() override;
    void beforeEnd() override;
    void end() override;
    void frame(double dt) override;

protected:
    void putUp(); // sets up the mine and the views; `layOut` must follow
    void layOut(MapData grid, Vec2i start);
    void letIn(); // adds the present players; from now on, others join by using a device

    // ---- on the host ----
    bool hearsEachDevice() const; // false: one player may use all devices
    virtual bool canAddNewDevice(int peerId) const;
    virtual int numberOfNewPlayer() const { return -1; } // -1: the next free number
    virtual std::shared_ptr<LoadoutTarrow> recordOf(Member& member) const = 0;
    void spawnMember(std::shared_ptr<Member> member);
    Vec2 startPosition() const;
    virtual Vec2 spawnPlace() const;

    // ---- on every peer ----
    virtual void tarrowSpawned(Tarrow* tarrow);
    virtual void tarrowReplaced(Tarrow* tarrow, Tarrow* old);
    virtual void onTarrowsChanged() {}
    virtual void memberLeft(const Member& /*member*/) {}
    virtual std::string nameTagOf(const Tarrow& tarrow) const; // the name over a Tarrow
    void updatePlayerNames();
    void killTarrow(Tarrow* tarrow);
    static std::pair<std::string, std::string> accountOf(int deviceId); // id and name at the platform
    void keepStill(Tarrow* tarrow);   // sends no movements until other machines have created the Tarrow
    bool playsAlone = false;          // true: a client that decides by itself, without the host
    void ask(const Call& call) const; // asks the host, or this machine if `playsAlone`
    static constexpr int MOST_LOCAL_PLAYERS = 4; // as many views as fit on a screen

private:
    void memberRemoved(std::shared_ptr<Member> member);
    void memberColoured(std::shared_ptr<Member> member);
    void memberMoved(int peerId, int oldDevice, int newDevice);
    void addMember(int deviceId, std::string cloudId, std::string platformId, std::string platformUserId,
                   std::string platformUserName);
    void rejectNewDevice(int deviceId); // no place is left for another player
    void forgetDevice(int deviceId);    // its next press asks again
    void deviceGone(int deviceId);
    void giveKeys(Tarrow* tarrow);
    TarrowInputProcessor* keysOf(const Tarrow* tarrow) const;
    void decorate();
    static void showCanvas(PlayerCanvas& player); // for popups, and for news of other players
    Task showAfterOneFrame();

    LevelCanvas* canvas = nullptr;
};
