#include "game/SaveSlots.h"
#include "engine/core/Text.h"
#include "engine/io/FolderLock.h"
#include "engine/io/Leftovers.h"
#include <fcntl.h>
#include <set>
#include <unistd.h>

// All files of a slot are first written under this ending. Once the last of them exists, the new slot is
// complete and only has to be renamed.
static constexpr const char* UNFINISHED_ENDING = ".new";

SaveSlots::SaveSlots(Folder player, std::vector<std::string> all, Spares spares)
    : folder(std::move(player)), names(std::move(all)), spares(spares) {
    // If another program is saving right now, its unfinished files are no leftovers.
    if (FolderLock lock(folder, FolderLock::Wait::No); lock) finishOrClear();
}

std::string SaveSlots::path(int slot, size_t file) const { return formatted(names[file], slot); }

std::vector<int> SaveSlots::present() const {
    std::vector<int> slots;
    for (int slot = 0; slot < MAX_SLOTS; ++slot)
        if (has(slot)) slots.push_back(slot);
    return slots;
}

// ---- writing ----

SaveSlots::Fault SaveSlots::write(int slot, const std::vector<Write>& files) {
    FolderLock lock(folder);
    if (slot > 0) return writeAlone(slot, files);
    int others = slotOfOthers();
    if (others == 0) hasMovedUp = false;
    Fault fault = writeAlone(slot, files);
    if (!fault) hasMovedOthersUp = others >= 0, ownTime = timeOfNewest();
    return fault;
}

// All new files are written aside first, also the copies of older slots that move up. Then all are renamed.
SaveSlots::Fault SaveSlots::writeAlone(int slot, const std::vector<Write>& files) {
    bool movesUp = slot == 0 && !hasMovedUp;
    int oldest = movesUp ? MAX_SLOTS - 1 : slot;
    Fault fault = writeAside(slot, files);
    for (int to = slot + 1; to <= oldest && !fault; ++to)
        if (has(to - 1)) fault = writeAside(to, copiesOf(to - 1));
    for (int to = oldest; to >= slot; --to)
        if (fault)
            clear(to, UNFINISHED_ENDING);
        else
            fault = putInPlace(to);
    if (!fault && slot == 0) hasMovedUp = true;
    if (!fault || !movesUp) return fault;
    hasMovedUp = true; // there may be room for the new slot alone: then the older ones stay as they are
    fault = writeAlone(slot, files);
    hasMovedUp = !fault;
    return fault;
}

SaveSlots::Fault SaveSlots::writeAside(int slot, const std::vector<Write>& files) const {
    clear(slot, UNFINISHED_ENDING);
    for (size_t i = 0; i < files.size(); ++i)
        if (auto error = files[i](path(slot, i) + UNFINISHED_ENDING)) return {i, error};
    return {};
}
std::vector<SaveSlots::Write> SaveSlots::copiesOf(int slot) const {
    std::vector<Write> copies;
    for (size_t i = 0; i < names.size(); ++i)
        copies.push_back([this, from = path(slot, i)](const std::string& to) {
            return folder.exists(from) ? folder.copy(from, to)
                                       : FileError(); // a missing file is missing in the copy, too
        });
    return copies;
}

// Writes a file's content to the disk. File systems do so before a file replaces another one, but not before
// it gets a new name: a power failure could leave a player's first save empty.
static void writeThrough(const std::string& path) {
    int file = open(path.c_str(), O_RDONLY);
    if (file < 0) return;
    fsync(file);
    close(file);
}
SaveSlots::Fault SaveSlots::putInPlace(int slot) const {
    for (size_t i = 0; i < names.size(); ++i) {
        std::string place = path(slot, i), aside = place + UNFINISHED_ENDING;
        if (!folder.exists(aside)) continue;
        if (!folder.exists(place)) writeThrough(folder.fullPath(aside));
        if (auto error = folder.move(aside, place)) return {i, error};
    }
    return {};
}

// ---- removing: a slot exists as long as its last file does, so that file is removed first ----

void SaveSlots::clear(int slot, const char* ending) const {
    for (size_t i = names.size(); i-- > 0;)
        if (std::string file = path(slot, i) + ending; folder.exists(file)) folder.remove(file);
}

FileError SaveSlots::removeAll() {
    FolderLock lock(folder);
    int others = slotOfOthers();
    for (int slot = MAX_SLOTS - 1; slot >= 0; --slot) {
        if (slot == others) continue;
        std::string counts = path(slot, names.size() - 1);
        if (auto error = folder.exists(counts) ? folder.remove(counts) : FileError()) return error;
        clear(slot);
    }
    ownTime.reset();
    hasMovedOthersUp = others >= 0;
    if (hasMovedOthersUp) hasMovedUp = false; // the next save must not replace it
    return {};
}

// ---- slots that other programs of the same player write ----

std::optional<std::filesystem::file_time_type> SaveSlots::timeOfNewest() const {
    FileError error;
    auto time = std::filesystem::last_write_time(folder.fullPath(path(0, names.size() - 1)), error);
    return error ? std::nullopt : std::optional(time);
}
int SaveSlots::slotOfOthers() const {
    if (spares == Spares::Nothing || (ownTime && !has(0))) return -1; // the other program has removed its own
    if (ownTime && timeOfNewest() != ownTime) return 0;
    return hasMovedOthersUp ? 1 : -1;
}
void SaveSlots::claim() {
    ownTime = timeOfNewest();
    hasMovedOthersUp = false;
}

void SaveSlots::putAside(int slot, const std::string& time) {
    for (size_t i = 0; i < names.size(); ++i) {
        std::string from = path(slot, i), to = from;
        to.insert(to.rfind('.'), "_backup_" + time);
        if (folder.exists(from)) folder.move(from, to);
    }
}

// ---- after a program that was killed ----

void SaveSlots::finishOrClear() const {
    std::set<std::string> places;
    for (auto& name : names) places.insert(name.substr(0, name.find('/') == name.npos ? 0 : name.find('/')));
    for (auto& place : places) clearLeftovers(folder, place);
    for (int slot = 0; slot < MAX_DEVELOPER_SLOTS; ++slot) {
        if (folder.exists(path(slot, names.size() - 1) + UNFINISHED_ENDING))
            putInPlace(slot);
        else
            clear(slot, UNFINISHED_ENDING);
        if (!has(slot)) clear(slot);
    }
}
