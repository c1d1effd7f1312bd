// Files must survive any end of the program that writes them.
#include "game/SaveSlots.h"
#include "tests/io/temporary.h"
#include <csignal>
#include <sys/mman.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace {
// The index of a name here is also the index of its writer in `writing` and the value of
// `fault.file`. `%d` takes the slot, so slot 1 of the third name is run_1.json.
const std::vector<std::string> NAMES{"mine_%d.bin", "start_%d.bin", "run_%d.json"};

// The writers copy the text but only refer to the folder, which must therefore outlive them.
std::vector<SaveSlots::Write> writing(const Folder& folder, const std::string& text) {
    SaveSlots::Write one = [&folder, text](auto& path) { return folder.writeText(path, text); };
    return {one, one, one};
}
// A missing file reads as "-", so an empty slot gives "- - - " and a partial one mixes dashes with
// text. Saved texts must not contain a dash themselves.
std::string contentOf(const Folder& folder, const SaveSlots& slots, int slot) {
    std::string all;
    for (size_t i = 0; i < NAMES.size(); ++i) all += folder.readText(slots.path(slot, i)).value_or("-") + " ";
    return all;
}
size_t filesIn(const std::string& path) { // counts hidden files as well
    return size_t(std::distance(std::filesystem::directory_iterator(path), {}));
}
} // namespace

TEST_CASE("the first save of a program moves older ones up, the next ones replace it") {
    TemporaryFolder place;
    Folder folder(place.path);
    for (std::string program : {"a", "b", "c", "d"}) {
        // Each object stands for one run of the program. With the last one, d1 moves c2 to slot 1
        // and b2 to slot 2 while a2 drops out, then d2 replaces d1 without moving anything.
        SaveSlots slots(folder, NAMES);
        for (auto number : {"1", "2"}) CHECK_FALSE(slots.write(0, writing(folder, program + number)));
    }
    SaveSlots slots(folder, NAMES);
    CHECK(slots.present() == std::vector{0, 1, 2});
    CHECK(contentOf(folder, slots, 0) == "d2 d2 d2 ");
    CHECK(contentOf(folder, slots, 1) == "c2 c2 c2 ");
    CHECK(contentOf(folder, slots, 2) == "b2 b2 b2 ");
    slots.putAside(1, "2024_3_7_9_5");
    CHECK(folder.readText("run_1_backup_2024_3_7_9_5.json") == "c2");
    CHECK(slots.present() == std::vector{0, 2});
    CHECK_FALSE(slots.removeAll());
    CHECK(slots.present().empty());
    // Only the three files put aside are left, as `removeAll` deletes slots and not backups.
    CHECK(filesIn(place.path) == NAMES.size());
}

TEST_CASE("a save that fails changes no slot, whichever file it is that finds no room") {
    TemporaryFolder place;
    Folder folder(place.path);
    for (auto program : {"a", "b", "c"}) SaveSlots(folder, NAMES).write(0, writing(folder, program));
    SaveSlots slots(folder, NAMES);
    for (size_t full = 0; full < NAMES.size(); ++full) {
        auto files = writing(folder, "d");
        files[full] = [](auto&) { return std::make_error_code(std::errc::no_space_on_device); };
        auto fault = slots.write(0, files);
        CHECK(fault);
        // The fault names the writer that failed, and the nine files counted below show that
        // nothing half-written stays behind.
        CHECK(fault.file == full);
        CHECK(contentOf(folder, slots, 0) == "c c c ");
        CHECK(contentOf(folder, slots, 1) == "b b b ");
        CHECK(filesIn(place.path) == 3 * NAMES.size());
    }
    // Failed attempts don't use up the first save of this object: c still moves to slot 1.
    CHECK_FALSE(slots.write(0, writing(folder, "d")));
    CHECK(contentOf(folder, slots, 1) == "c c c ");
}

