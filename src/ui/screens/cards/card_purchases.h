#pragma once

#include "engine/core/json.h"
#include "engine/core/task.h"
#include "ui/framework/client_services.h"

namespace ui {

class IWalletViewController;
class ViewController;

// A card to upgrade or to buy copies of, and the screen where this happens.
struct CardPurchase {
  std::string ItemId;
  std::string_view Location;       // for the reports: "Inventory", "DeckRecommendation"
  core::Ref<ViewController> Over;  // the screen that popups open over
  std::shared_ptr<IWalletViewController> Wallet;
  std::function<void()> Refresh;         // redraws whatever shows the card
  std::optional<int32_t> LevelCap = {};  // set by the lineup's champion
  json::Value More = json::Object();     // further values for the reports
  std::string_view GemsLocation = {};    // for reports of gem offers; empty: `Location`
};

// Upgrades the card for coins. If coins are missing, asks the player whether to pay the rest with gems. If
// gems are missing, too, offers them for money, but doesn't upgrade. Ends after the celebration. Returns true
// if the card was upgraded.
core::Task<bool> UpgradeCard(Services services, CardPurchase purchase);

// Offers the copies that the card lacks for its next level, for wildcards or gems. If it can't, tells the
// player why.
void BuyCopies(const Services& services, CardPurchase purchase, bool useGems);

}  // namespace ui
