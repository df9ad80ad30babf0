/*
 * Settles the kind of a pending spin from where the player aims. Execute takes each player who has
 * a pending spin and is not yet stroking, GetTargetPosition finds the target, and EvaluateAimGate
 * compares it with the depth of the serve box and rewrites the pending buff in place. This is
 * repeated on each run, so a changed aim can still change the spin until the stroke begins.
 */
#include "engine/core/vector.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/character_spin_skill_component.h"
#include "match/model/components/pending_character_spin_buff_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/score_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/components/stroke_info_component.h"
#include "match/model/components/stroke_input_component.h"
#include "match/model/components/team_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/input_context.h"
#include "match/model/spin_type.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

using M = GameMatcher;

// The aim decides which spin a player's skill gives a stroke: backspin if it is short, topspin if long.
class CharacterSpinAimGateSystem : public ecs::IExecuteSystem {
 public:
  explicit CharacterSpinAimGateSystem(Contexts& contexts)
      : _contexts(contexts),
        _candidates(
            contexts.game.GetGroup(M::AllOf(M::Player, M::Team, M::StrokeContact, M::PendingCharacterSpinBuff,
                                            M::CharacterSpinSkill, M::Clock)
                                       .NoneOf(M::Stroking))),
        _gameStates(contexts.gameState.GetGroup(
            GameStateMatcher::AllOf(GameStateMatcher::Rules, GameStateMatcher::Score))) {}

  void Execute() override {
    for (const GameStateEntity& state : _gameStates)
      for (GameEntity& player : _candidates) EvaluateAimGate(player, state);
  }

 private:
  void EvaluateAimGate(GameEntity& player, const GameStateEntity& gameState) const {
    const std::optional<core::Vector3> target = GetTargetPosition(player, gameState);
    // Without a target the pending buff stays as it is, which at first is the topspin that
    // CharacterSkillsBuffOnReceive gave it.
    if (!target) return;
    const ScoreComponent& score = gameState.score();
    // The score and the team select the box, but only its depth is used below; the target's x
    // plays no part.
    const core::Rect& box =
        gameState.rules().Rules->GetServeInboundsRect(score.ScoreTeamA, score.ScoreTeamB, player.team().Team);
    // The rectangle's y runs along the court's z. Taking the larger absolute value finds the edge
    // farther from the net on either side: y from -6 to 0 and y from 0 to 6 both give 6.
    const float serviceLine = std::max(std::abs(box.YMin()), std::abs(box.YMax()));
    // A negative product means that the stroke and the target lie on opposite sides of the net at
    // z = 0. With a service line of 6 and a stroke from z = -11, a target at 5 is short and one at
    // 9 is long. A target at -3, on the player's own side, or at exactly 0 is not short and so is
    // treated as long.
    const bool isShort =
        player.strokeContact().StrokePoint.z * target->z < 0 && std::abs(target->z) <= serviceLine;

    const CharacterSpinSkillComponent& skill = player.characterSpinSkill();
    PendingCharacterSpinBuffComponent& spin = player.pendingCharacterSpinBuff();
    // A skill with just one kind of spin does not fall back on it for the wrong aim: with backspin
    // only, a long aim gives None and factors of 1. The component itself is kept, so a later short
    // aim can still bring the backspin.
    if (isShort && skill.HasBackspin())
      spin = {SpinType::Backspin, skill.BackspinBounceHeightFactor, skill.BackspinBounceSpeedFactor,
              skill.BackspinCriticalMultiplier};
    else if (!isShort && skill.HasTopspin())
      spin = {SpinType::Topspin, skill.TopspinBounceHeightFactor, skill.TopspinBounceSpeedFactor,
              skill.TopspinCriticalMultiplier};
    else
      spin = {SpinType::None, 1, 1, 1};
  }

  // Bots and replays have no aim of their own: their stroke comes as an input.
  std::optional<core::Vector3> GetTargetPosition(const GameEntity& player,
                                                 const GameStateEntity& gameState) const {
    // The player's own stroke info comes first, even for a bot or in a replay; the input is read
    // only when there is none.
    if (player.hasStrokeInfo()) return player.strokeInfo().TargetPosition;
    // The loop returns at once, so the first stroke input found for the player decides.
    if (gameState.isReplay() || player.hasBot())
      for (const InputEntity& input : _contexts.input.GetEntitiesWithStrokeInput(player.player().Id))
        return input.strokeInput().TargetPosition;
    // Reached when there is neither stroke info nor a usable input, for instance while a human
    // player has not aimed yet.
    return std::nullopt;
  }

  Contexts& _contexts;
  const ecs::Group<GameEntity> _candidates;
  const ecs::Group<GameStateEntity> _gameStates;
};

}  // namespace

void RegisterCharacterSpinAimGateSystem(SystemRegistry& registry) {
  AddSystem<CharacterSpinAimGateSystem>(registry);
}

}  // namespace match
