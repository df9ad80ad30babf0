#include "engine/core/color.h"

namespace core {

std::optional<Color> Color::ParseHex(std::string_view text) {
  if (text.starts_with('#')) text.remove_prefix(1);
  const bool brief = text.size() == 3 || text.size() == 4;
  if (!brief && text.size() != 6 && text.size() != 8) return std::nullopt;
  const size_t digits = brief ? 1 : 2;
  std::array<uint8_t, 4> bytes = {0, 0, 0, 255};
  for (size_t i = 0; i * digits < text.size(); ++i) {
    const char* from = text.data() + i * digits;
    const auto [end, error] = std::from_chars(from, from + digits, bytes[i], 16);
    if (error != std::errc() || end != from + digits) return std::nullopt;
    if (brief) bytes[i] = static_cast<uint8_t>(bytes[i] * 17);
  }
  return FromBytes(bytes[0], bytes[1], bytes[2], bytes[3]);
}

std::array<uint8_t, 4> Color::Bytes() const {
  const auto byte = [](float channel) { return static_cast<uint8_t>(RoundToInt32(Clamp01(channel) * 255)); };
  return {byte(r), byte(g), byte(b), byte(a)};
}

std::string Color::Hex() const {
  static constexpr char kDigits[] = "0123456789ABCDEF";
  std::string text;
  for (const uint8_t byte : Bytes()) {
    text += kDigits[byte >> 4];
    text += kDigits[byte & 15];
  }
  return text;
}

}  // namespace core
