/*
 * Recolours pictures between true colours and the index colours of one palette row, with a preview
 * of each result. Choosing a row builds two colour maps from a pair of pictures with the same
 * grid; choosing files fills the folder and the list of names. The preview and convertAll both
 * read these names one by one, waiting a step before each, and use the same conversion code.
 * Whatever changes the maps or the files calls updatePreview, which makes an older preview that is
 * still running give up.
 */
#include "tool/IndexPaletteRecolor/IndexPaletteRecolor.h"
#include "engine/core/Text.h"
#include "engine/render/Pixels.h"
#include "engine/scene/Task.h"
#include "engine/scene/Tween.h"
#include "engine/ui/ItemList.h"
#include "engine/ui/Toggle.h"
#include "gui/filedialog/FileDialog.h"
#include "systems/audio/Audio.h"
#include "systems/input/InputSystem.h"
#include "systems/style/Style.h"
#include "tool/shared/TrueColours.h"
#include <filesystem>

REGISTER(IndexPaletteRecolor, c) {}

namespace {
constexpr const char* ROWS[] = {"Kolv",   "Cellar",  "Tarrow", "Resources", "Chambers", "Machines",
                                "Plants", "Effects", "Mining", "Monsters",  "World",    "Interface"};
constexpr int CELL_PIXELS = 10;
// Measured as the sum of the differences in red, green and blue, so it ranges from 0 to 3. A pixel
// that is off by 0.1 in each channel (0.3) is replaced, one off by 0.15 (0.45) is not.
constexpr double SAME_COLOUR_DISTANCE = 0.4;
constexpr double SAME_ROW_DISTANCE = 0.01; // in blue, which tells in which row of the palette a colour is
constexpr double LEAST_PICTURE_SIZE = 200, QUIET_DECIBELS = -30;
const std::string ENDING = ".png";

double distance(const Colour& a, const Colour& b) {
    return std::fabs(a.r - b.r) + std::fabs(a.g - b.g) + std::fabs(a.b - b.b);
}
bool isOfRow(const Colour& colour, double blue) { return std::fabs(colour.b - blue) < SAME_ROW_DISTANCE; }

// Replaces each pixel that may change by the partner of the nearest colour in the map. Pixels with
// no colour near enough stay as they are, and so do fully transparent ones.
Image converted(Image image, const IndexPaletteRecolor::ColourMap& colours, const auto& mayChange) {
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x) {
            Colour pixel = image.pixel(x, y);
            if (pixel.a == 0 || !mayChange(pixel)) continue;
            const Colour* best = nullptr;
            // Starting at the limit makes one comparison do both jobs: a colour must be within
            // reach and nearer than the best so far. Of two equally near colours the first in the
            // map wins.
            double nearest = SAME_COLOUR_DISTANCE;
            for (auto& [from, to] : colours)
                if (double far = distance(from, pixel); far < nearest) best = &to, nearest = far;
            // The map knows no transparency, so the pixel keeps its own and soft edges survive.
            if (best) image.setPixel(x, y, best->withAlpha(pixel.a));
        }
    return image;
}
} // namespace

// ---- colours ----

void IndexPaletteRecolor::generateIndexColors(double blue) {
    rowBlue = blue;
    // The set of index colours isn't cleared: it covers all rows and is read from the same picture
    // each time.
    colorMap.clear(), reverseColorMap.clear();
    const Image indices = pixelsOf(*Texture::load("tool/IndexPaletteRecolor/index_palette"));
    const Image palette = pixelsOf(*Texture::load(Style->getPalettePath("palette_1_1")));
    std::set<int> indexColors; // red values that are already used
    for (int column = 0; column < indices.width() / CELL_PIXELS; ++column)
        for (int row = indices.height() / CELL_PIXELS - 1; row >= 0; --row) {
            // Reads the centre of a cell, away from its borders: column 3, row 2 gives (30, 20) +
            // (5, 5) = (35, 25).
            Vec2i at = Vec2i(column, row) * CELL_PIXELS + Vec2i(CELL_PIXELS, CELL_PIXELS) / 2;
            Colour index = indices.pixel(at.x, at.y);
            // Must come before the check of the row, because convertToPalette has to recognise the
            // index colours of the other rows too.
            indexed.insert(index.toHex(false));
            // Within the row, the first cell with a given red value counts and later ones are
            // skipped. Cells of other rows don't use up a red value, as the first condition
            // already ends the test.
            if (!isOfRow(index, blue) || !indexColors.insert(int(roundHalfAway(index.r * 255))).second)
                continue;
            Colour colour = palette.pixel(at.x, at.y);
            colorMap.emplace_back(colour, index);
            reverseColorMap.emplace_back(index, colour);
        }
    updatePreview();
}
Image IndexPaletteRecolor::convertToPalette(Image image) const {
    // Pixels that already have an index colour of any row are left alone, so a partly converted
    // picture can be converted again, even for another row.
    return converted(std::move(image), colorMap,
                     [&](auto& pixel) { return !indexed.contains(pixel.toHex(false)); });
}
Image IndexPaletteRecolor::convertToImage(Image image) const {
    // Only pixels of the chosen row are turned back; those of other rows keep their index colours.
    return converted(std::move(image), reverseColorMap, [&](auto& pixel) { return isOfRow(pixel, rowBlue); });
}

