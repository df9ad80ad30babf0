#include "analytics/catalog/wire.h"

namespace catalog {
namespace {

void AppendLittleEndian(std::string& out, uint64_t value, int size) {
  for (int i = 0; i < size; ++i) out += static_cast<char>(value >> (8 * i));
}

uint64_t FromLittleEndian(std::string_view bytes) {
  uint64_t value = 0;
  for (size_t i = 0; i < bytes.size(); ++i) value |= uint64_t(static_cast<uint8_t>(bytes[i])) << (8 * i);
  return value;
}

// The numbers of google.protobuf.Value's fields.
enum : uint32_t { Null = 1, Number, Text, Bool, Object, List };
constexpr int DeepestNesting = 100;

std::string WriteValue(const json::Value& value) {
  WireWriter out;
  switch (value.GetKind()) {
    case json::Kind::Null: out.Number(Null, Wire::Varint, 0); break;
    case json::Kind::Bool: out.Number(Bool, Wire::Varint, value.Bool()); break;
    case json::Kind::Text: out.Bytes(Text, value.Text()); break;
    case json::Kind::Object: out.Bytes(Object, WriteStruct(value)); break;
    case json::Kind::Array: {
      WireWriter list;
      for (const json::Value& item : value.Items()) list.Bytes(1, WriteValue(item));
      out.Bytes(List, list.out);
      break;
    }
    default: out.Number(Number, Wire::Fixed64, std::bit_cast<uint64_t>(value.Real()));
  }
  return std::move(out.out);
}

json::Value ReadObject(std::string_view bytes, int depth);

json::Value ReadValue(std::string_view bytes, int depth) {
  if (depth > DeepestNesting) throw core::Error("an event's object is nested too deeply");
  json::Value value;
  for (WireReader reader(bytes); !reader.AtEnd();) {
    const WireField field = reader.Next();
    switch (field.number) {
      case Number: {
        const double number = std::bit_cast<double>(field.number64);
        const bool isWhole = std::abs(number) < 9e15 && number == std::trunc(number);
        value = isWhole ? json::Value(static_cast<int64_t>(number)) : json::Value(number);
        break;
      }
      case Text: value = field.bytes; break;
      case Bool: value = field.number64 != 0; break;
      case Object: value = ReadObject(field.bytes, depth + 1); break;
      case List:
        value = json::Array();
        for (WireReader list(field.bytes); !list.AtEnd();) value.Add(ReadValue(list.Next().bytes, depth + 1));
        break;
      default: value = nullptr;
    }
  }
  return value;
}

json::Value ReadObject(std::string_view bytes, int depth) {
  json::Value object = json::Object();
  for (WireReader reader(bytes); !reader.AtEnd();) {
    std::string_view key, value;
    for (WireReader entry(reader.Next().bytes); !entry.AtEnd();) {
      const WireField part = entry.Next();
      (part.number == 1 ? key : value) = part.bytes;
    }
    object.Set(key, ReadValue(value, depth));
  }
  return object;
}

}  // namespace

void WireWriter::Varint(uint64_t value) {
  for (; value > 0x7F; value >>= 7) out += static_cast<char>(value | 0x80);
  out += static_cast<char>(value);
}

void WireWriter::Value(Wire wire, uint64_t value) {
  if (wire == Wire::Varint) return Varint(value);
  AppendLittleEndian(out, value, wire == Wire::Fixed64 ? 8 : 4);
}

void WireWriter::Number(uint32_t number, Wire wire, uint64_t value) {
  Varint(number << 3 | uint32_t(wire));
  Value(wire, value);
}

void WireWriter::Bytes(uint32_t number, std::string_view value) {
  Varint(number << 3 | uint32_t(Wire::Bytes));
  Varint(value.size());
  out += value;
}

uint64_t WireReader::Varint() {
  uint64_t value = 0;
  for (int shift = 0; shift < 70; shift += 7) {
    const auto byte = static_cast<uint8_t>(Take(1)[0]);
    if (shift < 64) value |= uint64_t(byte & 0x7F) << shift;
    if (byte < 0x80) return value;
  }
  throw core::Error("an event's number has no end");
}

std::string_view WireReader::Take(uint64_t size) {
  if (size > _rest.size()) throw core::Error("an event's bytes end too early");
  const std::string_view taken = _rest.substr(0, size);
  _rest.remove_prefix(size);
  return taken;
}

uint64_t WireReader::Value(Wire wire) {
  switch (wire) {
    case Wire::Varint: return Varint();
    case Wire::Fixed64: return FromLittleEndian(Take(8));
    case Wire::Fixed32: return FromLittleEndian(Take(4));
    default: throw core::Error("an event's field has an unknown encoding");
  }
}

WireField WireReader::Next() {
  const std::string_view before = _rest;
  const uint64_t tag = Varint();
  WireField field{.number = static_cast<uint32_t>(tag >> 3), .wire = static_cast<Wire>(tag & 7)};
  if (field.number == 0 || tag > UINT32_MAX) throw core::Error("an event's field has no valid number");
  if (field.wire == Wire::Bytes)
    field.bytes = Take(Varint());
  else
    field.number64 = Value(field.wire);
  field.whole = before.substr(0, before.size() - _rest.size());
  return field;
}

std::string WriteStruct(const json::Value& object) {
  WireWriter out;
  for (const auto& [key, value] : object.Members()) {
    WireWriter entry;
    entry.Bytes(1, key);
    entry.Bytes(2, WriteValue(value));
    out.Bytes(1, entry.out);
  }
  return std::move(out.out);
}

json::Value ReadStruct(std::string_view bytes) { return ReadObject(bytes, 0); }

}  // namespace catalog
