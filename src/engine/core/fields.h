#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/json.h"

// One list of fields both reads and writes a record. It belongs in the record's .cpp, outside of namespaces;
// the record's header needs none of this:
//
//   FIELDS(shop::Prize, {"ItemId", &R::ItemId}, {"Kind", &R::Kind, json::Plain, "type"},
//          {"Note", &R::Note, json::Optional})
//
//   const auto prize = json::Read<shop::Prize>(value, json::Lenient, "prizes.json");
//   json::Write(json::From(prize));
//
// A field may be a number, text, enumeration, core::DateTime, core::Color ("#FFD9B0"), core::Gradient (its
// colours in a list), json::Value, another record, std::optional, a smart pointer, or any list or map of
// these. Numbers and booleans are also read from texts. A member that is missing keeps its initial value;
// null empties texts, lists, maps and pointers, and is an error for numbers. Errors are core::Errors that
// name the place: "prizes.json/More/0/Kind: PrizeKind has no member Coin".

namespace json {

enum Mark : uint8_t {
  Plain = 0,
  Optional = 1,  // may be missing in json::Complete reads; null counts as missing
  OmitNull = 2,  // not written when null
  Renamed = 4,   // only json::Complete uses the given key; other options use the name
};

enum class Naming : uint8_t { AsDeclared, LowerCamel, Snake };
std::string Rename(std::string_view name, Naming naming);

struct Options {
  bool ignoreCase = false;             // without an exact match, a key that differs in letter case will do
  bool complete = false;               // every member must be present
  Naming naming = Naming::AsDeclared;  // of fields without a key of their own
  bool enumNames = false;              // write enumerations by name; reading takes both
  bool omitNull = false;
  bool nullClears = false;  // reads null, or a list where none belongs, as 0, false, or an object's defaults
};
inline constexpr Options Strict{};
inline constexpr Options Lenient{.ignoreCase = true};
inline constexpr Options Complete{.ignoreCase = true, .complete = true};

// A reader's position in a document, for error messages.
class Place {
 public:
  Place(std::string_view document, const Options& options) : options(options), _name(document) {}
  Place(const Place& outer, std::string_view key) : options(outer.options), _outer(&outer), _name(key) {}
  Place(const Place& outer, size_t index) : options(outer.options), _outer(&outer), _index(index) {}

  std::string Path() const;
  template <class Error>
  [[noreturn]] void Fail(std::string_view reason) const {
    throw Error(Message(reason));
  }

  const Options& options;

 private:
  std::string Message(std::string_view reason) const;

  const Place* _outer = nullptr;
  std::string_view _name;
  size_t _index = 0;
};

// How values of one C++ type are read and written.
struct Type {
  void (*read)(const Type&, const Place&, const Value&, void* target);
  Value (*write)(const Type&, const Options&, const void* source);
  const void* fields = nullptr;
  size_t size = 0;
};

template <class T>
const Type& TypeOf();

// Reads a value from this place of a document into `target`. Members of `target` that the document lacks keep
// their values.
template <class T>
void ReadInto(const Place& place, const Value& value, T& target) {
  TypeOf<T>().read(TypeOf<T>(), place, value, &target);
}

template <class T>
T Read(const Value& value, const Options& options = Lenient, std::string_view document = {}) {
  T result{};
  ReadInto(Place(document, options), value, result);
  return result;
}

template <class T>
Value From(const T& record, const Options& options = Strict) {
  return TypeOf<T>().write(TypeOf<T>(), options, &record);
}

// Defined once for each basic type, and by FIELDS and JSON_TYPE for classes: the linker finds it.
template <class T>
const Type& Described();

struct Field {
  const char* name;  // null: the fields of a base class
  size_t offset;
  const Type& (*type)();
  uint8_t marks = Plain;
  const char* key = nullptr;
};

template <class Base>
struct BaseFields {};

template <class R>
struct FieldOf : Field {
  template <class C, class M>
  FieldOf(const char* name, M C::*member, int marks = Plain, const char* key = nullptr)
      : Field{name, Offset(&(Somewhere()->*member)), &TypeOf<M>, static_cast<uint8_t>(marks), key} {}
  template <class Base>
  FieldOf(BaseFields<Base>) : Field{nullptr, Offset(static_cast<Base*>(Somewhere())), &TypeOf<Base>} {}

