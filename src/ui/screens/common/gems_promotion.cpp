#include "ui/screens/common/gems_promotion.h"

#include "ui/framework/to_come.h"
#include "ui/framework/view_controller.h"
#include "ui/screens/common/wallet.h"

namespace ui {

core::Task<bool> OfferGems(core::Ref<ViewController>, const Services&, GemsPromotion,
                           std::shared_ptr<ICurrencyAnimator>) {
  ToCome("CreateCurrencyPromotionViewController");
  return core::Task<bool>::Completed(false);
}

}  // namespace ui
