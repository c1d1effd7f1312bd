/*
 * Seals texts in a temporary folder, then opens them with right and wrong phrases, and after they
 * were changed, cut or never written. A wrong phrase gives the same fault as a damaged file. Files
 * in the old form need `readOldSealed`, which the caller must choose, because `readSealed` reports
 * them as damaged.
 */
#include "engine/io/Sealed.h"
#include "engine/io/Packing.h"
#include "tests/io/temporary.h"

TEST_CASE_FIXTURE(TemporaryFolder, "a sealed file opens only with its phrase, and only unchanged") {
    Folder folder(path);
    const std::string text = "{\"runCount\": 7}", phrase = "0123456789abcdef";
    // Writing returns something true only when it fails.
    CHECK_FALSE(writeSealed(folder, "a", text, phrase));
    CHECK_FALSE(writeSealed(folder, "b", text, phrase));
    CHECK_FALSE(writeSealed(folder, "empty", "", phrase));
    CHECK(readSealed(folder, "a", phrase).text == text);
    // The text is empty after a fault too, so only `fault` shows that this worked.
    CHECK(readSealed(folder, "empty", phrase).fault == SealFault::None);
    Bytes bytes = *folder.readBytes("a");
    CHECK(bytes != *folder.readBytes("b")); // each file has a new salt and nonce

    CHECK(readSealed(folder, "missing", phrase).fault == SealFault::Missing);
    CHECK(readSealed(folder, "", phrase).fault == SealFault::Other);
    CHECK(readSealed(folder, "a", "0123456789abcdeF").fault == SealFault::Damaged);
    // Flips one bit in each byte in turn, so that no part of the file, whatever it holds, may go
    // unchecked.
    for (size_t i = 0; i < bytes.size(); ++i) {
        Bytes changed = bytes;
        changed[i] ^= 1;
        CHECK_FALSE(folder.writeBytes("changed", changed));
        auto read = readSealed(folder, "changed", phrase);
        CHECK(read.fault == SealFault::Damaged);
        // A damaged file must not hand out a part of its text either.
        CHECK(read.text == "");
    }
    for (size_t size : {size_t(0), size_t(20), bytes.size() - 1}) {
        CHECK_FALSE(folder.writeBytes("cut", std::span(bytes).first(size)));
        CHECK(readSealed(folder, "cut", phrase).fault == SealFault::Damaged);
    }
}

TEST_CASE_FIXTURE(TemporaryFolder, "files sealed by earlier versions are still read") {
    Folder folder(path);
    Bytes old = *fromBase64("AQIDBAECAwQFBQUFBQUFBQUFBQUFBQUFKQAAAAAAAABMvzh9hG1ZOOxId/"
                            "nOqNc0sGJRmoiI1m1beV9rQ5i4pycB+YQgB9sYWswsPHEthjQ=");
    CHECK_FALSE(folder.writeBytes("old", old));
    CHECK(readSealed(folder, "old", "0123456789abcdef").fault == SealFault::Damaged);
    CHECK(readOldSealed(folder, "old", "0123456789abcdef").text ==
          "{\"runCount\":7,\"ostTarrowId\":\"tarrow1 é\"}");
    CHECK(readOldSealed(folder, "missing", "").fault == SealFault::Missing);
    old[28] = 1; // claims a length beyond the end of the file
    CHECK_FALSE(folder.writeBytes("old", old));
    CHECK(readOldSealed(folder, "old", "0123456789abcdef").fault == SealFault::Damaged);
}
