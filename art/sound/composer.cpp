// Makes every sound and all music of the game from the recipes that lie beside what is heard.
//
// composer make OUT ROOT
//     turns *.sounds.yaml and *.music.yaml below ROOT into Ogg files and their table, sounds.json, in OUT
//
// composer measure OUT [NAME...]
//     prints figures, and fails when one leaves its limits
//
// composer look OUT PNG NAME...
//     draws spectra, one strip a sound
#include "art/sound/Measure.h"
#include "art/sound/Ogg.h"
#include "art/sound/Score.h"
#include <algorithm>
#include <atomic>
#include <fstream>
#include <functional>
#include <iomanip>
#include <iostream>
#include <mutex>
#include <nlohmann/json.hpp>
#include <set>
#include <sstream>
#include <thread>
#include <unistd.h>

namespace fs = std::filesystem;
using Json = nlohmann::ordered_json;

namespace {
// A file that can't be opened gives an empty text instead of an error.
std::string slurp(const fs::path& path) {
    std::ifstream in(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(in), {}};
}

// Finished files, found by what they were made from. All working copies share them.
class Cache {
public:
    // The program's own bytes go into every name, so a newly built composer with other code finds
    // none of the old files and makes all sounds anew.
    Cache() : tool(hashOf(slurp("/proc/self/exe"))) {
        const char *own = std::getenv("KOLV_ART_CACHE"), *home = std::getenv("HOME");
        folder = (own ? fs::path(own) : fs::path(home ? home : "/tmp") / ".cache/kolv") / "sound";
        fs::create_directories(folder);
    }
    // The name is made of two hashes of the same source with different starting values, 32 hex
    // digits in all. The width is set twice because it holds for one number only.
    fs::path place(const std::string& source) const {
        std::ostringstream name;
        name << std::hex << std::setfill('0') << std::setw(16) << hashOf(source, tool) << std::setw(16)
             << hashOf(source, ~tool) << ".ogg";
        return folder / name.str();
    }
    // Writes a draft and renames it, as another build may be writing the same file.
    void store(const fs::path& place, const Tape& tape, bool stereo, const Tape* next) {
        // The process number keeps builds apart, and the counter the threads within one. The draft
        // lies in the same folder, so the rename is a single step and `fs::exists` never finds a
        // half-written file.
        fs::path draft = place.string() + "." + std::to_string(getpid()) + "." + std::to_string(drafts++);
        writeOgg(draft, tape, stereo, next);
        fs::rename(draft, place);
    }
    // Removes files that no build has used for 30 days, since `enter` renews the time of each file
    // it uses. Another build may delete a file at the same moment, so errors go into `gone` and
    // are ignored.
    void tidy() const {
        constexpr auto CACHE_LIFETIME = std::chrono::hours(24 * 30);
        for (auto& file : fs::directory_iterator(folder))
            if (std::error_code gone;
                fs::last_write_time(file, gone) < fs::file_time_type::clock::now() - CACHE_LIFETIME)
                fs::remove(file, gone);
    }

private:
    uint64_t tool;
    fs::path folder;
    std::atomic<int> drafts = 0;
};

// Reads all recipes into a list of jobs when it is constructed, and works them off in `run`. A job
// makes its file unless the cache has it, and `enter` then puts it into the output folder and the
// table.
class Workshop {
public:
    Workshop(fs::path out, const fs::path& root) : out(std::move(out)) {
        // Instruments must be read before any recipe, as `withInstruments` needs their texts. An
        // error here isn't guarded: it ends the whole run, since nothing could be played.
        YAML::Node orchestra = YAML::LoadFile(root / "art/sound/Instruments.yaml");
        instruments = readInstruments(orchestra);
        // The texts are dumped from the parsed nodes, without comments, so editing a comment makes
        // no sound anew.
        for (const auto& node : orchestra)
            instrumentTexts[node.first.as<std::string>()] = YAML::Dump(node.second);
        for (fs::recursive_directory_iterator it(root), end; it != end; ++it) {
            std::string name = it->path().filename();
            // Hidden folders and build folders are not entered, as they may hold copies of the
            // recipes, whose names would then appear twice.
            if (it->is_directory() && (name[0] == '.' || name == "build"))
                it.disable_recursion_pending();
            else if (name.ends_with(".sounds.yaml"))
                readSounds(it->path());
            else if (name.ends_with(".music.yaml"))
                readMusic(it->path());
        }
    }

