#pragma once

#include "engine/core/task.h"
#include "ui/framework/client_services.h"
#include "ui/kit/tab_bar.h"

namespace configuration {
class RemoteConfiguration;
}
namespace foundation {
class Mailbox;
class WebView;
struct WebViewMessage;
}  // namespace foundation

namespace ui {

class ICurrencyAnimator;
class ListTeaserView;
class LoadingNotice;
class RectTransform;
class RewardHandler;

// One of the inbox's pages, as the mailbox knows it.
struct InboxPage {
  const char* NameKey;
  std::shared_ptr<foundation::Mailbox> (liveops::IMailbox::*Mailbox)() const;
  int32_t (liveops::IMailbox::*UnreadCount)() const;
  void (liveops::IMailbox::*Read)();
  bool (*IsEnabled)(const configuration::RemoteConfiguration& remote);
};

class InboxView : public RegularView {
 public:
  static InboxView& Create();

  core::Event<> RefreshClicked;

  RectTransform& Content() const { return *_content; }  // the page's place
  void ShowLoading();
  void ShowPage(const Services& services);
  void ShowError();
  void ShowDisabled();

 private:
  core::Ref<RectTransform> _content;
  core::Ref<LoadingNotice> _notice;
  core::Ref<ListTeaserView> _teaser;
};

// A page of the mailbox service: a list, or one of its articles. Its buttons are links with schemes of their own,
// with which the page speaks to the game.
class InboxViewController : public TabBarItemViewController<InboxView> {
 public:
  // The texts are those that pages may name.
  InboxViewController(const Services& services, const InboxPage& page,
                      std::shared_ptr<const std::string> texts, std::shared_ptr<ICurrencyAnimator> wallet);
  ~InboxViewController() override;

  // The first page will be this article of the list.
  void SetupInitialPath(const std::string& path);
  bool GoBack();  // from an article; false: there is none

 protected:
  void Present() override;
  void Dismiss() override { Close(); }

 private:
  void OpenMainPage();
  void Load(const std::string& address);
  void Close();
  void OnMessage(const foundation::WebViewMessage& message);
  void OnPageLoaded(const std::string& address);
  void OnPageFailed(const std::string& address);
  core::Task<> ClaimRewards(std::string id);

  const Services _services;
  const InboxPage& _page;
  const std::shared_ptr<const std::string> _texts;
  const std::shared_ptr<ICurrencyAnimator> _wallet;
  const std::shared_ptr<RewardHandler> _rewards;
  std::shared_ptr<foundation::WebView> _webView;
  std::string _initialPath;
  std::set<std::string> _claimsClicked;
  core::CancelSource _leaving;
};

// What pages may name in double braces: texts by their keys, and cards and boosters by their ids. As JSON.
std::string TextsForPages(const Services& services);

}  // namespace ui
