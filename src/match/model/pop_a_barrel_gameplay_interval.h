#pragma once

#include "engine/core/date_time.h"
#include "foundation/security/unique_id.h"
#include "match/model/position_percentage.h"

namespace match {

// What a barrel gives: kind and group as the metagame's documents write them.
struct PopABarrelBarrelRewards {
  int32_t Amount = 0;
  std::string RewardKind, RewardGroup;
};

struct PopABarrelBarrelTemplate {
  std::string TemplateId;
  int32_t HitPoints = 0;
  std::string Type;
  core::TimeSpan RespawnTime{};
  int32_t BarrelBreakXP = 0;
  PopABarrelBarrelRewards Rewards;
};

// A place on the court, and the barrels that stand there one after the other, over and over again.
class PopABarrelBarrelConfiguration {
 public:
  PositionPercentage Position;
  std::vector<PopABarrelBarrelTemplate> BarrelTemplateQueue;

  bool IsPosition(const PositionPercentage& position) const;
  // Returns the next barrel, and its index. Throws core::InvalidOperation if the place has no barrels.
  std::pair<const PopABarrelBarrelTemplate&, int32_t> GetNextBarrelTemplate();
  void SetTemplateQueueIndex(int32_t index) { _next = index; }  // when a match is rejoined

 private:
  int32_t _next = 0;
};

struct BallMachineConfiguration {
  float TimeToLand = 0;  // seconds
  std::vector<PositionPercentage> ShotPositions;
  float MinimumLaunchIntervalSeconds = 0;

  int32_t ConvertLaunchIntervalToTicks(float unscaledFixedDeltaTime) const;
};

// A part of a pop-a-barrel match. IsInterval is also true for copies.
class PopABarrelGameplayInterval {
 public:
  core::TimeSpan Duration{};
  std::vector<bool> BombShotQueue;  // true for a bomb; the queue repeats
  std::vector<PopABarrelBarrelConfiguration> BarrelConfigurations;
  match::BallMachineConfiguration BallMachineConfiguration;

  bool IsInterval(const PopABarrelGameplayInterval& other) const { return _id == other._id; }
  std::pair<bool, int32_t> GetIsNextShotBomb();  // also returns the shot's position in the queue
  void SetBombShotQueuePosition(int32_t position) { _next = position; }

 private:
  foundation::UniqueId _id = foundation::UniqueId::Generate();
  int32_t _next = 0;
};

}  // namespace match
