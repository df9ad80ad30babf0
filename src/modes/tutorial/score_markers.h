#pragma once

#include "engine/core/tween.h"
#include "ui/framework/view.h"
#include "ui/kit/localization/localized_string.h"

namespace ui {
class Group;
class Image;
class RectTransform;
class Text;
}  // namespace ui

namespace modes {

// Says what a drill asks for, and shows a ball for each time that it has to be done. The balls light up one
// by one; after the last one, everything disappears.
class ScoreMarkersView : public ui::RegularView {
 public:
  static ScoreMarkersView& Create(core::Transform& parent);

  void Setup(const ui::LocalizedString& objective, int32_t maxScore);
  void IncreaseScore();
  void SetScore(int32_t score);  // without animation

 private:
  struct Marker {
    core::Ref<ui::Image> Off, Glow, On;
  };
  void LightUp(const Marker& marker, bool isLast);
  void Gild(float share);  // 0: the usual colours, 1: everything is golden
  void Leave();

  core::Ref<ui::Image> _panel;
  core::Ref<ui::Group> _all;
  core::Ref<ui::Text> _objective;
  core::Ref<ui::RectTransform> _row;
  std::vector<Marker> _markers;
  int32_t _score = 0;
};

}  // namespace modes
