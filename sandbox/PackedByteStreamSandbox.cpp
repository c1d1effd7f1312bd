/*
 * Packs one sample and unpacks the same bytes, so that the log shows the values before and after.
 * Reals become whole numbers by fixed factors and are joined in two words, which travel lowest
 * byte first. Both directions share the offsets, masks and factors below, so a changed field must
 * still fit beside its neighbours.
 */
#include "sandbox/PackedByteStreamSandbox.h"
#include "engine/core/Text.h"
#include "engine/scene/Program.h"
#include <algorithm>

REGISTER(PackedByteStreamSandbox, c) {}

// Two words of 64 bits, from the lowest bit on:
//   1: y (26), x (25) and its sign, rotation (9; a negative one sets all bits above as well)
//   2: y velocity (22) and its sign, x velocity (22) and its sign, uid (12)
namespace {
constexpr int POSITION_BIT_SIZE = 26, VELOCITY_BIT_SIZE = 23;
// Rotation starts at bit 52, above both positions, and the uid at bit 46, above both velocities.
constexpr int ROTATION_OFFSET = 2 * POSITION_BIT_SIZE, UID_OFFSET = 2 * VELOCITY_BIT_SIZE;
constexpr double POSITION_FACTOR = 1000, VELOCITY_FACTOR = 10000, ROTATION_FACTOR = 512;
// With the factors, x reaches 33554.431 and a velocity 419.4303 either way.
constexpr int64_t POSITION_BIT_HEX = (1 << 25) - 1, Y_POSITION_BIT_HEX = (1 << 26) - 1;
constexpr int64_t VELOCITY_BIT_HEX = (1 << 22) - 1, ROTATION_BIT_HEX = 511, UID_BIT_HEX = 4095;
constexpr uint64_t X_POSITION_SIGN_BIT = 1ull << 51, X_VELOCITY_SIGN_BIT = 1ull << 45;
constexpr uint64_t Y_VELOCITY_SIGN_BIT = 1ull << 22;
constexpr double Y_POSITION_SHIFT = 100; // keeps heights above the ground positive
constexpr int64_t UID = 499;

// Binary digits, collected from the lowest on and then reversed: 5 gives 101, -5 gives -101. The
// loop tests at its end, so that 0 gives one digit.
std::string digits(int64_t number) {
    std::string text;
    // Negated as unsigned, since the lowest int64_t has no positive counterpart.
    uint64_t left = number < 0 ? -uint64_t(number) : uint64_t(number);
    do text += char('0' + left % 2);
    while (left /= 2);
    if (number < 0) text += '-';
    return {text.rbegin(), text.rend()};
}
template <class... Values> void print(std::string_view pattern, const Values&... values) {
    Program::current->log.info(formatted(pattern, values...));
}
void printNumber(std::string_view title, int64_t packed, double real) {
    print(std::string(title) + ": %d (%.2f)", packed, real);
    print("Binary: %s", digits(packed));
}
void printNumber(std::string_view title, int64_t packed) {
    print(std::string(title) + ": %d", packed);
    print("Binary: %s", digits(packed));
}

struct Word { // logs each part that is added
    uint64_t bits = 0;
    Word() { tell("Intialize"); }
    // The exclusive or works like an addition only while the parts don't overlap. A bit that is
    // added twice would be cleared.
    void add(std::string_view title, uint64_t part) { bits ^= part, tell(title); }
    void tell(std::string_view title) const {
        print(std::string(title) + ": %s", PackedByteStreamSandbox::binaryStringWithLength(int64_t(bits)));
    }
};
// Joins eight bytes, the lowest first. Bytes beyond the end of the buffer count as zero.
uint64_t readWord(const Bytes& buffer, size_t from) {
    uint64_t word = 0;
    for (size_t i = 0; i < 8 && from + i < buffer.size(); ++i) word |= uint64_t(buffer[from + i]) << 8 * i;
    return word;
}
// Drops the sign, which has a bit of its own, and cuts off the fraction. Too large values stop at
// the limit: a velocity of -500 would be 5000000 and becomes 4194303.
int64_t magnitude(double value, double factor, int64_t most) {
    return int64_t(std::min(std::fabs(value) * factor, double(most)));
}
} // namespace

// The length counts a minus as well. A word whose highest bit is set is shown as a negative
// number.
std::string PackedByteStreamSandbox::binaryStringWithLength(int64_t number) {
    std::string text = digits(number);
    return formatted("%s (%d)", text, text.size());
}

