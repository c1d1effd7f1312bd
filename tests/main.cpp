/*
 * Gives the test program its main function, which only one source file may do, and weak memory
 * functions that give way to those of a sanitiser.
 */
#define DOCTEST_CONFIG_IMPLEMENT_WITH_MAIN
#include <doctest/doctest.h>
#include <malloc.h>

// Replaces functions of the sanitisers in the build without them.
extern "C" {
__attribute__((weak)) size_t __sanitizer_get_current_allocated_bytes() { return mallinfo2().uordblks; }
__attribute__((weak)) size_t __sanitizer_get_allocated_size(const volatile void* block) {
    return malloc_usable_size(const_cast<void*>(block));
}
// Zero says that no hooks were installed.
__attribute__((weak)) int __sanitizer_install_malloc_and_free_hooks(void (*)(const volatile void*, size_t),
                                                                    void (*)(const volatile void*)) {
    return 0;
}
}
