/*
 * Plays through offer popups from the game's side: a player, a phone and a test store work against
 * a started back end, and the UI driver clicks what is on screen. Popups and offers are fetched
 * and cached, a click asks the store to buy, the back end confirms the order, and listeners are
 * told what was bought. The tests then break or repeat steps of that path with restarts, other
 * players, forced answers and changed prices. The store, analytics and game objects live in the
 * fixture, so they outlast a restart of the phone.
 */
#include "platform/offers/popup_offers.h"

#include "backend/documents.h"
#include "backend/wallet.h"
#include "engine/core/engine_test.h"
#include "engine/ui/driver.h"
#include "foundation/device/native_popups.h"
#include "foundation/network/secure_networking.h"
#include "foundation/tasks/engine_main_thread_dispatcher.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/shop/metagame_shop_config.h"
#include "metagame/online_platform.h"
#include "platform/api/recording_analytics.h"
#include "platform/api/recording_networking.h"
#include "platform/http/platform_networking.h"
#include "platform/popups/popup_service.h"
#include "platform/popups/resource_manager.h"

namespace platform {
namespace {

using metagame::OnlinePlatform;
using metagame::OnlinePlayer;

// Answers the store's dialog inside Show itself: button 0 pays and button 1 cancels, so a purchase
// never waits for a player.
struct Buyer final : foundation::INativePopupHandler {
  void Show(const std::string&, const std::string&, std::vector<std::string>,
            std::function<void(int32_t)> onClosed) override {
    onClosed(Pays ? 0 : 1);
  }
  bool Pays = true;
};

// Lets a test choose what the game says of a popup: Fails makes the check throw, and only
// otherwise does Sells count.
struct Game final : IPopupGameHandler {
  void ExecutePopupClickAction(const PopupAction& action) override { Actions.push_back(action.Name); }
  bool MayGameShowPopups() override { return true; }
  bool ValidatePopup(const PopupData*, const Offer&) override {
    if (Fails) throw core::Error("no idea");
    return Sells;
  }
  std::vector<std::string> Actions;
  bool Sells = true, Fails = false;
};

// A player of a game that uses the platform's popups, which are those that come with this game.
struct PopupOffersTest : metagame::OnlineTest {
  void Start() {
    // The later steps need the earlier ones: the player is made on the back end, Stock reads its
    // shop configuration, Device uses the player, and Listen subscribes to that device.
    foundation::EngineMainThreadDispatcher::Initialize();
    StartBackend();
    player = std::make_unique<OnlinePlayer>(*backend);
    Stock();
    device = Device();
    Listen();
  }
  // Builds a phone for the same player. Game id 4 is the one in the request paths that the tests
  // force or intercept.
  std::unique_ptr<OnlinePlatform> Device() {
    return std::make_unique<OnlinePlatform>(*backend, *player, [this](auto& builder) {
      builder.WithAnalytics("", {.CustomAnalytics = analytics})
          .WithLiveOps({.GameId = 4})
          .WithPopupOffers(
              {.PopupGameHandler = game, .PopupLooks = {.Fonts = {{"default", &ui::Font::Bold()}}}}, store);
    });
  }
  void Stock() {  // tells the store its products, as the game does at its start
    std::vector<foundation::StoreProduct> products;
    for (const auto& [sku, product] : backend->GetServices().documents.Configs().ShopConfig->Skus())
      products.push_back({sku, product.LocalizedPrice});
    store->SetProducts(std::move(products));
  }
  // The subscription belongs to the present device's popups, so it has to be made again after a
  // restart or the purchases go unseen.
  void Listen() {
    listening = (*device)->Popups->Purchases()->OnPurchaseSucceeded([this](const Purchase& purchase) {
      for (const auto& [currency, amount] : purchase.Product.Content.Currencies)
        bought.push_back(currency + " " + std::to_string(amount));
    });
  }
  void Restart() {
    device->Restart();
    Listen();
  }

