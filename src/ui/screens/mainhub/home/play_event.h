#pragma once

#include "ui/screens/mainhub/home/home_part.h"

namespace metagame {
class EventItem;
}

namespace ui {

class AnimatedButton;
class Image;
class Text;

// The event that players should know of, on the upper edge of PLAY: how long it goes on, or that its prize waits. It
// leads there.
class PlayEvent final : public HomePart {
 public:
  PlayEvent(const HubRef& hub, MainMenuView& home);
  void Present() override;
  void Update() override;

 private:
  std::shared_ptr<metagame::EventItem> Find() const;  // in the order that operators want; null: none
  bool ShouldShowCountdown() const;
  void OpenEvent();

  core::Ref<AnimatedButton> _button;
  core::Ref<Image> _icon;
  core::Ref<Text> _countdown;
  std::shared_ptr<metagame::EventItem> _event;
};

}  // namespace ui
