/*
 * Brings the pictures in a folder up to date with the recipes, and paints only what neither the
 * folder nor the cache has. paintAll() gives each source a key made from object files and compares
 * it with the note of the last painting. Changed sources are read from the cache or painted in
 * parallel, and then stored there. After that, outdated pictures are deleted, new ones written,
 * and the notes brought up to date.
 */
#include "art/Press.h"
#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <nlohmann/json.hpp>
#include <png.h>
#include <set>
#include <thread>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {
// Counts from the last use, as takeFromCache() renews the date of an entry.
constexpr auto CACHE_LIFETIME = std::chrono::hours(24 * 30);

// A file that can't be opened gives no bytes and no error.
Bytes read(const fs::path& path) {
    std::ifstream in(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(in), {}};
}

// Writes a file whole or not at all. An unchanged file keeps its date, so that nothing is built again.
void write(const fs::path& path, const Bytes& bytes) {
    if (fs::exists(path) && read(path) == bytes) return;
    fs::create_directories(path.parent_path());
    // The process number keeps builds that run at once from writing to the same temporary file. It
    // lies beside its target, so the rename stays within one file system and replaces the old file
    // in one step.
    fs::path fresh = path.string() + "." + std::to_string(getpid());
    std::ofstream out(fresh, std::ios::binary);
    out.write(reinterpret_cast<const char*>(bytes.data()), std::streamsize(bytes.size()));
    // Closing comes before the check, because an error may only appear when the last bytes are
    // flushed.
    out.close();
    if (!out) throw std::runtime_error("cannot write " + path.string());
    fs::rename(fresh, path);
}

Bytes indexPicture(const Sheet& sheet) {
    // Rounds up, so the last row may be partly empty: 14 frames with 4 across need (14 + 3) / 4 =
    // 4 rows.
    int across = sheet.across(), down = (sheet.frames() + across - 1) / across;
    int scale = sheet.scale, width = sheet.width * across * scale, height = sheet.height * down * scale;
    // Starts as zeros, so places without a frame or a painted pixel stay transparent.
    std::vector<uint8_t> rgba(size_t(width * height) * 4);
    for (int i = 0; i < sheet.frames(); ++i) {
        std::vector<Pixel> frame = sheet.frame(i);
        int left = i % across * sheet.width * scale, top = i / across * sheet.height * scale;
        for (int y = 0; y < sheet.height * scale; ++y)
            for (int x = 0; x < sheet.width * scale; ++x) {
                // Dividing by the scale repeats each painted pixel as a block: at scale 3, x from
                // 0 to 2 reads column 0.
                Pixel p = frame[size_t(y / scale * sheet.width + x / scale)];
                if (!p.alpha) continue;
                uint8_t* to = &rgba[size_t((top + y) * width + left + x) * 4];
                // An index colour: red tells the column in the world's palette, and blue the row. The green
                // is ignored.
                to[0] = uint8_t(p.column * 8), to[1] = uint8_t(6 + p.column * 35 / 6);
                // The last cell still fits into bytes: column 31 gives a red of 248, and row 11 a
                // blue of 220.
                to[2] = uint8_t(p.row * 20), to[3] = p.alpha;
            }
    }
    return png(rgba, width, height);
}

Bytes table(const Sheet& sheet) {
    nlohmann::ordered_json json;
    json["frame"] = {sheet.width * sheet.scale, sheet.height * sheet.scale};
    json["columns"] = sheet.across();
    // Set even without animations, so that a grid's table has an empty object here.
    json["animations"] = nlohmann::ordered_json::object();
    for (const Sheet::Animation& a : sheet.animations)
        json["animations"][a.name] = {
            {"first", a.first}, {"count", a.count}, {"fps", a.fps}, {"loop", a.play == Loop}};
    std::string text = json.dump(1) + "\n";
    return Bytes(text.begin(), text.end());
}

Bytes palettePicture(const Mood& mood) {
    Palette palette(mood);
    int width = Palette::COLUMNS * Palette::CELL_PIXELS, height = Palette::ROWS * Palette::CELL_PIXELS;
    std::vector<uint8_t> rgba;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            // Each cell of the palette becomes a square of CELL_PIXELS, in the same order of
            // columns and rows that the index colours refer to.
            Rgb c = palette({uint8_t(x / Palette::CELL_PIXELS), uint8_t(y / Palette::CELL_PIXELS), 255});
            rgba.insert(rgba.end(), {c.r, c.g, c.b, 255});
        }
    return png(rgba, width, height);
}

