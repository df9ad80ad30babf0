/*
 * Builds one JSON object for each log line and hands it to listeners and then to a sink, or to
 * stdout if none is set. Write first asks the flood gate, then binds values to the holes in the
 * text, lets enrichers add properties, and puts the line together. Sink and process enricher are
 * shared by all threads behind SinkMutex. Capture replaces the sink for a while to collect lines.
 */
#include "engine/core/log.h"

#include "engine/core/enumeration.h"
#include "engine/core/format.h"
#include "engine/core/guard.h"
#include "engine/core/json_text.h"
#include "engine/core/listeners.h"
#include "engine/core/log_length.h"
#include "engine/core/log_listener.h"
#include "engine/core/time.h"

namespace logging {

using json::AppendText;

namespace {

// This and the other shared objects below are never destroyed, so destructors of static objects
// can still log at exit.
std::mutex& SinkMutex() {
  static auto* mutex = new std::mutex;
  return *mutex;
}
Sink& CurrentSink() {
  static auto* sink = new Sink;
  return *sink;
}

core::Listeners<Level, std::string_view>& LineListeners() {
  static auto* listeners = new core::Listeners<Level, std::string_view>;
  return *listeners;
}

std::shared_ptr<const Enricher>& ProcessEnricher() {
  static auto* enricher = new std::shared_ptr<const Enricher>;
  return *enricher;
}

std::atomic<size_t> longestText = std::string_view::npos;

void AppendCut(std::string& out, std::string_view text) {
  // Read once, since another thread may change the limit between the check and the cut.
  const size_t longest = longestText;
  if (text.size() <= longest) return AppendText(out, text);
  // With a limit of 5, "abcdefgh" becomes "abcde...". The limit counts bytes and may split a
  // character; AppendText replaces what is left of it.
  AppendText(out, std::string(text.substr(0, longest)) + "...");
}

template <class T>
void AppendNumber(std::string& out, T value) {
  char digits[32];
  out.append(digits, std::to_chars(digits, digits + sizeof digits, value).ptr);
}

// ISO 8601 in UTC with seven fractional digits.
void AppendTime(std::string& out) {
  const auto now = std::chrono::system_clock::now();
  // Rounding down keeps the fraction from being negative, even for times before 1970.
  const time_t seconds = std::chrono::system_clock::to_time_t(std::chrono::floor<std::chrono::seconds>(now));
  const auto fraction = std::chrono::duration_cast<std::chrono::nanoseconds>(
      now - std::chrono::system_clock::from_time_t(seconds));
  tm utc;
  gmtime_r(&seconds, &utc);
  char text[64];
  const size_t length = std::strftime(text, sizeof text, "\"%Y-%m-%dT%H:%M:%S", &utc);
  // Whole units of 100 ns: 123456789 ns are written as .1234567.
  std::snprintf(text + length, sizeof text - length, ".%07dZ\"", static_cast<int>(fraction.count() / 100));
  out += text;
}

// Strangers can cause log lines on a server. Only a limited number of lines with the same text passes each
// second, so that they can't fill the disk or slow the server down. The next line says how many were left
// out.
class FloodGate {
 public:
  // Returns how many lines were left out before this one, or nullopt if this one must be left out, too.
  std::optional<int64_t> Pass(std::string_view text) {
    constexpr int64_t most = 100;
    constexpr size_t mostTexts = 10'000;
    const auto second = static_cast<int64_t>(core::Time::Real());
    std::lock_guard lock(_mutex);
    // Bounds the memory when texts keep changing. It also forgets the counts so far, and must come
    // before the lookup, whose reference it would invalidate.
    if (_lines.size() > mostTexts) _lines.clear();
    Lines& lines = _lines[std::hash<std::string_view>()(text)];
    // A new second resets `count` but not `leftOut`, which waits for the next line that passes.
    if (std::exchange(lines.second, second) != second) lines.count = 0;
    // Of 150 equal lines in one second, 100 pass. The first one in a later second passes too and
    // returns 50.
    if (++lines.count <= most) return std::exchange(lines.leftOut, 0);
    ++lines.leftOut;
    return std::nullopt;
  }