TEST_CASE(
    "of two programs that save at the same time, neither spoils or deletes what the other one has saved") {
    TemporaryFolder place;
    Folder folder(place.path);
    SaveSlots first(folder, NAMES, SaveSlots::Spares::Others), second = first;
    auto files = writing(folder, "a1");
    files[2] = [&](auto& path) {
        SaveSlots third(folder, NAMES); // a program that starts right now deletes no unfinished files
        return folder.writeText(path, "a1");
    };
    CHECK_FALSE(first.write(0, files));
    CHECK(contentOf(folder, first, 0) == "a1 a1 a1 ");
    auto save = [&](SaveSlots& slots, const char* text) {
        std::this_thread::sleep_for(std::chrono::milliseconds(10)); // clocks of file systems are coarse
        CHECK_FALSE(slots.write(0, writing(folder, text)));
    };
    // Each program keeps one slot here: b2 replaces b1 although a1 lies in between, and a3
    // replaces a2 while b2 stays.
    save(second, "b1"), save(second, "b2"), save(first, "a2"), save(first, "a3");
    CHECK(contentOf(folder, first, 0) == "a3 a3 a3 ");
    CHECK(contentOf(folder, first, 1) == "b2 b2 b2 ");
    CHECK_FALSE(first.removeAll()); // its run has ended
    CHECK(first.present() == std::vector{1});
    save(first, "a4"), save(second, "b3");
    CHECK(contentOf(folder, first, 0) == "b3 b3 b3 ");
    CHECK(contentOf(folder, first, 1) == "a4 a4 a4 ");
    CHECK_FALSE(first.removeAll());
    CHECK(first.present() == std::vector{0});
    CHECK_FALSE(second.removeAll());
    CHECK(first.present().empty());
}

// The child process saves and deletes without a pause.
TEST_CASE("a program killed while it saves leaves the old save or the new one, and nothing in between") {
    struct Told {
        volatile int finished, none; // `none`: true from the start of a deletion to the end of the next save
    };
    // The mapping is shared, so what the child notes survives its death. It starts out zeroed,
    // hence `finished` is 0 before the first save.
    auto told = static_cast<Told*>(
        mmap(nullptr, sizeof(Told), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
    told->none = 1;
    TemporaryFolder place;
    Folder folder(place.path);
    for (int round = 0; round < 150; ++round) {
        pid_t child = fork();
        // The child never leaves this block, so it can't run the destructor of `place` and delete
        // the folder under the parent.
        if (child == 0) {
            SaveSlots slots(folder, NAMES);
            for (int number = told->finished + 1;; ++number) {
                slots.write(0, writing(folder, std::to_string(number)));
                told->finished = number;
                // Set before the deletion starts, so a kill in the middle of it already finds the
                // flag. After save 7 it stays 1 until save 8 is noted.
                told->none = number % 7 == 0;
                if (!told->none) continue;
                slots.removeAll();
            }
        }
        // The delay grows from 500 to 14953 microseconds, so that the kills hit different moments
        // of saving and deleting.
        usleep(useconds_t(500 + 97 * round));
        kill(child, SIGKILL);
        // Waits until the child is really gone, as it could otherwise still change files during
        // the checks.
        waitpid(child, nullptr, 0);

        SaveSlots slots(folder, NAMES);
        int finished = told->finished;
        CAPTURE(finished);
        auto whole = [](int number) {
            std::string text = std::to_string(number) + " ";
            return text + text + text;
        };
        std::string newest = contentOf(folder, slots, 0);
        // A kill between the end of a save and the note of it leaves the files one number ahead of
        // `finished`.
        bool isWhole = newest == whole(finished) || newest == whole(finished + 1);
        CHECK((isWhole || (told->none && newest == "- - - ")));
        for (int older : {1, 2})
            if (slots.has(older)) CHECK(contentOf(folder, slots, older).find('-') == std::string::npos);
        CHECK(filesIn(place.path) == slots.present().size() * NAMES.size());
        // Catches up on a save that the child could not note. With 4 noted and 5 on disk, the next
        // child goes on with 6, and an empty slot 0 counts as a loss again until the next
        // deletion.
        if (newest != whole(finished + 1)) continue;
        told->finished = finished + 1;
        told->none = 0;
    }
    munmap(told, sizeof(Told));
}
