#pragma once

#include "engine/core/color.h"
#include "engine/core/date_time.h"
#include "engine/core/enumeration.h"

namespace configuration {

struct OfferViewConfiguration {
  bool BagInfoButtonEnabled = false;
};

ENUM(DiscountType, int32_t, Free, Off, Value)

// How an offer says what it saves: "50 % free", "50 % off" or "3x value".
struct OfferDiscountConfiguration {
  std::string Group = "Value";
  int32_t TriggerDsi = 0;  // GroupDsi applies this many days after the account's creation; below 1: never
  std::string GroupDsi = "Free";

  DiscountType GetDiscountType(core::DateTime createdAt, core::DateTime now) const;
};

struct BlackFridayPopupConfiguration {
  bool Enabled = false;
  int32_t MaxDiscountPercent = 0;
};

// The shop on the web.
struct ExternalStoreConfiguration {
  std::string LoginUrl, RedirectPath;
};

struct RollingOfferConfiguration {
  bool Enabled = true;
};

struct DailyDealsConfiguration {
  bool NewDailyDealsEnabled = false;
};

ENUM(DiscountColorGroup, int32_t, BLUE, RED)
DiscountColorGroup ParseDiscountColorGroup(std::string_view name);  // BLUE if unknown

// Discounts that grow along the string packs of a list.
struct StringProgressiveDiscount {
  bool Enabled = false;
  std::map<std::string, int32_t> HardCurrencyByPack;
  std::vector<int32_t> DiscountValues;  // by card
  std::string DiscountGroup = "BLUE";
};

struct CurrencyProgressiveDiscount {
  bool Enabled = true;
  std::string DiscountGroup = "BLUE";
};

struct PiggyBankRemoteConfiguration {
  int32_t DefaultMaxResets = 1;
  std::map<std::string, int32_t> MaxResetsPerLevel;

  int32_t GetMaxResets(int32_t level) const;
};

struct CoinsPiggyBankRemoteConfiguration {
  bool Enabled = false;
};

struct PremiumRemoteConfiguration {
  bool Enabled = false;
  std::string Group;  // determines the prices
};

struct ProPassPopupConfiguration {
  bool RevampEnabled = false, IsWeeklyPurchase = false, IsResizedPopup = false, StartFreeTierEnabled = false,
       ShowPriceOnDisclaimer = false;
  std::string CloseButtonBackgroundColor, CloseButtonIconColor;  // "#FF8000"; empty: the usual one
  bool CloseButtonOnRight = false;
  std::string Tags;  // such as "REVAMPED WEEKLY_ONLY"; sets the first five flags

  void ApplyTags();
  std::optional<core::Color> GetCloseButtonBackgroundColor() const;
  std::optional<core::Color> GetCloseButtonIconColor() const;
};

ENUM(SectionScrollReversePriority, int32_t, ForcedAdsDisclaimer, GemUpsell, PiggyBank, RollingOffers,
     SpecialOffers, RemoteOffers, ArenaOffers, Season, Deals, DynamicRewardOffers, Bags, Consumables,
     Boosters, Skins, Gems, Coins, MaxedCards, StringsTrade, Offerwall, Last)

struct PlayerStoreOrdering {
  bool Enabled = false;
  std::vector<std::string> ShopOrdering;

  int32_t GetShopSectionOrder(SectionScrollReversePriority section) const;
};

struct StoreScrollingConfiguration {
  float Elasticity = 0.1f, DecelerationRate = 0.005f, ScrollSensitivity = 1;
};

struct CustomLocalizationKeys {
  std::string ShopSeasonalTabName = "tab_store_season";
};

struct FreeGameDayPopupConfiguration {
  bool Enabled = false;
  std::string LifeTimeEventKey;
};

// A popup that players see only once. LifeTimeEventKey remembers that.
struct CustomOneTimePopupConfiguration {
  std::string PrefabName, AssetBundleName, LifeTimeEventKey;
  int32_t MinTour = 1, MaxTour = 9;
  bool RequiresShopUnlocked = false;
};

struct WhatsNewNotificationConfiguration {
  bool Enabled = false;
  std::string Path;
  int32_t MinMatchesToShow = 3;
};

struct MainMenuWidgets {
  bool Enabled = false;
};

// What the home screen shows by itself, and in which order.
struct MainHubPresenterConfiguration {
  int32_t ShowPopupsAmount = 1;
  std::vector<std::string> CustomPriorityTriggers, CustomPriorityTransitionTriggers,
      ColdStartPriorityTriggers, RestartPriorityTriggers, TransitionPriorityTriggers,
      HomeFocusPriorityTriggers, MandatoryTriggers;
  bool UseLegacyLogic = false, ClearFireAndForgetPool = true;
};

struct OutOfCurrencyOfferConfiguration {
  bool EnableOutOfCurrencyOffer = false;
};

}  // namespace configuration