 private:
  struct Lines {
    int64_t second = 0, count = 0, leftOut = 0;
  };
  std::mutex _mutex;
  std::unordered_map<size_t, Lines> _lines;  // by their texts' hashes
};

FloodGate& Gate() {
  static auto* gate = new FloodGate;
  return *gate;
}

struct Hole {
  std::string_view name, format;
};

// "{matchId} took {seconds:0.0}" has two holes; doubled braces are text.
template <class F>
void ForEachHole(std::string_view text, F&& visit) {
  for (size_t i = 0; i < text.size(); ++i) {
    if (text[i] != '{') continue;
    // Skips both braces, so that the second doesn't open a hole.
    if (i + 1 < text.size() && text[i + 1] == '{') {
      ++i;
      continue;
    }
    const size_t end = text.find('}', i);
    // A brace that is never closed ends the search; holes found before it have been visited.
    if (end == std::string_view::npos) return;
    const std::string_view inside = text.substr(i + 1, end - i - 1);
    const size_t colon = inside.find(':');
    // Splits at the first colon, so a format may contain further ones.
    visit(colon == std::string_view::npos ? Hole{inside, {}}
                                          : Hole{inside.substr(0, colon), inside.substr(colon + 1)});
    i = end;
  }
}

}  // namespace

std::string_view Name(Level level) {
  constexpr std::string_view names[] = {"Verbose", "Debug", "Information", "Warning", "Error", "Fatal"};
  static_assert(std::size(names) == core::MemberCount<Level>());
  return names[static_cast<size_t>(level)];
}

void Value::AppendJson(std::string& out) const {
  switch (_kind) {
    case Kind::Null: out += "null"; break;
    case Kind::Bool: out += _integer ? "true" : "false"; break;
    case Kind::Signed: AppendNumber(out, _integer); break;
    case Kind::Unsigned: AppendNumber(out, static_cast<uint64_t>(_integer)); break;
    case Kind::Real:
      // JSON has no such numbers, so they are written as text.
      if (std::isfinite(_real))
        AppendNumber(out, _real);
      else
        AppendText(out, std::isnan(_real) ? "NaN" : _real > 0 ? "Infinity" : "-Infinity");
      break;
    case Kind::Text: AppendCut(out, _text); break;
    case Kind::List:
      out += '[';
      for (const std::string& text : *_list) {
        // Each text ends with a quote, so a bracket at the end means that none has been written
        // yet.
        if (out.back() != '[') out += ',';
        AppendCut(out, text);
      }
      out += ']';
      break;
  }
}

std::string Value::Text(std::string_view format) const {
  std::optional<std::string> text;
  if (_kind == Kind::Signed) text = core::Token(_integer).Text(format);
  if (_kind == Kind::Unsigned) text = core::Token(static_cast<uint64_t>(_integer)).Text(format);
  if (_kind == Kind::Real) text = core::Token(_real).Text(format);
  if (_kind == Kind::Text) text = _text;
  // Null, booleans and lists ignore the format and appear as in JSON.
  if (!text) AppendJson(text.emplace());
  return *text;
}

// Replaces the value in place, so that a name doesn't appear twice in the line.
void Properties::Set(std::string_view name, Value value) {
  for (Property& property : _items)
    if (property.name == name) {
      property.value = value;
      return;
    }
  _items.push_back({name, value});
}

void Properties::AddIfAbsent(std::string_view name, Value value) {
  for (const Property& property : _items)
    if (property.name == name) return;
  _items.push_back({name, value});
}

void SetProcessEnricher(std::shared_ptr<const Enricher> enricher) {
  std::lock_guard lock(SinkMutex());
  // Swapping leaves the old enricher in the parameter, which outlives the lock. If this was its
  // last owner, its destructor runs without the mutex.
  ProcessEnricher().swap(enricher);
}

void SetSink(Sink sink) {
  std::lock_guard lock(SinkMutex());
  CurrentSink() = std::move(sink);
}

void LimitTextLength(size_t longest) { longestText = longest; }

core::Connection Listen(std::function<void(Level, std::string_view line)> listener) {
  return LineListeners().Add(std::move(listener));
}

void Write(Level level, std::string_view text, std::span<const Value> values, const std::exception* error,
           const Enricher* enricher) noexcept try {
  // The gate sees the text with its holes unfilled, so lines that differ only in their values
  // count together. Levels below Information skip it.
  const std::optional<int64_t> leftOut = level < Level::Information ? 0 : Gate().Pass(text);
  if (!leftOut) return;
  Properties properties;
  size_t bound = 0;
  std::string formatted;
  ForEachHole(text, [&](const Hole& hole) {
    // Values belong to holes by position, not by name. Holes without a value get no property, and
    // values without a hole are dropped.
    if (bound >= values.size()) return;
    const Value& value = values[bound++];
    properties.Set(hole.name, value);
    if (hole.format.empty()) return;
    formatted += formatted.empty() ? "" : ",";
    // Holes with a format appear twice: as a property with the raw value, and rendered in the "@r"
    // list in the order of the holes.
    AppendCut(formatted, value.Text(hole.format));
  });
  if (enricher) enricher->Enrich(properties);
  // From the innermost scope outwards, after the call's own enricher and before the process's. An
  // enricher that uses AddIfAbsent thus yields to those before it.
  for (const Scope* scope = Scope::_innermost; scope; scope = scope->_outer)
    scope->_enricher.Enrich(properties);
  std::unique_lock lock(SinkMutex());
  // The copy keeps the enricher alive if SetProcessEnricher replaces it while it runs without the
  // lock.
  const auto processEnricher = ProcessEnricher();
  lock.unlock();
  if (processEnricher) processEnricher->Enrich(properties);
  // Set after the enrichers, so none of them can replace the number.
  if (*leftOut > 0) properties.Set("LeftOutBefore", *leftOut);

  std::string line = "{\"time\":";
  AppendTime(line);
  line += ",\"msg\":";
  AppendText(line, text);
  if (!formatted.empty()) line += ",\"@r\":[" + formatted + "]";
  line += ",\"level\":";
  AppendText(line, Name(level));
  if (error) {
    line += ",\"@x\":";
    // typeid of the dereferenced pointer gives the type that was thrown, not std::exception.
    AppendCut(line, core::TypeName(typeid(*error)) + ": " + error->what());
  }
  for (const Property& property : properties.All()) {
    line += ',';
    // Doubling the sign keeps properties apart from the line's own fields: a property "@x" is
    // written as "@@x".
    AppendText(
        line, property.name.starts_with('@') ? "@" + std::string(property.name) : std::string(property.name));
    line += ':';
    property.value.AppendJson(line);
  }
  line += '}';

  LineListeners().Call(level, line);
  // The sink runs under the lock, so lines reach it one at a time. It must not write to this log
  // itself or call SetSink, because the mutex isn't recursive.
  lock.lock();
  if (const Sink& sink = CurrentSink()) {
    sink(level, line);
  } else {
    line += '\n';
    std::fwrite(line.data(), 1, line.size(), stdout);
    std::fflush(stdout);
  }
} catch (...) {
  // Nobody to tell: a failing log must not fail its caller.
}

Capture::Capture(Level level) : _before(MinimumLevel.exchange(level)) {
  std::lock_guard lock(SinkMutex());
  // The sink holds `this`, so the capture must stay where it is. Nested captures must end in
  // reverse order, as each puts back the sink and level it found.
  _sinkBefore =
      std::exchange(CurrentSink(), [this](Level, std::string_view line) { _lines.emplace_back(line); });
}

Capture::~Capture() {
  MinimumLevel = _before;
  // SetSink waits for the mutex, so no sink call is still adding to `_lines` when they are
  // destroyed.
  SetSink(std::move(_sinkBefore));
}

bool Capture::Contains(std::string_view text) const {
  return std::ranges::any_of(_lines,
                             [&](const std::string& line) { return line.find(text) != std::string::npos; });
}

}  // namespace logging
