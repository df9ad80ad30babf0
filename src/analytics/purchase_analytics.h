#pragma once

#include "analytics/catalog/impression_metadata.h"
#include "engine/core/json.h"
#include "engine/core/ordered_map.h"
#include "metagame/model/shop/metagame_piggy_bank_config.h"

namespace metagame {
struct Offer;
struct PackReward;
struct PurchasePackData;
enum class ProductKind : int32_t;
}  // namespace metagame

namespace analytics {

// What was in a piggy bank when it was shown or sold.
struct PiggyBankOnSale {
  int32_t Level = 0, PercentageFull = 0, CostToOpen = 0;
  bool IsFull = false;
  std::string_view BagType;
  std::vector<metagame::PiggyBankReward> Rewards;
};
struct CoinsBankOnSale {
  int32_t SoftCurrency = 0, Multiplier = 0, TimesBought = 0;
  bool MaxedOut = false;
  std::string_view PackId;
};

// Something that is for sale at one place on the screens. The same record is used from its first appearance
// to its purchase. Unknown texts are "Null", as the tools that evaluate events expect.
struct PurchaseAnalyticsDTO {
  using Amounts = core::OrderedMap<std::string, int64_t>;  // by id

  Amounts CurrencyContent, ItemContent;
  std::vector<std::string> Items;  // "id: amount"
  catalog::ImpressionKind ImpressionKind{};
  double Price = 0;
  std::string Location = "Null", ProductId = "Null", ProductKind = "Null", ProductName = "Null";
  std::string ImpressionId;
  std::string TransactionId = "Null";
  catalog::RevenueType RevenueType{};
  json::Value Metadata = json::Object();

  // `priceText` comes from the device's store. It is empty for things that aren't sold for money.
  static PurchaseAnalyticsDTO FromPurchasePack(const metagame::PurchasePackData& pack,
                                               std::string_view priceText, std::string_view location,
                                               metagame::ProductKind kind,
                                               catalog::ImpressionKind impressionKind,
                                               std::string_view impressionId = {});
  static PurchaseAnalyticsDTO FromOffer(const metagame::Offer& offer, std::string_view priceText,
                                        int64_t secondsRemaining, std::string_view location,
                                        catalog::ImpressionKind impressionKind);
  // For the pass, offered in one of its popups. `period` is what the player chose.
  static PurchaseAnalyticsDTO FromSubscription(const std::string& sku, std::string_view priceText,
                                               std::string_view location, std::string_view period,
                                               std::string_view popupKind, bool isAutoShow, bool isFree);
  static PurchaseAnalyticsDTO FromPiggyBank(std::string_view sku, std::string_view priceText,
                                            const PiggyBankOnSale& bank, std::string_view location);
  static PurchaseAnalyticsDTO FromCoinsPiggyBank(std::string_view sku, std::string_view priceText,
                                                 const CoinsBankOnSale& bank, std::string_view location);
  static PurchaseAnalyticsDTO FromChampionsBadge(const metagame::PurchasePackData& pack,
                                                 std::string_view priceText, std::string_view location,
                                                 bool isLastChance);
  // Anything in a popup that isn't a pack. The caller fills in the contents and metadata.
  static PurchaseAnalyticsDTO FromPopup(std::string_view sku, std::string_view priceText,
                                        std::string_view location, metagame::ProductKind kind);
};

// For screens that sell things. Reports the contents once each time the screen opens, and keeps the
// impressions' ids for purchases.
class ContentImpressionLog {
 public:
  bool BeginPresentation();  // false if the screen is open already
  void EndPresentation() { _isPresented = false; }

  // `logImpression` reports the content and returns the impression's id. It is called once in each
  // presentation.
  const std::string& ImpressOnce(const std::string& contentId,
                                 const std::function<std::string()>& logImpression);
  void Record(const std::string& contentId, std::string impressionId);
  std::string ImpressionIdFor(const std::string& contentId) const;  // empty: it wasn't shown

 private:
  std::map<std::string, std::string> _impressionIdsByContentId;
  bool _isPresented = false;
};

double ParsePrice(std::string_view priceText);             // of "$4.99"; 0 if the text isn't a price
double GetNormalizedIAPPrice(std::string_view priceText);  // cut to cents

// Returns a pack's contents without currencies, in the form of PurchaseAnalyticsDTO::Items. Adds each amount
// to `contents`.
std::vector<std::string> GetClaimableItems(const metagame::PackReward& reward,
                                           PurchaseAnalyticsDTO::Amounts& contents, bool withTitles);
PurchaseAnalyticsDTO::Amounts GetCurrencies(const metagame::PackReward& reward);

}  // namespace analytics
