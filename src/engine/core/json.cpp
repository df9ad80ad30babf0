/*
 * Stores JSON values as a kind plus a number or a pointer to a counted node, parses text into them
 * and writes them back. Copies share nodes; Add, Set and Remove go through Own, which first copies
 * a node that has other owners. For parsing, nlohmann's event parser drives Builder, which keeps a
 * stack of open containers and puts each finished value into the one around it. Writer walks the
 * finished tree recursively.
 */
#include "engine/core/json.h"

#include <nlohmann/json.hpp>
#include <random>

#include "engine/core/enumeration.h"
#include "engine/core/format.h"
#include "engine/core/json_limit.h"
#include "engine/core/json_text.h"

namespace json {

struct Value::Shared {
  std::atomic<uint32_t> owners = 1;
  Shared() = default;
  // The count isn't copied: a cloned node starts with one owner, the value that Own puts it into.
  Shared(const Shared&) {}
};

struct Value::TextNode : Shared {
  static constexpr Kind kind = Kind::Text;
  std::string text;
};

struct Value::ArrayNode : Shared {
  static constexpr Kind kind = Kind::Array;
  std::vector<Value> items;
};

// Members stay in a vector in the order of their arrival. Beyond eight of them, `slots` maps
// hashes to positions in that vector, so whatever moves members must rebuild it.
struct Value::ObjectNode : Shared {
  static constexpr Kind kind = Kind::Object;
  static constexpr size_t Unindexed = 8;  // up to here, a linear search beats hashing
  std::vector<Member> members;
  std::vector<uint32_t> slots;  // open addressing over a power of two: position in `members` + 1, 0 when free

  size_t Slot(std::string_view key) const {
    // Without a number that nobody knows, strangers could choose thousands of keys for the same slot, and
    // comparing these takes seconds.
    static const size_t secret = std::random_device()();
    const size_t mask = slots.size() - 1;
    // Probing ends because Set and Index keep at least half of the slots free. The mask replaces a
    // modulo, which works because the size is a power of two.
    size_t slot = std::_Hash_bytes(key.data(), key.size(), secret) & mask;
    while (slots[slot] && members[slots[slot] - 1].key != key) slot = (slot + 1) & mask;
    return slot;
  }

  const Member* Find(std::string_view key) const {
    if (!slots.empty()) {
      const uint32_t position = slots[Slot(key)];
      return position ? &members[position - 1] : nullptr;
    }
    for (const Member& member : members)
      if (member.key == key) return &member;
    return nullptr;
  }

  void Set(std::string_view key, Value value) {
    if (const Member* known = Find(key)) {
      const_cast<Member*>(known)->value = std::move(value);
      return;
    }
    members.push_back({std::string(key), std::move(value)});
    if (members.size() <= Unindexed) return;
    // The ninth member builds 64 slots (36 rounded up). These last until the 33rd, for which 66
    // exceeds 64, and the table grows to 256.
    if (members.size() * 2 > slots.size())
      Index();
    else
      slots[Slot(key)] = members.size();
  }

