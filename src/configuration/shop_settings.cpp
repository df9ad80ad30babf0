/*
 * Pairs the settings of the shop, its offers and popups with quoted names, and turns settings kept
 * as text into values: discount types, colours, popup flags and the order of shop sections.
 * Unknown text leads to a fallback, such as DiscountType::Value or a section's own number, so a
 * mistake in the settings doesn't stop the shop. ApplyTags is the one method that changes its
 * struct, and has to run before the five flags are read. The section order goes through a cache
 * that all PlayerStoreOrdering objects share.
 */
#include "configuration/shop_settings.h"

#include "configuration/parse_member.h"
#include "engine/core/css_color_names.h"
#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/core/utf8.h"

// The quoted name and the member are joined by hand: renaming a member leaves its quoted name as
// it was, and a new member needs a pair of its own.
FIELDS(configuration::OfferViewConfiguration, {"BagInfoButtonEnabled", &R::BagInfoButtonEnabled})
FIELDS(configuration::OfferDiscountConfiguration, {"Group", &R::Group}, {"TriggerDsi", &R::TriggerDsi},
       {"GroupDsi", &R::GroupDsi})
FIELDS(configuration::BlackFridayPopupConfiguration, {"Enabled", &R::Enabled},
       {"MaxDiscountPercent", &R::MaxDiscountPercent})
FIELDS(configuration::ExternalStoreConfiguration, {"LoginUrl", &R::LoginUrl},
       {"RedirectPath", &R::RedirectPath})
FIELDS(configuration::RollingOfferConfiguration, {"Enabled", &R::Enabled})
FIELDS(configuration::DailyDealsConfiguration, {"NewDailyDealsEnabled", &R::NewDailyDealsEnabled})
FIELDS(configuration::StringProgressiveDiscount, {"Enabled", &R::Enabled},
       {"HardCurrencyByPack", &R::HardCurrencyByPack}, {"DiscountValues", &R::DiscountValues},
       {"DiscountGroup", &R::DiscountGroup})
FIELDS(configuration::CurrencyProgressiveDiscount, {"Enabled", &R::Enabled},
       {"DiscountGroup", &R::DiscountGroup})
FIELDS(configuration::PiggyBankRemoteConfiguration, {"DefaultMaxResets", &R::DefaultMaxResets},
       {"MaxResetsPerLevel", &R::MaxResetsPerLevel})
FIELDS(configuration::CoinsPiggyBankRemoteConfiguration, {"Enabled", &R::Enabled})
FIELDS(configuration::PremiumRemoteConfiguration, {"Enabled", &R::Enabled}, {"Group", &R::Group})
FIELDS(configuration::ProPassPopupConfiguration, {"RevampEnabled", &R::RevampEnabled},
       {"IsWeeklyPurchase", &R::IsWeeklyPurchase}, {"IsResizedPopup", &R::IsResizedPopup},
       {"StartFreeTierEnabled", &R::StartFreeTierEnabled},
       {"ShowPriceOnDisclaimer", &R::ShowPriceOnDisclaimer},
       {"CloseButtonBackgroundColor", &R::CloseButtonBackgroundColor},
       {"CloseButtonIconColor", &R::CloseButtonIconColor}, {"CloseButtonOnRight", &R::CloseButtonOnRight},
       {"Tags", &R::Tags})
FIELDS(configuration::PlayerStoreOrdering, {"Enabled", &R::Enabled}, {"ShopOrdering", &R::ShopOrdering})
FIELDS(configuration::StoreScrollingConfiguration, {"Elasticity", &R::Elasticity},
       {"DecelerationRate", &R::DecelerationRate}, {"ScrollSensitivity", &R::ScrollSensitivity})
FIELDS(configuration::CustomLocalizationKeys, {"ShopSeasonalTabName", &R::ShopSeasonalTabName})
FIELDS(configuration::FreeGameDayPopupConfiguration, {"Enabled", &R::Enabled},
       {"LifeTimeEventKey", &R::LifeTimeEventKey})
FIELDS(configuration::CustomOneTimePopupConfiguration, {"PrefabName", &R::PrefabName},
       {"AssetBundleName", &R::AssetBundleName}, {"LifeTimeEventKey", &R::LifeTimeEventKey},
       {"MinTour", &R::MinTour}, {"MaxTour", &R::MaxTour}, {"RequiresShopUnlocked", &R::RequiresShopUnlocked})
FIELDS(configuration::WhatsNewNotificationConfiguration, {"Enabled", &R::Enabled}, {"Path", &R::Path},
       {"MinMatchesToShow", &R::MinMatchesToShow})
FIELDS(configuration::MainMenuWidgets, {"Enabled", &R::Enabled})
FIELDS(configuration::MainHubPresenterConfiguration, {"ShowPopupsAmount", &R::ShowPopupsAmount},
       {"CustomPriorityTriggers", &R::CustomPriorityTriggers},
       {"CustomPriorityTransitionTriggers", &R::CustomPriorityTransitionTriggers},
       {"ColdStartPriorityTriggers", &R::ColdStartPriorityTriggers},
       {"RestartPriorityTriggers", &R::RestartPriorityTriggers},
       {"TransitionPriorityTriggers", &R::TransitionPriorityTriggers},
       {"HomeFocusPriorityTriggers", &R::HomeFocusPriorityTriggers},
       {"MandatoryTriggers", &R::MandatoryTriggers}, {"UseLegacyLogic", &R::UseLegacyLogic},
       {"ClearFireAndForgetPool", &R::ClearFireAndForgetPool})
