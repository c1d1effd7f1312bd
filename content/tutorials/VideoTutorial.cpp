#include "content/tutorials/VideoTutorial.h"
#include "content/tutorials/Film.h"
#include "engine/ui/Button.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/RunStage.h"
#include "game/stage/Stage.h"
#include "systems/audio/Audio.h"
#include "systems/input/InputSystem.h"
#include "systems/input/PopupInput.h"

REGISTER(VideoTutorial, c) {}

static constexpr int PAGES = 3;

void VideoTutorial::onReady() {
    trigger();
    for (int page = 1; page <= PAGES; ++page) {
        auto film = descendant<Film>("VideoPlayer" + std::to_string(page));
        film->play(), film->pause();
        descendant<Control>("Text" + std::to_string(page))->setVisible(page == 1);
    }
    descendant<Button>("Button")->pressed.connect(this, &VideoTutorial::leaf, 1);
    descendant<Button>("BackButton")->pressed.connect(this, &VideoTutorial::leaf, -1);
    descendant<Button>("BackButton")->setDisabled(true);
    if (GameWorld->isSplitScreen()) setScale({0.95, 0.95});
}

// A menu that was opened meanwhile has the keys until it is closed.
void VideoTutorial::onMovedIn() {
    RunStage* around = Level->stage;
    if (!around || !around->pauseMenuOpen) return createInputAndStart();
    around->pauseMenuOpenChanged.connect(this, [this, around] {
        if (!isOut && !popupInput && !around->pauseMenuOpen) createInputAndStart();
    });
}

void VideoTutorial::createInputAndStart() {
    auto next = descendant<Button>("Button");
    InputSystem->grabFocus(next);
    auto keys = make<PopupInput>();
    keys->popup = this;
    keys->canClose = false;
    keys->blockAllKeys = keys->globalInput = keys->blockStickMove = true;
    keys->focusControlOnLeaf = next;
    keys->integrate(Level->stage);
    popupInput = keys;
    updatePlayers();
}

void VideoTutorial::leaf(int pages) {
    int next = stage + pages;
    Audio->sound(next < 1 ? "gui_err" : "gui_select");
    if (next > PAGES) return confirm();
    if (next < 1) return;
    stage = next;
    updatePlayers();
}

void VideoTutorial::updatePlayers() {
    for (int page = 1; page <= PAGES; ++page) {
        auto film = descendant<Film>("VideoPlayer" + std::to_string(page));
        page == stage ? film->play() : film->pause();
    }
    descendant<Control>("Text" + std::to_string(stage))->show();
    descendant<Button>("BackButton")->setDisabled(stage == 1);
}

void VideoTutorial::showAllVideos() {
    for (int page = 1; page <= PAGES; ++page) {
        descendant<Film>("VideoPlayer" + std::to_string(page))->play();
        descendant<Control>("Text" + std::to_string(page))->show();
    }
    for (auto part : {"HSeparator", "Controls", "TitleLabel"}) descendant<Control>(part)->hide();
}
