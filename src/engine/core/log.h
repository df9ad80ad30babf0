#pragma once

// Structured log: one JSON line per event, holding the raw template and its values by name.
//
//   logging::Error("Could not load {file}: {reason}", {path, error.what()});
//   // Everything that this thread logs until the end of the block carries the match:
//   logging::Scope scope(matchEnricher);

namespace logging {

enum class Level : uint8_t { Verbose, Debug, Information, Warning, Error, Fatal };
std::string_view Name(Level level);

// A value bound to a template's hole. Texts and lists aren't copied: they must outlive the Value.
class Value {
 public:
  Value(std::nullptr_t) : _kind(Kind::Null) {}
  Value(bool value) : _kind(Kind::Bool), _integer(value) {}
  template <std::signed_integral T>
  Value(T value) : _kind(Kind::Signed), _integer(value) {}
  template <std::unsigned_integral T>
  Value(T value) : _kind(Kind::Unsigned), _integer(static_cast<int64_t>(value)) {}
  template <std::floating_point T>
  Value(T value) : _kind(Kind::Real), _real(value) {}
  template <class T>
  requires std::is_enum_v<T> Value(T value) : Value(static_cast<std::underlying_type_t<T>>(value)) {}
  Value(std::string_view text) : _kind(Kind::Text), _text(text) {}
  Value(const std::string& text) : Value(std::string_view(text)) {}
  Value(const char* text) : Value(std::string_view(text ? text : "")) {}
  Value(const std::vector<std::string>& list) : _kind(Kind::List), _list(&list) {}

  void AppendJson(std::string& out) const;
  std::string Text(std::string_view format) const;  // as in core::FormatPositional

 private:
  enum class Kind : uint8_t { Null, Bool, Signed, Unsigned, Real, Text, List };
  Kind _kind;
  union {
    int64_t _integer;
    double _real;
    std::string_view _text;
    const std::vector<std::string>* _list;
  };
};

struct Property {
  std::string_view name;
  Value value;
};

// The properties of one event. Enrichers add to them.
class Properties {
 public:
  void Set(std::string_view name, Value value);
  void AddIfAbsent(std::string_view name, Value value);
  std::span<const Property> All() const { return _items; }

 private:
  std::vector<Property> _items;
};

class Enricher {
 public:
  virtual ~Enricher() = default;
  virtual void Enrich(Properties& properties) const = 0;
};

// Adds an enricher to everything this thread logs while the scope lasts. Costs two stores.
class Scope {
 public:
  explicit Scope(const Enricher& enricher) : _enricher(enricher), _outer(_innermost) { _innermost = this; }
  ~Scope() { _innermost = _outer; }
  Scope(const Scope&) = delete;
  Scope& operator=(const Scope&) = delete;

 private:
  friend void Write(Level, std::string_view, std::span<const Value>, const std::exception*,
                    const Enricher*) noexcept;
  const Enricher& _enricher;
  const Scope* _outer;
  static inline thread_local const Scope* _innermost = nullptr;
};

// Adds properties to everything that the process logs, such as the name of the machine. Null ends it.
void SetProcessEnricher(std::shared_ptr<const Enricher> enricher);

inline std::atomic<Level> MinimumLevel = Level::Warning;
inline bool IsEnabled(Level level) { return level >= MinimumLevel.load(std::memory_order_relaxed); }

// Where finished lines go, without their line break; standard output unless a test or program says otherwise.
using Sink = std::function<void(Level, std::string_view line)>;
void SetSink(Sink sink);

void Write(Level level, std::string_view text, std::span<const Value> values = {},
           const std::exception* error = nullptr, const Enricher* enricher = nullptr) noexcept;

using Values = std::initializer_list<Value>;

#define LOG_ENTRY(Name)                                                                    \
  inline void Name(std::string_view text, Values values = {}) noexcept {                   \
    if (IsEnabled(Level::Name)) Write(Level::Name, text, {values.begin(), values.size()}); \
  }
LOG_ENTRY(Verbose)
LOG_ENTRY(Debug)
LOG_ENTRY(Information)
LOG_ENTRY(Warning)
LOG_ENTRY(Error)
LOG_ENTRY(Fatal)
#undef LOG_ENTRY

inline void Error(const std::exception& error, std::string_view text, Values values = {}) noexcept {
  if (IsEnabled(Level::Error)) Write(Level::Error, text, {values.begin(), values.size()}, &error);
}

// Collects lines in place of standard output while it lives. For tests.
class Capture {
 public:
  explicit Capture(Level level = Level::Warning);
  ~Capture();
  const std::vector<std::string>& Lines() const { return _lines; }
  bool Contains(std::string_view text) const;

 private:
  std::vector<std::string> _lines;
  Level _before;
  Sink _sinkBefore;
};

}  // namespace logging
