/*
 * Hashes text by its UTF-16 units, dealt in turn to two 32-bit lanes that wrap on overflow and are
 * joined at the end.
 */
#include "foundation/values/stable_hash.h"

#include "engine/core/utf8.h"

namespace foundation {

int32_t StableHash(std::string_view text) {
  uint32_t lanes[] = {5381, 5381};
  size_t length = 0;
  const auto add = [&](uint32_t unit) {
    uint32_t& lane = lanes[length++ % 2];
    lane = (lane * 33) ^ unit;
  };
  while (!text.empty()) {
    const char32_t character = core::utf8::Take(text);
    if (character < 0x10000) {
      add(character);
    } else {  // as two UTF-16 units
      // U+1F600 gives 0xD7C0 + 0x7D = 0xD83D here and 0xDE00 on the next line.
      add(0xD7C0 + (character >> 10));
      add(0xDC00 + (character & 0x3FF));
    }
  }
  return static_cast<int32_t>(lanes[0] + lanes[1] * 1566083941u);
}

}  // namespace foundation
