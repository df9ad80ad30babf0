/*
 * Turns log entries into JSON records and hands them to a writer, by default the engine's log. A
 * logger made by Extend() adds its own prefix and fields and passes the entry to its parent, up to
 * the PlatformLogger, which formats it on the calling thread. The writer then gets the text on the
 * main thread, except for fatal entries and unhandled errors, which are written at once. Prefix,
 * fields and the player's id can change at run time, so they are copied under locks.
 */
#include "platform/logger/platform_logger.h"

#include "engine/core/dispatch_queue.h"
#include "engine/core/engine_log.h"
#include "engine/core/fields.h"
#include "engine/core/unhandled_errors.h"
#include "foundation/values/generators.h"

namespace platform {

namespace {

class PlatformLoggerDecorator final : public LabellingLogger {
 public:
  PlatformLoggerDecorator(std::shared_ptr<IPlatformLogger> logger, Fields fields)
      : LabellingLogger(std::move(fields)), _logger(std::move(logger)) {}

  PlatformLogLevel LogLevel() const override { return _logger->LogLevel(); }
  // The function try block keeps an exception from leaving a noexcept function, which would end
  // the process.
  void Write(PlatformLogLevel level, const std::exception* exception, const Message& message,
             std::span<const core::Token> objects, const Fields& fields) noexcept override try {
    Fields all = OwnFields();
    // The entry's fields overwrite the logger's own: with own {a: 1} and an entry's {a: 2}, the
    // parent gets {a: 2}.
    for (const auto& [key, value] : fields) all[key] = value;
    // The arguments go on unformatted, as the PlatformLogger fills them in. Each parent puts its
    // prefix in front, giving "[Parent] [Child] text".
    _logger->Write(level, exception, {Prefixed(message.text), message.caller}, objects, all);
  } catch (const std::exception&) {  // no memory left for the entry
  }

