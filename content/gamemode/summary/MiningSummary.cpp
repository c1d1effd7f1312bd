/*
 * Replays on the screen how a mine was dug and exports the same events as a film. onReady fills
 * `film` with colours, pictures, the mine and its events; `cells` is the picture being shown, in
 * numbers of film.colours. On each frame play applies the events that are due and show copies the
 * cells into the texture. Saving runs in steps: the caption is written, drawn a moment later and
 * handed with a copy of the film to a worker thread. The worker reports back only through atomic
 * members, which report reads on each frame.
 */
#include "content/gamemode/summary/MiningSummary.h"
#include "engine/core/Text.h"
#include "engine/io/System.h"
#include "engine/render/Pixels.h"
#include "engine/render/View.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/Translations.h"
#include "game/Level.h"
#include "game/loadout/Loadout.h"
#include "game/stage/StageManager.h"
#include "gui/buttons/Press.h"
#include "gui/filedialog/FileDialog.h"
#include "systems/Const.h"
#include "systems/audio/Audio.h"
#include "systems/build-customization/BuildCustomization.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"
#include "systems/input/PopupInput.h"
#include "systems/platform/Platform.h"
#include "systems/style/Style.h"
#include <chrono>
#include <filesystem>

REGISTER(MiningSummary, c) {}

namespace {
constexpr double FIRST_STEP_SECONDS = 0.1;
constexpr int LONGEST_SIDE_PIXELS = 700; // of the mine on the screen
constexpr int FEWEST_CELLS = 40;         // a mine with shorter sides isn't enlarged any further
const Folder& playerFolder() { return Program::current->settings.files.player; }

// Loads a picture in the colours of this run's world.
Image styled(const std::string& path) {
    // Each pixel is looked up as an opaque colour and gets its own alpha back afterwards. Wholly
    // transparent pixels aren't looked up at all.
    Image image = pixelsOf(*Texture::load(path));
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x) {
            Colour index = image.pixel(x, y);
            if (index.a > 0) image.setPixel(x, y, Style->mapColor(index.withAlpha(1)).withAlpha(index.a));
        }
    return image;
}

// The mine that the map tool has saved last, or else the one for exhibitions.
std::optional<MapData> presetMine() {
    // The first file that can be read wins. If there is neither, the result is empty and the
    // summary has no mine to start from.
    for (std::string name : {"Generated", "Exhibition"})
        if (auto packed = Program::current->settings.files.game.readBytes("content/map/data/TileData" + name +
                                                                          MapData::FILE_ENDING))
            return MapData::unpack(*packed);
    return {};
}

std::tm localTime() {
    // localtime_r writes into our own variable, whereas std::localtime would share one buffer with
    // other callers.
    std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    return local;
}
std::string modeText() {
    const std::string& mode = Level->loadout->modeId;
    if (mode != Const::MODE_PRESTIGE) return translated("upgrades." + mode + ".title");
    // The variant's dashes become dots to form the key: "a-b" is looked up as "loadout.a.b".
    auto variant = Level->loadout->modeConfig.get(Const::MODE_CONFIG_PRESTIGE_VARIANT).text();
    return formatted("%d    ", Data->ofOr("team1.prestige.score", 0).whole()) +
           translated("loadout." + replaced(variant, "-", "."));
}
} // namespace

void MiningSummary::onBuilt() {
    map = descendant<Picture>("MapData");
    saveInfo = descendant<Label>("LabelSaveInfo");
    saveButton = descendant<Button>("ButtonSave");
    imagesButton = descendant<Button>("ShowImagesButton");
    captionView = descendant<View>("GifExportOverlayViewport");
    // The first number is the wait between two pictures, the second the time of the run that each
    // adds. So the slowest speed shows 0.1 seconds of the run every 0.2 seconds, and the fastest a
    // whole second on each frame.
    onPress(this, "ButtonSpeed1", [this] { setSpeed(0.2, 0.1); });
    onPress(this, "ButtonSpeed2", [this] { setSpeed(0.05, 0.4); });
    onPress(this, "ButtonSpeed3", [this] { setSpeed(0, 1); });
    onPress(this, "ButtonInitial", [this] { setMapToInitial(); });
    onPress(this, "ButtonEnd", [this] { setMapToFinal(); });
    onPress(this, "ButtonSave", [this] { openDialog(); });
    onPress(this, "ShowImagesButton", [this] { showInFolder(finalPath); });
    descendant<Toggle>("ButtonPause")->changed.connect(this, [this](bool on) {
        Audio->sound("gui_select");
        paused = on;
    });
}