// The pictures of one source file, which are painted and cached together.
struct Work {
    // Key, cache entry and note all go by this path, so a source file is expected to hold one
    // recipe.
    std::string source;
    const Recipe* recipe = nullptr; // null for the palettes
    std::string key;                // folder of the files in the cache
    Files files;
};

// True if the sheet needs a table of its animations. A single frame without a name needs none.
bool needsTable(const Sheet& sheet) {
    return sheet.frames() > 1 || (!sheet.animations.empty() && sheet.animations[0].name != "default");
}

std::string hash(const std::vector<fs::path>& objects) {
    // Runs over the bytes of all files as one stream, so their order counts but their names don't.
    uint64_t h = 14695981039346656037u;
    for (const fs::path& path : objects)
        for (uint8_t byte : read(path)) h = (h ^ byte) * 1099511628211u;
    // 16 hexadecimal digits and the closing zero.
    char text[17];
    std::snprintf(text, sizeof text, "%016llx", static_cast<unsigned long long>(h));
    return text;
}

// A file about the last painting of a source: the key of the source, and then its pictures, a line each.
struct Made {
    std::string key;
    std::set<std::string> paths;

    // A missing note gives an empty key and no paths. It thus matches no work and leads to a new
    // painting.
    explicit Made(const fs::path& path) {
        std::ifstream in(path);
        std::getline(in, key);
        for (std::string line; std::getline(in, line);) paths.insert(line);
    }
    // Pictures that someone deleted by hand are noticed here, although the key is still the same.
    bool stands(const fs::path& folder) const {
        return !paths.empty() && std::ranges::all_of(paths, [&](auto& p) { return fs::exists(folder / p); });
    }
};

fs::path cacheFolder() {
    if (const char* own = std::getenv("KOLV_ART_CACHE")) return own;
    if (const char* home = std::getenv("HOME")) return fs::path(home) / ".cache/kolv-art";
    return fs::temp_directory_path() / "kolv-art";
}

// An entry is a folder laid out like the output, so the path of a file within it is also its name
// in `files`.
bool takeFromCache(const fs::path& entry, Files& files) {
    if (!fs::is_directory(entry)) return false;
    for (const auto& item : fs::recursive_directory_iterator(entry))
        if (item.is_regular_file())
            files[fs::relative(item.path(), entry).generic_string()] = read(item.path());
    fs::last_write_time(entry, fs::file_time_type::clock::now());
    return !files.empty();
}

void keepInCache(const fs::path& entry, const Files& files) {
    // The entry is filled under a temporary name and then renamed as a whole, so another build
    // doesn't find it half written. If the rename fails, this copy is dropped and the build goes
    // on, as the files are still in memory.
    fs::path fresh = entry.string() + "." + std::to_string(getpid());
    for (const auto& [path, bytes] : files) write(fresh / path, bytes);
    std::error_code lost; // set if another build has just stored the same entry
    fs::rename(fresh, entry, lost);
    if (lost) fs::remove_all(fresh);
}

void forgetOld(const fs::path& cache) {
    std::error_code error;
    for (const auto& entry : fs::directory_iterator(cache, error))
        if (fs::file_time_type::clock::now() - entry.last_write_time() > CACHE_LIFETIME)
            fs::remove_all(entry.path(), error);
}
// Turns a path into one flat file name: content/monster/walker/WalkerArt.cpp becomes
// content-monster-walker-WalkerArt.cpp.
std::string noteName(std::string source) {
    std::ranges::replace(source, '/', '-');
    return source;
}

// A recipe's key in the cache is made of its object file and of the painter's, so any change gives a new key.
void name(std::vector<Work>& works, const std::vector<fs::path>& objects) {
    // Starts with all objects and loses those of the works one by one; what is left belongs to the
    // painter. The set also sorts them, so the order in which they are passed doesn't change the
    // hash.
    std::set<fs::path> painter(objects.begin(), objects.end());
    for (Work& work : works) {
        auto made = [&](const fs::path& o) { return o.generic_string().ends_with("/" + work.source + ".o"); };
        auto object = std::ranges::find_if(objects, made);
        if (object == objects.end()) throw std::runtime_error("no object file of " + work.source);
        painter.erase(*object);
        work.key = hash({*object});
    }
    // Must follow the loop above, when all objects of works are out of the set. A change in any
    // remaining object changes every key, so everything is painted anew.
    const std::string own = hash({painter.begin(), painter.end()});
    for (Work& work : works) work.key = own + "-" + work.key;
}

