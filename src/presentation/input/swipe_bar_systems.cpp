/*
 * Drives the swipe bar from the match state through three systems that share the bar entities but
 * no fields. One turns the local player's aim into ratios and hatching, one shows and hides the
 * bar and asks for the verdict on a swipe, and one copies the trail's colour. The verdict is based
 * on the ratio that the bar was given last, so it depends on the values written before the touch
 * ended.
 */
#include "presentation/input/swipe_bar_systems.h"

#include "match/model/components/aim_component.h"
#include "match/model/components/ball_score_component.h"
#include "match/model/components/power_dump_component.h"
#include "match/model/components/swipe_bar_visual_component.h"
#include "match/model/components/swipe_visual_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/simulation/config/gameplay_remote_config.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/input/swipe_speed_bar.h"
#include "presentation/input/swipe_trail.h"

namespace presentation {

using match::GameEntity;
using G = match::GameMatcher;

// A shorter flight means a faster stroke, hence the inversion: with limits of 0.5 and 1.5, a time
// of 0.75 lies a quarter of the way along and gives 0.75.
float NormalizedSpeedOf(float timeToLand, float minTimeToLand, float maxTimeToLand) {
  return 1 - core::InverseLerp(minTimeToLand, maxTimeToLand, timeToLand);
}

// The longest time to land is copied here once, so a later change to the remote config does not
// reach this system. Bars with a timer are left out.
SwipeBarValueSystem::SwipeBarValueSystem(match::Contexts& contexts,
                                         std::shared_ptr<const match::GameplayConfig> config,
                                         const std::shared_ptr<match::GameplayRemoteConfig>& remoteConfig)
    : _config(std::move(config)),
      _maxTimeToLand(remoteConfig->MaxTTL),
      _players(
          contexts.game.GetGroup(G::AllOf(G::LocalPlayer, G::PowerDump).AndAnyOf(G::Server, G::Receiver))),
      _bars(contexts.game.GetGroup(G::AllOf(G::SwipeBarVisual, G::Owner, G::Visible).NoneOf(G::Timer))),
      _balls(contexts.game.GetGroup(G::BallScore)) {}

void SwipeBarValueSystem::Execute() {
  constexpr float least = 0.01f;  // no smaller loss is shown
  // Without a ball that has a score, no bar is updated at all, not even for a server, whose values
  // do not use the score.
  for (const GameEntity& player : _players)
    for (const GameEntity& ball : _balls)
      for (GameEntity& entity : _bars) {
        SwipeSpeedBar& bar = *entity.swipeBarVisual().Visual;
        const auto& dump = player.powerDump();
        const bool isAbsolute = dump.AbsoluteWhole || dump.AbsoluteCap;
        if (dump.RelativeCap)
          bar.SetHachuratedRatioTop(player.hasServer() ? 0
                                                       : _config->Parameters.RelativeNssPenaltyByScore(
                                                             float(ball.ballScore().Score)));
        // The top hatching above needs no aim, so it can appear before the player starts to swipe.
        // The rest does need one.
        if (!player.hasAim() || (!isAbsolute && !dump.RelativeCap)) continue;
        const auto& aim = player.aim();
        const float used = NormalizedSpeedOf(aim.TimeToLand, aim.MinTimeToLand, _maxTimeToLand);
        if (isAbsolute) {
          // An absolute rule overrides the relative cap, so this undoes the top hatching that may
          // have been set a few lines earlier.
          bar.HideHachuratedRatioTop();
          // With an aimed speed of 0.9 and a used speed of 0.7, the stretch from 0.7 to 0.9 is
          // hatched. A difference of 0.01 or less gives an empty stretch.
          const bool loses = std::abs(aim.NormalizedSpeed - used) > least;
          bar.SetHachuratedRatio(loses ? used : 0, loses ? aim.NormalizedSpeed : 0);
        }
        bar.SetRatio(used, aim.NormalizedSpeed);
      }
}

SwipeBarSystem::SwipeBarSystem(match::Contexts& contexts)
    : _inPlay(contexts.game.GetGroup(G::AllOf(G::LocalPlayer).AndAnyOf(G::Server, G::Receiver))),
      _outOfPlay(contexts.game.GetGroup(G::LocalPlayer.NoneOf(G::Server, G::Receiver))),
      _visible(contexts.game.GetGroup(G::AllOf(G::SwipeBarVisual, G::Owner, G::Visible))),
      _hidden(contexts.game.GetGroup(G::AllOf(G::SwipeBarVisual, G::Owner).NoneOf(G::Visible))),
      _touchEnded(contexts.input.GetGroup(match::InputMatcher::TouchEnded)) {}

void SwipeBarSystem::Execute() {
  // With no local player, both player groups are empty, and bars are neither shown nor hidden.
  if (!_inPlay.IsEmpty())
    for (GameEntity& bar : _hidden) {
      bar.swipeBarVisual().Visual->Show();
      bar.isVisible(true);
    }
  for (GameEntity& bar : _visible) {
    if (!_touchEnded.IsEmpty()) bar.swipeBarVisual().Visual->TriggerFeedback();
    if (!_outOfPlay.IsEmpty()) bar.swipeBarVisual().Visual->Hide();
  }
}

SwipeBarColorSystem::SwipeBarColorSystem(match::Contexts& contexts)
    : _bars(contexts.game.GetGroup(G::AllOf(G::SwipeVisual, G::SwipeBarVisual, G::Visible))) {}

void SwipeBarColorSystem::Execute() {
  for (GameEntity& bar : _bars)
    bar.swipeBarVisual().Visual->SetColor(bar.swipeVisual().ColorTrail->GetCurrentColor());
}

void RegisterSwipeBarSystems(match::SystemRegistry& registry) {
  match::AddSystems<SwipeBarValueSystem, SwipeBarSystem, SwipeBarColorSystem>(registry);
}

}  // namespace presentation
