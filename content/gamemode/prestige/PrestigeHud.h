// The score in five fat digits, and below them what each wave pays: base times factor. After a wave the score
// is wiped, the gain appears with a jolt, and the digits count up.
#pragma once
#include "content/hud/HudElement.h"

class SoundPlayer;

class PrestigeHud : public HudElement {
    NODE(PrestigeHud, HudElement)
public:
    void init() override;
    void onBuilt() override;
    void draw(Canvas& canvas) const override;

    struct Number { // as shown in the HUD
        std::string text;
        double size = 1;
    };
    Number score{"00000"}, base{"1"}, multiplier{"1"};

private:
    void setScore(int64_t now, int64_t before);
    void setBase(int64_t now, Value before);
    void setMultiplier(int64_t now, Value before);
    void updateToNewScore(int64_t gain, int64_t from, int64_t to);
    void pulse(Number& number, double from, double time);
    void pingLabel(Number& number, double magnitude);
    void ring(SoundPlayer* sound); // plays only once, even if several players of the team sit at this machine

    int64_t shown = 0; // the score at the end of the running animation
    Weak<Tween> showing;
    SoundPlayer *kaching = nullptr, *ping = nullptr;
};
