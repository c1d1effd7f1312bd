/*
 * Turns the table of sounds into recordings, loads their samples and hands them out as stereo
 * floats. A Library maps names to recordings; `want` queues one for the worker thread, or loads it
 * at once when there is no worker. `fetch` then fills in either decoded samples or the compressed
 * bytes. A Reader needs a recording that is ready and keeps a position of its own, so several can
 * read the same one. The mutex guards the queue, `inWork` and `closing`, but isn't held while a
 * file is read.
 */
#include "engine/audio/Recording.h"
#include "engine/io/Json.h"
#include "engine/scene/Program.h"
#include <algorithm>
#include <map>

constexpr auto SOUNDS_FOLDER = "sound/", SOUNDS_FILE = "sound/sounds.json";
constexpr float LARGEST_SAMPLE = 32767;

// Clamped first, as a louder value wouldn't fit into 16 bits: 1.5 becomes 32767 and -1 becomes
// -32767.
static int16_t toSample(float value) { return int16_t(std::clamp(value, -1.0f, 1.0f) * LARGEST_SAMPLE); }

void Recording::fill(std::span<const float> from, int sides) {
    channels = sides;
    samples.resize(from.size());
    std::ranges::transform(from, samples.begin(), toSample);
    // Set last, because another thread may read the samples as soon as this is true.
    ready = true;
}

// ---- reading ----

Reader::Reader(const Recording& recording, double from)
    : recording(recording), at(size_t(from * SAMPLES_PER_SECOND + 0.5)),
      total(recording.samples.size() / size_t(recording.channels)) {
    if (!recording.packed.empty()) {
        music = std::make_unique<Vorbis>(recording.packed);
        total = music->length();
    }
    // A start beyond the end wraps in a loop and stays at the end otherwise: with 48000 samples,
    // 1.5 seconds are sample 72000, which becomes 24000 or 48000. Testing `total` avoids a
    // division by zero.
    at = recording.loops && total ? at % total : std::min(at, total);
    if (music && at > 0) music->seek(at);
}

size_t Reader::readOn(float* stereo, size_t most) {
    most = std::min(most, total - at);
    if (music) {
        size_t count = music->read(stereo, most);
        // If the decoder gives nothing, the position jumps to the end, or `isOver` would stay
        // false for a sound that doesn't loop.
        at = count ? at + count : total;
        return count;
    }
    auto channels = size_t(recording.channels);
    const int16_t* from = recording.samples.data() + at * channels;
    for (size_t i = 0; i < most; ++i, from += channels) {
        stereo[2 * i] = from[0] * (1 / LARGEST_SAMPLE);
        // With one channel this is from[0] again, so both sides get the same sample.
        stereo[2 * i + 1] = from[channels - 1] * (1 / LARGEST_SAMPLE);
    }
    at += most;
    return most;
}

void Reader::read(float* stereo, size_t count) {
    while (count > 0) {
        if (at >= total && recording.loops) {
            at = 0;
            if (music) music->seek(0);
        }
        // Tested again after the rewind, as a loop without any samples is at its end even at 0.
        if (at >= total) return void(std::fill_n(stereo, 2 * count, 0.0f));
        size_t came = readOn(stereo, count);
        if (came == 0) return void(std::fill_n(stereo, 2 * count, 0.0f)); // the file is damaged
        stereo += 2 * came;
        count -= came;
    }
}
void Reader::skip(size_t count) {
    float thrown[2 * 512];
    // Reading moves the position, so loops wrap here as they do when heard. 1200 samples go as
    // 512, 512 and 176.
    for (; count > 0 && !isOver(); count -= std::min<size_t>(count, 512))
        read(thrown, std::min<size_t>(count, 512));
}

// ---- the table ----

Library::Library(const Folder& made, Log& log, bool background) : made(made), log(log) {
    // Done before the worker starts, so filling the table needs no lock.
    readTable();
    if (background) worker = Program::current->thread([this] { work(); });
}
Library::~Library() {
    if (!worker.joinable()) return;
    {
        // Without the lock, `closing` could change after the worker has tested it but before it
        // sleeps. It would miss the call, and `join` would wait forever.
        std::lock_guard lock(busy);
        closing = true;
    }
    called.notify_one();
    worker.join();
}

void Library::readTable() {
    auto text = made.readText(SOUNDS_FILE);
    if (!text) return; // programs without a build's sounds are silent
    TextFault fault;
    Dict table = fromJson(*text, &fault).dict();
    if (fault.code) log.error(std::string(SOUNDS_FILE) + ": " + fault.message);
    std::map<std::string, Recording*> files;
    for (auto& [name, entry] : table) {
        Dict told = entry.dict();
        // Names with the same file share one recording, which takes its length and loop from the
        // first of their entries.
        Recording*& recording = files[told.get("file", "")];
        if (!recording) {
            // A deque doesn't move its elements when it grows at the end, so the pointers in
            // `names` stay valid.
            recording = &all.emplace_back();
            recording->file = told.get("file", "");
            recording->length = told.get("length", 0.0);
            recording->loops = told.get("loop", false);
        }
        names[name.text()] = recording;
    }
}
Recording* Library::find(std::string_view name) const {
    auto found = names.find(name);
    return found == names.end() ? nullptr : found->second;
}

// ---- samples ----

void Library::want(Recording& recording) {
    if (recording.ready) return;
    if (!worker.joinable()) return fetch(recording);
    {
        std::lock_guard lock(busy);
        // The worker may have read the sound since the first check. Reading it again would change samples
        // that are playing.
        if (recording.ready || &recording == inWork) return;
        if (std::ranges::find(wanted, &recording) != wanted.end()) return;
        wanted.push_back(&recording);
    }
    called.notify_one();
}
void Library::wantNow(Recording& recording) {
    want(recording);
    std::lock_guard lock(busy);
    // A sound that is loaded or in work is no longer queued, and nothing happens. Otherwise it
    // moves to the front and the rest keep their order: A, B, C with C wanted becomes C, A, B.
    if (auto place = std::ranges::find(wanted, &recording); place != wanted.end())
        std::rotate(wanted.begin(), place, place + 1);
}
void Library::work() {
    std::unique_lock lock(busy);
    while (true) {
        called.wait(lock, [&] { return closing || !wanted.empty(); });
        if (closing) return;
        // Noted under the same lock that takes it off the queue, so `want` finds the sound in one
        // place or the other and doesn't queue it twice.
        inWork = wanted.front();
        wanted.pop_front();
        lock.unlock();
        fetch(*inWork);
        lock.lock();
        inWork = nullptr;
    }
}
void Library::fetch(Recording& recording) {
    Bytes packed = made.readBytes(SOUNDS_FOLDER + recording.file).value_or(Bytes());
    if (recording.isDecodedWhilePlaying()) {
        recording.packed = std::move(packed);
    } else {
        Vorbis sound(packed);
        // Channels beyond the second aren't read.
        auto channels = size_t(recording.channels = std::min(sound.channels(), 2));
        recording.samples.reserve(sound.length() * channels);
        float part[2 * 1024];
        // The decoder gives pairs even for one channel; the inner loop then keeps only the first
        // of each pair.
        while (size_t count = sound.read(part, 1024))
            for (size_t i = 0; i < count; ++i)
                for (size_t side = 0; side < channels; ++side)
                    recording.samples.push_back(toSample(part[2 * i + side]));
        if (recording.samples.empty()) log.error("the sound " + recording.file + " can't be read");
    }
    recording.ready = true;
}
