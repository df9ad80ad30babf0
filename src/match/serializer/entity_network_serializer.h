#pragma once

namespace match {

class GameEntity;
class HistoryEntity;
class INetworkReader;
class INetworkWriter;
class RemoteStateEntity;
struct WorldConstants;

// Snapshots of a ball or a player: those of its components that client and server share, with their fields.
// They travel from the server to the clients, are stored in replays, and are compared with what a client
// predicted.
//
// A snapshot is the number of components as 16 bits, then for each, in rising order, its number in the remote
// state and its fields. It has no length: a reader must know every component it meets.
class EntityNetworkSerializer {
 public:
  static void Serialize(const GameEntity& entity, INetworkWriter& writer);

  // The entity ends up with exactly the shared components of the snapshot. When the data is broken the entity
  // is destroyed and the error goes on.
  static void Deserialize(RemoteStateEntity& entity, INetworkReader& reader, const WorldConstants& world);

  // Gives the target the source's shared components and takes away those that the source lacks.
  static void Overwrite(GameEntity& target, const RemoteStateEntity& source);
  static void Overwrite(HistoryEntity& target, const GameEntity& source);

  // Whether what the client predicted differs from the server's state, and where first. None when they agree.
  static std::optional<std::string> Divergents(const HistoryEntity& local, const RemoteStateEntity& remote);

  // Every difference in words; empty when there is none.
  static std::string LogDiscrepancies(const HistoryEntity& local, const RemoteStateEntity& remote);
};

}  // namespace match
