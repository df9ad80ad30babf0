/*
 * Turns a JSON record into a binary file and back. Writing goes breadth first: the root is queued,
 * and whatever is taken from the queue writes plain values and texts in place but leaves only a
 * reference for nested records and containers, which join the queue under a new id. Reading takes
 * two passes, as references point forward: first the records are stored by id, then the tree is
 * built from the root, and lists and maps are folded back into JSON arrays and objects. Both
 * directions rely on the same order of fields within a record.
 */
#include "foundation/json/binary_records.h"

#include <deque>

#include "engine/core/date_time.h"

namespace foundation {

namespace {

// The kinds of records, of members and of plain values that our files use.
enum RecordKind : uint8_t {
  kHeaderRecord = 0,
  kSystemClassRecord = 4,
  kClassRecord = 5,
  kTextRecord = 6,
  kArrayRecord = 7,
  kReferenceRecord = 9,
  kNullRecord = 10,
  kEndRecord = 11,
  kLibraryRecord = 12,
  kTextsRecord = 17
};
enum MemberKind : uint8_t { kPlain = 0, kText = 1, kSystemObject = 3, kObject = 4, kTexts = 6 };
enum PlainKind : uint8_t { kBoolean = 1, kInt32 = 8, kDateTime = 13 };

constexpr std::string_view kListClass = "System.Collections.Generic.List`1",
                           kMapClass = "System.Collections.Generic.Dictionary`2",
                           kPairClass = "System.Collections.Generic.KeyValuePair`2",
                           kComparerClass = "System.Collections.Generic.GenericEqualityComparer`1",
                           kSystemLibrary =
                               "mscorlib, Version=4.0.0.0, Culture=neutral, PublicKeyToken=b77a5c561934e089";

// Good for one record only, since Write moves the text out and the ids go on counting. Classes and
// libraries are held as pointers and views, so the BinaryClass and what it refers to must outlive
// the call.
class RecordWriter {
 public:
  std::string Write(const json::Value& record, const BinaryClass& type) {
    Byte(kHeaderRecord);
    // The root is queued first and so gets id 1. Of the -1 only the low four bytes are written, FF
    // FF FF FF.
    for (const int32_t number : {Refer(record, &type, &RecordWriter::WriteObject), -1, 1, 0}) Int(number);
    // Writing an object may append others. For {"Queue": [a]}, a list of records from the root's
    // own library, the root is 1, the library 2, the list 3, its array 4 and a 5.
    for (; !_waiting.empty(); _waiting.pop_front()) {
      const Waiting next = _waiting.front();
      // Libraries are records of their own, so they can't be written once the object's record has
      // begun. WriteClass and WriteType then look up their ids with at(), which throws for an
      // unknown library.
      if (next.of) Declare(*next.of);
      (this->*next.write)(next);
    }
    Byte(kEndRecord);
    return std::move(_file);
  }

 private:
  // An object that is still to be written, because something before it refers to it.
  struct Waiting {
    int32_t id;
    json::Value value;
    const BinaryClass* of;
    void (RecordWriter::*write)(const Waiting&);
  };
  struct MemberType {
    MemberKind kind = kText;
    PlainKind plain = {};
    std::string name = {};            // of its class
    const BinaryClass* of = nullptr;  // the class of the member or its elements
    void (RecordWriter::*write)(const Waiting&) = nullptr;
  };
  struct Member {
    std::string_view name;
    MemberType type;
    json::Value value;
  };

  void Byte(uint8_t value) { _file += char(value); }
  // The lowest byte comes first: 258 becomes 02 01 00 00. Negative numbers are widened with their
  // sign, so their low bytes stay right.
  void Int(uint64_t value, int bytes = 4) {
    for (int i = 0; i < bytes; ++i) Byte(uint8_t(value >> 8 * i));
  }
  // The length goes first, seven bits at a time from the lowest, with the high bit set while more
  // follow: 300 becomes AC 02.
  void Text(std::string_view text) {
    size_t size = text.size();
    for (; size >= 0x80; size >>= 7) Byte(uint8_t(size | 0x80));
    Byte(uint8_t(size));
    _file += text;
  }

