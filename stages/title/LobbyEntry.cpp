/*
 * A row stands for either a local server or a platform lobby, set before it joins the list; join()
 * goes by which one is there. Discovery's signals clearServers and clearLobbies mark the row as
 * not found yet, and touch() takes the mark away. frame() counts time only while the row is
 * marked, and removes it when the time is up.
 */
#include "stages/title/LobbyEntry.h"
#include "engine/core/Text.h"
#include "engine/scene/Tween.h"
#include "engine/ui/Picture.h"
#include "game/GameWorld.h"
#include "game/stage/StageManager.h"
#include "gui/platform/gamertag/GamerTagLabel.h"
#include "systems/audio/Audio.h"
#include "systems/build-customization/BuildCustomization.h"
#include "systems/network/Network.h"
#include "systems/platform/Platform.h"
#include "systems/style/Style.h"

REGISTER(LobbyEntry, c) {}

void LobbyEntry::onReady() {
    Style->init(this);
    pressed.connect(this, &LobbyEntry::join);
    auto profile = descendant<Button>("ProfileButton");
    // Only a lobby has a profile to show. As the button is hidden for servers, its handler can
    // read `lobby` without a check.
    profile->setVisible(lobby && BuildCustomization->hasFeature("enable_see_profile_buttons"));
    profile->pressed.connect(this, [this] { Platform->showPlayerProfileCard(lobby->hostPlatformUserId); });
    auto row = child<Control>("Row");
    // Invisible until its place is known; then it fades in while it slides 160 to the right.
    row->setOpacity(0);
    later([row] { // later, when the layout has placed it
        Vec2 rest = row->position();
        row->tween().to(row, "opacity", 1.0, 0.3);
        row->tween().fromTo(row, "position", rest - Vec2(160, 0), rest, 0.3).ease(Easing::Cubic, Way::Out);
    });
}

void LobbyEntry::show(const std::string& name, const std::string& platform, const std::string& version,
                      const char* sign) {
    constexpr double ICON_HEIGHT = 60;
    constexpr size_t MOST_VERSION_LETTERS = 12; // strangers may send any text
    auto label = descendant<GamerTagLabel>("NameLabel");
    label->iconSize = ICON_HEIGHT;
    label->setGamerTag(name, platform);
    descendant<Label>("OriginLabel")->setText(firstOf(version, MOST_VERSION_LETTERS));
    descendant<Picture>("Sign")->setPicture(Texture::load(sign));
}
// A host without a name is called by its address, as it stands on that host's own screen.
void LobbyEntry::setServer(const LocalServer& found) {
    server = found;
    // The extra second leaves room for an answer that comes late in the search.
    timeUntilExpired = DiscoveryService::ENET_DISCOVERY_TIME + 1;
    show(found.username.empty() ? found.ipAddress : found.username, "", found.version, "stages/title/near");
    Discovery->clearServers.connect(this, &LobbyEntry::dereference);
}
void LobbyEntry::setLobby(const PlatformLobby& found) {
    lobby = found;
    timeUntilExpired = DiscoveryService::LOBBY_DISCOVERY_TIME + 1;
    show(found.lobbyName, found.hostPlatformId, found.version, "stages/title/far");
    Discovery->clearLobbies.connect(this, &LobbyEntry::dereference);
}

void LobbyEntry::frame(double dt) {
    if (dereferenced) timeElapsed += dt;
    if (timeElapsed > timeUntilExpired) remove();
}
void LobbyEntry::remove() {
    // Stops frame() first, so that `freed` isn't sent twice. The signal goes out before free(), as
    // the panel still asks the row for its focus and looks for its neighbours.
    setFraming(false);
    freed();
    free();
}

void LobbyEntry::join() {
    setDisabled(true); // a second press would join again
    Audio->sound("gui_title_newgame");
    // A fixed address goes before whatever the row shows.
    if (!GameWorld->fixedIpJoin.empty()) return Network->createEnetClient(GameWorld->fixedIpJoin);
    if (server) return Network->createEnetClient(server->ipAddress, server->port);
    StageManager->startStage("stages/client/loading");
    Platform->joinLobby(lobby->lobbyId);
}
