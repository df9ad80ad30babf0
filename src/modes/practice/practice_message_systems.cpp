/*
 * Decides when a player in practice gets a hint and requests it as a short-lived message. Three
 * systems look for a weak swipe, a ball going out and a landing off the scoring target, each only
 * while a drill that calls for the hint is present. A fourth passes on texts requested through the
 * game state, and the last destroys those requests. The messages all go through SayShortly, which
 * creates an entity with the text and a timer.
 */
#include "modes/practice/practice_message_systems.h"

#include "match/model/components/gameplay_short_lived_message_request_component.h"
#include "match/model/components/ground_target_visual_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/practice_on_ball_hit_generic_short_lived_message_request_component.h"
#include "match/model/components/practice_stroke_component.h"
#include "match/model/components/rect_component.h"
#include "match/model/components/target_hit_event_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/strokes/stroke_hint_util.h"
#include "match/simulation/systems/add_system.h"
#include "modes/practice/practice_util.h"
#include "presentation/aim/ground_target_visual.h"
#include "ui/kit/localization/localizer.h"

namespace modes {

using match::GameEntity;
using match::GameStateEntity;
using HintMatcher = match::GameMatcher;
namespace StrokeHintUtil = match::StrokeHintUtil;

// Takes text that is ready to show. Each call makes a new entity, so a repeated call adds a
// request instead of replacing the earlier one.
static void SayShortly(match::GameContext& game, std::string text, int32_t ticks) {
  GameEntity& request = game.CreateEntity();
  request.AddGameplayShortLivedMessageRequest(std::move(text));
  request.AddFixedTimer(ticks);
}

// Looks the key up first, so finished text belongs in SayShortly instead.
void RequestShortLivedMessage(match::GameContext& game, std::string_view textKey, int32_t ticks) {
  SayShortly(game, ui::Localizer::Localize(textKey).Text, ticks);
}

// Wakes when a SavedStrokeInput is added to a game entity. The groups then tell whether the drill
// scores strong strokes, which strokes there are and whether a player has a SwipeTime.
PracticeSwipeFasterShortLivedMessageRequestSystem::PracticeSwipeFasterShortLivedMessageRequestSystem(
    match::Contexts& contexts)
    : ReactiveSystem(contexts.game, {HintMatcher::SavedStrokeInput.Added()}),
      _game(contexts.game),
      _drills(contexts.game.GetGroup(
          HintMatcher::AllOf(HintMatcher::PracticeScore, HintMatcher::PracticeScoreOnStrongStroke))),
      _strokes(contexts.game.GetGroup(HintMatcher::PracticeStroke)),
      _swipers(contexts.game.GetGroup(HintMatcher::AllOf(HintMatcher::Player, HintMatcher::SwipeTime))) {}

// The entities that woke the system are ignored, and the speed is read from the PracticeStroke
// entities. The first weak stroke ends the search, so one run gives at most one message however
// many strokes are weak.
void PracticeSwipeFasterShortLivedMessageRequestSystem::ExecuteOn(const std::vector<GameEntity*>&) {
  constexpr int32_t ticks = 10;
  if (_drills.IsEmpty() || _swipers.IsEmpty()) return;
  for (const GameEntity& stroke : _strokes)
    if (!PracticeUtil::IsStrongShot(PracticeUtil::GetStrokeStrength(stroke.practiceStroke().NormalizedSpeed)))
      return RequestShortLivedMessage(_game, "gameplay_hint_swipe_time_faster", ticks);
}

// Any one of the three switches turns the hint on. Balls marked LandInbounds are kept out of
// _balls, so a ball that is in gets no hint.
PracticeBallOutShortLivedMessageRequestSystem::PracticeBallOutShortLivedMessageRequestSystem(
    match::Contexts& contexts)
    : _contexts(contexts),
      _switches(contexts.game.GetGroup(HintMatcher::AnyOf(HintMatcher::TutorialDisplayMissHint,
                                                          HintMatcher::PracticeScoreOnTargetHit,
                                                          HintMatcher::PracticeScoreOnStrongStroke))),
      _balls(contexts.game.GetGroup(
          HintMatcher::AllOf(HintMatcher::Ball, HintMatcher::FlightState, HintMatcher::Owner)
              .NoneOf(HintMatcher::LandInbounds))) {}

void PracticeBallOutShortLivedMessageRequestSystem::Execute() {
  if (_switches.IsEmpty()) return;
  for (const GameEntity& ball : _balls) {
    const auto strikers = _contexts.game.GetEntitiesWithPlayer(ball.owner().Id);
    // Single needs an entity to return, so the empty case is tested first. A ball whose owner has
    // no player entity counts as not the player's.
    const bool isPlayers = !strikers.IsEmpty() && strikers.Single().isLocalPlayer();  // not the coach's
    if (!isPlayers || !StrokeHintUtil::IsDue(_contexts, ball)) continue;
    // The area is looked up with the id of the ball's owner. If there is none for that id, the
    // loop does nothing and no hint is given.
    for (const GameStateEntity& area : _contexts.gameState.GetEntitiesWithInboundsArea(ball.owner().Id)) {
      const match::StrokeHint hint = StrokeHintUtil::GetHint(ball, area.rect().Value);
      if (hint != match::StrokeHint::None)
        RequestShortLivedMessage(_contexts.game, StrokeHintUtil::GetHintMessage(hint), 1);
    }
  }
}

PracticeBallGroundTargetMissShortLivedMessageRequestSystem::
    PracticeBallGroundTargetMissShortLivedMessageRequestSystem(match::Contexts& contexts)
    : _game(contexts.game),
      _drills(contexts.game.GetGroup(
          HintMatcher::AllOf(HintMatcher::PracticeScore, HintMatcher::PracticeScoreOnTargetHit))),
      _hits(contexts.game.GetGroup(HintMatcher::TargetHitEvent)),
      _targets(contexts.game.GetGroup(HintMatcher::GroundTargetVisual)) {}

// Compares a landing on a Trigger target with the position of a Score target and turns the
// difference into a hint. Targets removed by GroundTargets::FadeAway have lost their visual
// component and are no longer compared.
void PracticeBallGroundTargetMissShortLivedMessageRequestSystem::Execute() {
  if (_drills.IsEmpty()) return;
  for (const GameEntity& landing : _hits) {
    const match::TargetHitEventComponent& hit = landing.targetHitEvent();
    // A hit on a target of another type, Score included, needs no correction.
    if (hit.TargetType != match::GroundTargetType::Trigger) continue;
    for (const GameEntity& target : _targets) {
      presentation::IGroundTarget& visual = *target.groundTargetVisual().Visual;
      if (visual.GetTargetType() != match::GroundTargetType::Score) continue;
      const match::StrokeHint hint = StrokeHintUtil::GetHint(hit.HitPosition, visual.GetPosition());
      RequestShortLivedMessage(_game, StrokeHintUtil::GetHintMessage(hint), 1);
      // The first scoring target in the group is the one compared. Going on would give several
      // hints for a single landing.
      break;
    }
  }
}

PracticeOnBallHitGenericShortLivedMessageRequestSystem::
    PracticeOnBallHitGenericShortLivedMessageRequestSystem(match::Contexts& contexts)
    : _contexts(contexts),
      _requests(contexts.gameState.GetGroup(
          match::GameStateMatcher::PracticeOnBallHitGenericShortLivedMessageRequest)),
      _balls(contexts.game.GetGroup(
          HintMatcher::AllOf(HintMatcher::Ball, HintMatcher::FlightState, HintMatcher::Owner))) {}

// Shows each request once for each flying ball whose owner has an inbounds area. The message is
// passed on as it is, without a lookup, so whoever requests it must have localized it.
void PracticeOnBallHitGenericShortLivedMessageRequestSystem::Execute() {
  for (const GameStateEntity& request : _requests)
    for (const GameEntity& ball : _balls)
      if (!_contexts.gameState.GetEntitiesWithInboundsArea(ball.owner().Id).IsEmpty())
        SayShortly(_contexts.game, request.practiceOnBallHitGenericShortLivedMessageRequest().Message, 1);
}

PracticeOnBallHitGenericShortLivedMessageRequestCleanUpSystem::
    PracticeOnBallHitGenericShortLivedMessageRequestCleanUpSystem(match::Contexts& contexts)
    : _requests(contexts.gameState.GetGroup(
          match::GameStateMatcher::PracticeOnBallHitGenericShortLivedMessageRequest)) {}

// Requests go whether they were shown or not, so one made while no ball was in flight does not
// turn up at a later stroke.
void PracticeOnBallHitGenericShortLivedMessageRequestCleanUpSystem::Execute() {
  for (GameStateEntity& request : _requests) request.Destroy();
}

// The cleanup is listed behind the system that reads the requests. The other way round they would
// be gone before they were shown.
void RegisterPracticeMessageSystems(match::SystemRegistry& registry) {
  using match::AddSystem;
  static const match::FeatureOrder features[] = {
      {"PracticeShortLivedMessageRequestSystems",
       "Practice Short Lived Message Request Systems",
       {"PracticeSwipeFasterShortLivedMessageRequestSystem", "PracticeBallOutShortLivedMessageRequestSystem",
        "PracticeBallGroundTargetMissShortLivedMessageRequestSystem",
        "PracticeOnBallHitGenericShortLivedMessageRequestSystem",
        "PracticeOnBallHitGenericShortLivedMessageRequestCleanUpSystem"}},
  };
  RegisterFeatures(registry, features);
  AddSystem<PracticeSwipeFasterShortLivedMessageRequestSystem>(registry);
  AddSystem<PracticeBallOutShortLivedMessageRequestSystem>(registry);
  AddSystem<PracticeBallGroundTargetMissShortLivedMessageRequestSystem>(registry);
  AddSystem<PracticeOnBallHitGenericShortLivedMessageRequestSystem>(registry);
  AddSystem<PracticeOnBallHitGenericShortLivedMessageRequestCleanUpSystem>(registry);
}

}  // namespace modes
