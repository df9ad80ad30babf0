#pragma once

#include "ui/theme/widgets.h"

namespace ui {

struct LocalizedString;

// A line of text that scrolls sideways through a small panel, again and again.
class TowerOfFortuneScrollingTextView : public core::Behaviour {
 public:
  static TowerOfFortuneScrollingTextView& Create(theme::Parent parent);

  void SetScrollingText(const LocalizedString& text);

 protected:
  void Update() override;

 private:
  static constexpr float kGap = 60;

  core::Ref<RectTransform> _scrollingElement;
  std::array<core::Ref<Text>, 3> _textInstances;  // side by side, so that the room is always full
  bool _runsRight = false;                        // for languages that are written from the right
  float _currentScrollLength = 0;
};

}  // namespace ui
