#include "engine/core/fields.h"

#include "engine/core/date_time.h"
#include "engine/core/gradient.h"
#include "engine/core/text.h"
#include "engine/core/unknown_members.h"
#include "engine/core/vector.h"

namespace json {

namespace {

char Lower(char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; }
bool IsUpper(char c) { return c >= 'A' && c <= 'Z'; }

[[noreturn]] void FailCast(const Place& place, const Value& value, std::string_view wanted) {
  place.Fail<core::InvalidCast>(std::string(Name(value.GetKind())) + " in place of " + std::string(wanted));
}

bool Clears(const Place& place, const Value& value) {
  return place.options.nullClears && (value.IsNull() || value.IsArray());
}

[[noreturn]] void FailFormat(const Place& place, const Value& value, std::string_view wanted) {
  place.Fail<core::Format>("\"" + value.Text() + "\" is no " + std::string(wanted));
}

[[noreturn]] void FailRange(const Place& place, const Value& value) {
  place.Fail<core::Overflow>(ToText(value) + " is out of range");
}

template <class T>
T IntegerFromText(const Place& place, const Value& value) {
  std::string_view text = core::Trim(value.Text());
  if (text.starts_with('+') && text.size() > 1 && text[1] != '-') text.remove_prefix(1);
  T number = 0;
  if constexpr (std::is_unsigned_v<T>)
    if (text.starts_with('-')) {
      if (IntegerFromText<int64_t>(place, value) != 0) FailRange(place, value);
      return 0;
    }
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (end != text.data() + text.size() || error == std::errc::invalid_argument)
    FailFormat(place, value, "integer");
  if (error == std::errc::result_out_of_range) FailRange(place, value);
  return number;
}

template <class T>
void Read(const Type&, const Place& place, const Value& value, void* target) {
  T& number = *static_cast<T*>(target);
  const auto store = [&](auto wide) {
    if (!std::in_range<T>(wide)) FailRange(place, value);
    number = static_cast<T>(wide);
  };
  switch (value.GetKind()) {
    case Kind::Bool: number = value.Bool(); break;
    case Kind::Int: store(value.Int()); break;
    case Kind::UInt: store(value.UInt()); break;
    case Kind::Real: {
      const double whole = std::nearbyint(value.Real());  // halves go to the even neighbour
      if (whole >= -0x1p63 && whole < 0x1p63)
        store(static_cast<int64_t>(whole));
      else if (whole >= 0 && whole < 0x1p64)
        store(static_cast<uint64_t>(whole));
      else
        FailRange(place, value);
      break;
    }
    case Kind::Text: number = IntegerFromText<T>(place, value); break;
    default:
      if (!Clears(place, value)) FailCast(place, value, "integer");
      number = 0;
  }
}

double RealFromText(const Place& place, const Value& value) {
  // Thousands may be separated by commas.
  std::string text(core::Trim(value.Text()));
  const size_t whole = std::min(text.find_first_of(".eE"), text.size());
  if (!text.starts_with(','))
    text.erase(std::remove(text.begin(), text.begin() + whole, ','), text.begin() + whole);
  if (text.starts_with('+') && !text.starts_with("+-")) text.erase(0, 1);
  double number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (end != text.data() + text.size() || error == std::errc::invalid_argument)
    FailFormat(place, value, "number");
  if (error == std::errc::result_out_of_range) FailRange(place, value);
  return number;
}

double ReadReal(const Place& place, const Value& value) {
  if (value.IsNumber()) return value.Real();
  if (value.IsText()) return RealFromText(place, value);
  if (value.IsBool()) return value.Bool();
  if (Clears(place, value)) return 0;
  FailCast(place, value, "number");
}

template <>
void Read<double>(const Type&, const Place& place, const Value& value, void* target) {
  *static_cast<double*>(target) = ReadReal(place, value);
}

template <>
void Read<float>(const Type&, const Place& place, const Value& value, void* target) {
  *static_cast<float*>(target) = static_cast<float>(ReadReal(place, value));
}

template <>
void Read<bool>(const Type&, const Place& place, const Value& value, void* target) {
  bool& result = *static_cast<bool*>(target);
  if (value.IsBool()) {
    result = value.Bool();
  } else if (value.IsNumber()) {
    result = value.Real() != 0;
  } else if (value.IsText()) {
    const std::string_view text = core::Trim(value.Text());
    result = core::EqualsIgnoringCase(text, "true");
    if (!result && !core::EqualsIgnoringCase(text, "false")) FailFormat(place, value, "boolean");
  } else if (Clears(place, value)) {
    result = false;
  } else {
    FailCast(place, value, "boolean");
  }
}

template <>
void Read<std::string>(const Type&, const Place& place, const Value& value, void* target) {
  if (value.IsObject() || (value.IsArray() && !Clears(place, value))) FailCast(place, value, "text");
  *static_cast<std::string*>(target) = value.IsArray() ? "" : ToText(value);
}

template <>
void Read<Value>(const Type&, const Place&, const Value& value, void* target) {
  *static_cast<Value*>(target) = value;
}

template <>
void Read<core::DateTime>(const Type&, const Place& place, const Value& value, void* target) {
  if (!value.IsText()) FailCast(place, value, "date");
  const auto date = core::DateTime::Parse(value.Text());
  if (!date) FailFormat(place, value, "date");
  *static_cast<core::DateTime*>(target) = *date;
}

template <>
void Read<core::Color>(const Type&, const Place& place, const Value& value, void* target) {
  const auto color = value.IsText() ? core::Color::ParseHex(value.Text()) : std::nullopt;
  if (!color) FailFormat(place, value, "colour");
  *static_cast<core::Color*>(target) = *color;
}

template <>
void Read<core::Gradient>(const Type&, const Place& place, const Value& value, void* target) {
  std::vector<core::Color> colors;
  ReadInto(place, value, colors);
  *static_cast<core::Gradient*>(target) = core::Gradient::EvenlySpaced(colors);
}

template <class T>
Value Write(const Type&, const Options&, const void* source) {
  return *static_cast<const T*>(source);
}

template <>
Value Write<core::Color>(const Type&, const Options&, const void* source) {
  return "#" + static_cast<const core::Color*>(source)->Hex();
}

template <>
Value Write<core::Gradient>(const Type&, const Options& options, const void* source) {
  std::vector<core::Color> colors;
  for (const auto& key : static_cast<const core::Gradient*>(source)->Colors()) colors.push_back(key.color);
  return From(colors, options);
}

template <>
Value Write<core::DateTime>(const Type&, const Options&, const void* source) {
  const auto& date = *static_cast<const core::DateTime*>(source);
  return date.Format(date.ticks % 10'000'000 ? "O" : "yyyy-MM-ddTHH:mm:ssK");
}

}  // namespace

#define BASIC(T)                                   \
  template <>                                      \
  const Type& Described<T>() {                     \
    static constexpr Type type{Read<T>, Write<T>}; \
    return type;                                   \
  }
BASIC(bool)
BASIC(int8_t)
BASIC(uint8_t)
BASIC(int16_t)
BASIC(uint16_t)
BASIC(int32_t)
BASIC(uint32_t)
BASIC(int64_t)
BASIC(uint64_t)
BASIC(float)
BASIC(double)
BASIC(std::string)
BASIC(Value)
BASIC(core::DateTime)
BASIC(core::Color)
BASIC(core::Gradient)
#undef BASIC

std::string Rename(std::string_view name, Naming naming) {
  std::string renamed(name);
  if (naming == Naming::LowerCamel) {
    // A leading run of capitals is one word: URLValue gives urlValue, ID gives id.
    for (size_t i = 0; i < name.size() && IsUpper(name[i]); ++i)
      if (i == 0 || i + 1 == name.size() || IsUpper(name[i + 1])) renamed[i] = Lower(name[i]);
  } else if (naming == Naming::Snake) {
    renamed.clear();
    for (const char c : name) {
      if (IsUpper(c) && !renamed.empty()) renamed += '_';
      renamed += Lower(c);
    }
  }
  return renamed;
}

std::string Place::Path() const {
  if (!_outer) return std::string(_name);
  const std::string outer = _outer->Path();
  return outer + (outer.empty() ? "" : "/") + (_name.data() ? std::string(_name) : std::to_string(_index));
}

std::string Place::Message(std::string_view reason) const {
  const std::string path = Path();
  return path + (path.empty() ? "" : ": ") + std::string(reason);
}

namespace {

// Returns a field's key. If a naming rule has to make it, `renamed` holds its text.
std::string_view KeyOf(const Field& field, const Options& options, std::string& renamed) {
  if (field.key && (options.complete || !(field.marks & Renamed))) return field.key;
  if (options.naming == Naming::AsDeclared) return field.name;
  return renamed = Rename(field.name, options.naming);
}

const Value* FindMember(const Value& object, std::string_view key, const Options& options) {
  if (const Value* value = object.Find(key)) return value;
  if (options.ignoreCase)
    for (const Member& member : object.Members())
      if (core::EqualsIgnoringCase(member.key, key)) return &member.value;
  return nullptr;
}

std::span<const Field> FieldsOf(const Type& type) {
  return {static_cast<const Field*>(type.fields), type.size};
}

bool Takes(const Type& type, const Options& options, std::string_view key) {
  return std::ranges::any_of(FieldsOf(type), [&](const Field& field) {
    if (!field.name) return Takes(field.type(), options, key);
    std::string renamed;
    const std::string_view own = KeyOf(field, options, renamed);
    return options.ignoreCase ? core::EqualsIgnoringCase(own, key) : own == key;
  });
}

thread_local UnknownMembers* watcher = nullptr;

}  // namespace

UnknownMembers::UnknownMembers() : _outer(std::exchange(watcher, this)) {}
UnknownMembers::~UnknownMembers() { watcher = _outer; }

static void ReadFields(const Type& type, const Place& place, const Value& value, void* target) {
  for (const Field& field : FieldsOf(type)) {
    void* part = static_cast<char*>(target) + field.offset;
    const Type& partType = field.type();
    if (!field.name) {
      ReadFields(partType, place, value, part);
      continue;
    }
    std::string renamed;
    const std::string_view key = KeyOf(field, place.options, renamed);
    const Value* member = FindMember(value, key, place.options);
    if (field.marks & Optional && (!member || member->IsNull())) continue;
    if (member)
      partType.read(partType, Place(place, key), *member, part);
    else if (place.options.complete)
      place.Fail<core::Format>("no member " + std::string(key));
  }
}

void ReadRecord(const Type& type, const Place& place, const Value& value, void* target) {
  if (value.IsNull() || Clears(place, value)) return;
  if (!value.IsObject()) FailCast(place, value, "object");
  if (watcher)
    for (const Member& member : value.Members())
      if (!Takes(type, place.options, member.key)) watcher->places.push_back(Place(place, member.key).Path());
  ReadFields(type, place, value, target);
}

Value WriteRecord(const Type& type, const Options& options, const void* source) {
  Value object = Object();
  std::string renamed;
  for (const Field& field : FieldsOf(type)) {
    const Type& partType = field.type();
    const Value part = partType.write(partType, options, static_cast<const char*>(source) + field.offset);
    if (!field.name)
      for (const Member& member : part.Members()) object.Set(member.key, member.value);
    else if (!part.IsNull() || !(options.omitNull || field.marks & OmitNull))
      object.Set(KeyOf(field, options, renamed), part);
  }
  return object;
}

std::span<const Value> detail::ItemsOf(const Place& place, const Value& value) {
  if (value.IsNull()) return {};
  if (!value.IsArray()) FailCast(place, value, "array");
  return value.Items();
}

std::span<const Member> detail::MembersOf(const Place& place, const Value& value) {
  if (value.IsNull()) return {};
  if (!value.IsObject()) FailCast(place, value, "object");
  return value.Members();
}

int64_t detail::ReadEnum(const core::EnumTable& table, const Place& place, const Value& value, int64_t lowest,
                         int64_t highest) {
  if (value.IsText()) {
    const std::string_view text = core::Trim(value.Text());
    if (const auto known = table.ParseIgnoringCase(text)) return *known;
    if (text.find_first_not_of("+-0123456789") != std::string_view::npos || text.empty())
      FailFormat(place, value, "member of the enumeration");
  } else if (!value.IsNumber()) {
    FailCast(place, value, "enumeration");
  }
  int64_t number = 0;
  ReadInto(place, value, number);
  if (number < lowest || number > highest) FailRange(place, value);
  return number;
}

Value detail::WriteEnum(const core::EnumTable& table, const Options& options, int64_t value) {
  const std::string_view name = options.enumNames ? table.Name(value) : "";
  if (name.empty()) return value;
  return options.naming == Naming::LowerCamel ? Rename(name, Naming::LowerCamel) : std::string(name);
}

}  // namespace json

FIELDS(core::Vector2, {"x", &R::x}, {"y", &R::y})
FIELDS(core::Vector3, {"x", &R::x}, {"y", &R::y}, {"z", &R::z})
