#pragma once

#include "engine/core/task.h"
#include "ui/framework/view_controller.h"

namespace ui {

// Shows a screen over another, if that is still there, and ends once it has `Closed`. The token closes it.
template <class T>
core::Task<> PresentUntilClosed(core::Ref<ViewController> below, std::shared_ptr<T> screen,
                                core::CancelToken cancel = {}) {
  if (!below) co_return;
  core::CompletionSource<> source;
  const core::Task<> closed = source.GetTask();
  const core::Connection closing = screen->Closed.Add([source = std::move(source)] { source.Complete(); });
  below->PresentOnTop(screen);  // the player may have gone on meanwhile
  const core::CancelRegistration cancelling = cancel.Register([&] { screen->SelfDismiss(); });
  co_await closed;
}

}  // namespace ui
