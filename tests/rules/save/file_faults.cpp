/*
 * Replaces the system's file calls so that a test can make a chosen one fail or end the process
 * there. Each function asks blocked() first and, if nothing is to happen, passes the call on to
 * the real one, except for fsync, which just succeeds. The calls of all five are counted together,
 * from 1, until stop() returns the count.
 */
#include "tests/rules/save/file_faults.h"

#include <dlfcn.h>
#include <fcntl.h>
#include <stdio.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <cstdarg>
#include <utility>

namespace {

std::atomic<int> calls, wanted, code;
std::atomic<bool> watching, following, killing;

bool blocked() {
    if (!watching) return false;
    const int call = ++calls;
    // With following set, the calls after the wanted one fail too, as on a disk that stays full.
    if (call != wanted && !(following && call > wanted)) return false;
    // _exit runs no destructors or exit handlers and flushes no buffers, much like a process that
    // is killed.
    if (killing) _exit(FileFaults::killed);
    errno = code;
    return true;
}

// The system's own function, behind the one of the same name below.
template <class F, class... A>
auto real(F*, const char* name, A... arguments) {
    return reinterpret_cast<F*>(dlsym(RTLD_NEXT, name))(arguments...);
}

}  // namespace

void FileFaults::fail(int call, int error, bool onwards) {
    calls = 0, wanted = call, code = error, following = onwards, killing = false, watching = true;
}
void FileFaults::kill(int call) {
    fail(call, 0);
    // fail() clears killing, so it has to be set afterwards.
    killing = true;
}
int FileFaults::stop() {
    watching = false;
    return calls;
}

extern "C" {
int open(const char* path, int flags, ...) {
    va_list rest;
    va_start(rest, flags);
    // The caller passes a mode only together with O_CREAT; reading an argument that isn't there
    // would be undefined.
    const unsigned mode = flags & O_CREAT ? va_arg(rest, unsigned) : 0;
    va_end(rest);
    return blocked() ? -1 : real(&open, "open", path, flags, mode);
}
ssize_t write(int file, const void* bytes, size_t count) {
    return blocked() ? -1 : real(&write, "write", file, bytes, count);
}
int fsync(int) { return blocked() ? -1 : 0; }  // nobody pulls the plug here, and a real one takes a tenth of a second
int rename(const char* from, const char* to) noexcept { return blocked() ? -1 : real(&rename, "rename", from, to); }
int unlink(const char* path) noexcept { return blocked() ? -1 : real(&unlink, "unlink", path); }
}
