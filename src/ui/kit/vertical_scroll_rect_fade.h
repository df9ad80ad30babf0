#pragma once

#include "engine/ui/scroll_view.h"

namespace ui {

class Image;

// Shades the upper and lower edge of a list's parent, wherever the list can still scroll further.
class VerticalScrollRectFade : public core::Behaviour {
 public:
  static VerticalScrollRectFade& Create(const ScrollView& scroll, core::Color shade, float height = 70);
  // For a list that fills a page: in wide windows the shade reaches beyond the page, to the window's edges.
  static void CreateForPage(const ScrollView& scroll);

  float MaxOpacity = 1;
  float ScrolledDistanceToSetShadowToMaxOpacity = 50;

 protected:
  void LateUpdate() override;

 private:
  core::Ref<const ScrollView> _scroll;
  core::Ref<Image> _topScrollFade, _bottomScrollFade;
};

}  // namespace ui
