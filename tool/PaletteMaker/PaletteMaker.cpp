/*
 * Previews a palette on a small stage that is put together from the choices in the lists. A choice
 * of a world, Kolv, gadget or Tarrow throws the stage away and runs rebuild, while a choice of a
 * palette only changes the style. frame watches the date of the palette's file and starts reload
 * when it changes. The toggles act on the present stage, so rebuild applies them again, and
 * physicsStep keeps the weapon supplied with input.
 */
#include "tool/PaletteMaker/PaletteMaker.h"
#include "content/kolv/Kolv.h"
#include "content/kolv/cellar/RelicMachine.h"
#include "content/weapons/PrimaryWeapon.h"
#include "engine/core/Text.h"
#include "engine/render/Camera.h"
#include "engine/render/Window.h"
#include "engine/scene/Scene.h"
#include "engine/ui/ItemList.h"
#include "engine/ui/Toggle.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/audio/Audio.h"
#include "systems/data/Kinds.h"
#include "systems/input/MoveCameraInput.h"
#include "systems/style/Style.h"
#include "tool/PaletteMaker/PaletteStage.h"

REGISTER(PaletteMaker, c) {}

namespace {
const std::string TEAM = "team1", PREFIX = "palette_", FIRST_PALETTE = "1_1";
constexpr double AIM_SECONDS = 1.2, NOTICE_SECONDS = 2, QUIET_DECIBELS = -60;
// List and beginning: "kolv" shows the folders in content/kolv whose names begin with "kolv".
constexpr std::pair<const char*, const char*> FOLDERS[] = {
    {"worlds", "world"}, {"kolv", "kolv"}, {"gadgets", ""}, {"tarrow", "tarrow"}};

const Files& files() { return Program::current->settings.files; }
} // namespace

// ---- the lists ----

void PaletteMaker::fillLists() {
    for (auto [kind, beginning] : FOLDERS) {
        auto list = descendant<ItemList>(kind);
        std::string folder = "content/" + std::string(kind);
        for (auto& name : files().game.list(folder)) {
            std::string id = lowerCase(name);
            // Worlds are listed without a record; the other kinds need a gadget or upgrade under
            // their lower-case folder name.
            bool isThing =
                Data->find(Data->gadgets, id) || Data->find(Data->upgrades, id) || kind == FOLDERS[0].first;
            if (id.starts_with(beginning) && isThing && files().game.isFolder(folder + "/" + name))
                list->addItem(name);
        }
    }
    auto palettes = descendant<ItemList>("palettes");
    // Only the part between the prefix and the first dot is listed: "palette_1_1.png" becomes
    // "1_1", the form that choosePalette expects.
    for (auto& name : files().made.list("art/" + Style->getPalettePath("")))
        if (name.starts_with(PREFIX) && name.ends_with(".png"))
            palettes->addItem(name.substr(PREFIX.size(), name.find('.') - PREFIX.size()));
}
std::string PaletteMaker::chosen(std::string_view list) const {
    auto texts = descendant<ItemList>(list)->chosenTexts();
    return texts.empty() ? "" : texts[0];
}

// ---- the world, built anew for each choice so that nothing of the last one stays ----

void PaletteMaker::rebuild() {
    // Level and Tarrows live on outside the stage, so they are cleared as well, before the new
    // stage registers its own world, Kolv and Tarrows.
    if (stage) stage->freeNow();
    Level->clear();
    Tarrows->clear();
    stage = makeScene<PaletteStage>("tool/PaletteMaker/TileDataPalette");
    add(stage.get()); // added last, as searches by name must find the controls first
    // The order matters: the Kolv takes its position from the world, worn gadgets are handed to
    // the Tarrows that exist by then, and the driller is left out if there is no world.
    stage->addWorld(chosen("worlds"));
    stage->addKolvOf(chosen("kolv"));
    stage->addTarrows(chosen("tarrow"));
    unlockGadgets();
    Data->apply(TEAM, ".monsters.wavepresent", true);
    Data->apply(TEAM, ".stunlaser.autonomy", true);
    GameWorld->addUpgrade("drill1", "player1");
    stage->addDriller();
    Style->init(stage);
    // The new nodes know nothing of the toggles, so their state is applied once more.
    showSwitches();
}
void PaletteMaker::unlockGadgets() const {
    for (auto& name : descendant<ItemList>("gadgets")->chosenTexts()) {
        std::string id = lowerCase(name);
        auto record = Data->find(Data->gadgets, id);
        // A worn gadget is added once for each Tarrow, with the player's id in front, such as
        // "player2." and the gadget's id. Others, and those without a record, are added once for
        // the team.
        if (!record || !isWorn(*record))
            GameWorld->addUpgrade(id, TEAM);
        else
            for (Tarrow* tarrow : Tarrows->all.tarrows)
                GameWorld->addUpgrade(tarrow->playerId + "." + id, TEAM);
    }
}
Kolv* PaletteMaker::kolv() { return Level->getKolv(TEAM); }

// ---- the palette ----

