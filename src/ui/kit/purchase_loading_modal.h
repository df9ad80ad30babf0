#pragma once

#include "engine/core/behaviour.h"
#include "ui/theme/widgets.h"

namespace ui {

// Covers goods while their purchase runs, so that nobody buys them twice.
class PurchaseLoadingModal : public core::Behaviour {
 public:
  CLONEABLE(PurchaseLoadingModal)
  static PurchaseLoadingModal& Create(theme::Parent goods);  // hidden

  void ShowLoading();
  void HideLoading() { GetObject().SetActive(false); }
  void SetActive(bool value) { value ? ShowLoading() : HideLoading(); }
  bool IsLoadingBeingShown() const { return GetObject().IsActive(); }
};

}  // namespace ui
