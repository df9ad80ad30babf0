#pragma once

#include "engine/ui/image.h"

namespace ui {

// Dots for pages: a few at full size, two smaller ones on either side of them, and the rest hidden.
class PaginatorBehaviour : public core::Behaviour {
 public:
  static PaginatorBehaviour& Create(core::Transform& parent, int32_t maxShownBig = 3);

  void SetTotalAmount(int32_t totalAmount, int32_t indexDefaultActive);  // only the first call counts
  void UpdateCurrentActive(int32_t index);
  void HideAll() { Fade(0); }
  void ShowAll() { Fade(1); }

 private:
  void Fade(float alpha);
  void ShowDots();

  int32_t _maxShownBig = 3, _firstBig = 0, _current = 0;
  std::vector<core::Ref<Image>> _markers;
};

}  // namespace ui