Bytes PackedByteStreamSandbox::createPackedCarryableStream(const Transform& transform, Vec2 linearVelocity) {
    Vec2 at = transform.position, speed = linearVelocity;
    constexpr double Y_MOST = (1 << POSITION_BIT_SIZE) / POSITION_FACTOR - Y_POSITION_SHIFT;
    int64_t x = magnitude(at.x, POSITION_FACTOR, POSITION_BIT_HEX);
    // The shift comes before the clamp, so heights below -100 become 0. A height of 0.5 is stored
    // as 100500. The upper limit keeps the number below 2^26, or it would run into the bits of x.
    auto y = int64_t(std::clamp(at.y + Y_POSITION_SHIFT, 0.0, Y_MOST) * POSITION_FACTOR);
    // A whole turn has 512 steps, so a quarter turn is 128.
    auto turn = int64_t(transform.rotation() / TAU * ROTATION_FACTOR);
    printNumber("X Position", x, at.x);
    printNumber("Y Position", y, at.y);
    printNumber("UID", UID);
    Word place;
    place.add("With X", uint64_t(x) << POSITION_BIT_SIZE);
    place.add("With Y", uint64_t(y));
    if (at.x < 0) place.add("With X S", X_POSITION_SIGN_BIT);
    // The highest part of this word, so the extra bits that a negative turn sets above its nine
    // hit nothing else.
    place.add("With Rotation", uint64_t(turn) << ROTATION_OFFSET);

    int64_t vx = magnitude(speed.x, VELOCITY_FACTOR, VELOCITY_BIT_HEX);
    int64_t vy = magnitude(speed.y, VELOCITY_FACTOR, VELOCITY_BIT_HEX);
    printNumber("X Velocity", vx, speed.x);
    printNumber("Y Velocity", vy, speed.y);
    Word motion;
    motion.add("With X", uint64_t(vx) << VELOCITY_BIT_SIZE);
    motion.add("With Y", uint64_t(vy));
    motion.add("With Sign",
               (speed.x < 0 ? X_VELOCITY_SIGN_BIT : 0) | (speed.y < 0 ? Y_VELOCITY_SIGN_BIT : 0));
    motion.add("With UID", uint64_t(UID) << UID_OFFSET);

    Bytes buffer;
    // Shifts fix the order of the bytes, whatever the byte order of the machine.
    for (uint64_t word : {place.bits, motion.bits})
        for (int i = 0; i < 8; ++i) buffer.push_back(uint8_t(word >> 8 * i));
    return buffer;
}

// Logs what the packing kept. Missing bytes read as zero, so an empty buffer gives x 0 and y -100.
void PackedByteStreamSandbox::unpackCarryableData(const Bytes& buffer) {
    uint64_t place = readWord(buffer, 0), motion = readWord(buffer, 8);
    print("Input: %s", digits(int64_t(place)));
    // Without a sign bit the result is never negated. A turn of -128 therefore comes back as 384,
    // three quarters of a turn, which is the same direction.
    auto part = [](uint64_t word, int from, int64_t mask, uint64_t sign = 0) {
        auto bits = int64_t(word >> from) & mask;
        return word & sign ? -bits : bits;
    };
    int64_t x = part(place, POSITION_BIT_SIZE, POSITION_BIT_HEX, X_POSITION_SIGN_BIT);
    int64_t y = part(place, 0, Y_POSITION_BIT_HEX), turn = part(place, ROTATION_OFFSET, ROTATION_BIT_HEX);
    int64_t vx = part(motion, VELOCITY_BIT_SIZE, VELOCITY_BIT_HEX, X_VELOCITY_SIGN_BIT);
    int64_t vy = part(motion, 0, VELOCITY_BIT_HEX, Y_VELOCITY_SIGN_BIT);
    printNumber("X Position", x, double(x) / POSITION_FACTOR);
    printNumber("Y Position", y, double(y) / POSITION_FACTOR - Y_POSITION_SHIFT);
    printNumber("UID", part(motion, UID_OFFSET, UID_BIT_HEX));
    printNumber("Rotation", turn, double(turn) / ROTATION_FACTOR * TAU);
    printNumber("X Velocity", vx, double(vx) / VELOCITY_FACTOR);
    printNumber("Y Velocity", vy, double(vy) / VELOCITY_FACTOR);
}

void PackedByteStreamSandbox::onReady() {
    Bytes packed = createPackedCarryableStream(Transform({-303.2, 532.2}, PI / 2), {-21.2, 22.3});
    print("============================");
    unpackCarryableData(packed);
    Program::current->quit();
}
