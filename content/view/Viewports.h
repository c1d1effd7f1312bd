// The screen of a stage that shows the game world: one player's view over all of it, or those of all local
// players side by side in two rows. It follows the local Tarrows as they come and go.
//
//   Level->viewports->addElement(tarrow);                      // into the world that all views show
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
    std::string camera_scene;                // each view has one of these
    bool isShared = false;                   // one view for all players of this machine
    void init();                             // once the local Tarrows are there
    void showPlace(Vec2 place, double zoom); // until the first of them comes

    // ---- the world: it hangs below the first view, and all show it ----
    WorldViewport* originalViewport = nullptr;
    void addElement(Node* node);
    void addMonster(Node* node);

    // ---- views by player; none if that player has none here ----
    ViewportContainer* getViewportContainerForPlayerID(std::string_view playerId) const;
    ViewportContainer* getViewportContainer(const Tarrow* tarrow) const;
    CameraBase* getPlayerCam(std::string_view playerId) const;
    void hideForAllLocalPlayersExcept(const std::vector<Tarrow*>& tarrows, Node2D* item) const;
    void showForLocalTarrow(const Tarrow* tarrow, Node2D* item) const;
    void startTeleportAnimation(const Tarrow* tarrow, double time, Vec2 from, Vec2 to,
                                double cameraDelay = 0);
    void abortTeleportAnimation(const Tarrow* tarrow);

    // ---- what of them shows ----
    void hideViewportsContent(); // behind their curtains, until each has its Tarrow
    void showAllViewports();
    void hideAllViewportsExcept(std::string_view playerId);
    void singleScreen();
    void splitScreen(bool showGlow = true);
    void fromMergedToSplitInstant();

    // A client tells the host how much of the world its players see: drops in there are kept in step.
    void update_and_network_viewport_sizes(std::optional<Vec2> zoom = {});

    void onBuilt() override;
    void onReady() override;
    void onLeave() override;

private:
    void on_local_tarrow_registered();
    void on_local_tarrow_unregistered(Tarrow* tarrow);
    void on_local_tarrow_replaced(Tarrow* tarrow);
    void ensure_viewport_for_all_players();
    void fillRows();
    void bind(Tarrow* tarrow, bool anew = false);
    void chooseLayout();
    void reportSizesSoon();
    std::vector<Tarrow*> watched() const; // each has a view
    ViewportContainer* getBiggestViewport() const;

    RowBox *top = nullptr, *bottom = nullptr;
    ViewportContainer* first = nullptr; // is never removed
    std::map<std::string, ViewportContainer*, std::less<>> views;
};
