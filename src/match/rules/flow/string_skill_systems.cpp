/*
 * Follows string skills through a rally by means of marks on the players' statistics entities. An
 * applied stroke sets the marks of its player, a point won by a flight adds the winner's marks to
 * the totals, and after that the marks of all players are removed. Counting and clearing react to
 * the same point, so counting has to come first, as in the order of registration. Apart from the
 * marks, the start of a rally also refills the catch skills.
 */
#include "match/ecs/group.h"
#include "match/ecs/remove_present.h"
#include "match/ecs/system.h"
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
#include "match/simulation/systems/add_system.h"

// Counts, for the match's statistics, the rallies that each player won with the help of a string skill. Marks
// for the current rally are on the player's statistics entity.
namespace match {

namespace {

using S = GameStateMatcher;

// Marks the skills at work when a stroke is applied.
class StringSkillOccurrenceKeepSystem : public ecs::IExecuteSystem {
 public:
  explicit StringSkillOccurrenceKeepSystem(Contexts& contexts)
      : _contexts(contexts),
        _strokes(contexts.timeout.GetGroup(
            TimeoutMatcher::AllOf(TimeoutMatcher::StrokeDelay, TimeoutMatcher::Expired))) {}

  void Execute() override {
    for (const TimeoutEntity& stroke : _strokes) {
      const int32_t id = stroke.strokeDelay().PlayerId;
      // Both lookups go by the striker's id and may find nothing. A player without a statistics
      // entity is passed over.
      for (const GameEntity& player : _contexts.game.GetEntitiesWithPlayer(id)) {
        for (GameStateEntity& stats : _contexts.gameState.GetEntitiesWithMatchStatsStringSkillsPoints(id)) {
          // Marks are set here but not taken back when a skill is no longer at work, so one stroke
          // is enough to mark the rally, and a skill used in three strokes still counts once.
          if (player.isLongCatchBoost()) stats.isLongCatchRally(true);
          if (player.hasQuickCatch()) stats.isQuickCatchRally(true);
          if (player.hasPowerBuff()) stats.isPowerBuffRally(true);
        }
      }
    }
  }

 private:
  Contexts& _contexts;
  const ecs::Group<TimeoutEntity> _strokes;
};

// Counts the winner's marks.
class StringSkillOccurenceSystem : public ecs::IExecuteSystem {
 public:
  explicit StringSkillOccurenceSystem(Contexts& contexts)
      : _contexts(contexts),
        _points(contexts.gameState.GetGroup(S::Point)),
        _wonFlights(WinningFlights(contexts.timeout)) {}

  void Execute() override {
    // A point alone isn't enough, nor is a winning flight: both must be present for anything to be
    // counted.
    if (_points.IsEmpty()) return;
    for (const TimeoutEntity& flight : _wonFlights) {
      const int32_t winner = flight.owner().Id;
      for (GameStateEntity& entity :
           _contexts.gameState.GetEntitiesWithMatchStatsStringSkillsPoints(winner)) {
        MatchStatsStringSkillsPointsComponent& points = entity.matchStatsStringSkillsPoints();
        // A mark adds one and a missing mark adds nothing. With totals of 3, 1 and 2 and marks for
        // the long catch and the power buff, the result is 4, 1 and 3.
        points.LongCatch += entity.isLongCatchRally();
        points.QuickCatch += entity.isQuickCatchRally();
        points.PowerBuff += entity.isPowerBuffRally();
      }
    }
  }

 private:
  Contexts& _contexts;
  const ecs::Group<GameStateEntity> _points;
  const ecs::Group<TimeoutEntity> _wonFlights;
};

// Clears all marks once they are counted, and when a rally starts: one that ended in a mistake isn't counted.
class StringSkillOcurrenceResetSystem : public ecs::IExecuteSystem {
 public:
  explicit StringSkillOcurrenceResetSystem(Contexts& contexts)
      : _points(contexts.gameState.GetGroup(S::Point)),
        _startRally(contexts.gameState.GetGroup(S::StartRally)),
        _marked(
            contexts.gameState.GetGroup(S::AnyOf(S::LongCatchRally, S::QuickCatchRally, S::PowerBuffRally))),
        _wonFlights(WinningFlights(contexts.timeout)) {}

  void Execute() override {
    // The same two conditions as for counting. After a point without a winning flight the marks
    // therefore stay until the next StartRally removes them.
    const bool isCounted = !_points.IsEmpty() && !_wonFlights.IsEmpty();
    if (!isCounted && _startRally.IsEmpty()) return;
    // The group takes entities with any one of the marks, so the others may be absent.
    for (GameStateEntity& stats : _marked)
      ecs::RemoveIfPresent(stats, {S::LongCatchRally, S::QuickCatchRally, S::PowerBuffRally});
  }

 private:
  const ecs::Group<GameStateEntity> _points;
  const ecs::Group<GameStateEntity> _startRally;
  const ecs::Group<GameStateEntity> _marked;
  const ecs::Group<TimeoutEntity> _wonFlights;
};

// Gives the catch skills of the players' strings all their uses back at the start of a rally.
class StringsEffectResetSystem : public ecs::IExecuteSystem {
 public:
  explicit StringsEffectResetSystem(Contexts& contexts)
      : _startRally(contexts.gameState.GetGroup(S::StartRally)),
        _players(contexts.game.GetGroup(
            GameMatcher::AllOf(GameMatcher::Player, GameMatcher::GameplayAttributes))) {}

  void Execute() override {
    if (_startRally.IsEmpty()) return;
    for (const GameEntity& player : _players) {
      // The player entity is only read, but the attributes it points to are changed in place: the
      // uses are kept there and not in a component, so they would carry over into the next rally
      // without this reset.
      SkillsAttributes& strings = player.gameplayAttributes().CharacterAttributes->StringSkillsAttributes();
      strings.LongCatch.ResetUsage();
      strings.QuickCatch.ResetUsage();
    }
  }

 private:
  const ecs::Group<GameStateEntity> _startRally;
  const ecs::Group<GameEntity> _players;
};

}  // namespace

void RegisterStringSkillSystems(SystemRegistry& registry) {
  AddSystems<StringSkillOccurrenceKeepSystem, StringSkillOccurenceSystem, StringSkillOcurrenceResetSystem,
             StringsEffectResetSystem>(registry);
}

}  // namespace match
