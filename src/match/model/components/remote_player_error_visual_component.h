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

  bool Visible() const;  // the score circle, all that shows of it
  void SetVisible(bool visible);
};

}  // namespace match
