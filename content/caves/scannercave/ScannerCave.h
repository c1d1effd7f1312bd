// An eye on a mast between two cold stoves. It rises once players have put iron into one stove and water into
// the other. When a player takes the eye, all players see further into the rock.
#pragma once
#include "content/caves/FindCave.h"
#include <array>

class AnimatedSprite;
class ResourceGrabber;

class ScannerCave : public FindCave {
    NODE(ScannerCave, FindCave)
public:
    bool activated = false; // the eye has risen and may be taken
    bool canUse(Tarrow*, int) const override { return hasFind && activated; }
    void keep(SaveRecord& save) override;
    void onBuilt() override;

protected:
    void take(Tarrow& tarrow) override;
    void showState() override;

private:
    struct Stove {
        ResourceGrabber* grabber;
        AnimatedSprite* sprite;
        bool burns = false;
    };
    uint8_t grabs() const;
    void fed(int side);
    void playGrabResourceAnimations(int side);
    void risen();

    std::array<Stove, 2> stoves;
    AnimatedSprite* mast = nullptr;
};
