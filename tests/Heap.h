// Counts the bytes that a program and its threads have allocated and not yet freed. The sanitiser's own
// figure also includes freed bytes that it keeps back. Without sanitisers nothing is counted.
//   Heap heap;                   // before the program makes anything
//   program.userData = &heap;
#pragma once
#include "engine/scene/Program.h"
#include <atomic>
#include <sanitizer/allocator_interface.h>

struct Heap {
    std::atomic<int64_t> bytes = 0;
    Heap() {
        static int once = __sanitizer_install_malloc_and_free_hooks(
            [](const volatile void*, size_t size) { add(int64_t(size)); },
            [](const volatile void* block) {
                add(-int64_t(__sanitizer_get_allocated_size(const_cast<const void*>(block))));
            });
        (void)once;
    }

private:
    static void add(int64_t bytes) {
        auto program = Program::current;
        if (auto heap = program ? static_cast<Heap*>(program->userData) : nullptr) heap->bytes += bytes;
    }
};
