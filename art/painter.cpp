/*
 * Reads the command line and hands the work to `paintAll` or `writeContactSheet`. A finished job
 * returns 0, an exception prints its message and returns 1, and words that fit neither form print
 * the usage and return 2.
 */
#include "art/Contact.h"
#include <cstdio>
#include <cstring>
#include <exception>
#include <fstream>

static const char* const USE =
    R"(painter --into FOLDER OBJECTS            every picture; OBJECTS lists the object files
painter --contact OUT.png [PALETTE [WORDS]]  what there is so far, enlarged
)";

int main(int count, char** words) try {
    std::vector<std::string> given(words + 1, words + count);
    if (given.size() == 3 && given[0] == "--into") {
        std::ifstream list(given[2]);
        std::vector<std::filesystem::path> objects;
        for (std::string line; std::getline(list, line);) objects.push_back(line);
        paintAll(given[1], objects);
        return 0;
    }
    if (given.size() >= 2 && given[0] == "--contact") {
        const Mood* mood = findMood(given.size() > 2 ? given[2] : "palette_1_1");
        // `given[2]` exists here: without it the name is palette_1_1, which is in the table of
        // moods.
        if (!mood) throw std::runtime_error("no palette " + given[2]);
        // With only OUT.png given, the minimum is 2, so the list of words is empty.
        writeContactSheet(given[1], *mood,
                          {given.begin() + std::min<long>(3, long(given.size())), given.end()});
        return 0;
    }
    std::fputs(USE, stderr);
    return 2;
} catch (const std::exception& fault) {
    std::fprintf(stderr, "painter: %s\n", fault.what());
    return 1;
}
