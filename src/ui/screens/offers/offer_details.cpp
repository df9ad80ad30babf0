#include "ui/screens/offers/offer_details.h"

#include "ui/screens/common/guide_popup.h"
#include "ui/screens/common/info_popup.h"
#include "ui/screens/common/to_come.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/consumables/consumable_info.h"
#include "ui/screens/lineup/skin_selection.h"
#include "ui/screens/offers/offer_screen.h"

namespace ui {

OfferDetails::OfferDetails(const Services& services, IOfferViewController& offer, ViewController& screen)
    : _services(services), _screen(&screen) {
  offer.OpenedStringDetails.Add<&OfferDetails::ShowString>(this);
  offer.OpenedSkinDetails.Add<&OfferDetails::ShowSkin>(this);
  offer.OpenedWildcardDetails.Add<&OfferDetails::ShowWildcards>(this);
  offer.OpenedShardDetails.Add<&OfferDetails::ShowShards>(this);
}

void OfferDetails::ShowString(const std::string& itemId) {
  _screen->PresentViewController(CreateConsumableSimpleInfoViewController(_services, itemId));
}
void OfferDetails::ShowSkin(const std::string& skinId) {
  _screen->PresentViewController(CreateSkinPreviewViewController(
      _services, std::make_shared<NullWalletViewController>(), skinId, /*canBuySkin=*/false));
}
void OfferDetails::ShowWildcards() {
  _screen->PresentViewController(CreateBasicInfoPopupViewController("WildcardsInfoPopup"));
}
void OfferDetails::ShowShards() {
  _screen->PresentViewController(CreateSignatureMoveInfoPopupViewController());
}

}  // namespace ui
