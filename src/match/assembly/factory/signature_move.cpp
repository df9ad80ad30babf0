/*
 * Gives a player entity the component of their signature move, filled with the numbers that the
 * configuration holds for the move's level. A switch over the move's type chooses the component
 * and also yields the maximum number of stacks, which then goes into a second component for the
 * match's statistics. The move is added first, so a type that is refused leaves no statistics
 * behind.
 */
#include "match/assembly/factory/signature_move.h"

#include "engine/core/error.h"
#include "engine/core/numbers.h"
#include "match/assembly/data/player_gameplay_profile.h"
#include "match/model/court_opponent_side.h"
#include "match/model/game_entity.h"
#include "match/netcode/messages/signature_move_match_stats.h"
#include "metagame/model/items/metagame_signature_moves_config.h"

namespace match {

namespace {

// Adds the move to the player. Returns the maximum number of its stacks, for the match's statistics.
float AddMove(GameEntity& player, const metagame::SignatureMoveConfig& move,
              const metagame::SignatureMovePhysics& at) {
  // Drops the fraction, so 3.7 becomes 3. It is for the components that take whole stacks; the
  // returned maximum is truncated separately by the caller.
  const int32_t maxStack = core::TruncToInt32(at.MaxStack);
  // Some moves use MaxPointsDifference only as their maximum number of stacks.
  const auto namedOr = [&](float usual) {
    // Example for a move whose usual maximum is 3: a MaxPointsDifference of 5 gives 5, while 0
    // gives 3.
    return at.MaxPointsDifference > 0 ? at.MaxPointsDifference : usual;
  };
  using enum SignatureMoveType;
  // Arguments are positional and many have the same type, so a swapped pair would compile
  // unnoticed. Values from `at` depend on the level; the literals, such as false, 0 and -1, are
  // the component's initial state. There is no default label, which lets compilers warn about a
  // type without a case.
  switch (move.Type) {
    // Moves that don't stack return 1.
    case StrongArm: player.AddStrongArm(at.FronthandPower, at.BackhandPower); return 1;
    case FlyingThroughTheField:
      player.AddFlyingThroughTheField(at.FronthandPower, at.BackhandPower);
      return 1;
    case CantKeepUp:
      player.AddCantKeepUp(at.FronthandPower, at.BackhandPower, at.MaxStack, false);
      return at.MaxStack;
    case CantTouchThis:
      player.AddCantTouchThis(at.VolleyPower, at.Speed, at.MaxStack, false);
      return at.MaxStack;
    // MaxPointsDifference is a real parameter of this component, so it is returned as it is: 0
    // stays 0 here, without the fallback of namedOr.
    case BackOnMyFeet:
      player.AddBackOnMyFeet(at.Speed, at.MaxPointsDifference, false, 0);
      return at.MaxPointsDifference;
    // The number of rallies serves as the maximum here, not MaxStack.
    case PutOnAShow:
      player.AddPutOnAShow(at.Speed, at.VolleyPower, false, at.NumberOfRallies, -1, 0);
      return static_cast<float>(at.NumberOfRallies);
    case OneHitOnePoint:
      player.AddOneHitOnePoint(at.ServePower, at.ServeAccuracy, at.VolleyPower, at.MaxPointsDifference, false,
                               0);
      return at.MaxPointsDifference;
    // With 4 active strokes and no MaxPointsDifference, the maximum is 4.
    case Hotshot:
      player.AddHotshot(at.StrokesPowerBuff, at.StrokesAccuracyBuff, at.NumberOfStrokesActive, 0, false);
      return namedOr(static_cast<float>(at.NumberOfStrokesActive));
    // MaxPointsDifference isn't passed to the component: it only affects the returned maximum,
    // which is otherwise 1.
    case Relentless:
      player.AddRelentless(at.Speed, at.FronthandPower, at.OpponentStaminaPercentageToStartReduction, 0);
      return namedOr(1);
    case Resilient:
      player.AddResilient(at.Speed, at.BackhandAccuracy, at.BackhandPower, at.NumberOfStrokesToActivate, 0,
                          false, false, 0);
      return namedOr(1);
    // The component gets the truncated MaxStack even if MaxPointsDifference sets another maximum
    // for the statistics.
    case Unstoppable:
      player.AddUnstoppable(at.FronthandPower, at.BackhandPower, maxStack, CourtOpponentSide::None, false,
                            false, false);
      return namedOr(at.MaxStack);
    case Focused: player.AddFocused(at.MaxStrokesPowerBuff, at.MaxStrokesAccuracyBuff, 0); return at.MaxStack;
    case Sniper:
      player.AddSniper(at.FronthandPower, at.BackhandPower, at.StackLossPercentPerRally, maxStack,
                       at.OuterLineStackValue, at.InnerLineStackValue, false, false, false);
      return at.MaxStack;
    case NetRusher:
      player.AddNetRusher(at.Speed, at.VolleyAccuracy, at.VolleyPower, at.NumberOfStrokesToDeactivate, 0,
                          false, false, 0);
      return namedOr(1);
    case EdgeStriker:
      player.AddEdgeStriker(at.FronthandPower, at.BackhandPower, at.MaxStack, false);
      return at.MaxStack;
    // Also takes NumberOfStrokesActive but, unlike Hotshot, doesn't report it as a maximum.
    case TheClutchPerformer:
      player.AddTheClutchPerformer(at.MaxBallScoreToActivate, at.FronthandPower, at.MoveSpeedBuff,
                                   at.NumberOfStrokesActive, -1);
      return 1;
    case SteadyHand:
      player.AddSteadyHand(at.FronthandAccuracy, at.BackhandAccuracy, at.NumberOfStrokesActive, -1);
      return 1;
    case Adaptable: player.AddAdaptable(at.StrokesPercentBuff, false); return 1;
    // The court targets belong to the move itself, not to the level's numbers, so they are the
    // same at each level. This also holds for UnderarmServe.
    case TheTiger:
      player.AddTheTiger(move.DynamicCourtTargets, at.CriticalGuaranteedMultiplier, 0, -1, -1);
      return 1;
    case UnderarmServe:
      player.AddUnderarmServe(move.DynamicCourtTargets, at.CriticalGuaranteedMultiplier, at.ServeAccuracy,
                              at.ChanceActivate, 0, -1, -1, -1, -1);
      return 1;
    case TheGladiator:
      player.AddTheGladiator(at.FronthandPower, at.FronthandAccuracy, at.NumberOfStrokesToActivate, 0);
      return 1;
    case TheMagician:
      player.AddTheMagician(at.MaxLineDistanceToActivate, at.FronthandPower, at.MoveSpeedBuff,
                            at.NumberOfStrokesActive, -1, false);
      return 1;
    case GoldenBoy:
      player.AddGoldenBoy(at.FronthandPower, at.BackhandPower, at.Speed, at.MaxBuffStaminaThreshold, 0);
      return 1;
    case ThePioneer:
      player.AddThePioneer(at.FronthandPower, at.FronthandAccuracy, at.NumberOfStrokesActive,
                           at.MaxNumberOfStrokesActive, at.MinSwipeStrength, -1);
      return 1;
    case Smash360:
      player.AddSmash360(at.CriticalGuaranteedMultiplier, at.ChanceActivate, at.MinBallScoreToActivate,
                         at.MinBallScoreIgnoresScoreBuff, 0, -1);
      return 1;
    case TheBastion: player.AddTheBastion(at.MoveSpeedBuff, maxStack); return at.MaxStack;
    case TheRockstar:
      player.AddTheRockstar(at.BackhandPower, at.BackhandAccuracy, at.MaxStack, false);
      return at.MaxStack;
    // Leads to the exception below: a configured move must have a type. Players without a move
    // never get this far.
    case None: break;
  }
  throw core::OutOfRange("Unknown signature move type for ID=" + move.Id);
}

}  // namespace

void AddSignatureMove(GameEntity& player, const ServerSignatureMove& move,
                      const metagame::MetagameSignatureMovesConfig& configs) {
  // Has to come before the lookup, as there is no id to look up without a move.
  if (move.IsNull()) return;
  const metagame::SignatureMoveConfig& config = configs.GetSignatureMoveConfig(move.SignatureMoveId);
  const float maxStack = AddMove(player, config, config.GetPhysics(move.Level));
  // A maximum of 4.5 is recorded as 4.
  player.AddSignatureMoveMatchStats(std::make_shared<SignatureMoveMatchStats>(),
                                    core::TruncToInt32(maxStack));
}

}  // namespace match
