#include "match/simulation/players/player_systems.h"

#include "match/simulation/players/clean_serve_system.h"
#include "match/simulation/players/locked_movement_remove_system.h"
#include "match/simulation/players/locked_movement_timeout_create_system.h"
#include "match/simulation/players/low_stamina_effect_system.h"
#include "match/simulation/players/move_system.h"
#include "match/simulation/players/pending_automatic_walk_system.h"
#include "match/simulation/players/player_agility_update_system.h"
#include "match/simulation/players/player_automatic_walk_system.h"
#include "match/simulation/players/player_end_match_movement_system.h"
#include "match/simulation/players/player_let_response_system.h"
#include "match/simulation/players/player_movement_system.h"
#include "match/simulation/players/player_parametric_time_system.h"
#include "match/simulation/players/player_recover_movement_create_system.h"
#include "match/simulation/players/player_recover_system.h"
#include "match/simulation/players/player_response_system.h"
#include "match/simulation/players/player_roles_change_system.h"
#include "match/simulation/players/player_serving_miss_system.h"
#include "match/simulation/players/player_speed_update_system.h"
#include "match/simulation/players/player_stamina_speed_update_system.h"
#include "match/simulation/players/player_stroke_collision_system.h"
#include "match/simulation/players/player_stroke_seed_system.h"
#include "match/simulation/players/recover_movement_system.h"
#include "match/simulation/players/serve_throw_system.h"
#include "match/simulation/players/stamina_consumption_on_stroke_system.h"
#include "match/simulation/players/stamina_consumption_system.h"
#include "match/simulation/players/stamina_recover_system.h"
#include "match/simulation/players/string_buff_on_receive.h"
#include "match/simulation/players/string_buff_reset_on_receive.h"
#include "match/simulation/players/stroke_counter_systems.h"
#include "match/simulation/players/time_to_opponent_strike_clock_system.h"
#include "match/simulation/players/time_to_opponent_strike_input_creator_system.h"
#include "match/simulation/players/time_to_opponent_strike_system.h"
#include "match/simulation/systems/add_system.h"

namespace match {

void RegisterPlayerSystems(SystemRegistry& registry) {
  static const FeatureOrder features[] = {
      {"PlayerMovementSystems",
       "Player Movement Systems",
       {"PlayerParametricTimeSystem", "AutomaticWalkSystems", "RecoverSystems", "PlayerResponseSystem",
        "PlayerLetResponseSystem", "PlayerMovementSystem", "PlayerEndMatchMovementSystem"}},
  };
  RegisterFeatures(registry, features);

  // Running
  AddSystem<MoveSystem>(registry);
  AddSystem<PlayerSpeedUpdateSystem>(registry);
  AddSystem<PlayerParametricTimeSystem>(registry);
  AddSystem<PlayerAutomaticWalkSystem>(registry);
  AddSystem<PendingAutomaticWalkSystem>(registry);
  AddSystem<PlayerRecoverSystem>(registry);
  AddSystem<PlayerRecoverMovementCreateSystem>(registry);
  AddSystem<RecoverMovementSystem>(registry);
  AddSystem<PlayerResponseSystem>(registry);
  AddSystem<PlayerLetResponseSystem>(registry);
  AddSystem<PlayerMovementSystem>(registry);
  AddSystem<PlayerEndMatchMovementSystem>(registry);
  AddSystem<LockedMovementTimeoutCreateSystem>(registry);
  AddSystem<LockedMovementRemoveSystem>(registry);

  // Their part in the point
  AddSystem<ServeThrowSystem>(registry);
  AddSystem<CleanServeSystem>(registry);
  AddSystem<PlayerServingMissSystem>(registry);
  AddSystem<PlayerRolesChangeSystem>(registry);
  AddSystem<PlayerStrokeSeedSystem>(registry);
  AddSystem<PlayerStrokeCollisionSystem>(registry);
  AddSystem<StrokeCounterSystem>(registry);
  AddSystem<StrokeCounterResetSystem>(registry);
  AddSystem<PreviousRallyStrokeCounterSystem>(registry);

  // Stamina
  AddSystem<StaminaConsumptionSystem>(registry);
  AddSystem<StaminaConsumptionOnStrokeSystem>(registry);
  AddSystem<StaminaRecoverSystem>(registry);
  AddSystem<LowStaminaEffectSystem>(registry);
  AddSystem<PlayerStaminaSpeedUpdateSystem>(registry);
  AddSystem<PlayerAgilityUpdateSystem>(registry);
  AddSystem<TimeToOpponentStrikeInputCreatorSystem>(registry);
  AddSystem<TimeToOpponentStrikeSystem>(registry);
  AddSystem<TimeToOpponentStrikeClockSystem>(registry);

  // Strings
  AddSystem<StringBuffResetOnReceive>(registry);
  AddSystem<StringBuffOnReceive>(registry);
}

}  // namespace match
