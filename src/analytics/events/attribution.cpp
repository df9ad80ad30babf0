#include "analytics/milestone_tracker.h"
#include "analytics/reporting.h"
#include "configuration/runtime_configuration.h"
#include "foundation/device/current_device.h"
#include "foundation/metrics/facebook_analytics.h"
#include "metagame/model/shop/buy_info.h"
#include "platform/modules/firebase_wrapper.h"

namespace analytics {

// True for devices whose owners spend more than others.
static bool IsHighArpuDevice(std::string_view model) {
  constexpr std::array<std::string_view, 46> models{
      "SM-N970F",      "SM-N970U",      "SM-N971N",      "SM-N975F",  "SM-N976B", "SM-N975U", "SM-N976N",
      "SM-N960F",      "SM-N950U",      "SM-N950N",      "SM-N960U",  "SM-N960N", "SM-G973F", "SM-G973U",
      "SM-G973N",      "SM-G977N",      "SM-G975F",      "SM-G975U",  "SM-G975N", "SM-G970F", "SM-G970U",
      "SM-G970N",      "SM-G960F",      "SM-G960U",      "SM-G960U1", "SM-G960N", "SM-G965F", "SM-G965U",
      "SM-G965N",      "LYA-L29",       "BLA-L29",       "BLA-L09",   "LYA-L09",  "MI 9",     "Mi 9T Pro",
      "ONEPLUS A5010", "ONEPLUS A6003", "ONEPLUS A6013", "GM1913",    "GM1903",   "VOG-L29",  "VOG-L09",
      "Pixel 2 XL",    "Pixel 3",       "Pixel 3 XL",    "Pixel 3a"};
  return std::ranges::any_of(models, [&](std::string_view known) { return model.find(known) != model.npos; });
}

void RudaraAnalytics::EvaluateMilestones() {
  if (!_singularMilestones) return;
  try {
    _singularMilestones->EvaluateMatchMilestones(Player().TotalMatches);
  } catch (const std::exception& error) {
    logging::Error(error, "Milestones can't be followed");
  }
}

// Tells advertisers what a purchase is worth.
void RudaraAnalytics::SendRevenue(const metagame::IAPProduct& product, float price,
                                  std::string_view transactionId) {
  const auto log = [&](std::string_view event) {
    Log(event, [&] { return json::Object({{"transactionId", transactionId}}); });
  };
  if (product.Type == metagame::IAPProductType::Consumable) {
    log("PurchaseCompleted.AdjustConsumableIAP");
    SendAttributionEvent("PT");
    SendAttributionEvent(price <= 5 ? "PT_low" : price <= 25 ? "PT_mid" : "PT_high");
  } else if (price > 0) {
    log("PurchaseCompleted.AdjustSubscriptionEvent");
    SendAttributionEvent("AT");
    SendAttributionEvent("PT");
  } else {
    log("PurchaseCompleted.AdjustFreeTrialConversion");
    SendAttributionEvent("FT");
  }
  if (IsHighArpuDevice(foundation::CurrentDevice().model)) SendAttributionEvent("PT_device|T1");
  if (price <= 0) return;
  Log("PurchaseCompleted.FacebookPurchase", [&] {
    return json::Object({{"value", price},
                         {"currency", "null"},
                         {"rudara_purchase_sku", product.ProductId},
                         {"event_id", transactionId}});
  });
  if (_services.Facebook)
    _services.Facebook->LogPurchase(
        price, "", {{"rudara_purchase_sku", product.ProductId}, {"event_id", std::string(transactionId)}});
}

void RudaraAnalytics::StartSession() {
  Log("RudaraStartSession", [&](const PlayerFacts& player) {
    return json::Object({{"Locale", Locale()}, {"Mu", player.Mu}, {"Sigma", player.Sigma}});
  });
  if (!_services.Module) return;
  const PlayerFacts player = PlayerOrNobody();
  const auto championTrophies = [this] {
    std::vector<int32_t> trophies;
    for (const auto& [champion, most] : Collection().CharacterMaxTrophies) trophies.push_back(most);
    return trophies;
  };
  try {
    _singularMilestones = std::make_unique<SingularMilestoneTracker>(
        [this](std::string_view event) { SendAttributionEvent(event); }, championTrophies,
        player.TotalMatches);
  } catch (const std::exception& error) {
    logging::Error(error, "Milestones can't be followed");
  }
  for (const std::string& milestone : player.Milestones)
    if (!milestone.empty()) SendAttributionEvent(milestone);
}

void RudaraAnalytics::AppOpened() {
  if (!_services.Module || !PlayerOrNobody().IsFirstSession) return;
  const bool hasSuffix = _services.Configuration->RemoteConfiguration().UseNewManualFirebaseEventsSuffix;
  platform::FirebaseWrapper::LogAnalyticsEvent(hasSuffix ? "first_open_new" : "first_open", json::Object());
}

}  // namespace analytics
