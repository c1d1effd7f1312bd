/*
 * Exits with the code of look(), or with 2 and the fault on stderr.
 */
#include "tool/look/Look.h"
#include <cstdio>

int main(int count, char** arguments) {
    std::string fault;
    auto order = readLookOrder({arguments + 1, arguments + count}, fault);
    if (order) return look(*order);
    std::fprintf(stderr, "%s\n", fault.c_str());
    return 2;
}
