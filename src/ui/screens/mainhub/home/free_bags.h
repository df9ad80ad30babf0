#pragma once

#include "engine/core/task.h"
#include "ui/screens/mainhub/home/home_part.h"

namespace core {
class Tween;
}

namespace ui {

class AnimatedButton;
class Image;
class Text;

// The two bags that fill by themselves. Those that are ready hop.
class FreeBags final : public HomePart {
 public:
  FreeBags(const HubRef& hub, MainMenuView& home);
  void Present() override;
  void Update() override;

 private:
  void OpenFreeBag();
  core::Task<> OpenAvailableFreeBag();
  void ShowReady(int32_t amount);

  core::Ref<AnimatedButton> _button;
  core::Ref<Image> _badge;
  core::Ref<Text> _title, _timeToNext, _open;
  std::array<core::Ref<Image>, 2> _bags;  // left and right; if only one is ready, the right one shows it
  std::array<core::Ref<core::Tween>, 2> _hops;
  int32_t _currentAmount = -1;
  int64_t _shownSeconds = -1;
  bool _openingFreeChest = false;
};

}  // namespace ui
