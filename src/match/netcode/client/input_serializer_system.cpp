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

namespace {

template <auto Component>
void Append(InputMessage& message, const ecs::Group<InputEntity>& inputs) {
  for (const InputEntity& input : inputs) message.Inputs.emplace_back((input.*Component)());
}

// The same for inputs that only count in their rally.
template <auto Component>
void AppendWithRally(InputMessage& message, const ecs::Group<InputEntity>& inputs) {
  for (const InputEntity& input : inputs)
    message.Inputs.emplace_back(
        RallyIdentifiedInputMessage(input.rallyIdentifier().Value, (input.*Component)()));
}

}  // namespace

InputSerializerSystem::InputSerializerSystem(std::shared_ptr<GameplayClient> client, Contexts& contexts)
    : _client(std::move(client)),
      _contexts(contexts),
      _localPlayers(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Player, GameMatcher::Local))) {}

void InputSerializerSystem::Execute() {
  InputContext& input = _contexts.input;
  for (const GameEntity& player : _localPlayers) {
    const int32_t id = player.player().Id;
    InputMessage message;
    Append<&InputEntity::emojiInput>(message, input.GetEntitiesWithEmojiInput(id));
    AppendWithRally<&InputEntity::boosterInput>(message, input.GetEntitiesWithBoosterInput(id));
    Append<&InputEntity::forfeitInput>(message, input.GetEntitiesWithForfeitInput(id));
    AppendWithRally<&InputEntity::strokeInput>(message, input.GetEntitiesWithStrokeInput(id));
    AppendWithRally<&InputEntity::moveInput>(message, input.GetEntitiesWithMoveInput(id));
    AppendWithRally<&InputEntity::throwInput>(message, input.GetEntitiesWithThrowInput(id));
    AppendWithRally<&InputEntity::receiveBallInput>(message, input.GetEntitiesWithReceiveBallInput(id));
    AppendWithRally<&InputEntity::timeToOpponentStrikeInput>(
        message, input.GetEntitiesWithTimeToOpponentStrikeInput(id));
    AppendWithRally<&InputEntity::noStrokeInput>(message, input.GetEntitiesWithNoStrokeInput(id));
    if (!message.Inputs.empty()) _client->SendInputs(message);
  }
}

}  // namespace match
