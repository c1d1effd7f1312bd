// Turns pictures in the colours of the first palette into index colours, and back: one row of the palette at
// a time.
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
    ColourMap colorMap, reverseColorMap;                      // palette to index, index to palette
    void generateIndexColors(double blue);                    // of the row whose cells have it
    void chooseRow(int row);                                  // below 0: none
    static double blueOf(int row) { return (row * 20 + 1) / 255.0; }

    // Colours that are too far from all of the row stay, and so do the index colours of other rows.
    Image convertToPalette(Image image) const;
    Image convertToImage(Image image) const;

    void choose(const std::string& folder, std::vector<std::string> names); // the folder's whole path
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
    std::set<std::string> indexed; // every index colour, as text
    int previews = 0;              // begun so far: a new one ends the one before
    Weak<Tween> fading;
};
