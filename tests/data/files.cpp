// Finds mistakes in the data files, with file and line, as the game skips what it can't read without a
// message.
#include "engine/core/Text.h"
#include "game/Services.h"
#include "systems/data/Data.h"
#include "tests/Game.h"
#include <set>

namespace {
// Walks through one data file and collects its mistakes in `findings`. Call just one of
// `properties`, `upgrades` and `assignments`, and only once for each object: findings and blocks
// are never cleared, so a second call would add to the first.
class Proof {
public:
    Proof(std::string file, const std::string& text) : file(std::move(file)), lines(split(text, "\n")) {
        // Only one line is removed, so a blank line at the end of the file stays visible to
        // `readBlocks`.
        if (lines.back().empty()) lines.pop_back(); // the empty rest behind the last line feed
    }
    Ids findings; // such as "upgrades.yaml:12: a tab"

    // A line that ends with a colon opens a class, which stays open over its values and over
    // comments until a blank line. A value outside of a class is noted.
    Ids properties() {
        bool inClass = false;
        for (at = 0; at < lines.size(); ++at) {
            size_t colons = checkLine();
            if (isComment(lines[at])) continue;
            bool opensClass = trimmed(lines[at]).ends_with(':');
            if (colons == 1 && !opensClass && !inClass) note("a value without a class");
            inClass = opensClass || (inClass && !isBlank(lines[at]));
        }
        return findings;
    }
    Ids upgrades() {
        struct Reference {
            size_t line;
            std::string id;
        };
        // Names are collected with their lines and compared only after the whole file is read, as
        // a record may name one that stands further down.
        std::vector<Reference> references;
        std::set<std::string> types; // records may name a type in place of a record
        readBlocks([&](const std::string& key, std::string value) {
            if (key == "type" || key == "predecessors") block->complete = true;
            if (key == "type") types.insert(value);
            if (key != "predecessors" && key != "locks") return;
            // Leaves just the names and commas: "[laser, nobody]" becomes "laser,nobody" and gives
            // two references.
            for (auto mark : {"[", "]", " "}) value = replaced(value, mark, "");
            for (auto& id : split(lowerCase(value), ",")) references.push_back({at, id});
        });
        // `blocks` is sorted by id, so these notes come in the order of ids, behind all notes made
        // while reading.
        for (auto& [id, found] : blocks)
            if (!found.complete) note("dropped, as it has neither type nor predecessors", found.line);
        for (auto& [line, id] : references)
            if (!blocks.contains(id) && !types.contains(id)) note("there is no " + id, line);
        return findings;
    }
    Ids assignments() {
        static const Ids FIELDS{"tier",
                                "hidden",
                                "propertychanges",
                                "challengepropertychanges",
                                "upgradelimits",
                                "worldmodifiers",
                                "worldid",
                                "multiplayermodifier",
                                "maparchetype",
                                "freegadgets",
                                "goaltype",
                                "goalvalue",
                                "mod",
                                "challengegoalvalue"};
        readBlocks([&](const std::string& key, const std::string&) {
            if (!holds(FIELDS, key)) note("nobody reads " + key);
            // Here `complete` means that the goal's type has been seen, which has to happen before
            // its value.
            if (key == "goaltype") block->complete = true;
            if (key == "goalvalue" && !block->complete) note("goalvalue before goaltype");
        });
        return findings;
    }

private:
    // One record of a file. `line` counts from 0 and is where the id first stands. What makes a
    // block `complete` is up to the method that reads the file.
    struct Block {
        size_t line = 0;
        bool complete = false;
    };
    // A line with a single character counts as blank too, and so ends a block.
    static bool isBlank(const std::string& line) { return trimmed(line).size() <= 1; }
    static bool isComment(const std::string& line) { return trimmed(line).starts_with('#'); }
    // Lines are counted from 0 inside the class and from 1 in the message.
    void note(const std::string& what, size_t line) {
        findings.push_back(file + ":" + std::to_string(line + 1) + ": " + what);
    }
    void note(const std::string& what) { note(what, at); }

