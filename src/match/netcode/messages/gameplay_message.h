#pragma once

namespace match {

class INetworkReader;
class INetworkWriter;

// The body of a packet, or a part of one. Both operations go through the fields in the same order.
class IGameplayMessage {
 public:
  virtual ~IGameplayMessage() = default;
  virtual void Serialize(INetworkWriter& writer) const = 0;
  virtual void Deserialize(INetworkReader& reader) = 0;
};

}  // namespace match
