/*
 * Moves an entity's shared components between three forms, game, history and remote state, and
 * over the network. Each SyncRow holds the component's number in each form, so the loops here
 * share one table and pick the numbers they need. Serialize writes a game entity, Deserialize
 * reads it into a remote state entity, and the comparing methods hold that against a history
 * entity, which Overwrite can fill from a game entity.
 */
#include "match/serializer/entity_network_serializer.h"

#include "match/model/game_entity.h"
#include "match/model/history_entity.h"
#include "match/model/remote_state_entity.h"
#include "match/netcode/messages/network_reader.h"
#include "match/netcode/messages/network_writer.h"
#include "match/serializer/sync_row.h"

namespace match {

namespace {

// A binary search, so SyncRows() must be sorted by the remote number. Returns null for a number
// without a row.
const SyncRow* FindRow(int16_t remote) {
  const auto rows = SyncRows();
  const auto row = std::ranges::lower_bound(rows, remote, {}, &SyncRow::remote);
  return row != rows.end() && row->remote == remote ? &*row : nullptr;
}

using Number = uint16_t SyncRow::*;

// Makes the target's shared components match the source: what the source lacks is removed, the
// rest is copied. Components outside the table stay as they are.
void Overwrite(ecs::Entity& target, Number to, const ecs::Entity& source, Number from) {
  for (const SyncRow& row : SyncRows()) {
    if (!source.Has(row.*from)) {
      if (target.Has(row.*to)) target.RemoveComponent(row.*to);
    } else if (row.takeOver && to == &SyncRow::game && target.Has(row.game)) {
      // Only for a game entity that already has the component; a first copy takes the plain branch
      // below.
      row.takeOver(target, row.game, source.Instance(row.*from));
    } else {
      target.CopyComponent(row.*to, source, row.*from);
    }
  }
}

// Needs the component on both sides unless the row is a flag, which has no fields to compare. Turn
// separates the local pass from the remote one.
FieldComparer Compare(const SyncRow& row, const HistoryEntity& local, const RemoteStateEntity& remote) {
  FieldComparer fields;
  if (row.IsFlag()) return fields;
  row.visit(local.Instance(row.history), fields);
  fields.Turn();
  row.visit(remote.Instance(row.remote), fields);
  return fields;
}

int CountShared(const ecs::Entity& entity, Number number) {
  return static_cast<int>(
      std::ranges::count_if(SyncRows(), [&](const SyncRow& row) { return entity.Has(row.*number); }));
}

}  // namespace

// The count must match the entries that follow, as the reader loops on it, so both passes test the
// same rows. An entity with only Owner and Let sends 2, then for each its remote number, followed
// by the owner's id or by true.
void EntityNetworkSerializer::Serialize(const GameEntity& entity, INetworkWriter& writer) {
  writer.Write(static_cast<int16_t>(CountShared(entity, &SyncRow::game)));
  FieldWriter fields(writer);
  for (const SyncRow& row : SyncRows()) {
    if (!entity.Has(row.game)) continue;
    writer.Write(static_cast<int16_t>(row.remote));
    if (row.IsFlag())
      writer.Write(true);
    else
      row.visit(entity.Instance(row.game), fields);
  }
}

void EntityNetworkSerializer::Deserialize(RemoteStateEntity& entity, INetworkReader& reader,
                                          const WorldConstants& world) try {
  std::bitset<RemoteStateComponentsLookup::TotalComponents> read;
  FieldReader fields(reader, world);
  for (int16_t count = reader.ReadInt16(); count > 0; --count) {
    const int16_t number = reader.ReadInt16();
    // Part of the format, although no server sends it. Nothing compares or uses the value.
    if (number == RemoteStateComponentsLookup::CharacterScoreBuff) {
      // The value must still be read, or its bytes would be taken for the next component number.
      entity.ReplaceCharacterScoreBuff(reader.ReadSingle());
      continue;
    }
    const SyncRow* row = FindRow(number);
    // Without a row, the length of the value is unknown, so the rest can't be read either.
    if (!row) throw PacketError("a snapshot holds the unknown component " + std::to_string(number));
    if (row->IsFlag())
      entity.SetFlag(row->remote, reader.ReadBoolean());
    else
      row->read(entity, row->remote, fields);
    read.set(row->remote);
  }
  // A snapshot is complete: a shared component left from an earlier one and not named in this one
  // is removed.
  for (const SyncRow& row : SyncRows())
    if (!read[row.remote] && entity.Has(row.remote)) entity.RemoveComponent(row.remote);
} catch (...) {
  // Any failure above leaves the entity half read, so it is destroyed, and callers must not use it
  // after the exception.
  entity.Destroy();
  throw;
}

void EntityNetworkSerializer::Overwrite(GameEntity& target, const RemoteStateEntity& source) {
  // Qualified, because the member functions of the same name hide the free one.
  match::Overwrite(target, &SyncRow::game, source, &SyncRow::remote);
}

void EntityNetworkSerializer::Overwrite(HistoryEntity& target, const GameEntity& source) {
  match::Overwrite(target, &SyncRow::history, source, &SyncRow::game);
}

std::optional<std::string> EntityNetworkSerializer::Divergents(const HistoryEntity& local,
                                                               const RemoteStateEntity& remote) {
  const int localCount = CountShared(local, &SyncRow::history),
            remoteCount = CountShared(remote, &SyncRow::remote);
  if (localCount != remoteCount)
    return "Divergent count: local=" + std::to_string(localCount) + ", remote=" + std::to_string(remoteCount);
  // With equal counts, checking the remote side is enough. If local has Owner and Emoji, and
  // remote has Owner and Let, the missing Let already shows the difference.
  for (const SyncRow& row : SyncRows())
    if (remote.Has(row.remote) && (!local.Has(row.history) || Compare(row, local, remote).Differ()))
      return "First divergent component: " + std::string(row.name);
  return std::nullopt;
}

// Unlike Divergents, this goes on after the first difference. The text is empty if there is none.
std::string EntityNetworkSerializer::LogDiscrepancies(const HistoryEntity& local,
                                                      const RemoteStateEntity& remote) {
  std::string text;
  const auto missing = [&](Number has, const ecs::Entity& one, Number lacks, const ecs::Entity& other,
                           std::string_view who, std::string_view whoElse) {
    for (const SyncRow& row : SyncRows())
      if (one.Has(row.*has) && !other.Has(row.*lacks))
        text.append(who).append(" has ").append(row.name).append(" but ").append(whoElse).append(
            " doesn't.\n");
  };
  missing(&SyncRow::history, local, &SyncRow::remote, remote, "Client", "Server");
  missing(&SyncRow::remote, remote, &SyncRow::history, local, "Server", "Client");
  for (const SyncRow& row : SyncRows()) {
    if (!local.Has(row.history) || !remote.Has(row.remote)) continue;
    const FieldComparer fields = Compare(row, local, remote);
    if (fields.Differ())
      text.append(row.name).append("Component diverged:\nentity:remoteEntity\n" + fields.Differences());
  }
  return text;
}

}  // namespace match
