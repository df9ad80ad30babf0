#include "foundation/client/web_view.h"
#include "liveops/api/i_mailbox.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/kit/web_page_view.h"
#include "ui/screens/inbox/inbox_hub.h"
#include "ui/screens/mainhub/hub_test.h"
#include "ui/theme/widgets.h"

namespace ui {
namespace {

struct InboxTest : HubTest {
  InboxTest() {
    foundation::WebView::CreateNative = [this](const auto& settings) {
      return page = core::Make<WebPageView>(settings);
    };
    Show();
  }
  ~InboxTest() override { foundation::WebView::CreateNative = original; }

  void Open(InboxTab tab) {
    hub->DismissPresentedViewController(true);
    hub->PresentViewController(inbox = CreateInboxHubViewController(hub->Context(), tab));
    WaitForPage();
  }
  void WaitForPage() {
    t.Until([&] { return page && page->IsShown; });
    t.Step(0.2);
  }
  std::array<int64_t, 3> Has() const {
    const auto& caches = *services->Caches;
    const auto& boosters = caches.PlayerBoosterInventoryCache->PlayerBoosters();
    const auto drink = boosters.find("80bfff08-a660-4aca-9287-5eb0b7ad3f96");
    return {caches.PlayerCache->SoftCurrency(), caches.PlayerCache->HardCurrency(),
            drink == boosters.end() ? 0 : drink->second.Quantity};
  }
  void Claim(const char* answer) {
    t.Click("WebPage/CLAIM");
    t.Until([&] {
      for (const char* next : {"BagOpenView/CustomButton", "BagOpenView/Background"})
        if (t.Shown(next)) t.Get<Button>(next).Clicked();
      return t.Shown("ShortLivedMessage");
    });
    EXPECT_EQ(t.Read("ShortLivedMessage"), answer);
    t.Until([&] { return !t.Shown("ShortLivedMessage"); }, 10);
    WaitForPage();
  }

  const decltype(foundation::WebView::CreateNative) original = foundation::WebView::CreateNative;
  std::shared_ptr<WebPageView> page;
  std::shared_ptr<InboxHubViewController> inbox;
};

TEST_F(InboxTest, AGiftIsClaimedOnce) {
  t.Until([&] { return services->Mailbox->UnreadInboxCount() == 1; });
  const auto before = Has();
  struct Unreachable final : foundation::PageFetcher {
    using PageFetcher::PageFetcher;
    void Load(const std::string&) override { PageErrorReceived(0, "no answer"); }
  };
  const auto reachable = std::exchange(foundation::WebView::CreateNative, [](const auto& settings) {
    return core::Make<Unreachable>(settings);
  });
  hub->PresentViewController(CreateInboxHubViewController(hub->Context(), InboxTab::Inbox));
  t.Until([&] { return t.Shown("InboxView/Retry"); });
  EXPECT_EQ(services->Mailbox->UnreadInboxCount(), 1) << "the player has seen nothing";
  foundation::WebView::CreateNative = reachable;
  Open(InboxTab::None);  // opens the tab in which something is waiting
  EXPECT_EQ(services->Mailbox->UnreadInboxCount(), 0);
  const auto controls = core::Folders::Data() / "backend/controls.json";
  core::ReplaceFile(controls, R"({"answers": {"metagame.claimsHandler.claimReward": {"code": "DOZ-500"}}})");
  Claim("That didn't work. Please try again later.");
  core::ReplaceFile(controls, "{}");
  Claim("It's yours!");
  const std::array<int64_t, 3> more{before[0] + 500, before[1] + 20, before[2] + 1};
  EXPECT_EQ(Has(), more);
  EXPECT_FALSE(t.Shown("WebPage/CLAIM"));
  Open(InboxTab::Inbox);
  // The page as another device still shows it.
  page->LoadHtml(R"(<a href="rudara-claim://gift-1">CLAIM</a>)");
  t.Until([&] { return t.Shown("WebPage/CLAIM"); });
  Claim("You already have this one.");
  EXPECT_EQ(Has(), more);
}

TEST_F(InboxTest, MayItselfBeATab) {
  t.Until([&] { return services->Mailbox->UnreadInboxCount() == 1; });
  using Pages = TabBarViewController<TabbedScreenView>;
  const auto pages = core::Make<Pages>(TabbedScreenView::Create<TabbedScreenView>("Pages"));
  inbox = CreateInboxHubViewController(hub->Context(), InboxTab::Inbox);
  pages->TView().AddTab(LocalizedString("mail"));
  pages->AddViewController(inbox);
  RectTransform& bar = RectTransform::Create("Bar", &pages->TView().Content());
  inbox->SetupTabItemView(MainHubTabBarItemView::Create(bar, inbox->Icon, std::string(inbox->NameKey)));
  hub->PresentViewController(pages);
  EXPECT_EQ(t.Read("Bar/Badge"), std::to_string(services->Mailbox->UnreadCount()));
  pages->ShowInitial(0);
  WaitForPage();
  EXPECT_TRUE(t.Shown("WebPage/CLAIM"));
  const RectTransform& whole = theme::RectOf(inbox->TView());
  EXPECT_EQ(whole.Size(), RectTransform::Of(whole.Parent())->Size());
  hub->OnApplicationBackKeyPressed();  // has no effect here
  EXPECT_TRUE(t.Shown("InboxHubView"));
}

TEST_F(InboxTest, AnArticleThatOpensFirstLeadsBackToTheList) {
  Open(InboxTab::News);
  t.Click("WebPage/READ");
  WaitForPage();
  const std::string address = page->Url();
  const size_t article = address.rfind('/');
  hub->DismissPresentedViewController(true);
  hub->PresentViewController(
      inbox = CreateInboxHubViewController(hub->Context(), InboxTab::News,
                                           address.substr(article, address.find('?') - article)));
  WaitForPage();
  t.Click("WebPage/BACK");
  t.Until([&] { return t.Shown("WebPage/READ"); });
  EXPECT_FALSE(page->CanGoBack()) << "the back key leads out of the news";
}

TEST_F(InboxTest, TheBackKeyLeadsToTheListThenToTheFirstTabAndHome) {
  Open(InboxTab::Inbox);
  const auto takesTouches = [&](InboxTab tab) {
    return inbox->TView().GetObject().GetAllInChildren<TabBarItemView>().at(size_t(tab))->IsInteractable();
  };
  EXPECT_TRUE(takesTouches(InboxTab::News));
  inbox->Show(int32_t(InboxTab::News));
  WaitForPage();
  EXPECT_FALSE(takesTouches(InboxTab::News)) << "it is open already";
  t.Click("WebPage/READ");
  WaitForPage();
  EXPECT_TRUE(t.Shown("WebPage/BACK"));
  hub->OnApplicationBackKeyPressed();
  t.Until([&] { return t.Shown("WebPage/READ"); });
  hub->OnApplicationBackKeyPressed();
  WaitForPage();
  EXPECT_TRUE(t.Shown("WebPage/CLAIM"));
  hub->OnApplicationBackKeyPressed();
  t.Until([&] { return !t.Shown("InboxHubView"); });
}

}  // namespace
}  // namespace ui
