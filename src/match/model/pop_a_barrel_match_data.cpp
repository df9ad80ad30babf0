/*
 * Maps the pop-a-barrel set-up to and from JSON and implements the small rules that belong to its
 * data. The field tables pair JSON names with members, and Read uses them before dropping places
 * without barrels. Barrel and bomb queues both move through Advance, each with its own cursor.
 * Copies of the match data share their intervals through pointers, so they share these cursors
 * too.
 */
#include "match/model/pop_a_barrel_match_data.h"

#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "engine/core/numbers.h"

namespace match {

// Text that isn't an identifier is reported as a format failure at its place in the document.
static void ReadId(const json::Place& place, const json::Value& value, foundation::UniqueId& id) {
  if (!foundation::UniqueId::TryParse(value.Text(), id)) place.Fail<core::Format>("not an identifier");
}
static json::Value WriteId(const foundation::UniqueId& id) { return id.ToString(); }

}  // namespace match

using namespace match;
// Lets identifiers such as MatchId be stored as plain text, through the two functions above.
JSON_TYPE(foundation::UniqueId, match::ReadId, match::WriteId)

#define NAME(Field) \
  { #Field, &R::Field }
FIELDS(PositionPercentage, {"xPercentage", &R::X}, {"yPercentage", &R::Y})
FIELDS(PopABarrelBarrelRewards, NAME(Amount), NAME(RewardKind), NAME(RewardGroup))
FIELDS(PopABarrelBarrelTemplate, NAME(TemplateId), NAME(HitPoints), NAME(Type), NAME(RespawnTime),
       NAME(BarrelBreakXP), NAME(Rewards))
FIELDS(PopABarrelBarrelConfiguration, NAME(Position), NAME(BarrelTemplateQueue))
FIELDS(BallMachineConfiguration, NAME(TimeToLand), NAME(ShotPositions), NAME(MinimumLaunchIntervalSeconds))
FIELDS(PopABarrelGameplayInterval, NAME(Duration), NAME(BombShotQueue), NAME(BarrelConfigurations),
       NAME(BallMachineConfiguration))
FIELDS(BombTemplate, NAME(BarrelExplosion), NAME(LaunchMultiplier))
FIELDS(BombBoxTemplate, NAME(Positions))
FIELDS(ExperiencePoints, NAME(SuccessfulBarrelHitXP), NAME(SuccessfulBombHitXP))
FIELDS(PopABarrelMissedRewardConfiguration, NAME(NotDiscountedRewards), NAME(LoseRewardsPercentage))
FIELDS(GoldenClockLevelAdjustments, NAME(EntryCostHardCurrency), NAME(EntryCostSKU), NAME(MatchTimeSeconds))
FIELDS(GoldenClockOptions, NAME(SingleClockOption), NAME(ManyClocksOption))
FIELDS(SpawnedBarrel, NAME(SpawnInterval), NAME(HitPoints), NAME(QueuePosition), NAME(RespawnTick))
FIELDS(PopABarrelMetadata, NAME(Level), NAME(ConsumedBoosters), NAME(SpawnedBarrels), NAME(EquippedString),
       NAME(ShotIndex), NAME(CurrentInterval), NAME(CurrentStamina), NAME(MaximumStamina),
       NAME(StartRoundStamina))
FIELDS(PopABarrelStats, NAME(BarrelsPerPosition), NAME(BarrelsPerTemplate), NAME(BarrelsPerTemplatePosition))
FIELDS(PopABarrelResult, NAME(PoppedBarrels), NAME(SuccessfulBarrelHits), NAME(MissedBalls),
       NAME(SuccessfulBombs), NAME(MissedBombs), NAME(MissedRewardsInBarrelTrack),
       NAME(BrokenBarrelByBombCount), NAME(BombsOnOpponentCourt), NAME(BombsOnPlayerCourt), NAME(Stats))
FIELDS(PopABarrelCoordinate, NAME(X), NAME(Y))
FIELDS(PopABarrelTrajectory, NAME(InitialPosition), NAME(InitialVelocity))
FIELDS(PopABarrelBrokenBarrel, NAME(SpawnInterval), NAME(BarrelQueueIndex), NAME(BarrelTemplate),
       NAME(Position))
FIELDS(PopABarrelProjectileTrajectory, NAME(SuccessfulHit), NAME(ReceivedBall), NAME(Interval),
       NAME(ShotQueueIndex), NAME(Trajectory), NAME(TargetCoordinates), NAME(BrokenBarrel))
FIELDS(PopABarrelValidation, NAME(Trajectories))
FIELDS(PopABarrelMatchData, NAME(MatchId), NAME(BallDamage), NAME(GameplayIntervals), NAME(BombTemplate),
       NAME(BombBoxTemplate), NAME(ExperiencePoints), NAME(GameTicks), NAME(Metadata), NAME(Result),
       NAME(Validation), NAME(MissedRewardConfiguration), NAME(GoldenClockMatch), NAME(GoldenClockOptions),
       NAME(ShouldOfferGoldenClock))
#undef NAME

namespace match {

// Returns the next position in a queue that repeats, and advances `next`.
static size_t Advance(int32_t& next, size_t size) {
  // The cursor holds the next position and wraps only on the following call: with 3 entries the
  // results are 0, 1, 2, 0. A restored cursor that is negative or too large also restarts at 0.
  // The size must not be 0, since the returned 0 would then be no valid index; both callers check
  // this first.
  if (next < 0 || static_cast<size_t>(next) >= size) next = 0;
  return static_cast<size_t>(next++);
}

bool PopABarrelBarrelConfiguration::IsPosition(const PositionPercentage& position) const {
  // Coordinates are floats, so they are compared with a tolerance on each axis: 0.5 and 0.500001
  // are the same place, 0.5 and 0.501 are not.
  constexpr float same = 0.00001f;
  return std::abs(position.X - Position.X) < same && std::abs(position.Y - Position.Y) < same;
}

std::pair<const PopABarrelBarrelTemplate&, int32_t> PopABarrelBarrelConfiguration::GetNextBarrelTemplate() {
  if (BarrelTemplateQueue.empty()) throw core::InvalidOperation("no barrel stands at " + Position.ToString());
  const size_t index = Advance(_next, BarrelTemplateQueue.size());
  // The template is returned by reference into the queue, so it is valid only while the queue
  // stays unchanged.
  return {BarrelTemplateQueue[index], static_cast<int32_t>(index)};
}

int32_t BallMachineConfiguration::ConvertLaunchIntervalToTicks(float unscaledFixedDeltaTime) const {
  // Rounds to the nearest tick, so that a quotient just below a whole number doesn't lose one: 1.5
  // seconds at 0.02 seconds per tick is 75 ticks. The tick length must not be 0.
  return core::RoundToInt32(MinimumLaunchIntervalSeconds / unscaledFixedDeltaTime);
}

std::pair<bool, int32_t> PopABarrelGameplayInterval::GetIsNextShotBomb() {
  if (BombShotQueue.empty()) {
    logging::Error("Pop-a-barrel bomb shot queue is null or empty");
    // An ordinary ball at position 0, so the match goes on; an empty barrel queue throws instead.
    return {};
  }
  const size_t position = Advance(_next, BombShotQueue.size());
  return {BombShotQueue[position], static_cast<int32_t>(position)};
}

int32_t PopABarrelMissedRewardConfiguration::AmountLost(std::string_view kind, int32_t amount) const {
  const bool isSafe = std::ranges::find(NotDiscountedRewards, kind) != NotDiscountedRewards.end();
  // The fraction is cut off in the player's favor: at a share of 0.5, an amount of 5 loses 2.
  // Kinds listed as not discounted lose nothing.
  return isSafe ? 0 : core::TruncToInt32(LoseRewardsPercentage * static_cast<float>(amount));
}

PopABarrelMatchData PopABarrelMatchData::Read(const json::Value& data) {
  auto match = json::Read<PopABarrelMatchData>(data, json::Lenient, "pop-a-barrel match");
  // Places without barrels are removed here because GetNextBarrelTemplate throws for them. An
  // interval stays in the match even if it loses all its places.
  for (const auto& interval : match.GameplayIntervals)
    std::erase_if(interval->BarrelConfigurations, [](const PopABarrelBarrelConfiguration& place) {
      if (!place.BarrelTemplateQueue.empty()) return false;
      logging::Warning("Pop-a-barrel: no barrel stands at {place}", {place.Position.ToString()});
      return true;
    });
  return match;
}

float PopABarrelMatchData::CalculateTotalGameTime() const {
  float seconds = 0;
  // Durations are converted to float seconds, so fractions of a second count. Without intervals
  // the total is 0.
  for (const auto& interval : GameplayIntervals)
    seconds += std::chrono::duration<float>(interval->Duration).count();
  return seconds;
}

}  // namespace match