    size_t checkLine() { // returns the number of colons
        // Tabs and colons inside a comment don't count.
        std::string line = lines[at].substr(0, lines[at].find('#'));
        if (line.find('\t') != line.npos) note("a tab");
        size_t colons = size_t(std::ranges::count(line, ':'));
        if (colons > 1) note("a second colon");
        return colons;
    }
    // Splits the file into blocks: a line without indent opens one, a blank line ends it, and
    // indented lines belong to it. Each field goes to `readField` with its key in lower case.
    // During that call `at` is the field's line and `block` its record, never null, which the
    // lambdas rely on. Lines of a list are only checked for their operator and not passed on.
    void readBlocks(auto readField) {
        for (at = 0; at < lines.size(); ++at) {
            checkLine();
            if (isComment(lines[at])) continue;
            // Only a # behind a blank starts a comment here, so a # inside a value stays.
            std::string line = trimmed(lines[at].substr(0, lines[at].find(" #")));
            size_t colon = line.find(':');
            if (isBlank(line))
                block = nullptr;
            else if (lines[at][0] != ' ' && lines[at][0] != '\t') {
                // An id that comes twice keeps its first block and line, and further fields go
                // into that one. A pointer to the block stays valid, as a `std::map` never moves
                // its entries.
                auto [found, isNew] = blocks.try_emplace(lowerCase(line.substr(0, colon)), at);
                if (!isNew) note("stands here twice");
                block = &found->second;
            } else if (!block)
                note("belongs to no block");
            else if (line.starts_with('-')) {
                for (auto mark : {"+ =", "- =", "* ="})
                    if (line.find(mark) != line.npos) note("a blank before =");
            } else if (colon != line.npos)
                readField(lowerCase(trimmed(line.substr(0, colon))), trimmed(line.substr(colon + 1)));
        }
        // A block still open here has no blank line behind it, and the game's reader would drop
        // it.
        if (block) note("no blank line behind the last block", lines.size() - 1);
    }

    std::string file;
    std::vector<std::string> lines;
    // The line being read. `note` without a line uses it, so each loop over the lines has to count
    // with this field.
    size_t at = 0;
    std::map<std::string, Block> blocks;
    Block* block = nullptr;
};
} // namespace

TEST_CASE("the game's data files have no line that their readers skip or complain about") {
    Game game;
    std::vector<std::string> lines;
    // Set before `makeServices`, so that complaints made while the files are loaded are heard too.
    game.log.listen([&](Log::Level level, std::string_view line) {
        if (level != Log::Level::Info) lines.emplace_back(line);
    });
    makeServices(game);
    CHECK(lines == Ids{});
    auto proof = [&](const char* file) { return Proof(file, *game.settings.files.game.readText(file)); };
    CHECK(proof("properties.yaml").properties() == Ids{});
    CHECK(proof("upgrades.yaml").upgrades() == Ids{});
    CHECK(proof("assignments.yaml").assignments() == Ids{});
}

TEST_CASE("the check of data files reports each skipped line once, with its number") {
    CHECK(
        Proof("properties", "monsters:\n  interval: 8:30\n\tsize: 5\n# later\n\n  lost: 5\n").properties() ==
        Ids{"properties:2: a second colon", "properties:3: a tab", "properties:6: a value without a class"});
    CHECK(Proof("upgrades", R"(laser:
  type: weapon

strength:
  predecessors: [laser, nobody]
  locks: [nothing]
  cost: iron=4: water=1
	limit: [mining]
  propertychanges:
    - laser.dps+ =5

idle:
  cost: iron=4

  limit: [mining]
laser:
  type: weapon
)")
              .upgrades() == Ids{"upgrades:7: a second colon", "upgrades:8: a tab",
                                 "upgrades:10: a blank before =", "upgrades:15: belongs to no block",
                                 "upgrades:16: stands here twice",
                                 "upgrades:17: no blank line behind the last block",
                                 "upgrades:12: dropped, as it has neither type nor predecessors",
                                 "upgrades:5: there is no nobody", "upgrades:6: there is no nothing"});
    CHECK(Proof("assignments", "maze:\n  goalvalue: iron>=5\n  goaltype: property\n  size: 5\n")
              .assignments() == Ids{"assignments:2: goalvalue before goaltype",
                                    "assignments:4: nobody reads size",
                                    "assignments:4: no blank line behind the last block"});
}
