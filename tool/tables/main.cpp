#include "tool/tables/Tables.h"
#include <cstdio>

int main() {
    fixTables(Folder(Files::besideProgram("kolv-tables").game.root() + "/systems/localization"),
              [](const std::string& line) { std::puts(line.c_str()); });
}
