#pragma once

#include "ui/screens/mainhub/home/home_part.h"

namespace metagame {
class EventItem;
}

namespace ui {

class AnimatedButton;
class Image;
class Text;

// A button on the upper edge of PLAY that leads to the most important event. It says how long the event goes
// on, or that a prize is waiting there.
class PlayEvent final : public HomePart {
 public:
  PlayEvent(const HubRef& hub, MainMenuView& home);
  void Present() override;
  void Update() override;

 private:
  std::shared_ptr<metagame::EventItem> Find() const;  // the first event in the operators' order, or null
  bool ShouldShowCountdown() const;
  void OpenEvent();

  core::Ref<AnimatedButton> _button;
  core::Ref<Image> _icon;
  core::Ref<Text> _countdown;
  std::shared_ptr<metagame::EventItem> _event;
};

}  // namespace ui
