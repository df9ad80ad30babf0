#include "platform/popups/popup_tool.h"

#include "engine/core/engine_test.h"
#include "engine/core/files.h"
#include "engine/core/text.h"
#include "engine/ui/driver.h"
#include "foundation/client/web_view.h"
#include "platform/api/recording_analytics.h"
#include "platform/pages/native_view_controller.h"
#include "platform/popups/offer_supplies.h"
#include "platform/popups/popup_controller.h"

namespace platform {
namespace {

struct PopupShelf final : IResourcesManager {
  std::map<std::string, std::shared_ptr<PopupData>> Popups;
  std::vector<std::string> Wanted;
  bool IsEnabled = true;
  int32_t Picture = -1;  // the last popup's
  const std::filesystem::path Folder = core::Folders::Data();

  void Add(PopupData popup) {
    core::ReplaceFile(GetPopupHtmlPath(popup.Id), popup.Html);
    const auto added = std::make_shared<PopupData>(std::move(popup));
    Popups[added->Id] = added;
    OnResourceDownloaded({added, 0});
  }
  void UpdatePopupsToDownload(const std::vector<std::string>& popupIds) override { Wanted = popupIds; }
  void SetDownloadEnabled(bool enabled) override { IsEnabled = enabled; }
  void ResetCache() override { Popups.clear(); }
  std::shared_ptr<PopupData> GetPopupDataById(const std::string& id) const override {
    const auto found = Popups.find(id);
    return found == Popups.end() ? nullptr : found->second;
  }
  std::filesystem::path GetPopupHtmlPath(const std::string& id) const override {
    return Folder / (id + ".html");
  }
  bool TransformPopup(const PopupData& popup, const std::map<std::string, std::string>& texts,
                      int32_t picture) override {
    Picture = picture;
    std::string page = popup.Html;
    for (const auto& [mark, text] : texts) page = core::Replace(page, mark, text);
    core::ReplaceFile(GetPopupHtmlPath(popup.Id), page);
    return true;
  }
};

struct TagService final : PopupService {
  PopupTags Answer;
  core::Task<PopupsData> GetPopupsById(std::vector<std::string>, std::string) override { return {}; }
  core::Task<PopupTags> GetPopupIdsWithTags(std::string) override {
    return core::Task<PopupTags>::Completed(Answer);
  }
};

struct Till final : OfferSeller {
  std::vector<bool> Valid{true};
  bool Pays = true;
  std::vector<std::string> Sales;
  std::optional<core::CompletionSource<>> Opens;  // empty: already open

  core::Task<std::vector<bool>> ValidateOffers(std::shared_ptr<const PopupData>) override {
    if (Opens) co_await Opens->GetTask();
    co_return Valid;
  }
  std::string GetLocalizedPriceFromSku(const std::string& sku) override {
    return sku.empty() ? "" : "$ " + sku;
  }
  core::Task<bool> BuyOffer(std::shared_ptr<const PopupData> popup, OfferData offer) override {
    Sales.push_back(offer.Id + popup->Metadata);
    return core::Task<bool>::Completed(Pays);
  }
};

struct Browser final : device::IAddressOpener {
  std::string Address;
  bool Open(const std::string& address) override {
    Address = address;
    return true;
  }
};

class PopupToolTest : public core::EngineTest {
 protected:
  PopupToolTest() { Start(); }

  void Start(bool isPlatformClient = false) {
    tool = nullptr;
    PopupProfile profile{.events = std::make_shared<PopupEvents>("popuptool:", "1", analytics),
                         .folder = core::Folders::Data(),
                         .service = tags,
                         .resources = shelf,
                         .seller = till,
                         .waitsForRetry = isPlatformClient,
                         .linksReachGame = isPlatformClient,
                         .knowsAllPopups = isPlatformClient};
    PTConfig config{
        .callToAction = [this](const PopupAction& action) { actions.push_back(action.Name); },
        .mayShowPopups = [this] { return mayShow; },
        .webViewController = core::Make<NativeViewController>(PageLooks{.Fonts = {{"default", nullptr}}})};
    config.addressOpener = browser;
    tool = core::Make<PopupTool>(std::move(profile), std::move(config));
    told = tool->OnPopupShowError.Add(
        [this](const std::string& id, const std::string& error) { errors.push_back(id + " " + error); });
  }

