/*
 * Handles catalog messages without code for each message type: a table of fields gives the number,
 * kind, shape and offset of every member, and the functions here walk that table over raw memory.
 * From it they write and read the binary encoding, produce JSON, parameters and flat texts, and
 * merge, compare and hash. Most paths visit only the fields that differ from their defaults, then
 * choose the C++ type from the field's kind. Bytes that don't fit the table are kept in the
 * message's unknown fields and written out again. The table must be sorted by field number, since
 * reading searches it by halves.
 */
#include "analytics/catalog/message.h"

#include "analytics/catalog/wire.h"
#include "engine/core/format.h"
#include "foundation/security/crypto.h"

namespace catalog {
namespace {

using Kind = Field::Kind;
using Shape = Field::Shape;
using Coding = Field::Coding;

template <class V>
using MapOf = core::OrderedMap<std::string, V>;

// The cast is unchecked. T must be the member's real type, which callers derive from the field's
// kind and shape; a table entry that disagrees with the struct leads to undefined behaviour.
template <class T>
const T& As(const void* value) {
  return *static_cast<const T*>(value);
}
template <class T>
T& As(void* value) {
  return *static_cast<T*>(value);
}

// The offset counts bytes from the start of the message struct, as offsetof gives it.
const void* At(const void* message, size_t offset) { return static_cast<const char*>(message) + offset; }
void* At(void* message, size_t offset) { return static_cast<char*>(message) + offset; }

// Calls `use` with a value of the field's type: `use(std::string)`, `use(int64_t)` and so on. Enumerations
// are int32_t.
template <class Use>
auto WithType(Kind kind, const Use& use) {
  // The value passed to `use` is the type's zero value, so it serves both as a type tag and as the
  // default that IsSet compares with. All cases must return the same type, because the function's
  // return type is deduced.
  switch (kind) {
    case Kind::Text:
    case Kind::Bytes: return use(std::string());
    case Kind::Int64: return use(int64_t());
    case Kind::UInt32: return use(uint32_t());
    case Kind::UInt64: return use(uint64_t());
    case Kind::Double: return use(double());
    case Kind::Float: return use(float());
    case Kind::Bool: return use(bool());
    case Kind::Int32:
    case Kind::Enum: return use(int32_t());
    // Message and Struct end here, so callers must deal with these kinds before they call
    // WithType.
    default: throw core::InvalidOperation("a catalog message holds a kind of value that it may not hold");
  }
}

bool IsSet(const Field& field, const void* value) {
  switch (field.shape) {
    case Shape::Single:
      // A message counts as set as soon as it exists, even if all its own fields have default
      // values.
      if (field.kind == Kind::Message) return field.message->holder.get(value);
      if (field.kind == Kind::Struct) return !As<json::Value>(value).IsNull();
      // Compares by value, so a floating-point -0.0 counts as unset, while NaN differs from 0 and
      // counts as set.
      return WithType(field.kind, [&]<class T>(const T& unset) { return As<T>(value) != unset; });
    case Shape::List:
      if (field.kind == Kind::Message) return field.message->holder.count(value) > 0;
      return WithType(field.kind, [&]<class T>(const T&) { return !As<std::vector<T>>(value).empty(); });
    case Shape::Map:
      return WithType(field.kind, [&]<class T>(const T&) { return !As<MapOf<T>>(value).empty(); });
  }
  return false;
}

// Calls `use` for each field that differs from its default.
template <class Use>
void ForEachSet(MessageRef message, const Use& use) {
  // Visits fields in table order, which is the order of their numbers. Written bytes and JSON
  // members follow it.
  for (const Field& field : message.type.fields) {
    if (const void* value = At(message.data, field.offset); IsSet(field, value)) use(field, value);
  }
}

// Calls `use` for each value in a field of scalars. For values in a map, `use` also gets the key.
template <class Use>
void ForEachScalar(const Field& field, const void* value, const Use& use) {
  WithType(field.kind, [&]<class T>(const T&) {
    if (field.shape == Shape::Single) use(std::string_view(), As<T>(value));
    if (field.shape == Shape::List) {
      // A std::vector<bool> may hand out something other than a bool. The conversion to T makes
      // sure that `use`, which often deduces its type from the item, sees the real one.
      for (const auto& item : As<std::vector<T>>(value)) use(std::string_view(), T(item));
    }
    if (field.shape == Shape::Map) {
      for (const auto& [key, item] : As<MapOf<T>>(value)) use(std::string_view(key), item);
    }
  });
}

// A single message must be set, as the pointer from its holder is used unchecked. Any other shape
// is walked as a list; maps of messages don't get this far, since IsSet throws for them.
template <class Use>
void ForEachMessage(const Field& field, const void* value, const Use& use) {
  if (field.shape == Shape::Single) return use(MessageRef(*field.message, field.message->holder.get(value)));
  const size_t count = field.message->holder.count(value);
  for (size_t i = 0; i < count; ++i) use(MessageRef(*field.message, field.message->holder.at(value, i)));
}

// Returns a Timestamp as RFC 3339 text, with 0, 3, 6 or 9 decimals of the second. Returns nullopt for any
// other message.
std::optional<std::string> TimeOf(MessageRef message) {
  // Types are recognized by the address of their one Type object, not by name.
  if (&message.type != &Timestamp::kType) return std::nullopt;
  const auto& time = As<Timestamp>(message.data);
  std::string text = core::DateTime::FromUnixSeconds(time.seconds).Format("yyyy-MM-ddTHH:mm:ss");
  if (time.nanos > 0) {
    // Nine digits, with zeros in front, keep the place value: 5000000 nanoseconds become
    // 005000000, then 005000, then 005, which gives ".005". As nanos isn't 0, some group of three
    // keeps a digit and the loop ends before the text is empty.
    std::string digits = core::FormatNumber(time.nanos, "D9");
    while (digits.ends_with("000")) digits.resize(digits.size() - 3);
    text += "." + digits;
  }
  return text + "Z";
}

// ---- Flat texts

struct Flattener {
  // Grows as the methods below append to it. Nested values write into the same text, so the order
  // of calls is the order of the output.
  std::string out;