// Paints the pictures of all given sources in parallel.
void paint(const std::vector<Work*>& works) {
    struct Job {
        Work* work;
        const Sheet* sheet;
        const Mood* mood;
        Files files{};
    };
    std::vector<Job> jobs;
    // A deque, as jobs keep pointers to the sheets in it: adding an album at the end doesn't move
    // the earlier ones. It must outlive the parallel part.
    std::deque<Album> albums;
    for (Work* work : works) {
        if (!work->recipe)
            for (const Mood& mood : moods()) jobs.push_back({work, nullptr, &mood});
        else
            for (const Sheet& sheet : albums.emplace_back(work->recipe->album()).sheets)
                jobs.push_back({work, &sheet, nullptr});
    }
    // Each job fills only its own `files`, so no lock is needed; they are merged on one thread
    // afterwards. Paint functions of different sheets run at the same time and mustn't change
    // shared state.
    inParallel(jobs.size(), [&](size_t i) {
        Job& job = jobs[i];
        if (job.mood) {
            job.files["systems/style/palettes/" + std::string(job.mood->id) + ".png"] =
                palettePicture(*job.mood);
            return;
        }
        job.files[job.sheet->path + ".png"] = indexPicture(*job.sheet);
        if (needsTable(*job.sheet)) job.files[job.sheet->path + ".json"] = table(*job.sheet);
    });
    for (Job& job : jobs) job.work->files.merge(job.files);
}
} // namespace

// Each thread takes the next free number until `count` is reached, so slow jobs don't hold up the
// others. An exception that leaves a job ends the program, as nothing catches it in the thread.
void inParallel(size_t count, const std::function<void(size_t)>& job) {
    std::atomic<size_t> next = 0;
    // Declared after `next`, so it is destroyed first. Its threads are joined then, which means
    // that all jobs are done when the function returns.
    std::vector<std::jthread> hands;
    for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i)
        hands.emplace_back([&] {
            for (size_t at; (at = next++) < count;) job(at);
        });
}

Bytes png(const std::vector<uint8_t>& rgba, int width, int height) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = png_uint_32(width), image.height = png_uint_32(height);
    image.format = PNG_FORMAT_RGBA;
    image.flags = PNG_IMAGE_FLAG_FAST;
    // An upper limit for the buffer; the call below puts the true size into `size`, and the buffer
    // is cut to it.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    Bytes bytes(size);
    if (!png_image_write_to_memory(&image, bytes.data(), &size, 0, rgba.data(), 0, nullptr))
        throw std::runtime_error(image.message);
    bytes.resize(size);
    return bytes;
}

void paintAll(const fs::path& folder, const std::vector<fs::path>& objects) {
    std::vector<Work> works{{"art/palettes/Palettes.cpp", nullptr, {}, {}}};
    for (const Recipe* recipe : Recipe::all()) works.push_back({recipe->source, recipe, {}, {}});
    name(works, objects);

    const fs::path cache = cacheFolder(), notes = folder / ".made";
    // These point into `works`, which mustn't grow from here on.
    std::vector<Work*> changed, open;
    for (Work& work : works) {
        Made made(notes / noteName(work.source));
        // The key alone isn't enough, as the pictures must also still be in the folder.
        if (made.key == work.key && made.stands(folder)) continue;
        changed.push_back(&work);
        if (!takeFromCache(cache / work.key, work.files)) open.push_back(&work);
    }
    paint(open);
    for (Work* work : open) keepInCache(cache / work->key, work->files);
    if (!open.empty()) forgetOld(cache);

    // Old files are deleted before new ones are written, as a picture may have moved to another recipe.
    std::set<std::string> known;
    for (const Work& work : works) known.insert(noteName(work.source));
    // Collected first and deleted afterwards, so that the folder doesn't change while it is being
    // listed.
    std::vector<fs::path> gone;
    if (fs::exists(notes))
        for (const auto& note : fs::directory_iterator(notes))
            if (!known.contains(note.path().filename())) gone.push_back(note.path());
    // Notes of sources that no longer have a recipe: their pictures go first and the note last, so
    // an interrupted run can still find the rest.
    for (const fs::path& note : gone) {
        for (const std::string& path : Made(note).paths) fs::remove(folder / path);
        fs::remove(note);
    }
    for (const Work* work : changed)
        for (const std::string& path : Made(notes / noteName(work->source)).paths)
            if (!work->files.contains(path)) fs::remove(folder / path);

    for (const Work* work : changed) {
        std::string note = work->key + "\n";
        for (const auto& [path, bytes] : work->files) write(folder / path, bytes), note += path + "\n";
        // Written after its pictures. If the build stops before this, the old key remains and the
        // source is handled again next time.
        write(notes / noteName(work->source), Bytes(note.begin(), note.end()));
    }
    std::printf("pictures: %zu recipes, %zu painted, %zu from the cache\n", works.size(), open.size(),
                changed.size() - open.size());
}
