#pragma once

#include "engine/core/color.h"

namespace ui::art {

enum class Haircut : uint8_t { Short, Long, Tail, Curls, Quiff, Bun };

// The head of somebody whom players know by sight.
struct Portrait {
  struct Paint {
    core::Color light, dark, line;
  };
  Paint Skin, Hair, Shirt;
  std::optional<Paint> Band;  // around the head
  Haircut Cut = Haircut::Short;
};

// Its picture is called "portrait_Maya" from now on, and that of a shard of his signature move "shard_Maya".
void ProvidePortrait(std::string_view name, const Portrait& portrait);

}  // namespace ui::art
