#pragma once

namespace match {

class GameEntity;
class HistoryEntity;
class INetworkReader;
class INetworkWriter;
class RemoteStateEntity;
struct WorldConstants;

// A snapshot of a ball or a player holds the components that client and server share, with their fields.
// Snapshots travel from the server to the clients, are stored in replays, and are compared with what a client
// predicted.
//
// The format is the number of components (16 bits), then for each component, in ascending order, its number
// in the remote state and its fields. No lengths are included, so readers must know every component.
class EntityNetworkSerializer {
 public:
  static void Serialize(const GameEntity& entity, INetworkWriter& writer);

  // Afterwards the entity has exactly the shared components of the snapshot. If the data is broken, destroys
  // the entity and throws.
  static void Deserialize(RemoteStateEntity& entity, INetworkReader& reader, const WorldConstants& world);

  // Copies the source's shared components to the target, and removes those that the source lacks.
  static void Overwrite(GameEntity& target, const RemoteStateEntity& source);
  static void Overwrite(HistoryEntity& target, const GameEntity& source);

  // Returns the first difference between the client's prediction and the server's state, nullopt if none.
  static std::optional<std::string> Divergents(const HistoryEntity& local, const RemoteStateEntity& remote);

  // Every difference in words; empty when there is none.
  static std::string LogDiscrepancies(const HistoryEntity& local, const RemoteStateEntity& remote);
};

}  // namespace match