    bool run() {
        // Music takes longest, so it starts first.
        std::ranges::sort(jobs, std::greater(), &Job::size);
        const char* wish = std::getenv("JOBS");
        // A wish that is not a number counts as 0 and is raised to one worker.
        int hands = wish ? std::max(1, std::atoi(wish)) : int(std::thread::hardware_concurrency());
        std::atomic<size_t> next = 0;
        std::vector<std::jthread> workers;
        for (int i = 0; i < hands; ++i)
            workers.emplace_back([&] {
                // Each worker takes the next free number, so no job is done twice. A number past
                // the end stops the worker.
                for (size_t job; (job = next++) < jobs.size();) guard(jobs[job].source, jobs[job].work);
            });
        // Destroying the threads waits for them. What follows reads the table and the counts
        // without a lock, so it must not start earlier.
        workers.clear();
        cache.tidy();
        // Faults from reading the recipes count too. The old table and files no longer in use then
        // stay, though the other sounds are already in the cache for the next run.
        if (faults) return false;

        // Deletes sounds whose recipes are gone or renamed. `files` holds what this run has
        // entered, including files taken from the cache.
        for (auto& old : fs::recursive_directory_iterator(out))
            if (old.path().extension() == ".ogg" && !files.contains(old.path())) fs::remove(old);
        // Sorted by name, so the table doesn't depend on which worker was done first.
        Json sorted(std::map<std::string, Json>(table.begin(), table.end()));
        std::ofstream(out / "sounds.json") << sorted.dump(1) << "\n";
        std::cout << "sounds: " << made << " made, " << files.size() - made << " from the cache\n";
        return true;
    }

private:
    // Sounds are sized by their length in seconds, so music goes first as long as no sound lasts
    // 1000 seconds.
    static constexpr size_t MUSIC_JOB_SIZE = 1000;
    struct Job {
        std::string source;
        size_t size;
        std::function<void()> work;
    };

    // Keeps one bad recipe from stopping the others: the error is printed with its source and
    // counted, and `run` fails in the end.
    void guard(const std::string& source, const std::function<void()>& work) {
        try {
            work();
        } catch (const std::exception& error) {
            // `enter` may throw while it holds this same mutex. Its lock is released before the
            // handler runs, so taking it here doesn't block.
            std::lock_guard lock(mutex);
            std::cerr << source << ": " << error.what() << "\n";
            ++faults;
        }
    }

    // Adds to a recipe the instruments that it names, so that it is made anew when one of them changes.
    std::string withInstruments(std::string source) const {
        // The search uses the original text, as `source` grows in the loop and the added texts may
        // contain names of other instruments.
        const std::string own = source;
        // A name is found inside longer words too: `glass` also matches `hourglass`. That only
        // makes a sound anew more often than needed.
        for (auto& [name, text] : instrumentTexts)
            if (own.find(name) != std::string::npos) source += text;
        return source;
    }

    void readSounds(const fs::path& path) {
        guard(path, [&] {
            for (const auto& node : YAML::LoadFile(path)) {
                auto name = node.first.as<std::string>();
                // A second guard for each sound, so that an error in one still lets the rest of
                // its file be read.
                guard(path.string() + ": " + name, [&] {
                    const Recipe recipe = Recipe::read(node.second);
                    const std::string source = withInstruments(YAML::Dump(node.second));
                    for (int take = 0; take < recipe.takes; ++take) {
                        std::string number = recipe.takes > 1 ? "_" + std::to_string(take + 1) : "";
                        // Everything is captured by value, because the job runs long after these
                        // variables are gone.
                        jobs.push_back({path.string() + ": " + name + number, size_t(recipe.length),
                                        [=, this] { makeSound(recipe, take, name, number, source); }});
                    }
                });
            }
        });
    }

