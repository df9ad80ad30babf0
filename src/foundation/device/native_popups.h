#pragma once

#include "engine/core/enumeration.h"

namespace foundation {

ENUM(NativeDialogResponse, int32_t, No, Yes, Back)
ENUM(NativeMessageResponse, int32_t, Ok, Back)

// Shows the system's own dialogs. `onClosed` gets the index of the button that closed the dialog, or −1 if
// there was none. It may be called from any thread.
class INativePopupHandler {
 public:
  virtual ~INativePopupHandler() = default;
  virtual void Show(const std::string& title, const std::string& message, std::vector<std::string> buttons,
                    std::function<void(int32_t button)> onClosed) = 0;
};

// Notices that players must see whatever the game is doing. Callbacks run on the main thread.
class NativePopups {
 public:
  explicit NativePopups(std::shared_ptr<INativePopupHandler> handler) : _handler(std::move(handler)) {}

  void ShowDialog(const std::string& title, const std::string& message, const std::string& yesButton,
                  const std::string& noButton, std::function<void(NativeDialogResponse)> closeCallback) const;
  void ShowMessage(const std::string& title, const std::string& message, const std::string& okButton,
                   std::function<void(NativeMessageResponse)> closeCallback = nullptr) const;

 private:
  void Show(const std::string& title, const std::string& message, std::vector<std::string> buttons,
            std::function<void(int32_t)> onClosed) const;
  std::shared_ptr<INativePopupHandler> _handler;
};

}  // namespace foundation