// Row -1 stands for the list's first entry, which only asks for a choice. It switches the
// conversions off and hides the preview.
void IndexPaletteRecolor::chooseRow(int row) {
    setConvertible(row >= 0);
    descendant<Control>("Conversions")->setOpacity(row < 0 ? 0.4 : 1);
    descendant<Control>("Preview")->setVisible(row >= 0);
    if (row >= 0) generateIndexColors(blueOf(row));
}
void IndexPaletteRecolor::setConvertible(bool on) {
    for (auto name : {"ToPaletteButton", "ToImageButton"}) descendant<Button>(name)->setDisabled(!on);
}

// ---- files ----

void IndexPaletteRecolor::openDialog(Control* opener, bool takesFolder) {
    const std::string& start = folderPath.empty() ? Program::current->settings.files.game.root() : folderPath;
    auto dialog = FileDialog::toOpen(start, ENDING);
    dialog->chosen.connect(this, [this, takesFolder](const std::string& path) {
        std::filesystem::path chosen(path);
        std::string folder = chosen.parent_path().string();
        std::vector names{chosen.filename().string()};
        // For a folder the user picks one picture in it, and all PNG files beside it are taken.
        if (takesFolder) {
            names = Folder(folder).list();
            std::erase_if(names, [](auto& name) { return !name.ends_with(ENDING); });
        } else if (folder == folderPath) { // one more picture from the same folder
            // A picture chosen a second time moves to the end instead of appearing twice: a, b and
            // then a again gives b, a. One from another folder replaces the list, since the names
            // all belong to a single folder.
            std::erase(files, names[0]);
            names.insert(names.begin(), files.begin(), files.end());
        }
        choose(folder, std::move(names));
    });
    child("Interface")->add(dialog);
    dialog->open(opener);
}
void IndexPaletteRecolor::choose(const std::string& folder, std::vector<std::string> names) {
    folderPath = folder;
    files = std::move(names);
    descendant<Label>("Folder")->setText("Folder:\n" + folder);
    updatePreview();
}
void IndexPaletteRecolor::clear() {
    folderPath.clear(), files.clear();
    descendant<Label>("Folder")->setText("");
    updatePreview();
}

std::optional<Image> IndexPaletteRecolor::read(const std::string& name) {
    FileError error;
    // No picture comes back in two cases, a file error and a content that can't be read as a
    // picture. Both are reported here, so callers only skip the file.
    auto image = readPicture(Folder(folderPath), name, &error);
    if (error)
        refuse("something went wrong: " + std::to_string(error.value()));
    else if (!image)
        refuse(name + " is no picture");
    return image;
}
// A picture that the build has painted would be replaced by the next build. So its converted copy goes into
// the project's own folder, under the same path.
bool IndexPaletteRecolor::write(const std::string& name, const Image& image) {
    std::string path = folderPath + "/" + name;
    // The ending is cut off before the addition: a.png becomes a_recolor.png.
    if (descendant<Toggle>("RecolorNameCheckBox")->isOn())
        path = (path.ends_with(ENDING) ? path.substr(0, path.size() - ENDING.size()) : path) + "_recolor.png";
    const Files& places = Program::current->settings.files;
    const Folder anywhere("/");
    FileError fault;
    // The first root that fits is used, so the order matters: "/" fits each absolute path and must
    // be last. The root is cut off, as the target expects a path relative to itself.
    for (auto& [root, target] : {std::pair(places.made.fullPath("art") + "/", &places.game),
                                 {places.game.root() + "/", &places.game},
                                 {std::string("/"), &anywhere}})
        if (path.starts_with(root)) {
            fault = target->writeBytes(path.substr(root.size()), image.toPng());
            break;
        }
    if (fault) refuse(path + " can't be written: " + fault.message());
    return !fault;
}

