// A TarrowTrial whose prepared flight also contains key presses.
#include "content/tarrow/TarrowTrial.h"
#include "content/tarrow/tarrow2/Tarrow2.h"
#include "systems/options/TarrowInputSettings.h"

class Tarrow2Trial : public TarrowTrial {
    NODE(Tarrow2Trial, TarrowTrial)
protected:
    void steer(Tarrow& tarrow, const List& leg) override {
        Super::steer(tarrow, leg);
        auto& shooter = static_cast<Tarrow2&>(tarrow);
        if (tarrow.inputSettings->useMouse) // without a mouse the Tarrow aims where it flies
            tarrow.inputSettings =
                std::make_shared<TarrowInputSettings>(TarrowInputSettings::standard("tarrow2", false));
        // A key is pressed only if leg[0] differs from that of the last leg with a key, so
        // repeated calls with the same leg press it once. With leg[0] at 1.5, the first call
        // stores 1.5 and goes on, and the second finds 1.5 and returns. Legs with fewer than four
        // entries leave pressedAt alone.
        if (leg.size() < 4 || std::exchange(pressedAt, leg[0].real()) == leg[0].real()) return;
        std::string key = leg[3].text();
        if (key == "ball") shooter.ballHit();
        if (key == "act") shooter.collectHit();
        if (key == "collect") shooter.collectHold();
        if (key == "release") shooter.collectRelease();
    }

private:
    double pressedAt = -1;
};
REGISTER(Tarrow2Trial, c) {}