  template <class T>
  void Scalar(const Field& field, const T& value, bool quoted) {
    // Only names and texts get quotes; other numbers and bools stay bare. An enumeration value
    // without a name is written as its number, but still within quotes if `quoted` is set.
    const bool isName = field.kind == Kind::Enum, isText = std::same_as<T, std::string>;
    if (quoted && (isName || isText)) out += '"';
    if constexpr (std::same_as<T, std::string>)
      out += field.kind == Kind::Bytes ? foundation::ToBase64(value) : value;
    else if constexpr (std::same_as<T, bool>)
      out += value ? "true" : "false";
    else if (const auto name = isName ? field.names().Name(int64_t(value)) : std::string_view();
             !name.empty())
      out += name;
    else
      out += core::FormatNumber(value);
    if (quoted && (isName || isText)) out += '"';
  }

  // `quoted` is false only for the outermost value, so a single text stands there without quotes,
  // while the same text inside a list, map or object gets them: News alone, but ["News"] in a
  // list.
  void Value(const Field& field, const void* value, bool quoted) {
    if (field.kind == Kind::Struct) {
      out += json::Write(As<json::Value>(value));
      return;
    }
    if (field.shape != Shape::Single) out += field.shape == Shape::List ? '[' : '{';
    bool first = true;
    const auto separate = [&] {
      if (!std::exchange(first, false)) out += ',';
    };
    if (field.kind == Kind::Message) {
      ForEachMessage(field, value, [&](MessageRef item) {
        separate();
        const auto time = TimeOf(item);
        // Ends only this item's lambda call; a message that isn't a time is written as an object
        // and the loop goes on.
        if (!time) return Object(item);
        out += quoted || field.shape != Shape::Single ? '"' + *time + '"' : *time;
      });
    } else {
      ForEachScalar(field, value, [&](std::string_view key, const auto& item) {
        separate();
        if (field.shape == Shape::Map) out.append("\"").append(key).append("\":");
        Scalar(field, item, quoted || field.shape != Shape::Single);
      });
    }
    if (field.shape != Shape::Single) out += field.shape == Shape::List ? ']' : '}';
  }

