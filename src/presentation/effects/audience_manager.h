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

  // A share of them, from 0 to 1, each begins one of the tracks at its own moment. Who is busy stays so,
  // unless the new one is to go on for good.
  void TriggerAnimation(std::span<const Type> tracks, float percentAffected, bool loop, bool restartIdle);

 protected:
  void Awake() override;

 private:
  core::Ref<assets::Crowd> _crowd;  // on the same object
  std::vector<double> _busyUntil;   // by spectator, in game time
};

}  // namespace presentation