  PopupOffers& Popups() const { return *(*device)->Popups; }
  bool IsShown() const { return t.Shown("Popup canvas"); }
  // Waits for the cache first, as an unknown id is refused with 404. Success means only that the
  // request was accepted: a popup the game won't sell or a one-time offer already bought still
  // doesn't appear.
  void Show(const std::string& popup) {
    ASSERT_TRUE(Until([&] { return Popups().GetCachedPopups().Value().contains(popup); }));
    EXPECT_TRUE(Popups().TryShowingPopupById(popup).IsSuccessful());
  }
  // Reads the balance from the back end, so it shows what was really granted and not the phone's
  // view.
  int64_t Gems() const { return backend::Wallet(*player->account).Balance("hardCurrency"); }
  void Answer(const std::string& path, const char* code) {  // sets the back end's answer from now on
    // Every call writes the file anew, so earlier answers are dropped, and a null code leaves no
    // forced answer at all.
    json::Value answers = json::Object();
    if (code) answers.Set(path, json::Object({{"code", code}}));
    core::ReplaceFile(core::Folders::Data() / "backend" / "controls.json",
                      json::Write(json::Object({{"answers", answers}})));
  }

  const std::shared_ptr<RecordingAnalytics> analytics = std::make_shared<RecordingAnalytics>();
  const std::shared_ptr<Game> game = std::make_shared<Game>();
  const std::shared_ptr<Buyer> buyer = std::make_shared<Buyer>();
  const std::shared_ptr<foundation::IStore> store = std::make_shared<foundation::TestStore>(buyer);
  std::unique_ptr<OnlinePlayer> player;
  std::unique_ptr<OnlinePlatform> device;
  core::Connection listening;
  std::vector<std::string> bought;
  ui::Driver t;
};

TEST_F(PopupOffersTest, TheSecondPackBringsWhatItSays) {
  Start();
  std::vector<std::string> told;
  const core::Connection delivered =
                             Popups().OnPopupDelivered.Add([&](auto&id) { told.push_back("shown " + id); }),
                         clicked =
                             Popups().OnPopupClicked.Add([&](auto&id) { told.push_back("clicked " + id); });
  const int64_t gems = Gems();
  Show("gem-rush");
  const auto popups = Popups().GetCachedPopups();
  const OfferData& pack = popups.Value().at("gem-rush").Offers.at(1);
  ASSERT_EQ(pack.Rewards.size(), 1);
  EXPECT_EQ(pack.Rewards[0].Id + " " + std::to_string(pack.Rewards[0].Quantity), "hardCurrency 650");
  EXPECT_EQ(pack.Type, "pack");
  ASSERT_TRUE(Until([&] { return IsShown(); }));
  // The path counts from one, so div[2] is the offer at index 1.
  EXPECT_EQ(t.Read("div[2]/button"), "$4.99");
  t.Click("div[2]/button");
  ASSERT_TRUE(Until([&] { return !bought.empty() && told.size() == 2; }));
  EXPECT_EQ(bought, std::vector<std::string>{"hardCurrency 650"});
  EXPECT_EQ(Gems(), gems + 650);
  EXPECT_EQ(told, (std::vector<std::string>{"shown gem-rush", "clicked gem-rush"}));
  EXPECT_EQ(game->Actions, std::vector<std::string>{"buyoffer"});
  EXPECT_FALSE(IsShown());
  EXPECT_TRUE(store->UndeliveredOrders("platform").empty());
}

TEST_F(PopupOffersTest, AOneTimeOfferIsGoneOnAllDevices) {
  Start();
  Show("welcome");
  ASSERT_TRUE(Until([&] { return IsShown(); }));
  std::string error;
  const core::Connection failing =
      Popups().OnPurchaseError.Add([&](const PopupOffersError& failure) { error = failure.ToString(); });
  buyer->Pays = false;
  t.Click("button");
  // A cancelled payment reports an error and leaves the popup open for another try.
  ASSERT_TRUE(Until([&] { return !error.empty() && IsShown(); }));
  EXPECT_EQ(error, "1: failed to purchase offer welcome; purchase error: Cancelled");

  buyer->Pays = true;
  t.Click("button");
  ASSERT_TRUE(Until([&] { return !bought.empty(); }));
  // Round 0 asks on the phone that bought, round 1 after its restart and round 2 on a new phone.
  for (int start = 0; start < 3; ++start) {
    Show("welcome");
    t.Step(5);
    EXPECT_FALSE(IsShown()) << start;
    const auto offers = Wait((*device)->Offers->GetOffers());
    ASSERT_TRUE(offers.IsSuccessful());
    EXPECT_EQ(offers.Value().size(), 1);  // only the gem rush is left
    if (start == 0)
      Restart();
    else
      device = Device();  // a new phone
  }
}

TEST_F(PopupOffersTest, AnotherPlayerGetsTheirOwnOffersAtOnce) {
  Start();
  Show("welcome");
  ASSERT_TRUE(Until([&] { return IsShown(); }));
  t.Click("button");
  ASSERT_TRUE(Until([&] { return !bought.empty(); }));
  ASSERT_EQ(Wait((*device)->Offers->GetOffers()).Value().size(), 1) << "the welcome is sold once";

  const OnlinePlayer other(*backend);
  const OnlinePlatform othersPhone(*backend, other);
  ASSERT_TRUE(Until([&] { return othersPhone->Account->IsAuthenticated(); }));
  (*device)->NetworkClient->UseTransport([](http::Request request) {
    // The offers request gets an empty list as its answer; everything else goes to the back end.
    if (request.url.find("/games/4/offers") == std::string::npos) return http::Send(std::move(request));
    return core::Task<http::Response>::Completed({.status = 200, .body = R"({"traceId":"1","offers":[]})"});
  });
  (*device)->Account->SwitchToRemoteAccount(other.id, other.accessToken);
  ASSERT_TRUE(Until([&] { return (*device)->Identification->Player.AccountId == other.id; }));
  // An empty list, not the first player's one remaining offer, shows that cached offers aren't
  // handed to the next player.
  EXPECT_TRUE(Wait((*device)->Offers->GetOffers()).Value().empty());
  (*device)->NetworkClient->UseTransport(nullptr);
  EXPECT_EQ(Wait((*device)->Offers->GetOffers()).Value().size(), 2) << "an answer without offers isn't kept";
}

TEST_F(PopupOffersTest, APaymentSurvivesTheProgramsEnd) {
  Start();
  const int64_t gems = Gems();
  // The payment succeeds but its confirmation is refused, which leaves a paid order undelivered in
  // the store.
  Answer("/api/v1/players/" + player->id + "/offers/gem-rush/products/rush100/confirm_purchase", "DOZ-503");
  Show("gem-rush");
  ASSERT_TRUE(Until([&] { return IsShown(); }));
  t.Click("div[1]/button");
  ASSERT_TRUE(Until([&] { return !store->UndeliveredOrders("platform").empty() && !IsShown(); }));
  device->RestartKilled();
  Answer("", nullptr);
  ASSERT_TRUE(Until([&] { return store->UndeliveredOrders("platform").empty(); }));
  // The order was finished with no listener, so the purchase is held until Listen and handed over
  // within that call.
  EXPECT_TRUE(bought.empty());
  Listen();  // the game subscribes after the purchase
  EXPECT_EQ(bought, std::vector<std::string>{"hardCurrency 100"});
  // A further start must not hand it over again: one entry in bought and 100 gems, not 200.
  Restart();
  ASSERT_TRUE(Until([&] { return Popups().GetCachedOffers().IsSuccessful(); }));
  t.Step(1);
  EXPECT_EQ(bought.size(), 1);
  EXPECT_EQ(Gems(), gems + 100);
}

TEST_F(PopupOffersTest, OffersStayUntilThereAreNewOnes) {
  Start();
  EXPECT_FALSE(Popups().GetCachedOffers().IsSuccessful());
  ASSERT_TRUE(Until([&] { return Popups().GetCachedOffers().IsSuccessful(); }));
  Answer("/api/v1/games/4/offers", "DOZ-404");
  EXPECT_TRUE(Wait((*device)->Offers->GetOffers()).IsSuccessful()) << "without a request";
  // Fifteen steps of 60 seconds outlast the time for which offers are reused, so the next
  // GetOffers sends a request and meets the forced refusal. The cached ones stay readable.
  for (int minute = 0; minute < 15; ++minute) {
    core::Frame::Step(60);
    t.Step(0.1);
  }
  EXPECT_TRUE(Popups().GetCachedOffers().Value().contains("gem-rush"));
  EXPECT_FALSE(Wait((*device)->Offers->GetOffers()).IsSuccessful());
}

TEST_F(PopupOffersTest, NewPricesNeedNoNewPictures) {
  CopyContent();
  for (const char* folder : {"popups", "liveops"})
    std::filesystem::copy(core::Folders::Content() / folder, content.parent_path() / folder,
                          std::filesystem::copy_options::recursive);
  Start();
  std::vector<std::string> pictures;
  auto& transport = foundation::SecureNetworking::Transport;
  // A copy, because the wrapper calls it; through the reference it would end up calling itself.
  const auto usual = transport;
  transport = [&](const http::Request& request) {
    if (request.url.ends_with(".png")) pictures.push_back(request.url);
    return usual(request);
  };

  // The game's own popup tool shares the device's folder.
  std::shared_ptr<ResourceManager> own;
  const auto startOwn = [&] {
    own = core::Make<ResourceManager>(
        std::make_shared<PopupEvents>("popuptool:", "1", analytics),
        std::make_shared<ApiClient>("http://127.0.0.1:" + std::to_string(backend->PlatformPort()), player->id,
                                    4),
        device->Folder(), nullptr);
    own->UpdatePopupsToDownload({"well-played"});
  };
  startOwn();
  const auto isThere = [&] {
    return own->GetPopupDataById("well-played") && Popups().GetCachedPopups().Value().size() == 4;
  };
  ASSERT_TRUE(Until(isThere));
  // Shows that the wrapper does see downloads, without which the empty list at the end would prove
  // nothing.
  EXPECT_GT(pictures.size(), 10);
  pictures.clear();

  ChangeDocument("shop", [](json::Value& shop) {
    json::Value skus = shop["productSkus"];
    skus.Set("com.orvaneworks.courtfall.welcome", json::Object({{"price", 3}}));
    shop.Set("productSkus", skus);
  });
  // The price 3 is shown as $2.99. The change may take effect some time later, so the store is
  // stocked again until it appears.
  ASSERT_TRUE(Until([&] {
    // A change makes the back end read new documents.
    backend->GetServices().Change([] { return json::Value(); });
    Stock();
    return std::ranges::any_of(store->Products(), [](const foundation::StoreProduct& product) {
      return product.Sku.ends_with("welcome") && product.Price == "$2.99";
    });
  }));
  startOwn();
  Restart();
  ASSERT_TRUE(Until(isThere));
  Show("welcome");
  ASSERT_TRUE(Until([&] { return IsShown(); }));
  EXPECT_EQ(t.Read("button"), "$2.99");
  // front() runs only when the check fails, since the message is built just then, so the empty
  // list is never read.
  EXPECT_TRUE(pictures.empty()) << pictures.front();
  // The wrapper refers to local variables and mustn't outlive the test.
  transport = usual;
}

TEST_F(PopupOffersTest, WhatTheGameSaysOfThePlayerMayBringOtherPopups) {
  Start();
  ASSERT_TRUE(Until([&] { return Popups().GetCachedPopups().Value().size() == 4; }));
  int downloads = 0;
  const core::Connection downloading = Popups().OnPopupsDownloaded.Add([&](const auto&) { ++downloads; });
  Wait(Popups().UpdateRequestParams({{"level", 12}, {"pays", true}}));
  EXPECT_TRUE(Until([&] { return downloads == 1; }));
  EXPECT_EQ(Popups().GetCachedPopups().Value().size(), 4);

  Answer("/api/v1/games/4/offers", "DOZ-404");
  // This request is refused, so no download is announced and the count stays at 1.
  Wait(Popups().UpdateRequestParams({}));
  t.Step(1);
  EXPECT_EQ(downloads, 1);
}

TEST_F(PopupOffersTest, PricesComeAgainWithNewPopups) {
  Start();
  // With offers refused, both popups are still accepted. Once new parameters have fetched
  // everything again, the one on screen after Back carries the price of its second pack.
  Answer("/api/v1/games/4/offers", "DOZ-503");
  const auto offers = Wait((*device)->Offers->GetOffers());
  ASSERT_FALSE(offers.IsSuccessful());
  Show("gem-rush");
  Show("well-played");
  ASSERT_TRUE(Until([&] { return IsShown(); }));
  int downloads = 0;
  const core::Connection downloading = Popups().OnPopupsDownloaded.Add([&](const auto&) { ++downloads; });
  Answer("", nullptr);
  Wait(Popups().UpdateRequestParams({{"level", 12}}));
  ASSERT_TRUE(Until([&] { return downloads == 1; }));
  t.Press(input::Key::Back);
  ASSERT_TRUE(Until([&] { return IsShown() && t.Shown("div[2]/button"); }));
  EXPECT_EQ(t.Read("div[2]/button"), "$4.99");
}

struct OffersAPITest : core::EngineTest {};

TEST_F(OffersAPITest, SaysWhyTheServiceCannotBeReached) {
  const auto networking = std::make_shared<RecordingNetworking>();
  networking->Answer = {.Error = NetworkResponseError{"refused"}};
  OffersAPI api("", "",
                {networking, std::make_shared<Identification>(), 4,
                 std::make_shared<std::map<std::string, std::string>>()});
  const auto offers = api.GetOffers("en");
  core::DispatchQueue::Run();
  EXPECT_STREQ(offers.Get().Exception()->what(), "refused");
}

TEST_F(PopupOffersTest, SaysWhatCannotBeShown) {
  Start();
  const auto codeOf = [&](const std::string& popup) {
    // The cast isn't checked and there is no exception on success, so codeOf suits only popups
    // that are refused with a PopupOffersError.
    return static_cast<const PopupOffersError&>(*Popups().TryShowingPopupById(popup).Exception()).ToString();
  };
  EXPECT_EQ(codeOf(""), "404: Popup ID cannot be null or empty");
  EXPECT_EQ(codeOf("x"), "404: Popup with ID 'x' not found in cache");
  game->Sells = false;
  Show("gem-rush");
  t.Step(5);
  EXPECT_FALSE(IsShown());
  // An exception from the game's check comes back as a result with status 500 instead of leaving
  // the call.
  game->Fails = true;
  const auto offers = Wait((*device)->Offers->GetOffers());
  EXPECT_EQ(dynamic_cast<const ApiError&>(*offers.Exception()).StatusCode, 500);
  // This pointer keeps the popups alive past Dispose, after which the calls below report that the
  // service isn't initialized.
  const std::shared_ptr<PopupOffers> popups = (*device)->Popups;
  (*device)->Dispose();
  EXPECT_STREQ(popups->GetCachedOffers().Exception()->what(), "Offers service not initialized.");
  EXPECT_FALSE(popups->Tool());
  EXPECT_EQ(codeOf("gem-rush"), "503: Popups service not initialized.");
}

}  // namespace
}  // namespace platform
