#include "match/netcode/server/state_serializer_systems.h"

#include "match/model/components/emoji_input_component.h"
#include "match/model/components/game_state_remote_state_component.h"
#include "match/model/components/network_writer_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/resync_ball_component.h"
#include "match/model/components/resync_player_component.h"
#include "match/model/components/resync_recipient_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/model/remote_state_context.h"
#include "match/model/remote_state_matcher.h"
#include "match/netcode/match_relay.h"
#include "match/serializer/entity_network_serializer.h"

namespace match {

using R = RemoteStateMatcher;

static void SendTo(int32_t recipientId, const Packet& packet, IMatchRelay& relay) {
  const auto gameId = static_cast<int16_t>(recipientId);
  relay.Send(packet, {&gameId, 1});
}

template <class Write>
const Packet& StatePackets::Get(const RemoteStateEntity& request, int32_t id, const Write& write) {
  const INetworkWriter* written = request.hasNetworkWriter() ? request.networkWriter().writer.get() : nullptr;
  const State state{written, id, request.isWipeout()};
  for (const auto& [known, packet] : _packets)
    if (known == state) return packet;
  return _packets.emplace_back(state, written ? Packet(*written) : write()).second;
}

BallStateSerializerSystem::BallStateSerializerSystem(Contexts& contexts,
                                                     const std::shared_ptr<IMatchRelay>& relay)
    : ReactiveSystem(contexts.remoteState, {R::AllOf(R::ResyncBall, R::ResyncRecipient).Added()}),
      _contexts(contexts),
      _relay(relay) {}

bool BallStateSerializerSystem::Filter(RemoteStateEntity& request) {
  return request.hasResyncBall() && request.hasResyncRecipient();
}

void BallStateSerializerSystem::ExecuteOn(const std::vector<RemoteStateEntity*>& requests) {
  _packets.Clear();
  for (const RemoteStateEntity* request : requests) {
    const int32_t id = request->resyncBall().Id;
    for (const GameEntity& ball : _contexts.game.GetEntitiesWithBall(id))
      SendTo(request->resyncRecipient().RecipientId, _packets.Get(*request, id, [&] { return Write(ball); }),
             *_relay);
  }
}

Packet BallStateSerializerSystem::Write(const GameEntity& ball) {
  _writer.Clear();
  _writer.StartMessage(GameplayMsg::StateChangeBall);
  EntityNetworkSerializer::Serialize(ball, _writer);
  return Packet(_writer);
}

PlayerStateSerializerSystem::PlayerStateSerializerSystem(Contexts& contexts,
                                                         const std::shared_ptr<IMatchRelay>& relay)
    : ReactiveSystem(contexts.remoteState, {R::AllOf(R::ResyncPlayer, R::ResyncRecipient).Added()}),
      _contexts(contexts),
      _relay(relay),
      _players(contexts.game.GetGroup(GameMatcher::Player)),
      _emojis(contexts.game.GetGroup(GameMatcher::Emoji)),
      _onResync(relay->OnResync.Add([this](int16_t recipientId) { OnResync(recipientId); })) {}

bool PlayerStateSerializerSystem::Filter(RemoteStateEntity& request) {
  return request.hasResyncPlayer() && request.hasResyncRecipient();
}

void PlayerStateSerializerSystem::ExecuteOn(const std::vector<RemoteStateEntity*>& requests) {
  _packets.Clear();
  for (const RemoteStateEntity* request : requests) {
    const int32_t id = request->resyncPlayer().Id;
    for (const GameEntity& player : _contexts.game.GetEntitiesWithPlayer(id))
      SendTo(request->resyncRecipient().RecipientId,
             _packets.Get(*request, id, [&] { return Write(player, request->isWipeout()); }), *_relay);
  }
  // Or they would be told again: it may take a while until their players are simulated next.
  for (GameEntity& sender : _emojis) sender.RemoveEmoji();
}

void PlayerStateSerializerSystem::OnResync(int16_t recipientId) {
  for (const GameEntity& player : _players) SendTo(recipientId, Write(player, true), *_relay);
}

Packet PlayerStateSerializerSystem::Write(const GameEntity& player, bool wipeout) {
  _writer.Clear();
  _writer.StartMessage(GameplayMsg::StateChangePlayer);
  _writer.Write(wipeout);
  EntityNetworkSerializer::Serialize(player, _writer);
  return Packet(_writer);
}

GameStateSerializerSystem::GameStateSerializerSystem(Contexts& contexts,
                                                     const std::shared_ptr<IMatchRelay>& relay)
    : ReactiveSystem(contexts.remoteState, {R::AllOf(R::GameStateRemoteState, R::ResyncRecipient).Added()}),
      _relay(relay) {}

bool GameStateSerializerSystem::Filter(RemoteStateEntity& request) {
  return request.hasGameStateRemoteState() && request.hasResyncRecipient();
}

void GameStateSerializerSystem::ExecuteOn(const std::vector<RemoteStateEntity*>& requests) {
  for (const RemoteStateEntity* request : requests)
    SendTo(request->resyncRecipient().RecipientId,
           {GameplayMsg::StateChangeGameState, request->gameStateRemoteState()}, *_relay);
}

EmojiSerializerSystem::EmojiSerializerSystem(Contexts& contexts, const std::shared_ptr<IMatchRelay>& relay)
    : ReactiveSystem(contexts.input, {InputMatcher::EmojiInput.Added()}),
      _relay(relay),
      _players(contexts.game.GetGroup(GameMatcher::Player)) {}

void EmojiSerializerSystem::ExecuteOn(const std::vector<InputEntity*>& inputs) {
  for (const InputEntity* input : inputs) {
    const EmojiInputComponent& emoji = input->emojiInput();
    std::vector<int16_t> others;
    for (const GameEntity& player : _players)
      if (player.player().Id != emoji.OwnerId) others.push_back(static_cast<int16_t>(player.player().Id));
    _relay->Send({GameplayMsg::Emoji, emoji}, others);
  }
}

}  // namespace match
