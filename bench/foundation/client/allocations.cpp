#include "../../engine/core/allocations.cpp"  // each benchmark program counts its own
