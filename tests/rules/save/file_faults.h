#pragma once

// Stands between this program and its disk: counts what is asked of it, and at one of the calls lets it fail or ends
// the program on the spot.
class FileFaults {
public:
    // Counts from 1. Every later call fails too if `onwards` is set, as on a full disk.
    static void fail(int call, int error, bool onwards = false);
    static void kill(int call);
    // Ends that, and tells how many calls there were.
    static int stop();

    static constexpr int killed = 99;  // the exit code
};
