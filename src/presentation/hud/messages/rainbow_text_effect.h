#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/color.h"
#include "engine/core/ref.h"
#include "engine/core/routine.h"
#include "engine/ui/painter.h"

namespace ui {
class Text;
}

namespace presentation {

// A wave of colours along the text on its object. After some rounds the letters stop on the brightest colour,
// one after the other.
class RainbowTextEffect : public core::Behaviour, public ui::MeshEffect {
 public:
  enum class ColorMode : int32_t { Champion, Goal, Miss, Bonus };

  float refreshSpeed = 1.f / 60;  // seconds between two steps of the wave
  int32_t loopsBeforeFreeze = 0;  // rounds before letters stop, not counting the first
  bool playOnStart = false;
  ColorMode colorMode = ColorMode::Champion;

  void PlayEffect();
  void ResetEffect();  // the text rests in the first colour

  void ModifyMesh(std::span<ui::Quad> letters) override;

 protected:
  void Start() override;
  void OnDestroy() override;

 private:
  core::Routine Run();
  bool Step();  // false: nothing moves any more
  ui::Text* FindText();
  void Unfreeze(size_t letters);

  core::Ref<ui::Text> _text;
  core::Ref<core::RunningRoutine> _wave;
  int32_t _count = 0, _loopCount = -1, _previousStep = 0;
  std::vector<bool> _isFrozen;
  std::vector<core::Color> _colors;  // by letter
};

}  // namespace presentation
