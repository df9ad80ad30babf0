#pragma once

#include "engine/core/behaviour.h"
#include "match/model/court_opponent_side.h"
#include "match/model/court_serve_side.h"
#include "match/model/target_position.h"
#include "match/simulation/config/court_sides.h"

namespace presentation {

// Lights up parts of the court for signature moves. `positive` is the half with positive z.
class SignatureMoveCourtHighlightArea : public core::Behaviour {
 public:
  // Sets whose move lights up this half. The opponent's marks are fainter, and of another colour.
  void SetAimer(bool positive, bool isOpponent);

  // These stay lit as long as the area lives.
  void HighlightServeArea(bool positive, bool deuce);
  void HighlightNoMansLandArea(bool positive);
  void HighlightLines(bool positive);

  // Lights up a side as the opponent sees it. They look the other way, so their left lies on the right.
  void HighlightRightOrLeftArea(bool positive, match::CourtOpponentSide side);

  void HighlightDynamicAt(const match::TargetPosition& target, match::HalfCourtSide half);
  void HideDynamicHighlight(match::HalfCourtSide half);

  void ShowUnderarmHighlight(const match::TargetPosition& target, match::CourtServeSide serveSide,
                             match::HalfCourtSide opposingHalf);
  void HideUnderarmHighlight();
  bool IsUnderarmHighlightVisible() const;
  void SetIsInsideUnderarmTarget(bool inside);

  void HighlightOuterLines(bool targetHalfIsPositive, bool active);
  bool IsOuterLinesHighlighted(bool targetHalfIsPositive) const;
  void ConfigureOuterLinesWidth(float width);

  // Each 1 of `intensity` doubles the brightness of the areas' own colours, each −1 halves it. 0 restores
  // them.
  void ApplyFirstLayerTintIntensity(float intensity);

 protected:
  void Awake() override;

 private:
  using Part = core::Ref<core::SceneObject>;
  struct Half {
    Part deuceServeArea, adServeArea, noMansLand, left, right, lines, contour, dynamicTarget;
    bool isOpponentSide = false;
  };
  Half CreateHalf(float side);
  void Paint();
  Half& Of(bool positive) { return _halves[positive]; }

  std::array<Half, 2> _halves;  // by HalfCourtSide
  Part _underarmServeArea;
  float _brightness = 1;
  bool _isInside = false;  // the serving player stands in the underarm serve's target
};

}  // namespace presentation
