/*
 * Creates the views for both players' signs, the net and its hit effect, and ties nearly all of
 * them to game entities. A view typically comes from the assets factory, goes into the pool that
 * is destroyed with the match, and is handed by pointer to an entity's component. The setups of
 * the local and the remote player share the helpers for exclamation marks, status signs and
 * followers, while swipe input, movement feedback and hints are set up for the local player alone.
 * The camera must exist before the local player's setup, which passes it to the swipe trail.
 */
#include "configuration/runtime_configuration.h"
#include "engine/core/scene_object.h"
#include "match/assembly/client/match_build_context.h"
#include "match/assembly/local/onboard_local_match_configuration.h"
#include "match/model/components/player_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/tap_to_move.h"
#include "match/simulation/config/gameplay_config.h"
#include "metagame/caches/player_cache.h"
#include "metagame/caches/tutorial_cache.h"
#include "presentation/aim/exclamation_mark.h"
#include "presentation/aim/net_hit.h"
#include "presentation/aim/random_polar_net_visual.h"
#include "presentation/assembly/match_presentation.h"
#include "presentation/ball/trajectory_visual.h"
#include "presentation/camera/gameplay_camera.h"
#include "presentation/devtools/match_drawers.h"
#include "presentation/gameplay_assets_factory.h"
#include "presentation/hud/gameplay_view_controller.h"
#include "presentation/hud/messages/countdown_timer_view.h"
#include "presentation/input/input_speed_meter.h"
#include "presentation/input/lag_icon_view.h"
#include "presentation/input/movement_visuals.h"
#include "presentation/input/swipe_helper.h"
#include "presentation/input/swipe_speed_bar.h"
#include "presentation/input/swipe_trail.h"

