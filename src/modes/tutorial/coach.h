#pragma once

#include "ui/kit/localization/localized_string.h"

namespace modes {

// Who explains a drill, over the court.
class ICoach {
 public:
  virtual ~ICoach() = default;
  // One after the other, each until it is tapped away.
  virtual void Say(std::vector<ui::LocalizedString> texts, std::function<void()> understood) = 0;
  // What has to be achieved, on a card, until it is tapped away.
  virtual void ShowGoal(const ui::LocalizedString& goal, std::function<void()> understood) = 0;
};

}  // namespace modes
