#include "engine/core/life.h"

#include "engine/core/error.h"

namespace core {

Life::Chunk* Life::Chunks[Life::ChunkCount];

namespace {
struct FreeSlots {
  std::mutex mutex;
  std::vector<uint32_t> slots;
  uint32_t next = 1;  // slot 0 means "no life" and is never given out
};
// Leaked on purpose: objects with static storage may end after everything else.
FreeSlots& Free() {
  static auto* free = new FreeSlots;
  return *free;
}
}  // namespace

Life Life::Begin() {
  FreeSlots& free = Free();
  std::lock_guard lock(free.mutex);
  Life life;
  if (free.slots.empty()) {
    const uint32_t chunk = free.next >> ChunkBits;
    if (chunk >= ChunkCount) throw InvalidOperation("too many objects are alive at once");
    if (!Chunks[chunk]) Chunks[chunk] = new Chunk{};
    life.slot = free.next++;
  } else {
    life.slot = free.slots.back();
    free.slots.pop_back();
  }
  life.generation = Generation(life.slot).load(std::memory_order_relaxed);
  return life;
}

void Life::End() {
  if (!IsAlive()) return;
  FreeSlots& free = Free();
  std::lock_guard lock(free.mutex);
  Generation(slot).fetch_add(1, std::memory_order_release);
  free.slots.push_back(slot);
}

}  // namespace core
