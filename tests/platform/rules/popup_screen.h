#pragma once

#include "platform/popups/popup_tool.h"

namespace platform {

// Records which popups it is asked to show. Tests call Show when one appears.
struct PopupScreen final : IPopupTool {
  std::vector<std::string> Known, Asked;

  void Show(const std::string& popupId) { OnShowSuccess({popupId, {}}); }
  void ShowPopup(const std::string& popupId, const std::string&) override { Asked.push_back(popupId); }
  void HidePopup() override {}
  void UpdatePopupList(const std::vector<std::string>& popupIds) override { Known = popupIds; }
  void RetryPopups() override {}
  bool IsPopupDownloaded(const std::string& popupId) const override {
    return std::ranges::find(Known, popupId) != Known.end();
  }
};

}  // namespace platform
