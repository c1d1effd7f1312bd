#include "content/achievements/AchievementNotice.h"
#include "engine/core/Text.h"
#include "engine/scene/Tween.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "systems/audio/Audio.h"
#include "systems/platform/Platform.h"
#include "systems/style/Style.h"
#include <cmath>

REGISTER(AchievementNotice, c) { c.field("pictures", &AchievementNotice::pictures); }

namespace {
constexpr double FALL = 0.45, STAY = 4, RISE = 0.35, PAUSE = 0.3; // seconds
constexpr double PICTURE_SIZE = 96;                               // of the screen; whole pixels alone
constexpr double SWING = 0.16, SWINGS = 1.3, CALM = 1.1;          // radians, a second, how soon it rests
} // namespace

void AchievementNotice::onReady() {
    medal = child<Control>("Medal");
    Platform->medal_earned.connect(this, &AchievementNotice::add);
}
void AchievementNotice::add(const std::string& achievement) {
    waiting.push_back(achievement);
    if (!std::exchange(isShowing, true)) showAll();
}
Task AchievementNotice::showAll() {
    while (!waiting.empty()) {
        show(waiting.front());
        waiting.pop_front();
        co_await seconds(FALL + STAY + RISE + PAUSE);
    }
    isShowing = false;
}

void AchievementNotice::show(const std::string& achievement) {
    auto picture = medal->descendant<Picture>("Picture");
    auto texture = Texture::load(pictures.get(achievement).text());
    picture->setPicture(texture);
    picture->setZoom(std::max(1.0, std::floor(PICTURE_SIZE / texture->size().x)));
    std::string name = "achievement." + lowerCase(achievement);
    medal->descendant<Label>("Name")->setText(name);
    medal->descendant<Label>("How")->setText(name + ".how");
    Style->init(this);
    Audio->sound("achievement");
    medal->show();
    double above = -medal->size().y - 20;
    medal->setPosition({medal->position().x, above});
    medal->tween()
        .to(medal, "position:y", 0.0, FALL)
        .ease(Easing::Back, Way::Out)
        .wait(STAY)
        .to(medal, "position:y", above, RISE)
        .ease(Easing::Cubic, Way::In)
        .call([this] { medal->hide(); });
    medal->tween().feed(0, STAY, STAY, [this](double time) {
        medal->setRotation(SWING * std::exp(-time * CALM) * std::sin(time * SWINGS * 2 * PI));
    });
}
