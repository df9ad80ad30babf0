/*
 * Lays a translucent shade with a turning circle over its parent, and shows or hides it by
 * switching the whole object on and off.
 */
#include "ui/kit/purchase_loading_modal.h"

#include "engine/core/scene_object.h"
#include "platform/modules/observability_tools_wrapper.h"
#include "ui/kit/loading_circle.h"

namespace ui {

PurchaseLoadingModal& PurchaseLoadingModal::Create(theme::Parent goods) {
  Image& shade = theme::CreatePanel(goods, {}, Surface(theme::Shade.WithAlpha(0.7f), 32));
  shade.GetRect().Fill();
  shade.GetObject().name = "PurchaseLoadingModal";
  LoadingCircle::Create(shade.GetTransform()).rotateSpeed = 240;
  auto& modal = shade.GetObject().Add<PurchaseLoadingModal>();
  modal.HideLoading();
  return modal;
}

// Logs the screen, so that crash reports show where somebody was buying.
void PurchaseLoadingModal::ShowLoading() {
  // Repeated calls while it is already switched on add nothing to the log.
  if (GetObject().IsActiveSelf()) return;
  // Climbs to the topmost ancestor, whose name tells the log which screen this is.
  const core::Transform* screen = &GetTransform();
  while (screen->Parent()) screen = screen->Parent();
  platform::ObservabilityToolsWrapper::Log("Showing PurchaseLoadingModal from: " + screen->GetObject().name);
  GetObject().SetActive(true);
}

}  // namespace ui
