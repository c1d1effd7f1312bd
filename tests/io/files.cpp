/*
 * Checks reading, writing and listing below a root folder, each test in a temporary folder of its
 * own. Calls that change something return an error that is false on success, so CHECK_FALSE around
 * them means that they worked. Reads are the other way round: their result is false on failure,
 * and the reason goes to the error that is passed in.
 */
#include "engine/io/Files.h"
#include "tests/io/temporary.h"
#include <csignal>
#include <sys/resource.h>

TEST_CASE_FIXTURE(TemporaryFolder, "files are written, listed, moved and removed below their root") {
    Folder folder(path);
    CHECK_FALSE(folder.makeFolder("saves/multiplayer"));
    CHECK_FALSE(folder.writeText("saves/b.txt", "old"));
    CHECK_FALSE(folder.writeText("saves/b.txt", "new"));
    CHECK_FALSE(folder.copy("saves/b.txt", "saves/a.yaml"));
    CHECK_FALSE(folder.writeText("saves/.hidden", ""));
    // The list is sorted, includes folders and leaves out the hidden file.
    CHECK(folder.list("saves") == std::vector<std::string>{"a.yaml", "b.txt", "multiplayer"});
    CHECK(folder.withEnding("saves/a", {".json", ".yaml"}) == "saves/a.yaml");
    CHECK_FALSE(folder.move("saves/b.txt", "saves/a.yaml"));
    CHECK(folder.readText("saves/a.yaml") == "new");
    CHECK_FALSE(folder.exists("saves/b.txt"));
    CHECK_FALSE(folder.remove("saves/a.yaml"));

    FileError error;
    CHECK_FALSE(folder.readText("saves/a.yaml", &error));
    CHECK(error == std::errc::no_such_file_or_directory);
    CHECK_FALSE(folder.readBytes("saves", &error));
    CHECK(error == std::errc::is_a_directory);
    CHECK(folder.remove("saves/a.yaml") == std::errc::no_such_file_or_directory);
    CHECK(folder.writeText("missing/a.txt", "") == std::errc::no_such_file_or_directory);
    CHECK(Folder(path, true).writeText("a.txt", "") == std::errc::read_only_file_system);
}

TEST_CASE_FIXTURE(TemporaryFolder, "no path leaves its root") {
    Folder folder(path + "/inside");
    CHECK_FALSE(folder.makeFolder(""));
    // Lies just outside the inner root, so a path that got out would find a real file.
    CHECK_FALSE(Folder(path).writeText("secret", "x"));
    for (auto way : {"../secret", "a/../../secret", "/etc/passwd", "..", "./../secret"}) {
        CAPTURE(way);
        CHECK_FALSE(folder.readText(way));
        CHECK_FALSE(folder.exists(way));
        CHECK(folder.writeText(way, "y"));
        CHECK(folder.remove(way));
    }
    // Dots are fine as long as the path stays inside; this one ends at b.
    CHECK_FALSE(folder.writeText("a/../b", "fine"));
    CHECK(Folder(path).readText("secret") == "x");
    CHECK(Folder().writeText("a", ""));
}

TEST_CASE_FIXTURE(TemporaryFolder, "a write that fails half-way leaves the old file") {
    Folder folder(path);
    CHECK_FALSE(folder.writeText("save", "old"));
    rlimit before{}, small{};
    getrlimit(RLIMIT_FSIZE, &before);
    // Only the soft limit is lowered. A normal process couldn't raise the hard one again.
    small = {10'000, before.rlim_max};
    // The signal would end the process by default. When it is ignored, the write fails with an
    // error instead.
    auto handler = std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &small);
    FileError error = folder.writeText("save", std::string(100'000, 'x'));
    // Limit and handler hold for the whole process, so they are put back before the checks.
    setrlimit(RLIMIT_FSIZE, &before);
    std::signal(SIGXFSZ, handler);
    CHECK(error == std::errc::file_too_large);
    CHECK(folder.readText("save") == "old");
    // Only the old file is left, with no half-written one beside it.
    CHECK(std::distance(std::filesystem::directory_iterator(path), {}) == 1);
}