  // The id is given out now, so that the reference can be written before its object. The write
  // function is stored too, because one JSON value may be written in several shapes: a list's
  // value first as the list, then as its array.
  int32_t Refer(const json::Value& value, const BinaryClass* of,
                void (RecordWriter::*write)(const Waiting&)) {
    _waiting.push_back({++_lastId, value, of, write});
    return _lastId;
  }

  // Writes the libraries that the next record refers to.
  void Declare(const BinaryClass& type) {
    const auto declare = [this](std::string_view library) {
      if (_libraries.contains(library)) return;
      _libraries[library] = ++_lastId;
      Byte(kLibraryRecord);
      Int(_lastId);
      Text(library);
    };
    declare(type.library);
    for (const BinaryClass::Member& member : type.members)
      if (member.of) declare(member.of->library);
  }

  // Returns a generic type's name, such as "List`1[[Item, Library]]". A null type stands for strings.
  static std::string Generic(std::string_view name, std::initializer_list<const BinaryClass*> types) {
    std::string result(name);
    // The separator is '[' before the first type and ',' from then on, so {nullptr, &kAction}
    // gives "[[System.String, ...],[Journeys.Action, Journeys]]" after the name.
    for (char separator = '['; const BinaryClass* type : types) {
      result += std::exchange(separator, ',');
      result += '[' + std::string(type ? type->name : "System.String") + ", " +
                std::string(type ? type->library : kSystemLibrary) + ']';
    }
    return result + ']';
  }

  // For containers, the class is that of the elements. Without a class a record counts as a text,
  // and an array gets the kind for texts, which needs no type name.
  static MemberType TypeOf(BinaryClass::Form form, const BinaryClass* of) {
    switch (form) {
      case BinaryClass::Date: return {kPlain, kDateTime};
      case BinaryClass::List:
        return {kSystemObject, {}, Generic(kListClass, {of}), of, &RecordWriter::WriteList};
      case BinaryClass::Map:
        return {kSystemObject, {}, Generic(kMapClass, {nullptr, of}), of, &RecordWriter::WriteMap};
      case BinaryClass::Array:
        if (!of) return {kTexts, {}, {}, nullptr, &RecordWriter::WriteArray};
        return {kObject, {}, std::string(of->name) + "[]", of, &RecordWriter::WriteArray};
      case BinaryClass::Record: break;
    }
    if (!of) return {};
    return {kObject, {}, std::string(of->name), of, &RecordWriter::WriteObject};
  }
  // Picks the kind for a member without a description. Null counts as a text because plain kinds
  // have no way to mark a missing value. Fractions, integers beyond 32 bits and undescribed arrays
  // or objects throw.
  static MemberType TypeOf(const json::Value& value) {
    if (value.IsBool()) return {kPlain, kBoolean};
    if (value.IsNull() || value.IsText()) return {};
    if (value.GetKind() == json::Kind::Int && std::in_range<int32_t>(value.Int())) return {kPlain, kInt32};
    throw core::Argument("binary records have no place for " + json::Write(value));
  }

  // Writes what has to follow the kind byte; for texts and arrays of texts that is nothing.
  // ReadType must consume the same bytes.
  void WriteType(const MemberType& type) {
    if (type.kind == kPlain) return Byte(type.plain);
    if (type.kind == kSystemObject || type.kind == kObject) Text(type.name);
    if (type.kind == kObject) Int(_libraries.at(type.of->library));
  }

