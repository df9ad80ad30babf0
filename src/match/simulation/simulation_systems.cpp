#include "match/simulation/simulation_systems.h"

#include "match/simulation/ball/ball_systems.h"
#include "match/simulation/giants/boss_mode_giant_systems.h"
#include "match/simulation/players/player_systems.h"
#include "match/simulation/receive/receive_systems.h"
#include "match/simulation/server/server_systems.h"
#include "match/simulation/signature_moves/signature_move_systems.h"
#include "match/simulation/strokes/stroke_systems.h"
#include "match/simulation/timers/timer_systems.h"

namespace match {

void RegisterSimulationSystems(SystemRegistry& registry) {
  RegisterBallSystems(registry);
  RegisterGiantSystems(registry);
  RegisterPlayerSystems(registry);
  RegisterReceiveSystems(registry);
  RegisterServerSystems(registry);
  RegisterSignatureMoveSystems(registry);
  RegisterStrokeSystems(registry);
  RegisterTimerSystems(registry);
}

}  // namespace match
