#include "allocations.h"

namespace {
std::atomic<int64_t> allocations = 0;
}

int64_t Allocations() { return allocations; }

// Never inlined, because the compiler would see a mismatch of malloc and delete.
[[gnu::noinline]] void* operator new(size_t size) {
  allocations.fetch_add(1, std::memory_order_relaxed);
  if (void* memory = std::malloc(size ? size : 1)) return memory;
  throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { std::free(memory); }
