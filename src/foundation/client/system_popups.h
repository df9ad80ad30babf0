#pragma once

#include "foundation/device/native_popups.h"

namespace foundation {

// The desktop's message boxes. The game stands still while one is open.
class SystemPopups final : public INativePopupHandler {
 public:
  void Show(const std::string& title, const std::string& message, std::vector<std::string> buttons,
            std::function<void(int32_t button)> onClosed) override;
};

}  // namespace foundation
