#pragma once

#include "engine/core/json.h"
#include "engine/core/task.h"
#include "ui/framework/client_services.h"

namespace ui {

class IWalletViewController;
class ViewController;

// Where a card is upgraded or completed.
struct CardPurchase {
  std::string ItemId;
  std::string_view Location;       // for the reports: "Inventory", "DeckRecommendation"
  core::Ref<ViewController> Over;  // the screen below whatever is shown
  std::shared_ptr<IWalletViewController> Wallet;
  std::function<void()> Refresh;         // what shows the card: it has changed
  std::optional<int32_t> LevelCap = {};  // that its lineup's champion sets
  json::Value More = json::Object();     // that the reports say
  std::string_view GemsLocation = {};    // for those of the gems that are offered; empty: the one above
};

// Pays with coins; missing ones with gems, if the player agrees; missing gems are offered for money, after which he
// decides anew. Ends once the new level has been celebrated. True: it has one.
core::Task<bool> UpgradeCard(Services services, CardPurchase purchase);

// The copies that its next level lacks, for wildcards or gems. Says why when there is nothing to buy.
void BuyCopies(const Services& services, CardPurchase purchase, bool useGems);

}  // namespace ui
