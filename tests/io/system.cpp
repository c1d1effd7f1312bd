/*
 * Checks what is known of the machine, and catches web addresses with a script in place of the
 * program that opens the browser.
 */
#include "engine/io/System.h"
#include "engine/io/Files.h"
#include "tests/io/temporary.h"
#include <sys/stat.h>
#include <thread>

TEST_CASE("the system's name, memory and cores are known") {
    SystemInfo info = systemInfo();
    CHECK(info.name == "Linux");
    CHECK(info.memory > 100'000'000);
    CHECK(info.cores > 0);
}

TEST_CASE_FIXTURE(TemporaryFolder, "a web address reaches the browser whole, and nothing else does") {
    Folder folder(path);
    // Comes first in PATH under the opener's name. It writes to `part` and then renames that, so
    // `heard` never appears half written.
    CHECK_FALSE(folder.writeText("xdg-open", "#!/bin/sh\nprintf %s \"$*\" > " + path + "/part\nmv " + path +
                                                 "/part " + path + "/heard\n"));
    chmod((path + "/xdg-open").c_str(), 0755);
    std::string before = std::getenv("PATH");
    setenv("PATH", (path + ":" + before).c_str(), 1);
    CHECK_FALSE(openWebAddress("file:///etc/passwd"));
    CHECK_FALSE(openWebAddress("--help"));
    CHECK_FALSE(openWebAddress("https://a b"));
    std::string address = "https://example.org/?a=1&b=$(id);'\"";
    CHECK(openWebAddress(address));
    // Waits up to 5 seconds, as the script may still be running when the call returns.
    for (int i = 0; i < 500 && !folder.exists("heard"); ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    // Later test cases run in the same process and need the old PATH.
    setenv("PATH", before.c_str(), 1);
    CHECK(folder.readText("heard") == address);
}
