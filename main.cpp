#include <cstdio>

int main() { std::puts("Kolv"); }