  void WriteValue(const json::Value& value, const MemberType& type) {
    if (type.kind == kPlain) {
      if (type.plain == kInt32) return Int(value.Int());
      if (type.plain == kBoolean) return Byte(value.Bool());
      auto date = json::Read<core::DateTime>(value);
      if (date.kind == core::DateTime::Kind::Utc) date = date.ToLocal();
      // The ticks fill the low 62 bits and the kind the top two; ReadPlain takes them apart again.
      return Int(uint64_t(date.ticks) | uint64_t(date.kind) << 62, 8);
    }
    // Null must be caught before Refer, so that no null member or element is queued for a function
    // that expects members or items.
    if (value.IsNull()) return Byte(kNullRecord);
    if (type.kind == kText) {
      Byte(kTextRecord);
      Int(++_lastId);
      return Text(value.Text());
    }
    Byte(kReferenceRecord);
    Int(Refer(value, type.of, type.write));
  }

  // Names, kinds and type details are separate runs over all members, then comes the library id
  // and only then the values; ReadClass expects this order. A null class of our own means a system
  // class, whose record has no library id.
  void WriteClass(int32_t id, std::string_view name, const BinaryClass* own,
                  std::span<const Member> members) {
    Byte(own ? kClassRecord : kSystemClassRecord);
    Int(id);
    Text(name);
    Int(members.size());
    for (const Member& member : members) Text(member.name);
    for (const Member& member : members) Byte(member.type.kind);
    for (const Member& member : members) WriteType(member.type);
    if (own) Int(_libraries.at(own->library));
    for (const Member& member : members) WriteValue(member.value, member.type);
  }

  void WriteObject(const Waiting& object) {
    std::vector<Member> members;
    for (const auto& [name, value] : object.value.Members()) {
      // Members keep the order of the JSON object, not that of the description. An undescribed one
      // is typed by its value, so the same field is a text when null and a number otherwise.
      const auto declared = std::ranges::find(object.of->members, name, &BinaryClass::Member::name);
      const bool isPlain = declared == object.of->members.end();
      members.push_back({name, isPlain ? TypeOf(value) : TypeOf(declared->form, declared->of), value});
    }
    WriteClass(object.id, object.of->name, object.of, members);
  }

  void BeginArray(int32_t id, size_t size, const MemberType& type) {
    Byte(kArrayRecord);
    Int(id);
    Byte(0);  // a plain array with one dimension
    Int(1);
    Int(size);
    Byte(type.kind);
    WriteType(type);
  }
  // Arrays of texts have a shorter record without an element type, and their items stand in place.
  // Arrays of records hold references or nulls.
  void WriteArray(const Waiting& array) {
    const MemberType type = TypeOf(BinaryClass::Record, array.of);
    if (array.of) {
      BeginArray(array.id, array.value.Size(), type);
    } else {
      Byte(kTextsRecord);
      Int(array.id);
      Int(array.value.Size());
    }
    for (const json::Value& item : array.value.Items()) WriteValue(item, type);
  }

  // The same JSON array serves twice: here for its size, then queued again as the items, for
  // WriteArray.
  void WriteList(const Waiting& list) {
    const Member members[] = {{"_items", TypeOf(BinaryClass::Array, list.of), list.value},
                              {"_size", {kPlain, kInt32}, list.value.Size()},
                              {"_version", {kPlain, kInt32}, 0}};
    WriteClass(list.id, Generic(kListClass, {list.of}), nullptr, members);
  }

  void WriteMap(const Waiting& map) {
    const MemberType comparer{
        kSystemObject, {}, Generic(kComparerClass, {nullptr}), nullptr, &RecordWriter::WriteComparer};
    const MemberType pairs{
        kSystemObject, {}, Generic(kPairClass, {nullptr, map.of}) + "[]", map.of, &RecordWriter::WritePairs};
    // The comparer's value is true only because null would be written as a null record;
    // WriteComparer never looks at it.
    const Member members[] = {{"Version", {kPlain, kInt32}, 0},
                              {"Comparer", comparer, true},
                              {"HashSize", {kPlain, kInt32}, map.value.Size()},
                              {"KeyValuePairs", pairs, map.value}};
    WriteClass(map.id, Generic(kMapClass, {nullptr, map.of}), nullptr, members);
  }
  void WriteComparer(const Waiting& comparer) {
    WriteClass(comparer.id, Generic(kComparerClass, {nullptr}), nullptr, {});
  }
  // Pairs stand in the array as whole records instead of references, so they get their ids here.
  // Records among their values are still queued.
  void WritePairs(const Waiting& map) {
    const std::string name = Generic(kPairClass, {nullptr, map.of});
    BeginArray(map.id, map.value.Size(), {kSystemObject, {}, name});
    for (const auto& [key, value] : map.value.Members()) {
      const Member members[] = {{"key", {}, key}, {"value", TypeOf(BinaryClass::Record, map.of), value}};
      WriteClass(++_lastId, name, nullptr, members);
    }
  }

