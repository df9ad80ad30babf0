#pragma once

#include "engine/core/task.h"
#include "ui/framework/view_controller.h"

namespace ui {

// Shows `screen` over `below`, if that still exists, and completes once `screen` has closed. `cancel` closes
// it.
template <class T>
core::Task<> PresentUntilClosed(core::Ref<ViewController> below, std::shared_ptr<T> screen,
                                core::CancelToken cancel = {}) {
  if (!below) co_return;
  core::CompletionSource<> source;
  const core::Task<> closed = source.GetTask();
  const core::Connection closing = screen->Closed.Add([source = std::move(source)] { source.Complete(); });
  below->PresentOnTop(screen);  // `below` may have opened other screens meanwhile
  const core::CancelRegistration cancelling = cancel.Register([&] { screen->SelfDismiss(); });
  co_await closed;
}

}  // namespace ui
