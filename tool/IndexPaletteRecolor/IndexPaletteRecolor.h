// Converts pictures from the colours of the first palette to index colours, and back, for one row of the
// palette at a time.
#pragma once
#include "engine/io/Files.h"
#include "engine/render/Image.h"
#include "engine/scene/Task.h"
#include "tool/shared/Tool.h"
#include <set>

class Control;

class IndexPaletteRecolor : public Tool {
    NODE(IndexPaletteRecolor, Tool)
public:
    using ColourMap = std::vector<std::pair<Colour, Colour>>; // in the order in which they were found
    ColourMap colorMap, reverseColorMap;                      // from palette to index colours, and back
    void generateIndexColors(double blue);                    // for the row whose cells have this blue
    void chooseRow(int row);                                  // below 0: no row
    static double blueOf(int row) { return (row * 20 + 1) / 255.0; }

    // Colours that are too far from all colours of the row stay unchanged, as do index colours.
    Image convertToPalette(Image image) const;
    Image convertToImage(Image image) const;

    void choose(const std::string& folder, std::vector<std::string> names); // `folder` is a whole path
    void clear();
    std::string folderPath;
    std::vector<std::string> files;

    void onBuilt() override;
    void onReady() override;

private:
    using Conversion = Image (IndexPaletteRecolor::*)(Image) const;
    void openDialog(Control* opener, bool takesFolder);
    std::optional<Image> read(const std::string& name);
    bool write(const std::string& name, const Image& image);
    Task convertAll(Conversion conversion);
    Task updatePreview();
    void setConvertible(bool on);
    void succeed();

    double rowBlue = 0;
    bool throughPalette = false;
    std::set<std::string> indexed; // all index colours, as "rrggbb"
    int previews = 0;              // number of previews begun, as a new one stops the one before
    Weak<Tween> fading;
};
