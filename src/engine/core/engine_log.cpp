#include "engine/core/engine_log.h"

#include "engine/core/log.h"

namespace core {

namespace {

std::mutex& Mutex() {
  static auto* mutex = new std::mutex;
  return *mutex;
}
std::vector<std::shared_ptr<EngineLog::Listener>>& Listeners() {
  static auto* listeners = new std::vector<std::shared_ptr<EngineLog::Listener>>;
  return *listeners;
}

struct ListenerLink : Connection::Link {
  std::shared_ptr<EngineLog::Listener> listener;
  void Disconnect() override {
    std::lock_guard lock(Mutex());
    std::erase(Listeners(), listener);
  }
};

void WriteToLog(LogType type, std::string_view message) noexcept {
  switch (type) {
    case LogType::Log: return logging::Information("{message}", {message});
    case LogType::Warning: return logging::Warning("{message}", {message});
    default: return logging::Error("{message}", {message});
  }
}

}  // namespace

void EngineLog::Write(LogType type, std::string_view message, std::string_view stackTrace) noexcept try {
  WriteToLog(type, message);
  std::unique_lock lock(Mutex());
  const auto listeners = Listeners();
  lock.unlock();
  for (const auto& listener : listeners) (*listener)(message, stackTrace, type);
} catch (const std::exception& error) {
  logging::Error(error, "A listener of the engine's log failed");
}

Connection EngineLog::Listen(Listener listener) {
  auto link = std::make_shared<ListenerLink>();
  link->listener = std::make_shared<Listener>(std::move(listener));
  std::lock_guard lock(Mutex());
  Listeners().push_back(link->listener);
  return Connection(std::move(link));
}

}  // namespace core
