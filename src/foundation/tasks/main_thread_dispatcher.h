#pragma once

#include "foundation/tasks/thread_dispatcher.h"

namespace foundation {

// Runs callbacks on the main thread, also after a delay. What is dispatched before the engine starts waits for
// it. Everything else can use core::DispatchQueue::Post.
struct MainThreadDispatcher {
  static void Dispatch(IThreadDispatcher::Action action) {
    ThreadDispatcher::defaultDispatcher->Dispatch(std::move(action));
  }
  static void DispatchAfter(float seconds, IThreadDispatcher::Action action) {
    ThreadDispatcher::defaultDispatcher->DispatchAfter(seconds, std::move(action));
  }
};

}  // namespace foundation
