#pragma once

#include "metagame/model/clubs/club.h"
#include "ui/framework/view.h"
#include "ui/kit/row_tooltip.h"
#include "ui/screens/clubs/chat_list.h"

namespace metagame {
class BanInfo;
}

namespace ui {

class ClubInfoBarView;
class InputField;

// Tells a player why they may not chat, for how long, and what they can do about it.
class ChatBannedView : public core::Behaviour {
 public:
  static ChatBannedView& Create(theme::Parent parent);

  core::Event<> AppealClicked, CodeOfConductClicked;

  void Setup(const metagame::BanInfo& ban);

 protected:
  void Update() override;

 private:
  std::shared_ptr<const metagame::BanInfo> _ban;
  core::Ref<Text> _reason, _duration;
};

// The chat's tab: the club on top, then the messages, and at the bottom the buttons for writing.
class ClubChatTabView : public RegularView {
 public:
  static ClubChatTabView& Create();

  core::Event<> ClubInfoClicked, ShareReplayClicked, CheerUpRequestsClicked, AskCheerUpClicked;
  core::Event<> OfflineClicked;  // raised in place of the buttons' own events while the chat is offline
  core::Event<const std::string&> MessageSent, EmoticonSent;
  core::Event<TooltipView&> EmoticonsOpened;

  ClubInfoBarView& InfoBar() const { return *_clubInfo; }
  ChatTabViewScrollerDelegate& Messages() const { return *_messages; }
  ChatBannedView& BannedView() const { return *_banned; }

  struct Options {
    int32_t MessageMaxLength = 0;
    bool SharesReplays = false;
    bool IsNewClub = false;
  };
  void Setup(const Options& options);
  enum class State : uint8_t { Connected, Offline, Banned, ChildBlocked };
  void SetState(State state);
  struct CheerUps {
    const metagame::CheerUpRequestFullInfo* Own = nullptr;  // null: no request yet
    bool CanAsk = false, IsBagOpening = false;
    int32_t Requests = 0;  // how many the player can cheer up
  };
  void SetCheerUps(const Services& services, const CheerUps& cheerUps);
  void Offer(const core::Transform& place, const std::string& about,
             std::span<const TooltipView::Choice> choices) {
    _tooltip.Offer(*this, place, about, choices);
  }

 protected:
  void Update() override;

 private:
  void BuildMessages();
  void BuildButtons();
  void AddButton(AnimatedButton& button, const core::Event<>& clicked);
  void CallIfOnline(const core::Event<>& clicked) const {
    (_state == State::Connected ? clicked : OfflineClicked)();
  }
  void OpenInput();
  void CloseInput();
  void SendMessage();
  void OnSubmitted(const std::string&) { SendMessage(); }
  void OnWritten(const std::string& text);
  void OnInputEnded(const std::string&);
  void ShowEmoticons();
  void Arrange();

  State _state = State::Offline;
  bool _isNewClub = false;
  std::optional<double> _closesInputAt;
  std::string _written;
  core::Ref<ClubInfoBarView> _clubInfo;
  core::Ref<ChatTabViewScrollerDelegate> _messages;
  core::Ref<ChatBannedView> _banned;
  core::Ref<RectTransform> _foot, _buttons, _input, _cheerUps;
  core::Ref<Image> _panel, _newClub, _notice;
  core::Ref<InputField> _inputField;
  core::Ref<AnimatedButton> _emoticonButton, _messageButton, _shareReplayButton, _askCheerUpButton,
      _requestsButton;
  core::Ref<OwnCheerUpRequestView> _ownRequest;
  RowTooltip _tooltip;
};

}  // namespace ui