void MiningSummary::onReady() {
    Style->init(this);
    InputSystem->grabFocus(descendant<Button>("CancelButton"));
    Image table = styled("content/gamemode/summary/summary_palette");
    // Pixel x of the palette becomes colour number x, so its pixels must follow the order of
    // ColorIdx. This has to be done before a mine is drawn, as numbering the land searches this
    // table.
    for (int x = 0; x < table.width(); ++x) film.colours.push_back(table.pixel(x, 0));
    film.surface = styled("content/gamemode/summary/summary_overworld");
    film.frame = styled("gui/panels/panel_outside");
    // If the scene was opened alone, without a run, it shows a preset mine.
    if (parent() == tree().root()) Recorder->initialMapData = presetMine();
    if (Recorder->initialMapData) film.mine = *Recorder->initialMapData;
    film.events = Recorder->tileEvents;
    // Without events the film would come out empty and the export would fail, so saving isn't
    // offered.
    saveButton->setVisible(!BuildCustomization->hasFeature("disable_pc_options") && !film.events.empty());
    // Comes after the film has its colours, land, mine and events, as it draws with them at once.
    setMapToInitial();
    Vec2i size = film.mine.getSize();
    // A mine of 30 by 50 cells gets 700 / 50 = 14 pixels for each cell, and one of 20 by 30 gets
    // 700 / 40 = 17. The division is between whole numbers, so cells stay equal in size.
    map->setZoom(std::floor(LONGEST_SIDE_PIXELS / std::max({size.x, size.y, FEWEST_CELLS})));
}
void MiningSummary::onLeave() {
    // The worker uses members of this node, so it must have ended before the node goes. The flag
    // comes first to make it stop early; otherwise join would wait for the whole film.
    aborted = true;
    if (worker.joinable()) worker.join();
}

void MiningSummary::frame(double dt) {
    // Runs during a pause too, so the progress of an export stays up to date.
    report();
    if (!paused) play(dt);
}

// ---- contents of the summary ----

void MiningSummary::setSpeed(double wait, double step) { maxCooldown = wait, timestep = step; }

void MiningSummary::setMapTo(const std::optional<MapData>& data) {
    // Without a map the cells stay as they were.
    if (data) cells = film.mineBelowSurface(*data);
    cooldown = FIRST_STEP_SECONDS;
}
void MiningSummary::setMapToInitial() {
    setMapTo(Recorder->initialMapData);
    currentEventIndex = 0;
    show();
}
void MiningSummary::setMapToFinal() {
    setMapTo(Recorder->finalMapData);
    // The events are drawn over the final map too, so that dug cells get the colour for Mined.
    // With the index at the end, play has nothing left to do.
    for (auto& event : film.events) apply(event);
    currentEventIndex = film.events.size();
    show();
}

void MiningSummary::apply(const TileDestroyedEvent& event) {
    Vec2i place = film.placeOf(event.coord);
    // Keeps events off the rows of land at the top and inside the picture. The events here aren't
    // filtered by area as they are in the film's make.
    if (!Recti(0, MiningFilm::HEADER_DRAW_OFFSET, cells.width,
               cells.height() - MiningFilm::HEADER_DRAW_OFFSET)
             .contains(place))
        return;
    // Any type other than DESTROYED is taken as a resource and coloured like a cell of the map.
    cells.at(place.x, place.y) =
        event.type == TileDestroyedEvent::DESTROYED ? MiningFilm::Mined : MiningFilm::numberOf(event.type);
}

// Skips the time in which nothing was dug: each step starts at the next event.
void MiningSummary::play(double dt) {
    if (currentEventIndex >= film.events.size() || (cooldown -= dt) > 0) return;
    // With events at 10, 10.3 and 12 and a timestep of 0.4, the first step shows 10 and 10.3, and
    // the next one starts at 12. The first event always fits, so each step makes progress.
    double until = film.events[currentEventIndex].time + timestep;
    while (currentEventIndex < film.events.size() && film.events[currentEventIndex].time <= until)
        apply(film.events[currentEventIndex++]);
    cooldown = maxCooldown;
    show();
}

