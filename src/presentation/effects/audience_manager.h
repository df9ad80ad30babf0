#pragma once

#include "engine/core/behaviour.h"
#include "match/model/audience_animation_type.h"

namespace assets {
class Crowd;
}

namespace presentation {

// The people in the stands: idle by themselves, and doing together what they are asked to.
class AudienceManager : public core::Behaviour {
 public:
  using Type = match::AudienceAnimationType;
  std::vector<Type> gameplayIdleTracks{Type::Idle, Type::Idle2};
  std::vector<Type> menuIdleTracks{Type::Idle,          Type::Idle2,   Type::ClappingSit,
                                   Type::ClappingStand, Type::Leaning, Type::Watching};

  // Makes a share of the people, from 0 to 1, begin one of the tracks, each at their own moment. Those who
  // are busy carry on, unless the new track loops.
  void TriggerAnimation(std::span<const Type> tracks, float percentAffected, bool loop, bool restartIdle);

 protected:
  void Awake() override;

 private:
  core::Ref<assets::Crowd> _crowd;  // on the same object
  std::vector<double> _busyUntil;   // by spectator, in game time
};

}  // namespace presentation
