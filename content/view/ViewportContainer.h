// The view of one local player: the shared world through the player's own camera, with the player's interface
// in front.
#pragma once
#include "engine/render/View.h"
#include "engine/ui/Control.h"
#include "game/Listeners.h"
#include "systems/Const.h"
#include "systems/data/Data.h"

class CameraBase;
class ColourRect;
class Picture;
class PlayerCanvas;
class Tarrow;
class TarrowCamera;
class Vignette;
class WorldCanvas;
class WorldViewport;

class ViewportContainer : public Control, public PauseListener {
    NODE(ViewportContainer, Control)
public:
    Weak<CameraBase> camera;
    WorldViewport* viewport = nullptr;
    Weak<Tarrow> tarrow;
    bool initialized = false; // true once `init` was called for the present player

    // Shows the world of the first view, for this Tarrow's player. Called again when the view gets another
    // player.
    void init(View* originalWorld, Tarrow* tarrow, const std::string& cameraScene);
    void showPlace(Vec2 place, double zoom, const std::string& cameraScene); // for a view without a player
    void swapCanvas(ViewportContainer* other); // exchanges the interfaces of two views
    void updateLayerBit();                     // call this after other players came or left

    CameraBase* getCam() const { return camera; }
    Vec2 getZoom() const;
    Vignette* getVignette() const { return vignette; }
    View* getUISubViewport() const { return uiViewport; }
    PlayerCanvas* getPlayerUICanvas() const;
    WorldCanvas* getPlayerWorldCanvas() const { return worldCanvas; }

    void display() { show(); }
    void conceal() { hide(); }
    void hideContent();
    void showBorder();
    void setBorderAlpha(double alpha);
    // A glow along an edge where the screen is split.
    void showGlow(const std::string& side = "bottom", double length = 1.6);

    // The camera flies from one place to another while a cover hides the rock between them.
    void startTeleportAnimation(double time, Vec2 from, Vec2 to, double cameraAnimationDelay = 0);
    void abortTeleportAnimation(); // possible only before the flight begins

    void mainWindowSizeChanged(); // updates the sizes of the world's and the interface's pictures
    static int calcTarrowLocalIdx(const Tarrow* tarrow);
    // Each player has a bit. Nodes with only that bit are visible only in that player's view.
    static int layerBitOf(const Tarrow* tarrow) {
        return Const::CANVAS_LAYER_BIT_FIRST_LOCAL_PLAYER + calcTarrowLocalIdx(tarrow);
    }
    static Vec2 calcOverrideResolution(Vec2 size) { return View::fittingSize(size, Const::BASE_RESOLUTION); }

    void onBuilt() override;
    void onEnter() override;
    void frame(double dt) override;
    void pauseChanged() override;

private:
    void putUpCamera(const std::string& cameraScene);
    void showColour();
    void addBackgrounds();
    void onTarrowTreeExited();
    void coverFlight(double seconds, bool down);

    Picture *worldPicture = nullptr, *uiPicture = nullptr;
    View* uiViewport = nullptr;
    WorldCanvas* worldCanvas = nullptr;
    Vignette* vignette = nullptr;
    ColourRect *curtain = nullptr, *splitGlow = nullptr;
    Control* border = nullptr;
    std::string shownColour; // colour of its frame
    Weak<Tween> glowTween, coverTween, camTween;
};
