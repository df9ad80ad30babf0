#pragma once

#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/theme/widgets.h"

namespace ui {

// One of the dark tiles at the sides of the home screen: a picture, with a short text across its foot.
class HomeTile : public AnimatedButton {
 public:
  static HomeTile& Create(RectTransform& place, std::string name);  // fills `place`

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
