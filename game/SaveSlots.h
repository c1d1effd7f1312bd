// Keeps several versions of files that belong together, such as those of a saved run. Each version has a
// slot; slot 0 is the newest. If the program is killed while it writes a slot, the slot contains either all
// old files or all new ones. Several programs may use the same slots.
//
//   SaveSlots runs(files.player, {"alone/run_%d.mine", "alone/run_%d.json"});
//   runs.write(0, {[&](auto& path) { return files.player.writeBytes(path, mine); }, ...});
#pragma once
#include "engine/io/Files.h"
#include <filesystem>
#include <functional>

class SaveSlots {
public:
    // Slots from MAX_SLOTS on are for developers.
    static constexpr int MAX_SLOTS = 3, MAX_DEVELOPER_SLOTS = 14;

    // A slot exists if its last file does. `Spares::Others`: what another program has saved since this one did
    // moves up with the next write, and `removeAll` keeps it.
    enum class Spares : uint8_t { Nothing, Others };
    SaveSlots(Folder folder, std::vector<std::string> names, Spares spares = Spares::Nothing);

    std::vector<int> present() const; // existing slots below MAX_SLOTS, the newest first
    bool has(int slot) const { return folder.exists(path(slot, names.size() - 1)); }
    std::string path(int slot, size_t file) const;

    using Write = std::function<FileError(const std::string& path)>;
    struct Fault {
        size_t file = 0; // index of the file that couldn't be written
        FileError error{};
        explicit operator bool() const { return bool(error); }
    };
    // Writes all files or none. A program's first write of slot 0 moves the older slots up by one; later ones
    // only replace slot 0.
    Fault write(int slot, const std::vector<Write>& files);
    FileError removeAll();                            // deletes the slots below MAX_SLOTS
    void claim();                                     // this program goes on with what slot 0 contains
    void putAside(int slot, const std::string& time); // renames the files, so that nothing loads them

private:
    Fault writeAlone(int slot, const std::vector<Write>& files);
    Fault writeAside(int slot, const std::vector<Write>& files) const;
    std::vector<Write> copiesOf(int slot) const;
    Fault putInPlace(int slot) const;
    void clear(int slot, const char* ending = "") const;
    void finishOrClear() const;
    std::optional<std::filesystem::file_time_type> timeOfNewest() const;
    int slotOfOthers() const; // the slot that another program has saved since this one did; -1: none

    Folder folder;
    std::vector<std::string> names;
    Spares spares;
    bool hasMovedUp = false;
    std::optional<std::filesystem::file_time_type> ownTime; // of slot 0 as this program wrote it
    bool hasMovedOthersUp = false;
};
