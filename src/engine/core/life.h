#pragma once

namespace core {

// Tells whether an object still exists, even after it is gone. Every Object has one. All of them share a
// table that is never freed, so asking is safe at any time and from any thread.
class Life {
 public:
  Life() = default;
  static Life Begin();

  bool IsAlive() const { return slot != 0 && Generation(slot).load(std::memory_order_acquire) == generation; }
  void End();

  friend bool operator==(Life, Life) = default;
  uint64_t Key() const { return (uint64_t{slot} << 32) | generation; }

 private:
  static constexpr uint32_t ChunkBits = 12;
  static constexpr uint32_t ChunkSize = 1u << ChunkBits;
  static constexpr uint32_t ChunkCount = 1u << 14;
  using Chunk = std::array<std::atomic<uint32_t>, ChunkSize>;

  static std::atomic<uint32_t>& Generation(uint32_t slot) {
    return (*Chunks[slot >> ChunkBits])[slot & (ChunkSize - 1)];
  }
  static Chunk* Chunks[ChunkCount];

  uint32_t slot = 0;
  uint32_t generation = 0;
};

}  // namespace core
