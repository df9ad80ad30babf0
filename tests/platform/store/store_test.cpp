/*
 * Makes purchases through the store and its wallet against a running backend, then compares
 * returned codes, analytics events and balances. Start or Build creates the store from options
 * that the fixture has filled in, and Control makes a service path answer with an error code until
 * it is called with `{}`. On its way a purchase may ask the hook to convert gems into missing
 * coins, and what was bought goes to the giver.
 */
#include "platform/store/store.h"

#include "engine/core/log.h"
#include "metagame/bad_line.h"
#include "platform/api/recording_networking.h"
#include "platform/store/store_errors.h"
#include "platform/wallet/shopper.h"

namespace platform {
namespace {

using store::Errors;

// Keeps what a purchase delivers; `Throws` makes the delivery fail.
struct Giver final : store::IContentGiver {
  void Give(const store::Content& content) override {
    if (Throws) throw core::Error("the bag is full");
    Given.push_back(content);
  }
  bool Throws = false;
  std::vector<store::Content> Given;
};

// Answers at once with `Agrees` and keeps the pairs it was asked about, so a test can check the
// rate offered.
struct Hook final : store::IConversionConfirmationHook {
  core::Task<bool> ConversionConfirmationHook(std::vector<ConversionPair> pairs) override {
    Asked = std::move(pairs);
    return core::Task<bool>::Completed(Agrees);
  }
  bool Agrees = true;
  std::vector<ConversionPair> Asked;
};

struct StoreTest : ShopperTest {
  // The options must be set before Start or Build creates the store. Tests keep the pointers and
  // can change how both behave later.
  StoreTest() {
    storeOptions.ContentGiver = giver;
    storeOptions.ConversionConfirmationHook = hook;
  }
  // Returns an offer with a price in coins, of which the player has too few.
  static store::Product Offer(int64_t coins) {
    store::Product product;
    product.Id = product.OfferId = "offer1";
    // Sources are compared exactly: the same word in lower case is refused as UnrecognizedSource.
    product.Source = "VezoduvivezaZovod";
    product.Price.Currencies = {{"softCurrency", coins}};
    return product;
  }
  const std::shared_ptr<Giver> giver = std::make_shared<Giver>();
  const std::shared_ptr<Hook> hook = std::make_shared<Hook>();
};

TEST_F(StoreTest, CoinsForGemsAreThereForTheGame) {
  Start();
  ASSERT_EQ(Here("hardCurrency"), 100);
  const auto buying = GetStore().Buy({"coins1000", store::AnalyticsPlacement::StoreListing});
  // The price has left the local balance before the purchase is waited for.
  EXPECT_EQ(Here("hardCurrency"), 50);
  const auto bought = Wait(buying);
  ASSERT_TRUE(bought.IsSuccessful());
  EXPECT_EQ(bought.Value().Currencies, (CurrencyAmounts{{"softCurrency", 1000}}));
  EXPECT_EQ(EventNames(),
            "store.BuyProductAttempted wallet.SpendCurrency store.BuyProductSucceeded store.PurchaseInfo ");
  const std::string& info = analytics->Events.back();
  EXPECT_NE(info.find(R"("currency_cost":"{\"currency_type\":\"hardCurrency\",\"amount\":50}")"), info.npos)
      << info;
  EXPECT_EQ(giver->Given.at(0).Identification->OrderIdentifier, "undefined");

  EXPECT_EQ(Wait(GetWallet().GetWalletBalance()).Value().Currencies.at("softCurrency").Amount, 2000);
  // A fresh login must show the same balances: 1000 + 1000 coins and 100 - 50 gems.
  const metagame::OnlinePlayer game(*backend);  // the game's next start
  const json::Value login = Wait(game.queue->RequestAsync(
      "metagame.playerHandler.getPlayer", json::Object({{"accessToken", player->accessToken}})));
  const std::string document = json::Write(login);
  EXPECT_NE(document.find(R"("softCurrency":2000)"), document.npos);
  EXPECT_NE(document.find(R"("hardCurrency":50)"), document.npos);
}

TEST_F(StoreTest, AGiftIsFreeOnceADay) {
  Start();
  // `gift` points into this content, so `before` must stay alive to the end, even after a request
  // has replaced the store's content.
  const auto before = GetStore().GetStoreContent();
  const int64_t coins = There("softCurrency");
  const store::StoreCache& cache = GetStore().Cache();
  EXPECT_EQ(cache.GetAllProducts().size(), before->Products.size());
  EXPECT_EQ(cache.GetProduct("gift").Supply, 1);
  EXPECT_THROW(cache.GetProduct("Gift"), store::ProductNotFound);
  const auto gift = std::ranges::find(before->Products, "gift", &store::Product::Id);
  ASSERT_NE(gift, before->Products.end());
  EXPECT_TRUE(gift->Price.Currencies.empty());
  EXPECT_EQ(gift->AvailabilityEnd - gift->AvailabilityStart, std::chrono::hours(24));
  EXPECT_TRUE(Wait(GetStore().Buy({"gift"})).IsSuccessful());
  EXPECT_EQ(There("softCurrency"), coins + 50);
  EXPECT_EQ(gift->Supply, 0);

  const logging::Capture log;
  const auto second = Wait(GetStore().Buy({"gift"}));
  EXPECT_EQ(CodeIn(second), "ResponseError");
  EXPECT_STREQ(second.Exception()->what(), "the player has bought all of it");
  EXPECT_TRUE(EventNames().ends_with("store.BuyProductFailed "));
  EXPECT_EQ(There("softCurrency"), coins + 50);
  EXPECT_EQ(BuyingFails({"common"}), "ProductNotFound");  // not listed, as its price depends on the player
  ASSERT_TRUE(Wait(GetStore().RequestStoreContent()).IsSuccessful());
  // Two attempts, the refused one included, have taken the old content's supply from 1 through 0
  // to -1. The new content says 0.
  EXPECT_EQ(gift->Supply, -1);  // `gift` belongs to the content before this request
  EXPECT_EQ(std::ranges::find(GetStore().GetStoreContent()->Products, "gift", &store::Product::Id)->Supply,
            0);
}

TEST_F(StoreTest, ALostAnswerCostsNothingMore) {
  Start();
  for (const bool isKilled : {false, true}) {
    metagame::BadLine line("/v1/products/buy", *backend);
    // Brings the gems back to 100, adding 0 in the first round and 50 in the second.
    Earn("hardCurrency", 100 - There("hardCurrency"));
    ASSERT_TRUE(Wait(GetWallet().GetWalletBalance()).IsSuccessful());
    const int64_t coins = There("softCurrency");
    const logging::Capture log;
    const auto buying = GetStore().Buy({"coins1000"});
    // The first answer gets lost, and the second must tell of the same purchase: gems fall by 50
    // once and coins grow by 1000 once. In the second round the backend is replaced in between, so
    // the record of the purchase must outlive it.
    ASSERT_TRUE(Until([&] { return line.cuts == 1; }));
    if (isKilled) {
      backend.reset();
      StartBackend();
      line.LeadTo(*backend);
    }
    EXPECT_TRUE(Wait(buying).IsSuccessful());
    EXPECT_EQ(line.answers, 2);
    EXPECT_EQ(There("hardCurrency"), 50);
    EXPECT_EQ(There("softCurrency"), coins + 1000);
  }
  const std::string names = EventNames();
  EXPECT_EQ(std::ranges::count(names, 'I'), 2);  // "PurchaseInfo" is the only name with an I
}

TEST_F(StoreTest, IsReadySoonAfterItsService) {
  Control(R"({"answers":{"/v1/store-content":{"code":"DOZ-503"}}})");
  const logging::Capture log;
  Build();
  ASSERT_TRUE(Until([&] { return GetWallet().IsInitialized(); }));
  // The wallet is ready without the store, whose content is refused for this whole minute.
  core::Frame::Step(1, 60);
  EXPECT_FALSE(GetStore().GetStoreContent());
  EXPECT_EQ(BuyingFails({"coins1000"}), "NotInitialized");
  Control("{}");
  // No second Initialize is needed: the store goes on asking by itself.
  ASSERT_TRUE(Until([&] { return GetStore().IsInitialized(); }));
  EXPECT_TRUE(Wait(GetStore().Buy({"coins1000"})).IsSuccessful());
}

TEST_F(StoreTest, BeginsAgainAfterARefusal) {
  int failures = 0;
  // A null pointer tells of a failed start. The test waits for two of them before it calls
  // Initialize on both.
  storeOptions.StoreInitialized = [&](platform::Store* store, const Error*) { failures += !store; };
  walletOptions.Initialized = [&](Wallet* wallet, const WalletError*) { failures += !wallet; };
  Control(R"({"answers":{"/v1/store-content":{"code":"DOZ-404"},"/v1/wallet/init":{"code":"DOZ-503"}}})");
  const logging::Capture log;
  Build();
  ASSERT_TRUE(Until([&] {
    core::Frame::Step(1);
    return failures == 2;
  }));
  Control("{}");
  GetStore().Initialize();
  GetWallet().Initialize();
  EXPECT_TRUE(Until([&] { return GetStore().IsInitialized() && GetWallet().IsInitialized(); }));
}

TEST_F(StoreTest, GemsMakeUpForMissingCoinsIfThePlayerAgrees) {
  walletOptions.ConversionSource = "hardCurrency";
  Earn("hardCurrency", 400);
  Start();
  const logging::Capture log;
  const auto buy = [&] { return CodeIn(Wait(GetStore().Buy(Offer(1500), {"offer1"}))); };
  hook->Agrees = false;
  EXPECT_EQ(buy(), "CurrencyConversionDeclined");
  // The player has 1000 of 1500 coins. The missing 500 cost 25 gems, at 20 coins a gem.
  EXPECT_EQ(hook->Asked, (std::vector<ConversionPair>{{{25, "hardCurrency"}, {500, "softCurrency"}}}));
  hook->Agrees = true;
  Control(R"({"answers":{"/v1/wallet/convert":{"code":"DOZ-403"}}})");
  EXPECT_EQ(buy(), "CurrencyConversionFailed");
  // Neither a declined nor a failed conversion sends BuyProductFailed; only the attempts are
  // recorded.
  EXPECT_EQ(EventNames(), "store.BuyProductAttempted store.BuyProductAttempted ");
  EXPECT_EQ(Here("hardCurrency"), 500);
  EXPECT_TRUE(giver->Given.empty());

  Control("{}");
  store::Product dear = Offer(1500);
  // 25 gems for coins and 490 for the price make 515, more than the 500 there are.
  dear.Price.Currencies["hardCurrency"] = 490;  // the conversion needs these gems, too
  EXPECT_EQ(CodeIn(Wait(GetStore().Buy(dear, {"offer1"}))), "CurrencyConversionFailed");
  EXPECT_EQ(There("hardCurrency"), 500);
  EXPECT_EQ(buy(), "");
  // This leaves 355 gems and 3500 coins. The 1500 coins named in Offer are not taken: the service
  // sells offer1 on its own terms, 2000 coins for 120 gems.
  EXPECT_EQ(There("hardCurrency"), 500 - 25 - 120);
  EXPECT_EQ(There("softCurrency"), 1000 + 500 + 2000);
  const auto succeeded = std::ranges::find_if(analytics->Events, [](const std::string& event) {
    return event.find("BuyProductSucceeded") != event.npos;
  });
  ASSERT_NE(succeeded, analytics->Events.end());
  EXPECT_NE(succeeded->find(R"("converted_currencies":"true")"), succeeded->npos);
}

TEST_F(StoreTest, EveryAttemptEndsWhateverFails) {
  Start();
  const logging::Capture log;
  giver->Throws = true;
  // A purchase whose content cannot be given ends with an error and leaves the gems at 100.
  EXPECT_EQ(BuyingFails({"coins1000"}), "500");
  giver->Throws = false;
  EXPECT_EQ(There("hardCurrency"), 100);
  EXPECT_EQ(BuyingFails({"coins1000"}), "");
  // There are too few gems left to convert.
  EXPECT_EQ(BuyingFails({"coins1000"}), "CurrencyConversionFailed");
  EXPECT_EQ(BuyingFails({"nothing"}), "ProductNotFound");

  store::Product offer = Offer(1);
  offer.Price.Currencies = {{"pearls", 1}};
  EXPECT_EQ(CodeIn(Wait(GetStore().Buy(offer, {"offer1"}))), "PurchaseFailed");
  offer.Source = "vezoduvivezazovod";
  EXPECT_EQ(CodeIn(Wait(GetStore().Buy(offer, {"offer1"}))), "UnrecognizedSource");

  struct Broken final : IAnalyticsLogger {
    void LogEvent(const std::string&, const AnalyticsParameters&, bool) override {
      throw core::Error("full");
    }
  };
  // A logger that throws on each event must not turn a successful purchase into a failed one.
  analytics->AddLogger(std::make_shared<Broken>());
  EXPECT_EQ(BuyingFails({"gift"}), "");
}

TEST_F(StoreTest, AnAnswerThatCannotBeReadSellsNothing) {
  const auto networking = std::make_shared<RecordingNetworking>();
  const store::StoreApi api(networking, std::make_shared<Identification>());
  const auto load = [&](const std::string& products) {
    networking->Answer.RawData = R"({"storeContent":{"sections":[],"products":[)" + products + "]}}";
    return Wait(api.RequestStoreContent({}));
  };
  const std::string goods = R"("content":{})", price = R"("price":{})";
  const auto read =
      load("{" + goods + "," + price + R"(,"availabilityStartTime":"2024-05-01T10:00:00+02:00"})");
  ASSERT_TRUE(read.IsSuccessful());
  // Ten o'clock at +02:00 is eight in UTC. The end time is missing and becomes DateTime::Min.
  EXPECT_EQ(read.Value().Products.at(0).AvailabilityStart, *core::DateTime::FromDate(2024, 5, 1, 8));
  EXPECT_EQ(read.Value().Products.at(0).AvailabilityEnd, core::DateTime::Min);
  // One unreadable product spoils the whole answer: its price or content is missing, its price is
  // null, or a time is present but empty.
  for (const std::string& product : {"{" + goods + "}", "{" + price + "}", "{" + goods + R"(,"price":null})",
                                     "{" + goods + "," + price + R"(,"availabilityEndTime":""})"})
    EXPECT_EQ(CodeIn(load(product)), "ResponseError") << product;
  networking->Answer.RawData = "{}";
  EXPECT_EQ(CodeIn(Wait(api.RequestStoreContent({}))), "ResponseError");
  EXPECT_EQ(CodeIn(Wait(api.BuyProduct({}, {}))), "ResponseError");
}

}  // namespace
}  // namespace platform
