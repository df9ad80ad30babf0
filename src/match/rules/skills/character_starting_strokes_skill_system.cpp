/*
 * Rolls once per point whether a player with this skill gets stronger forehands and serves, then
 * counts that player's strokes until the bonus runs out. Execute looks at rally starts first, then
 * at strokes, then at the end of the point, so a bonus given in a step is in place before a stroke
 * is counted. The skill component holds the progress: the rallies already checked, the strokes
 * left and the last striker seen.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/character_starting_strokes_skill_component.h"
#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/rally_counter_component.h"
#include "match/model/components/seed_component.h"
#include "match/model/components/stroke_seed_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/random_util.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

using M = GameMatcher;
using S = GameStateMatcher;
using Skill = CharacterStartingStrokesSkillComponent;

// Put in lastCheckedOwner, this makes the next owner of the ball count as a new striker, which
// relies on players' ids being other than 0.
constexpr int32_t kNobody = 0;

void SetPower(GameEntity& player, float forehand, float serve) {
  GameplayAttributes& attributes = *player.gameplayAttributes().CharacterAttributes;
  attributes.UpdateStrokeBonus(StrokeType::Forehand, forehand, 1);
  attributes.UpdateStrokeBonus(StrokeType::Service, serve, 1);
}

// With some luck a character starts a point with a few stronger forehands and serves.
class CharacterStartingStrokesSkillSystem : public ecs::IExecuteSystem {
 public:
  explicit CharacterStartingStrokesSkillSystem(Contexts& contexts)
      : _contexts(contexts),
        _players(contexts.game.GetGroup(M::AllOf(M::Player, M::CharacterStartingStrokesSkill,
                                                 M::GameplayAttributes, M::RandomCount, M::StrokeSeed))),
        _balls(contexts.game.GetGroup(M::AllOf(M::Ball, M::Owner))),
        _starts(contexts.gameState.GetGroup(
            S::AllOf(S::RallyCounter).AndAnyOf(S::Serve, S::StartRally).NoneOf(S::EndGame))),
        // A fault or let doesn't end the skill, because the server may not simulate the players in the pause
        // after it.
        _ends(contexts.gameState.GetGroup(
            S::AllOf(S::RallyCounter).AndAnyOf(S::Intermission, S::EndGame).NoneOf(S::Fault, S::Let))) {}

  void Execute() override {
    if (_players.IsEmpty()) return;
    for (const GameStateEntity& state : _starts)
      for (GameEntity& player : _players) HandleRallyStart(player, state.rallyCounter());
    for (GameEntity& player : _players) HandleStroke(player);
    if (_ends.IsEmpty()) return;
    // Testing triggered spares the other players a rewrite of their attributes in each step of the
    // pause.
    for (GameEntity& player : _players)
      if (player.characterStartingStrokesSkill().triggered) DeactivateSkill(player);
  }

 private:
  void HandleRallyStart(GameEntity& player, const RallyCounterComponent& rallies) const {
    Skill& skill = player.characterStartingStrokesSkill();
    const bool isNewPoint = skill.lastOfficialRallyChecked < rallies.OfficialRally;
    // The same point is served again after a stroke was used. With 3 strokes, 2 left, and Rally
    // going from 5 to 6 while OfficialRally stays 4, the player gets all 3 back without a new
    // draw.
    const bool isRetriedServe = !isNewPoint && skill.lastUnofficialRallyChecked < rallies.Rally &&
                                skill.triggered &&
                                skill.remainingNumberOfStrokes < skill.numberOfStrokesActive;
    if (!isNewPoint && !isRetriedServe) return;
    skill.lastOfficialRallyChecked = rallies.OfficialRally;
    skill.lastUnofficialRallyChecked = rallies.Rally;
    // Advances even if the roll then fails, so the next point draws with another count.
    if (isNewPoint) ++skill.randomCount;
    if (isRetriedServe || CanActivateSkill(player))
      ActivateSkill(player);
    else
      DeactivateSkill(player);
  }

  // Takes a change of the ball's owner for a stroke. The opponent's strokes are recorded too, or
  // the player's next one would look like the last. With 2 strokes for player 7, owners 7, 9, 7
  // leave 1, 1 and 0, which ends the skill.
  void HandleStroke(GameEntity& player) const {
    Skill& skill = player.characterStartingStrokesSkill();
    for (const GameEntity& ball : _balls) {
      const int32_t striker = ball.owner().Id;
      if (!skill.triggered || striker == skill.lastCheckedOwner) continue;
      skill.lastCheckedOwner = striker;
      if (striker == player.player().Id && --skill.remainingNumberOfStrokes < 1) DeactivateSkill(player);
    }
  }

  // The draw depends on randomCount, so HandleRallyStart must advance it first. A chance of 0.25
  // accepts a draw of 0.2 and refuses 0.3.
  bool CanActivateSkill(const GameEntity& player) const {
    const Skill& skill = player.characterStartingStrokesSkill();
    const int32_t seed = RandomUtil::GetSeed(_contexts.game.seed().Seed, player.strokeSeed().StrokeSeed,
                                             RandomSeedType::CharacterSkill);
    return RandomUtil::GetRandomFloat(seed, skill.randomCount) <= skill.chanceActivate;
  }

  static void ActivateSkill(GameEntity& player) {
    Skill& skill = player.characterStartingStrokesSkill();
    skill.remainingNumberOfStrokes = skill.numberOfStrokesActive;
    skill.lastCheckedOwner = kNobody;
    skill.triggered = true;
    SetPower(player, skill.forehandPowerBuff, skill.servePowerBuff);
  }

  // Also runs after a failed roll, when nothing may have been active. The checked rallies and
  // randomCount stay, so the same point isn't rolled again.
  static void DeactivateSkill(GameEntity& player) {
    Skill& skill = player.characterStartingStrokesSkill();
    skill.remainingNumberOfStrokes = 0;
    skill.lastCheckedOwner = kNobody;
    skill.triggered = false;
    SetPower(player, 1, 1);
  }

  Contexts& _contexts;
  const ecs::Group<GameEntity> _players, _balls;
  const ecs::Group<GameStateEntity> _starts, _ends;
};

}  // namespace

void RegisterCharacterStartingStrokesSkillSystem(SystemRegistry& registry) {
  AddSystem<CharacterStartingStrokesSkillSystem>(registry);
}

}  // namespace match