    void makeSound(const Recipe& recipe, int take, const std::string& name, const std::string& number,
                   const std::string& source) {
        // All takes share one recipe text, so the number is added to tell their files apart.
        fs::path place = cache.place(source + number);
        if (!fs::exists(place)) {
            Tape tape = make(recipe, instruments, take);
            // A loop is followed by itself, so its own tape is handed on as the next one.
            cache.store(place, tape, recipe.stereo, recipe.loop ? &tape : nullptr);
            ++made;
        }
        std::vector<std::string> also = recipe.also;
        // Further names are numbered like the main one: the second take of a sound also called
        // `step` is `step_2`.
        for (std::string& other : also) other += number;
        enter(name + number, place, recipe.loop, "", also);
    }

    void readMusic(const fs::path& path) {
        guard(path, [&] {
            std::string text = slurp(path);
            // The text is parsed twice because copies of a YAML node share their content: removing
            // the pieces from a copy would remove them from `score` as well.
            YAML::Node score = YAML::Load(text), shared = YAML::Load(text);
            shared.remove("pieces");
            for (const auto& node : score["pieces"]) {
                auto name = node.first.as<std::string>();
                // The source is the shared part of the score and this one piece. Changing a piece
                // leaves the others in the cache, while changing a section or a part makes all of
                // them anew.
                std::string source = withInstruments(YAML::Dump(shared) + YAML::Dump(node.second));
                jobs.push_back({path.string() + ": " + name, MUSIC_JOB_SIZE,
                                [=, this] { makeMusic(text, name, source); }});
            }
        });
    }

    void makeMusic(const std::string& text, const std::string& name, const std::string& source) {
        YAML::Node score = YAML::Load(text), piece = score["pieces"][name]; // threads can't share nodes
        // The piece and its intros have the same source, so the file's name must be part of the
        // key.
        auto place = [&](const std::string& file) { return cache.place(source + file); };
        std::vector<std::string> files{name};
        for (const auto& intro : piece["intro"]) files.push_back(intro.first.as<std::string>());
        // If only one of the files is missing, all are played and stored again, since `perform`
        // gives the piece together with its intros.
        if (!std::ranges::all_of(files, [&](auto& file) { return fs::exists(place(file)); }))
            for (auto pieces = perform(score, name, instruments); const Piece& done : pieces) {
                // Loops and intros both go over into the loop. This relies on `perform` returning
                // the piece itself first, before its intros.
                bool follows = done.loop || !done.into.empty();
                cache.store(place(done.name), done.tape, true, follows ? &pieces[0].tape : nullptr);
                ++made;
            }
        auto also = piece["also"].as<std::vector<std::string>>(std::vector<std::string>());
        // An intro never loops. It names the piece as what follows and gets no further names.
        for (auto& file : files)
            if (file == name)
                enter(file, place(file), piece["loop"].as<bool>(false), "", also);
            else
                enter(file, place(file), false, name, {});
    }

    void enter(const std::string& name, const fs::path& place, bool loop, const std::string& into,
               const std::vector<std::string>& also) {
        // Read before the lock is taken, so that workers don't wait for each other's files.
        OggFile file = readOgg(place, false);
        fs::path target = out / (name + ".ogg");
        std::lock_guard lock(mutex);
        fs::last_write_time(place, fs::file_time_type::clock::now()); // keeps `tidy` from deleting it
        fs::create_directories(target.parent_path());
        // Neither a link nor a copy can be made where a file already exists.
        fs::remove(target);
        std::error_code elsewhere; // set if the cache lies on another disk
        // With a link, both names stand for the same file on disk. Writing into a file in the
        // output folder would therefore change the cache too.
        fs::create_hard_link(place, target, elsewhere);
        if (elsewhere) fs::copy_file(place, target);
        files.insert(target);
        Json entry{
            {"file", name + ".ogg"}, {"length", double(file.samples) / SAMPLES_PER_SECOND}, {"loop", loop}};
        if (loop) entry["loopStart"] = 0.0;
        if (!into.empty()) entry["into"] = into;
        // All names share one entry, whose `file` is that of the main name. `measureAll` tells
        // further names from main ones by this.
        std::vector<std::string> names = also;
        names.push_back(name);
        for (auto& one : names)
            if (!table.emplace(one, entry).second)
                throw std::runtime_error("there is another sound '" + one + "'");
    }

