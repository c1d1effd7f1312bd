// The darkness of the mine over one player's view: it grows with the depth of the player's Tarrow, and has a
// hole around each lamp. In deep darkness all sounds echo.
#pragma once
#include "engine/ui/ColourRect.h"
#include "game/Listeners.h"
#include "systems/data/Data.h"

class CameraBase;
class Tarrow;

class Vignette : public ColourRect, public LossListener {
    NODE(Vignette, ColourRect)
public:
    static constexpr double DEFAULT_MAX_ALPHA = 0.7; // in stronger darkness sounds have an echo

    Weak<Node2D> target; // the darkness is hidden until this lies deep enough; the first hole is around it
    double strengthStartY = 500, strengthEndY = 1100;
    bool modulateOnPlayerY = true; // false: the camera's depth counts, not that of the Tarrows

    void init(Tarrow* tarrow);
    void setTarget(Node2D* node, double fullStrengthAt = 1100, double startAt = 500);
    void processOnlyForTarget() { onlyTarget = true; } // leaves out the holes of other players
    void forceShow() { forced = Forced::Shown; }
    void foreceHide() { // hides the darkness, unless `forceShow` was called
        if (forced == Forced::No) forced = Forced::Hidden;
    }
    void stop();
    void onGameLost() override;
    double darkness() const { return alpha; }
    bool echoes() const { return isVisible() && alpha > DEFAULT_MAX_ALPHA; }

    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;

private:
    void setStart(double y) { strengthStartY = y; }
    void setEnd(double y) { strengthEndY = y; }
    void onMineMeasured();
    void onGameOver(std::string result);
    enum class Forced : uint8_t { No, Hidden, Shown };
    static constexpr int MOST_HOLES = 9; // eight players and the target

    static bool isDarknessMode();
    bool isWanted() const;
    CameraBase* camera() const;
    double depthOf(const Node2D& node) const;
    double calculateTargetLerpOffset(const Node2D& node) const;
    Colour calcOffsetAndStrength(const Node2D& node, double depth) const;
    void findHoles(double ownDepth);
    void cutOutLights();
    void setDarkness(double darkness);
    static void updateEcho();
    void keepShown();

    Weak<Tarrow> related; // the Tarrow of the view's player
    Forced forced = Forced::No;
    bool onlyTarget = false;
    double alpha = 0;
    std::vector<Colour> holes; // red, green: offset from the middle, as shares of the view; blue: size
};
