/*
 * Collects the readable PNG pictures of one folder, lays them out in a grid and writes the sheet
 * as a PNG.
 */
#include "sandbox/Joiner.h"
#include "systems/logger/Logger.h"
#include "tool/shared/TrueColours.h"
#include <filesystem>

REGISTER(Joiner, c) {}

Image Joiner::join(const std::vector<Image>& pictures) {
    constexpr int COLUMNS = 10, ROWS = 7, GAP = 10;
    if (pictures.empty()) return {};
    // The first picture sets the size of the cells, so the pictures should be equally large. At
    // 100 by 80 a cell is 120 by 100, and picture 23 goes to column 3, row 2, at (370, 210).
    Vec2i cell = pictures[0].size() + Vec2i(2 * GAP, 2 * GAP);
    Image sheet(cell.x * COLUMNS, cell.y * ROWS, pictures[0].format());
    for (int i = 0; i < int(pictures.size()); ++i)
        sheet.copyFrom(pictures[size_t(i)], {{}, cell},
                       Vec2i(GAP, GAP) + Vec2i(i % COLUMNS, i / COLUMNS) * cell);
    return sheet;
}

void Joiner::onReady() {
    const std::string FOLDER = "sandbox", SHEET = "all_levels.png";
    const Files& files = Program::current->settings.files;
    std::vector<Image> pictures;
    for (auto& name : files.game.list(FOLDER))
        if (name.ends_with(".png"))
            if (auto picture = readPicture(files.game, FOLDER + "/" + name))
                pictures.push_back(std::move(*picture));
    // Asked for before the early return, so that the program also ends without pictures.
    Program::current->quit();
    if (pictures.empty()) return Logger->warn("there are no pictures in " + FOLDER, name());
    Folder above(std::filesystem::absolute(files.working.root()).lexically_normal().parent_path().string());
    if (auto fault = above.writeBytes(SHEET, join(pictures).toPng()))
        Logger->error(SHEET + " can't be written: " + fault.message(), name());
}