  void Index() {
    // Clearing first matters: resize fills only new elements with zero, so old positions would
    // survive. With eight members or fewer the table stays empty, and Find searches linearly.
    slots.clear();
    if (members.size() <= Unindexed) return;
    slots.resize(std::bit_ceil(members.size() * 4));
    for (size_t i = 0; i < members.size(); ++i) slots[Slot(members[i].key)] = i + 1;
  }
};

std::string_view Name(Kind kind) {
  // In the order of Kind, whose value is the index. Int and UInt share a name.
  constexpr std::string_view names[] = {"null",   "boolean", "integer", "integer",
                                        "number", "text",    "array",   "object"};
  static_assert(std::size(names) == core::MemberCount<Kind>());
  return names[static_cast<size_t>(kind)];
}

Value::Value(std::string text) : Value(Kind::Text, nullptr) {
  auto* node = new TextNode;
  node->text = std::move(text);
  _node = node;
}

// Widening 0.1f directly would give 0.10000000149011612. Its shortest decimal digits, read back as
// a double, give 0.1.
Value::Value(float value) : Value(static_cast<double>(value)) {
  char digits[32];
  const auto end = std::to_chars(digits, digits + sizeof digits, value).ptr;
  std::from_chars(digits, end, _real);
}

// Relaxed is enough: the caller already holds a reference, so the node can't vanish meanwhile.
void Value::Retain() const { _node->owners.fetch_add(1, std::memory_order_relaxed); }

// The last owner deletes the node. Acquire and release make what other threads did with it visible
// before that. Shared has no virtual destructor, so the kind must pick the type to delete.
void Value::Release() {
  if (_node->owners.fetch_sub(1, std::memory_order_acq_rel) != 1) return;
  switch (_kind) {
    case Kind::Text: delete static_cast<TextNode*>(_node); break;
    case Kind::Array: delete static_cast<ArrayNode*>(_node); break;
    default: delete static_cast<ObjectNode*>(_node); break;
  }
}

void Value::Expect(Kind kind) const {
  if (_kind == kind) return;
  throw core::InvalidCast("JSON " + std::string(Name(_kind)) + " in place of " + std::string(Name(kind)));
}

template <class Node>
const Node& Value::As() const {
  // The kind and the type of the node go together, so this check is what makes the cast below
  // valid.
  Expect(Node::kind);
  return *static_cast<const Node*>(_node);
}

// Returns the node for changing it. If other values share the node, this one first gets a copy.
template <class Node>
Node& Value::Own() {
  const Node& node = As<Node>();
  // The copy is shallow: nested values only gain an owner and are copied when they are changed
  // themselves. Assigning the new value gives up this one's share of the old node.
  if (node.owners.load(std::memory_order_acquire) != 1) *this = Value(_kind, new Node(node));
  return *static_cast<Node*>(_node);
}

bool Value::Bool() const {
  Expect(Kind::Bool);
  return _int != 0;
}

int64_t Value::Int() const {
  Expect(Kind::Int);
  return _int;
}

uint64_t Value::UInt() const {
  // Accepts both integer kinds. An Int must not be negative, or the cast would turn -1 into the
  // largest uint64_t.
  if (_kind != Kind::UInt) Expect(Kind::Int);
  if (_kind == Kind::Int && _int < 0) throw core::Overflow("JSON number below zero");
  return static_cast<uint64_t>(_int);
}

double Value::Real() const {
  // Integers beyond 2^53 may be rounded here.
  if (_kind == Kind::Int) return static_cast<double>(_int);
  if (_kind == Kind::UInt) return static_cast<double>(static_cast<uint64_t>(_int));
  Expect(Kind::Real);
  return _real;
}

const std::string& Value::Text() const& { return As<TextNode>().text; }
std::span<const Value> Value::Items() const& { return As<ArrayNode>().items; }
std::span<const Member> Value::Members() const& { return As<ObjectNode>().members; }

const Value& Value::operator[](size_t index) const& {
  const auto items = Items();
  if (index >= items.size()) throw core::OutOfRange("JSON array has no element " + std::to_string(index));
  return items[index];
}

// Adding an array to itself makes no cycle: `item` counts as a second owner, so Own copies the
// node before the change.
void Value::Add(Value item) { Own<ArrayNode>().items.push_back(std::move(item)); }

const Value* Value::Find(std::string_view key) const {
  // No exception for other kinds, so a lookup such as value["a"]["b"] gives null even when "a" is
  // absent.
  if (_kind != Kind::Object) return nullptr;
  const Member* member = As<ObjectNode>().Find(key);
  return member ? &member->value : nullptr;
}

const Value& Value::operator[](std::string_view key) const& {
  // Static, because callers get a reference that must outlast the call.
  static const Value null{};
  const Value* value = Find(key);
  return value ? *value : null;
}

const Value& Value::At(std::string_view key) const& {
  // Unlike operator[], another kind throws here instead of passing for a missing member.
  Expect(Kind::Object);
  if (const Value* value = Find(key)) return *value;
  throw core::OutOfRange("JSON object has no member " + std::string(key));
}

void Value::Set(std::string_view key, Value value) { Own<ObjectNode>().Set(key, std::move(value)); }

bool Value::Remove(std::string_view key) {
  // Looking first spares the copy that Own might make when there is nothing to remove. It also
  // gives false for a value that is no object.
  if (!Find(key)) return false;
  ObjectNode& node = Own<ObjectNode>();
  // The key is looked up again because Own may have moved this value to another node.
  node.members.erase(node.members.begin() + (node.Find(key) - node.members.data()));
  // Erasing moves the later members forward, so their positions in `slots` are outdated.
  node.Index();
  return true;
}

size_t Value::Size() const {
  if (_kind == Kind::Array) return Items().size();
  return _kind == Kind::Object ? Members().size() : 0;
}

bool operator==(const Value& a, const Value& b) {
  if (a._kind != b._kind) return false;
  switch (a._kind) {
    case Kind::Null: return true;
    case Kind::Real: return a._real == b._real;
    case Kind::Text: return a.Text() == b.Text();
    // Values that share a node are equal without a walk through their items.
    case Kind::Array: return a._node == b._node || std::ranges::equal(a.Items(), b.Items());
    case Kind::Object: return a._node == b._node || std::ranges::equal(a.Members(), b.Members());
    // Bool, Int and UInt all keep their value in `_int`.
    default: return a._int == b._int;
  }
}

Value Array(std::initializer_list<Value> items) {
  auto* node = new Value::ArrayNode;
  // The value takes ownership before the items are copied, so the node is freed if that throws.
  Value array(Kind::Array, node);
  node->items = items;
  return array;
}

Value Object(std::initializer_list<Member> members) {
  auto* node = new Value::ObjectNode;
  Value object(Kind::Object, node);
  for (const Member& member : members) node->Set(member.key, member.value);
  return object;
}

namespace {

constexpr size_t DeepestNesting = 512;

// Receives the parser's events in document order. `_open` holds the containers not yet closed,
// innermost last; a value that arrives while none is open becomes the root.
class Builder final : public nlohmann::json_sax<nlohmann::json> {
 public:
  // Takes each value off `allowed`.
  Builder(std::string_view document, size_t& allowed) : _document(document), _allowed(allowed) {}
  Value Take() { return std::move(_root); }

