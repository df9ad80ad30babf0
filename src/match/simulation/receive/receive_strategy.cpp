/*
 * Finds a receiver's contact with a flight in two stages. First the player is simulated up to the
 * moment they can react, and the places along the flight are rated from there; if they are late
 * everywhere, a second simulation runs them towards the least late place and looks for a contact
 * on the way. Both stages use the one private world, which is cleared around each use, and both
 * count ticks from the start of the flight. The ratings live in memory shared by the thread, so a
 * result must be read before the next search.
 */
#include "match/simulation/receive/receive_strategy.h"

#include "match/model/components/ball_component.h"
#include "match/model/components/ball_reception_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/movement_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/response_time_component.h"
#include "match/model/components/speed_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/components/team_component.h"
#include "match/model/game_context.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/receive/freeze_util.h"
#include "match/simulation/receive/player_start_receive_state.h"
#include "match/simulation/strokes/stroke_util.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

namespace match {

using core::Vector3;

namespace {

// How far ahead to simulate at most. No flight or stroke takes that long, but a stranger's replay may say so.
constexpr int32_t kMostTicks = 1000;

Vector3 GroundPoint(Vector3 v) { return {v.x, 0, v.z}; }

const GameplayAttributes& AttributesOf(const GameEntity& player) {
  return *player.gameplayAttributes().CharacterAttributes;
}

// Whether the player's string lets them swing early enough for a ball that comes too soon.
bool IsQuickCatch(const ScoreData& candidate, const GameplayAttributes& attributes) {
  // HandicapTime is the contact time less the time the player needs before a swing, so adding that
  // back and dividing gives the share of it that is available. With 0.4 s needed and a handicap of
  // −0.1 s the share is 0.75: a multiplier of 0.7 is enough, one of 0.8 isn't.
  const QuickCatchAttributes& skill = attributes.StringSkillsAttributes().QuickCatch;
  const float handicapTime = candidate.ScoreVariables.HandicapTime,
              unableToSwing = attributes.UnableToSwing();
  return skill.HasEffect(handicapTime) &&
         skill.GetUnableToSwingMultiplier() <= (handicapTime + unableToSwing) / unableToSwing;
}

// Lets the player run faster to a ball that they would miss. Returns false if their string's skill doesn't make
// them fast enough.
bool BeginLongCatch(const ScoreData& candidate, const PlayerStartReceiveState& start, float ballPower,
                    const GameplayAttributes& attributes) {
  // The boost is stored in the player's skill and not in the result, which carries only the
  // LongCatch flag. It is written last, so a refused attempt leaves the old value alone.
  LongCatchAttributes& skill = attributes.StringSkillsAttributes().LongCatch;
  if (!skill.HasEffect()) return false;
  const float boost = start.SpeedBoostToReachPositionOnTime(
      candidate.BallPositionData->ParametricTime / ballPower, candidate.CharacterReceivePosition);
  // With a maximum of 1.25, a needed boost of 1.2 is accepted and 1.3 is refused. A boost of 1 or
  // less is refused too, as it wouldn't make the player faster.
  if (boost <= 1 || boost > skill.GetMaxSpeedBoost()) return false;
  skill.CurrentSpeedBoost = boost;
  return true;
}

}  // namespace

ReceiveStrategy::ReceiveStrategy(std::shared_ptr<const ITrajectoryMath> trajectoryMath,
                                 std::shared_ptr<const IMaxReachWrapper> maxReachWrapper,
                                 float unscaledFixedDeltaTime, ReceiveStrategyWrapper simulation,
                                 std::shared_ptr<const EntityCopyHandler> entityCopy)
    : _trajectoryMath(std::move(trajectoryMath)),
      _maxReachWrapper(std::move(maxReachWrapper)),
      _fixedStep(unscaledFixedDeltaTime),
      _simulation(std::move(simulation)),
      _entityCopy(std::move(entityCopy)) {}

FreezeData ReceiveStrategy::GetFreezeDataWithoutLet(const GameEntity& player, const GameEntity& ball,
                                                    const core::Rect& walkArea, const Rules& rules) {
  return GetFreezeData({player, ball, ball.flightState(), walkArea, rules});
}

// Searches twice: once as if there were no net, to learn where the player heads at first, then
// with the real flight. The real one comes last because it needs the first target, and so
// Candidates() ends up holding the places of the real flight.
LetFreezeData ReceiveStrategy::GetFreezeDataWithLet(const GameEntity& player, const GameEntity& ball,
                                                    const core::Rect& walkArea, const Rules& rules) {
  const FlightStateComponent& flight = ball.flightState();
  // A copy, so that taking the net away doesn't change the match's ball.
  FlightStateComponent withoutNet = flight;
  withoutNet.SetNetHeight(0);
  withoutNet.SetNetMeshBounds({});
  const Vector3 before = GetFreezeData({player, ball, withoutNet, walkArea, rules}).ReceivePosition;

  const float timeTillNet = flight.Trajectory().CrossNetTime() / flight.BallPower();
  // The new run can't start before the ball touches the net, nor before the player can react. With
  // the net at 0.5 s and a response of 0.2 s, it starts at 0.5 s; until then the player is
  // simulated running to `before`.
  const float unableToMove = std::max(timeTillNet, GetTimeUnableToMoveToReceive(player));
  return {GetFreezeData({player, ball, flight, walkArea, rules}, unableToMove, before), timeTillNet, before};
}

// The contact ticks keep their default of −1, so the result is never valid and callers may use
// only its place.
FreezeData ReceiveStrategy::GetFreezeDataWhenDoesNotCrossNet(const GameEntity& player,
                                                             const GameEntity& ball) {
  const Vector3 position = player.position().Position;
  const Vector3 way = ball.flightState().Trajectory().BouncePosition(1) - position;
  return {.ReceivePosition = position + way.Normalized()};
}

FreezeData ReceiveStrategy::GetFreezeData(const Reception& reception) {
  const GameEntity& player = reception.player;
  // Until the player can react they carry on with the run they are in, or stand still if they have
  // none. The simulation of the starting state needs that target.
  const Vector3 preview =
      player.hasMovement() ? player.movement().TargetPosition : player.position().Position;
  return GetFreezeData(reception, GetTimeUnableToMoveToReceive(player), preview);
}

// Each search overwrites the last one's data, also that of another match on the same thread.
// Pointers and spans taken from it mustn't be kept.
ReceiveCandidates& ReceiveStrategy::Candidates() {
  static thread_local ReceiveCandidates candidates;
  return candidates;
}

// When the rating finds no contact, its ReceivePosition is still the least late place, and the
// second stage runs the player there.
FreezeData ReceiveStrategy::GetFreezeData(const Reception& reception, float unableToMove, Vector3 preview) {
  const FreezeData freeze = GetFreezeByReceivePosition(reception, ToTicks(unableToMove), preview);
  return freeze.IsValid() ? freeze : GetFreezeOnClosestReceivePosition(reception, freeze.ReceivePosition);
}

// Rates the flight from the simulated start. An invalid result still carries a place to run to, so
// callers must check IsValid before they use anything else in it.
FreezeData ReceiveStrategy::GetFreezeByReceivePosition(const Reception& reception, int32_t ticks,
                                                       Vector3 preview) {
  const GameEntity& player = reception.player;
  const GameplayAttributes& attributes = AttributesOf(player);
  const float ballPower = reception.flight.BallPower();
  // This has to finish before the rating, because the places are judged by the time it takes to
  // run there from this state.
  const PlayerStartReceiveState start = GetPlayerReceiveStartState(reception, ticks, preview);
  Candidates().Find(player, reception.walkArea, reception.flight, GetTimeUnableToMoveToReceive(player), start,
                    *_maxReachWrapper);
  const auto [best, longCatch, quickCatch] = Candidates().PickBest();

  FreezeData freeze;
  const ScoreData* chosen = best;
  // PickBest also offers one candidate for each skill. The long catch is tried first, and the
  // quick catch only if it fails, because a long catch that succeeds has already stored its speed
  // boost.
  if (best->TimeSurplus < 0) {  // too late for any stroke, unless one of the string's skills helps
    freeze.LongCatch = longCatch && BeginLongCatch(*longCatch, start, ballPower, attributes);
    if (freeze.LongCatch)
      chosen = longCatch;
    else if (quickCatch && IsQuickCatch(*quickCatch, attributes))
      chosen = quickCatch;
    else
      return {.ReceivePosition = GetHighestTimeSurplusPosition(start, ballPower)};
  }
  // The boost was computed to bring the player there exactly on time, so nothing is left over. The
  // candidate's own surplus was measured without it.
  freeze.TimeSurplus = freeze.LongCatch ? 0 : chosen->TimeSurplus;

  const BallPositionData& ball = *chosen->BallPositionData;
  freeze.TicksTillStrokeContact = ToTicks(ball.ParametricTime / ballPower);
  freeze.ReceivePosition = chosen->CharacterReceivePosition;
  freeze.StrokePoint = ball.BallPosition;
  freeze.ScoreVariables = chosen->ScoreVariables;
  freeze.AdjustedScore = chosen->AdjustedScore;
  freeze.StrokeType = StrokeUtil::AddDefaultStrokeTypeStrenght(StrokeUtil::GetStrokeContactStrokeType(
      attributes.LeftHanded(), player.hasServer(), player.isUnderarmServeAnimation(), ball.IsVolley,
      attributes.Reach(), CharacterUtil::CharacterReachCenter(attributes, chosen->CharacterReceivePosition),
      ball.BallPosition, ball.BallVelocity));
  return freeze;
}

PlayerStartReceiveState ReceiveStrategy::GetPlayerReceiveStartState(const Reception& reception, int32_t ticks,
                                                                    Vector3 preview) {
  // The time left of a stroke that is already over comes out negative, and this keeps the step
  // count and the start time from going below zero.
  ticks = std::max(ticks, 0);
  // The copy runs to `preview` during these ticks, so the starting place can differ from where the
  // player is now.
  const GameEntity& player = CopyPlayer(reception.player, preview);
  for (int32_t i = 0; i < ticks; ++i) _simulation.Step();
  const PlayerStartReceiveState start{
      .NominalSpeed = player.speed().Value,
      .TimeUnableToMoveToReceive = _fixedStep * static_cast<float>(ticks),
      .Position = player.position().Position,
      .CharacterAttributes = AttributesOf(reception.player),
      .PlayerCourtSide = reception.rules.GetHalfCourtSide(reception.player.team().Team)};
  // Speed and position come from the copy, so they are read before the world is emptied.
  _simulation.Clear();
  return start;
}

// Simulates the player running to `attempt`, to see whether the ball comes within reach on the way.
FreezeData ReceiveStrategy::GetFreezeOnClosestReceivePosition(const Reception& reception, Vector3 attempt) {
  // `none` keeps the attempted place without a contact. It is the answer when the ball is never
  // met, and also when it is met outside the walk area.
  const GameplayAttributes& attributes = AttributesOf(reception.player);
  const FreezeData none{.ReceivePosition = attempt};
  FreezeData freeze = none;

  // The player goes in first, since CopyPlayer empties the world and would remove a ball put there
  // earlier.
  const GameEntity& player = CopyPlayer(reception.player, attempt);
  GameEntity& ball = _simulation.Contexts->game.CreateEntity();
  _entityCopy->CopyEntity(reception.ball, ball);
  ball.isClockable(true);
  ball.ball().ParametricTime = 0;
  // Must follow CopyEntity, which brings the ball's own flight. In the search without the net, the
  // altered flight has to take its place. The parametric time starts at zero so that ticks count
  // from the start of the flight.
  ball.flightState() = reception.flight;

  const float unableToSwing = attributes.UnableToSwing() *
                              attributes.StringSkillsAttributes().QuickCatch.GetUnableToSwingMultiplier();
  // No contact is tested until the player can swing and any current stroke has ended. With 15
  // ticks for the first and 22 for the second, the world steps 22 times and tick 23 is the first
  // to be tested.
  const int32_t unable = std::max(ToTicks(unableToSwing), ToTicks(GetStrokingTimeLeft(reception.player)));
  for (int32_t i = 0; i < unable; ++i) _simulation.Step();

  const float timeTillSecondBounce =
      reception.flight.Trajectory().TimeTillNthBounce(2) / reception.flight.BallPower();
  // The ball is dead at its second bounce, and `end` itself isn't tested. A bounce after 1.25 s
  // with a step of 0.1 s gives 13, so 12 is the last tick.
  const int32_t end = std::min(core::CeilToInt32(timeTillSecondBounce / _fixedStep), kMostTicks);
  for (int32_t i = unable + 1; i < end; ++i) {
    _simulation.Step();
    const Vector3 position = player.position().Position;
    if (const auto contact = FreezeUtil::SolveCharacterBallIntersection(*_trajectoryMath, _fixedStep, ball,
                                                                        position, attributes)) {
      // The solver may place the contact some ticks after the current step, and those are added.
      // The player's place is the one reached now, not the attempted one.
      freeze = {.TicksTillStrokeContact = i + contact->ExtraTicks,
                .ReceivePosition = position,
                .StrokePoint = contact->StrokePoint,
                .ScoreVariables = contact->ScoreVariables,
                .AdjustedScore = {-1, -1, -1},
                .StrokeType = contact->StrokeType,
                .TimeSurplus = 0};
      // Measured against the full time before a swing, without the quick catch multiplier, so it
      // goes negative when the skill made the contact possible: 0.35 s against 0.4 s gives −0.05.
      freeze.ScoreVariables.HandicapTime =
          ball.ball().ParametricTime / ball.flightState().BallPower() - attributes.UnableToSwing();
      break;
    }
    if (FreezeUtil::IsEarlyPoint(ball, player)) break;
  }
  _simulation.Clear();
  return reception.walkArea.Contains({freeze.ReceivePosition.x, freeze.ReceivePosition.z}) ? freeze : none;
}

// Returns the place under the ball's path where the player is least late.
Vector3 ReceiveStrategy::GetHighestTimeSurplusPosition(const PlayerStartReceiveState& start,
                                                       float ballPower) const {
  // The player's own place is the answer if no ball position is valid. Relies on the candidates
  // that GetFreezeByReceivePosition has just searched.
  Vector3 position = start.Position;
  float highest = -std::numeric_limits<float>::infinity();
  for (const BallPositionData& ball : Candidates().BallPositions()) {
    if (!ball.IsValid) continue;
    const Vector3 below = GroundPoint(ball.BallPosition);
    const float surplus = ball.ParametricTime / ballPower - start.RunningTime(below);
    // On a tie the later moment of the flight wins: of −0.5, −0.2 and −0.2 the third is taken.
    if (surplus < highest) continue;
    highest = surplus;
    position = below;
  }
  return position;
}

int32_t ReceiveStrategy::ToTicks(float seconds) const {
  // The cap bounds each loop that steps the world by this count.
  return std::min(core::SecondsToTicks(seconds, _fixedStep), kMostTicks);
}

float ReceiveStrategy::GetStrokingTimeLeft(const GameEntity& player) const {
  if (!player.hasStroking()) return 0;
  const StrokingComponent& stroking = player.stroking();
  // A stroke begun at tick 100 that lasts 30 has 20 ticks left at tick 110. The result is negative
  // once the stroke is over but still attached, so callers take a maximum.
  return _fixedStep * static_cast<float>(stroking.StartTick + stroking.TicksDuration - player.clock().Tick);
}

// The stroke in progress and the response time run side by side, so the longer one counts and not
// their sum.
float ReceiveStrategy::GetTimeUnableToMoveToReceive(const GameEntity& player) const {
  return std::max(GetStrokingTimeLeft(player), player.hasResponseTime() ? player.responseTime().TimeLeft : 0);
}

// Clears the private world and puts a copy of the player into it, on the way to `destination`.
GameEntity& ReceiveStrategy::CopyPlayer(const GameEntity& player, Vector3 destination) {
  _simulation.Clear();
  _simulation.Contexts->game.SetTimeScale(1);
  GameEntity& copy = _simulation.Contexts->game.CreateEntity();
  _entityCopy->CopyEntity(player, copy);
  copy.isClockable(true);
  // Set after the copying, so that the player's real destination doesn't replace the wanted one.
  copy.ReplaceBallReception(destination);
  return copy;
}

}  // namespace match
