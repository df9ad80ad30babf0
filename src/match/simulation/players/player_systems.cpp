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
  AddSystem<MoveSystem>(registry, "MoveSystem");
  AddSystem<PlayerSpeedUpdateSystem>(registry, "PlayerSpeedUpdateSystem");
  AddSystem<PlayerParametricTimeSystem>(registry, "PlayerParametricTimeSystem");
  AddSystem<PlayerAutomaticWalkSystem>(registry, "PlayerAutomaticWalkSystem");
  AddSystem<PendingAutomaticWalkSystem>(registry, "PendingAutomaticWalkSystem");
  AddSystem<PlayerRecoverSystem>(registry, "PlayerRecoverSystem");
  AddSystem<PlayerRecoverMovementCreateSystem>(registry, "PlayerRecoverMovementCreateSystem");
  AddSystem<RecoverMovementSystem>(registry, "RecoverMovementSystem");
  AddSystem<PlayerResponseSystem>(registry, "PlayerResponseSystem");
  AddSystem<PlayerLetResponseSystem>(registry, "PlayerLetResponseSystem");
  AddSystem<PlayerMovementSystem>(registry, "PlayerMovementSystem");
  AddSystem<PlayerEndMatchMovementSystem>(registry, "PlayerEndMatchMovementSystem");
  AddSystem<LockedMovementTimeoutCreateSystem>(registry, "LockedMovementTimeoutCreateSystem");
  AddSystem<LockedMovementRemoveSystem>(registry, "LockedMovementRemoveSystem");

  // Their part in the point
  AddSystem<ServeThrowSystem>(registry, "ServeThrowSystem");
  AddSystem<CleanServeSystem>(registry, "CleanServeSystem");
  AddSystem<PlayerServingMissSystem>(registry, "PlayerServingMissSystem");
  AddSystem<PlayerRolesChangeSystem>(registry, "PlayerRolesChangeSystem");
  AddSystem<PlayerStrokeSeedSystem>(registry, "PlayerStrokeSeedSystem");
  AddSystem<PlayerStrokeCollisionSystem>(registry, "PlayerStrokeCollisionSystem");
  AddSystem<StrokeCounterSystem>(registry, "StrokeCounterSystem");
  AddSystem<StrokeCounterResetSystem>(registry, "StrokeCounterResetSystem");
  AddSystem<PreviousRallyStrokeCounterSystem>(registry, "PreviousRallyStrokeCounterSystem");

  // Stamina
  AddSystem<StaminaConsumptionSystem>(registry, "StaminaConsumptionSystem");
  AddSystem<StaminaConsumptionOnStrokeSystem>(registry, "StaminaConsumptionOnStrokeSystem");
  AddSystem<StaminaRecoverSystem>(registry, "StaminaRecoverSystem");
  AddSystem<LowStaminaEffectSystem>(registry, "LowStaminaEffectSystem");
  AddSystem<PlayerStaminaSpeedUpdateSystem>(registry, "PlayerStaminaSpeedUpdateSystem");
  AddSystem<PlayerAgilityUpdateSystem>(registry, "PlayerAgilityUpdateSystem");
  AddSystem<TimeToOpponentStrikeInputCreatorSystem>(registry, "TimeToOpponentStrikeInputCreatorSystem");
  AddSystem<TimeToOpponentStrikeSystem>(registry, "TimeToOpponentStrikeSystem");
  AddSystem<TimeToOpponentStrikeClockSystem>(registry, "TimeToOpponentStrikeClockSystem");

  // Strings
  AddSystem<StringBuffResetOnReceive>(registry, "StringBuffResetOnReceive");
  AddSystem<StringBuffOnReceive>(registry, "StringBuffOnReceive");
}

}  // namespace match
