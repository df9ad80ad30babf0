#pragma once

#include "ui/kit/popup/popup.h"

namespace assets {
struct CharacterItemAsset;
}

namespace ui {

class LegendChampionBioPopupView : public PopupView {
 public:
  static LegendChampionBioPopupView& Create();

  void Setup(const assets::CharacterItemAsset& character);
};

// The life of a legend, or of a special guest.
std::shared_ptr<PopupViewController<LegendChampionBioPopupView>> CreateLegendChampionBioPopupViewController(
    const assets::CharacterItemAsset& character);

}  // namespace ui
