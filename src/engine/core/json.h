#pragma once

#include "engine/core/error.h"

// JSON documents. Copying a value only counts a reference, so parsed documents are shared freely, also
// between threads; changing a copy leaves the others as they are.
//
//   const json::Value prizes = json::Parse(text, "prizes.json");
//   for (const json::Value& prize : prizes["More"].Items()) Show(prize["Name"].Text());
//
//   json::Value body = json::Object({{"id", 7}, {"tags", json::Array({"new", "gold"})}});
//   body.Set("price", 20.0);
//   json::Write(body);  // {"id":7,"tags":["new","gold"],"price":20.0}
//
// Records read and write themselves through their field lists: engine/core/fields.h.

namespace json {

// UInt holds only what is too large for Int.
enum class Kind : uint8_t { Null, Bool, Int, UInt, Real, Text, Array, Object };
std::string_view Name(Kind kind);

struct Member;

class Value {
 public:
  Value() = default;
  Value(std::nullptr_t) {}
  template <std::same_as<bool> T>
  Value(T value) : _kind(Kind::Bool), _int(value) {}
  template <std::integral T>
  requires(!std::same_as<T, bool>) Value(T value) : _kind(Kind::Int), _int(static_cast<int64_t>(value)) {
    if (std::unsigned_integral<T> && _int < 0) _kind = Kind::UInt;
  }
  Value(double value) : _kind(Kind::Real), _real(value) {}
  Value(float value);  // the shortest decimal: 0.1f is written as 0.1
  Value(std::string text);
  Value(std::string_view text) : Value(std::string(text)) {}
  Value(const char* text) : Value(std::string(text)) {}

  Value(const Value& other) : _kind(other._kind), _int(other._int) {
    if (_kind >= Kind::Text) Retain();
  }
  Value(Value&& other) noexcept : _kind(std::exchange(other._kind, Kind::Null)), _int(other._int) {}
  Value& operator=(Value other) noexcept {
    std::swap(_kind, other._kind);
    std::swap(_int, other._int);
    return *this;
  }
  ~Value() {
    if (_kind >= Kind::Text) Release();
  }

  Kind GetKind() const { return _kind; }
  bool IsNull() const { return _kind == Kind::Null; }
  bool IsBool() const { return _kind == Kind::Bool; }
  bool IsNumber() const { return _kind >= Kind::Int && _kind <= Kind::Real; }
  bool IsText() const { return _kind == Kind::Text; }
  bool IsArray() const { return _kind == Kind::Array; }
  bool IsObject() const { return _kind == Kind::Object; }

  // Return the value as it is; another kind throws core::InvalidCast. json::Read<T> (fields.h) converts.
  bool Bool() const;
  int64_t Int() const;
  uint64_t UInt() const;
  double Real() const;  // of any number
  const std::string& Text() const&;
  std::string Text() && { return std::as_const(*this).Text(); }

  // Arrays.
  std::span<const Value> Items() const&;
  void Items() const&& = delete;  // keep the document in a variable: its items end with it
  const Value& operator[](size_t index) const&;
  Value operator[](size_t index) && { return std::as_const(*this)[index]; }
  void Add(Value item);

  // Objects, in the order in which the keys came. Looking up takes constant time.
  std::span<const Member> Members() const&;
  void Members() const&& = delete;
  const Value* Find(std::string_view key) const;         // null when absent, or when this is no object
  const Value& operator[](std::string_view key) const&;  // a null value when absent
  Value operator[](std::string_view key) && { return std::as_const(*this)[key]; }
  const Value& At(std::string_view key) const&;  // throws core::OutOfRange if absent
  Value At(std::string_view key) && { return std::as_const(*this).At(key); }
  bool Contains(std::string_view key) const { return Find(key) != nullptr; }
  void Set(std::string_view key, Value value);  // a known key keeps its place
  bool Remove(std::string_view key);

  size_t Size() const;  // of an array or object, otherwise 0

  // 20 and 20.0 differ, and so do objects whose keys come in another order.
  friend bool operator==(const Value& a, const Value& b);

 private:
  friend Value Array(std::initializer_list<Value> items);
  friend Value Object(std::initializer_list<Member> members);
  struct Shared;
  struct TextNode;
  struct ArrayNode;
  struct ObjectNode;

  Value(Kind kind, Shared* node) : _kind(kind), _node(node) {}
  void Retain() const;
  void Release();
  void Expect(Kind kind) const;
  template <class Node>
  const Node& As() const;
  template <class Node>
  Node& Own();

  Kind _kind = Kind::Null;
  union {
    int64_t _int = 0;
    double _real;
    Shared* _node;
  };
};

struct Member {
  std::string key;
  Value value;
  friend bool operator==(const Member&, const Member&) = default;
};

Value Array(std::initializer_list<Value> items = {});
Value Object(std::initializer_list<Member> members = {});

// `document` names the text in errors. Nesting deeper than 512 is an error. Of equal keys, the last counts.
Value Parse(std::string_view text, std::string_view document = "JSON");
Value ParseFile(const std::filesystem::path& path);

// Writes compact JSON or, with an `indent`, line breaks and that many blanks for each level.
std::string Write(const Value& value, int indent = 0);

// As people read it: 20.0 gives 20, true gives True, null gives nothing; lists and objects as JSON.
std::string ToText(const Value& value);

}  // namespace json