  bool null() override { return Put({}); }
  bool boolean(bool value) override { return Put(value); }
  bool number_integer(int64_t value) override { return Put(value); }
  bool number_unsigned(uint64_t value) override { return Put(value); }
  bool number_float(double value, const std::string&) override { return Put(value); }
  bool string(std::string& text) override { return Put(std::move(text)); }
  bool binary(binary_t&) override { return false; }
  bool start_object(size_t) override { return Open(Object()); }
  bool start_array(size_t) override { return Open(Array()); }
  bool end_object() override { return Close(); }
  bool end_array() override { return Close(); }
  bool key(std::string& key) override {
    // Kept per container, so the keys of a nested object don't overwrite the one its parent still
    // needs.
    _open.back().key = std::move(key);
    return true;
  }
  bool parse_error(size_t, const std::string&, const nlohmann::detail::exception& error) override {
    std::string_view reason = error.what();
    reason.remove_prefix(std::min(reason.find("] ") + 2, reason.size()));  // drops the library's error id
    throw core::Format(std::string(_document) + ": " + std::string(reason));
  }

 private:
  struct Container {
    Value value;
    std::string key;  // of the member being read
  };

  bool Open(Value container) {
    // Writer and the destruction of nested values recurse for each level, so this also bounds the
    // stack they need for a parsed document.
    if (_open.size() == DeepestNesting)
      throw core::Format(std::string(_document) + ": nested deeper than " + std::to_string(DeepestNesting));
    _open.push_back({std::move(container), {}});
    return true;
  }
  bool Close() {
    // Moved out before pop_back destroys the container. The value then goes into its parent like
    // any other.
    Value value = std::move(_open.back().value);
    _open.pop_back();
    return Put(std::move(value));
  }
  bool Put(Value value) {
    // Containers count too, when they close: [1,2] uses up three.
    if (_allowed == 0) throw std::length_error(std::string(_document) + ": too many values in JSON");
    --_allowed;
    // An open container is the sole owner of its node, so Add and Set change it in place without
    // copying.
    if (_open.empty())
      _root = std::move(value);
    else if (Container& into = _open.back(); into.value.IsArray())
      into.value.Add(std::move(value));
    else
      into.value.Set(into.key, std::move(value));
    return true;
  }

