/*
 * Feeds randomly damaged copies of sample data to a reader. ReadDamaged picks two examples, lets
 * Damage change the first with help of the second, and hands the result on; a PacketError counts
 * as a proper refusal, while another exception passes through to the test. Without the environment
 * variable the seed is fixed, so that a run can be repeated.
 */
#pragma once

#include <gtest/gtest.h>

#include "engine/core/random.h"
#include "match/netcode/messages/packet_error.h"

namespace match::testing {

using Bytes = std::vector<uint8_t>;

// Changes bytes as a broken disk or a hostile peer would.
class Damage {
 public:
  explicit Damage(int32_t seed) : _random(seed) {}

  Bytes operator()(Bytes bytes, const Bytes& other) {
    constexpr uint8_t odd[] = {0, 1, 0x7f, 0x80, 0xff};
    // Makes one to six changes, fewer if the bytes run out. Each picks a random place, and the
    // span from `at` to `end` has one to eight bytes, cut off at the end of the data.
    for (size_t left = 1 + Pick(6); left > 0 && !bytes.empty(); --left) {
      const auto at = bytes.begin() + static_cast<ptrdiff_t>(Pick(bytes.size()));
      const auto end = at + static_cast<ptrdiff_t>(std::min<size_t>(bytes.end() - at, 1 + Pick(8)));
      switch (Pick(7)) {
        case 0: *at = static_cast<uint8_t>(*at ^ (1u << Pick(8))); break;
        case 1: *at = static_cast<uint8_t>(Pick(256)); break;
        case 2: std::fill(at, end, odd[Pick(std::size(odd))]); break;
        case 3: bytes.erase(at, end); break;
        case 4: {
          // Copied first, as insert must not be given a range of the vector it changes.
          const Bytes again(at, end);
          bytes.insert(at, again.begin(), again.end());
          break;
        }
        case 5: std::copy_n(other.begin(), std::min<size_t>(other.size(), end - at), at); break;
        default: bytes.erase(Pick(4) ? end : at, bytes.end());
      }
    }
    return bytes;
  }
  // `count` must not be 0, so ReadDamaged needs at least one example.
  size_t Pick(size_t count) { return static_cast<size_t>(_random.Next()) % count; }

 private:
  core::SeededRandom _random;
};

// Reads damaged copies of the examples: each must cause an error or do no harm. To test for longer than
// usual, with new damage each time, set RUDARA_FUZZ_SECONDS=600.
inline void ReadDamaged(const std::vector<Bytes>& examples, int rounds,
                        const std::function<void(std::span<const uint8_t>)>& read) {
  const char* longer = std::getenv("RUDARA_FUZZ_SECONDS");
  const auto begin = std::chrono::steady_clock::now();
  const auto end = begin + std::chrono::seconds(longer ? std::atoi(longer) : 0);
  Damage damage(longer ? static_cast<int32_t>(begin.time_since_epoch().count() & INT32_MAX) : 5);
  for (int round = 0; round < rounds || std::chrono::steady_clock::now() < end; ++round) {
    const Bytes bytes =
        damage(examples[damage.Pick(examples.size())], examples[damage.Pick(examples.size())]);
    try {
      read(bytes);
    } catch (const PacketError&) {
    }
  }
}

}  // namespace match::testing
