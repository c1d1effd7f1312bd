// The black sheet between two stages, as it looks on the screen.
#include "engine/render/View.h"
#include "game/Services.h"
#include "game/stage/StageManager.h"
#include "systems/options/Options.h"
#include "tests/render/Pictures.h"

namespace {
struct Screen : Drawing {
    Screen() : Drawing({640, 360}) {
        makeServices(*this);
        Options->onlineMultiplayerDecided = true;
        StageManager->startStage("stages/title/title");
        frames(180);
    }
    void frames(int count) {
        while (count-- > 0) frame(STEP);
    }
    double light() {
        Image image = picture();
        double sum = 0;
        for (int y = 0; y < image.height(); y += 8)
            for (int x = 0; x < image.width(); x += 8) sum += image.pixel(x, y).r + image.pixel(x, y).b;
        return sum;
    }
};
} // namespace

TEST_CASE("a stage goes dark before the next one comes") {
    Screen screen;
    double before = screen.light();
    StageManager->startStage("stages/title/title");
    screen.frames(11); // of the twelve frames for which the old stage fades out
    CHECK(screen.light() < 0.3 * before);
}
