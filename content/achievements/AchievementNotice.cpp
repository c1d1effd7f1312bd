/*
 * Queues each medal that the platform reports and shows them one by one. A single coroutine works
 * through the queue: it waits while the upgrade tree is open, lets show() fill and move the one
 * medal node, and counts down its time. A medal leaves the queue only after its full time, so one
 * that is cut short is shown again.
 */
#include "content/achievements/AchievementNotice.h"
#include "content/techtree/TechTreePopup.h"
#include "engine/core/Text.h"
#include "engine/scene/Tween.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/Level.h"
#include "systems/audio/Audio.h"
#include "systems/platform/Platform.h"
#include "systems/style/Style.h"
#include <cmath>

REGISTER(AchievementNotice, c) { c.field("pictures", &AchievementNotice::pictures); }

namespace {
constexpr double FALL_SECONDS = 0.45, STAY_SECONDS = 4, RISE_SECONDS = 0.35, PAUSE_SECONDS = 0.3;
constexpr double PICTURE_SCREEN_PIXELS = 96;
constexpr double SWING_RADIANS = 0.16, SWINGS_PER_SECOND = 1.3, SWING_DECAY_PER_SECOND = 1.1;
} // namespace

void AchievementNotice::onReady() {
    medal = child<Control>("Medal");
    Platform->medalEarned.connect(this, &AchievementNotice::add);
}
void AchievementNotice::add(const std::string& achievement) {
    waiting.push_back(achievement);
    // While the coroutine runs, a new medal is only queued. A second coroutine would fight over
    // the same node.
    if (!std::exchange(isShowing, true)) showAll();
}

// Medals come when ore is brought home, which is when players open the upgrade tree. There a medal would cover
// the first upgrades, so it waits, and one that is cut short comes again.
static bool isTreeOpen() {
    bool isOpen = false;
    tree().each<TechTreePopup>("techtree", [&](auto&) { isOpen = true; });
    return isOpen;
}
Task AchievementNotice::showAll() {
    while (!waiting.empty()) {
        while (isTreeOpen()) co_await seconds(STEP);
        show(waiting.front());
        double left = FALL_SECONDS + STAY_SECONDS + RISE_SECONDS + PAUSE_SECONDS;
        for (; left > 0 && !isTreeOpen(); left -= STEP) co_await seconds(STEP);
        // Time is left only if the tree was opened too early. Then the medal is hidden but stays
        // at the front of the queue.
        left > 0 ? medal->hide() : waiting.pop_front();
    }
    isShowing = false;
}

void AchievementNotice::show(const std::string& achievement) {
    auto picture = medal->descendant<Picture>("Picture");
    auto texture = Texture::load(pictures.get(achievement).text());
    picture->setPicture(texture);
    // Only whole steps keep the pixels even: a picture 32 wide is shown three times as large, one
    // of 40 twice, and one wider than 96 at its own size.
    picture->setZoom(std::max(1.0, std::floor(PICTURE_SCREEN_PIXELS / texture->size().x)));
    std::string name = "achievement." + lowerCase(achievement);
    medal->descendant<Label>("Name")->setText(name);
    medal->descendant<Label>("How")->setText(name + ".how");
    Style->init(this);
    Audio->sound("achievement");
    medal->setAlign(Level->mode ? Control::Align::Begin : Control::Align::Centre, Control::Align::Begin);
    medal->show();
    double above = -medal->size().y - 20;
    medal->setPosition({medal->position().x, above});
    // After a cut the old movement may still be running, and its end would hide the new medal.
    if (moving) moving->kill();
    moving = &medal->tween()
                  .to(medal, "position:y", 0.0, FALL_SECONDS)
                  .ease(Easing::Back, Way::Out)
                  .wait(STAY_SECONDS)
                  .to(medal, "position:y", above, RISE_SECONDS)
                  .ease(Easing::Cubic, Way::In)
                  .call([this] { medal->hide(); });
    // The swing starts upright and fades: the widest angle of 0.16 falls to about 0.05 after one
    // second and 0.002 after four.
    medal->tween().feed(0, STAY_SECONDS, STAY_SECONDS, [this](double time) {
        medal->setRotation(SWING_RADIANS * std::exp(-time * SWING_DECAY_PER_SECOND) *
                           std::sin(time * SWINGS_PER_SECOND * 2 * PI));
    });
}
