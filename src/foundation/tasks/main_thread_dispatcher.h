#pragma once

#include "foundation/tasks/thread_dispatcher.h"

namespace foundation {

// Where all code hands work to the main thread: MainThreadDispatcher::Dispatch([=] { ... });
struct MainThreadDispatcher {
  static void Dispatch(IThreadDispatcher::Action action) {
    ThreadDispatcher::defaultDispatcher->Dispatch(std::move(action));
  }
  static void DispatchAfter(float seconds, IThreadDispatcher::Action action) {
    ThreadDispatcher::defaultDispatcher->DispatchAfter(seconds, std::move(action));
  }
};

}  // namespace foundation
