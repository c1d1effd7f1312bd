/*
 * Leads the reader through three film pages and confirms the hint at the end. onReady prepares
 * page one, and onMovedIn waits for an open pause menu to close before createInputAndStart halts
 * the game and takes the keys. From then on both buttons call leaf, which changes `stage`, and
 * updatePlayers brings films, texts and buttons in line with it. In split screen, signs for the
 * other kind of device are added once, while the page is being prepared.
 */
#include "content/tutorials/VideoTutorial.h"
#include "content/tarrow/Tarrow.h"
#include "content/tutorials/Film.h"
#include "engine/ui/Button.h"
#include "engine/ui/LineBox.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/RunStage.h"
#include "game/Tarrows.h"
#include "game/stage/Stage.h"
#include "systems/audio/Audio.h"
#include "systems/input/InputSystem.h"
#include "systems/input/PopupInput.h"
#include "systems/options/TarrowInputSettings.h"
#include "systems/style/Style.h"

REGISTER(VideoTutorial, c) {}

namespace {
constexpr int PAGES = 3;

// Keeps texts as narrow as the film above them, by breaking lines.
void keepNarrow(Node* line) {
    for (auto& child : line->children()) {
        auto label = as<Label>(child.get());
        if (as<LineBox>(child.get())) keepNarrow(child.get());
        // In a row just the last child may wrap, so what stands before it keeps its width.
        if (!label || (as<RowBox>(line) && child != line->children().back())) continue;
        label->setWraps(true);
        label->setAlign(Control::Align::Fill, Control::Align::Centre);
        label->setExpand({1, 0});
    }
}
} // namespace

// The introduction covers all views, and shows the keys of the player for whom it is.
void VideoTutorial::onEnter() {
    // Set before the base class enters, so that code run there already finds this player's device.
    if (tarrow) deviceId = tarrow->deviceId;
    Super::onEnter();
}
void VideoTutorial::onReady() {
    trigger();
    for (auto& page : descendant("Pages")->children()) keepNarrow(page.get());
    for (int page = 1; page <= PAGES; ++page) {
        auto film = descendant<Film>("VideoPlayer" + std::to_string(page));
        // The films stand still until updatePlayers starts the one on the present page.
        film->play(), film->pause();
        textOf(page)->setOpacity(page == 1); // hidden texts keep their places
    }
    descendant<Button>("Button")->pressed.connect(this, &VideoTutorial::leaf, 1);
    descendant<Button>("BackButton")->pressed.connect(this, &VideoTutorial::leaf, -1);
    allowBack(false);
    join("gamepadListeners");
    // Called by hand once, as "Aim" needs its text before the device changes for the first time.
    onInputMethodChanged();
    if (!GameWorld->isSplitScreen()) return;
    setScale({0.95, 0.95});
    showOtherKeys();
}

// Adds signs just where a concerned player at this machine uses the other kind of device. A hint
// that belongs to a Tarrow concerns those with the same techId, other hints the whole team.
void VideoTutorial::showOtherKeys() {
    bool withPad = Options->useGamepad(deviceId);
    auto needs = [&](Tarrow* other) { // a lesson about a weapon is for the whole team
        bool isConcerned = as<Tarrow>(tutorialParent.get()) ? other->techId == tarrow->techId
                                                            : other->teamId == tarrow->teamId;
        return isConcerned && Options->useGamepad(other->deviceId) != withPad;
    };
    // `tarrow` is tested first because `needs` dereferences it.
    if (!tarrow || std::ranges::none_of(Tarrows->local.getAll(), needs)) return;
    std::vector<Action*> signs;
    // A lambda can't name itself, so it gets itself as an argument to walk down the tree.
    auto collect = [&](auto& collect, Node& from) -> void {
        if (auto sign = as<Action>(&from)) signs.push_back(sign);
        for (auto& child : from.children()) collect(collect, *child);
    };
    collect(collect, *this);
    for (Action* sign : signs) sign->addAlternative(withPad ? "keyboard" : "gamepad");
    if (auto aim = descendant<Label>("Aim")) {
        auto other = make<Label>();
        // Both flags are the reverse of those in onInputMethodChanged, which gives the text for
        // the other device.
        other->setText(Options->getInputSettingsForTarrow(*tarrow, withPad)->aimText(!withPad));
        other->setLook("font", aim->look("font"));
        aim->parent()->addAfter(aim, other);
        Style->init(other);
    }
}

void VideoTutorial::onInputMethodChanged() {
    bool withPad = Options->useGamepad(deviceId);
    auto aim = descendant<Label>("Aim");
    if (aim && tarrow) aim->setText(Options->getInputSettingsForTarrow(*tarrow, !withPad)->aimText(withPad));
}

Control* VideoTutorial::textOf(int page) const { return descendant<Control>("Text" + std::to_string(page)); }

// If a menu is open, it keeps the keys until it is closed.
void VideoTutorial::onMovedIn() {
    RunStage* around = Level->stage;
    if (!around || !around->pauseMenuOpen) return createInputAndStart();
    // The connection outlasts the first closing of the menu. The tests keep a later change from
    // creating a second input, or one for a hint that has already left.
    around->pauseMenuOpenChanged.connect(this, [this, around] {
        if (!isOut && !popupInput && !around->pauseMenuOpen) createInputAndStart();
    });
}

void VideoTutorial::createInputAndStart() {
    haltGame(true); // a menu that was closed in the meantime may have ended the pause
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

// Several players may press at once: that turns one page.
void VideoTutorial::leaf(int pages) {
    constexpr double TURNING_SECONDS = 0.3;
    if (isTurning) return;
    isTurning = GameWorld->isSplitScreen();
    after(TURNING_SECONDS, [this] { isTurning = false; });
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
    // Texts of pages already seen aren't hidden again.
    textOf(stage)->setOpacity(1);
    descendant<Button>("Button")->setText(stage < PAGES ? "tutorials.next" : "message.ok");
    allowBack(stage > 1);
}
// On the first page the button can't take the focus either: players who steer to the left would be stuck on
// it.
void VideoTutorial::allowBack(bool allow) {
    auto back = descendant<Button>("BackButton");
    back->setDisabled(!allow);
    back->focusable = allow;
    // Whoever leafs back to page 1 has the focus on the button that is now disabled, so it passes
    // to the other one.
    if (!allow && back->hasFocus()) InputSystem->grabFocus(descendant<Button>("Button"));
}

// Must run after onReady, which would pause the films and hide the texts of the later pages again.
void VideoTutorial::showAllVideos() {
    for (int page = 1; page <= PAGES; ++page) {
        descendant<Film>("VideoPlayer" + std::to_string(page))->play();
        textOf(page)->setOpacity(1);
    }
    for (auto part : {"HSeparator", "Controls", "TitleLabel"}) descendant<Control>(part)->hide();
}
