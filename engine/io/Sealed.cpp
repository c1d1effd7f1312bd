/*
 * Seals texts with a key derived from a pass phrase, and opens them again. A sealed file is a Head
 * followed by the encrypted text, which is as long as the plain one. Writing and reading share
 * run, which works in place on the bytes behind the head and either fills in or tests the head's
 * check. The older format has its own reader with another layout, key and cipher.
 */
#include "engine/io/Sealed.h"
#include "engine/io/Packing.h"
#include <algorithm>
#include <array>
#include <climits>
#include <cstring>
#include <openssl/evp.h>
#include <openssl/rand.h>

namespace {

// The beginning of a sealed file; the encrypted text follows.
struct Head {
    // The struct holds only byte arrays and so has no padding: its 4 + 16 + 12 + 16 = 48 bytes are
    // copied to and from the file as they are. Changing their order or sizes makes existing files
    // unreadable.
    std::array<char, 4> mark = {'K', 'V', 'S', '1'};
    std::array<uint8_t, 16> salt;
    // 12 bytes is the default nonce length of GCM in OpenSSL, so run doesn't have to set it.
    std::array<uint8_t, 12> nonce;
    std::array<uint8_t, 16> check;
};
using Key = std::array<uint8_t, 32>;
using Cipher = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

// Derives the key at a low cost, 4 ms and 1 MB, as the game must be able to save between two frames.
Key keyFor(std::string_view phrase, const Head& head) {
    // scrypt needs about 128 * COST * BLOCK bytes, here 1 MB, well below the limit. Other values
    // for COST, BLOCK or LANES give another key, and existing files could no longer be opened.
    constexpr uint64_t COST = 1024, BLOCK = 8, LANES = 1, MOST_MEMORY_BYTES = 16 << 20;
    Key key{};
    EVP_PBE_scrypt(phrase.data(), phrase.size(), head.salt.data(), head.salt.size(), COST, BLOCK, LANES,
                   MOST_MEMORY_BYTES, key.data(), key.size());
    return key;
}

// Encrypts or decrypts. The check only covers the text, but also fails if the salt or nonce was changed.
bool run(bool sealing, std::string_view phrase, Head& head, uint8_t* bytes, size_t size) {
    Cipher cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    // The tag exists only after the last encryption step, but has to be known before the last
    // decryption step. So check runs at the end when sealing, and before the text when opening.
    int done = 0, control = sealing ? EVP_CTRL_GCM_GET_TAG : EVP_CTRL_GCM_SET_TAG;
    auto check = [&] {
        return EVP_CIPHER_CTX_ctrl(cipher.get(), control, int(head.check.size()), head.check.data()) == 1;
    };
    // The chain stops at the first step that fails. The size is tested first because OpenSSL takes
    // it as an int.
    return size <= INT_MAX &&
           EVP_CipherInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, keyFor(phrase, head).data(),
                             head.nonce.data(), sealing) == 1 &&
           (sealing || check()) && EVP_CipherUpdate(cipher.get(), bytes, &done, bytes, int(size)) == 1 &&
           EVP_CipherFinal_ex(cipher.get(), bytes + done, &done) == 1 && (!sealing || check());
}

std::optional<Bytes> read(const Folder& folder, std::string_view path, SealFault& fault) {
    FileError error;
    auto whole = folder.readBytes(path, &error);
    // Tells a file that doesn't exist from one that can't be read, so that a caller can treat the
    // first case as a fresh start.
    if (!whole) fault = error == std::errc::no_such_file_or_directory ? SealFault::Missing : SealFault::Other;
    return whole;
}

} // namespace

FileError writeSealed(const Folder& folder, std::string_view path, std::string_view text,
                      std::string_view phrase) {
    Head head;
    Bytes whole(sizeof head + text.size());
    std::copy(text.begin(), text.end(), whole.begin() + sizeof head);
    // Each writing draws a new salt and nonce, so the same text gives a different file every time.
    // GCM must not use a nonce twice with the same key.
    if (RAND_bytes(head.salt.data(), int(head.salt.size())) != 1 ||
        RAND_bytes(head.nonce.data(), int(head.nonce.size())) != 1 ||
        !run(true, phrase, head, whole.data() + sizeof head, text.size()))
        return std::make_error_code(std::errc::io_error);
    // The head is copied last, as run has only now filled in its check.
    std::memcpy(whole.data(), &head, sizeof head);
    return folder.writeBytes(path, whole);
}

Unsealed readSealed(const Folder& folder, std::string_view path, std::string_view phrase) {
    SealFault fault = SealFault::None;
    auto whole = read(folder, path, fault);
    if (!whole) return {fault, ""};
    Head head;
    // Keeps the expected mark, because the memcpy below overwrites the one in head.
    auto mark = head.mark;
    // This also keeps the subtraction for the size below from wrapping around.
    if (whole->size() < sizeof head) return {SealFault::Damaged, ""};
    std::memcpy(&head, whole->data(), sizeof head);
    uint8_t* text = whole->data() + sizeof head;
    size_t size = whole->size() - sizeof head;
    // run has changed the bytes in place even if the check fails, so they are dropped unless it
    // succeeds.
    if (head.mark != mark || !run(false, phrase, head, text, size)) return {SealFault::Damaged, ""};
    return {SealFault::None, {reinterpret_cast<const char*>(text), size}};
}

Unsealed readOldSealed(const Folder& folder, std::string_view path, std::string_view phrase) {
    // In this layout the length of the text is in bytes 24 to 31, and the encrypted blocks start
    // at byte 32.
    constexpr size_t HEAD_BYTES = 32, LENGTH_OFFSET = 24, BLOCK_BYTES = 16;
    SealFault fault = SealFault::None;
    auto whole = read(folder, path, fault);
    if (!whole) return {fault, ""};
    uint64_t length = 0;
    if (whole->size() < HEAD_BYTES) return {SealFault::Damaged, ""};
    std::memcpy(&length, whole->data() + LENGTH_OFFSET, sizeof length);
    // Rounds down to whole cipher blocks: of a file with 75 bytes, 43 follow the head, and 32 of
    // them are decrypted.
    size_t room = (whole->size() - HEAD_BYTES) / BLOCK_BYTES * BLOCK_BYTES;
    // A length beyond the blocks means that the file was cut short or isn't of this format.
    if (length > room || room > INT_MAX) return {SealFault::Damaged, ""};

    std::string key = md5Hex(phrase); // the 32 letters are used as the 256-bit key
    Cipher cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    std::string text(room, '\0');
    int done = 0;
    if (EVP_DecryptInit_ex(cipher.get(), EVP_aes_256_ecb(), nullptr,
                           reinterpret_cast<const uint8_t*>(key.data()), nullptr) != 1 ||
        EVP_CIPHER_CTX_set_padding(cipher.get(), 0) != 1 ||
        EVP_DecryptUpdate(cipher.get(), reinterpret_cast<uint8_t*>(text.data()), &done,
                          whole->data() + HEAD_BYTES, int(room)) != 1)
        return {SealFault::Damaged, ""};
    // Padding is switched off, so only the stored length tells where the text ends within the last
    // block.
    text.resize(length);
    return {SealFault::None, text};
}
