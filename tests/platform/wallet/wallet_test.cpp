#include "platform/wallet/wallet.h"

#include "engine/core/log.h"
#include "metagame/bad_line.h"
#include "platform/api/recording_networking.h"
#include "platform/wallet/shopper.h"
#include "platform/wallet/wallet_adapters.h"

namespace platform {
namespace {

using enum WalletUpdatePolicy;

struct WalletTest : ShopperTest {
  template <class T>
  static std::string ErrorIn(const Result<T>& result) {
    const auto* const error = dynamic_cast<const WalletError*>(result.Exception().get());
    return error ? error->ToString() : "";
  }
  std::string Convert(const char* from, const char* to, int64_t amount, WalletUpdatePolicy policy) {
    return ErrorIn(Wait(GetWallet().ConvertFunds(from, to, amount, "test", policy)));
  }
  std::string Deduct(const CurrencyAmounts& amounts, WalletUpdatePolicy policy = SyncCacheWithService) {
    return ErrorIn(Wait(GetWallet().DeductFunds({"Repairs", amounts}, policy)));
  }
};

TEST_F(WalletTest, GemsBuyCoinsButCoinsNoGems) {
  Start();
  const int64_t coins = Here("softCurrency"), gems = Here("hardCurrency");
  EXPECT_EQ(GetWallet().GetConversionCosts("softCurrency", 250).Value(),
            (CurrencyAmounts{{"hardCurrency", 13}}));
  EXPECT_EQ(Convert("hardCurrency", "softCurrency", 250, SyncCacheWithService), "");
  EXPECT_EQ(analytics->Events.back(),
            R"(catalog.modules.wallet.ConvertCurrency {"earn_transaction":)"
            R"("{\"currency_type\":\"softCurrency\",\"amount\":250,\"balance\":)" +
                std::to_string(coins) +
                R"(,\"kind\":\"test\"}","spend_transaction":)"
                R"("{\"currency_type\":\"hardCurrency\",\"amount\":13,\"balance\":)" +
                std::to_string(gems) + R"(,\"kind\":\"test\"}"})");
  const logging::Capture log;
  EXPECT_TRUE(Convert("softCurrency", "hardCurrency", 1, SyncCacheWithService)
                  .starts_with("NetworkResponseError: failed converting funds: "));
  for (const bool isHere : {true, false}) {
    EXPECT_EQ(isHere ? Here("softCurrency") : There("softCurrency"), coins + 250);
    EXPECT_EQ(isHere ? Here("hardCurrency") : There("hardCurrency"), gems - 13);
  }
  // A conversion with CacheOnly holds until the service sends the next balance.
  EXPECT_EQ(Convert("hardCurrency", "softCurrency", 20, CacheOnly), "");
  EXPECT_EQ(Here("hardCurrency"), gems - 14);
  EXPECT_EQ(Wait(GetWallet().GetWalletBalance()).Value().Currencies.at("hardCurrency").Amount, gems - 13);

  const std::pair<std::string, std::string> refusals[] = {
      {Convert("hardCurrency", "hardCurrency", 1, CacheOnly), "UnknownConversionRate"},
      {Convert("hardCurrency", "pearls", 1, CacheOnly), "UnknownCurrencyType"},
      {Convert("hardCurrency", "softCurrency", -20, CacheOnly), "InvalidCurrencyAmount"},
      {Convert("hardCurrency", "softCurrency", INT64_MAX, CacheOnly), "InsufficientFunds"}};
  for (const auto& [error, type] : refusals) EXPECT_TRUE(error.starts_with(type)) << error;
  EXPECT_EQ(Here("hardCurrency"), gems - 13);
}

TEST_F(WalletTest, NothingIsTakenOrAddedInPart) {
  Start();
  const int64_t coins = Here("softCurrency"), gems = Here("hardCurrency");
  int changes = 0;
  const auto following = GetWallet().Cache().Updated.Add([&](const WalletCache&) { ++changes; });
  EXPECT_EQ(
      Deduct({{"softCurrency", 1}, {"pearls", 1}}),
      "UnknownCurrencyType: failed deducting funds for currency pearls (unknown currency): Currency type "
      "pearls does not exist.");
  EXPECT_EQ(Deduct({{"softCurrency", 1}, {"hardCurrency", gems + 1}}),
            "InsufficientFunds: failed deducting funds for currency (hardCurrency, " +
                std::to_string(gems + 1) + "): insufficient funds (cache)");
  EXPECT_EQ(
      Deduct({{"softCurrency", 1}, {"hardCurrency", -1}}),
      "InvalidCurrencyAmount: failed deducting funds for currency hardCurrency (invalid currency amount): "
      "Currency amount -1 is invalid.");
  EXPECT_TRUE(ErrorIn(GetWallet().AddFunds({"", {{"softCurrency", 1}, {"hardCurrency", -1}}}))
                  .starts_with("InvalidCurrencyAmount"));
  CurrencyGiver giver(core::Make<WalletCache>(), analytics);
  EXPECT_THROW(giver.Give({{1, "softCurrency"}}), NonExistingCurrencyException);
  EXPECT_EQ(changes, 0);
  EXPECT_EQ(EventNames(), "");

  EXPECT_EQ(Deduct({{"softCurrency", 10}, {"hardCurrency", gems}}), "");
  EXPECT_EQ(EventNames(), "wallet.SpendCurrency wallet.SpendCurrency ");
  EXPECT_EQ(There("softCurrency"), coins - 10);
  EXPECT_EQ(There("hardCurrency"), 0);
  EXPECT_TRUE(GetWallet().AddFunds({"", {{"softCurrency", INT64_MAX}}}).IsSuccessful());
  EXPECT_EQ(Here("softCurrency"), INT64_MAX);
  EXPECT_EQ(There("softCurrency"), coins - 10);
}

TEST_F(WalletTest, WhatTheGameGivesIsThereAtOnce) {
  Start();
  const int64_t gems = Here("hardCurrency");
  GetWallet().CurrencyGiver()->Give({{5, "hardCurrency"}}, "quest");
  EXPECT_EQ(Here("hardCurrency"), gems + 5);
  EXPECT_EQ(EventNames(), "wallet.EarnCurrency ");
}

TEST_F(WalletTest, CheatsWantTheOperatorsConsent) {
  Start();
  const int64_t gems = There("hardCurrency");
  const auto cheat = [&] { return Wait(GetWallet().AddFundsByCheat({"", {{"hardCurrency", 5}}})); };
  const logging::Capture log;
  EXPECT_EQ(ErrorIn(cheat()), "NetworkResponseError: failed adding funds: cheats are off");
  EXPECT_EQ(There("hardCurrency"), gems);
  Control(R"({"cheats":true})");
  EXPECT_EQ(cheat().Value().Currencies.at("hardCurrency").Amount, gems + 5);
  const auto here = Wait(GetWallet().AddFundsByCheat({"", {{"hardCurrency", 5}}}, CacheOnly));
  ASSERT_EQ(here.Value().Currencies.size(), 1u);
  EXPECT_EQ(here.Value().Currencies.at("hardCurrency").Amount, gems + 10);
}

TEST_F(WalletTest, PayingTwiceAtOnceNeverShowsTooMuch) {
  Earn("hardCurrency", 900);
  Start();
  for (const char* slow : {"/v1/wallet/deduct", "/v1/products/buy", "/v1/wallet"}) {
    Control(R"({"answers":{")" + std::string(slow) + R"(":{"delay":0.1}}})");
    const int64_t gems = There("hardCurrency");
    const auto deducting = GetWallet().DeductFunds({"Repairs", {{"hardCurrency", 20}}});
    const auto buying = GetStore().Buy({"coins1000"});
    int64_t most = 0;
    const auto watching = GetWallet().Cache().Updated.Add(
        [&](const WalletCache& cache) { most = std::max(most, cache.Currency("hardCurrency")); });
    EXPECT_TRUE(Wait(deducting).IsSuccessful());
    EXPECT_TRUE(Wait(buying).IsSuccessful());
    EXPECT_TRUE(Until([&] { return Here("softCurrency") == There("softCurrency"); })) << slow;
    EXPECT_EQ(Here("hardCurrency"), gems - 70) << slow;
    EXPECT_EQ(most, gems - 70) << slow;
  }

  const logging::Capture log;
  metagame::BadLine line("/v1/wallet/deduct", *backend);
  const auto repeated = GetWallet().DeductFunds({"Repairs", {{"hardCurrency", 20}}});
  ASSERT_TRUE(Until([&] { return line.cuts == 1; }));
  Earn("hardCurrency", 5);  // earned in the game meanwhile
  EXPECT_TRUE(Wait(repeated).IsSuccessful());
  EXPECT_EQ(Here("hardCurrency"), There("hardCurrency"));
}

TEST_F(WalletTest, AnInvalidConfigurationIsAnError) {
  const auto networking = std::make_shared<RecordingNetworking>();
  for (const std::string config : {"null", ""}) {
    networking->Answer.RawData =
        R"({"walletConfigJson":")" + config + R"(","walletBalance":{"currencies":{}}})";
    const auto data = Wait(WalletApi(networking, std::make_shared<Identification>()).Initialize());
    EXPECT_STREQ(data.Exception()->what(), "failed to deserialize wallet config JSON");
    const auto& error = dynamic_cast<const ServiceException&>(*data.Exception()).Error;
    EXPECT_EQ(error.Metadata.at("statusCode"), "500");
    EXPECT_EQ(WalletError("networkresponseERROR", "").Type, WalletErrorType::NetworkResponseError);
  }
}

struct SlowHook final : store::IConversionConfirmationHook {
  core::Task<bool> ConversionConfirmationHook(std::vector<ConversionPair>) override {
    return Answer.GetTask();
  }
  core::CompletionSource<bool> Answer;
};

TEST_F(WalletTest, AnAccountFromALoginProviderBringsItsOwnWalletAndStore) {
  constexpr auto Games = ProviderType::GooglePlayGames;
  core::ReplaceFile(core::Folders::Data() / "device-accounts.json",
                    R"({"GooglePlayGames":{"id":"g-1001","token":"test:g-1001","accessToken":"a1"}})");
  const metagame::OnlinePlayer other(*backend);
  const metagame::OnlinePlatform othersPhone(*backend, other);
  ASSERT_TRUE(Until([&] { return othersPhone->Account->IsAuthenticated(); }));
  ASSERT_FALSE(Wait(othersPhone->Account->AssociateAccountWithProvider(Games)).Error);

  Earn("hardCurrency", 900);
  Start();
  const int64_t gems = Here("hardCurrency");
  const auto former = GetStore().GetStoreContent();
  ASSERT_TRUE(Wait((*device)->Account->RecoverAccountFromProvider(Games)).Value);
  ASSERT_TRUE(Until([&] { return GetWallet().IsInitialized() && GetStore().IsInitialized(); }));
  EXPECT_EQ(Here("hardCurrency"), gems - 900);
  EXPECT_NE(GetStore().GetStoreContent(), former);
}

TEST_F(WalletTest, PlayersHaveTheirOwn) {
  const auto hook = std::make_shared<SlowHook>();
  storeOptions.ConversionConfirmationHook = hook;
  walletOptions.ConversionSource = "hardCurrency";
  std::vector<std::string> told;
  walletOptions.Initialized = [&](Wallet*, const WalletError* error) {
    told.push_back(error ? error->ToString() : "ready");
  };
  const metagame::OnlinePlayer other(*backend);
  metagame::OnlinePlatform othersPhone(*backend, other);
  ASSERT_TRUE(Until([&] { return othersPhone->Account->IsAuthenticated(); }));
  Earn("hardCurrency", 900);
  Control(R"({"answers":{"/v1/wallet/init":{"code":"DOZ-404","msg":"no config"}}})");
  const logging::Capture log;
  Build();
  ASSERT_TRUE(Until([&] { return !told.empty(); }));
  EXPECT_EQ(
      told.back(),
      "NetworkResponseError: failed initializing wallet from backend service. Please configure your game "
      "in the wallet service (backend) because a wallet config could not be found for your game: no "
      "config");
  EXPECT_TRUE(Deduct({{"hardCurrency", 1}}).starts_with("NotInitialized"));
  Control("{}");
  (*device)->Account->OnAuthenticated();
  ASSERT_TRUE(Until([&] { return GetWallet().IsInitialized(); }));
  const int64_t gems = Here("hardCurrency");

  ASSERT_TRUE(Until([&] { return GetStore().IsInitialized(); }));
  store::Product offer;
  offer.Id = offer.OfferId = "offer1";
  offer.Source = "VezoduvivezaZovod";
  offer.Price.Currencies = {{"softCurrency", 1500}};
  const auto asked = GetStore().Buy(offer, {"offer1"});
  const auto late = GetWallet().DeductFunds({"", {{"hardCurrency", 1}}});
  bool showedNobodys = false;  // whether the balance was empty until the other player's arrived
  const core::Connection watching = GetWallet().Cache().Updated.Add(
      [&](const WalletCache& cache) { showedNobodys |= cache.Balance().Currencies.empty(); });
  (*device)->Account->SwitchToRemoteAccount(other.id, other.accessToken);
  ASSERT_TRUE(Until([&] { return told.size() == 3 && late.IsEnded(); }));
  EXPECT_EQ(Here("hardCurrency"), gems - 900);
  EXPECT_TRUE(showedNobodys);
  hook->Answer.Complete(true);  // the answer for the first player must not reach the second
  EXPECT_EQ(CodeIn(Wait(asked)), "CurrencyConversionFailed");
  EXPECT_EQ(Here("hardCurrency"), gems - 900);
  (*device)->Account->OnFailedToAuthenticate({500, "later"});  // known balances stay
  EXPECT_EQ(told.size(), 3u);
}

}  // namespace
}  // namespace platform
