#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/event.h"

namespace ui {
class Text;
}

namespace liveops {

// Stands in for what the ads libraries show over the whole game: a clip and a countdown. The game is paused
// meanwhile.
class FakeAdScreen final : public core::Behaviour {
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
