#include "match/ecs/slab.h"

namespace ecs {

namespace {
constexpr uint32_t kFirstChunk = 4;
constexpr uint32_t kLargestChunk = 64;
constexpr uint32_t kChunkBytes = 2048;  // a larger instance gets a chunk of its own size

// Large instances, such as entities, get a chunk each: a match has few of them, so larger chunks would stay
// mostly empty.
uint32_t CapacityAfter(uint32_t last, const InstanceType& type) {
  const uint32_t most = std::clamp(kChunkBytes / type.size, 1u, kLargestChunk);
  return std::min(last == 0 ? kFirstChunk : last * 2, most);
}

}  // namespace

Slab::~Slab() {
  uint32_t capacity = CapacityAfter(0, _type);
  for (std::byte* chunk : _chunks) {
    const uint32_t used = chunk == _chunks.back() ? _used : capacity;
    for (uint32_t i = 0; i < used; ++i) _type.destroy(chunk + size_t(i) * _type.size);
    ::operator delete(chunk, std::align_val_t(_type.alignment));
    capacity = CapacityAfter(capacity, _type);
  }
}

void* Slab::Make() {
  if (_used == _capacity) {
    const uint32_t capacity = CapacityAfter(_capacity, _type);
    _chunks.reserve(_chunks.size() + 1);
    _chunks.push_back(static_cast<std::byte*>(
        ::operator new(size_t(capacity) * _type.size, std::align_val_t(_type.alignment))));
    _capacity = capacity;
    _used = 0;
  }
  void* instance = _chunks.back() + size_t(_used) * _type.size;
  _type.construct(instance);
  ++_used;
  return instance;
}

}  // namespace ecs
