/*
 * Gives each player who has the random buff skill one weighted draw per point and writes the
 * result into the player's stroke and agility bonuses. Execute compares the current point with the
 * last one checked, Select picks an option, and ApplyBuffs sets the bonuses. The skill component
 * then takes the new draw count, the chosen stats and the point, which keeps later ticks of the
 * same point from drawing again.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/character_random_buff_skill_component.h"
#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/rally_counter_component.h"
#include "match/model/components/seed_component.h"
#include "match/model/components/serve_component.h"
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

// Selects by weight. Only the serving player may get a serve buff.
RandomBuffStats Select(const RandomBuffAttributes& skill, bool isServer, float roll) {
  // Both loops below must use this same test. If they differed, the total and the running sum
  // would cover different options and the odds would shift.
  const auto isCandidate = [&](const RandomBuffOption& option) {
    return isServer || !option.buffs.HasServeBuff();
  };
  float total = 0;
  for (const RandomBuffOption& option : skill.stats)
    if (isCandidate(option)) total += option.weight;
  RandomBuffStats selected;
  // Without a candidate of positive weight the result is a default RandomBuffStats. The caller
  // still applies and records it, so the point counts as drawn.
  if (total <= 0) return selected;

  float reached = 0;
  for (const RandomBuffOption& option : skill.stats) {
    if (!isCandidate(option)) continue;
    // Set before the threshold is tested, so that if rounding keeps the sum just below the
    // threshold, the last candidate is still returned.
    selected = option.buffs;
    reached += option.weight;
    // With weights 20, 30 and 50 and a roll of 0.4, the threshold is 40: the sum reaches 20, then
    // 50, and the second option wins. If that option has a serve buff and the player receives, the
    // total is 70 and the threshold 28, so the third wins.
    if (reached >= total * roll) break;
  }
  return selected;
}

// Draws one of a character's buffs for each point.
class CharacterRandomBuffSkillSystem : public ecs::IExecuteSystem {
 public:
  explicit CharacterRandomBuffSkillSystem(Contexts& contexts)
      : _contexts(contexts),
        _players(contexts.game.GetGroup(GameMatcher::AllOf(
            GameMatcher::Player, GameMatcher::GameplayAttributes, GameMatcher::CharacterRandomBuffSkill))),
        _serves(contexts.gameState.GetGroup(
            GameStateMatcher::AllOf(GameStateMatcher::RallyCounter, GameStateMatcher::Serve)
                .NoneOf(GameStateMatcher::EndGame, GameStateMatcher::Intermission,
                        GameStateMatcher::Fault))) {}

  void Execute() override {
    // The group leaves out states with EndGame, Intermission or Fault, so the draw for a new point
    // waits until these are gone.
    for (const GameStateEntity& state : _serves) {
      const int32_t point = state.rallyCounter().OfficialRally;
      for (GameEntity& player : _players) {
        CharacterRandomBuffSkillComponent& skill = player.characterRandomBuffSkill();
        // After a draw for point 4, this skips point 4 and anything lower, and point 5 draws
        // again.
        if (skill.lastOfficialRallyChecked >= point) continue;
        // The roll depends on the match seed, the player's stroke seed and the number of draws so
        // far, all of them kept in components.
        const int32_t seed = RandomUtil::GetSeed(_contexts.game.seed().Seed, player.strokeSeed().StrokeSeed,
                                                 RandomSeedType::CharacterSkill);
        const auto stats = std::make_shared<RandomBuffStats>(
            Select(*skill.randomBuffAttributes, state.serve().ServerId == player.player().Id,
                   RandomUtil::GetRandomFloat(seed, skill.randomCount)));
        ApplyBuffs(player, *stats);
        // The stats are stored as well as applied because CharacterSkillsVisualSystem passes them
        // to the HUD together with the point.
        player.ReplaceCharacterRandomBuffSkill(skill.randomBuffAttributes, skill.randomCount + 1, stats,
                                               point);
      }
    }
  }

  // Replaces earlier buffs.
  static void ApplyBuffs(GameEntity& player, const RandomBuffStats& stats) {
    GameplayAttributes& attributes = *player.gameplayAttributes().CharacterAttributes;
    // All four stroke types are written even if the option favours one, so that nothing from the
    // previous point stays on the others.
    attributes.UpdateStrokeBonus(StrokeType::Forehand, stats.forehandPower, stats.forehandAccuracy);
    attributes.UpdateStrokeBonus(StrokeType::Backhand, stats.backhandPower, stats.backhandAccuracy);
    attributes.UpdateStrokeBonus(StrokeType::Service, stats.servePower, stats.serveAccuracy);
    attributes.UpdateStrokeBonus(StrokeType::Volley, stats.volleyPower, stats.volleyAccuracy);
    attributes.UpdateAgilityBonus(stats.speed);
  }

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _players;
  const ecs::Group<GameStateEntity> _serves;
};

}  // namespace

void RegisterCharacterRandomBuffSkillSystem(SystemRegistry& registry) {
  AddSystem<CharacterRandomBuffSkillSystem>(registry);
}

}  // namespace match
