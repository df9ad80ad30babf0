#pragma once

#include "engine/core/color.h"

namespace ui::art {

enum class Haircut : uint8_t { Short, Long, Tail, Curls, Quiff, Bun, Bob, Afro };

// The head of a character that players know by sight.
struct Portrait {
  struct Paint {
    core::Color light, dark, line;
  };
  Paint Skin, Hair, Shirt;
  std::optional<Paint> Band;  // around the head
  Haircut Cut = Haircut::Short;
  core::Color Eyes = core::Color::FromBytes(0x7A, 0x45, 0x26);
  bool Beard = false, Stubble = false, Goatee = false, Moustache = false;
  bool Glasses = false, Freckles = false, Earrings = false, Lashes = false;
};

// For the name "Maya", this registers the sprites "portrait_Maya" and "shard_Maya". The latter is a shard of
// the character's signature move.
void ProvidePortrait(std::string_view name, const Portrait& portrait);

}  // namespace ui::art