 private:
  const std::shared_ptr<IPlatformLogger> _logger;
};

const std::string& SessionId() {  // one per process
  static const std::string id = foundation::GuidGenerator().GenerateId();
  return id;
}

// Returns the time now, with as many decimals as it needs: "2026-05-01T12:00:01.5Z".
std::string Timestamp() {
  std::string text = core::DateTime::Now().Format("yyyy-MM-ddTHH:mm:ss.fffffff");
  // Trimming stops at the point, so zeros of the seconds are kept: "12:00:00.0000000" becomes
  // "12:00:00." and then "12:00:00".
  text.resize(text.find_last_not_of('0') + 1);
  if (text.back() == '.') text.pop_back();
  return text + "Z";
}

void WriteToEngine(PlatformLogLevel level, const std::string& text) {
  core::EngineLog::Write(level <= PlatformLogLevel::Error  ? core::LogType::Error
                         : level == PlatformLogLevel::Warn ? core::LogType::Warning
                                                           : core::LogType::Log,
                         text);
}

}  // namespace

PlatformLoggerOptions PlatformLoggerOptions::DefaultOptions(PlatformEnvironment environment) {
  switch (environment) {
    case PlatformEnvironment::Sandbox:
    case PlatformEnvironment::Development: return {PlatformLogLevel::Debug};
    case PlatformEnvironment::Alpha:
    case PlatformEnvironment::Production: return {PlatformLogLevel::Warn};
    default: return {PlatformLogLevel::Info};
  }
}

std::string LabellingLogger::Prefix() const {
  const std::lock_guard lock(_mutex);
  return _prefix;
}

std::string LabellingLogger::Prefixed(std::string_view text) const {
  std::string prefix = Prefix();
  if (!prefix.empty()) prefix += ' ';
  return prefix += text;
}

IPlatformLogger::Fields LabellingLogger::OwnFields() const {
  const std::lock_guard lock(_mutex);
  return _fields;
}

// Changes this logger itself, so the prefix shows for everyone who shares it; Extend() gives a
// logger that can have a prefix of its own.
IPlatformLogger& LabellingLogger::WithPrefix(std::string prefix) {
  const std::lock_guard lock(_mutex);
  _prefix = std::move(prefix);
  return *this;
}

IPlatformLogger& LabellingLogger::WithFields(const Fields& fields) {
  const std::lock_guard lock(_mutex);
  for (const auto& [key, value] : fields) _fields[key] = value;
  return *this;
}

std::shared_ptr<IPlatformLogger> LabellingLogger::Extend() {
  // The child gets a copy of the fields but not the prefix, which the parent adds anyway when an
  // entry passes through it.
  return std::make_shared<PlatformLoggerDecorator>(shared_from_this(), OwnFields());
}

PlatformLogger::PlatformLogger(Identification& identification, PlatformLoggerOptions options)
    : _options(std::move(options)),
      _projectId(identification.ProjectId),
      _bundleId(identification.BundleId),
      _gameVersion(identification.GameVersion),
      _playerId(identification.Player.AccountId) {
  // Both defaults must be in place before the listener below is registered, as OnUnhandledError
  // calls Writer without testing it.
  if (_options.SessionId.empty()) _options.SessionId = SessionId();
  if (!_options.Writer) _options.Writer = WriteToEngine;
  // The other ids are copied once; only the player's is kept up to date, and Format may read it on
  // another thread.
  _playerUpdated = identification.PlayerUpdated.Add([this](const PlatformPlayer& player) {
    const std::lock_guard lock(_playerMutex);
    _playerId = player.AccountId;
  });
  _unhandledErrors =
      core::UnhandledErrors::Listen([this](const std::exception& error) { OnUnhandledError(error); });
}

std::string PlatformLogger::Format(PlatformLogLevel level, const std::exception* exception,
                                   const Message& message, std::span<const core::Token> objects,
                                   const Fields& fields) const {
  std::map<std::string, json::Value> metadata;
  // emplace keeps a value that is already there, so this logger's own fields win over the entry's,
  // unlike in the decorator.
  for (const auto& [key, value] : OwnFields()) metadata.emplace(key, value);
  for (const auto& [key, value] : fields) metadata.emplace(key, value);
  // Without arguments the text is taken as it is, braces included. This logger's prefix is added
  // after formatting, so it isn't searched for placeholders.
  const std::string text =
      Prefixed(objects.empty() ? std::string(message.text) : core::FormatPositional(message.text, objects));
  std::unique_lock lock(_playerMutex);
  const std::string playerId = _playerId;
  lock.unlock();

  const json::Value record =
      json::Object({{"ProjectID", _projectId},
                    {"BundleID", _bundleId},
                    {"ProjectVersion", _gameVersion},
                    {"PlayerID", playerId},
                    {"SessionID", _options.SessionId},
                    {"ClientTimestamp", Timestamp()},
                    {"Level", ToUpperString(level)},
                    {"Filename", message.caller.file_name()},
                    {"LineNumber", message.caller.line()},
                    {"FunctionName", message.caller.function_name()},
                    {"Metadata", json::From(metadata)},
                    {"ErrorMessage", exception ? json::Value(exception->what()) : json::Value()},
                    {"StackTrace", nullptr},
                    {"Message", text}});
  return _options.EnableHumanReadableOutput ? text + "\n" + json::Write(record, 2) : json::Write(record);
}

void PlatformLogger::Write(PlatformLogLevel level, const std::exception* exception, const Message& message,
                           std::span<const core::Token> objects, const Fields& fields) noexcept try {
  // Formatted before posting, since the exception and objects may be gone when the main thread
  // gets to it. The posted work has its own copy of the writer and doesn't refer to this logger,
  // so it can outlive it.
  std::string text = Format(level, exception, message, objects, fields);
  const auto& write = _options.Writer;
  // After a fatal error, the main thread may not get to posted work any more.
  if (core::DispatchQueue::IsMainThread() || level == PlatformLogLevel::Fatal)
    write(level, text);
  else
    core::DispatchQueue::Post([write, level, text = std::move(text)] { write(level, text); });
} catch (const std::exception&) {  // no memory left for the entry
}

void PlatformLogger::OnUnhandledError(const std::exception& error) const {
  // Doesn't go through Write but calls the writer on the current thread, once for each of the two
  // levels that LogLevel() lets through.
  for (const auto level : {PlatformLogLevel::Fatal, PlatformLogLevel::Error})
    if (level <= LogLevel())
      _options.Writer(level, Format(level, &error,
                                    "Unhandled exception logged by the PlatformLogger's "
                                    "UnhandledExceptionEventHandler",
                                    {}, {}));
}

}  // namespace platform
