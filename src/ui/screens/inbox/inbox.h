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

// One of the inbox's pages: its name, and the functions of IMailbox that belong to it.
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

// A web page of the mailbox service: a list, or one of its articles. The page talks to the game through links
// with schemes of their own.
class InboxViewController : public TabBarItemViewController<InboxView> {
 public:
  // `texts` are those that pages may refer to: see TextsForPages.
  InboxViewController(const Services& services, const InboxPage& page,
                      std::shared_ptr<const std::string> texts, std::shared_ptr<ICurrencyAnimator> wallet);
  ~InboxViewController() override;

  // The first page opened will be this article.
  void SetupInitialPath(const std::string& path);
  bool GoBack();  // from an article to the list; false: no article is open

 protected:
  void Present() override;
  void Dismiss() override { Close(); }
  void Back() override { ViewController::GoBack(*RootViewController); }  // out of the whole inbox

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

// Returns the texts that pages may refer to in double braces, as JSON: texts by their keys, and the names of
// cards and boosters by their ids.
std::string TextsForPages(const Services& services);

}  // namespace ui
