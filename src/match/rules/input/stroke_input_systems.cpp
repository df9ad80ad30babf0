/*
 * Decides by the player's clock what becomes of a stroke around its planned contact. An aim still
 * open at the last permitted tick is marked as timed out, a saved stroke is sent as a StrokeInput
 * within the window or as a LateStrokeInput after it, and a local receiver whose window has passed
 * yields a NoStrokeInput. The three systems share MissStrokeTick, so they agree on where the
 * window ends.
 */
#include "engine/core/numbers.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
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
#include "match/simulation/systems/add_system.h"

// Players may strike from the planned contact on, and for some ticks after it, so that they can swipe late.
namespace match {

namespace {

using G = GameMatcher;
// The last tick at which the player may strike.
int32_t MissStrokeTick(const GameEntity& player, const GameplayRemoteConfig& remoteConfig, float step) {
  // The tolerance is in seconds and depends on the player and the remote config. With a contact at
  // tick 100 and a tolerance that comes to 10 ticks, the last tick is 110.
  const float tolerance = GameplayParameters::StrokeToleranceForEntity(player, remoteConfig, step);
  return player.strokeContact().StrokeTick + core::SecondsToTicks(tolerance, step);
}

// Takes an unfinished swipe as it is when the time for the stroke is about to end.
class StrokeInputTimeoutCreateSystem : public ecs::IExecuteSystem {
 public:
  StrokeInputTimeoutCreateSystem(Contexts& contexts, std::shared_ptr<const GameplayRemoteConfig> remoteConfig)
      : _contexts(contexts),
        _remoteConfig(std::move(remoteConfig)),
        _aiming(contexts.game.GetGroup(
            G::AllOf(G::Clock, G::Aim, G::Player, G::RandomPolarInputType, G::StrokeContact)
                .NoneOf(G::Stroker))) {}

  void Execute() override {
    // Compares for equality, so the mark is set on the last tick alone and not again on later
    // ones. A player who starts to aim after that tick doesn't get it.
    for (GameEntity& player : _aiming)
      if (player.clock().Tick == MissStrokeTick(player, *_remoteConfig, _contexts.time.FixedStep))
        player.isStrokeInputTimeout(true);
  }

 private:
  const Contexts& _contexts;
  const std::shared_ptr<const GameplayRemoteConfig> _remoteConfig;
  const ecs::Group<GameEntity> _aiming;
};

// Sends the saved stroke when its tick has come, unless it is too late.
class StrokeInputCreatorSystem : public ecs::IExecuteSystem {
 public:
  // `analytics` may be null.
  StrokeInputCreatorSystem(Contexts& contexts, std::shared_ptr<const GameplayRemoteConfig> remoteConfig,
                           std::shared_ptr<IStrokeAnalytics> analytics)
      : _contexts(contexts),
        _remoteConfig(std::move(remoteConfig)),
        _analytics(std::move(analytics)),
        _savedStrokes(contexts.game.GetGroup(G::SavedStrokeInput)) {}

  // With a contact at tick 100 and a last tick of 110, a saved stroke waits up to tick 99, is sent
  // from 100 to 110 and counts as late from 111.
  void Execute() override {
    for (GameEntity& saved : _savedStrokes) {
      const SavedStrokeInputComponent& stroke = saved.savedStrokeInput();
      // Single relies on there being exactly one player entity with this id.
      const GameEntity& player = _contexts.game.GetEntitiesWithPlayer(stroke.PlayerId).Single();
      // Without a planned contact there is no window to compare with, so the saved stroke is left
      // as it is.
      if (!player.hasStrokeContact()) continue;
      const int32_t now = player.clock().Tick, strokeTick = player.strokeContact().StrokeTick;
      const int32_t missStrokeTick = MissStrokeTick(player, *_remoteConfig, _contexts.time.FixedStep);
      if (now > missStrokeTick) {
        // The late input carries only the player's id; the details of the stroke go to the
        // analytics, if there are any. They have to be reported before Destroy, since `stroke`
        // refers to the saved entity's own component.
        _contexts.input.CreateEntity().AddLateStrokeInput(stroke.PlayerId);
        if (_analytics) _analytics->LateStrokeEvent(stroke, strokeTick, missStrokeTick);
        saved.Destroy();
      } else if (now >= strokeTick) {
        // The input is stamped with the current tick, which for a late swipe lies after the
        // planned contact.
        _contexts.input.CreateEntity().AddStrokeInput(now, stroke.PlayerId, stroke);
        // Marked instead of destroyed at once, so the saved stroke still exists when this system
        // returns.
        saved.isFixedLateDestroy(true);
      }
    }
  }

 private:
  Contexts& _contexts;
  const std::shared_ptr<const GameplayRemoteConfig> _remoteConfig;
  const std::shared_ptr<IStrokeAnalytics> _analytics;
  const ecs::Group<GameEntity> _savedStrokes;
};

// Creates a NoStrokeInput when the local player lets the ball pass.
class NoStrokeInputCreatorSystem : public ecs::IExecuteSystem {
 public:
  NoStrokeInputCreatorSystem(Contexts& contexts, std::shared_ptr<const GameplayRemoteConfig> remoteConfig,
                             std::shared_ptr<IStrokeAnalytics> analytics)
      : _contexts(contexts),
        _remoteConfig(std::move(remoteConfig)),
        _analytics(std::move(analytics)),
        _receivers(
            contexts.game.GetGroup(G::AllOf(G::Player, G::StrokeContact, G::LocalPlayer, G::Receiver))),
        _balls(contexts.game.GetGroup(G::AllOf(G::Ball, G::FlightState))) {}

  void Execute() override {
    for (GameEntity& player : _receivers) {
      const int32_t now = player.clock().Tick;
      // The first tick after the window, 111 in a window that ends at 110. At 110 a stroke can
      // still be sent, and the equality keeps later ticks from reporting the same miss again.
      if (now != MissStrokeTick(player, *_remoteConfig, _contexts.time.FixedStep) + 1) continue;
      // The input is created per ball in flight, so nothing is reported when no ball has a
      // FlightState.
      for (GameEntity& ball : _balls) {
        _contexts.input.CreateEntity().AddNoStrokeInput(now, player.player().Id);
        // A minigame miss is passed on through marks on the player and the ball and a separate
        // event entity. It isn't reported to the analytics.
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

 private:
  Contexts& _contexts;
  const std::shared_ptr<const GameplayRemoteConfig> _remoteConfig;
  const std::shared_ptr<IStrokeAnalytics> _analytics;
  const ecs::Group<GameEntity> _receivers, _balls;
};

}  // namespace

void RegisterStrokeInputSystems(SystemRegistry& registry) {
  AddSystem<StrokeInputTimeoutCreateSystem>(registry);
  // Built by hand because the analytics are looked up among the build's services. The result may
  // be null, which this system and the next both check before use.
  AddSystem<StrokeInputCreatorSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<StrokeInputCreatorSystem>(build.Contexts, build.RemoteConfig,
                                                      build.Services.Find<IStrokeAnalytics>());
  });
  AddSystem<NoStrokeInputCreatorSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<NoStrokeInputCreatorSystem>(build.Contexts, build.RemoteConfig,
                                                        build.Services.Find<IStrokeAnalytics>());
  });
}

}  // namespace match
