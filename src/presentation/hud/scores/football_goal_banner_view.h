#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/ref.h"

namespace presentation {

class WordAnimation;

// "Goal!", over the score that it made.
class FootballGoalBannerView : public core::Behaviour {
 public:
  static FootballGoalBannerView& Create(core::Transform& parent);
  void DisplayGoalMessage();
  void StopGoalMessage();

 private:
  core::Ref<WordAnimation> _messageAnimation;
};

}  // namespace presentation