  static PopupData Announcement(const std::string& id) {
    PopupData popup;
    popup.Id = id;
    popup.Html = "<body><p style='height: 20%'>" + id + "</p><div style='top: 50%; height: 20%'>" +
                 "<a href='popuptool://close'>x</a></div>";
    return popup;
  }
  static PopupData Offer(const std::string& id, std::string_view category, int32_t count) {
    PopupData popup = Announcement(id);
    popup.Category = category;
    popup.Metadata = "!";
    for (int32_t i = 1; i <= count; ++i) {
      const std::string number = std::to_string(i);
      popup.Offers.push_back({id + number, number, category == PopupData::RollingOffer ? 0 : 1, 1});
      popup.Html += "<h" + number + " style='top: " + number + "0%; height: 9%'><button id=trigger-offer-" +
                    number + ">{{offer-price-" + number + "}}</button></h" + number + ">";
    }
    return popup;
  }

  std::string Shown() const { return driver.Shown("Popup canvas") ? driver.Read("Popup canvas/p") : ""; }
  std::string ShownAfter(double seconds) {
    for (double passed = 0; passed < seconds; passed += 0.05) driver.Step(0.05);
    return Shown();
  }
  bool Reported(std::string_view event) const {
    return std::ranges::any_of(analytics->Events,
                               [&](const std::string& sent) { return sent.find(event) != sent.npos; });
  }