Task IndexPaletteRecolor::convertAll(Conversion conversion) {
    // The buttons stay off during the run, which spans many steps, so that no second run is
    // started from them meanwhile.
    setConvertible(false);
    size_t done = 0;
    // Goes through a copy, because the user can change the list while the task waits.
    for (auto& name : std::vector(files)) {
        co_await nextStep();
        auto image = read(name);
        if (image && write(name, (this->*conversion)(std::move(*image)))) ++done;
    }
    setConvertible(true);
    // A file that couldn't be read or written isn't counted, so the notice of success appears only
    // if none failed.
    if (done == files.size()) succeed();
    updatePreview();
}
void IndexPaletteRecolor::succeed() {
    finish(formatted("Converted %d", files.size()));
    auto notice = descendant<Label>("Success");
    // The fade of an earlier notice would otherwise go on and hide the new one too soon.
    if (fading) fading->kill();
    notice->show();
    notice->setOpacity(1);
    fading = &notice->tween().to(notice, "opacity", 0, 2).ease(Easing::Expo, Way::In).call([notice] {
        notice->hide();
    });
}

// ---- the pictures ----

Task IndexPaletteRecolor::updatePreview() {
    // Each call takes a new number. An older run sees after its wait that the number has moved on
    // and stops, or both would add pictures to the same box.
    int own = ++previews;
    auto pictures = descendant("Pictures");
    while (!pictures->children().empty()) pictures->children().back()->freeNow();
    for (auto part : {"FileList", "ClearButton", "Conversions", "FilesTitle"})
        descendant<Control>(part)->setVisible(!files.empty());
    descendant<Label>("FileList")->setText(joined(files, "\n"));
    for (auto& name : std::vector(files)) {
        co_await nextStep();
        if (own != previews) co_return;
        auto image = read(name);
        // The first picture that can't be read ends the preview, so those after it aren't shown.
        if (!image) co_return;
        auto show = [&](const Image& each) {
            auto picture = inTrueColours(each, 0);
            // Twice the picture's size, but at least 200 each way: 64 by 150 is shown in 200 by
            // 300.
            picture->setMinSize((Vec2(each.size()) * 2).max({LEAST_PICTURE_SIZE, LEAST_PICTURE_SIZE}));
            return pictures->add(picture);
        };
        show(*image);
        // The image is moved away here, so the unconverted one has to be shown before.
        auto result = show(convertToPalette(std::move(*image)));
        if (throughPalette) result->setMaterial(Style->controlMaterial);
    }
}

void IndexPaletteRecolor::onBuilt() {
    Super::onBuilt();
    auto rows = descendant<ItemList>("Rows");
    // Marked silently, without a call to chooseRow; onReady sets that state itself.
    rows->addItem("Select Target Palette Row")->setOnSilently(true);
    for (auto name : ROWS) rows->addItem(name);
    // The entry above the rows shifts the index by one: item 1 is row 0.
    rows->chosen.connect(this, [this](size_t item) { chooseRow(int(item) - 1); });
    press("FilesButton", [this] { openDialog(descendant<Control>("FilesButton"), false); });
    press("FolderButton", [this] { openDialog(descendant<Control>("FolderButton"), true); });
    press("ClearButton", [this] { clear(); });
    press("ToPaletteButton", [this] { convertAll(&IndexPaletteRecolor::convertToPalette); });
    press("ToImageButton", [this] { convertAll(&IndexPaletteRecolor::convertToImage); });
    descendant<Toggle>("PreviewButton")->changed.connect(this, [this](bool on) {
        throughPalette = on;
        descendant<Label>("PreviewTitle")
            ->setText(on ? "Post-Conversion preview with Palette 1" : "Post-Conversion preview");
        descendant<Label>("PreviewButton")->setText(on ? "Palette Preview: On" : "Palette Preview: Off");
        updatePreview();
    });
}
void IndexPaletteRecolor::onReady() {
    Super::onReady();
    // Fills the maps before any row is chosen, so that the previews started by the next calls have
    // colours to work with.
    generateIndexColors(0);
    chooseRow(-1);
    clear();
    // At -30 decibels sounds keep about 3 % of their amplitude.
    Audio->setBusVolume("Master", QUIET_DECIBELS);
    InputSystem->useSystemCursor(true);
}
