#include "ui/kit/purchase_loading_modal.h"

#include "ui/kit/loading_circle.h"

namespace ui {

PurchaseLoadingModal& PurchaseLoadingModal::Create(theme::Parent goods) {
  Image& shade = theme::CreatePanel(goods, {}, Surface(theme::Shade.WithAlpha(0.7f), 32));
  shade.GetRect().Fill();
  shade.GetObject().name = "PurchaseLoadingModal";
  LoadingCircle::Create(shade.GetTransform());
  auto& modal = shade.GetObject().Add<PurchaseLoadingModal>();
  modal.HideLoading();
  return modal;
}

}  // namespace ui
