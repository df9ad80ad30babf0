#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/ref.h"

namespace presentation {

class SwipeTrailLineColor;

// An arc beside a player that shows how fast their last swipe was, and how much of that the rules took away.
// "Nss" is the normalized stroke speed. Speeds and scores run from 0 to 1.
class InputSpeedMeter : public core::Behaviour {
 public:
  static constexpr float Height = 2.56f, HalfWidth = 0.56f;  // at scale 1

  void SetScale(float scale);
  void ForceHide();
  void ShowWhenAiming(float nss);
  // For a stroke that has begun: shows the speed that it lost, which melts away.
  void ShowFromStroking(float originalNss, float dumpedNss, float normDumpedScore);
  // Like ShowFromStroking, but begins with the swipe's full speed, which shrinks to what is left.
  void ShowFromSavedInput(float originalNss, float dumpedNss, float normDumpedScore);

  float InputFill() const { return _inputFill; }    // the speed shown now
  float DumpedFill() const { return _dumpedFill; }  // where the lost part above InputFill ends

 protected:
  void Awake() override;

 private:
  void PlotInput(float fill, float colorNss);
  void PlotDumped(float from, float to);
  void EraseDumped(float from, float to, float score);

  core::Ref<core::SceneObject> _inputFillRenderer, _dumpFillRenderer;
  core::Ref<SwipeTrailLineColor> _trailColorCode;
  float _inputFill = -1, _inputColor = -1, _dumpedFill = -1, _dumpedScore = 0;
};

}  // namespace presentation