  std::string_view _document;
  size_t& _allowed;
  std::vector<Container> _open;
  Value _root;
};

// Writes the fewest digits that read back as the same number, and never in the form of an integer.
void WriteReal(std::string& out, double value) {
  // JSON has no numbers for infinity and NaN, so they are written as text.
  if (!std::isfinite(value)) return AppendText(out, ToText(value));
  const double size = std::abs(value);
  // 0.25 is written as 0.25, but 1e20 as 1e+20 instead of a long row of zeros.
  const bool plain = size == 0 || (size >= 1e-5 && size < 1e15);
  char digits[32];
  const auto end = std::to_chars(digits, digits + sizeof digits, value,
                                 plain ? std::chars_format::fixed : std::chars_format::scientific)
                       .ptr;
  out.append(digits, end);
  // 20.0 yields the digits 20. Without the suffix it would be read back as an Int, which differs
  // from a Real.
  if (std::find_if(digits, end, [](char c) { return c == '.' || c == 'e'; }) == end) out += ".0";
}

struct Writer {
  std::string out;
  int indent;

  void Break(int level) {
    if (indent == 0) return;
    out += '\n';
    out.append(level * indent, ' ');
  }

  template <class List, class WriteItem>
  void Container(char open, char close, const List& items, int level, WriteItem writeItem) {
    out += open;
    for (const auto& item : items) {
      // Compares addresses to recognise the first item, so `items` must be contiguous and iterated
      // by reference.
      if (&item != items.data()) out += ',';
      Break(level + 1);
      writeItem(item);
    }
    // Empty containers stay on one line, as [] or {}.
    if (!items.empty()) Break(level);
    out += close;
  }

  void Write(const Value& value, int level) {
    switch (value.GetKind()) {
      case Kind::Null: out += "null"; break;
      case Kind::Bool: out += value.Bool() ? "true" : "false"; break;
      case Kind::Int: out += std::to_string(value.Int()); break;
      case Kind::UInt: out += std::to_string(value.UInt()); break;
      case Kind::Real: WriteReal(out, value.Real()); break;
      case Kind::Text: AppendText(out, value.Text()); break;
      case Kind::Array:
        Container('[', ']', value.Items(), level, [&](const Value& item) { Write(item, level + 1); });
        break;
      case Kind::Object:
        Container('{', '}', value.Members(), level, [&](const Member& member) {
          AppendText(out, member.key);
          out += indent ? ": " : ":";
          Write(member.value, level + 1);
        });
        break;
    }
  }
};

}  // namespace

static Value Parse(std::string_view text, std::string_view document, size_t& allowed) {
  Builder builder(document, allowed);
  // The result can be ignored: parse_error throws instead of returning false.
  nlohmann::json::sax_parse(text, &builder);
  return builder.Take();
}

// What is left for this thread. Each Parse counts it down through a reference, so texts share one
// allowance until AllowValues sets a new one.
static thread_local size_t allowedValues = SIZE_MAX;
void AllowValues(size_t count) { allowedValues = count; }

Value Parse(std::string_view text, std::string_view document) { return Parse(text, document, allowedValues); }

Value ParseUnlimited(std::string_view text, std::string_view document) {
  // A counter of its own leaves the thread's allowance untouched.
  size_t allowed = SIZE_MAX;
  return Parse(text, document, allowed);
}

Value ParseFile(const std::filesystem::path& path) {
  std::ifstream file(path, std::ios::binary);
  std::ostringstream text;
  // An empty file fails here as well, because streaming no characters sets the failbit.
  if (!file || !(text << file.rdbuf())) throw core::InvalidOperation("Could not read " + path.string());
  return ParseUnlimited(text.view(), path.filename().string());
}

std::string Write(const Value& value, int indent) {
  Writer writer{{}, indent};
  writer.Write(value, 0);
  // A member isn't moved implicitly on return, so without std::move the whole text would be
  // copied.
  return std::move(writer.out);
}

std::string ToText(const Value& value) {
  switch (value.GetKind()) {
    case Kind::Null: return "";
    case Kind::Bool: return value.Bool() ? "True" : "False";
    case Kind::Real: return core::FormatNumber(value.Real());
    case Kind::Text: return value.Text();
    default: return Write(value);
  }
}

}  // namespace json