void PaletteMaker::choosePalette(const std::string& name) {
    paletteId = PREFIX + name;
    // An empty date tells frame that this file hasn't been seen yet, so it notes the date without
    // a reload.
    lastModifiedPalette = {};
    Style->setPalette(paletteId);
}
void PaletteMaker::frame(double dt) {
    // This stands before the early return below, so that the notice also disappears while the file
    // stays the same.
    descendant<Label>("Reloaded")->setVisible((noticeLeft -= dt) > 0);
    std::error_code missing; // the file is missing for a moment while it is written
    std::string path = "art/" + Style->getPalettePath(paletteId) + ".png";
    auto changed = std::filesystem::last_write_time(files().made.fullPath(path), missing);
    if (missing || changed == lastModifiedPalette) return;
    // exchange stores the new date and returns the old one. The first look returns the empty date
    // and does nothing more; when the file is saved again, the earlier date comes back and the
    // palette is reloaded.
    bool isNew = std::exchange(lastModifiedPalette, changed) != Time();
    if (isNew) reload();
}
// frame has already stored the new date, so the wait of one frame can't start a second reload for
// the same change. paletteId is read after the wait, so a palette chosen meanwhile is the one that
// is loaded.
Task PaletteMaker::reload() {
    co_await nextFrame();
    Style->setPalette(paletteId, true);
    noticeLeft = NOTICE_SECONDS;
}

// ---- the switches ----

void PaletteMaker::showSwitches() {
    auto isOn = [this](std::string_view name) { return descendant<Toggle>(name)->isOn(); };
    stage->child<Node2D>("Monsters")->setVisible(isOn("ShowMonsters"));
    stage->child<Node2D>("RelicSkull")->setVisible(isOn("FireRelic"));
    setCellar(isOn("CellarOn"));
}
void PaletteMaker::setCellar(bool on) const {
    // There may be no Kolv, or one without this machine; the toggle then does nothing.
    auto machine = kolv() ? kolv()->descendant<RelicMachine>("RelicActivation") : nullptr;
    if (!machine) return;
    machine->play(on ? "activate" : "none");
    if (!on) machine->child<AnimatedSprite>("SpinningRelic")->play("none");
}
void PaletteMaker::setWeaponFire(double newFire, double newSpecial) {
    fire = newFire, special = newSpecial;
    sinceAim = 0, aim = Vec2::DOWN;
    // The input is sent here at once because physicsStep returns early when both values are 0.
    // Without this, the weapon would never be told that firing has ended.
    if (kolv() && !kolv()->getWeapons().empty()) kolv()->getWeapons()[0]->inputs(aim, fire, special, {});
}
void PaletteMaker::physicsStep(double dt) {
    if ((fire == 0 && special == 0) || !kolv() || kolv()->getWeapons().empty()) return;
    sinceAim += dt;
    // The aim starts downwards and turns to the opposite direction every 1.2 seconds, so that the
    // weapon is seen in motion.
    if (sinceAim >= AIM_SECONDS) sinceAim = 0, aim = -aim;
    kolv()->getWeapons()[0]->inputs(aim, fire, special, {});
}

void PaletteMaker::onBuilt() {
    Super::onBuilt();
    fillLists();
    for (auto [kind, beginning] : FOLDERS)
        descendant<ItemList>(kind)->chosen.connect(this, [this](size_t) { rebuild(); });
    descendant<ItemList>("palettes")->chosen.connect(this, [this](size_t) {
        choosePalette(chosen("palettes"));
    });
    for (auto name : {"ShowMonsters", "CellarOn", "FireRelic"})
        descendant<Toggle>(name)->changed.connect(this, [this](bool) { showSwitches(); });
    // Both toggles set both values, so the one changed last decides: switching either of them off
    // stops the normal and the special fire.
    descendant<Toggle>("UseWeapon")->changed.connect(this, [this](bool on) { setWeaponFire(on, 0); });
    descendant<Toggle>("SpecialWeapon")->changed.connect(this, [this](bool on) { setWeaponFire(0, on); });
    press("FireRocket", [] { Data->changeByInt(TEAM + ".prestige.sentiron", 1); });
    onKey("f2", [this] {
        auto example = descendant<Control>("Example");
        example->setVisible(!example->isVisible());
    });
}
void PaletteMaker::onReady() {
    Super::onReady();
    constexpr int FRAMES_PER_SECOND = 60;
    Program::current->room<Window>().setFrameCap(FRAMES_PER_SECOND);
    Style->FOCUS_MODULATE = Colour::WHITE;
    Audio->setBusVolume("Master", QUIET_DECIBELS);
    // Chosen silently, as each signal would otherwise build the stage or set the palette before
    // all lists have a choice. The two calls below do this once. Each of these lists needs at
    // least one entry.
    for (auto name : {"worlds", "kolv", "tarrow", "palettes"})
        descendant<ItemList>(name)->item(0)->setOnSilently(true);
    choosePalette(FIRST_PALETTE);
    rebuild();
    auto keys = make<MoveCameraInput>();
    keys->camera = child<Camera>("Camera");
    keys->integrate(this);
}
