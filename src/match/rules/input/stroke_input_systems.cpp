#include "match/rules/input/stroke_input_systems.h"

#include "engine/core/numbers.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/saved_stroke_input_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_context.h"
#include "match/rules/input/stroke_analytics.h"
#include "match/simulation/config/gameplay_parameters.h"

namespace match {

using G = GameMatcher;

namespace {
// The last tick at which the player may strike.
int32_t MissStrokeTick(const GameEntity& player, const GameplayRemoteConfig& remoteConfig, float step) {
  const float tolerance = GameplayParameters::StrokeToleranceForEntity(player, remoteConfig, step);
  return player.strokeContact().StrokeTick + core::SecondsToTicks(tolerance, step);
}
}  // namespace

StrokeInputTimeoutCreateSystem::StrokeInputTimeoutCreateSystem(
    Contexts& contexts, std::shared_ptr<const GameplayRemoteConfig> remoteConfig)
    : _contexts(contexts),
      _remoteConfig(std::move(remoteConfig)),
      _aiming(contexts.game.GetGroup(
          G::AllOf(G::Clock, G::Aim, G::Player, G::RandomPolarInputType, G::StrokeContact)
              .NoneOf(G::Stroker))) {}

void StrokeInputTimeoutCreateSystem::Execute() {
  for (GameEntity& player : _aiming)
    if (player.clock().Tick == MissStrokeTick(player, *_remoteConfig, _contexts.time.FixedStep))
      player.isStrokeInputTimeout(true);
}

StrokeInputCreatorSystem::StrokeInputCreatorSystem(Contexts& contexts,
                                                   std::shared_ptr<const GameplayRemoteConfig> remoteConfig,
                                                   std::shared_ptr<IStrokeAnalytics> analytics)
    : _contexts(contexts),
      _remoteConfig(std::move(remoteConfig)),
      _analytics(std::move(analytics)),
      _savedStrokes(contexts.game.GetGroup(G::SavedStrokeInput)) {}

void StrokeInputCreatorSystem::Execute() {
  for (GameEntity& saved : _savedStrokes) {
    const SavedStrokeInputComponent& stroke = saved.savedStrokeInput();
    const GameEntity& player = _contexts.game.GetEntitiesWithPlayer(stroke.PlayerId).Single();
    if (!player.hasStrokeContact()) continue;
    const int32_t now = player.clock().Tick, strokeTick = player.strokeContact().StrokeTick;
    const int32_t missStrokeTick = MissStrokeTick(player, *_remoteConfig, _contexts.time.FixedStep);
    if (now > missStrokeTick) {
      _contexts.input.CreateEntity().AddLateStrokeInput(stroke.PlayerId);
      if (_analytics) _analytics->LateStrokeEvent(stroke, strokeTick, missStrokeTick);
      saved.Destroy();
    } else if (now >= strokeTick) {
      _contexts.input.CreateEntity().AddStrokeInput(now, stroke.PlayerId, stroke);
      saved.isFixedLateDestroy(true);
    }
  }
}

NoStrokeInputCreatorSystem::NoStrokeInputCreatorSystem(
    Contexts& contexts, std::shared_ptr<const GameplayRemoteConfig> remoteConfig,
    std::shared_ptr<IStrokeAnalytics> analytics)
    : _contexts(contexts),
      _remoteConfig(std::move(remoteConfig)),
      _analytics(std::move(analytics)),
      _receivers(contexts.game.GetGroup(G::AllOf(G::Player, G::StrokeContact, G::LocalPlayer, G::Receiver))),
      _balls(contexts.game.GetGroup(G::AllOf(G::Ball, G::FlightState))) {}

void NoStrokeInputCreatorSystem::Execute() {
  for (GameEntity& player : _receivers) {
    const int32_t now = player.clock().Tick;
    if (now != MissStrokeTick(player, *_remoteConfig, _contexts.time.FixedStep) + 1) continue;
    for (GameEntity& ball : _balls) {
      _contexts.input.CreateEntity().AddNoStrokeInput(now, player.player().Id);
      if (player.isMinigamePlayer()) {
        player.isMinigameNoStroke(true);
        player.isMinigameResetAnimation(true);
        ball.isMinigameNoStroke(true);
        GameEntity& failed = _contexts.game.CreateEntity();
        failed.isMinigameStrokeFailedEvent(true);
        failed.isFixedLateDestroy(true);
      } else if (_analytics) {
        _analytics->NoStrokeEvent(player.strokeContact().StrokeTick, now);
      }
    }
  }
}

}  // namespace match
