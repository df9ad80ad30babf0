/*
 * Turns message fields into bytes and back by their C++ type, so that a message only has to list
 * its fields once. MESSAGE_FIELDS expands that list into Serialize and Deserialize, which call
 * WriteField or ReadField for each field from left to right. Enumerations, maps and lists are
 * taken apart recursively until a type is left that the writer or reader handles itself. No names
 * or types travel, so both ends must agree on the list and its order.
 */
#pragma once

#include "engine/core/ordered_map.h"
#include "match/netcode/messages/network_reader.h"
#include "match/netcode/messages/network_writer.h"

namespace match::wire {

template <class T>
concept Map = requires {
  typename T::mapped_type;
};
template <class T>
concept List = requires(T list) {
  list.emplace_back();
}
&&!std::same_as<T, std::string>;

// Enumerations travel as 32 bits, lists and maps as a 32-bit count and their items.
template <class T>
void WriteField(INetworkWriter& writer, const T& field) {
  // The branches mirror those of the ReadField template below; a change to one side's layout needs
  // the same change on the other.
  if constexpr (std::is_enum_v<T>) {
    writer.Write(static_cast<int32_t>(field));
  } else if constexpr (Map<T>) {
    writer.Write(static_cast<int32_t>(field.size()));
    for (const auto& [key, value] : field) {
      WriteField(writer, key);
      WriteField(writer, value);
    }
  } else if constexpr (List<T>) {
    writer.Write(static_cast<int32_t>(field.size()));
    for (const auto& item : field) WriteField(writer, item);
  } else {
    // Numbers, text, vectors and nested messages end here, where overload resolution picks the
    // writer's method and so the width.
    writer.Write(field);
  }
}

// These overloads must stand above the ReadField template. Its calls find names in match::wire
// only if they are declared before it, because argument-dependent lookup goes by the reader's
// namespace, match.
inline void ReadField(INetworkReader& reader, int16_t& field) { field = reader.ReadInt16(); }
inline void ReadField(INetworkReader& reader, int32_t& field) { field = reader.ReadInt32(); }
inline void ReadField(INetworkReader& reader, int64_t& field) { field = reader.ReadInt64(); }
inline void ReadField(INetworkReader& reader, float& field) { field = reader.ReadSingle(); }
inline void ReadField(INetworkReader& reader, double& field) { field = reader.ReadDouble(); }
inline void ReadField(INetworkReader& reader, bool& field) { field = reader.ReadBoolean(); }
inline void ReadField(INetworkReader& reader, core::Vector3& field) { field = reader.ReadVector3(); }
inline void ReadField(INetworkReader& reader, std::string& field) { field = reader.ReadString(); }
inline void ReadField(INetworkReader& reader, IGameplayMessage& field) { field.Deserialize(reader); }

inline int32_t CheckedCount(int32_t count) {
  if (count < 0) throw PacketError("a count is negative: " + std::to_string(count));
  return count;
}

template <class T>
requires(std::is_enum_v<T> || Map<T> || List<T>) void ReadField(INetworkReader& reader, T& field) {
  if constexpr (std::is_enum_v<T>) {
    field = static_cast<T>(reader.ReadInt32());
  } else {
    // Entries that the field already holds, such as defaults, would otherwise mix with those
    // received.
    field.clear();
    // Nothing is reserved for the count: one of 1,000 followed by three integers fails at the
    // fourth read.
    for (int32_t left = CheckedCount(reader.ReadInt32()); left > 0; --left) {
      if constexpr (Map<T>) {
        typename T::key_type key;
        ReadField(reader, key);
        // A repeated key doesn't add an entry: its value is read into the existing one, so a later
        // number replaces the earlier.
        ReadField(reader, field[key]);
      } else {
        ReadField(reader, field.emplace_back());
      }
    }
  }
}

}  // namespace match::wire

// The fields of a message in the order in which they travel, for both directions.
#define MESSAGE_FIELDS(...)                                                                        \
  void Serialize(::match::INetworkWriter& writer) const override {                                 \
    [&](const auto&... fields) { (::match::wire::WriteField(writer, fields), ...); }(__VA_ARGS__); \
  }                                                                                                \
  void Deserialize(::match::INetworkReader& reader) override {                                     \
    [&](auto&... fields) { (::match::wire::ReadField(reader, fields), ...); }(__VA_ARGS__);        \
  }
