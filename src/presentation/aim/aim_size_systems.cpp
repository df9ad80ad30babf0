/*
 * Sizes the aim discs of local and remote players each time the systems execute. Two helpers do
 * the work: SizeOnAim sets the ring from the ball's score and a swipe speed, SizeOnReceive from
 * the ball's original and current scores. The local player's systems divide the stroke into
 * phases: a swipe under way, a stroke input present or saved, and no stroke yet. They write to the
 * same RandomPolarNetVisual, so their guards on throttle data and on empty stroke groups help
 * decide whose size stays. The remote system reaches its discs through a different component and
 * so does not compete with them.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/ball_score_component.h"
#include "match/model/components/local_player_error_visual_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/remote_player_error_visual_component.h"
#include "match/model/components/saved_stroke_input_component.h"
#include "match/model/components/stroke_input_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/aim/random_polar_net_visual.h"
#include "presentation/input/input_throttle.h"

namespace presentation {

namespace {

using match::BallScoreComponent;
using match::GameEntity;
using match::GameplayParameters;
using G = match::GameMatcher;
using I = match::InputMatcher;

// Sizes the aim disc for a swipe of this speed. Returns the stroke's radial error.
float SizeOnAim(RandomPolarNetVisual& visual, const GameplayParameters& parameters,
                const BallScoreComponent& ball, float swipeNormalizedSpeed, bool isServing) {
  // The ball's score gives a base error and the swipe speed scales it: a base of 1.5 with a
  // multiplier of 2 gives an error of 3.
  const float error = parameters.RadialErrorByScore(float(ball.Score)) *
                      parameters.RadialErrorMultiplierBySwipeNormalizedSpeed(swipeNormalizedSpeed);
  // The error is a radius and the ring takes a diameter, so an error of 3 makes a ring of 6. The
  // value returned stays undoubled, because the aiming system turns it back into a score.
  visual.SetInnerRingSizeOnAim(error * 2, isServing, ball.ScoreOriginal);
  return error;
}

// Sizes the disc where no swipe speed counts. The visual gets two diameters, one for the ball's
// original score and one for its current score: radial errors of 2 and 1.5 arrive as 4 and 3.
// Unlike SizeOnAim, this also sets the score and the score circle, so its callers don't have to.
void SizeOnReceive(RandomPolarNetVisual& visual, const GameplayParameters& parameters,
                   const BallScoreComponent& ball, const GameEntity& player, bool showScore) {
  // One of the three buffs is enough. The visual learns that there is a buff, not which one.
  const bool isBuffed =
      player.hasScoreBuff() || player.hasCharacterScoreBuff() || player.hasCharacterCounterBuff();
  visual.SetInnerRingSizeOnReceive(parameters.RadialErrorByScore(float(ball.ScoreOriginal)) * 2,
                                   parameters.RadialErrorByScore(float(ball.Score)) * 2, ball.ScoreOriginal,
                                   ball.Score, isBuffed);
  visual.SetScore(ball.Score);
  visual.SetShowScoreCircle(showScore);
}

// The aim disc is as large as the error of the coming stroke, which depends on the ball and on the swipe's
// speed. While the player swipes, this system sizes the disc by that swipe.
class LocalPlayerTrajectoryTargetNetAimingVisualSizeSystem : public ecs::IExecuteSystem {
 public:
  LocalPlayerTrajectoryTargetNetAimingVisualSizeSystem(match::Contexts& contexts,
                                                       std::shared_ptr<const match::GameplayConfig> config,
                                                       std::shared_ptr<const InputThrottle> throttle)
      : _contexts(contexts),
        _config(std::move(config)),
        _throttle(std::move(throttle)),
        _balls(contexts.game.GetGroup(G::AllOf(G::Ball, G::BallScore, G::Clock))),
        _receivers(contexts.game.GetGroup(G::AllOf(G::Receiver, G::LocalPlayer))) {}

  // Without throttle data nothing is written, so the disc keeps the size and score that another
  // system gave it.
  void Execute() override {
    if (!_throttle->HasData()) return;
    // Speed is derived from how long the swipe has taken. It is read once, before the loops, so
    // all discs sized in this run use the same value.
    const float speed =
        _config->SwipeTimeParameters.GetSpeedNormalizedWithTimeSwiping(_throttle->GetThrottledSwipeTime());
    for (const GameEntity& ball : _balls)
      for (const GameEntity& player : _receivers)
        for (GameEntity& disc : _contexts.game.GetEntitiesWithLocalPlayerErrorVisual(player.player().Id)) {
          RandomPolarNetVisual& visual = *disc.localPlayerErrorVisual().Visual;
          const float error =
              SizeOnAim(visual, _config->Parameters, ball.ballScore(), speed, player.hasServing());
          // The error already contains the swipe's effect, so turning it back into a score shows
          // what a stroke at this speed is worth, not the ball's plain score. This needs the
          // radius that SizeOnAim returns, not the doubled ring size.
          visual.SetScore(_config->Parameters.ScoreByRadialError(error));
        }
  }

 private:
  // A plain reference, so the contexts must outlive the system. The config and the throttle are
  // kept alive by shared ownership.
  match::Contexts& _contexts;
  const std::shared_ptr<const match::GameplayConfig> _config;
  const std::shared_ptr<const InputThrottle> _throttle;
  const ecs::Group<match::GameEntity> _balls, _receivers;
};

// After the swipe, sizes the aim disc by the resulting stroke.
class LocalPlayerTrajectoryTargetNetStrokingVisualSizeSystem : public ecs::IExecuteSystem {
 public:
  LocalPlayerTrajectoryTargetNetStrokingVisualSizeSystem(match::Contexts& contexts,
                                                         std::shared_ptr<const match::GameplayConfig> config)
      : _contexts(contexts),
        _config(std::move(config)),
        _balls(contexts.game.GetGroup(G::AllOf(G::Ball, G::BallScore, G::Clock, G::Owner))),
        _savedStrokes(contexts.game.GetGroup(G::SavedStrokeInput)),
        _strokes(contexts.input.GetGroup(I::StrokeInput)) {}

  // Saved strokes come after the stroke inputs, so if a player has both, the saved stroke's speed
  // is the one that stays on the disc.
  void Execute() override {
    for (const match::InputEntity& input : _strokes)
      SetVisualSize(input.strokeInput().OwnerId, input.strokeInput().SwipeNormalizedSpeed);
    for (const GameEntity& saved : _savedStrokes)
      SetVisualSize(saved.savedStrokeInput().PlayerId, saved.savedStrokeInput().SwipeNormalizedSpeed);
  }

 private:
  // Finds the player and the disc by the same id; the player is needed only to tell whether this
  // is a serve. An id without a local error visual changes nothing, so Execute can pass in strokes
  // without checking whose they are.
  void SetVisualSize(int32_t playerId, float swipeNormalizedSpeed) {
    for (const GameEntity& ball : _balls)
      for (const GameEntity& player : _contexts.game.GetEntitiesWithPlayer(playerId))
        for (GameEntity& disc : _contexts.game.GetEntitiesWithLocalPlayerErrorVisual(playerId)) {
          RandomPolarNetVisual& visual = *disc.localPlayerErrorVisual().Visual;
          SizeOnAim(visual, _config->Parameters, ball.ballScore(), swipeNormalizedSpeed, player.hasServing());
          // Shows the ball's own score, whereas the aiming system shows a score worked back from
          // the error.
          visual.SetScore(ball.ballScore().Score);
        }
  }

  match::Contexts& _contexts;
  const std::shared_ptr<const match::GameplayConfig> _config;
  const ecs::Group<match::GameEntity> _balls, _savedStrokes;
  const ecs::Group<match::InputEntity> _strokes;
};

// Before any swipe, sizes the aim disc by the ball alone.
class LocalPlayerTrajectoryTargetNetPendingStrokeVisualSizeSystem : public ecs::IExecuteSystem {
 public:
  LocalPlayerTrajectoryTargetNetPendingStrokeVisualSizeSystem(
      match::Contexts& contexts, std::shared_ptr<const match::GameplayConfig> config)
      : _contexts(contexts),
        _config(std::move(config)),
        _balls(contexts.game.GetGroup(G::AllOf(G::Ball, G::BallScore, G::Clock, G::Owner))),
        _waiting(contexts.game.GetGroup(G::AllOf(G::Player, G::StrokeContact)
                                            .AndAnyOf(G::Receiver, G::Serving)
                                            .NoneOf(G::Aim, G::Stroker, G::Stroked, G::Stroking))),
        _savedStrokes(contexts.game.GetGroup(G::SavedStrokeInput)),
        _strokes(contexts.input.GetGroup(I::StrokeInput)) {}

  void Execute() override {
    // A stroke by anyone stops the whole pass. Otherwise SizeOnReceive would replace the size that
    // the stroking system derived from the swipe's speed.
    if (!_savedStrokes.IsEmpty() || !_strokes.IsEmpty()) return;
    for (const GameEntity& ball : _balls)
      for (const GameEntity& player : _waiting) {
        const int32_t id = player.player().Id;
        // A ball is not coming to the player who owns it. With owner 1, waiting player 1 is passed
        // over, while waiting player 2 gets the disc sized.
        if (id == ball.owner().Id) continue;
        for (GameEntity& disc : _contexts.game.GetEntitiesWithLocalPlayerErrorVisual(id)) {
          const auto& shown = disc.localPlayerErrorVisual();
          SizeOnReceive(*shown.Visual, _config->Parameters, ball.ballScore(), player, shown.ShowScore);
        }
      }
  }

 private:
  match::Contexts& _contexts;
  const std::shared_ptr<const match::GameplayConfig> _config;
  // _waiting leaves out players who aim or are in some stage of a stroke, so their discs are not
  // set back to the ball's plain size.
  const ecs::Group<match::GameEntity> _balls, _waiting, _savedStrokes;
  const ecs::Group<match::InputEntity> _strokes;
};

// Sizes remote discs with SizeOnReceive alone, so no swipe speed enters. Not all of the player
// groups ask for a remote player; the lookup by player id decides which discs are touched, and an
// id without a remote error visual is passed over.
class RemotePlayerTrajectoryTargetVisualSizeSystem : public ecs::IExecuteSystem {
 public:
  RemotePlayerTrajectoryTargetVisualSizeSystem(match::Contexts& contexts,
                                               std::shared_ptr<const match::GameplayConfig> config)
      : _contexts(contexts),
        _config(std::move(config)),
        _balls(contexts.game.GetGroup(G::AllOf(G::Ball, G::BallScore, G::Clock))),
        _pending(
            contexts.game.GetGroup(G::AllOf(G::Player).AndAnyOf(G::Receiver, G::Serving).NoneOf(G::Aim))),
        _aiming(contexts.game.GetGroup(G::AllOf(G::LocalPlayer, G::Aim))),
        _strikers(contexts.game.GetGroup(G::AllOf(G::Player, G::Remote).AndAnyOf(G::Stroker, G::Serving))),
        _savedStrokes(contexts.game.GetGroup(G::SavedStrokeInput)) {}

  void Execute() override {
    for (const GameEntity& ball : _balls) {
      // A saved stroke holds back only the pending players; the aiming loop below runs regardless.
      // _pending excludes Aim and _aiming requires it, so the two loops never size the same player
      // for one ball.
      if (_savedStrokes.IsEmpty())
        for (const GameEntity& player : _pending) SetErrorVisualSize(player, ball);
      for (const GameEntity& player : _aiming) SetErrorVisualSize(player, ball);
      // Follows the sizing because a serving remote player without Aim is also in _pending: the
      // disc is sized first and then told that it has reached its final position. The call is
      // repeated on each run while the player stays in the group.
      for (const GameEntity& player : _strikers)
        for (GameEntity& disc : _contexts.game.GetEntitiesWithRemotePlayerErrorVisual(player.player().Id))
          disc.remotePlayerErrorVisual().Visual->DidReachFinalPosition();
    }
  }

 private:
  void SetErrorVisualSize(const GameEntity& player, const GameEntity& ball) {
    for (GameEntity& disc : _contexts.game.GetEntitiesWithRemotePlayerErrorVisual(player.player().Id)) {
      const auto& shown = disc.remotePlayerErrorVisual();
      SizeOnReceive(*shown.Visual, _config->Parameters, ball.ballScore(), player, shown.ShowScore);
    }
  }

  match::Contexts& _contexts;
  const std::shared_ptr<const match::GameplayConfig> _config;
  const ecs::Group<match::GameEntity> _balls, _pending, _aiming, _strikers, _savedStrokes;
};

}  // namespace

void RegisterAimSizeSystems(match::SystemRegistry& registry) {
  match::AddSystems<LocalPlayerTrajectoryTargetNetStrokingVisualSizeSystem,
                    LocalPlayerTrajectoryTargetNetPendingStrokeVisualSizeSystem,
                    RemotePlayerTrajectoryTargetVisualSizeSystem>(registry);
  // Needs its own factory because the constructor takes a throttle besides the contexts and the
  // config. ThrottleOf gets it from the same build.
  match::AddSystem<LocalPlayerTrajectoryTargetNetAimingVisualSizeSystem>(
      registry, [](match::MatchBuild& build) {
        return std::make_shared<LocalPlayerTrajectoryTargetNetAimingVisualSizeSystem>(
            build.Contexts, build.Config, ThrottleOf(build));
      });
}

}  // namespace presentation