FIELDS(configuration::OutOfCurrencyOfferConfiguration,
       {"EnableOutOfCurrencyOffer", &R::EnableOutOfCurrencyOffer})

namespace configuration {

// Counts whole days since the account's creation, in ticks of 100 ns. With TriggerDsi 2, an
// account 47 hours old gives 47 / 24 = 1 and still uses Group; from 48 hours on it uses GroupDsi.
// A creation time later than now gives zero or less, which never reaches the trigger.
DiscountType OfferDiscountConfiguration::GetDiscountType(core::DateTime createdAt, core::DateTime now) const {
  constexpr int64_t day = 864'000'000'000;
  const bool isTriggered = TriggerDsi >= 1 && (now.ticks - createdAt.ticks) / day >= TriggerDsi;
  const std::string& name = isTriggered ? GroupDsi : Group;
  const auto type = core::Parse<DiscountType>(name);
  // Logged at each call that meets the unknown name, since the result isn't kept.
  if (!type) logging::Error("There is no discount type {name}", {name});
  return type.value_or(DiscountType::Value);
}

DiscountColorGroup ParseDiscountColorGroup(std::string_view name) {
  return ParseMember<DiscountColorGroup>(name).value_or(DiscountColorGroup::BLUE);
}

// The map's keys are text, so level 12 is looked up as "12", and a key such as "012" would never
// match. An entry of 0 counts as found and is returned instead of the default.
int32_t PiggyBankRemoteConfiguration::GetMaxResets(int32_t level) const {
  const auto resets = MaxResetsPerLevel.find(std::to_string(level));
  return resets == MaxResetsPerLevel.end() ? DefaultMaxResets : resets->second;
}

void ProPassPopupConfiguration::ApplyTags() {
  // Without tags, the flags keep the values they were given one by one.
  if (core::IsBlank(Tags)) return;
  const auto tags = core::Split(Tags, ' ');
  const auto has = [&](std::string_view tag) { return std::ranges::find(tags, tag) != tags.end(); };
  // Once there is a tag, all five flags are overwritten, not just those named: "REVAMPED RESIZED"
  // sets RevampEnabled and IsResizedPopup and clears the other three, even if they were true
  // before. Tags must match exactly, including their case, and unknown ones are ignored.
  RevampEnabled = has("REVAMPED");
  IsWeeklyPurchase = has("WEEKLY_ONLY");
  IsResizedPopup = has("RESIZED");
  StartFreeTierEnabled = has("START_FREE_TIER");
  ShowPriceOnDisclaimer = has("PRICE_ON_DISCLAIMER");
}

// Reads "#FF8000" or "white". Nullopt stands for the usual colour.
static std::optional<core::Color> ReadColor(const std::string& text) {
  // Lower case makes "White" and "white" the same name. Text that names no colour goes on to
  // ParseHex unchanged.
  const auto named = core::FindCssColor(core::utf8::ToLower(text));
  return named ? named : core::Color::ParseHex(text);
}

std::optional<core::Color> ProPassPopupConfiguration::GetCloseButtonBackgroundColor() const {
  return ReadColor(CloseButtonBackgroundColor);
}

std::optional<core::Color> ProPassPopupConfiguration::GetCloseButtonIconColor() const {
  return ReadColor(CloseButtonIconColor);
}

using Sections = std::optional<std::vector<SectionScrollReversePriority>>;  // nullopt if a name is misspelt

// Parses the operators' list only when it changes, so that a mistake is logged once: the shop asks for every
// section's order.
static const Sections& SectionsOf(const std::vector<std::string>& names) {
  static std::vector<std::string> known;
  static Sections sections;
  // Stores the new list and compares the former one with it in a single step. A list with a
  // mistake is therefore remembered too, and later calls return its nullopt without parsing or
  // logging again. There is room for one list only: two that alternate would be parsed at every
  // call.
  if (std::exchange(known, names) == names) return sections;
  // Starts from an empty vector, so that no sections of the former list remain.
  sections.emplace();
  for (const std::string& name : names) {
    const auto section = ParseMember<SectionScrollReversePriority>(name);
    if (!section) {
      logging::Error("Failed to parse RemoteConfig for shop sections ordering. Invalid shop section {name}",
                     {name});
      // One wrong name discards the whole list, including the sections already read, so the shop
      // never shows half of an intended order. Names after the first wrong one aren't checked
      // until it is corrected.
      sections.reset();
      break;
    }
    sections->push_back(*section);
  }
  return sections;
}

// Returns a sort key, lower first: the section's place in the list or, if it isn't listed, the
// list's length plus its enum number. With "Gems", "Bags", Gems gets 0, Bags 1, Season 2 + 7 = 9
// and Coins 2 + 15 = 17. Unlisted sections thus follow all listed ones and keep their usual order
// among themselves.
int32_t PlayerStoreOrdering::GetShopSectionOrder(SectionScrollReversePriority section) const {
  const auto number = static_cast<int32_t>(section);
  // The enum's own order applies when there is nothing to reorder by. This also keeps empty lists
  // away from SectionsOf, whose cache starts out with an empty list and no result.
  if (!Enabled || ShopOrdering.empty()) return number;
  const Sections& sections = SectionsOf(ShopOrdering);
  if (!sections) return number;
  // A section listed twice counts at its first place. One that isn't listed gives the list's
  // length, which the next line recognises.
  const auto place = std::ranges::find(*sections, section) - sections->begin();
  return static_cast<int32_t>(place) + (place == std::ssize(*sections) ? number : 0);
}

}  // namespace configuration
