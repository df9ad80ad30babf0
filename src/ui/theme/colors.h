#pragma once

#include "engine/ui/surface.h"

namespace ui::theme {

constexpr core::Color Rgb(uint32_t rgb, float alpha = 1) {
  return {float(rgb >> 16 & 255) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255, alpha};
}

// Text on coloured ground is white. These are for text that matters less or more.
inline constexpr core::Color Pale = Rgb(0xBFD2F5), PaleGold = Rgb(0xFFE98E), Gain = Rgb(0x9BEF2F);
// Text on light panels.
inline constexpr core::Color Ink = Rgb(0x0B1F4B), SoftInk = Rgb(0x4D6390), FaintInk = Rgb(0x7185AD),
                             GainInk = Rgb(0x2C9A12), GoldInk = Rgb(0x5A2E00);
// For outlines of titles, for dark strips and chips, and for shadows.
inline constexpr core::Color Navy = Rgb(0x0A2358), Night = Rgb(0x06183F), Shade = Rgb(0x04112F);

// A widget's colours: light at the top, dark at the bottom, its foot, and the outline of text on it.
struct Tone {
  core::Color light, dark, foot, line;

  ui::Fill Fill() const { return {light, dark}; }

  // Buttons: the one main action of a screen; neutral; refuse and close; offers; a season's; switched off.
  static const Tone Green, Blue, Red, Orange, Violet, Grey;
  // The two sides of a match.
  static const Tone Player, Opponent;
  // Places 1 to 3; the player's own row is gold too.
  static const Tone Gold, Silver, Bronze;
  static const Tone Pink, Teal;  // the piggy bank; trades
  // Rarities of cards.
  static const Tone Common, Rare, Epic, Unique;
  // What a character can do.
  static const Tone Agility, Stamina, Serve, Volley, Forehand, Backhand;
};
using ButtonStyle = Tone;  // buttons come in all of them

inline constexpr Tone Tone::Green{Rgb(0x9BEF2F), Rgb(0x3DB818), Rgb(0x23800C), Rgb(0x1A6A0A)};
inline constexpr Tone Tone::Blue{Rgb(0x4CC2FF), Rgb(0x1779E8), Rgb(0x0B4FA8), Rgb(0x0B4FA8)};
inline constexpr Tone Tone::Red{Rgb(0xFF7B7B), Rgb(0xD9303E), Rgb(0x8E1424), Rgb(0x8E1424)};
inline constexpr Tone Tone::Orange{Rgb(0xFFC94A), Rgb(0xF58A12), Rgb(0xA85400), Rgb(0x8A4700)};
inline constexpr Tone Tone::Violet{Rgb(0xA77BFF), Rgb(0x6A2FE0), Rgb(0x3B1290), Rgb(0x3B1290)};
inline constexpr Tone Tone::Grey{Rgb(0xB9C4D8), Rgb(0x8291AE), Rgb(0x56658A), Rgb(0x56658A)};
inline constexpr Tone Tone::Player{Rgb(0x2193F8), Rgb(0x1347C1), Rgb(0x0B2C77), Rgb(0x0A2358)};
inline constexpr Tone Tone::Opponent{Rgb(0xF97C26), Rgb(0xC12B13), Rgb(0x6E1A22), Rgb(0x6A1408)};
inline constexpr Tone Tone::Gold{Rgb(0xFFE98E), Rgb(0xF0A800), Rgb(0x9A5B00), Rgb(0x7A3F00)};
inline constexpr Tone Tone::Silver{Rgb(0xF0F4FC), Rgb(0xB4C1DA), Rgb(0x6F7F9F), Rgb(0x3C4E78)};
inline constexpr Tone Tone::Bronze{Rgb(0xF0B07A), Rgb(0xC0703A), Rgb(0x7A3F1A), Rgb(0x6A3010)};
inline constexpr Tone Tone::Pink{Rgb(0xFFA9C2), Rgb(0xE0527F), Rgb(0x9A2450), Rgb(0x7D1F45)};
inline constexpr Tone Tone::Teal{Rgb(0x31FAC5), Rgb(0x0FA885), Rgb(0x076A52), Rgb(0x054838)};
inline constexpr Tone Tone::Common{Rgb(0x9FDCFF), Rgb(0x2F8BFF), Rgb(0x0B4FA8), Rgb(0x0A2F7A)};
inline constexpr Tone Tone::Rare{Rgb(0xFFC98A), Rgb(0xF5821E), Rgb(0x9A4400), Rgb(0x7A2E00)};
inline constexpr Tone Tone::Epic{Rgb(0xC070FF), Rgb(0x6A18B8), Rgb(0x3F0A78), Rgb(0x300660)};
inline constexpr Tone Tone::Unique{Rgb(0xFFF08A), Rgb(0xF0A800), Rgb(0x9A5B00), Rgb(0x7A3F00)};
inline constexpr Tone Tone::Agility{Rgb(0xFFD45A), Rgb(0xF5B21E), Rgb(0x9A6300), Rgb(0x8A5200)};
inline constexpr Tone Tone::Stamina{Rgb(0x66DC7A), Rgb(0x35B84E), Rgb(0x147030), Rgb(0x0E6A2A)};
inline constexpr Tone Tone::Serve{Rgb(0xFFA070), Rgb(0xFF7A3C), Rgb(0xA03A0A), Rgb(0x902E00)};
inline constexpr Tone Tone::Volley{Rgb(0x7CC8FF), Rgb(0x3FA9F5), Rgb(0x1260A8), Rgb(0x0B4FA8)};
inline constexpr Tone Tone::Forehand{Rgb(0xFF86A8), Rgb(0xF0507A), Rgb(0x981C44), Rgb(0x8A1238)};
inline constexpr Tone Tone::Backhand{Rgb(0xC49AFF), Rgb(0x9A63F0), Rgb(0x5428A0), Rgb(0x4A1E98)};

}  // namespace ui::theme
