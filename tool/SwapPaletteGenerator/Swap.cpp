/*
 * Turns each PNG among the input palettes into a strip that maps grey to colour. `onReady` reads
 * the base and then one palette after another; `getColors` reduces a picture to its sequence of
 * colours, and `createPalette` pairs the two sequences by index. Each strip is written and also
 * shown enlarged, and the colours of all palettes are gathered as text for data.json.
 */
#include "tool/SwapPaletteGenerator/Swap.h"
#include "engine/core/Text.h"
#include "engine/io/Json.h"
#include "engine/ui/Label.h"
#include "tool/shared/TrueColours.h"

REGISTER(Swap, c) {}

namespace {
constexpr int STRIP_HEIGHT = 4, STRIP_ZOOM = 8;
const std::string FOLDER = "palette/", INPUTS = FOLDER + "in_palettes", OUTPUTS = FOLDER + "out_palettes";

std::string written(const Colour& colour) {
    std::vector<std::string> parts;
    for (double part : {colour.r, colour.g, colour.b, colour.a})
        parts.push_back(decimal(std::round(part * 10000) / 10000));
    return "(" + joined(parts, ", ") + ")";
}
} // namespace

std::vector<Colour> Swap::getColors(const Image& palette) {
    std::vector colours{palette.pixel(0, 0)};
    // Neighbours are compared by grey alone, so two different colours with the same mean merge
    // into the first. A colour that returns after another one is listed again.
    for (int x = 1; x < palette.width(); ++x)
        if (Colour next = palette.pixel(x, 1); grey(next) != grey(colours.back())) colours.push_back(next);
    return colours;
}

Image Swap::createPalette(const std::vector<Colour>& base, const std::vector<Colour>& colours) {
    Image strip(sizeX, STRIP_HEIGHT, Image::Format::Rgb);
    double lower = 0;
    for (size_t i = 0; i < colours.size(); ++i) {
        // The border between two greys lies halfway. For base greys 0, 0.5 and 1 the borders are
        // 0.25 and 0.75, so the colours fill columns 0-19, 20-59 and 60-79. This needs base greys
        // that rise from left to right. Colours beyond the base's count get no width, as `lower`
        // is already 1.
        double upper = i + 1 < base.size() ? (grey(base[i]) + grey(base[i + 1])) / 2 : 1;
        int from = int(lower * sizeX), to = int(upper * sizeX);
        strip.fill({from, 0, to - from, STRIP_HEIGHT}, colours[i]);
        lower = upper;
    }
    return strip;
}

void Swap::onReady() {
    Super::onReady();
    const Folder& project = Program::current->settings.files.game;
    auto base = readPicture(project, FOLDER + "base.png");
    if (!base) return refuse("did not find " + FOLDER + "base.png");
    std::string fault;
    Dict runs;
    for (auto& name : project.list(INPUTS)) {
        if (!name.ends_with(".png")) continue;
        auto palette = readPicture(project, INPUTS + "/" + name);
        if (!palette) return refuse(name + " is no picture");
        auto colours = getColors(*palette);
        List texts;
        for (auto& colour : colours) texts.push(written(colour));
        runs.set(name, texts);

        Image strip = createPalette(getColors(*base), colours);
        std::string path = OUTPUTS + "/" + name.substr(0, name.find('.')) + ".png";
        // A failed write doesn't stop the loop: the other strips are still made and shown, and the
        // last fault is reported at the end.
        if (auto error = project.writeBytes(path, strip.toPng()))
            fault = path + " can't be written: " + error.message();
        auto strips = descendant("Strips");
        auto title = strips->add(make<Label>());
        title->setTranslates(false);
        title->setText(name);
        // The strip is moved away here, so it has to be written before.
        strips->add(inTrueColours(std::move(strip), STRIP_ZOOM));
    }
    dressed(descendant("Strips"));
    if (!fault.empty()) return refuse(fault);
    if (project.writeText(OUTPUTS + "/data.json", toJson(runs)))
        return refuse("failed to save color data file");
    Program::current->log.info("finished generating palettes");
    finish("finished generating palettes");
}