  std::string _file;
  // Objects, texts, pairs and libraries share this counter, so their ids never collide.
  int32_t _lastId = 0;
  std::deque<Waiting> _waiting;
  std::map<std::string_view, int32_t> _libraries;
};

class RecordReader {
 public:
  explicit RecordReader(std::string_view file) : _rest(file) {}

  json::Value Read(const BinaryClass& type) {
    if (Byte() != kHeaderRecord) Fail();
    const int32_t root = Int();
    Bytes(12);
    // Reading past the end throws, so a file without an end record fails instead of looping
    // forever.
    while (ReadRecord() != kEndRecord) {
    }
    const auto object = _objects.find(root);
    if (object == _objects.end()) Fail();
    return object->second.name == type.name ? Build(root, 0) : json::Value();
  }

 private:
  // Limits the recursion both for inline records and in Build. There, a list of records uses three
  // levels: the list, its array and the element.
  static constexpr int kDeepest = 50;

  // A reference of 0 means none, which leaves the value in force.
  struct Part {
    std::string name;  // none in arrays
    json::Value value;
    int32_t reference = 0;  // to another object, in place of the value
  };
  struct Object {
    std::string name;  // of the class; empty for arrays
    std::vector<Part> parts;
  };
  struct MemberType {
    uint8_t kind, plain;
  };

  [[noreturn]] static void Fail() { throw core::Format("this is no binary record, or a damaged one"); }

  // Every read passes through here, so this check keeps them all within the file. The view points
  // into the file's text and copies nothing.
  std::string_view Bytes(size_t count) {
    if (count > _rest.size()) Fail();
    const std::string_view bytes = _rest.substr(0, count);
    _rest.remove_prefix(count);
    return bytes;
  }
  uint8_t Byte() { return uint8_t(Bytes(1)[0]); }
  uint64_t Number(size_t bytes) {
    uint64_t value = 0;
    // Where char is signed, a byte such as FF would be widened with its sign and set all higher
    // bits; the cast to uint8_t prevents that.
    for (int shift = 0; const char byte : Bytes(bytes)) value |= uint64_t(uint8_t(byte)) << 8 * shift++;
    return value;
  }
  int32_t Int() { return int32_t(Number(4)); }
  std::string Text() {
    size_t size = 0;
    for (int shift = 0;; shift += 7) {
      const uint8_t byte = Byte();
      size |= size_t(byte & 0x7F) << shift;
      if (byte < 0x80) return std::string(Bytes(size));
      // A length has at most five bytes, so a fifth that announces another is refused.
      if (shift == 28) Fail();
    }
  }

  uint8_t ReadRecord() {
    const uint8_t kind = Byte();
    switch (kind) {
      case kLibraryRecord: Int(), Text(); break;
      case kClassRecord:
      case kSystemClassRecord: ReadClass(kind); break;
      case kArrayRecord: {
        // Id and size are read in statements of their own, because C++ doesn't fix the order in
        // which arguments are evaluated.
        const int32_t id = Int();
        Bytes(5);
        const int32_t size = Int();
        ReadArray(id, size, ReadType(Byte()));
        break;
      }
      case kTextsRecord: {
        const int32_t id = Int();
        ReadArray(id, Int(), {kText, 0});
        break;
      }
      case kEndRecord: break;
      default: Fail();
    }
    return kind;
  }

