#pragma once

#include <cstdint>

int64_t Allocations();  // made by this program until now
