#pragma once

#include "ui/screens/tournament/cup_court.h"

namespace ui {

class FallingConfetti;

// The court on which a champion celebrates, with the light around what they have won. Places on it are
// measured from its upper left corner, as in drawings.
class CelebrationStage : public core::Behaviour {
 public:
  static CelebrationStage& Create(theme::Parent screen);  // fills the screen

  // Creates room for words or buttons in front of the stage. It lies exactly over the stage, at any size.
  static RectTransform& CreateBody(theme::Parent screen);
  static core::Vector2 At(core::Vector2 place);  // converts `place` to an offset from the body's centre
  // Creates a plate with a star, for words about what has been won.
  static Image& CreatePlate(theme::Parent body);

  RectTransform& Scene() const { return *_scene; }  // for what stands on the court

  void SetColors(const CupColors& colors, float veil = 0);
  void Approach(float way);  // 0: the camera is far, 1: near
  struct Light {
    core::Vector2 at;
    float rays, glow;  // how strong
  };
  // `shown` goes from 0 to 1 as the light appears. `second` moves the sparkles.
  void Shine(const Light& light, float shown, float second);
  void ThrowConfetti();
  void HideConfetti();

 private:
  core::Ref<RectTransform> _ground, _front, _scene;
  core::Ref<CupCourt> _court;
  core::Ref<Image> _rays, _glow;
  std::vector<core::Ref<Image>> _sparkles;
  core::Ref<FallingConfetti> _confetti;
};

}  // namespace ui
