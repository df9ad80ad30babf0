#pragma once

#include "assets/factories/offer_texts.h"
#include "metagame/model/shop/offer.h"
#include "ui/framework/client_services.h"

namespace ui {

LocalizedString Localized(const metagame::OfferText& text);  // empty if the text has no key
assets::OfferTexts OfferTextsOf(const Services& services);

// An offer's heading: its own name, or what it is about. Popups say more about outfits.
LocalizedString OfferTitle(const Services& services, const metagame::Offer& offer, bool isPopup);
// Describes an offer's contents.
LocalizedString OfferDescription(const Services& services, const metagame::Offer& offer);

// The price in the device's store, or empty if the store doesn't sell the product.
std::string PriceOf(const Services& services, const metagame::BuyInfo& price);

}  // namespace ui
