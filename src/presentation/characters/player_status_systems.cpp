/*
 * Carries the state of the match over to what the players see: stamina bars, sweat, the serve
 * speed on the board and after-images. Four systems each pick their entities by component groups
 * when constructed and read them anew at every Execute, passing values on to views and visuals.
 * They keep no record of what they showed before. Effects that should start once are therefore
 * tied to one exact clock tick, while bars, sweat and speed are simply set again.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/ball_visual_component.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/game_effects_visual_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/score_visual_component.h"
#include "match/model/components/stamina_component.h"
#include "match/model/components/stamina_visual_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/players/simulation_utils.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/ball/ball_visual.h"
#include "presentation/characters/character_gameplay_visual.h"
#include "presentation/characters/low_stamina_visual.h"
#include "presentation/effects/score_visual.h"
#include "presentation/hud/gameplay_interfaces.h"

namespace presentation {

namespace {

using match::GameEntity;
using G = match::GameMatcher;
// kLowStamina is a share of the maximum; kSpeedDelay and kPowerSeconds are passed on to the
// visuals as they are.
constexpr float kLowStamina = 0.5f, kKilometresPerHour = 3.6f, kSpeedDelay = 0.3f, kPowerSeconds = 0.8f;

// Shows both players' stamina on the screen.
class StaminaVisualSystem : public ecs::IExecuteSystem {
 public:
  // The away group is defined by the lack of HomeTeam. Practice players are left out of the home
  // group only.
  explicit StaminaVisualSystem(match::Contexts& contexts)
      : _home(contexts.game.GetGroup(
            G::AllOf(G::Player, G::HomeTeam, G::Stamina, G::StaminaBuff).NoneOf(G::PracticePlayer))),
        _away(contexts.game.GetGroup(G::AllOf(G::Player, G::Stamina, G::StaminaBuff).NoneOf(G::HomeTeam))),
        _views(contexts.game.GetGroup(G::StaminaVisual)),
        _stroking(contexts.game.GetGroup(G::AllOf(G::Stroking, G::Player, G::Clock))) {}

  // Each view gets both sides, and a side without a matching player is left untouched.
  void Execute() override {
    for (GameEntity& entity : _views) {
      IStaminaView& view = *entity.staminaVisual().View;
      for (const GameEntity& player : _home) {
        const auto& stamina = player.stamina();
        // FreezeUntil is the first tick that is free again: with a value of 120 the player is
        // frozen at tick 119 and no longer at 120.
        const bool isFrozen = player.clock().Tick < stamina.FreezeUntil;
        view.SetupHome(stamina.MaxValue, match::SimulationUtils::GetStaminaBuffMultiplier(player),
                       stamina.RallyValue);
        view.SetHomeStamina(stamina.CurrentValue, stamina.EnergyDrinkVisualStamina);
        if (player.hasMovementHandicap()) view.SetHomeHandicap();
        // The first flag is true only at the tick when a frozen player begins a stroke, the second
        // for as long as the freeze lasts.
        view.SetupHomeFreeze(isFrozen && BeginsStroke(player), isFrozen);
      }
      for (const GameEntity& player : _away) {
        const auto& stamina = player.stamina();
        const bool isFrozen = player.clock().Tick < stamina.FreezeUntil;
        view.SetupAway(stamina.MaxValue, match::SimulationUtils::GetStaminaBuffMultiplier(player),
                       stamina.RallyValue);
        view.SetAwayStamina(stamina.CurrentValue, stamina.EnergyDrinkVisualStamina);
        if (player.hasMovementHandicap()) view.SetAwayHandicap();
        view.SetupAwayFreeze(isFrozen && BeginsStroke(player), isFrozen);
      }
    }
  }

 private:
  // Looks the player up by id among the stroking entities, so someone who isn't stroking gives
  // false.
  bool BeginsStroke(const GameEntity& player) const {
    return std::ranges::any_of(_stroking.GetEntities(), [&](const GameEntity* stroker) {
      return stroker->player().Id == player.player().Id &&
             stroker->clock().Tick == stroker->stroking().StartTick + 1;
    });
  }

  const ecs::Group<match::GameEntity> _home, _away, _views, _stroking;
};

// Shows sweat on tired players.
class LowStaminaVisualSystem : public ecs::IExecuteSystem {
 public:
  // Practice players are left out, so they don't sweat.
  explicit LowStaminaVisualSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _players(contexts.game.GetGroup(G::AllOf(G::Player, G::Stamina).NoneOf(G::PracticePlayer))) {}

  void Execute() override {
    for (const GameEntity& player : _players) {
      const auto& stamina = player.stamina();
      // The effects live on entities of their own, which are found by the player's id.
      for (GameEntity& entity : _contexts.game.GetEntitiesWithGameEffectsVisual(player.player().Id)) {
        const auto& effect = entity.gameEffectsVisual().LowStaminaGameObject;
        // An entity may have no sweat effect.
        if (!effect) continue;
        // Exactly half doesn't count as low: 49 of 100 shows sweat, 50 hides it. With a maximum
        // and a current value of zero the test fails too, so the division in ShowLowStaminaEffect
        // isn't reached.
        if (stamina.CurrentValue < kLowStamina * stamina.MaxValue)
          effect->ShowLowStaminaEffect(stamina.CurrentValue, stamina.MaxValue);
        else
          effect->HideLowStaminaEffect();
      }
    }
  }

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _players;
};

// Shows the speed of serves on the arena's board.
class SpeedVisualSystem : public ecs::IExecuteSystem {
 public:
  // A server counts only while it has both a stroke and a contact, so the board gets no new speed
  // at other times.
  explicit SpeedVisualSystem(match::Contexts& contexts)
      : _boards(contexts.game.GetGroup(G::ScoreVisual)),
        _servers(contexts.game.GetGroup(
            G::AllOf(G::Stroking, G::StrokeContact, G::GameplayAttributes).AndAnyOf(G::Serving, G::Server))) {
  }

  void Execute() override {
    for (GameEntity& board : _boards)
      for (const GameEntity& server : _servers)
        board.scoreVisual().Visual->SetBallSpeed(
            server.stroking().InitialVelocity.Magnitude() * kKilometresPerHour, kSpeedDelay, 0);
  }

 private:
  const ecs::Group<match::GameEntity> _boards, _servers;
};

// Shows after-images of balls that the racket's strings helped to hit hard, and of players whom they helped
// to reach a ball.
class StringBuffsVisualSystem : public ecs::IExecuteSystem {
 public:
  // Catchers need a contact as well as a boost, because the contact's ticks decide when their
  // after-images start and how long they last.
  explicit StringBuffsVisualSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _balls(contexts.game.GetGroup(G::AllOf(G::Ball, G::Owner, G::BallVisual))),
        _powerBuffs(
            contexts.game.GetGroup(G::AllOf(G::Stroking).AndAnyOf(G::PowerBuff, G::CharacterCriticalBuff))),
        _catchers(
            contexts.game.GetGroup(G::AllOf(G::Player, G::Receiver, G::StrokeContact, G::CharacterVisual)
                                       .AndAnyOf(G::LongCatchBoost, G::QuickCatch))) {}

  // Both checks run per ball, so nothing is shown, not even for players, while no ball has an
  // owner and a visual.
  void Execute() override {
    for (GameEntity& ball : _balls) {
      for (const GameEntity& player : _catchers) {
        const auto& contact = player.strokeContact();
        // Skips the ball's owner and picks the first tick of the move to the ball. With StrokeTick
        // 100 and 20 ticks from the initial position, that is tick 81.
        if (player.player().Id != ball.owner().Id &&
            player.clock().Tick == contact.StrokeTick - contact.TicksFromInitialPosition + 1)
          player.characterVisual().Visual->RunGhostEffect(_contexts.time.FixedStep *
                                                          float(contact.TicksFromInitialPosition));
      }
      for (const GameEntity& player : _powerBuffs)
        if (player.clock().Tick == player.stroking().CollisionTick)
          ball.ballVisual().Visual->RunGhostEffect(kPowerSeconds);
    }
  }

 private:
  // Read for the length of a simulation step.
  const match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _balls, _powerBuffs, _catchers;
};

}  // namespace

// Adds the systems in the order in which they are listed. None of them reads what another one
// writes.
void RegisterPlayerStatusSystems(match::SystemRegistry& registry) {
  match::AddSystems<StaminaVisualSystem, LowStaminaVisualSystem, SpeedVisualSystem, StringBuffsVisualSystem>(
      registry);
}

}  // namespace presentation
