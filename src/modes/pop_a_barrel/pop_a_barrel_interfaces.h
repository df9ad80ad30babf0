#pragma once

#include "engine/core/vector.h"

namespace metagame {
enum class RewardKind : int32_t;
}
namespace physics {
class Collider;
}

// What the match's systems ask of whatever shows a pop-a-barrel match.
namespace modes {

class IPopABarrelHUD {
 public:
  virtual ~IPopABarrelHUD() = default;
  virtual void SetupTime(float seconds) = 0;  // the time left
  virtual void UpdateScoreXp(int32_t xp) = 0;
};

// What the player wins and loses, as it happens.
class IPopABarrelRewards {
 public:
  virtual ~IPopABarrelRewards() = default;
  virtual void GiveXp(int32_t quantity) = 0;
  virtual void GiveReward(metagame::RewardKind kind, int32_t quantity) = 0;
  virtual void LoseRewards() = 0;  // a bomb destroys a share of what was won
};

class IPopABarrelBarrelView {
 public:
  virtual ~IPopABarrelBarrelView() = default;
  virtual void SetPosition(core::Vector3 position) = 0;
  virtual void SetScale(core::Vector3 scale) = 0;
  virtual void SetBarrelType(std::string_view barrelType) = 0;
  // `bombBreak` says that a bomb broke the barrel, which looks different. `barrelSpawn` lets a new barrel
  // grow into its place.
  virtual void SetHitPoints(int32_t currentHitPoints, int32_t totalHitPoints, bool bombBreak,
                            bool barrelSpawn) = 0;
  virtual bool IsColliderOwner(const physics::Collider& collider) const = 0;
};

class IPopABarrelBombBoxView {
 public:
  virtual ~IPopABarrelBombBoxView() = default;
  virtual void PlayExplosion() = 0;
  virtual void SetPosition(core::Vector3 position) = 0;
  virtual bool IsColliderOwner(const physics::Collider& collider) const = 0;
};

}  // namespace modes