  const std::shared_ptr<PopupShelf> shelf = core::Make<PopupShelf>();
  const std::shared_ptr<TagService> tags = std::make_shared<TagService>();
  const std::shared_ptr<Till> till = std::make_shared<Till>();
  const std::shared_ptr<Browser> browser = std::make_shared<Browser>();
  const std::shared_ptr<RecordingAnalytics> analytics = std::make_shared<RecordingAnalytics>();
  bool mayShow = true;
  std::vector<std::string> actions, errors;
  std::shared_ptr<PopupTool> tool;
  core::Connection told;
  ui::Driver driver;
};

TEST_F(PopupToolTest, PopupsShowOneAfterTheOther) {
  for (const char* id : {"a", "b", "c"}) {
    shelf->Add(Announcement(id));
    tool->ShowPopup(id, "test");
  }
  EXPECT_EQ(ShownAfter(0.2), "a");
  tool->ShowPopup("a", "");
  for (const char* next : {"b", "c", ""}) {
    driver.Click("div/a");
    EXPECT_EQ(ShownAfter(0.4), "");
    EXPECT_EQ(ShownAfter(0.4), next);
  }
  EXPECT_TRUE(errors.empty());
  EXPECT_TRUE(Reported(R"(popuptool:popup-dismissed {"reason":"dismissed-by-close-button")"));
}

TEST_F(PopupToolTest, AForcedPopupComesBeforeAllThatWait) {
  std::vector<std::string> ready;
  const core::Connection listening =
      tool->OnPopupReadyToShow.Add([&](const std::string& popupId) { ready.push_back(popupId); });
  for (const char* id : {"a", "b", "urgent"}) shelf->Add(Announcement(id));
  tool->ShowPopup("a", "");
  EXPECT_EQ(ShownAfter(0.2), "a");
  tool->ShowPopup("b", "");
  tool->ForceShowPopup("urgent");
  EXPECT_TRUE(tool->HasPendingPopups() && tool->PopupVisible());
  for (const char* next : {"urgent", "b", ""}) {
    driver.Click("div/a");
    EXPECT_EQ(ShownAfter(0.8), next);
  }
  EXPECT_FALSE(tool->HasPendingPopups() || tool->PopupVisible());
  EXPECT_EQ(ready, (std::vector<std::string>{"a", "urgent", "b"}));
  EXPECT_TRUE(Reported("load-popup-failed")) << "at first, another popup was there";
}

TEST_F(PopupToolTest, AForcedOfferKeepsItsPlaceWhileItGetsItsPrice) {
  for (const char* id : {"a", "b"}) shelf->Add(Announcement(id));
  shelf->Add(Offer("gems", PopupData::PersonalOffer, 1));
  for (const char* id : {"a", "b"}) tool->ShowPopup(id);
  EXPECT_EQ(ShownAfter(0.2), "a");
  tool->ForceShowPopup("gems");
  for (const char* next : {"gems", "b"}) {
    driver.Click("div/a");
    EXPECT_EQ(ShownAfter(0.8), next);
  }
  const auto count = [&](std::string_view event) {
    return std::ranges::count_if(analytics->Events, [&](const std::string& sent) {
      return sent.starts_with("popuptool:" + std::string(event) + " ");
    });
  };
  EXPECT_EQ(count("show-popups-enqueued"), 1);  // only b
  EXPECT_EQ(count("show-popups-dequeued"), 1);
}

TEST_F(PopupToolTest, AForcedPopupLoadsUnaskedButShowsOnlyWhenTheGameAgrees) {
  std::vector<std::string> loaded;
  const core::Connection loading =
      tool->OnPopupLoadStarted.Add([&](const std::string& popupId) { loaded.push_back(popupId); });
  for (const char* id : {"a", "urgent"}) shelf->Add(Announcement(id));
  tool->SetNetworkEnabled(false);
  tool->ForceShowPopup("urgent");
  EXPECT_EQ(ShownAfter(0.2), "urgent");
  driver.Click("div/a");
  ShownAfter(1);
  tool->SetNetworkEnabled(true);
  mayShow = false;
  tool->ShowPopup("a");
  tool->ForceShowPopup("urgent");
  EXPECT_EQ(ShownAfter(2), "");
  EXPECT_EQ(loaded, (std::vector<std::string>{"urgent", "urgent"}));
  mayShow = true;
  tool->RetryPopups();
  EXPECT_EQ(ShownAfter(0.8), "urgent");
}

TEST_F(PopupToolTest, PopupsWithATagAreDownloadedAndShownTogether) {
  std::vector<std::string> heard;
  const auto hear = [&](std::string what, int32_t count) {
    heard.push_back(std::move(what) + " " + std::to_string(count));
  };
  const core::Connection downloads = tool->OnDownloadPopupTagSuccess.Add(
                             [&](const std::string&tag, int32_t count) { hear("all of " + tag, count); }),
                         failures = tool->OnDownloadPopupTagError.Add(
                             [&](const std::string&tag, const std::string&error) {
                               heard.push_back(tag + ": " + error);
                             });
  const ShowPopupByTagCallbacks callbacks{
      [&](const std::string& id, const std::string& tag, int32_t count) { hear(tag + " " + id, count); },
      [&](const std::string& id, const std::string&, const std::string& error, int32_t count) {
        hear(id + ": " + error, count);
      }};
  tags->Answer.tags = {{"sale", {{"here", "new", "gone", "empty"}}}, {"lost", {{"gone"}}}};
  PopupData empty = Announcement("empty");
  empty.Html = "<body>";
  for (const PopupData& popup : {Announcement("here"), Announcement("usual"), empty}) shelf->Add(popup);
  const auto sale = tool->DownloadPopupsWithTag("sale"), lost = tool->DownloadPopupsWithTag("lost");
  EXPECT_TRUE(tool->DownloadPopupsWithTag("unknown").HasFailed());
  shelf->Add(Announcement("new"));
  EXPECT_FALSE(sale.IsEnded());
  shelf->OnResourceErrorDownload({"gone", "404", 0});
  EXPECT_EQ(sale.Get(), 3);
  EXPECT_TRUE(lost.HasFailed());
  EXPECT_EQ(heard, (std::vector<std::string>{"unknown: No popups were downloaded", "all of sale 3",
                                             "lost: No popups were downloaded"}));
  heard.clear();

  mayShow = false;
  tool->ShowPopup("usual");
  tool->ShowPopup("new");
  tool->ShowPopupsWithTag("sale", callbacks);
  EXPECT_EQ(ShownAfter(2), "");
  EXPECT_TRUE(heard.empty()) << "they still wait";
  mayShow = true;
  tool->RetryPopups();
  for (const char* next : {"here", "new", "usual", ""}) {
    EXPECT_EQ(ShownAfter(2), next);
    if (*next) driver.Click("div/a");
  }
  EXPECT_EQ(heard, (std::vector<std::string>{"sale here 2", "empty: page-failed-to-load 2", "sale new 1"}));
  EXPECT_EQ(tool->GetPendingPopupsByTag("sale"), 1);
  EXPECT_EQ(tool->GetPendingPopupsByTag(""), 0);
}

TEST_F(PopupToolTest, WaitsForTheDownloadAndForTheGame) {
  tool->ShowPopup("late", "");
  EXPECT_EQ(errors, std::vector<std::string>{"late invalid-popupid"});
  tool->UpdatePopupList({"never", "late"});
  tool->ShowPopup("never", "");  // a missing popup doesn't hold up the others
  tool->ShowPopup("late", "");
  EXPECT_EQ(shelf->Wanted, std::vector<std::string>{"late"}) << "the first download may have failed";
  shelf->Add(Announcement("late"));
  ShownAfter(0.52);
  mayShow = false;  // while the popup loads
  EXPECT_EQ(ShownAfter(2), "");
  tool->ShowPopup("late", "");
  mayShow = true;
  EXPECT_EQ(ShownAfter(2), "");
  tool->RetryPopups();
  EXPECT_EQ(ShownAfter(0.7), "late");
  mayShow = false;
  tool->HidePopup();
  EXPECT_EQ(ShownAfter(0), "");
}

TEST_F(PopupToolTest, AFailedPopupKeepsNobodyWaitingAndMayBeAskedForAgain) {
  PopupData broken = Announcement("broken"), empty = Announcement("empty");
  broken.Html = "<body><img src=gone.png>";
  empty.Html = "<body>";
  for (const PopupData& popup : {broken, empty, Announcement("good")}) {
    shelf->Add(popup);
    tool->ShowPopup(popup.Id, "");
  }
  EXPECT_EQ(ShownAfter(3), "");  // faulty pages are tried three times each
  EXPECT_EQ(ShownAfter(2), "good");
  EXPECT_EQ(errors, (std::vector<std::string>{"broken Unable to load local resource: gone.png",
                                              "empty page-failed-to-load"}));
  driver.Click("div/a");
  shelf->Add(Announcement("broken"));
  tool->ShowPopup("broken", "");
  EXPECT_EQ(ShownAfter(1), "broken");
}

TEST_F(PopupToolTest, AnnouncementsKeepToTheirDates) {
  const auto add = [&](const char* id, const char* start, const char* end) {
    PopupData popup = Announcement(id);
    popup.StartDate = start;
    popup.EndDate = end;
    shelf->Add(popup);
  };
  add("over", "", "2020-01-01T00:00:00Z");
  add("early", "2999-01-01T00:00:00Z", "");
  add("now", "2020-01-01T00:00:00Z", "2999-01-01T00:00:00Z");
  tool->UpdatePopupList({"over", "early", "now"});
  for (const char* id : {"over", "early", "now"}) tool->ShowPopup(id);
  EXPECT_EQ(ShownAfter(2), "now");
  EXPECT_EQ(errors, (std::vector<std::string>{"over popup-not-active", "early popup-not-active"}));
}

TEST_F(PopupToolTest, WhoeverAsksForAPopupHearsOfNoError) {
  const core::Connection failing = tool->OnPopupShowError.Add([this](const auto&...) {
    tool = nullptr;
    throw std::runtime_error("a listener's error");
  });
  tool->ShowPopup("unknown", "");
  driver.Step();
  EXPECT_TRUE(Reported("exception-thrown"));
}

TEST_F(PopupToolTest, APageThatIsStillLoadingCanBeStopped) {
  const auto view = core::Make<NativeViewController>(PageLooks{.Fonts = {{"default", nullptr}}});
  const auto context = std::make_shared<PopupContext>();
  context->profile.resources = shelf;
  context->config.webViewController = view;
  PopupData popup = Announcement("a");
  popup.Html = "<body><img src=gone.png>";
  shelf->Add(popup);
  PopupController controller(context, shelf->Popups["a"]);
  int loaded = 0, failed = 0;
  const core::Connection connections[] = {
      view->OnPageLoaded.Add([&] { controller.OnPageLoaded(); }),
      view->OnPageFailedToLoad.Add([&](const std::string& why) { controller.OnPageFailedToLoad(why); }),
      controller.OnLoad.Add([&] { ++loaded; }),
      controller.OnError.Add([&](const std::string&) { ++failed; })};
  controller.Load();
  ShownAfter(1.5);  // enough time for two attempts
  controller.SetLoadingEnabled(false);
  ShownAfter(5);
  EXPECT_EQ(failed, 0);
  controller.SetLoadingEnabled(true);
  ShownAfter(2.5);
  EXPECT_EQ(failed, 0) << "it has three attempts again";
  shelf->Add(Announcement("a"));
  ShownAfter(1);
  EXPECT_EQ(loaded, 1);
  controller.SetLoadingEnabled(false);
  EXPECT_TRUE(view->IsInitialized());
}

TEST_F(PopupToolTest, ButtonsLeadSomewhere) {
  struct Case {
    const char *link, *action, *event;
  };
  const Case cases[] = {{"popuptool://features?target=inbox", "features", "cta-popups-success"},
                        {"popuptool://quit", "", "dismissed-by-close-button"},
                        {"https://a.example/b?c=1&d=%20", "", "cta-popups-success"},
                        {"POPUPTOOL:x", "", "invalid scheme"},
                        {"other://app", "", "invalid scheme"}};
  for (const auto& [link, action, event] : cases) {
    PopupData popup = Announcement("links");
    popup.Html = "<body><a href='" + std::string(link) + "'>Go</a><p>links</p>";
    shelf->Add(popup);
    tool->ShowPopup("links", "");
    ShownAfter(1);
    actions.clear();
    analytics->Events.clear();
    driver.Click("Page/a");
    ShownAfter(0.5);
    EXPECT_FALSE(driver.Shown("Popup canvas")) << link;
    EXPECT_EQ(core::Join(actions, " "), action) << link;
    EXPECT_TRUE(Reported(event)) << link;
  }
  EXPECT_EQ(browser->Address, "https://a.example/b?c=1&d=%20");
}

TEST_F(PopupToolTest, ThePlatformsPopupsTellTheGameMore) {
  Start(/*isPlatformClient=*/true);
  std::vector<std::string> clicked;
  const core::Connection clicking =
      tool->OnPopupClicked.Add([&](const std::string& popupId) { clicked.push_back(popupId); });
  PopupData link = Announcement("link");
  link.Html = "<body><a href='https://a.example/b'>Go</a><p>link</p>";
  shelf->Add(link);
  shelf->Add(Offer("gems", PopupData::PersonalOffer, 1));
  EXPECT_TRUE(tool->IsPopupDownloaded("gems"));
  tool->ShowPopup("link", "");
  tool->ShowPopup("gems", "");
  EXPECT_EQ(ShownAfter(1), "link");
  driver.Click("Page/a");
  EXPECT_EQ(ShownAfter(3), "");
  tool->RetryPopups();
  EXPECT_EQ(ShownAfter(2), "gems");
  driver.Click("h1/button");
  ShownAfter(1);
  EXPECT_EQ(actions, (std::vector<std::string>{"a.example/b", "buyoffer"}));
  EXPECT_EQ(clicked, (std::vector<std::string>{"link", "gems"}));
}

TEST_F(PopupToolTest, APopupMayStayForAWhile) {
  PopupData popup = Announcement("a");
  popup.CloseBlockTimeInSeconds = 65;
  shelf->Add(popup);
  tool->ShowPopup("a", "");
  EXPECT_EQ(ShownAfter(1), "a");
  for (const double wait : {1., 60.}) {
    driver.Click("div/a");
    driver.Press(input::Key::Back);
    EXPECT_EQ(ShownAfter(wait), "a");
  }
  ShownAfter(5);
  driver.Click("div/a");
  EXPECT_EQ(ShownAfter(1), "");
}

TEST_F(PopupToolTest, WithoutANetworkPopupsWait) {
  shelf->Add(Announcement("a"));
  tool->SetNetworkEnabled(false);
  EXPECT_FALSE(shelf->IsEnabled);
  tool->ShowPopup("a", "");
  tool->RetryPopups();
  EXPECT_EQ(ShownAfter(2), "");
  EXPECT_TRUE(Reported(R"("reason":"network-not-available")"));
  EXPECT_FALSE(tool->IsNetworkEnabled());
  tool->SetNetworkEnabled(true);
  EXPECT_TRUE(shelf->IsEnabled && tool->IsNetworkEnabled());
  EXPECT_EQ(ShownAfter(1), "a");
}

TEST_F(PopupToolTest, EachSourceHearsOfThePopupsOnItsList) {
  std::vector<std::string> heard;
  for (const char* source : {"journeys", "mail"})
    tool->RegistryOnDownloadCallback(
        source, {[&, source](const std::string& id) { heard.push_back(source + (" " + id)); },
                 [&, source](const std::string& id, const std::string& error) {
                   heard.push_back(source + (" " + id) + ": " + error);
                 }});
  tool->UpdatePopupsToDownload({"journeys", {"a", "b"}});
  tool->UpdatePopupsToDownload({"journeys", {"c", "a", ""}});
  tool->OverridePopupsToDownload({"mail", {"c"}});
  tool->OverridePopupsToDownload({"mail", {"a", "d"}});
  tool->RemovePopupsToDownload({"journeys", {"b"}});
  EXPECT_EQ(tool->GetPopupListBySource("journeys"), (std::vector<std::string>{"a", "c"}));
  for (const char* id : {"a", "b", "c"}) shelf->Add(Announcement(id));
  shelf->OnResourceErrorDownload({"d", "gone", 0});
  EXPECT_EQ(heard, (std::vector<std::string>{"journeys a", "mail a", "journeys c", "mail d: gone"}));

  tool->ResetCachedPopups();
  EXPECT_EQ(shelf->Wanted, (std::vector<std::string>{"a", "c", "d"}));
  EXPECT_TRUE(shelf->Popups.empty());
}

TEST_F(PopupToolTest, AnInterruptedOfferShowsAgain) {
  shelf->Add(Offer("gems", PopupData::PersonalOffer, 1));
  shelf->Add(Announcement("next"));
  tool->ShowPopup("gems", "");
  EXPECT_EQ(ShownAfter(1), "gems");
  mayShow = false;
  tool->ShowPopup("next", "");
  EXPECT_EQ(ShownAfter(1), "");
  mayShow = true;
  tool->ShowPopup("gems", "");
  EXPECT_EQ(ShownAfter(1), "next");
  driver.Click("div/a");
  EXPECT_EQ(ShownAfter(2), "gems");
  EXPECT_EQ(driver.Read("h1/button"), "$ 1");
}

TEST_F(PopupToolTest, AnOfferThatIsDownloadedAnewGetsItsPricesAgain) {
  const PopupData offer = Offer("gems", PopupData::PersonalOffer, 1);
  enum Answer { Before, Meanwhile, Afterwards };
  for (const Answer answer : {Before, Meanwhile, Afterwards}) {
    Start();
    till->Opens.emplace();
    for (const PopupData& popup : {Announcement("first"), offer, Announcement("last")}) shelf->Add(popup);
    for (const char* id : {"gems", "first", "last"}) tool->ShowPopup(id);
    EXPECT_EQ(ShownAfter(1), "first");
    if (answer == Before) till->Opens->Complete();
    tool->ResetCachedPopups();
    if (answer == Meanwhile) till->Opens->Complete();
    for (const PopupData& popup : {Announcement("last"), offer}) shelf->Add(popup);
    if (answer == Afterwards) till->Opens->Complete();
    driver.Click("div/a");
    EXPECT_EQ(ShownAfter(2), "gems") << answer;
    EXPECT_EQ(driver.Read("h1/button"), "$ 1") << answer;
  }
  for (const double moment : {0.2, 0.52}) {  // before its page loads, and during that
    Start();
    tool->ShowPopup("gems");
    EXPECT_EQ(ShownAfter(moment), "");
    shelf->Add(offer);
    EXPECT_EQ(ShownAfter(2), "gems") << moment;
    EXPECT_EQ(driver.Read("h1/button"), "$ 1") << moment;
  }
  EXPECT_TRUE(errors.empty());
}

TEST_F(PopupToolTest, ALimitedOfferIsSoldOnce) {
  shelf->Add(Offer("gems", PopupData::PersonalOffer, 1));
  shelf->Add(Announcement("next"));
  tool->ShowPopup("gems", "");
  EXPECT_EQ(ShownAfter(1), "gems");
  EXPECT_EQ(driver.Read("h1/button"), "$ 1");
  tool->ShowPopup("next", "");

  till->Pays = false;
  driver.Click("h1/button");
  EXPECT_EQ(ShownAfter(1), "gems");  // the player may try again
  till->Pays = true;
  driver.Click("h1/button");
  EXPECT_EQ(ShownAfter(1), "next");
  EXPECT_EQ(till->Sales, (std::vector<std::string>{"gems1!", "gems1!"}));
  driver.Click("div/a");
  ShownAfter(1);

  Start();
  tool->ShowPopup("gems", "");
  EXPECT_EQ(ShownAfter(2), "");
  EXPECT_EQ(OffersDataSynchronizer(core::Folders::Data()).LoadSharedOfferDataResource("gems1"), 0);
  PopupData thanks = Announcement("thanks");
  thanks.Offers = shelf->Popups["gems"]->Offers;
  shelf->Add(thanks);
  tool->ShowPopup("thanks", "");
  EXPECT_EQ(ShownAfter(1), "thanks") << "it sells nothing";
}

TEST_F(PopupToolTest, ImpressionsAreReportedWithoutTheTimeBeforeAFailedPurchase) {
  shelf->Add(Offer("gems", PopupData::PersonalOffer, 1));
  tool->ShowPopup("gems", "");
  EXPECT_EQ(ShownAfter(9), "gems");
  till->Pays = false;
  driver.Click("h1/button");
  EXPECT_EQ(ShownAfter(2), "gems");
  driver.Click("div/a");
  ShownAfter(1);
  const std::string start = R"("impression_duration":")";
  const auto dismissed = std::ranges::find_if(
      analytics->Events, [&](const std::string& event) { return event.find(start) != event.npos; });
  ASSERT_NE(dismissed, analytics->Events.end());
  EXPECT_NEAR(std::stod(dismissed->substr(dismissed->find(start) + start.size())), 2000, 200);
}

TEST_F(PopupToolTest, ShowsOnlyWhatTheGameSells) {
  struct Case {
    std::string_view category;
    std::vector<bool> valid;
    const char* shown;
  };
  using Data = PopupData;
  const Case cases[] = {
      {Data::PersonalOffer, {true}, "x"},           {Data::PersonalOffer, {false}, ""},
      {Data::PersonalOffer, {true, true}, ""},      {Data::DecoyOffer, {true, true, true}, "x"},
      {Data::DecoyOffer, {true, true, false}, ""},  {Data::RollingOffer, {false, true, true}, "x"},
      {Data::RollingOffer, {true, false, true}, ""}};
  for (const auto& [category, valid, shown] : cases) {
    Start();
    till->Valid = valid;
    PopupData popup = Offer("x", category, int32_t(valid.size()));
    popup.PlayerState = "1";  // counts only for rolling offers
    shelf->Add(popup);
    tool->ShowPopup("x", "");
    EXPECT_EQ(ShownAfter(1), shown) << category << " " << valid.size();
    if (*shown) {
      EXPECT_EQ(shelf->Picture, category == Data::RollingOffer ? 1 : 0) << category;
    }
  }
  PopupData free = Offer("free", Data::PersonalOffer, 1);
  free.Offers[0].Sku = "";
  till->Valid = {true};
  shelf->Add(free);
  tool->ShowPopup("free", "");
  EXPECT_EQ(ShownAfter(1), "");
  EXPECT_EQ(errors.back(), "free offer-price-not-found");
  PopupData past = Offer("past", Data::PersonalOffer, 1);
  past.EndDate = "2020-01-01T00:00:00Z";
  till->Valid = {true};
  Start();
  shelf->Add(past);
  tool->ShowPopup("past", "");
  EXPECT_EQ(ShownAfter(1), "");
}

TEST_F(PopupToolTest, RollingOffersAreSoldInTheirOrder) {
  till->Valid = {true, true};
  shelf->Add(Offer("steps", PopupData::RollingOffer, 2));
  tool->ShowPopup("steps", "");
  ShownAfter(1);
  EXPECT_FALSE(driver.Get<ui::Button>("h2/button").IsInteractable());
  driver.Click("h1/button");
  till->Valid = {false, true};
  EXPECT_EQ(ShownAfter(3), "steps");
  EXPECT_FALSE(driver.Get<ui::Button>("h1/button").IsInteractable());
  driver.Click("h2/button");
  EXPECT_EQ(ShownAfter(3), "");
  EXPECT_EQ(till->Sales, (std::vector<std::string>{"steps1!", "steps2!"}));
}

}  // namespace
}  // namespace platform