  // Writes set fields only, under the schema's names, unlike ToText, which changes them to
  // lowerCamelCase.
  void Object(MessageRef message) {
    out += '{';
    bool first = true;
    ForEachSet(message, [&](const Field& field, const void* value) {
      if (!std::exchange(first, false)) out += ',';
      out.append("\"").append(field.name).append("\":");
      Value(field, value, true);
    });
    out += '}';
  }
};

// ---- JSON

std::string LowerCamel(std::string_view name) {
  std::string result;
  for (size_t i = 0; i < name.size(); ++i) {
    // Drops the underscore and raises the letter after it: match_id becomes matchId. An underscore
    // at the end has no letter to raise and stays.
    if (name[i] == '_' && i + 1 < name.size())
      result += char(std::toupper(static_cast<unsigned char>(name[++i])));
    else
      result += name[i];
  }
  return result;
}

// Json has only the fields that are set, in lowerCamelCase. Parameters has all fields, with the schema's
// names.
enum class Form : uint8_t { Json, Parameters };

// Nested messages are converted by the same function in the same form, so the choice between the
// two forms holds for the whole tree.
json::Value ToJson(MessageRef message, Form form) {
  json::Value object = json::Object();
  const auto add = [&](const Field& field, const void* value) {
    // Starts as an empty container so that an unset list or map, which Parameters also shows,
    // comes out as [] or {}. For a single value it is replaced by the first `show`.
    json::Value shown = field.shape == Shape::List ? json::Array() : json::Object();
    const auto show = [&](std::string_view key, json::Value item) {
      if (field.shape == Shape::Single) shown = std::move(item);
      if (field.shape == Shape::List) shown.Add(std::move(item));
      if (field.shape == Shape::Map) shown.Set(key, std::move(item));
    };
    if (field.kind == Kind::Struct) {
      shown = As<json::Value>(value);
    } else if (field.kind == Kind::Message) {
      ForEachMessage(field, value, [&](MessageRef item) {
        const auto time = TimeOf(item);
        show({}, time ? json::Value(*time) : ToJson(item, form));
      });
    } else {
      ForEachScalar(field, value, [&]<class T>(std::string_view key, const T& item) {
        std::string_view name;
        if constexpr (std::same_as<T, int32_t>)
          if (field.kind == Kind::Enum) name = field.names().Name(item);
        // A named enumeration value is shown by name, and an unnamed one falls through to its
        // plain number.
        if (!name.empty())
          show(key, name);
        else if ((field.kind == Kind::Int64 || field.kind == Kind::UInt64) && form == Form::Json)
          show(key, core::FormatNumber(item));  // as text, since other readers round numbers to doubles
        else if constexpr (std::same_as<T, std::string>)
          show(key, field.kind == Kind::Bytes ? foundation::ToBase64(item) : item);
        else
          show(key, item);
      });
    }
    object.Set(form == Form::Json ? LowerCamel(field.name) : std::string(field.name), std::move(shown));
  };
  if (form == Form::Json) {
    ForEachSet(message, add);
  } else {
    // Unset messages are caught before `add`, because ForEachMessage would follow the null pointer
    // of a single one. Unset scalars go through `add` and show their default, such as 0 or false.
    for (const Field& field : message.type.fields) {
      const void* value = At(message.data, field.offset);
      if (field.kind == Kind::Message && !IsSet(field, value))
        object.Set(field.name, field.shape == Shape::List ? json::Array() : json::Value());
      else
        add(field, value);
    }
  }
  return object;
}

// ---- Bytes

template <class T>
using BitsOf = std::conditional_t<sizeof(T) == 8, uint64_t, uint32_t>;
// Lists of these types are packed into one field by Write. Bool is left out, so lists of bools,
// like those of texts and floating-point numbers, get one field for each item. Enumerations are
// int32_t and count as integers.
template <class T>
concept Integer = std::integral<T> && !std::same_as<T, bool>;

// The wire type follows from the C++ type first: coding matters only for whole numbers and bools,
// where anything but Fixed means a varint. Fixed takes 64 bits for types of 8 bytes and 32 bits
// for smaller ones.
template <class T>
Wire WireOf(Coding coding) {
  if (std::same_as<T, std::string>) return Wire::Bytes;
  if (!std::floating_point<T> && coding != Coding::Fixed) return Wire::Varint;
  return sizeof(T) == 8 ? Wire::Fixed64 : Wire::Fixed32;
}

template <class T>
uint64_t ToBits(T value, Coding coding) {
  if constexpr (std::floating_point<T>) {
    return std::bit_cast<BitsOf<T>>(value);
  } else {
    // Widening to 64 signed bits first extends the sign, so a plain int32 of -1 becomes 64 one
    // bits. ZigZag keeps small negative numbers short instead: -1 becomes 1, 1 becomes 2 and -2
    // becomes 3.
    const auto number = static_cast<int64_t>(value);
    return static_cast<uint64_t>(coding == Coding::ZigZag ? (number << 1) ^ (number >> 63) : number);
  }
}

// Undoes ToBits with the same coding. For ZigZag, 3 gives 1 with all bits flipped, which is -2.
// The cast then cuts the result to the width of T.
template <class T>
T FromBits(uint64_t bits, Coding coding) {
  if constexpr (std::floating_point<T>)
    return std::bit_cast<T>(static_cast<BitsOf<T>>(bits));
  else
    return static_cast<T>(coding == Coding::ZigZag ? (bits >> 1) ^ (0 - (bits & 1)) : bits);
}

template <class T>
void WriteScalar(WireWriter& out, uint32_t number, const T& value, Coding coding) {
  if constexpr (std::same_as<T, std::string>)
    out.Bytes(number, value);
  else
    out.Number(number, WireOf<T>(coding), ToBits(value, coding));
}

template <class T>
bool ReadScalar(const WireField& field, T& value, Coding coding) {
  // On a mismatch `value` stays as it was, which lets map entries keep their default for a part
  // that can't be read.
  if (field.wire != WireOf<T>(coding)) return false;
  if constexpr (std::same_as<T, std::string>)
    value = field.bytes;
  else
    value = FromBits<T>(field.number64, coding);
  return true;
}

// Returns false if the field's encoding isn't the schema's: then the field counts as unknown.
bool ReadField(const Field& field, void* target, const WireField& wire) {
  if (field.kind == Kind::Struct) {
    if (wire.wire != Wire::Bytes) return false;
    // A struct that occurs again replaces the earlier one as a whole, whereas repeated messages
    // below are merged or added.
    As<json::Value>(target) = ReadStruct(wire.bytes);
    return true;
  }
  if (field.kind == Kind::Message) {
    if (wire.wire != Wire::Bytes) return false;
    const Holder& holder = field.message->holder;
    MergeFrom(*field.message, field.shape == Shape::List ? holder.add(target) : holder.make(target),
              wire.bytes);
    return true;
  }
  return WithType(field.kind, [&]<class T>(const T&) {
    const Coding coding = field.coding;
    if (field.shape == Shape::Single) return ReadScalar(wire, As<T>(target), coding);
    if (field.shape == Shape::List) {
      auto& list = As<std::vector<T>>(target);
      if constexpr (Integer<T>) {
        // Integer lists are accepted in both encodings: a bytes field holds many items, and a
        // number field holds one and is handled below. Varint bytes 01 02 03 append 1, 2 and 3; an
        // empty bytes field appends nothing and still counts as read.
        if (wire.wire == Wire::Bytes) {
          for (WireReader packed(wire.bytes); !packed.AtEnd();)
            list.push_back(FromBits<T>(packed.Value(WireOf<T>(coding)), coding));
          return true;
        }
      }
      T item{};
      if (!ReadScalar(wire, item, coding)) return false;
      list.push_back(std::move(item));
      return true;
    }
    if (wire.wire != Wire::Bytes) return false;
    // A map entry is a small message with the key as field 1 and the value as field 2. A part that
    // is missing stays empty or zero, and other numbers are skipped.
    std::string key;
    T value{};
    for (WireReader entry(wire.bytes); !entry.AtEnd();) {
      const WireField part = entry.Next();
      if (part.number == 1) ReadScalar(part, key, Coding::Varint);
      if (part.number == 2) ReadScalar(part, value, coding);
    }
    // A key that occurs again takes the later value.
    As<MapOf<T>>(target).insert_or_assign(key, std::move(value));
    return true;
  });
}

template <class T>
bool SameBits(const T& a, const T& b) {
  if constexpr (std::floating_point<T>)
    return std::memcmp(&a, &b, sizeof a) == 0;
  else
    return a == b;
}

// Compares as the binary encoding does: all numbers are doubles, and the order of members doesn't matter.
bool SameStruct(const json::Value& a, const json::Value& b) {
  // Must come before the comparison of kinds, so that numbers of different kinds but with the same
  // value are equal.
  if (a.IsNumber() && b.IsNumber()) return a.Real() == b.Real();
  if (a.GetKind() != b.GetKind()) return false;
  if (a.IsArray()) return std::ranges::equal(a.Items(), b.Items(), SameStruct);
  if (!a.IsObject()) return a == b;
  // With equal sizes it is enough to look up each member of one object in the other; no search in
  // the opposite direction is needed.
  return a.Size() == b.Size() && std::ranges::all_of(a.Members(), [&](const json::Member& member) {
           const json::Value* const same = b.Find(member.key);
           return same && SameStruct(member.value, *same);
         });
}

bool EqualField(const Field& field, const void* a, const void* b) {
  if (field.kind == Kind::Struct) return SameStruct(As<json::Value>(a), As<json::Value>(b));
  if (field.kind == Kind::Message) {
    const Holder& holder = field.message->holder;
    if (field.shape == Shape::Single) {
      const void *first = holder.get(a), *second = holder.get(b);
      // Two absent messages are equal, but an absent one differs from a present one, even if the
      // latter is empty.
      if (!first || !second) return first == second;
      return Equal({*field.message, first}, {*field.message, second});
    }
    const size_t count = holder.count(a);
    if (count != holder.count(b)) return false;
    for (size_t i = 0; i < count; ++i) {
      if (!Equal({*field.message, holder.at(a, i)}, {*field.message, holder.at(b, i)})) return false;
    }
    return true;
  }
  return WithType(field.kind, [&]<class T>(const T&) {
    if (field.shape == Shape::Single) return SameBits(As<T>(a), As<T>(b));
    if (field.shape == Shape::List) return std::ranges::equal(As<std::vector<T>>(a), As<std::vector<T>>(b));
    const auto &first = As<MapOf<T>>(a), &second = As<MapOf<T>>(b);
    return first.size() == second.size() && std::ranges::all_of(first, [&](const auto& entry) {
             const auto found = second.find(entry.first);
             return found != second.end() && SameBits(found->second, entry.second);
           });
  });
}

// Single scalars and structs are replaced, lists grow at the end, and maps take the source's value
// for keys that both have. It is called for set source fields only, so a default value in the
// source never clears the target.
void MergeField(const Field& field, void* target, const void* source) {
  if (field.kind == Kind::Struct) {
    As<json::Value>(target) = As<json::Value>(source);
  } else if (field.kind == Kind::Message) {
    const Holder& holder = field.message->holder;
    ForEachMessage(field, source, [&](MessageRef item) {
      MergeFrom(*field.message, field.shape == Shape::List ? holder.add(target) : holder.make(target),
                item.data);
    });
  } else {
    WithType(field.kind, [&]<class T>(const T&) {
      if (field.shape == Shape::Single) As<T>(target) = As<T>(source);
      if (field.shape == Shape::List) {
        const auto& list = As<std::vector<T>>(source);
        // The source must be a different message from the target: insert can't take its range from
        // the vector that it is growing.
        As<std::vector<T>>(target).insert(As<std::vector<T>>(target).end(), list.begin(), list.end());
      }
      if (field.shape == Shape::Map) {
        for (const auto& [key, value] : As<MapOf<T>>(source))
          As<MapOf<T>>(target).insert_or_assign(key, value);
      }
    });
  }
}

// Must depend on nothing that EqualField ignores. That is why map entries and struct members are
// summed, which gives the same result in any order, while list items are chained by the factor 31.
size_t HashField(const Field& field, const void* value) {
  size_t hash = 0;
  // Equal structs may be written differently, so only their members' names count.
  if (field.kind == Kind::Struct) {
    for (const auto& [name, member] : As<json::Value>(value).Members())
      hash += std::hash<std::string>()(name);
  } else if (field.kind == Kind::Message) {
    ForEachMessage(field, value, [&](MessageRef item) { hash = hash * 31 + Hash(item); });
  } else {
    ForEachScalar(field, value, [&]<class T>(std::string_view key, const T& item) {
      size_t own = 0;
      if constexpr (std::same_as<T, std::string>)
        own = std::hash<std::string>()(item);
      else
        own = std::hash<uint64_t>()(ToBits(item, Coding::Varint));
      // In a map the order doesn't count.
      hash =
          field.shape == Shape::Map ? hash + std::hash<std::string_view>()(key) * 31 + own : hash * 31 + own;
    });
  }
  return hash;
}

}  // namespace

// Entries must stay in ascending order of their numbers, because MergeFrom looks them up with a
// binary search.
static const Field kTimestampFields[] = {{.name = "seconds",
                                          .number = 1,
                                          .kind = Kind::Int64,
                                          .shape = Shape::Single,
                                          .offset = offsetof(Timestamp, seconds)},
                                         {.name = "nanos",
                                          .number = 2,
                                          .kind = Kind::Int32,
                                          .shape = Shape::Single,
                                          .offset = offsetof(Timestamp, nanos)}};
// The address of this object is the type's identity for TimeOf and Equal, so there must be only
// one.
const Type Timestamp::kType{"Timestamp", "google.protobuf.Timestamp", kTimestampFields,
                            offsetof(Timestamp, unknown_fields), HolderOf<Timestamp>};

Timestamp Timestamp::Of(core::DateTime date) {
  const auto sinceEpoch = date.ToUtc() - core::DateTime::UnixEpoch;
  // Rounds down, not towards zero, so that nanos is never negative. Half a second before 1970
  // becomes -1 seconds and 500000000 nanos.
  const auto seconds = std::chrono::floor<std::chrono::seconds>(sinceEpoch);
  return {.seconds = seconds.count(),
          .nanos = static_cast<int32_t>(std::chrono::nanoseconds(sinceEpoch - seconds).count())};
}

// Gives one text for each set field, without quotes around a single text, name or time. Nested
// messages and lists become JSON-like texts. Unknown fields are left out.
core::OrderedMap<std::string, std::string> ToStringMap(MessageRef message) {
  core::OrderedMap<std::string, std::string> map;
  ForEachSet(message, [&](const Field& field, const void* value) {
    Flattener text;
    text.Value(field, value, false);
    map.Add(std::string(field.name), std::move(text.out));
  });
  return map;
}

std::string ToText(MessageRef message) { return json::Write(ToJson(message, Form::Json)); }
// Unlike ToText, this includes unset fields and keeps 64-bit numbers as numbers.
json::Value ToParameters(MessageRef message) { return ToJson(message, Form::Parameters); }

std::string Write(MessageRef message) {
  WireWriter out;
  ForEachSet(message, [&](const Field& field, const void* value) {
    if (field.kind == Kind::Struct) {
      out.Bytes(field.number, WriteStruct(As<json::Value>(value)));
    } else if (field.kind == Kind::Message) {
      // A nested message is written in full first, because its bytes go into the outer field as
      // one value.
      ForEachMessage(field, value, [&](MessageRef item) { out.Bytes(field.number, Write(item)); });
    } else {
      // Collects the items of an integer list, which go out together under one field number after
      // the loop. It stays empty for other fields, and then nothing is added.
      WireWriter packed;  // a list of integers
      ForEachScalar(field, value, [&]<class T>(std::string_view key, const T& item) {
        if constexpr (Integer<T>) {
          if (field.shape == Shape::List)
            return packed.Value(WireOf<T>(field.coding), ToBits(item, field.coding));
        }
        if (field.shape != Shape::Map) return WriteScalar(out, field.number, item, field.coding);
        // Each map entry becomes a field of its own with the map's number, in the layout that
        // ReadField expects: key 1, value 2.
        WireWriter entry;
        entry.Bytes(1, key);
        WriteScalar(entry, 2, item, field.coding);
        out.Bytes(field.number, entry.out);
      });
      if (!packed.out.empty()) out.Bytes(field.number, packed.out);
    }
  });
  // Unknown fields come last, byte for byte as they were read, so a message from a newer schema
  // keeps them when it is read and written again, though perhaps in another order.
  return std::move(out.out) + As<std::string>(At(message.data, message.type.unknownFields));
}

// Adds to what the message already holds and clears nothing first: lists grow, while single
// scalars take the last value read.
void MergeFrom(const Type& type, void* message, std::string_view bytes) {
  for (WireReader reader(bytes); !reader.AtEnd();) {
    const WireField wire = reader.Next();
    // Finds the first field whose number isn't smaller. That may be a different field or the end,
    // so both are checked before it is used; with fields 1 and 3, number 2 finds 3 and counts as
    // unknown.
    const auto field = std::ranges::lower_bound(type.fields, wire.number, {}, &Field::number);
    if (field == type.fields.end() || field->number != wire.number ||
        !ReadField(*field, At(message, field->offset), wire))
      As<std::string>(At(message, type.unknownFields)) += wire.whole;
  }
}

void MergeFrom(const Type& type, void* message, const void* source) {
  ForEachSet({type, source}, [&](const Field& field, const void* value) {
    MergeField(field, At(message, field.offset), value);
  });
  // Unknown fields can't be matched by meaning here, so the source's bytes are put after the
  // target's.
  As<std::string>(At(message, type.unknownFields)) += As<std::string>(At(source, type.unknownFields));
}

bool Equal(MessageRef a, MessageRef b) {
  // The types are compared first because the offsets of a's type are then used on b's data, which
  // is valid only if both have the same type.
  return &a.type == &b.type &&
         std::ranges::all_of(a.type.fields,
                             [&](const Field& field) {
                               return EqualField(field, At(a.data, field.offset), At(b.data, field.offset));
                             }) &&
         As<std::string>(At(a.data, a.type.unknownFields)) ==
             As<std::string>(At(b.data, b.type.unknownFields));
}

size_t Hash(MessageRef message) {
  // Starts from the unknown fields since Equal compares them too. Unset fields add nothing, and
  // the type itself isn't part of the hash.
  size_t hash = std::hash<std::string>()(As<std::string>(At(message.data, message.type.unknownFields)));
  ForEachSet(message, [&](const Field& field, const void* value) {
    // The number is mixed in so that the same value in two different fields counts differently:
    // from a hash of 0, a value that hashes to 5 gives 36 in field 1 and 67 in field 2.
    hash = (hash * 31 + field.number) * 31 + HashField(field, value);
  });
  return hash;
}

}  // namespace catalog
