#pragma once

#include "backend/wallet.h"
#include "metagame/online_platform.h"
#include "platform/api/recording_analytics.h"
#include "platform/store/adapters.h"
#include "platform/store/store.h"
#include "platform/wallet/service_calls.h"
#include "platform/wallet/wallet.h"

namespace platform {

// A player of a game that uses the platform's store and wallet.
struct ShopperTest : metagame::OnlineTest {
  ShopperTest() {
    StartBackend();
    player = std::make_unique<metagame::OnlinePlayer>(*backend);
  }

  void Start() {
    Build();
    ASSERT_TRUE(Until([&] { return GetStore().IsInitialized() && GetWallet().IsInitialized(); }));
    analytics->Events.clear();
  }
  void Build() {
    device = std::make_unique<metagame::OnlinePlatform>(*backend, *player, [this](auto& builder) {
      builder.WithAnalytics("", {.CustomAnalytics = analytics})
          .WithWallet(walletOptions)
          .WithStore(storeOptions);
    });
  }
  platform::Store& GetStore() const { return *(*device)->Store; }
  Wallet& GetWallet() const { return *(*device)->Wallet; }

  // Here returns a balance as known on the device, There the back end's.
  int64_t Here(const char* currency) const { return GetWallet().Cache().Currency(currency); }
  int64_t There(const char* currency) const {
    return backend::Wallet::BalanceOf(*backend->GetServices().players.Find(player->id), currency);
  }
  void Earn(const char* currency, int64_t amount) const {
    backend->GetServices().Change([&] {
      return backend::Wallet(*backend->GetServices().players.Find(player->id)).Add(currency, amount);
    });
  }
  void Control(const std::string& controls) const {
    core::ReplaceFile(core::Folders::Data() / "backend" / "controls.json", controls);
  }
  std::string EventNames() const {
    constexpr std::string_view ours = "catalog.modules.";
    std::string names;
    for (const std::string& event : analytics->Events)
      if (event.starts_with(ours)) names += event.substr(ours.size(), event.find(' ') - ours.size()) + " ";
    return names;
  }
  // Returns the error's code, or an empty string.
  std::string BuyingFails(const store::PurchaseParams& purchase) {
    const auto result = Wait(GetStore().Buy(purchase));
    return CodeIn(result);
  }
  template <class T>
  static std::string CodeIn(const Result<T>& result) {
    const auto* const error = dynamic_cast<const ServiceException*>(result.Exception().get());
    return error ? error->Error.Code : "";
  }

  const std::shared_ptr<RecordingAnalytics> analytics = std::make_shared<RecordingAnalytics>();
  WalletOptions walletOptions;
  StoreOptions storeOptions;
  std::unique_ptr<metagame::OnlinePlayer> player;
  std::unique_ptr<metagame::OnlinePlatform> device;
};

}  // namespace platform
