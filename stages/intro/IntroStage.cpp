#include "stages/intro/IntroStage.h"
#include "engine/audio/SoundPlayer.h"
#include "engine/scene/Node2D.h"
#include "engine/scene/Timeline.h"
#include "systems/build-customization/BuildCustomization.h"
#include "systems/deprecatedtween/DeprecatedTween.h"

REGISTER(IntroStage, c) { c.operation("end_animation", &IntroStage::end_animation); }

void IntroStage::onBuilt() {
    publisherLogo = descendant<Node2D>("PublisherLogo");
    portingSplash = descendant<Node2D>("PortingSplash");
    logoAnimation = descendant<Timeline>("LogoAnimation");
    tween = child<DeprecatedTween>();
}

void IntroStage::beforeStart() {
    fadeInTime = 0;
    fadeOutTime = 0.2;
    publisherLogo->setTint(Colour::CLEAR);
}

void IntroStage::start() {
    if (!BuildCustomization->has_feature("porting_credits_splashscreen")) {
        descendant<SoundPlayer>("LogoSound")->play();
        return logoAnimation->play("logo");
    }
    publisherLogo->hide();
    portingSplash->show();
    portingSplash->setTint(Colour::CLEAR);
    logoAnimation->free();
    descendant("LogoSound")->free();
    appear(portingSplash, 2.5);
}
void IntroStage::end_animation() { appear(publisherLogo, 1.5); }

void IntroStage::appear(Node2D* picture, double secondsUntilEnd) {
    tween->interpolate_property(picture, "tint:a", 0.0, 1.0, 0.2);
    for (auto channel : {"tint:r", "tint:g", "tint:b"})
        tween->interpolate_property(picture, channel, 0.0, 1.0, 0.2, Easing::Linear, Way::InOut, 0.2);
    tween->interpolate_callback(this, secondsUntilEnd, [this] { finishStage(); });
    tween->start();
}
