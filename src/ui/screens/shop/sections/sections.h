#pragma once

#include "ui/screens/shop/shop_context.h"
#include "ui/screens/shop/shop_section.h"

// What each kind of section has to show now, one function to a file. None: there is no such section.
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

// Whether a bundle is there. If not, it is asked for, and all of them plan anew once it has come.
bool HasBundle(const ShopRef& shop, const std::string& name);

}  // namespace ui
