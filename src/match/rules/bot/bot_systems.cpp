#include "match/rules/bot/bot_systems.h"

#include "match/rules/bot/bot_movement_systems.h"
#include "match/rules/bot/bot_serve_systems.h"
#include "match/rules/bot/bot_stroke_systems.h"
#include "match/simulation/systems/add_system.h"

namespace match {

void RegisterBotSystems(SystemRegistry& registry) {
  static const FeatureOrder features[] = {
      {"BotPreInputSystems",
       "Bot Pre Input Systems",
       {"BotPreReceiveBallInputSystem", "BotPreStrokeInputSystem", "BotPreThrowInputSystem",
        "BotPreTimeToOpponentStrikelInputSystem", "BotPreMoveOnWalkSystem", "BotPreMoveOnServeReceiveSystem",
        "BotPreNoStrokeInputSystem"}},
  };
  RegisterFeatures(registry, features);

  AddSystem<BotAfterStrokeSystem>(registry);
  AddSystem<BotPreReceiveBallInputSystem>(registry);
  AddSystem<BotPreThrowInputSystem>(registry);
  AddSystem<BotPreTimeToOpponentStrikelInputSystem>(registry);
  AddSystem<BotPreMoveOnWalkSystem>(registry);
  AddSystem<BotPreMoveOnServeReceiveSystem>(registry);
  AddSystem<BotPreNoStrokeInputSystem>(registry);
  AddSystem<BotPreStrokeInputSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<BotPreStrokeInputSystem>(build.Contexts, build.Config, build.RemoteConfig);
  });
}

}  // namespace match
