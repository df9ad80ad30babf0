#include "match/rules/flow/string_skill_systems.h"

#include "match/ecs/remove_present.h"
#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/match_stats_string_skills_points_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/stroke_delay_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/timeout_context.h"
#include "match/model/timeout_matcher.h"
#include "match/rules/flow/flight_end.h"
#include "match/simulation/config/gameplay_attributes.h"

namespace match {

using S = GameStateMatcher;

StringSkillOccurrenceKeepSystem::StringSkillOccurrenceKeepSystem(Contexts& contexts)
    : _contexts(contexts),
      _strokes(contexts.timeout.GetGroup(
          TimeoutMatcher::AllOf(TimeoutMatcher::StrokeDelay, TimeoutMatcher::Expired))) {}

void StringSkillOccurrenceKeepSystem::Execute() {
  for (const TimeoutEntity& stroke : _strokes) {
    const int32_t id = stroke.strokeDelay().PlayerId;
    for (const GameEntity& player : _contexts.game.GetEntitiesWithPlayer(id)) {
      for (GameStateEntity& stats : _contexts.gameState.GetEntitiesWithMatchStatsStringSkillsPoints(id)) {
        if (player.isLongCatchBoost()) stats.isLongCatchRally(true);
        if (player.hasQuickCatch()) stats.isQuickCatchRally(true);
        if (player.hasPowerBuff()) stats.isPowerBuffRally(true);
      }
    }
  }
}

StringSkillOccurenceSystem::StringSkillOccurenceSystem(Contexts& contexts)
    : _contexts(contexts),
      _points(contexts.gameState.GetGroup(S::Point)),
      _wonFlights(WinningFlights(contexts.timeout)) {}

void StringSkillOccurenceSystem::Execute() {
  if (_points.IsEmpty()) return;
  for (const TimeoutEntity& flight : _wonFlights) {
    const int32_t winner = flight.owner().Id;
    for (GameStateEntity& entity : _contexts.gameState.GetEntitiesWithMatchStatsStringSkillsPoints(winner)) {
      MatchStatsStringSkillsPointsComponent& points = entity.matchStatsStringSkillsPoints();
      points.LongCatch += entity.isLongCatchRally();
      points.QuickCatch += entity.isQuickCatchRally();
      points.PowerBuff += entity.isPowerBuffRally();
    }
  }
}

StringSkillOcurrenceResetSystem::StringSkillOcurrenceResetSystem(Contexts& contexts)
    : _points(contexts.gameState.GetGroup(S::Point)),
      _startRally(contexts.gameState.GetGroup(S::StartRally)),
      _marked(
          contexts.gameState.GetGroup(S::AnyOf(S::LongCatchRally, S::QuickCatchRally, S::PowerBuffRally))),
      _wonFlights(WinningFlights(contexts.timeout)) {}

void StringSkillOcurrenceResetSystem::Execute() {
  const bool isCounted = !_points.IsEmpty() && !_wonFlights.IsEmpty();
  if (!isCounted && _startRally.IsEmpty()) return;
  for (GameStateEntity& stats : _marked)
    ecs::RemovePresent(stats, {S::LongCatchRally, S::QuickCatchRally, S::PowerBuffRally});
}

StringsEffectResetSystem::StringsEffectResetSystem(Contexts& contexts)
    : _startRally(contexts.gameState.GetGroup(S::StartRally)),
      _players(
          contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Player, GameMatcher::GameplayAttributes))) {}

void StringsEffectResetSystem::Execute() {
  if (_startRally.IsEmpty()) return;
  for (const GameEntity& player : _players) {
    SkillsAttributes& strings = player.gameplayAttributes().CharacterAttributes->StringSkillsAttributes();
    strings.LongCatch.ResetUsage();
    strings.QuickCatch.ResetUsage();
  }
}

}  // namespace match
