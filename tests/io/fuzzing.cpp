// Reading a damaged file must end, do no harm, and only take memory in proportion to the file's size.
//   KOLV_FUZZ=60 ./check io      goes on for a minute
#include "engine/core/ByteForm.h"
#include "engine/io/Json.h"
#include "engine/io/Packing.h"
#include "engine/io/Sealed.h"
#include "engine/io/Settings.h"
#include "engine/math/Random.h"
#include "engine/render/Image.h"
#include "tests/io/temporary.h"
#include <algorithm>
#include <chrono>
#include <functional>
#include <sanitizer/allocator_interface.h>

namespace {
// Sum of the sizes requested while `counting` is set. Freed memory isn't subtracted, so this is
// all that a read asks for, not its peak.
size_t allocated = 0;
// The hook runs for allocations on other threads too. Since each thread has its own flag, which
// starts as false, only those of the test's thread are added, and `allocated` needs no lock.
thread_local bool counting = false;

Bytes bytesOf(std::string_view text) { return {text.begin(), text.end()}; }
std::string_view textOf(const Bytes& bytes) {
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

// Works on its own copy, so the sound file can be damaged afresh each round.
Bytes damaged(Bytes bytes, Random& dice) {
    if (dice.chance(0.3)) bytes.resize(size_t(dice.whole(0, int(bytes.size()))));
    // A file cut down to nothing is a case of its own; the steps below need at least one byte to
    // choose from.
    if (bytes.empty()) return bytes;
    if (dice.chance(0.1)) std::ranges::generate(bytes, [&] { return uint8_t(dice.whole()); });
    for (int flips = dice.whole(0, 4); flips > 0; --flips)
        bytes[size_t(dice.whole(0, int(bytes.size()) - 1))] = uint8_t(dice.whole());
    // Repeats a piece of the file, so that its lengths no longer fit.
    size_t from = size_t(dice.whole(0, int(bytes.size()) - 1)),
           length = std::min(bytes.size() - from, size_t(16));
    if (dice.chance(0.2)) bytes.insert(bytes.begin() + long(from), &bytes[from], &bytes[from] + length);
    return bytes;
}
} // namespace

TEST_CASE_FIXTURE(TemporaryFolder, "reading a damaged file takes little memory and does no harm") {
    Folder folder(path);
    const std::string phrase = "0123456789abcdef";
    Dict save{
        {"version", 4}, {"cells", List{Vec2i(1, 2), 3.5, "é\n"}}, {"runs", Dict{{"a", List{true, Value()}}}}};
    Image picture(9, 5);
    picture.fill({0.2, 0.4, 0.6, 0.8});
    Bytes oldSave = *fromBase64("AQIDBAECAwQFBQUFBQUFBQUFBQUFBQUFKQAAAAAAAABMvzh9hG1ZOOxId/"
                                "nOqNc0sGJRmoiI1m1beV9rQ5i4pycB+YQgB9sYWswsPHEthjQ=");
    struct Kind {
        const char* name;
        Bytes sound;
        std::function<void(const Bytes&)> read;
        size_t most; // most bytes of memory, besides 300 for each byte of the file
    };
    const Kind kinds[] = {
        {"a save in JSON", bytesOf(toJson(save, JsonLook::Indented)), [](auto& in) { fromJson(textOf(in)); },
         10'000},
        {"settings", bytesOf(toSettings({{"a", save}})), [](auto& in) { fromSettings(textOf(in)); }, 10'000},
        {"packed bytes", pack(toBytes(save)), [](auto& in) { unpack(in, 5000, 10'000); }, 400'000},
        {"a picture", picture.toPng(), [](auto& in) { Image::fromPng(in); }, 1'000'000},
        {"an older sealed save", oldSave,
         [&](auto& in) {
             counting = false; // the memory for writing the file doesn't count
             folder.writeBytes("old", in);
             counting = true;
             fromJson(readOldSealed(folder, "old", phrase).text);
         },
         100'000},
    };
    // The hooks are plain function pointers, so the lambdas can't capture anything and the
    // counters live outside the test. A hook must not allocate, or it would call itself.
    __sanitizer_install_malloc_and_free_hooks(
        [](const volatile void*, size_t size) {
            if (counting) allocated += size;
        },
        [](const volatile void*) {});

    const char* wished = std::getenv("KOLV_FUZZ");
    // Without the variable the test runs for a second. `atof` gives 0 for text that isn't a
    // number, which leaves no time for a round.
    auto end =
        std::chrono::steady_clock::now() + std::chrono::duration<double>(wished ? std::atof(wished) : 1);
    // The fixed seed gives ordinary runs the same series of inputs; only how far they get depends
    // on the machine.
    Random dice(uint64_t(wished ? time(nullptr) : 11));
    // lets libraries allocate what they keep from their first use
    for (auto& kind : kinds) kind.read(kind.sound);
    int rounds = 0;
    for (; std::chrono::steady_clock::now() < end; ++rounds)
        for (auto& kind : kinds) {
            Bytes input = damaged(kind.sound, dice);
            allocated = 0, counting = true;
            kind.read(input);
            counting = false;
            // As settings, a file of 100 bytes may ask for 10'000 + 300 * 100 = 40'000 bytes.
            if (allocated <= kind.most + 300 * input.size()) continue;
            // Shows the input as Base64, so that a failure can be repeated without the dice.
            CAPTURE(toBase64(input));
            FAIL(std::string(kind.name) << " takes " << allocated << " bytes of memory");
        }
    MESSAGE(rounds, " rounds");
}
