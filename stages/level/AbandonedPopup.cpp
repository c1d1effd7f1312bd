#include "stages/level/AbandonedPopup.h"
#include "content/shared/Overlay.h"
#include "engine/ui/Label.h"
#include "game/stage/StageManager.h"
#include "systems/audio/Audio.h"
#include "systems/style/Style.h"

REGISTER(AbandonedPopup, c) {}

void AbandonedPopup::onBuilt() { labelTime = descendant<Label>("LabelTime"); }
void AbandonedPopup::onReady() {
    Style->init(this);
    hide();
}

void AbandonedPopup::fadeIn() {
    show();
    cooldown = 10.49; // half a second more, so that the first number also shows for a second
    done = false;
    tree().each<Overlay>("level_canvas_overlay", [](Overlay& overlay) { overlay.showOverlay(); });
    Audio->sound("gui_pause_start");
    Audio->muteSounds();
}
void AbandonedPopup::fadeOut() {
    if (!isVisible()) return;
    hide();
    done = true;
    tree().each<Overlay>("level_canvas_overlay", [](Overlay& overlay) { overlay.hideOverlay(); });
    Audio->sound("gui_pause_stop");
    Audio->unmuteSounds();
}

void AbandonedPopup::frame(double dt) {
    if (done) return;
    cooldown -= dt;
    std::string left = std::to_string(std::abs(std::lround(cooldown)));
    if (left != labelTime->text()) Audio->sound("alarm");
    labelTime->setText(left);
    if (cooldown > 0) return;
    done = true;
    StageManager->startStage("stages/title/title");
}
