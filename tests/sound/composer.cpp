/*
 * Runs the composer program that lies beside the test binary, and judges it by the text it prints
 * and the files it writes. The shell appends the exit code to that text, so one string shows both
 * the messages and the success. The first test looks at the finished sounds in the build folder.
 * The second works in a temporary project, and its runs build on each other: each one finds the
 * cache and the files that the runs before it left behind.
 */
#include <doctest/doctest.h>
#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>

namespace fs = std::filesystem;

namespace {
// Goes by the place of the running binary, so the tests work from any current folder.
const fs::path BUILD = fs::canonical("/proc/self/exe").parent_path();

// Runs the composer and returns its output. The last line is "0" if there was no error.
std::string compose(const std::string& words) {
    std::string said;
    // Errors are merged into the output, and echo prints the exit code of the composer, which the
    // result of pclose would not show because echo runs last.
    FILE* pipe = popen((BUILD / "composer").string().append(" " + words + " 2>&1; echo $?").c_str(), "r");
    // The letter is an int, as a char could not tell EOF from a real byte.
    for (int letter; (letter = fgetc(pipe)) != EOF;) said += char(letter);
    pclose(pipe);
    return said;
}

// A temporary project folder with two sounds and a piece of music.
struct Project {
    // The process number keeps test runs at the same time out of each other's folders.
    fs::path root = fs::temp_directory_path() / ("kolv-composer-" + std::to_string(getpid()));
    Project() {
        fs::create_directories(root / "art/sound");
        write("art/sound/Instruments.yaml", "ping: {layers: [{decay: 0.1}]}");
        write("Door.sounds.yaml",
              "door_open: {layers: [{decay: 0.2}]}\ndoor_shut: {takes: 2, layers: [{wave: noise}]}");
        write("Tune.music.yaml", R"(
tempo: 120
sections: {a: {chords: "Dm9 | G/B"}}
parts: {keys: {instrument: ping, plays: {a: "c 1 _ D5!"}}}
pieces: {tune_loop: {play: [a, a], loop: true, intro: {tune: [a]}, also: [other_loop]}}
)");
    }
    ~Project() { fs::remove_all(root); }
    // The stream is a temporary, so the file is closed, and its text written, before the next
    // statement runs the composer. An existing file is replaced.
    void write(const char* file, const std::string& text) { std::ofstream(root / file) << text; }
    std::string make() { return compose("make " + (root / "out").string() + " " + root.string()); }
};
} // namespace

TEST_CASE("all sounds of the game are made and keep within their limits") {
    auto table = nlohmann::json::parse(std::ifstream(BUILD / "sound/sounds.json"));
    CHECK(table.size() > 30);
    for (auto& [name, sound] : table.items())
        CHECK_MESSAGE(fs::exists(BUILD / "sound" / sound["file"].get<std::string>()), name);
    std::string said = compose("measure " + (BUILD / "sound").string());
    // The line break before the 0 matters: an exit code of 10 would also end in "0".
    CHECK_MESSAGE(said.ends_with("\n0\n"), said);
}

TEST_CASE("the composer makes what has changed and refuses a name used twice") {
    Project project;
    // The cache lies in the new project folder, so the first run finds it empty and has to make
    // everything.
    setenv("KOLV_ART_CACHE", (project.root / "cache").c_str(), 1);
    CHECK(project.make() == "sounds: 5 made, 0 from the cache\n0\n");

    auto table = nlohmann::json::parse(std::ifstream(project.root / "out/sounds.json"));
    CHECK(table["tune"]["into"] == "tune_loop");
    // A beat at tempo 120 lasts 0.5 seconds, so two bars of four beats last 4 seconds. The loop
    // plays the section twice, hence 8.
    CHECK(table["tune"]["length"] == 4.0); // exact to the sample, as the loop must follow without a gap
    CHECK(table["other_loop"]["file"] == "tune_loop.ogg");
    CHECK(table["other_loop"]["length"] == 8.0);

    project.write("Door.sounds.yaml",
                  "door_open: {layers: [{decay: 0.3}]}\ndoor_shut: {takes: 2, layers: [{wave: noise}]}");
    // Only door_open differs. Its neighbour door_shut, in the same rewritten file, still comes
    // from the cache, so sounds are compared one by one and not by file.
    CHECK(project.make() == "sounds: 1 made, 4 from the cache\n0\n");

    project.write("Gate.sounds.yaml", "door_open: {layers: [{decay: 0.3}]}");
    CHECK(project.make().find("there is another sound 'door_open'") != std::string::npos);
    // Replaces the file with the doubled name, so that the unknown key is the only error left.
    project.write("Gate.sounds.yaml", "gate: {layers: [{dekay: 0.3}]}");
    CHECK(project.make().find("'dekay' is unknown here") != std::string::npos);
    // The environment belongs to the whole process and would reach later tests.
    unsetenv("KOLV_ART_CACHE");
}
