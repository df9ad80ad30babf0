/*
 * Finds out what kind of thing an id from an offer names and presents the popup that explains it,
 * either when the offer raises OpenedDetails or when the owner calls Explain itself.
 */
#include "ui/screens/offers/offer_details.h"

#include "metagame/model/metagame_config_collection.h"
#include "ui/screens/common/guide_popup.h"
#include "ui/screens/common/info_popup.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/consumables/consumable_info.h"
#include "ui/screens/lineup/skin_selection.h"
#include "ui/screens/offers/offer_screen.h"

namespace ui {

OfferDetails::OfferDetails(const Services& services, IOfferViewController& offer, ViewController& screen)
    : OfferDetails(services, screen) {
  offer.OpenedDetails.Add<&OfferDetails::Explain>(this);
}

void OfferDetails::Explain(const std::string& id) {
  const metagame::MetagameConfigCollection& configs = *_services->Configs;
  // The first test that matches decides, and an id that matches none opens nothing. The booster
  // type is looked up last, for ids that are no outfit, item or wildcard.
  if (configs.SkinsConfig->HasSkin(id))
    _screen->PresentViewController(CreateSkinPreviewViewController(
        _services, std::make_shared<NullWalletViewController>(), id, /*canBuySkin=*/false));
  else if (configs.ItemsConfig->HasItem(id))
    _screen->PresentViewController(CreateConsumableSimpleInfoViewController(_services, id));
  else if (metagame::MetagameBoostersConfig::IsWildcard(id))
    _screen->PresentViewController(CreateBasicInfoPopupViewController("WildcardsInfoPopup"));
  else if (metagame::MetagameBoostersConfig::IsSMShard(configs.BoostersConfig->GetBoosterTypeSafe(id)))
    _screen->PresentViewController(CreateSignatureMoveInfoPopupViewController());
}

}  // namespace ui
