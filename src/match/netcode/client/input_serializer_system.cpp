#include "match/netcode/client/input_serializer_system.h"

#include "match/model/components/player_component.h"
#include "match/model/components/rally_identifier_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_context.h"
#include "match/netcode/client/gameplay_client.h"
#include "match/netcode/input_message.h"

namespace match {

InputSerializerSystem::InputSerializerSystem(std::shared_ptr<GameplayClient> client, Contexts& contexts)
    : _client(std::move(client)),
      _contexts(contexts),
      _localPlayers(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Player, GameMatcher::Local))) {}

void InputSerializerSystem::Execute() {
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

}  // namespace match
