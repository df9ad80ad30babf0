#include "ui/art/icons.h"

#include "engine/ui/sprite.h"
#include "ui/art/icon.h"

namespace ui::art {

void ProvideIcons() {
  for (const std::span<const Icon> icons : {MatchIcons, PrizeIcons, EmojiIcons})
    for (const Icon& icon : icons)
      Sprites::Provide(icon.name, [&icon] { return std::make_shared<Sprite>(icon.size, icon.paint); });

  // Numbers that texts use.
  Sprites::Number(0, "trophy");
  Sprites::Number(1, "trophy");
  Sprites::Number(14, "coin");
  Sprites::Number(15, "gem");
}

}  // namespace ui::art
