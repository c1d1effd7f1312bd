/*
 * Loads a folder or .zip completely into memory, with limits on the number of files and bytes.
 * `Archive::read` picks the reader; both readers ask `mayAdd` about a name before they read its
 * contents, and hand the bytes to `add`, which counts them against what is left. The first fault
 * ends the reading and drops what was gathered so far, so a caller gets either the full contents
 * or only the fault and its place.
 */
#include "engine/io/Archive.h"
#include "engine/io/Files.h"
#include <filesystem>
#include <memory>
#include <sys/stat.h>
#include <zip.h>

namespace fs = std::filesystem;

namespace {
struct Reading {
    Archive archive;
    size_t bytesLeft, filesLeft;

    bool fails(Archive::Fault fault, const std::string& where) {
        archive.fault = fault;
        archive.where = where;
        archive.files.clear();
        return false;
    }
    // Judges the path by its text: "a/../b" becomes "b" and passes, "a/../../b" becomes "../b" and
    // is refused. Backslashes are refused since some systems take them for separators.
    bool mayAdd(const std::string& name) {
        fs::path path = fs::path(name).lexically_normal();
        bool leadsOut =
            path.empty() || path.is_absolute() || *path.begin() == ".." || name.find('\\') != name.npos;
        if (leadsOut) return fails(Archive::Fault::LeadsOut, name);
        return filesLeft-- > 0 || fails(Archive::Fault::TooLarge, name);
    }
    // Two names that normalize to the same path share one entry: the later contents win, but the
    // bytes of both count.
    bool add(const std::string& name, Bytes bytes) {
        if (bytes.size() > bytesLeft) return fails(Archive::Fault::TooLarge, name);
        bytesLeft -= bytes.size();
        archive.files[fs::path(name).lexically_normal().string()] = std::move(bytes);
        return true;
    }

    bool readFolder(const fs::path& root) {
        FileError error;
        for (fs::recursive_directory_iterator entry(root, error), end; !error && entry != end;
             entry.increment(error)) {
            std::string name = entry->path().lexically_relative(root).string();
            // Comes before `is_regular_file`, which follows links and would accept one that leads
            // to a file.
            if (entry->is_symlink(error)) return fails(Archive::Fault::Link, name);
            if (!entry->is_regular_file(error)) continue;
            if (!mayAdd(name)) return false;
            // Spares loading a file that is too large; `add` still counts the bytes really read.
            if (entry->file_size(error) > bytesLeft) return fails(Archive::Fault::TooLarge, name);
            auto bytes = Folder(root.string()).readBytes(name);
            if (!bytes) return fails(Archive::Fault::Unreadable, name);
            if (!add(name, std::move(*bytes))) return false;
        }
        return !error || fails(Archive::Fault::Unreadable, root.filename().string());
    }

    bool readZip(const std::string& path) {
        // Refuses pipes, as reading them could block for ever.
        FileError error;
        if (!fs::is_regular_file(path, error))
            return fails(Archive::Fault::Unreadable, fs::path(path).filename().string());
        std::unique_ptr<zip_t, decltype(&zip_discard)> zip(zip_open(path.c_str(), ZIP_RDONLY, nullptr),
                                                           &zip_discard);
        if (!zip) return fails(Archive::Fault::Unreadable, fs::path(path).filename().string());
        for (zip_int64_t i = 0; i < zip_get_num_entries(zip.get(), 0); ++i) {
            auto number = zip_uint64_t(i);
            std::string name = zip_get_name(zip.get(), number, 0) ? zip_get_name(zip.get(), number, 0) : "";
            if (!mayAdd(name)) return false;
            zip_uint8_t system = 0;
            zip_uint32_t attributes = 0;
            zip_file_get_external_attributes(zip.get(), number, 0, &system, &attributes);
            // Unix keeps the file's mode in the upper 16 bits of the attributes.
            if (system == ZIP_OPSYS_UNIX && S_ISLNK(attributes >> 16))
                return fails(Archive::Fault::Link, name);
            // Folders have no contents to store, but `mayAdd` has already counted them as files.
            if (name.ends_with('/')) continue;
            std::unique_ptr<zip_file_t, decltype(&zip_fclose)> file(zip_fopen_index(zip.get(), number, 0),
                                                                    &zip_fclose);
            if (!file) return fails(Archive::Fault::Unreadable, name);
            Bytes bytes; // read in parts: an entry may be larger than it claims
            constexpr size_t PART_BYTES = 1 << 16;
            for (zip_int64_t got = 1; got > 0;) {
                size_t have = bytes.size();
                bytes.resize(have + PART_BYTES);
                got = zip_fread(file.get(), bytes.data() + have, PART_BYTES);
                if (got < 0) return fails(Archive::Fault::Unreadable, name);
                bytes.resize(have + size_t(got));
                // Checked after each part, so an entry is given up at most 65536 bytes past the
                // limit.
                if (bytes.size() > bytesLeft) return fails(Archive::Fault::TooLarge, name);
            }
            if (!add(name, std::move(bytes))) return false;
        }
        return true;
    }
};
} // namespace

// A path that doesn't exist goes to `readZip`, which reports it as unreadable.
Archive Archive::read(const std::string& path, size_t mostBytes, size_t mostFiles) {
    Reading reading{{}, mostBytes, mostFiles};
    FileError error;
    fs::is_directory(path, error) ? reading.readFolder(path) : reading.readZip(path);
    return std::move(reading.archive);
}
