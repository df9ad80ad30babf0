#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/color.h"
#include "engine/core/ref.h"
#include "engine/core/vector.h"

namespace render {
class TextRenderer;
}

namespace presentation {

// The scoreboard of the arena: both scores, and for a moment how fast the last ball was.
class ScoreVisual : public core::Behaviour {
 public:
  static ScoreVisual& Create(core::Transform& arena);

  void SetHomeScore(int32_t number) { Show(_homeScore, number); }
  void SetOpponentScore(int32_t number) { Show(_opponentScore, number); }
  // Shows the speed after `delay` seconds, and clears it `duration` seconds after the call. A duration of 0
  // keeps it.
  void SetBallSpeed(float kilometresPerHour, float delay, float duration);
  void ResetBallSpeed();
  void ResetDisplays();

 private:
  using Display = core::Ref<render::TextRenderer>;
  Display CreateDisplay(core::Vector3 place, float size, core::Color color);
  static void Show(const Display& display, int32_t number);

  Display _homeScore, _opponentScore, _ballSpeed, _unit;
};

}  // namespace presentation
