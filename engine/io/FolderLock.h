// Keeps other programs of the same player from changing files in a folder, as long as the object exists. All of
// them have to ask for the lock. It ends with its program. A file system without locks gives it to everybody.
//   FolderLock lock(files.player);   // waits until no other program has it
#pragma once
#include "engine/io/Files.h"

class FolderLock {
public:
    enum class Wait : uint8_t { Yes, No };
    explicit FolderLock(const Folder& folder, Wait wait = Wait::Yes);
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;
    explicit operator bool() const {
        return !isTaken;
    } // false: another program has it, and this one didn't wait

private:
    int handle;
    bool isTaken = false;
};
