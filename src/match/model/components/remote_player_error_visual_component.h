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

  bool Visible() const;  // whether the score circle is shown; the other parts never are
  void SetVisible(bool visible);
};

}  // namespace match
