/*
 * Shows a logo animation or, if the build has the porting feature, a splash picture instead. Both
 * ways lead to appear(), which fades a picture in and ends the stage after a delay.
 */
#include "stages/intro/IntroStage.h"
#include "engine/audio/SoundPlayer.h"
#include "engine/scene/Node2D.h"
#include "engine/scene/Timeline.h"
#include "engine/scene/Tween.h"
#include "systems/build-customization/BuildCustomization.h"

REGISTER(IntroStage, c) { c.operation("end_animation", &IntroStage::endAnimation); }

void IntroStage::onBuilt() {
    publisherLogo = descendant<Node2D>("PublisherLogo");
    portingSplash = descendant<Node2D>("PortingSplash");
    logoAnimation = descendant<Timeline>("LogoAnimation");
}

void IntroStage::beforeStart() {
    fadeInTime = 0;
    fadeOutTime = 0.2;
    publisherLogo->setTint(Colour::CLEAR);
}

void IntroStage::start() {
    if (!BuildCustomization->hasFeature("porting_credits_splashscreen")) {
        descendant<SoundPlayer>("LogoSound")->play();
        return logoAnimation->play("logo");
    }
    publisherLogo->hide();
    portingSplash->show();
    portingSplash->setTint(Colour::CLEAR);
    // The splash replaces the logo, so logoAnimation must not be used from here on.
    logoAnimation->free();
    descendant("LogoSound")->free();
    appear(portingSplash, 2.5);
}
void IntroStage::endAnimation() { appear(publisherLogo, 1.5); }

void IntroStage::appear(Node2D* picture, double secondsUntilEnd) {
    tween().to(picture, "tint", Colour::BLACK, 0.2).to(picture, "tint", Colour::WHITE, 0.2);
    // The delay counts from the call and includes the fade of 0.4 seconds: 1.5 leaves 1.1 at full
    // colour.
    after(secondsUntilEnd, [this] { finishStage(); });
}
