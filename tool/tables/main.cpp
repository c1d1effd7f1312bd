#include "tool/tables/Tables.h"
#include <cstdio>

// Run `tables` after translators have sent new texts. Each build runs `tables --english`.
int main(int count, char** words) {
    Folder folder(Files::besideProgram("kolv-tables").game.root() + "/systems/localization");
    bool isWhole = true;
    if (count > 1 && std::string_view(words[1]) == "--english")
        makeEnglish(folder, [&](const std::string& fault) { std::puts(fault.c_str()), isWhole = false; });
    else
        fixTables(folder, [](const std::string& line) { std::puts(line.c_str()); });
    return isWhole ? 0 : 1;
}
