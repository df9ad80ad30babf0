/*
 * Turns request entities of the remote state context into packets and hands them to the relay. A
 * request names a ball or a player by id, or carries the game state itself, and is picked up once
 * it also has a recipient. The ball and player systems look the entity up when they run, so they
 * send its state as of that moment, and they share written packets through StatePackets. The
 * player system also answers the relay's resync event directly, without a request.
 */
#include "engine/core/event.h"
#include "engine/core/ref.h"
#include "match/ecs/reactive_system.h"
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
#include "match/model/input_entity.h"
#include "match/model/input_matcher.h"
#include "match/model/remote_state_context.h"
#include "match/model/remote_state_entity.h"
#include "match/model/remote_state_matcher.h"
#include "match/netcode/match_relay.h"
#include "match/netcode/messages/byte_writer.h"
#include "match/netcode/messages/packet.h"
#include "match/netcode/server/add_relay_system.h"
#include "match/serializer/entity_network_serializer.h"
#include "match/simulation/systems/add_system.h"

// These systems send the states that other systems have requested. Each request has one recipient.
namespace match {

namespace {

using R = RemoteStateMatcher;

// Recipients are narrowed to 16 bits, so an id must fit: 65537 would go out as 1. The list passed
// on is a pointer to a local with length one, valid only during the call.
void SendTo(int32_t recipientId, const Packet& packet, IMatchRelay& relay) {
  const auto gameId = static_cast<int16_t>(recipientId);
  relay.Send(packet, {&gameId, 1});
}

// The packets written in one step. Recipients of the same state share its bytes.
class StatePackets {
 public:
  // Must run before each batch. Entities change between batches while their ids stay the same, so
  // a kept packet would deliver an old state, and the address of a freed writer could turn up
  // again for another message.
  void Clear() { _packets.clear(); }

  // Uses the message that the request brings along, if any. Otherwise calls `write`.
  template <class Write>
  const Packet& Get(const RemoteStateEntity& request, int32_t id, const Write& write) {
    const INetworkWriter* written =
        request.hasNetworkWriter() ? request.networkWriter().writer.get() : nullptr;
    // The key tells which requests may share bytes. Two requests for player 3 with equal wipeout
    // flags and no writer cause one write; a third with the other flag causes a second. Requests
    // that bring a message match only if they hold the same writer object, since the pointer is
    // compared and not the content.
    const State state{written, id, request.isWipeout()};
    for (const auto& [known, packet] : _packets)
      if (known == state) return packet;
    // The result refers into the vector, and a later call may reallocate it, so use the packet
    // before calling Get again.
    return _packets.emplace_back(state, written ? Packet(*written) : write()).second;
  }

 private:
  struct State {
    const INetworkWriter* Written;
    int32_t Id;
    bool Wipeout;
    bool operator==(const State&) const = default;
  };
  std::vector<std::pair<State, Packet>> _packets;
};

class BallStateSerializerSystem : public ecs::ReactiveSystem<RemoteStateEntity> {
 public:
  BallStateSerializerSystem(Contexts& contexts, const std::shared_ptr<IMatchRelay>& relay)
      : ReactiveSystem(contexts.remoteState, {R::AllOf(R::ResyncBall, R::ResyncRecipient).Added()}),
        _contexts(contexts),
        _relay(relay) {}

 private:
  bool Filter(RemoteStateEntity& request) override {
    // Both components were there when the request was collected, but either may have been removed
    // since, and ExecuteOn reads both.
    return request.hasResyncBall() && request.hasResyncRecipient();
  }

  void ExecuteOn(const std::vector<RemoteStateEntity*>& requests) override {
    _packets.Clear();
    for (const RemoteStateEntity* request : requests) {
      // An id that no ball has any more yields an empty loop, so the request sends nothing.
      // Packets are found by id and not by entity, which relies on one ball per id.
      const int32_t id = request->resyncBall().Id;
      for (const GameEntity& ball : _contexts.game.GetEntitiesWithBall(id))
        SendTo(request->resyncRecipient().RecipientId,
               _packets.Get(*request, id, [&] { return Write(ball); }), *_relay);
    }
  }

  Packet Write(const GameEntity& ball) {
    // The writer is reused for each message, so it has to be emptied first or the previous ball's
    // bytes would lead the packet.
    _writer.Clear();
    _writer.StartMessage(GameplayMsg::StateChangeBall);
    EntityNetworkSerializer::Serialize(ball, _writer);
    return Packet(_writer);
  }

  Contexts& _contexts;
  const core::Ref<IMatchRelay> _relay;
  ByteWriter _writer;
  StatePackets _packets;
};

class PlayerStateSerializerSystem : public ecs::ReactiveSystem<RemoteStateEntity> {
 public:
  PlayerStateSerializerSystem(Contexts& contexts, const std::shared_ptr<IMatchRelay>& relay)
      : ReactiveSystem(contexts.remoteState, {R::AllOf(R::ResyncPlayer, R::ResyncRecipient).Added()}),
        _contexts(contexts),
        _relay(relay),
        _players(contexts.game.GetGroup(GameMatcher::Player)),
        _emojis(contexts.game.GetGroup(GameMatcher::Emoji)),
        _onResync(relay->OnResync.Add([this](int16_t recipientId) { OnResync(recipientId); })) {}

