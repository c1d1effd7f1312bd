#include "content/tutorials/Tutorial.h"
#include "content/tarrow/Tarrow.h"
#include "content/tutorials/TutorialManager.h"
#include "engine/core/Text.h"
#include "engine/render/View.h"
#include "engine/scene/Tween.h"
#include "engine/ui/Label.h"
#include "engine/ui/Translations.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/RunStage.h"
#include "game/stage/Stage.h"
#include "systems/audio/Audio.h"
#include "systems/input/InputProcessor.h"
#include "systems/logger/Logger.h"
#include "systems/network/Network.h"
#include "systems/options/Options.h"
#include "systems/style/Style.h"

REGISTER(Tutorial, c) {
    c.field("isFullscreen", &Tutorial::isFullscreen)
        .field("showOnSummaryPopup", &Tutorial::showOnSummaryPopup)
        .field("triggerDuringWave", &Tutorial::triggerDuringWave)
        .field("summaryCategory", &Tutorial::summaryCategory)
        .field("moveOutAfter", &Tutorial::moveOutAfter)
        .field("moveInDelay", &Tutorial::moveInDelay)
        .field("listeningDelay", &Tutorial::listeningDelay)
        .field("minTimeToWave", &Tutorial::minTimeToWave);
}

void Tutorial::onEnter() {
    join("pauseL");
    join("locale");
    Style->init(this);
    if (auto area = as<Control>(parent()))
        area->resized.connect(this, [this] { // the view's size changes when players join or leave
            if (isIn && !isOut) setPosition({position().x, shownHeight()});
        });
}

std::string Tutorial::teamId() const { return tarrow ? tarrow->teamId : "team1"; }

// ---- sliding in and out ----

double Tutorial::lowerEdge() const {
    auto area = as<Control>(parent());
    return area ? area->size().y : View::of(this).logicalSize().y;
}
// The lower edge of the view, relative to the TutorialManager, which moves up while a station's keys are
// shown.
double Tutorial::below() const {
    auto area = as<TutorialManager>(parent());
    return lowerEdge() - (area ? area->position().y : 0);
}

double Tutorial::shownHeight() const { return (lowerEdge() - size().y) * (isFullscreen ? 0.5 : 1); }

Tween& Tutorial::slideTo(double y, Way way, double delay) {
    if (sliding) sliding->kill();
    sliding = &tween();
    return sliding->feed(position().y, y, moveTime, [this](double now) { setPosition({position().x, now}); })
        .ease(Easing::Cubic, way)
        .delay(delay)
        .withIt();
}

void Tutorial::moveIn() {
    if (isIn || isOut) return;
    beforeMoveIn();
    isIn = true;
    setAlign(isFullscreen ? Align::Centre : Align::End, Align::Begin);
    setPosition({position().x, below()});
    // If the hint moves in after a delay, it is hidden until then: otherwise a change of the view's size
    // could show it too early.
    if (moveInDelay <= 0) show();
    slideTo(shownHeight(), Way::Out, moveInDelay)
        .call([this] { show(); })
        .delay(moveInDelay)
        .withIt()
        .call([] { Audio->sound("gui_tutorial_in"); })
        .delay(moveInDelay + moveTime * 0.65)
        .withIt()
        .call([this] { onMovedIn(); })
        .delay(moveInDelay + moveTime);
    if (isFullscreen) haltGame(true);
}

void Tutorial::moveOut() {
    if (std::exchange(isOut, true)) return;
    Data->unlistenAll(this);
    slideTo(below(), Way::In).call([this] { free(); }).delay(moveTime + 0.2);
    if (isFullscreen) haltGame(false);
    if (popupInput) popupInput->desintegrate();
    onMoveOut();
}

void Tutorial::standAside(bool aside) {
    if (std::exchange(isAside, aside) == aside) return;
    if (aside) wasVisible = isVisible(); // false if it has not slid in yet
    setVisible(!aside && wasVisible);
    pauseChanged();
}

// On a shared screen a full-screen hint covers all views and takes all keys, so the game pauses for
// everybody.
void Tutorial::haltGame(bool halt) {
    if (Network->multiplayerMode == OFFLINE_SPLITSCREEN)
        halt ? GameWorld->pause(true) : GameWorld->unpause();
    else if (Level->stage)
        halt ? Level->stage->pause() : Level->stage->unpause();
    if (!halt || !tarrow || !Options->useGamepad(tarrow->deviceId)) GameWorld->setShowMouse(halt);
}

// A full-screen hint has caused the pause itself, so it goes on sliding in. Others stop, and are hidden until
// they go on: half a hint would lie under the keys of the seat, which pauses a single player's game.
void Tutorial::pauseChanged() {
    if (isFullscreen || !sliding || sliding->isOver()) return;
    bool waits = GameWorld->paused || isAside;
    waits ? sliding->pause() : sliding->resume();
    setOpacity(!waits);
}

// ---- the text of the hint ----

void Tutorial::splitTutorialText(const std::string& textId, const std::string& label1,
                                 const std::string& label2) {
    splitTexts[textId] = {label1, label2};
    showSplitText(textId);
}
void Tutorial::onLocaleChanged() {
    for (auto& [textId, labels] : splitTexts) showSplitText(textId);
}

void Tutorial::showSplitText(const std::string& textId) {
    std::string text = translated(textId);
    size_t bar = text.find('|');
    if (bar == text.npos || text.find('|', bar + 1) != text.npos)
        return Logger->error("tutorial string is not formatted as expected", name() + ".splitTutorialText",
                             text);
    auto show = [this](std::string_view label, std::string part) {
        auto shown = descendant<Label>(label);
        if (!shown) return;
        shown->setTranslates(false);
        shown->setText(std::move(part));
    };
    auto& [label1, label2] = splitTexts.at(textId);
    show(label1, text.substr(0, bar));
    show(label2, text.substr(bar + 1));
}
