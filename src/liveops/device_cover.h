#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/event.h"

namespace ui {
class Text;
}

namespace liveops {

// What another program shows over the whole game, which is paused meanwhile: a clip, and how long it still takes.
class DeviceCover final : public core::Behaviour {
 public:
  static void Show(double seconds, std::function<void()> onClosed);

 protected:
  void Update() override;
  void OnDestroy() override { Close(); }

 private:
  void Close();

  double _left = 0;
  std::function<void()> _onClosed;
  core::Ref<ui::Text> _countdown;
  core::Connection _playing;
};

}  // namespace liveops
