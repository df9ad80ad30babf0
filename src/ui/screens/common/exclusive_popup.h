/*
 * Pairs one BlockPopups call in the constructor with one UnblockPopups call, made by Destroy or by
 * the destructor, whichever comes first.
 */
#pragma once

#include "liveops/api/liveops_tools.h"
#include "ui/kit/popup/popup.h"

namespace ui {

// A popup that holds back operators' popups from its creation until it closes.
template <std::derived_from<PopupView> T>
class ExclusivePopupViewController : public PopupViewController<T> {
 public:
  ExclusivePopupViewController(T& view, std::shared_ptr<liveops::ILiveopsTools> liveopsTools)
      : PopupViewController<T>(view), _liveopsTools(std::move(liveopsTools)) {
    _liveopsTools->BlockPopups();
  }
  ~ExclusivePopupViewController() override { Unblock(); }

  void Destroy() override {
    Unblock();
    PopupViewController<T>::Destroy();
  }

 private:
  void Unblock() {
    // The exchange empties the pointer before the call, so the destructor that follows Destroy
    // finds null and doesn't unblock twice.
    if (const auto tools = std::exchange(_liveopsTools, nullptr)) tools->UnblockPopups();
  }

  std::shared_ptr<liveops::ILiveopsTools> _liveopsTools;
};

}  // namespace ui
