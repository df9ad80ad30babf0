#pragma once

#include "engine/core/json.h"

// Reads and writes messages of message.h in their binary form, field by field. Each field has a number and
// one of four kinds of value.
namespace catalog {

enum class Wire : uint8_t { Varint = 0, Fixed64 = 1, Bytes = 2, Fixed32 = 5 };

class WireWriter {
 public:
  void Varint(uint64_t value);
  void Value(Wire wire, uint64_t value);  // a value without its field's number, as in lists
  void Number(uint32_t number, Wire wire, uint64_t value);
  void Bytes(uint32_t number, std::string_view value);

  std::string out;
};

struct WireField {
  uint32_t number;
  Wire wire;
  uint64_t number64 = 0;   // the value for Varint, Fixed32 and Fixed64
  std::string_view bytes;  // what Wire::Bytes holds
  std::string_view whole;  // the field as it came, its number included
};

// Throws a core::Error for damaged input.
class WireReader {
 public:
  explicit WireReader(std::string_view bytes) : _rest(bytes) {}
  bool AtEnd() const { return _rest.empty(); }
  uint64_t Varint();
  uint64_t Value(Wire wire);
  WireField Next();

 private:
  std::string_view Take(uint64_t size);
  std::string_view _rest;
};

// An object as a google.protobuf.Struct.
std::string WriteStruct(const json::Value& object);
json::Value ReadStruct(std::string_view bytes);

}  // namespace catalog
