#include "foundation/device/native_popups.h"

#include "engine/core/guard.h"
#include "foundation/tasks/main_thread_dispatcher.h"

namespace foundation {

void NativePopups::Show(const std::string& title, const std::string& message,
                        std::vector<std::string> buttons, std::function<void(int32_t)> onClosed) const {
  auto onMainThread = [onClosed = std::move(onClosed)](int32_t button) {
    MainThreadDispatcher::Dispatch([onClosed, button] { onClosed(button); });
  };
  core::Guarded("native popup", [&] { _handler->Show(title, message, std::move(buttons), onMainThread); });
}

void NativePopups::ShowDialog(const std::string& title, const std::string& message,
                              const std::string& yesButton, const std::string& noButton,
                              std::function<void(NativeDialogResponse)> closeCallback) const {
  Show(title, message, {yesButton, noButton}, [closeCallback = std::move(closeCallback)](int32_t button) {
    if (closeCallback)
      closeCallback(button == 0    ? NativeDialogResponse::Yes
                    : button == -1 ? NativeDialogResponse::Back
                                   : NativeDialogResponse::No);
  });
}

void NativePopups::ShowMessage(const std::string& title, const std::string& message,
                               const std::string& okButton,
                               std::function<void(NativeMessageResponse)> closeCallback) const {
  Show(title, message, {okButton}, [closeCallback = std::move(closeCallback)](int32_t button) {
    if (closeCallback) closeCallback(button == -1 ? NativeMessageResponse::Back : NativeMessageResponse::Ok);
  });
}

}  // namespace foundation
