#pragma once

#include "ui/theme/widgets.h"

namespace assets {
struct CharacterItemAsset;
}

namespace ui {

class CharacterPicture;

Fill ChampionFill(const assets::CharacterItemAsset& champion);  // behind the champion; legends share one

// A champion's page: a bright card on a background in the champion's colours. The card is a column whose
// first part shows the champion, in the height that the other parts leave.
struct ChampionCard {
  static Surface Ground(const Fill& color);
  static ChampionCard Create(RectTransform& content);

  Image &Card, &Portrait;
  CharacterPicture& Character;
};

}  // namespace ui
