#include "match/simulation/systems/system_registry.h"

namespace match {

// Bots play on the server. They send the inputs that a player's device would send; without bots the systems
// find nothing to do.
void RegisterBotSystems(SystemRegistry& registry) {
  static const FeatureOrder features[] = {
      {"BotPreInputSystems",
       "Bot Pre Input Systems",
       {"BotPreReceiveBallInputSystem", "BotPreStrokeInputSystem", "BotPreThrowInputSystem",
        "BotPreTimeToOpponentStrikelInputSystem", "BotPreMoveOnWalkSystem", "BotPreMoveOnServeReceiveSystem",
        "BotPreNoStrokeInputSystem"}},
  };
  RegisterFeatures(registry, features);
  REGISTER_SYSTEMS(registry, RegisterBotMovementSystems, RegisterBotServeSystems, RegisterBotStrokeSystems);
}

}  // namespace match
