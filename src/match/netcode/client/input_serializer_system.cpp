#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/player_component.h"
#include "match/model/components/rally_identifier_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_context.h"
#include "match/netcode/client/gameplay_client.h"
#include "match/netcode/input_message.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Sends what the local player did in this step.
class InputSerializerSystem : public ecs::IExecuteSystem {
 public:
  InputSerializerSystem(std::shared_ptr<GameplayClient> client, Contexts& contexts)
      : _client(std::move(client)),
        _contexts(contexts),
        _localPlayers(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Player, GameMatcher::Local))) {}

  void Execute() override {
    for (const GameEntity& player : _localPlayers) {
      InputMessage message;
      ForEachInputKind([&](auto kind) {
        for (const InputEntity& input : kind.InputsOf(player.player().Id, _contexts.input)) {
          if constexpr (kind.Scope == InputScope::Rally)
            message.Inputs.emplace_back(
                RallyIdentifiedInputMessage(input.rallyIdentifier().Value, InputIn(input, kind)));
          else
            message.Inputs.emplace_back(InputIn(input, kind));
        }
      });
      if (!message.Inputs.empty()) _client->SendInputs(message);
    }
  }

 private:
  const std::shared_ptr<GameplayClient> _client;
  Contexts& _contexts;
  const ecs::Group<GameEntity> _localPlayers;
};

}  // namespace

void RegisterInputSerializerSystem(SystemRegistry& registry) {
  AddSystem<InputSerializerSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<InputSerializerSystem>(build.Services.Get<GameplayClient>(), build.Contexts);
  });
}

}  // namespace match
