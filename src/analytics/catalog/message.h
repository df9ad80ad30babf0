#pragma once

#include "engine/core/date_time.h"
#include "engine/core/enumeration.h"
#include "engine/core/json.h"
#include "engine/core/ordered_map.h"

// Analytics events with a schema, and the records in them, are called messages. They are plain structs,
// generated from the schemas beside this file. Each has a table of its fields, and the functions here walk
// over these tables to write, read and compare any message.
namespace catalog {

struct Type;

// Gives access to messages of one type inside other messages, which hold them as std::optional or in a
// std::vector.
struct Holder {
  const void* (*get)(const void* optional);  // null when absent
  void* (*make)(void* optional);             // returns the present message, or creates one
  size_t (*count)(const void* list);
  const void* (*at)(const void* list, size_t index);
  void* (*add)(void* list);
};

struct Field {
  enum class Kind : uint8_t {
    Text,
    Bytes,
    Int32,
    Int64,
    UInt32,
    UInt64,
    Double,
    Float,
    Bool,
    Enum,
    Struct,
    Message
  };
  enum class Shape : uint8_t { Single, List, Map };       // maps have texts as keys
  enum class Coding : uint8_t { Varint, ZigZag, Fixed };  // how integers are encoded

  std::string_view name;  // as in the schema
  uint32_t number;
  Kind kind;
  Shape shape;
  size_t offset;
  const core::EnumTable& (*names)() = nullptr;  // the members of the enumeration, for Kind::Enum
  const Type* message = nullptr;
  Coding coding = Coding::Varint;
};

struct Type {
  std::string_view name, fullName;  // "OfferDisplayed", "catalog.dynamicoffers.OfferDisplayed"
  std::span<const Field> fields;    // in the order of their numbers
  size_t unknownFields;             // offset of the unknown fields that a message has read
  Holder holder;
};

template <class M>
inline constexpr Holder HolderOf{
    [](const void* optional) -> const void* {
      const auto& message = *static_cast<const std::optional<M>*>(optional);
      return message ? &*message : nullptr;
    },
    [](void* optional) -> void* {
      auto& message = *static_cast<std::optional<M>*>(optional);
      return message ? &*message : &message.emplace();
    },
    [](const void* list) { return static_cast<const std::vector<M>*>(list)->size(); },
    [](const void* list, size_t index) -> const void* {
      return &(*static_cast<const std::vector<M>*>(list))[index];
    },
    [](void* list) -> void* { return &static_cast<std::vector<M>*>(list)->emplace_back(); }};

template <core::NamedEnum E>
const core::EnumTable& NamesOf() {
  return TableOf(E());
}

template <class M>
concept Message = std::same_as<decltype(M::kType), const Type>;

// A google.protobuf.Timestamp. Fields hold it like any other message; in texts it is "2024-05-01T10:00:00Z".
struct Timestamp {
  static Timestamp Of(core::DateTime date);

  int64_t seconds{};  // since 1970
  int32_t nanos{};
  std::string unknown_fields;
  static const Type kType;
};

// Refers to a message of any type, which must outlive the reference.
class MessageRef {
 public:
  template <Message M>
  MessageRef(const M& message) : type(M::kType), data(&message) {}
  MessageRef(const Type& type, const void* data) : type(type), data(data) {}

  const Type& type;
  const void* data;
};

// Returns the fields that are set, as flat texts for events: numbers and texts without quotes, everything
// nested as the text of an object or list. Nothing is escaped.
core::OrderedMap<std::string, std::string> ToStringMap(MessageRef message);

std::string ToText(MessageRef message);        // JSON, for logs
json::Value ToParameters(MessageRef message);  // every field under its name, also those that aren't set

// The binary encoding of the schemas.
std::string Write(MessageRef message);
void MergeFrom(const Type& type, void* message, std::string_view bytes);  // throws core::Error if damaged
void MergeFrom(const Type& type, void* message, const void* source);
bool Equal(MessageRef a, MessageRef b);
size_t Hash(MessageRef message);  // the same for equal messages

template <Message M>
M Read(std::string_view bytes) {
  M message;
  MergeFrom(M::kType, &message, bytes);
  return message;
}
template <Message M>
void MergeFrom(M& message, const M& source) {
  MergeFrom(M::kType, &message, &source);
}
template <Message M>
bool operator==(const M& a, const M& b) {
  return Equal(a, b);
}

}  // namespace catalog
