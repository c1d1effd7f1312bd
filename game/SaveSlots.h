// Files that belong together, kept several times over: slot 0 is the newest. Whoever is killed while it
// writes, moves or deletes them finds the old slot or the new one at the next start, never half of each.
//
//   SaveSlots runs(files.player, {"alone/run_%d.mine", "alone/run_%d.json"});
//   runs.write(0, {[&](auto& path) { return folder.writeBytes(path, mine); }, ...});
#pragma once
#include "engine/io/Files.h"
#include <functional>

class SaveSlots {
public:
    static constexpr int MAX_SLOTS = 3, MOST = 14; // developers keep theirs behind the rolling ones

    // The last file counts: where it is missing there is no such slot.
    SaveSlots(Folder folder, std::vector<std::string> names);

    std::vector<int> present() const; // of the rolling ones, the newest first
    bool has(int slot) const { return folder.exists(path(slot, names.size() - 1)); }
    std::string path(int slot, size_t file) const;

    using Write = std::function<FileError(const std::string& path)>;
    struct Fault {
        size_t file = 0; // which could not be written
        FileError error{};
        explicit operator bool() const { return bool(error); }
    };
    // All files or none. The first time that a program writes slot 0, those that are there move up.
    Fault write(int slot, const std::vector<Write>& files);
    FileError removeAll();                            // of the rolling ones
    void putAside(int slot, const std::string& time); // under names that nobody reads

private:
    Fault writeAside(int slot, const std::vector<Write>& files) const;
    std::vector<Write> copiesOf(int slot) const;
    Fault putInPlace(int slot) const;
    void clear(int slot, const char* ending = "") const;
    void finishOrClear() const;

    Folder folder;
    std::vector<std::string> names;
    bool hasMovedUp = false;
};
