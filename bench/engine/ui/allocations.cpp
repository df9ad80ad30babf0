#include "../core/allocations.cpp"  // each benchmark program counts its own