 private:
  static R* Somewhere() { return reinterpret_cast<R*>(0x10000); }
  static size_t Offset(const volatile void* part) { return reinterpret_cast<uintptr_t>(part) - 0x10000; }
};

void ReadRecord(const Type&, const Place&, const Value&, void* target);
Value WriteRecord(const Type&, const Options&, const void* source);

#define FIELDS(T, ...)                                                                                  \
  template <>                                                                                           \
  const ::json::Type& json::Described<T>() {                                                            \
    using R = T;                                                                                        \
    static const ::json::FieldOf<R> fields[] = {__VA_ARGS__};                                           \
    static_assert(sizeof(fields[0]) == sizeof(::json::Field));                                          \
    static const ::json::Type type{::json::ReadRecord, ::json::WriteRecord, fields, std::size(fields)}; \
    return type;                                                                                        \
  }

// For a class that documents hold as something other than an object. Must stand outside of namespaces, too:
//   void ReadColor(const json::Place&, const json::Value&, Color&);  json::Value WriteColor(const Color&);
//   JSON_TYPE(Color, ReadColor, WriteColor)
#define JSON_TYPE(T, ReadIt, WriteIt)                                                                   \
  template <>                                                                                           \
  const ::json::Type& json::Described<T>() {                                                            \
    static const ::json::Type type{                                                                     \
        [](const ::json::Type&, const ::json::Place& place, const ::json::Value& value, void* target) { \
          ReadIt(place, value, *static_cast<T*>(target));                                               \
        },                                                                                              \
        [](const ::json::Type&, const ::json::Options&, const void* source) -> ::json::Value {          \
          return WriteIt(*static_cast<const T*>(source));                                               \
        }};                                                                                             \
    return type;                                                                                        \
  }

namespace detail {

int64_t ReadEnum(const core::EnumTable& table, const Place&, const Value&, int64_t lowest, int64_t highest);
Value WriteEnum(const core::EnumTable& table, const Options&, int64_t value);

template <class E>
struct EnumType {
  static_assert(core::NamedEnum<E>, "declare the enumeration with ENUM, and include its header here");
  using Limits = std::numeric_limits<std::underlying_type_t<E>>;
  static constexpr int64_t Highest = std::in_range<int64_t>(Limits::max()) ? Limits::max() : INT64_MAX;

  static void Read(const Type&, const Place& place, const Value& value, void* target) {
    *static_cast<E*>(target) = static_cast<E>(ReadEnum(TableOf(E()), place, value, Limits::min(), Highest));
  }
  static Value Write(const Type&, const Options& options, const void* source) {
    return WriteEnum(TableOf(E()), options, static_cast<int64_t>(*static_cast<const E*>(source)));
  }
};

std::span<const Value> ItemsOf(const Place&, const Value&);  // empty for null
std::span<const Member> MembersOf(const Place&, const Value&);

template <class List>
struct ListType {
  using Item = typename List::value_type;

  static void Read(const Type&, const Place& place, const Value& value, void* target) {
    const auto items = ItemsOf(place, value);
    size_t index = 0;
    if constexpr (requires(List list) {
                    { *list.begin() } -> std::same_as<Item&>;
                  }) {
      List list(items.size());  // growing a list of records would cost much more compile time
      for (Item& item : list) {
        ReadInto(Place(place, index), items[index], item);
        ++index;
      }
      static_cast<List*>(target)->swap(list);
    } else {  // sets, and the list of booleans
      List list;
      for (const Value& value : items) {
        Item item{};
        ReadInto(Place(place, index++), value, item);
        list.insert(list.end(), std::move(item));
      }
      static_cast<List*>(target)->swap(list);
    }
  }
  static Value Write(const Type&, const Options& options, const void* source) {
    Value array = Array();
    for (const typename List::value_type& item : *static_cast<const List*>(source))
      array.Add(From(item, options));
    return array;
  }
};

template <class Map>
struct MapType {
  static void Read(const Type&, const Place& place, const Value& value, void* target) {
    Map map;
    for (const Member& member : MembersOf(place, value)) {
      const Place inside(place, member.key);
      if constexpr (std::is_same_v<typename Map::key_type, std::string>) {
        ReadInto(inside, member.value, map[member.key]);
      } else {
        typename Map::key_type key{};
        ReadInto(inside, Value(member.key), key);
        ReadInto(inside, member.value, map[key]);
      }
    }
    *static_cast<Map*>(target) = std::move(map);
  }
  static Value Write(const Type&, const Options& options, const void* source) {
    Value object = Object();
    for (const auto& [key, item] : *static_cast<const Map*>(source))
      if constexpr (std::is_same_v<typename Map::key_type, std::string>)
        object.Set(key, From(item, options));
      else
        object.Set(ToText(From(key, {.enumNames = true})), From(item, options));
    return object;
  }
};

// Optional values and owning pointers.
template <class Holder, class Item>
struct HolderType {
  static void Read(const Type&, const Place& place, const Value& value, void* target) {
    Holder& holder = *static_cast<Holder*>(target);
    holder = {};
    if (value.IsNull()) return;
    if constexpr (requires { holder.has_value(); }) {
      Item item{};
      ReadInto(place, value, item);
      holder = std::move(item);
    } else {
      auto item = std::make_unique<Item>();
      ReadInto(place, value, *item);
      holder = std::move(item);
    }
  }
  static Value Write(const Type&, const Options& options, const void* source) {
    const Holder& holder = *static_cast<const Holder*>(source);
    return holder ? From<Item>(*holder, options) : Value();
  }
};

}  // namespace detail

template <class T>
const Type& TypeOf() {
  const auto make = []<class Functions>(Functions) -> const Type& {
    static constexpr Type type{Functions::Read, Functions::Write};
    return type;
  };
  if constexpr (std::is_enum_v<T>)
    return make(detail::EnumType<T>());
  else if constexpr (requires { typename T::mapped_type; })
    return make(detail::MapType<T>());
  else if constexpr (requires { typename T::element_type; })
    return make(detail::HolderType<T, std::remove_const_t<typename T::element_type>>());
  else if constexpr (requires(T t) { t.has_value(); })
    return make(detail::HolderType<T, typename T::value_type>());
  else if constexpr (!std::is_same_v<T, std::string> && requires(T t) { t.insert(t.end(), *t.begin()); })
    return make(detail::ListType<T>());
  else
    return Described<T>();
}

}  // namespace json
