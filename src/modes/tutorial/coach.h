#pragma once

#include "ui/kit/localization/localized_string.h"

namespace modes {

// The coach who explains a drill, over the court.
class ICoach {
 public:
  virtual ~ICoach() = default;
  // Shows the texts one after the other, each until it is tapped away.
  virtual void Say(std::vector<ui::LocalizedString> texts, std::function<void()> understood) = 0;
  // Shows on a card what has to be achieved, until the card is tapped away.
  virtual void ShowGoal(const ui::LocalizedString& goal, std::function<void()> understood) = 0;
};

}  // namespace modes
