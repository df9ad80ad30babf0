/*
 * Builds the mail screen from a table of pages, one web page controller for each tab, and runs it
 * either as a screen of its own or as a tab of another screen. The factory fills in the tabs
 * before anything is shown; Present then picks the first tab and keeps the badges up to date with
 * the mailbox. Present also changes the hub's camera, music and screens, and Dismiss has to put
 * these back. What belongs to the hub's screens is touched only when the inbox isn't itself a tab.
 */
#include "ui/screens/inbox/inbox_hub.h"

#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "foundation/client/monitor_factory.h"
#include "liveops/api/i_mailbox.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/scene/hub_scene.h"
#include "ui/screens/mainhub/scene/main_hub_camera.h"
#include "ui/sound/metagame_audio_collection.h"
#include "ui/theme/widgets.h"

namespace ui {

using configuration::RemoteConfiguration;
using liveops::IMailbox;

// Indexed by InboxTab.
static constexpr InboxPage kInboxPages[] = {
    {"news", &IMailbox::News, &IMailbox::UnreadNewsCount, &IMailbox::ReadNews,
     [](const RemoteConfiguration& remote) { return remote.EnableInboxNews; }},
    {"tab_events_label", &IMailbox::Events, &IMailbox::UnreadEventsCount, &IMailbox::ReadEvents,
     [](const RemoteConfiguration& remote) { return remote.CommunityEventsConfiguration.Enabled; }},
    {"inbox", &IMailbox::Inbox, &IMailbox::UnreadInboxCount, &IMailbox::ReadInbox,
     [](const RemoteConfiguration& remote) { return remote.EnableInboxClaims; }},
};
// Catches a tab added to the enum without a page here. It compares only the count, so the order
// must be kept by hand.
static_assert(std::size(kInboxPages) == size_t(InboxTab::None));

InboxHubView& InboxHubView::Create() { return TabbedScreenView::Create<InboxHubView>("InboxHubView"); }

void InboxHubView::AddAsSubview(View* parentView, RelativeViewPlacement placement, float depthOffset) {
  if (placement != RelativeViewPlacement::SameLevel)
    return TabbedScreenView::AddAsSubview(parentView, placement, depthOffset);
  // Kept for GetDepth, which has to ask the parent once the canvas below is removed.
  _parentView = parentView;
  GetObject().Remove(Canvas());
  theme::RectOf(*this).Fill();
  BackButton().GetObject().SetActive(false);
}

// Having a canvas of its own is what tells a separate screen from an embedded one.
float InboxHubView::GetDepth() const {
  return GetObject().Get<ui::Canvas>() ? TabbedScreenView::GetDepth() : _parentView->GetDepth();
}

void InboxHubView::SetSelected(int32_t index, bool isSelected) {
  TabBarItemView& tab = *_tabs.at(size_t(index));
  tab.SetSelected(isSelected);
  tab.SetInteractable(!isSelected);
}

InboxHubViewController::InboxHubViewController(const HubRef& hub, InboxTab initial)
    : Base(InboxHubView::Create()), _hub(hub), _initial(initial) {
  TView().BackClicked.Add<&InboxHubViewController::Back>(this);
  TView().TabClicked.Add<&InboxHubViewController::OnTab>(this);
}

// The view's tabs, the controllers and `_tabs` are filled together, so one index fits all three.
// `_tabs` keeps a reference to the page, which must therefore outlive this controller, as the
// entries of kInboxPages do.
void InboxHubViewController::AddTab(InboxTab tab, const InboxPage& page,
                                    std::shared_ptr<InboxViewController> controller) {
  TView().AddTab(ToUpper(Localizer::Localize(page.NameKey)));
  AddViewController(std::move(controller));
  _tabs.push_back({tab, page});
}

void InboxHubViewController::SetupTabItemView(MainHubTabBarItemView& tabItemView) const {
  // The callback refers to the button, so the button owns the connection: both end together. The
  // mailbox is held by the callback itself. It is also called once directly, because the event
  // reports only later changes.
  const auto showCount = [&tabItemView, mailbox = _hub->Services->Mailbox] {
    const int32_t unread = mailbox->UnreadCount();
    unread > 0 ? tabItemView.ActivateBadge(std::to_string(unread)) : tabItemView.DeactivateBadge();
  };
  tabItemView.Own(_hub->Services->Mailbox->UpdatedMetadata.Add(showCount));
  showCount();
}

void InboxHubViewController::Present() {
  const Services& services = _hub->Services;
  services->FpsMonitor->Start("inbox");
  services->MetagameAudio->SetMusicStateIfNeeded(MusicState::News);
  if (!IsTab()) {
    _hub->Hub->DisplayScreens(false);  // only the wallet shows behind the inbox
    _hub->Wallet->SetVisible(true);
    _hub->Wallet->AddOnView(TView());
  }
  _hub->Scene->Camera().SetCameraActive(false);
  _updates = services->Mailbox->UpdatedMetadata.Add([this] { UpdateBadges(); });
  UpdateBadges();
  services->Analytics->EnteredInboxPopup(services->Mailbox->UnreadCount());
  // When the inbox is presented again, it keeps the tab it had; the choice below is made only the
  // first time.
  if (!IsTabNotInitialized()) return Refresh();
  InboxTab first = _initial;
  // Unread mail in the inbox goes first; otherwise the news open, whether or not any are unread.
  if (first == InboxTab::None)
    first = services->Mailbox->UnreadInboxCount() > 0 ? InboxTab::Inbox : InboxTab::News;
  // The enum's value can't serve as the index, because the events tab may be absent: Inbox is 2 in
  // the enum but then stands at index 1. If the wanted tab itself is absent, the first one opens.
  const auto found = std::ranges::find(_tabs, first, &Tab::Option);
  ShowInitial(found == _tabs.end() ? 0 : int32_t(found - _tabs.begin()));
}

void InboxHubViewController::Dismiss() {
  // Disconnects first, so that no update of the mailbox reaches the badges while the screen is
  // being taken down.
  _updates = {};
  // The hub or its scene may already be gone. Then there is nothing to restore, but the base class
  // must still dismiss the tabs.
  if (_hub && _hub->Scene) {
    _hub->Scene->Camera().SetCameraActive(true);
    if (!IsTab()) _hub->Hub->DisplayScreens(true);
  }
  Base::Dismiss();
  if (!_hub) return;
  _hub->Services->MetagameAudio->SetMusicStateIfNeeded(MusicState::MainMenu);
  _hub->Services->FpsMonitor->Complete();
}

void InboxHubViewController::UpdateBadges() {
  for (size_t i = 0; i < _tabs.size(); ++i)
    TView().SetBadge(int32_t(i), (*_hub->Services->Mailbox.*_tabs[i].Page.UnreadCount)());
}

void InboxHubViewController::OnApplicationBackKeyPressed() {
  // An open article takes the back key before the screen does. On the list GoBack returns false,
  // and the base class handles the key.
  const auto shown = std::dynamic_pointer_cast<InboxViewController>(ShownViewController());
  if (!Presenting() && shown->GoBack()) return;  // from an article to the list
  Base::OnApplicationBackKeyPressed();
}

std::shared_ptr<InboxHubViewController> CreateInboxHubViewController(const HubRef& hub, InboxTab tab,
                                                                     const std::string& initialNews) {
  const Services& services = hub->Services;
  auto inbox = core::Make<InboxHubViewController>(hub, tab);
  // Collecting all the texts and names is done once, and the tabs share the result.
  const auto texts = std::make_shared<const std::string>(TextsForPages(services));
  for (const InboxTab option : {InboxTab::News, InboxTab::Events, InboxTab::Inbox}) {
    const InboxPage& page = kInboxPages[size_t(option)];
    // Only the events tab disappears when it is switched off. The other two keep their tabs and
    // show the notice for a disabled page.
    if (option == InboxTab::Events && !page.IsEnabled(services->Configuration->RemoteConfiguration()))
      continue;
    const auto controller = core::Make<InboxViewController>(services, page, texts, hub->Wallet);
    // The article waits in the news tab until that is first presented, so it opens at once only if
    // `tab` leads there.
    if (option == InboxTab::News) controller->SetupInitialPath(initialNews);
    inbox->AddTab(option, page, controller);
  }
  return inbox;
}

}  // namespace ui
