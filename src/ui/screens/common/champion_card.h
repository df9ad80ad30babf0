#pragma once

#include "ui/theme/widgets.h"

namespace ui {

class CharacterPicture;

// The page of a champion: on a ground of his colours a bright card, a column whose first part shows him and
// leaves as much height as the others need.
struct ChampionCard {
  static Surface Ground(const Fill& color);
  static ChampionCard Create(RectTransform& content);

  Image &Card, &Portrait;
  CharacterPicture& Character;
};

}  // namespace ui
