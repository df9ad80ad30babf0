/*
 * Builds purchase reports for two minigames on top of PurchaseAnalyticsDTO::FromPopup, which fills
 * in the price, the location and the product's id and kind. Each function picks the product kind
 * from the state of the game or the chosen option, then adds contents and metadata.
 */
#include "analytics/minigame_purchases.h"

#include "foundation/security/unique_id.h"
#include "metagame/model/shop/offer.h"
#include "metagame/tower/tower_of_fortune_provider.h"

namespace analytics {

PurchaseAnalyticsDTO FromPopABarrelGoldenClockOption(std::string_view sku, std::string_view priceText,
                                                     int32_t option, std::string_view location) {
  using enum metagame::ProductKind;
  constexpr const char* product = "popABarrelGoldenClock";
  PurchaseAnalyticsDTO purchase = PurchaseAnalyticsDTO::FromPopup(
      sku, priceText, location,
      option == 1 ? PopABarrelGoldenClockSingleClockOption : PopABarrelGoldenClockManyClocksOption);
  purchase.ProductName = product;
  // Both maps get the same single entry: option 2 gives {"popABarrelGoldenClock": 2} in each.
  purchase.CurrencyContent = purchase.ItemContent = {{product, option}};
  // Each call makes a new id, so two reports built for the same purchase differ in it.
  purchase.TransactionId = foundation::UniqueId::Generate().ToString();
  purchase.Metadata = json::Object({{"Option", option}});
  return purchase;
}

PurchaseAnalyticsDTO FromTowerOfFortuneProvider(const metagame::TowerOfFortuneProvider& tower,
                                                std::string_view sku, std::string_view priceText) {
  using enum metagame::ProductKind;
  // The kind depends on whether play has started, so read the tower before the purchase changes
  // its state.
  PurchaseAnalyticsDTO purchase = PurchaseAnalyticsDTO::FromPopup(
      sku, priceText, "LuckyCanMachine",
      tower.HasStartedPlaying() ? LuckyCanMachineContinue : LuckyCanMachineEntry);
  for (const auto& [id, amount] : tower.GetPendingRewards()) purchase.ItemContent[id] = amount;
  purchase.Metadata = json::Object({{"Floor", tower.GetCurrentFloor().DisplayFloorNumber},
                                    {"IsOnPlayingState", tower.IsOnPlayingState()},
                                    {"IsOnContinueState", tower.IsOnContinueState()}});
  return purchase;
}

}  // namespace analytics
