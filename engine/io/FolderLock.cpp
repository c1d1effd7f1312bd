/*
 * Takes an exclusive flock on the folder itself, so no separate lock file is needed. Closing the
 * handle gives the lock back.
 */
#include "engine/io/FolderLock.h"
#include <cerrno>
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

FolderLock::FolderLock(const Folder& folder, Wait wait)
    : handle(open(folder.root().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {
    if (handle < 0) return;
    int how = wait == Wait::Yes ? LOCK_EX : LOCK_EX | LOCK_NB, result;
    do result = flock(handle, how);
    while (result < 0 && errno == EINTR);
    // Other errors, such as a folder that can't be opened, don't count as taken.
    isTaken = result < 0 && errno == EWOULDBLOCK;
}
FolderLock::~FolderLock() {
    if (handle >= 0) close(handle);
}
