#pragma once

namespace match {

class GameplayParameters;

// The ways in which a bad ball score lengthens a stroke's time to land.
struct PowerDump {
  float AbsoluteWhole, AbsoluteCap, RelativeCap, AbsoluteLinear;  // the resulting times to land, in seconds

  // `timeToLand` is what the swipe asks for, `minTimeToLand` the shortest that is possible.
  PowerDump(const GameplayParameters& parameters, float ballScore, float timeToLand, float minTimeToLand,
            float maxTimeToLand, float normalizedSpeed);
};

// A label for developers, which hides itself after a while.
class IPowerDumpDebugLabel {
 public:
  virtual ~IPowerDumpDebugLabel() = default;
  virtual void Show(const std::string& text) = 0;
};

}  // namespace match
