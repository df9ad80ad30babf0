#pragma once

#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"

namespace assets {
struct CharacterItemAsset;
}

namespace ui {

class Image;

class LegendChampionBioPopupView : public PopupView {
 public:
  static LegendChampionBioPopupView& Create();

  void Setup(const Services& services, const assets::CharacterItemAsset& character);

 private:
  core::Ref<Image> _stage;
  core::Ref<Text> _bio;
};

// The life of a legend, or of a special guest.
std::shared_ptr<PopupViewController<LegendChampionBioPopupView>> CreateLegendChampionBioPopupViewController(
    const Services& services, const assets::CharacterItemAsset& character);

}  // namespace ui
