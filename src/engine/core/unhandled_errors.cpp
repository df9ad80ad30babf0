/*
 * Hooks into std::terminate, so that the error which ends the program reaches the listeners before
 * the handler installed earlier takes over. The first Listen sets the hook, and later ones only
 * add listeners.
 */
#include "engine/core/unhandled_errors.h"

#include "engine/core/error.h"
#include "engine/core/listeners.h"

namespace core {

namespace {

std::terminate_handler handlerBefore = nullptr;

Listeners<const std::exception&>& ErrorListeners() {
  static auto* listeners = new Listeners<const std::exception&>;
  return *listeners;
}

void Tell() {
  try {
    // Rethrowing is how the exception gets a type to catch. Without a current one, or with one of
    // another type, listeners get the "unknown exception" below.
    if (std::current_exception()) throw;
  } catch (const std::exception& error) {
    return ErrorListeners().Call(error);
  } catch (...) {
  }
  ErrorListeners().Call(Error("unknown exception"));
}

[[noreturn]] void End() {
  static std::atomic<bool> isEnding = false;
  if (!isEnding.exchange(true)) Tell();  // a listener that throws gets here again
  handlerBefore();
  std::abort();
}

}  // namespace

Connection UnhandledErrors::Listen(std::function<void(const std::exception& error)> listener) {
  static const bool isInstalled = (handlerBefore = std::set_terminate(End)) != nullptr;
  static_cast<void>(isInstalled);
  return ErrorListeners().Add(std::move(listener));
}

}  // namespace core
