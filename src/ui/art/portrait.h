#pragma once

#include "engine/core/color.h"

namespace ui::art {

enum class Haircut : uint8_t { Short, Long, Tail, Curls, Quiff, Bun, Bob, Afro };

// The head of somebody whom players know by sight.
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

// Its picture is called "portrait_Maya" from now on, and that of a shard of his signature move "shard_Maya".
void ProvidePortrait(std::string_view name, const Portrait& portrait);

}  // namespace ui::art
