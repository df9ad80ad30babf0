#pragma once

#include <cstdint>

int64_t Allocations();  // by this program so far
