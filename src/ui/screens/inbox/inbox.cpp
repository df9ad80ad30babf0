/*
 * Shows one kind of mail as a web page inside a tab, and covers it with a notice while it loads or
 * when it fails. Presenting opens a web view and loads a path; loading hides the web view until
 * one of the two load callbacks decides what to show. Links in the page come back as messages,
 * which claim a reward, open an article or go back. An empty `_webView` means that the page is
 * closed. A claim may outlast the controller, so it checks after waiting whether the controller is
 * still there.
 */
#include "ui/screens/inbox/inbox.h"

#include "analytics/rudara_analytics.h"
#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/ui/scroll_view.h"
#include "foundation/client/web_view.h"
#include "foundation/modules/mailbox.h"
#include "liveops/api/i_mailbox.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/player_gifts.h"
#include "metagame/rewards/player_rewarder.h"
#include "net/metagame/metagame_async_client.h"
#include "ui/kit/loading_notice.h"
#include "ui/kit/localization/data_loader.h"
#include "ui/kit/localization/localization.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/common/list_teaser.h"
#include "ui/screens/rewards/reward_handler.h"

namespace ui {

using foundation::WebView;

InboxView& InboxView::Create() {
  RectTransform& whole = RectTransform::Create("InboxView", nullptr);
  whole.Fill();
  auto& view = whole.GetObject().Add<InboxView>();
  view._content = &RectTransform::Create("Page", &whole);
  view._content->Fill();
  view._teaser = &ListTeaserView::Create(whole);
  theme::RectOf(*view._teaser).Fill(theme::Margin, theme::Margin, theme::Margin, 0);
  view._notice = &LoadingNotice::Create(whole);
  view._notice->RetryClicked.Add<&InboxView::RefreshClicked>(&view);
  return view;
}

void InboxView::ShowLoading() { _notice->ShowLoading(); }
// The scroll view is looked up anew for each page shown. If the content has none, the teaser is
// left as it was.
void InboxView::ShowPage(const Services& services) {
  _notice->Hide();
  if (const auto* page = _content->GetObject().GetInChildren<ScrollView>())
    _teaser->Follow(services, *page, "inbox_teaser");
}
void InboxView::ShowError() { _notice->ShowConnectionError(); }
void InboxView::ShowDisabled() { _notice->ShowMessage(Localizer::Localize("inbox_disabled")); }

std::string TextsForPages(const Services& services) {
  json::Value texts = json::Object();
  // If the selected language has no data, the result still holds the names of items and boosters.
  if (const LanguageData* all =
          DataHolder::LanguagesContainer.TryGetLanguage(Localization::GetSelectedLanguageId()))
    for (const auto& [key, text] : *all) texts.Set(key, text);
  const auto add = [&](const std::string& id) { texts.Set(id, services->ItemAssets->GetItemName(id).Text); };
  for (const auto& [id, item] : services->Configs->ItemsConfig->GetConfigs()) add(id);
  for (const auto& [id, booster] : services->Configs->BoostersConfig->GetAllBoosters()) add(id);
  return json::Write(texts);
}

InboxViewController::InboxViewController(const Services& services, const InboxPage& page,
                                         std::shared_ptr<const std::string> texts,
                                         std::shared_ptr<ICurrencyAnimator> wallet)
    : TabBarItemViewController(InboxView::Create()),
      _services(services),
      _page(page),
      _texts(std::move(texts)),
      _wallet(std::move(wallet)),
      _rewards(core::Make<RewardHandler>(services)) {
  // Retrying starts from the main page even if an article failed to load, because OpenMainPage has
  // used up the initial path by then.
  TView().RefreshClicked.Add<&InboxViewController::OpenMainPage>(this);
}
// Cancelling ends a display of rewards that is still running. A claim under way isn't stopped: it
// finds its Ref to this controller empty and leaves the view alone.
InboxViewController::~InboxViewController() {
  _leaving.Cancel();
  Close();
}

// Articles have a variant for each language, named by a suffix: "/spring" becomes "/spring-de-de"
// for "de-DE" and stays "/spring" for "en-US". A blank path gets no suffix, so that it still means
// the main page. The lambda takes uint8_t because std::tolower isn't defined for negative values.
void InboxViewController::SetupInitialPath(const std::string& path) {
  _initialPath = path;
  std::string language = Localization::GetSelectedLanguageId();
  std::ranges::transform(language, language.begin(), [](uint8_t c) { return std::tolower(c); });
  if (!core::IsBlank(path) && language != "en-us") _initialPath += "-" + language;
}

void InboxViewController::Present() {
  _rewards->Bind(*RootViewController, _wallet, TView().Content().WorldRect().Center());
  if (WebView::IsSupported() && _page.IsEnabled(_services->Configuration->RemoteConfiguration()))
    OpenMainPage();
  else
    TView().ShowDisabled();
}

// Opens the list in a new web view, so that there is no page to go back to.
void InboxViewController::OpenMainPage() {
  // The old web view has to be closed here, since the assignment below drops the only pointer this
  // class has to it.
  Close();
  _webView = WebView::Builder()
                 .WithHostObject(TView().Content().GetObject())
                 .WithSupportedSchemes({"rudara-claim", "rudara-new", "rudara-back"})
                 .WithOptions({WebView::EnableBounceEffect, WebView::OpenLinksInExternalBrowser})
                 .WithBackKey(false)
                 .WithBackgroundColor(core::Color::Clear)
                 .WithJavascriptParameters({{"langDict", *_texts}})
                 .WithCacheEnabled(true)
                 .Build();
  // The handlers are added before anything is opened or loaded, so that no result can be missed.
  _webView->OnMessageReceived.Add<&InboxViewController::OnMessage>(this);
  _webView->OnPageLoad.Add<&InboxViewController::OnPageLoaded>(this);
  _webView->OnPageLoadFail.Add<&InboxViewController::OnPageFailed>(this);
  _webView->Open();
  // Taking the path out makes the article open only once: later calls, such as a retry, load the
  // main page.
  Load(std::exchange(_initialPath, ""));
}

void InboxViewController::Load(const std::string& path) {
  // The page description holds pointers to members of IMailbox, which lets one controller serve
  // all kinds of mail. The mailbox is asked for at every load, and null leads to the same notice
  // as a page that is switched off.
  const auto mailbox = (*_services->Mailbox.*_page.Mailbox)();
  if (!mailbox) return TView().ShowDisabled();
  // From here the notice stands in for the page, until OnPageLoaded or OnPageFailed replaces it.
  _webView->Hide();
  TView().ShowLoading();
  _webView->Load(mailbox->GetMainHtmlUri() + path, mailbox->GetParams());
}

// The member is emptied before the web view closes, so a second call finds null and does nothing.
// Present, Dismiss and the destructor can therefore all lead here in any order.
void InboxViewController::Close() {
  if (const auto page = std::exchange(_webView, nullptr)) page->Close();
}

// Also returns false if the web view is closed. Callers use that to choose another way back:
// OnMessage opens the main page, and the hub passes the back key on.
bool InboxViewController::GoBack() {
  if (!_webView || !_webView->CanGoBack()) return false;
  _webView->GoBack();
  return true;
}

// Mail is marked as read here and not when a load begins, so a page that failed to load stays
// unread. This runs for articles as well as for the list.
void InboxViewController::OnPageLoaded(const std::string&) {
  _webView->Show(true, 0.1f);
  TView().ShowPage(_services);
  (*_services->Mailbox.*_page.Read)();
}

void InboxViewController::OnPageFailed(const std::string&) {
  _webView->Hide();
  TView().ShowError();
}

// The path of a link is its argument: the id of a reward for a claim, or the article to open. The
// last branch serves "rudara-new", the third scheme registered in OpenMainPage; a path of "42"
// loads the main address followed by "/42".
void InboxViewController::OnMessage(const foundation::WebViewMessage& message) {
  if (message.Scheme == "rudara-claim") {
    ClaimRewards(message.Path).Forget();
  } else if (message.Scheme == "rudara-back") {
    if (!GoBack()) OpenMainPage();  // the inbox began with this article
  } else {
    _services->Analytics->ClickedNews(message.Path);
    Load("/" + message.Path);
  }
}

// Shows what a claim has brought. Fails if the game doesn't know a reward, such as a title while titles are
// switched off.
static core::Task<> PresentRewards(std::shared_ptr<RewardHandler> handler, metagame::RewardList rewards,
                                   core::CancelToken leaving) {
  // The coroutine has its own share of the handler, so the handler lives until the display ends,
  // even if the controller is destroyed first.
  const auto shown =
      handler->ShowRewardsAsync(std::move(rewards), metagame::RewardOrigin::PlayerSupport, leaving);
  co_await shown;
}

// Takes the id by value, because the message it came from may be gone when the coroutine resumes.
// The id is recorded before the first wait, so a second click on the same reward returns without
// sending another claim.
core::Task<> InboxViewController::ClaimRewards(std::string id) {
  if (!_claimsClicked.insert(id).second) co_return;  // being claimed, or claimed before
  // After a wait only these locals may be used until `self` has been checked: the controller may
  // have been destroyed meanwhile.
  const core::Ref<InboxViewController> self = this;
  const Services services = _services;
  services->Analytics->ClickedClaim(id);
  _webView->Hide();
  TView().ShowLoading();

  const auto claim =
      metagame::MetagameSupportClient(services->ClientQueue, services->RewardClaimer).ClaimRewards(id);
  // Waiting for the end, and not for the result, lets a failure be handled below as a value
  // instead of leaving the coroutine as an exception.
  co_await claim.Ended();
  // There are three outcomes: the request failed, it succeeded without a list because the reward
  // was claimed earlier, or it brought a list. Only the first makes the id claimable again.
  const char* message = "claim_reward_failed";
  if (!claim.HasSucceeded()) {
    claim.Forget();
    if (self) self->_claimsClicked.erase(id);  // the player may try again
  } else if (const auto& given = claim.Get(); !given) {
    message = "claim_reward_already_claimed";
  } else {
    message = "claim_reward_claimed";
    if (!self) co_return;  // the player has left, but keeps the reward
    const core::Task<> shown = PresentRewards(_rewards, *given, _leaving.Token());
    co_await shown.Ended();
    shown.Forget();  // the player keeps rewards that couldn't be shown, too
  }
  if (!self) co_return;
  // The page was hidden when the claim began, so it has to be opened again. That is skipped if the
  // tab was dismissed in the meantime, as Close has then emptied `_webView`; otherwise a web view
  // would open over another screen.
  ShowToast(services, message, {}, [self] {
    if (self && self->_webView) self->OpenMainPage();
  });
}

}  // namespace ui
