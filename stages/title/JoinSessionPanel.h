// Lists the games that can be joined. Below the list, the player can type the code or the address of a game.
#pragma once
#include "engine/ui/PanelBox.h"
#include "systems/network/Discovery.h"
#include <map>

class LobbyEntry;
class TextField;

class JoinSessionPanel : public PanelBox {
    NODE(JoinSessionPanel, PanelBox)
public:
    void onBuilt() override;
    void onReady() override;
    void onLeave() override;
    void frame(double dt) override;

private:
    using Entries = std::map<std::string, LobbyEntry*>;
    static constexpr size_t MOST_ENTRIES = 50;
    template <class Found> void list(Entries& entries, const std::string& key, const Found& found,
                                     void (LobbyEntry::*set)(const Found&));
    void handOnFocus(const LobbyEntry* from);
    void join();
    void joinByCode();
    void codeFailed(const std::string& reason);
    void showOnline();
    void askForServer(bool asks);

    Entries foundServers, foundLobbies; // by address; by lobby id
    Node* lobbies = nullptr;
    TextField* address = nullptr;
    Control* cancel = nullptr;
    bool waitsForGame = false; // true: the first game found gets the focus, as the player hasn't moved it yet
};
