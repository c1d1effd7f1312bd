// A JSON object in a file that several programs of one player may read and write, each with its own copy in
// memory. No program may undo what another one has stored, so each writes only what it has changed itself.
//   SharedRecord medals(files.player, "medals.txt");
//   Dict all = medals.read();
//   all.set("climber", true);
//   medals.write(all);
#pragma once
#include "engine/io/Files.h"

// Joins two programs' changes to one record. Both have read `before`; this program has made `now` of it, and the
// other one has stored `others` meanwhile.
// Where both have changed the same list, it gets the new entries of both; of two numbers the greater one stays.
Dict joinedChanges(const Dict& before, const Dict& now, const Dict& others);

class SharedRecord {
public:
    SharedRecord() = default;
    SharedRecord(Folder folder, std::string path) : folder(std::move(folder)), path(std::move(path)) {}
    Dict read(); // empty if the file is missing or damaged
    FileError write(const Dict& now);

private:
    Folder folder;
    std::string path;
    Dict known; // as last read or written by this program
};