// Signs on the court for players: aims, swipes, moves, warnings and hints.
namespace presentation {

using core::SceneObject;
using match::GameEntity;
using match::MatchBuildContext;

// Sets the layer on the whole tree, as a layer set on the root alone would leave its parts where
// they were. Returning the same object lets calls nest, as in Pool(Sign(...)).
static SceneObject& Sign(SceneObject& object) {
  for (SceneObject* part : object.Tree()) part->layer = kSignLayer;
  return object;
}
template <class T>
static T& Sign(T& behaviour) {
  // Overload resolution prefers the plain function for a SceneObject, so this call ends there
  // instead of recursing.
  Sign(behaviour.GetObject());
  return behaviour;
}

void MatchPresentation::SetupLocalPlayerVisual(MatchBuildContext& context, GameEntity& player) {
  const int32_t id = context.LocalPlayer.Id;
  CreateVisualEffects(context, player);
  CreateSwipeInput(context);
  CreateMovementFeedback(context);
  CreateHints(context);
  // The local player gets a mark and an aim only with this type of input, whereas the opponent's
  // setup creates both unconditionally.
  if (player.hasRandomPolarInputType()) {
    CreateExclamationMark(context, id);
    RandomPolarNetVisual& aim = _assets->CreateLocalRandomPolarNetVisual();
    CreateFollower(context, aim.GetObject())
        .AddLocalPlayerErrorVisual(id, &aim, false, true, false, {}, {}, false, false);
  }
  // Made without CreateFollower, so the indicator isn't switched off here and its entity gets no
  // visibility or root transform.
  context.Build.Contexts.game.CreateEntity().AddServiceIndicatorVisual(
      &Pool(Sign(_assets->CreateServerIndicator())));
  CreateStatusSigns(context, id);
  const configuration::IRuntimeConfiguration& settings = context.Build.Config->Configuration;
  if (settings.ShowAutomaticWalkDebug())
    player.AddAutomaticWalkDebug(&Pool(devtools::AutomaticWalkDrawer::Create()));
  if (settings.ShowScoreHeatmapDebug())
    player.AddScoreHeatmapDebug(&Pool(devtools::ReceiveHeatmapDrawer::Create()));

  const auto guided = context.Build.Services.Find<match::OnboardLocalMatchConfiguration>();
  // Matches without this configuration get the countdown; only one that is present and turns it
  // off skips it. The return leaves the whole method, so setup that every match needs has to stand
  // above it.
  if (guided && !guided->ShowCountdownTimer) return;
  CountdownTimerView& countdown = Pool(_assets->CreateCountdownView());
  GameEntity& timer = context.Build.Contexts.game.CreateEntity();
  timer.AddOwner(id);
  timer.AddCountdownTimer(&countdown, 0, false);
  Follow(timer, context.LocalPlayer.Id, {0, 470, 0}, countdown.GetObject());
}

void MatchPresentation::SetupRemotePlayerVisual(MatchBuildContext& context, GameEntity& opponent) {
  // The id is read from the opponent's player component, which must therefore be in place before
  // this call.
  const int32_t id = opponent.player().Id;
  CreateExclamationMark(context, id);
  RandomPolarNetVisual& aim = _assets->CreateRemoteRandomPolarNetVisual();
  CreateFollower(context, aim.GetObject()).AddRemotePlayerErrorVisual(id, &aim, true, false);
  CreateStatusSigns(context, id);
  CreateVisualEffects(context, opponent);
}

// The object is switched off and its visibility component starts as false, so the two agree from
// the start. The entity only points to the object, whose destruction is left to the pool. Callers
// add the component that makes the entity a particular sign.
GameEntity& MatchPresentation::CreateFollower(MatchBuildContext& context, SceneObject& object) {
  Pool(Sign(object)).SetActive(false);
  GameEntity& entity = context.Build.Contexts.game.CreateEntity();
  entity.AddVisibility(&object, false);
  entity.AddRootTransform(&object.GetTransform());
  return entity;
}

void MatchPresentation::CreateSwipeInput(MatchBuildContext& context) {
  const auto trail = _assets->CreateSwipeLineTrail();
  // The trail and its colour are separate objects, so each is put into the pool by itself.
  Pool(*trail->SwipeTrail).SetCamera(_camera->Camera());
  GameEntity& swipe = context.Build.Contexts.game.CreateEntity();
  swipe.AddSwipeVisual(trail->SwipeTrail, &Pool(*trail->SwipeTrailColor));
  swipe.AddOwner(context.LocalPlayer.Id);
  swipe.isTouchFeedback(true);
  swipe.isEnableSwipeVisual(true);
  swipe.AddTrajectoryVisual(&Pool(Sign(_assets->CreateTrajectoryVisual())));
  // The bar is optional and comes last, so the swipe entity is already complete when the setting
  // is off.
  if (!context.Build.Config->Configuration.SwipeBar()) return;
  SwipeSpeedBar& bar = _assets->CreateSwipeSpeedBar();
  bar.GetTransform().SetParent(&Overlay().GetTransform(), false);
  swipe.AddSwipeBarVisual(&bar);
}

void MatchPresentation::CreateMovementFeedback(MatchBuildContext& context) {
  auto& sequence =
      Pool(SceneObject::Create("MovementInputVisualSequence").Add<MovementInputVisualSequence>());
  for (int i = 0; i < 2; ++i) sequence.AddLineVisual(_assets->CreateVisualInputPosition());
  sequence.AddMoveInputFeedback(_assets->CreateVisualMoveInputFeedback());
  // Sign reaches only what is in the tree when it runs, so it follows the adding of the visuals.
  Sign(sequence);
  match::GameContext& game = context.Build.Contexts.game;
  game.CreateEntity().AddPlayerVisualInputPosition(&sequence);
  game.CreateEntity().AddFakeVisualInputPosition(&Pool(Sign(_assets->CreateVisualFakeInputPosition())));
}

// Creates hints for players on the first tours.
void MatchPresentation::CreateHints(MatchBuildContext& context) {
  // The two hints overlap on one tour: an empty id or "Tour1" gives the serve hint, "Tour2" gives
  // both, "Tour3" gives only the move hint, and a later tour gives neither.
  const std::string& tour = context.Match.TourId;
  match::GameContext& game = context.Build.Contexts.game;
  if (tour.empty() || tour == "Tour1" || tour == "Tour2")  // without a tour it is practice
    game.CreateEntity().AddSwipeToServeVisual(&Pool(Sign(_assets->CreateSwipeToServe())), 0, 0);
  // The hints' systems teach beginners only, whom they recognise by these caches.
  const core::Services& services = context.Build.Services;
  const auto player = services.Find<metagame::IMetagamePlayerCacheReadonly>();
  const auto tutorials = services.Find<metagame::IPlayerTutorialCacheReadonly>();
  // The component takes both caches, so no entity is made if either is missing.
  if (player && tutorials) game.CreateEntity().AddMetagameCache(player, tutorials);
  if (tour == "Tour2" || tour == "Tour3") {
    GameEntity& hint = game.CreateEntity();
    hint.AddTapToMoveVisual(&Pool(Sign(_assets->CreateTapToMove())), 0, 0);
    ScheduleTapToMove(hint);
  }
}

void MatchPresentation::CreateExclamationMark(MatchBuildContext& context, int32_t playerId) {
  ExclamationMark& mark = _assets->CreateExclamationMarkVisual();
  CreateFollower(context, mark.GetObject()).AddExclamationMark(playerId, &mark);
}

// The meter and the icon are separate followers, so each has a visibility of its own.
// CreateFollower pools only the meter's object, hence the extra Pool for its colour.
void MatchPresentation::CreateStatusSigns(MatchBuildContext& context, int32_t playerId) {
  InputSpeedMeter& meter = _assets->CreateInputSpeedMeter();
  CreateFollower(context, meter.GetObject())
      .AddInputSpeedMeter(playerId, &meter, &Pool(_assets->CreateSwipeLineTrailColor()));
  LagIconView& icon = _assets->CreateLagIconView();
  CreateFollower(context, icon.GetObject()).AddLagIcon(playerId, &icon);
}

void MatchPresentation::CreatePhysicalNet(MatchBuildContext& context) {
  Pool(_assets->CreatePhysicalNet(*context.Build.Config->Court));
}

void MatchPresentation::CreateNetHitVisual(MatchBuildContext& context) {
  // A hit on the net belongs to no player, so the entity carries no id and isn't a follower.
  context.Build.Contexts.game.CreateEntity().AddNetHitVisual(&Pool(Sign(_assets->CreateNetHitVisual())));
}

}  // namespace presentation
