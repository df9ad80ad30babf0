#pragma once

#include "engine/core/json.h"
#include "engine/core/ordered_map.h"
#include "engine/core/vector.h"
#include "match/model/pop_a_barrel_gameplay_interval.h"

// A pop-a-barrel match as the back end sets it up, with its progress if the player rejoins it.
namespace match {

struct BombTemplate {
  int32_t BarrelExplosion = 0;
  float LaunchMultiplier = 1;
};

struct BombBoxTemplate {
  std::vector<PositionPercentage> Positions;
};

struct ExperiencePoints {
  int32_t SuccessfulBarrelHitXP = 0, SuccessfulBombHitXP = 0;
};

struct PopABarrelMissedRewardConfiguration {
  std::vector<std::string> NotDiscountedRewards;  // names of reward kinds, as in the documents
  float LoseRewardsPercentage = 0;                // the share that a missed bomb takes, from 0 to 1

  int32_t AmountLost(std::string_view kind, int32_t amount) const;
};

// Extra time that players can buy.
struct GoldenClockLevelAdjustments {
  int32_t EntryCostHardCurrency = 0;
  std::string EntryCostSKU;
  float MatchTimeSeconds = 0;
};
struct GoldenClockOptions {
  GoldenClockLevelAdjustments SingleClockOption, ManyClocksOption;
};

struct SpawnedBarrel {
  int32_t SpawnInterval = 0, QueuePosition = 0, HitPoints = 0, RespawnTick = 0;
};

// Where a rejoined match continues.
struct PopABarrelMetadata {
  int32_t Level = 0;
  core::OrderedMap<std::string, int32_t> ConsumedBoosters;
  std::vector<SpawnedBarrel> SpawnedBarrels;
  std::string EquippedString;
  int32_t CurrentInterval = 0, ShotIndex = 0;
  float MaximumStamina = 0, CurrentStamina = 0, StartRoundStamina = 0;
};

struct PopABarrelStats {
  std::string BarrelsPerPosition, BarrelsPerTemplate, BarrelsPerTemplatePosition;
};

struct PopABarrelResult {
  std::vector<std::string> PoppedBarrels;  // their templates, in the order in which they were popped
  int32_t MissedBalls = 0, MissedBombs = 0, SuccessfulBarrelHits = 0, SuccessfulBombs = 0;
  std::vector<int32_t> MissedRewardsInBarrelTrack;
  int32_t BrokenBarrelByBombCount = 0, BombsOnOpponentCourt = 0, BombsOnPlayerCourt = 0;
  PopABarrelStats Stats;
};

struct PopABarrelCoordinate {
  float X = 0, Y = 0;  // on the court: X along the net, Y away from it
};

struct PopABarrelTrajectory {
  PopABarrelCoordinate InitialPosition, InitialVelocity;
};

struct PopABarrelBrokenBarrel {
  int32_t SpawnInterval = 0, BarrelQueueIndex = 0;
  std::string BarrelTemplate;
  core::Vector2 Position;
};

// How a shot went, so that the back end can check the result.
struct PopABarrelProjectileTrajectory {
  PopABarrelTrajectory Trajectory;
  std::optional<PopABarrelCoordinate> TargetCoordinates;
  std::optional<PopABarrelBrokenBarrel> BrokenBarrel;
  bool SuccessfulHit = false, ReceivedBall = false;
  int32_t Interval = 0, ShotQueueIndex = 0;
};

struct PopABarrelValidation {
  std::vector<PopABarrelProjectileTrajectory> Trajectories;
};

struct PopABarrelMatchData {
  foundation::UniqueId MatchId;
  int32_t BallDamage = 0;
  std::vector<std::shared_ptr<PopABarrelGameplayInterval>> GameplayIntervals;
  match::BombTemplate BombTemplate;
  match::BombBoxTemplate BombBoxTemplate;
  match::ExperiencePoints ExperiencePoints;
  int32_t GameTicks = 0;
  PopABarrelMetadata Metadata;
  PopABarrelResult Result;
  PopABarrelValidation Validation;
  PopABarrelMissedRewardConfiguration MissedRewardConfiguration;
  bool GoldenClockMatch = false;
  match::GoldenClockOptions GoldenClockOptions;
  bool ShouldOfferGoldenClock = false;

  static PopABarrelMatchData Read(const json::Value& data);

  float CalculateTotalGameTime() const;  // seconds
};

}  // namespace match
