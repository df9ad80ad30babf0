#pragma once

#include "engine/core/task.h"
#include "ui/screens/mainhub/home/home_part.h"

namespace ui {

class AnimatedButton;

// Leads into a match.
class PlayButton final : public HomePart {
 public:
  PlayButton(const HubRef& hub, MainMenuView& home);

 private:
  void OnPlay();
  core::Task<> Play();

  const core::Ref<AnimatedButton> _buttonPlay;
};

}  // namespace ui
