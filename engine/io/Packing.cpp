/*
 * Wraps zstd for compression and OpenSSL for base64 and MD5, and makes random ids. The functions
 * share no state. What pack returns goes to unpack together with the plain size, which the caller
 * has to keep. Both decoders return none for input that doesn't fit exactly.
 */
#include "engine/io/Packing.h"
#include "engine/core/Text.h"
#include <algorithm>
#include <climits>
#include <openssl/evp.h>
#include <random>
#include <zstd.h>

Bytes pack(std::span<const uint8_t> plain) {
    // Reserves room for the worst case, since incompressible data grows a little; the result is
    // then cut to the size really written.
    Bytes packed(ZSTD_compressBound(plain.size()));
    packed.resize(
        ZSTD_compress(packed.data(), packed.size(), plain.data(), plain.size(), ZSTD_CLEVEL_DEFAULT));
    return packed;
}
std::optional<Bytes> unpack(std::span<const uint8_t> packed, int64_t plainSize, int64_t most) {
    if (plainSize < 0 || plainSize > most) return {};
    // Compares `plainSize` with the size in the packed data before allocating memory, as a peer may claim any
    // size.
    if (ZSTD_getFrameContentSize(packed.data(), packed.size()) != uint64_t(plainSize)) return {};
    Bytes plain(static_cast<size_t>(plainSize));
    size_t size = ZSTD_decompress(plain.data(), plain.size(), packed.data(), packed.size());
    // A successful call must also have filled the buffer completely.
    if (ZSTD_isError(size) || size != plain.size()) return {};
    return plain;
}

std::string toBase64(std::span<const uint8_t> bytes) {
    // One piece of 3,145,728 bytes becomes 4,194,304 letters, so the pieces can simply be joined.
    constexpr size_t PIECE_BYTES = 3 << 20; // OpenSSL takes an int as length; multiples of 3 need no padding
    std::string text;
    for (; !bytes.empty(); bytes = bytes.subspan(std::min(PIECE_BYTES, bytes.size()))) {
        size_t length = std::min(PIECE_BYTES, bytes.size()), old = text.size();
        // The extra byte is for the zero that EVP_EncodeBlock puts at the end. For 4 bytes this
        // makes room for (4 + 2) / 3 * 4 + 1 = 9; 8 are reported as written, and the resize below
        // drops the zero.
        text.resize(old + (length + 2) / 3 * 4 + 1);
        int written =
            EVP_EncodeBlock(reinterpret_cast<uint8_t*>(text.data() + old), bytes.data(), int(length));
        text.resize(old + size_t(written));
    }
    return text;
}
std::optional<Bytes> fromBase64(std::string_view text) {
    if (text.size() % 4 != 0 || text.size() > INT_MAX) return {};
    size_t filling = text.ends_with("==") ? 2 : text.ends_with('=') ? 1 : 0;
    // '=' may only stand in the filling at the end. Without any, find returns npos, which is never
    // below the size.
    if (text.find('=') < text.size() - filling) return {};
    Bytes bytes(text.size() / 4 * 3);
    int size = EVP_DecodeBlock(bytes.data(), reinterpret_cast<const uint8_t*>(text.data()), int(text.size()));
    // The decoder returns -1 for foreign characters. It counts filling as zero bytes, so "TQ=="
    // gives 3 bytes here, of which the next step keeps 1.
    if (size != int(bytes.size())) return {};
    bytes.resize(bytes.size() - filling);
    return bytes;
}

std::string md5Hex(std::string_view text) {
    uint8_t digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    EVP_Digest(text.data(), text.size(), digest, &size, EVP_md5(), nullptr);
    std::string hex;
    for (unsigned i = 0; i < size; ++i) hex += formatted("%02x", digest[i]);
    return hex;
}
std::string makeUuid() {
    std::random_device chance; // the system's random source
    uint32_t a = chance(), b = chance(), c = chance(), d = chance();
    // The fixed 4 is the version. 0x8000 with 14 random bits gives 0x8000 to 0xbfff, so the fourth
    // group begins with 8, 9, a or b, as the standard's variant demands.
    return formatted("%08x-%04x-4%03x-%04x-%04x%08x", a, b >> 16, b & 0xfff, 0x8000 | (c >> 16 & 0x3fff),
                     c & 0xffff, d);
}
