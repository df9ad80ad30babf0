#pragma once

#include "engine/core/ref.h"

namespace presentation {
class RandomPolarNetVisual;
}

namespace match {

struct RemotePlayerErrorVisualComponent {
  int32_t OwnerId = 0;
  core::Ref<presentation::RandomPolarNetVisual> Visual;
  bool ShowScore = false;

  bool Visible() const;  // of the score circle, the only part that is shown
  void SetVisible(bool visible);
};

}  // namespace match
