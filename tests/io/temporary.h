// A folder for one test case.
#pragma once
#include <doctest/doctest.h>
#include <filesystem>

struct TemporaryFolder {
    std::string path = std::filesystem::temp_directory_path() / "kolv-test-XXXXXX";
    TemporaryFolder() { REQUIRE(mkdtemp(path.data())); }
    ~TemporaryFolder() { std::filesystem::remove_all(path); }
};
