// What a program costs: the memory that it holds, and the processor time of its slowest step.
#pragma once
#include "tests/Heap.h"
#include <algorithm>
#include <ctime>

struct Load : Heap {
    double slowestStep = 0; // seconds of the program's own work, however busy the machine is
    template <class Work> void measure(Work work) {
        double start = seconds();
        work();
        slowestStep = std::max(slowestStep, seconds() - start);
    }

private:
    static double seconds() {
        timespec time{};
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
    }
};
