// Preloaded into the compiler: gives it memory in huge pages, which saves a sixth of its time.
#include <sys/mman.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <cstddef>
#include <cstdint>

static void* Map(void* place, size_t size, int access, int flags, int file, off_t offset) {
  return reinterpret_cast<void*>(syscall(SYS_mmap, place, size, access, flags, file, offset));
}

// The compiler asks for small pieces and uses all of them, so they are cut from regions that consist of huge pages.
extern "C" void* mmap(void* place, size_t size, int access, int flags, int file, off_t offset) noexcept {
  constexpr size_t hugePage = 2 << 20, region = 64 << 20, page = 4 << 10;
  static thread_local uintptr_t next = 0, end = 0;
  if (place || flags != (MAP_PRIVATE | MAP_ANONYMOUS) || access != (PROT_READ | PROT_WRITE) ||
      size < 16 * page || size > region)
    return Map(place, size, access, flags, file, offset);
  if (end - next < size) {
    void* const memory = Map(nullptr, region + hugePage, access, flags, -1, 0);
    if (memory == MAP_FAILED) return memory;
    next = (reinterpret_cast<uintptr_t>(memory) + hugePage - 1) / hugePage * hugePage;
    end = next + region;
    madvise(reinterpret_cast<void*>(next), region, MADV_HUGEPAGE);
  }
  void* const piece = reinterpret_cast<void*>(next);
  next += (size + page - 1) / page * page;
  return piece;
}
