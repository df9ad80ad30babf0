#pragma once

#include "engine/core/event.h"
#include "engine/core/ref.h"
#include "match/ecs/reactive_system.h"
#include "match/model/input_entity.h"
#include "match/model/remote_state_entity.h"
#include "match/netcode/messages/byte_writer.h"
#include "match/netcode/messages/packet.h"

namespace match {

class Contexts;
class GameEntity;
class IMatchRelay;

// Each of these sends what other systems asked for: one state to one recipient.

// The states that one run has written, so that all who get the same one share its bytes.
class StatePackets {
 public:
  void Clear() { _packets.clear(); }

  // A request may bring its message along; otherwise it is written.
  template <class Write>
  const Packet& Get(const RemoteStateEntity& request, int32_t id, const Write& write);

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
  BallStateSerializerSystem(Contexts& contexts, const std::shared_ptr<IMatchRelay>& relay);

 private:
  bool Filter(RemoteStateEntity& request) override;
  void ExecuteOn(const std::vector<RemoteStateEntity*>& requests) override;
  Packet Write(const GameEntity& ball);

  Contexts& _contexts;
  const core::Ref<IMatchRelay> _relay;
  ByteWriter _writer;
  StatePackets _packets;
};

class PlayerStateSerializerSystem : public ecs::ReactiveSystem<RemoteStateEntity> {
 public:
  PlayerStateSerializerSystem(Contexts& contexts, const std::shared_ptr<IMatchRelay>& relay);

  // Every player's whole state at once, for somebody who joins a match under way.
  void OnResync(int16_t recipientId);

 private:
  bool Filter(RemoteStateEntity& request) override;
  void ExecuteOn(const std::vector<RemoteStateEntity*>& requests) override;
  Packet Write(const GameEntity& player, bool wipeout);

  Contexts& _contexts;
  const core::Ref<IMatchRelay> _relay;
  ByteWriter _writer;
  StatePackets _packets;
  const ecs::Group<GameEntity> _players, _emojis;
  const core::Connection _onResync;
};

class GameStateSerializerSystem : public ecs::ReactiveSystem<RemoteStateEntity> {
 public:
  GameStateSerializerSystem(Contexts& contexts, const std::shared_ptr<IMatchRelay>& relay);

 private:
  bool Filter(RemoteStateEntity& request) override;
  void ExecuteOn(const std::vector<RemoteStateEntity*>& requests) override;

  const core::Ref<IMatchRelay> _relay;
};

// Sends each emoji to everybody but who shows it, as a message of its own. No match runs it: emojis travel with their
// players' states.
class EmojiSerializerSystem : public ecs::ReactiveSystem<InputEntity> {
 public:
  EmojiSerializerSystem(Contexts& contexts, const std::shared_ptr<IMatchRelay>& relay);

 private:
  bool Filter(InputEntity&) override { return true; }
  void ExecuteOn(const std::vector<InputEntity*>& inputs) override;

  const core::Ref<IMatchRelay> _relay;
  const ecs::Group<GameEntity> _players;
};

}  // namespace match