void MiningSummary::show() {
    Image image(cells.width, cells.height());
    for (int y = 0; y < cells.height(); ++y)
        for (int x = 0; x < cells.width; ++x) image.setPixel(x, y, film.colours[cells.at(x, y)]);
    // The map already holds the texture after the first call, so new pixels are enough.
    if (shown) return shown->update(std::move(image));
    shown = Texture::of(std::move(image));
    map->setPicture(shown);
}

// ---- the film ----

void MiningSummary::openDialog() {
    playerFolder().makeFolder(GIF_PATH);
    std::tm now = localTime();
    // tm_year counts from 1900 and tm_mon from 0, hence the additions.
    auto dialog = FileDialog::toSave(playerFolder().fullPath(GIF_PATH),
                                     formatted("run_%s_%s_%s_%s_%s.gif", now.tm_year + 1900, now.tm_mon + 1,
                                               now.tm_mday, now.tm_hour, now.tm_min));
    dialog->chosen.connect(this, &MiningSummary::save);
    add(dialog);
    dialog->open(saveButton);
}

void MiningSummary::save(const std::string& path) {
    // An empty path means there is nowhere to save. A second export can't start while one is under
    // way, but it can after Done or Failed.
    if (path.empty() || state == Preparing || state == Running) return;
    finalPath = path;
    exportProgress = 0;
    state = Preparing;
    saveButton->hide();
    // The focus moves on because the button that was just pressed is now hidden; report shows it
    // again at the end.
    InputSystem->grabFocus(descendant<Button>("ButtonPause"));
    writeCaption();
    constexpr double CAPTION_DELAY_SECONDS = 0.1; // the film takes the caption's picture, drawn by then
    after(CAPTION_DELAY_SECONDS, [this] { startWorker(); });
}

void MiningSummary::writeCaption() {
    std::tm now = localTime();
    auto name = descendant<Label>("LabelUsernameData"), mode = descendant<Label>("LabelGamemodeScore");
    // Without a user name, trimming removes the spaces that would stand before the date.
    name->setText(trimmed(Platform->getUsername() + "    " +
                          formatted("%04d-%02d-%02d", now.tm_year + 1900, now.tm_mon + 1, now.tm_mday)));
    mode->setText(modeText());
    auto entries = descendant<Control>("GifExportOverlayEntries");
    // Must follow the new texts, as they decide how much room the entries need. Rounding up keeps
    // the last part of a pixel from being cut off.
    captionView->setSize(Vec2i(entries->leastSize().ceil()));
    captionView->draws = View::Draws::Once;
}

// The worker gets a copy, as `make` removes events that the film on the screen still needs.
void MiningSummary::startWorker() {
    // Assigning to a std::thread that is still joinable would end the program. After an earlier
    // export the thread has set its state last, so this wait is short.
    if (worker.joinable()) worker.join();
    state = Running;
    auto copy = std::make_shared<MiningFilm>(film);
    // The picture is taken here, before the thread starts, so the worker has no need to touch the
    // view.
    copy->caption = captionView->image();
    worker = Program::current->thread([this, copy, path = std::filesystem::path(finalPath)] {
        Bytes bytes = copy->make(exportProgress, aborted);
        if (aborted) return;
        // A true result of writeBytes counts as a failure, and so does an empty film.
        bool kept = !bytes.empty() && !Folder(path.parent_path()).writeBytes(path.filename().string(), bytes);
        state = kept ? Done : Failed;
    });
}

void MiningSummary::report() {
    // One copy serves the whole method, so the button and the text can't disagree.
    State now = state; // the worker may change it at any moment
    imagesButton->setVisible(now == Done);
    if (now == Idle) return;
    saveInfo->setText(now == Done     ? translated("level.gameover.findimages") + " " + finalPath
                      : now == Failed ? translated("level.gameover.filmfailed")
                                      : translations().number("%.02f%%", exportProgress.load() * 100));
    // Relies on Done and Failed being the last values of State. Saving is offered again after
    // either.
    if (now >= Done) saveButton->show();
}
