#pragma once

#include "engine/core/event.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/theme/widgets.h"

namespace ui {

class AnimatedButton;

// A row with one of several options, and an arrow to either side of it.
class OptionRow : public core::Behaviour {
 public:
  static constexpr float Height = 112;
  static OptionRow& Create(theme::Parent parent, std::string name, std::string_view titleKey);

  core::Event<int32_t> Changed;  // raised only for the player's changes
  bool wrapsAround = false;      // the first option follows the last one

  void Setup(std::vector<LocalizedString> options, int32_t selected, bool active = true);
  void SetActive(bool active);  // false: read-only, without arrows
  int32_t CurSel() const { return _curSel; }

 private:
  void Step(int32_t by);
  void Select(int32_t option);

  core::Ref<Text> _option;
  core::Ref<AnimatedButton> _prev, _next;
  std::vector<LocalizedString> _options;
  int32_t _curSel = 0;
};

}  // namespace ui