  // Sends every player's whole state to somebody who joins a match under way.
  void OnResync(int16_t recipientId) {
    // Bypasses StatePackets, because this runs on the relay's event and not within a batch. The
    // flag passed is true, so these messages are marked as wipeouts.
    for (const GameEntity& player : _players) SendTo(recipientId, Write(player, true), *_relay);
  }

 private:
  bool Filter(RemoteStateEntity& request) override {
    return request.hasResyncPlayer() && request.hasResyncRecipient();
  }

  void ExecuteOn(const std::vector<RemoteStateEntity*>& requests) override {
    _packets.Clear();
    for (const RemoteStateEntity* request : requests) {
      // The wipeout flag is part of the message, which is why it also belongs to the packet's key:
      // recipients who differ in it must not get the same bytes.
      const int32_t id = request->resyncPlayer().Id;
      for (const GameEntity& player : _contexts.game.GetEntitiesWithPlayer(id))
        SendTo(request->resyncRecipient().RecipientId,
               _packets.Get(*request, id, [&] { return Write(player, request->isWipeout()); }), *_relay);
    }
    // Otherwise the emojis would be sent again: they stay until their players are next simulated.
    for (GameEntity& sender : _emojis) sender.RemoveEmoji();
  }

  Packet Write(const GameEntity& player, bool wipeout) {
    _writer.Clear();
    _writer.StartMessage(GameplayMsg::StateChangePlayer);
    // The flag stands between the message type and the entity's data, so a reader has to take it
    // out at that same place.
    _writer.Write(wipeout);
    EntityNetworkSerializer::Serialize(player, _writer);
    return Packet(_writer);
  }

  Contexts& _contexts;
  const core::Ref<IMatchRelay> _relay;
  ByteWriter _writer;
  StatePackets _packets;
  const ecs::Group<GameEntity> _players, _emojis;
  // Declared last so that it is made after the writer and the groups that the handler uses, and
  // destroyed before them.
  const core::Connection _onResync;
};

class GameStateSerializerSystem : public ecs::ReactiveSystem<RemoteStateEntity> {
 public:
  GameStateSerializerSystem(Contexts& contexts, const std::shared_ptr<IMatchRelay>& relay)
      : ReactiveSystem(contexts.remoteState, {R::AllOf(R::GameStateRemoteState, R::ResyncRecipient).Added()}),
        _relay(relay) {}

 private:
  bool Filter(RemoteStateEntity& request) override {
    return request.hasGameStateRemoteState() && request.hasResyncRecipient();
  }

  // The state comes inside the request, so there is no entity to look up, and each request builds
  // its own packet.
  void ExecuteOn(const std::vector<RemoteStateEntity*>& requests) override {
    for (const RemoteStateEntity* request : requests)
      SendTo(request->resyncRecipient().RecipientId,
             {GameplayMsg::StateChangeGameState, request->gameStateRemoteState()}, *_relay);
  }

  const core::Ref<IMatchRelay> _relay;
};

// Sends each emoji to everybody except its sender, as a message of its own. No match uses this system: emojis
// travel with their players' states.
class EmojiSerializerSystem : public ecs::ReactiveSystem<InputEntity> {
 public:
  EmojiSerializerSystem(Contexts& contexts, const std::shared_ptr<IMatchRelay>& relay)
      : ReactiveSystem(contexts.input, {InputMatcher::EmojiInput.Added()}),
        _relay(relay),
        _players(contexts.game.GetGroup(GameMatcher::Player)) {}

 private:
  bool Filter(InputEntity&) override { return true; }
  // One Send covers all receivers of an emoji: with players 1, 2 and 3 and owner 2, the list is 1
  // and 3. A sender who is alone leaves it empty.
  void ExecuteOn(const std::vector<InputEntity*>& inputs) override {
    for (const InputEntity* input : inputs) {
      const EmojiInputComponent& emoji = input->emojiInput();
      std::vector<int16_t> others;
      for (const GameEntity& player : _players)
        if (player.player().Id != emoji.OwnerId) others.push_back(static_cast<int16_t>(player.player().Id));
      _relay->Send({GameplayMsg::Emoji, emoji}, others);
    }
  }

  const core::Ref<IMatchRelay> _relay;
  const ecs::Group<GameEntity> _players;
};

}  // namespace

void RegisterStateSerializerSystems(SystemRegistry& registry) {
  AddRelaySystem<BallStateSerializerSystem>(registry);
  AddRelaySystem<PlayerStateSerializerSystem>(registry);
  AddRelaySystem<GameStateSerializerSystem>(registry);
  AddRelaySystem<EmojiSerializerSystem>(registry);
}

}  // namespace match
