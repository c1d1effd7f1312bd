// A store for trials: a folder shared by several programs on one machine, whose players are all friends:
//   ./play --store /tmp/store Anna        and beside it        ./play --store /tmp/store Ben
#pragma once
#include "engine/io/Files.h"
#include "systems/platform/StoreClient.h"

class TrialStore : public StoreClient {
public:
    TrialStore(const std::string& folder, std::string name) : folder(folder), name(std::move(name)) {}
    ~TrialStore() override;
    static std::unique_ptr<TrialStore> ofCommandLine(); // nullptr without the argument --store

    std::string start() override;
    void dispatch() override;
    User user() const override { return userNamed(name); }
    std::vector<User> friends() const override;
    std::string branch() const override { return folder.readText("branch").value_or(""); }
    int64_t createLobby(int mostMembers) override;
    void setLobbyData(int64_t lobby, const Dict& data) override;
    Dict lobbyData(int64_t lobby) const override;
    int64_t lobbyHost(int64_t lobby) const override;
    int joinLobby(int64_t lobby) override;
    void leaveLobby(int64_t lobby) override;
    void invite(const std::string& friendName, int64_t lobby) override;
    TransportPtr hostLobby(int64_t lobby) override;
    TransportPtr enterLobby(int64_t lobby) override;
    void createItem() override;
    void updateItem(const Item& item) override;
    std::pair<int64_t, int64_t> updateProgress() const override { return {0, 0}; } // uploads take no time
    int64_t findBoard(const std::string& name) const override;
    List boardRows(int64_t board, Rows kind, int first, int last) const override;
    Dict record() const override { return read(name + ".record"); }
    bool keepRecord(const Dict& record) override { return write(name + ".record", record); }

private:
    static int64_t numberOf(const std::string& name);
    static std::string fileOf(int64_t lobby) { return std::to_string(lobby) + ".lobby"; }
    User userNamed(const std::string& name) const;
    void fetchItems() const;
    Dict read(const std::string& file) const;
    bool write(const std::string& file, const Dict& data) const;
    void tell(bool isOnline); // tells the others whether this player is online, and in which lobby

    Folder folder;
    std::string name;
    std::vector<std::function<void()>> answers; // called in the next frame
    int64_t lobby = 0, told = 0;                // `told`: Unix time of the last call of tell
};
