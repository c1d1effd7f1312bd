// The screen of a stage that shows the game world: one player's view over all of it, or those of all local
// players side by side, in two rows if there are more than two. Views are added and removed with the local
// Tarrows.
//
//   Level->viewports->addElement(tarrow);                      // adds it to the world that all views show
//   Level->viewports->getPlayerCam("player1");
//   Level->viewports->hideForAllLocalPlayersExcept({tarrow}, aimLine);
#pragma once
#include "engine/ui/LineBox.h"
#include <map>

class CameraBase;
class Tarrow;
class ViewportContainer;
class WorldViewport;

class Viewports : public ColumnBox {
    NODE(Viewports, ColumnBox)
public:
    std::string cameraScene;                 // the scene of each view's camera
    bool isShared = false;                   // true: one view for all players of this machine
    void init();                             // call this once the local Tarrows exist
    void setMerged(bool merged);             // shows one view instead of several, until players part again
    void showPlace(Vec2 place, double zoom); // shows a place until the first Tarrow exists

    // ---- the world, which hangs below the first view; all views show it ----
    WorldViewport* originalViewport = nullptr;
    void addElement(Node* node);
    void addMonster(Node* node);

    // ---- views of players; nullptr if the player has no view on this machine ----
    ViewportContainer* getViewportContainerForPlayerID(std::string_view playerId) const;
    ViewportContainer* getViewportContainer(const Tarrow* tarrow) const;
    CameraBase* getPlayerCam(std::string_view playerId) const;
    void hideForAllLocalPlayersExcept(const std::vector<Tarrow*>& tarrows, Node2D* item) const;
    void showForLocalTarrow(const Tarrow* tarrow, Node2D* item) const;
    void startTeleportAnimation(const Tarrow* tarrow, double time, Vec2 from, Vec2 to,
                                double cameraDelay = 0);
    void abortTeleportAnimation(const Tarrow* tarrow);

    // ---- visibility ----
    void hideViewportsContent(); // covers the views until each has its Tarrow
    void showAllViewports();
    void hideAllViewportsExcept(std::string_view playerId);
    void singleScreen();
    void splitScreen(bool showGlow = true);
    void fromMergedToSplitInstant();

    // Tells the host how large the players' views are, as it sends clients only the positions of drops in
    // view.
    void updateAndNetworkViewportSizes(std::optional<Vec2> zoom = {});

    void onBuilt() override;
    void onReady() override;
    void onLeave() override;

private:
    void onLocalTarrowRegistered();
    void onLocalTarrowUnregistered(Tarrow* tarrow);
    void onLocalTarrowReplaced(Tarrow* tarrow);
    void ensureViewportForAllPlayers();
    void fillRows();
    void bind(Tarrow* tarrow, bool anew = false);
    void chooseLayout();
    void reportSizesSoon();
    std::vector<Tarrow*> watched() const; // all local Tarrows with a view

    bool isMerged = false;
    RowBox *top = nullptr, *bottom = nullptr;
    ViewportContainer* first = nullptr; // never removed
    std::map<std::string, ViewportContainer*, std::less<>> views;
};
