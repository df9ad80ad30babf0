/*
 * Declares the controller of the club chat tab, which is both a tab of the social hub and an
 * observer of the chat's history. The hub drives it through Present and Dismiss, and the chat
 * client through the private overrides.
 */
#pragma once

#include "metagame/chat/chat_manager.h"
#include "ui/kit/press_guard.h"
#include "ui/screens/clubs/chat_view.h"
#include "ui/screens/social/social_tabs.h"

namespace metagame {
struct BattleLogEntry;
}

namespace ui {

class ClubInfoPopupBuilder;

// The chat of the player's club.
class ClubChatTabViewController final : public SocialHubTab<ClubChatTabView>,
                                        public metagame::IChatHistoryObserver {
 public:
  explicit ClubChatTabViewController(const HubRef& hub);
  ~ClubChatTabViewController() override;

  LocalizedString GetName() const override;
  void SetupTabItemView(TabBarItemView& item) override;

 protected:
  void Present() override;
  // Drops the cache observers that Present added; the chat client is still observed.
  void Dismiss() override { _observing.clear(); }

 private:
  using Message = metagame::ChatMessage;

  // Connecting, disconnecting and a ban share one path, since SetupChat works out the state from
  // the client and not from the event.
  void ChatConnected() override { SetupChat(); }
  void ChatDisconnected() override { SetupChat(); }
  void BannedFromChat() override { SetupChat(); }
  void OnAddMessage(const Message& latest) override;
  void OnGetHistoryEnd() override;
  void OnUnreadMessagesUpdate(int32_t count) override;

  bool IsShown() const;
  void SetupChat();
  void SetupCheerUps();
  void ShowClub();
  void MarkAsRead();

  void SendChatMessage(const std::string& text);
  void SendChatEmoticon(const std::string& emoticonId);
  void OnEmoticons(TooltipView& picker);
  void SendShareReplayMessage(const metagame::BattleLogEntry& match);
  void ReportSent(std::string_view messageType);

  void OnClubInfo();
  void OnShareReplay();
  void OnOffline();
  void OnAppeal();
  void OnBanAppeal();
  void OnCodeOfConduct();
  void WatchReplay(const Message& message, AnimatedButton& button);

  void OnAskCheerUp() { CreateCheerUpRequest().Forget(); }
  core::Task<> CreateCheerUpRequest();
  void OnCheerUpRequests();
  void OnCheerUp(const std::string& requestId, core::Vector2 origin) {
    // Each request has its own PressGuard, created at the first touch, so cheering for one does
    // not hold up another.
    _cheering[requestId].Start([&] { return SendCheerUp(requestId, origin); });
  }
  // Takes the id by value: the coroutine goes on after the caller's string may be gone.
  core::Task<> SendCheerUp(std::string requestId, core::Vector2 origin);
  void OnCheerUpToAll(core::Vector2 origin) { SendCheerUpToAll(origin).Forget(); }
  core::Task<> SendCheerUpToAll(core::Vector2 origin);

  void OnMessage(const Message& message, const core::Transform& place);

  const HubRef _hub;
  // Shared ownership keeps the client alive until the destructor has removed this observer.
  const std::shared_ptr<metagame::IChatClient> _chat;
  std::map<std::string, PressGuard> _cheering;  // by request
  const std::shared_ptr<ClubInfoPopupBuilder> _clubInfo;
  // Null until SetupTabItemView has run.
  core::Ref<Image> _unread;  // on the tab's button
  std::vector<core::Connection> _observing;
};

std::shared_ptr<ClubChatTabViewController> CreateClubChatTabViewController(const HubRef& hub);

}  // namespace ui
