#pragma once

#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/theme/widgets.h"

namespace ui {

// One of the dark tiles at the sides of the home screen: a picture, and a few words across its foot.
class HomeTile : public AnimatedButton {
 public:
  static HomeTile& Create(RectTransform& place, std::string name);  // all over it

  void Show(std::shared_ptr<Sprite> picture, const LocalizedString& caption,
            core::Color color = core::Color::White);
  void SetCaption(const LocalizedString& caption);
  Image& Picture() const { return *_picture; }
  void SetVisible(bool visible) { GetObject().SetActive(visible); }

 private:
  core::Ref<Image> _picture;
  core::Ref<Text> _caption;
};

}  // namespace ui