  MemberType ReadType(uint8_t kind) {
    MemberType type{kind, 0};
    if (kind == kPlain) type.plain = Byte();
    if (kind == kSystemObject || kind == kObject) Text();
    if (kind == kObject) Int();
    return type;
  }

  int32_t ReadClass(uint8_t kind) {
    const int32_t id = Int();
    Object object{Text(), {}};
    // Each name takes at least one byte, so a false count runs into the end of the file before
    // much memory is used. A negative count gives no members.
    for (int32_t count = Int(); count > 0; --count) object.parts.push_back({Text(), {}});
    const std::string_view kinds = Bytes(object.parts.size());
    std::vector<MemberType> types;
    for (const char member : kinds) types.push_back(ReadType(uint8_t(member)));
    if (kind == kClassRecord) Int();
    for (size_t i = 0; i < types.size(); ++i) ReadValue(object.parts[i], types[i]);
    _objects[id] = std::move(object);
    return id;
  }

  void ReadArray(int32_t id, int32_t size, MemberType type) {
    Object array;
    for (; size > 0; --size) ReadValue(array.parts.emplace_back(), type);
    _objects[id] = std::move(array);
  }

  // Plain values follow without a record byte, all others begin with one. An inline class is
  // stored under its id like any other object, and the part refers to it.
  void ReadValue(Part& part, MemberType type) {
    if (type.kind == kPlain) {
      part.value = ReadPlain(type.plain);
      return;
    }
    switch (const uint8_t kind = Byte()) {
      case kNullRecord: break;
      case kTextRecord:
        Int();
        part.value = Text();
        break;
      case kReferenceRecord: part.reference = Int(); break;
      case kSystemClassRecord:
        if (++_nesting > kDeepest) Fail();
        part.reference = ReadClass(kind);
        --_nesting;
        break;
      default: Fail();
    }
  }
  json::Value ReadPlain(uint8_t kind) {
    if (kind == kInt32) return Int();
    if (kind == kBoolean) return Byte() != 0;
    if (kind != kDateTime) Fail();
    const uint64_t stored = Number(8);
    // Shifting the unsigned number left and back right clears the two bits of the kind.
    const core::DateTime date{int64_t(stored << 2 >> 2), core::DateTime::Kind(stored >> 62)};
    if (date > core::DateTime::Max || date.kind > core::DateTime::Kind::Local) Fail();
    return json::From(date);
  }

  // Our files are trees. An object with two references might contain itself, so it is refused.
  json::Value Build(int32_t id, int depth) {
    // Taking the node out of the map is what makes a second reference find nothing and fail.
    const auto node = _objects.extract(id);
    if (!node || depth > kDeepest) Fail();
    Object& object = node.mapped();
    json::Value result = object.name.empty() ? json::Array() : json::Object();
    for (Part& part : object.parts) {
      if (part.reference) part.value = Build(part.reference, depth + 1);
      if (object.name.empty())
        result.Add(std::move(part.value));
      else
        result.Set(part.name, std::move(part.value));
    }
    // Names of generic classes go on with their type arguments, so only the beginning is compared.
    if (object.name.starts_with(kListClass)) return result.At("_items");
    if (!object.name.starts_with(kMapClass)) return result;
    json::Value map = json::Object();
    const json::Value pairs = result.At("KeyValuePairs");
    for (const json::Value& pair : pairs.Items()) map.Set(pair.At("key").Text(), pair.At("value"));
    return map;
  }

  std::string_view _rest;
  int _nesting = 0;
  std::map<int32_t, Object> _objects;
};

}  // namespace

std::string WriteBinaryRecord(const json::Value& record, const BinaryClass& type) {
  return RecordWriter().Write(record, type);
}

json::Value ReadBinaryRecord(std::string_view file, const BinaryClass& type) {
  return RecordReader(file).Read(type);
}

}  // namespace foundation
