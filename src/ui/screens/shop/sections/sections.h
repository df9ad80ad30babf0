#pragma once

#include "ui/screens/shop/shop_context.h"
#include "ui/screens/shop/shop_section.h"

// One function for each kind of section, in its own file. It plans what there is to show now, if anything.
namespace ui {

ShopSectionPlans PlanArenaOffers(const ShopRef& shop);
ShopSectionPlans PlanBags(const ShopRef& shop);
ShopSectionPlans PlanCoins(const ShopRef& shop);
ShopSectionPlans PlanDeals(const ShopRef& shop);
ShopSectionPlans PlanDrinks(const ShopRef& shop);
ShopSectionPlans PlanDynamicOffers(const ShopRef& shop);
ShopSectionPlans PlanGems(const ShopRef& shop);
ShopSectionPlans PlanGemUpsell(const ShopRef& shop);
ShopSectionPlans PlanMaxedCardTrade(const ShopRef& shop);
ShopSectionPlans PlanOfferwall(const ShopRef& shop);
ShopSectionPlans PlanPiggyBank(const ShopRef& shop);
ShopSectionPlans PlanRemoteOffers(const ShopRef& shop);
ShopSectionPlans PlanRemoveAds(const ShopRef& shop);
ShopSectionPlans PlanRollingOffers(const ShopRef& shop);
ShopSectionPlans PlanSeason(const ShopRef& shop);
ShopSectionPlans PlanSkins(const ShopRef& shop);
ShopSectionPlans PlanSpecialOffers(const ShopRef& shop);
ShopSectionPlans PlanStringTrade(const ShopRef& shop);
ShopSectionPlans PlanStrings(const ShopRef& shop);

// Returns whether a bundle is loaded. If not, loads it; afterwards, all sections are planned again.
bool HasBundle(const ShopRef& shop, const std::string& name);

}  // namespace ui