    fs::path out;
    Cache cache;
    // Not changed once the jobs run, so workers read it without a lock. The same holds for
    // `instrumentTexts` and `jobs`.
    Instruments instruments;
    std::map<std::string, std::string> instrumentTexts;
    std::vector<Job> jobs;
    // Held for changes to `table`, `files` and the output folder, and for printing errors.
    std::mutex mutex;
    std::map<std::string, Json> table;
    std::set<fs::path> files;
    std::atomic<int> made = 0, faults = 0;
};

// Returns what is wrong with a sound, or "".
std::string judge(const std::string& name, const Measures& m, bool joins) {
    const bool menu = name.starts_with("gui_"),
               music = name.starts_with("m_") || name.starts_with("content/music/");
    // The checks go from general to particular, and only the first fault is told. A menu sound
    // with peak -5 and loudness -36 is called too sharp, not too soft.
    if (m.peak > -0.1) return "clips";
    if (m.offset > 0.003) return "lies off zero";
    if (m.loudness < -50 || m.loudness > -9) return "far too soft or loud";
    // A seam matters only for loops and intros; other sounds end without anything joined to them.
    if (joins && m.seam > 1) return "clicks where it joins";
    if (menu && m.peak > -7) return "too sharp for a menu";
    if (menu && (m.loudness < -34 || m.loudness > -20)) return "not as loud as the other menu sounds";
    if (music && (m.loudness < -22 || m.loudness > -19)) return "not as loud as the other music";
    return "";
}

bool measureAll(const fs::path& out, const std::set<std::string>& wanted) {
    std::map<std::string, Json> table = Json::parse(slurp(out / "sounds.json"));
    auto load = [&](const std::string& name) { return readOgg(out / table.at(name)["file"], true).tape; };
    bool fine = true;
    std::printf("%-52s %8s %6s %8s %7s %7s %5s\n", "", "seconds", "peak", "loudness", "bright", "attack",
                "seam");
    for (auto& [name, entry] : table) {
        // Skips further names, as their sound is measured under its main name. Without wanted
        // names, all are measured.
        if (entry["file"] != name + ".ogg" || (!wanted.empty() && !wanted.contains(name))) continue;
        Tape tape = load(name);
        Measures m = measure(tape);
        const bool intro = entry.contains("into"), joins = intro || entry["loop"];
        // An intro is joined to the start of its loop and not to its own, so the seam between the
        // two replaces the measured one.
        if (intro) m.seam = seamBetween(tape, load(entry["into"]));
        std::printf("%-52s %8.2f %6.1f %8.1f %7.0f ", name.c_str(), m.seconds, m.peak, m.loudness,
                    m.brightness);
        // A sound that joins shows its seam and leaves the attack column blank; others show their
        // attack.
        if (joins)
            std::printf("%7s %5.2f", "", m.seam);
        else
            std::printf("%7.3f", m.attack);
        std::string fault = judge(name, m, joins);
        std::printf("%s%s\n", fault.empty() ? "" : "  <- ", fault.c_str());
        // One fault makes the result false, but the remaining sounds are still measured and
        // printed.
        fine &= fault.empty();
    }
    return fine;
}
} // namespace

// Returns 0 only if the command succeeded. Wrong words, errors, faults in recipes and sounds
// outside their limits all give 1, so a build can stop on it.
int main(int count, char** words) {
    std::vector<std::string> args(words + 1, words + count);
    try {
        if (args.size() == 3 && args[0] == "make") {
            fs::create_directories(args[1]);
            return Workshop(args[1], args[2]).run() ? 0 : 1;
        }
        if (args.size() >= 2 && args[0] == "measure")
            return measureAll(args[1], {args.begin() + 2, args.end()}) ? 0 : 1;
        if (args.size() >= 4 && args[0] == "look") {
            std::vector<Tape> tapes;
            // The strips are handed over in the order in which the names were given.
            for (size_t i = 3; i < args.size(); ++i)
                tapes.push_back(readOgg(fs::path(args[1]) / (args[i] + ".ogg"), true).tape);
            drawSpectra(args[2], tapes);
            return 0;
        }
        std::cerr << "composer make OUT ROOT | measure OUT [NAME...] | look OUT PNG NAME...\n";
    } catch (const std::exception& error) {
        std::cerr << "composer: " << error.what() << "\n";
    }
    return 1;
}
