#include "modes/practice/practice_points_systems.h"

#include "match/model/components/practice_score_component.h"
#include "match/model/components/target_hit_event_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"

namespace modes {

using match::GameEntity;
using PointsMatcher = match::GameMatcher;

PracticePointsScoreSystem::PracticePointsScoreSystem(match::Contexts& contexts)
    : _hits(contexts.game.GetGroup(PointsMatcher::TargetHitEvent)),
      _scores(contexts.game.GetGroup(
          PointsMatcher::AllOf(PointsMatcher::PracticeScore, PointsMatcher::PracticeScoreOnTargetHit))),
      _visuals(contexts.game.GetGroup(PointsMatcher::TargetHitVisual)) {}

void PracticePointsScoreSystem::Execute() {
  for (const GameEntity& target : _hits) {
    const match::TargetHitEventComponent& hit = target.targetHitEvent();
    for (GameEntity& score : _scores)
      for (const GameEntity& visual : _visuals)
        score.practiceScore().Score +=
            visual.isPracticeNoPointsPerInputMultiplier() ? hit.BasePoints : hit.GetTotalPoints();
  }
}

}  // namespace modes
