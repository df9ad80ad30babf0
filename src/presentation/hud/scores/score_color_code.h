#pragma once

#include "engine/core/gradient.h"

namespace presentation {

// How a score is coloured in the course of an animation, from 0 to 1.
class ScoreColorCode {
 public:
  ScoreColorCode(core::Gradient fill, core::Gradient border)
      : _scoreFill(std::move(fill)), _scoreBorder(std::move(border)) {}

  core::Color GetFillColor(float time) const { return _scoreFill.Evaluate(time); }
  core::Color GetBorderColor(float time) const { return _scoreBorder.Evaluate(time); }

 private:
  core::Gradient _scoreFill, _scoreBorder;
};

}  // namespace presentation
