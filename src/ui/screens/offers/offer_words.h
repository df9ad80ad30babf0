#pragma once

#include "assets/factories/offer_texts.h"
#include "metagame/model/shop/offer.h"
#include "ui/framework/client_services.h"

namespace ui {

LocalizedString Localized(const metagame::OfferText& text);  // empty without a key
assets::OfferTexts OfferTextsOf(const Services& services);

// What stands over an offer: its own name, or what it is about. Popups say more of outfits.
LocalizedString OfferTitle(const Services& services, const metagame::Offer& offer, bool isPopup);
// What it gives, in words.
LocalizedString OfferDescription(const Services& services, const metagame::Offer& offer);

// What the device's store asks for a product; empty when it doesn't have it.
std::string PriceOf(const Services& services, const metagame::BuyInfo& price);

}  // namespace ui
