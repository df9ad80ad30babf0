/*
 * Prepares a client match for bullseye in separate steps: its settings, the entities and state
 * that the game starts with, and the systems that run it. SetupBullseye works on a match that
 * already has its player, ball machine and game state. It joins the game's data to the visuals by
 * storing both as components, which is how systems reach the target, HUD and camera.
 */
#include "modes/bullseye/bullseye_match.h"

#include "engine/core/scene_object.h"
#include "match/assembly/client/ball_machine_settings.h"
#include "match/assembly/factory/bullseye_player.h"
#include "match/bullseye/bullseye_ids.h"
#include "match/model/components/rules_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/match_type.h"
#include "match/simulation/config/bullseye_match_setup.h"
#include "match/simulation/config/gameplay_content.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/systems/system_registry.h"
#include "metagame/model/metagame_config_collection.h"
#include "modes/bullseye/bullseye_gameplay_camera.h"
#include "modes/bullseye/bullseye_hud.h"
#include "modes/bullseye/bullseye_target.h"

namespace modes {

match::ClientMatch::Settings BullseyeSettings(const match::BullseyeMatchSetup& rules,
                                              match::PlayerGameplayProfile player,
                                              const metagame::MetagameConfigCollection& configs) {
  // Adapts the profile in place, so it has to come before the profile is moved into the settings.
  match::SetupBullseyeProfile(player, rules, *configs.ItemsConfig);
  auto settings = match::BallMachineSettings(match::ClientMatchKind::Bullseye, std::move(player),
                                             match::kBullseyeTour, configs);
  // Set after BallMachineSettings, so these values replace whatever it has chosen.
  settings.Match.MatchType = match::MatchType::MatchTypeBullseye;
  settings.Match.TimeScale = 1;  // as on the bullseye server
  settings.Match.Seed = 0;
  return settings;
}

void SetupBullseye(match::ClientMatch& match, const match::BullseyeMatchSetup& rules,
                   const BullseyeSetup& setup, core::Transform& court) {
  match::GameContext& game = match.Contexts().game;
  // Single() counts on exactly one such entity, here and for the machine and the state below.
  match::SetupBullseyePlayer(game.GetEntitiesWithPlayer(match::kBullseyePlayer).Single());
  game.GetGroup(match::GameMatcher::BallMachine).Single().AddBullseyeMachineBall(0);
  match::GameStateEntity& state =
      match.Contexts().gameState.GetGroup(match::GameStateMatcher::GameState).Single();

  // One entity carries the target's data and its visuals, so a system that finds one has the
  // other. The rings start inactive and don't show until BullseyeTarget::Enable.
  match::GameEntity& target = game.CreateEntity();
  target.AddBullseyeTarget(0, 0, 0);
  target.AddBullseyeTargetPosition({});
  target.AddBullseyeTargetView(
      &BullseyeTarget::Create(court, state.rules().Rules->CourtProperties().SinglesCourtRect()));
  target.AddBullseyeTargetFeedback(&BullseyeTargetFeedback::Create(court));
  target.AddBullseyeTargetMsg(&BullseyeTargetMsg::Create(court));
  game.CreateEntity().AddBullseyeHUDView(setup.HUD);
  // The camera and the setup view are optional. Without them no entity is made, so their groups
  // may be empty.
  if (setup.Camera) game.CreateEntity().AddBullseyeCamera(setup.Camera);
  if (setup.SetupView) game.CreateEntity().AddBullseyeSetupView(setup.SetupView);

  const int32_t balls = rules.BallCountFrom(0);
  state.AddNonFixedClock(0);
  // A copy, so the state doesn't depend on how long the caller keeps its rules.
  state.AddBullseyeMatchSetup(std::make_shared<match::BullseyeMatchSetup>(rules));
  state.AddBullseyeMessage(std::nullopt);
  state.AddBullseyeScore(0);
  state.AddBullseyeTurn(0);
  state.AddBullseyeBallsLeft(balls);
  // The HUD has its own count, which starts level with the game's.
  state.AddBullseyeBallsLeftHud(balls);
  state.AddBullseyeStateCounter(0);
  // Sets just one of the two states, and with it where the game begins: a rejoined game goes
  // straight to preparing, without the introduction.
  setup.IsRejoined ? state.isBullseyeStateMatchPrepare(true) : state.isBullseyeStateGameIntro(true);
}

void RegisterBullseyeSystems(match::SystemRegistry& registry) {
  REGISTER_SYSTEMS(registry, RegisterBullseyeClientSystems, RegisterBullseyeFeedbackSystems);
}

}  // namespace modes
