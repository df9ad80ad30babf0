#pragma once

#include "match/simulation/config/ground_target_parameters.h"

namespace modes {

// The targets that a drill paints on the court.
class GroundTargetFactory {
 public:
  using Targets = std::vector<match::GroundTargetParameters>;

  virtual ~GroundTargetFactory() = default;
  virtual Targets GenerateNextTarget() { return GenerateTarget(0); }
  virtual Targets GenerateTarget(int32_t index) = 0;
};

// The far half of the court in pieces: 200 points in the corners, 40 in the middle.
class GroundTargetFactoryTargetHitPractice final : public GroundTargetFactory {
 public:
  Targets GenerateTarget(int32_t) override;
};

// The right half of the far court for step 0, the left half for any other.
class GroundTargetFactorySimulationMatch final : public GroundTargetFactory {
 public:
  Targets GenerateTarget(int32_t index) override;
};

// The far court scores and everything around it is a miss.
class FullMissesGroundTargetFactory final : public GroundTargetFactory {
 public:
  enum class Court : uint8_t {
    Invisible,    // shows only where it was hit
    Cyclic,       // blinks
    Highlighted,  // shows all the time
    Trigger       // doesn't score but tells that it was reached
  };
  explicit FullMissesGroundTargetFactory(Court court) : _court(court) {}
  Targets GenerateTarget(int32_t) override;

 private:
  const Court _court;
};

// The far court as one target; strokes beside it may show as mistakes.
class GroundTargetFactoryStrongStrokePractice final : public GroundTargetFactory {
 public:
  explicit GroundTargetFactoryStrongStrokePractice(bool showsMistakes) : _showsMistakes(showsMistakes) {}
  Targets GenerateTarget(int32_t) override;

 private:
  const bool _showsMistakes;
};

// A place on the player's own half to walk to.
class GroundTargetFactoryTapToMove final : public GroundTargetFactory {
 public:
  Targets GenerateTarget(int32_t) override;
};

// A service box.
class GroundTargetFactoryHowToServe final : public GroundTargetFactory {
 public:
  Targets GenerateTarget(int32_t) override;
};

// Six layouts in turn: the whole far court, then quarters of it.
class GroundTargetFactorySequencedTargetHitPractice final : public GroundTargetFactory {
 public:
  Targets GenerateNextTarget() override { return GenerateTarget(_index++); }
  Targets GenerateTarget(int32_t index) override;

 private:
  int32_t _index = 0;
};

}  // namespace modes
