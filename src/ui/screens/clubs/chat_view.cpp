/*
 * Builds and lays out the club chat: the club's bar on top, a panel of messages below it, and at
 * the foot a row for cheers above a row that holds either the buttons or the text input. Create
 * makes the widgets once; after that Setup, SetState and SetCheerUps only switch, dress and
 * caption them. Arrange then derives the positions from what is active and from the keyboard,
 * again in each frame. Touches leave as events, and the view itself sends nothing. The banned view
 * and the scrollbar keep themselves up to date.
 */
#include "ui/screens/clubs/chat_view.h"

#include "engine/core/text.h"
#include "engine/core/time.h"
#include "engine/ui/input_field.h"
#include "engine/ui/layout.h"
#include "metagame/chat/ban_info.h"
#include "presentation/hud/expressions/emoji_assets_collection.h"
#include "presentation/hud/expressions/emoji_assets_factory.h"
#include "presentation/hud/expressions/expression_buttons.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/metagame_util.h"
#include "ui/screens/clubs/club_bar.h"

namespace ui {

using theme::ButtonStyle;

namespace {

// Measured from the bottom: both rows of buttons, and where the messages end without and with the upper row.
constexpr float kButtonsBottom = 56, kButtonsHeight = 132, kCheersBottom = 212, kCheersHeight = 116;
// The lower row ends at 56 + 132 = 188, which leaves 20 below messages that end at 208. The upper
// row ends at 212 + 116 = 328, which leaves 22 below 350. Change a row and its limit together.
constexpr float kMessagesBottom = 208, kMessagesBottomWithCheers = 350;
constexpr float kNewClubBottom = 176;  // the notice's lower edge, from the top; messages begin there

// A scrollbar for the messages, which only shows while somebody scrolls, and when the list's height changes.
class ClubChatScrollbarAnimator : public core::Behaviour {
 public:
  // The thumb is put on the panel and not in the list, so that it does not scroll along with the
  // messages.
  static void Create(RecyclingList& list, theme::Parent panel) {
    Image& thumb = theme::CreatePanel(panel, {}, Surface(core::Color::White, 100));
    // Touches on the thumb go to the messages; it shows the position but cannot be dragged.
    thumb.takesTouches = false;
    thumb.color = core::Color::White.WithAlpha(0);
    auto& bar = list.GetObject().Add<ClubChatScrollbarAnimator>();
    bar._thumb = &thumb;
    bar._list = &list;
  }

 protected:
  // Shows the thumb for longer when the list appears, as a hint that there is more to scroll to.
  void OnEnable() override { _shownFor = kFirstSeconds; }
  void OnDisable() override {
    // The thumb is not a child of the list and would stay visible when SetState switches the
    // messages off, since LateUpdate no longer runs to fade it.
    if (_thumb) _thumb->color = core::Color::White.WithAlpha(0);
  }
  void LateUpdate() override {
    constexpr float seconds = 1, fade = 0.2f, least = 0.005f;
    // End().y is the distance the list can scroll, so adding the visible height gives the height
    // of the whole content.
    const float share = _list->ShareAlong(), view = _list->GetRect().Size().y, all = view + _list->End().y;
    // _share only moves on when the threshold is passed, so slow scrolling adds up over several
    // frames and still brings the thumb back.
    if (std::abs(share - _share) > least || view != _view) {
      _share = share;
      _view = view;
      // The larger value wins, or the first scroll would cut the opening 2.5 seconds down to 1.
      _shownFor = std::max(_shownFor, seconds);
    }
    // Counts on below zero as far as -0.2, and that stretch is the fade.
    _shownFor = std::max(_shownFor - core::Time::Delta(), -fade);
    const bool isNeeded = _list->End().y > 0;
    // Half opaque while time is left, then fading: at -0.1 the alpha is 0.5 * (1 - 0.5) = 0.25,
    // and at -0.2 it is 0. A list that fits its view never shows a thumb.
    _thumb->color =
        core::Color::White.WithAlpha(isNeeded ? 0.5f * std::clamp(1 + _shownFor / fade, 0.f, 1.f) : 0);
    // The thumb is to its track as the view is to the content: a view of 1000 with 3000 to scroll
    // gives 1000 * 1000 / 4000 = 250. It does not get shorter than 60, so it stays visible in a
    // long chat.
    const float length = std::max(60.f, view * view / std::max(all, 1.f));
    // Places the thumb's centre, measured down from the panel's top right corner. With a view of
    // 1000 and a length of 250 it goes from -145 at share 0 to -895 at share 1. The clamp keeps it
    // on its track when the list is pulled past an end.
    theme::Pin(*_thumb, {1, 1}, {-13, -length / 2 - 20 - std::clamp(share, 0.f, 1.f) * (view - length)},
               {8, length});
  }

 private:
  static constexpr float kFirstSeconds = 2.5f;

  core::Ref<Image> _thumb;
  core::Ref<RecyclingList> _list;
  float _share = 0, _view = 0, _shownFor = kFirstSeconds;
};

}  // namespace

// Banned

ChatBannedView& ChatBannedView::Create(theme::Parent parent) {
  RectTransform& rect = RectTransform::Create("ChatBanned", &parent.transform);
  rect.Fill(60, 0, 60, 0);
  rect.GetObject().Add<Column>(StackStyle{.spacing = 32});
  auto& view = rect.GetObject().Add<ChatBannedView>();
  const auto text = [&](const theme::Lettering& lettering) {
    Text& made = theme::CreateText(rect, "", lettering);
    made.GetRect().SetHints({.preferred = {860, -1}});
    return &made;
  };
  view._duration = text(theme::Strong(core::Color::White, 52).Wrapped());
  view._duration->GetObject().name = "Duration";
  view._reason = text(theme::Plain(theme::Pale, 40).Wrapped());
  const auto button = [&](const char* name, const char* key, const ButtonStyle& style,
                          const core::Event<>& clicked) {
    AnimatedButton& made = CreateTextButton(rect, name, key, style);
    theme::RectOf(made).SetSize({640, 120});
    // The button owns the connection. The lambda refers to an event of the banned view, which sits
    // on the buttons' parent object.
    made.Own(made.Clicked.Add([&clicked] { clicked(); }));
  };
  button("Appeal", "chat_appeal_button", ButtonStyle::Orange, view.AppealClicked);
  button("CodeOfConduct", "chat_code_of_conduct_button", ButtonStyle::Blue, view.CodeOfConductClicked);
  return view;
}

void ChatBannedView::Setup(const metagame::BanInfo& ban) {
  // Keeps its own copy, because Update goes on reading the time left after the caller's ban info
  // may have gone.
  _ban = std::make_shared<const metagame::BanInfo>(ban);
  Localizer::ApplyLocalization(_reason.Get(), "chat_ban_reason", {ban.Reason()});
  // Writes the duration at once, so the view does not show an older text until the next frame.
  Update();
}

// Runs in each frame to count the ban down, and does nothing until Setup has supplied a ban.
void ChatBannedView::Update() {
  if (!_ban) return;
  if (_ban->IsPermanentBan())
    Localizer::ApplyLocalization(_duration.Get(), "permanent_ban_label");
  else
    Localizer::ApplyLocalization(_duration.Get(), "chat_banned_for",
                                 {MetagameUtil::PrettyStringFromSecondsFull(_ban->SecondsLeft())});
}

// The tab

ClubChatTabView& ClubChatTabView::Create() {
  // Created without a parent; the hub that shows the tab puts it in place.
  RectTransform& whole = RectTransform::Create("ClubChatTabView", nullptr);
  whole.Fill();
  auto& view = whole.GetObject().Add<ClubChatTabView>();
  RectTransform& column = RectTransform::Create("Column", &whole);
  column.Fill(theme::Margin, 0, theme::Margin, 0);
  view._clubInfo = &ClubInfoBarView::Create(column);
  theme::RectOf(*view._clubInfo).SetAnchors({0, 1}, {1, 1});
  theme::RectOf(*view._clubInfo).SetOffsets({0, -ClubInfoBarView::Height}, {0, 0});
  // The whole bar acts as a button, and its click is passed on as the view's own event.
  view._clubInfo->GetObject().Add<AnimatedButton>().Clicked.Add<&ClubChatTabView::ClubInfoClicked>(&view);
  view._panel = &theme::CreatePanel(column, {}, Surface(theme::Night.WithAlpha(0.42f), 36));
  view._foot = &RectTransform::Create("Foot", &column);
  // The foot hangs from its lower edge, so Arrange can lift both rows above the keyboard with a
  // single offset.
  view._foot->SetPivot({0.5f, 0});
  view._foot->SetAnchors({0, 0}, {1, 0});
  view._foot->SetOffsets({0, 0}, {0, kMessagesBottomWithCheers});
  // The order matters: messages go into _panel and buttons into _foot, which exist by now, and
  // Arrange reads widgets that both builders create.
  view.BuildMessages();
  view.BuildButtons();
  view.Arrange();
  return view;
}

void ClubChatTabView::BuildMessages() {
  RectTransform& room = RectTransform::Create("Messages", &_panel->GetTransform());
  room.Fill(32, 16, 32, 16);
  _messages = &ChatTabViewScrollerDelegate::Create(room);
  // The scrollbar sits on the same object as the list, so switching the messages off disables it
  // too.
  ClubChatScrollbarAnimator::Create(*_messages->GetObject().Get<RecyclingList>(), *_panel);
  _newClub = &theme::CreatePanel(*_panel, {}, Surface(theme::Tone::Gold.Fill(), 32).Border(5));
  _newClub->GetObject().name = "NewClub";
  // The notices only inform, so touches pass through to what lies behind them.
  _newClub->takesTouches = false;
  _newClub->GetRect().SetAnchors({0, 1}, {1, 1});
  _newClub->GetRect().SetOffsets({32, -kNewClubBottom}, {-32, -28});
  CreateLocalizedText(*_newClub, "chat_new_club", theme::Strong(theme::GoldInk, 40).Wrapped())
      .GetRect()
      .Fill(30, 8, 30, 8);
  _notice =
      &theme::CreatePanel(*_panel, {}, Surface(theme::Night.WithAlpha(0.94f), 32).Border(3, theme::Pale));
  _notice->GetObject().name = "ChatNotice";
  _notice->takesTouches = false;
  theme::CreateText(*_notice, "", theme::Strong(core::Color::White, 38).Wrapped())
      .GetRect()
      .Fill(36, 8, 36, 8);
  _notice->GetRect().SetAnchors({0, 0}, {1, 0});
  // Lies 28 above the panel's lower edge and is 140 high. While offline the messages stay visible
  // behind it.
  _notice->GetRect().SetOffsets({32, 28}, {-32, 168});
  _banned = &ChatBannedView::Create(*_panel);
}

// Sends a click through CallIfOnline instead of raising the event directly. The event is held by
// reference, so it has to live as long as the connection that the view owns.
void ClubChatTabView::AddButton(AnimatedButton& button, const core::Event<>& clicked) {
  Own(button.Clicked.Add([this, &clicked] { CallIfOnline(clicked); }));
}

void ClubChatTabView::BuildButtons() {
  // Makes a strip across the foot, placed by its distance from the foot's lower edge. Widgets line
  // up in it in the order they are created.
  const auto row = [&](const char* name, float bottom, float height) {
    RectTransform& made = RectTransform::Create(name, _foot.Get());
    made.SetAnchors({0, 0}, {1, 0});
    made.SetOffsets({0, bottom}, {0, bottom + height});
    made.GetObject().Add<Row>(StackStyle{.spacing = theme::Gap, .stretch = true});
    return &made;
  };
  // Flexible widgets share the width that the fixed ones leave over, but do not get narrower than
  // 300.
  const auto flexible = [](core::Behaviour& widget) {
    theme::RectOf(widget).SetHints({.least = {300, -1}, .preferred = {300, -1}, .flexible = {1, -1}});
  };
  const auto fixed = [](core::Behaviour& widget, float width) {
    theme::RectOf(widget).SetHints({.least = {width, -1}, .preferred = {width, -1}});
  };
  // Holds the player's own request, the ask button and the button for others' requests.
  // SetCheerUps decides which of them show, and Arrange drops the space for the row when none
  // does.
  _cheerUps = row("CheerUps", kCheersBottom, kCheersHeight);
  _ownRequest = &OwnCheerUpRequestView::Create(*_cheerUps);
  flexible(*_ownRequest);
  _askCheerUpButton = &CreateTextButton(*_cheerUps, "AskCheerUp", "cheer_up_ask_button");
  flexible(*_askCheerUpButton);
  AddButton(*_askCheerUpButton, AskCheerUpClicked);
  _requestsButton = &CreateTextButton(*_cheerUps, "CheerUpRequests", "", ButtonStyle::Red);
  fixed(*_requestsButton, 321);
  AddButton(*_requestsButton, CheerUpRequestsClicked);
  theme::Dress(theme::CaptionOf(*_askCheerUpButton), theme::Caption(ButtonStyle::Blue, 42));
  theme::Dress(theme::CaptionOf(*_requestsButton), theme::Caption(ButtonStyle::Red, 42));
  for (const auto& button : {_askCheerUpButton, _requestsButton})
    theme::CaptionOf(*button).GetRect().Fill(14, 6, 14, 6);

  _buttons = row("Buttons", kButtonsBottom, kButtonsHeight);
  _emoticonButton = &theme::CreateIconButton<AnimatedButton>(*_buttons, "smiley", ButtonStyle::Orange);
  _emoticonButton->GetObject().name = "Emoticons";
  fixed(*_emoticonButton, 150);
  _messageButton = &CreateTextButton(*_buttons, "Write", "chat_write_button", ButtonStyle::Orange);
  flexible(*_messageButton);
  _shareReplayButton = &theme::CreateIconButton<AnimatedButton>(*_buttons, "play");
  _shareReplayButton->GetObject().name = "ShareReplay";
  fixed(*_shareReplayButton, 150);
  AddButton(*_shareReplayButton, ShareReplayClicked);
  // This button and the write button act inside the view, so they test the state themselves. In
  // any state but Connected they raise OfflineClicked, and the controller answers with a message.
  Own(_emoticonButton->Clicked.Add(
      [this] { _state == State::Connected ? ShowEmoticons() : OfflineClicked(); }));
  Own(_messageButton->Clicked.Add([this] { _state == State::Connected ? OpenInput() : OfflineClicked(); }));

  for (const auto& button : {_emoticonButton, _shareReplayButton})
    theme::IconOf(*button).GetRect().SetSize({92, 92});

  // Takes exactly the place of the row of buttons; OpenInput and CloseInput keep just one of the
  // two active.
  _input = row("Input", kButtonsBottom, kButtonsHeight);
  _inputField = &CreateTextField(*_input, "Message", "chat_write_placeholder");
  flexible(*_inputField);
  _inputField->Changed.Add<&ClubChatTabView::OnWritten>(this);
  _inputField->Submitted.Add<&ClubChatTabView::OnSubmitted>(this);
  _inputField->Ended.Add<&ClubChatTabView::OnInputEnded>(this);
  auto& send = theme::CreateIconButton<AnimatedButton>(*_input, "send", ButtonStyle::Green);
  send.GetObject().name = "Send";
  fixed(send, 150);
  send.Clicked.Add<&ClubChatTabView::SendMessage>(this);
  _input->GetObject().SetActive(false);
}

void ClubChatTabView::Setup(const Options& options) {
  _inputField->limit = size_t(options.MessageMaxLength);
  _shareReplayButton->GetObject().SetActive(options.SharesReplays);
  _isNewClub = options.IsNewClub;
  // A text field left open from an earlier visit must not greet the player when the tab is
  // presented again.
  CloseInput();
  Arrange();
}

void ClubChatTabView::SetState(State state) {
  // Set first, because Arrange at the end reads it to decide on the new club's notice.
  _state = state;
  // Shut means that the player may not read the chat either. Offline is not shut: the old messages
  // stay, and only writing is refused.
  const bool isShut = state == State::Banned || state == State::ChildBlocked;
  _messages->GetObject().SetActive(!isShut);
  _banned->GetObject().SetActive(state == State::Banned);
  _notice->GetObject().SetActive(state == State::Offline || state == State::ChildBlocked);
  // States other than Offline get the child notice's text, which is seen only in ChildBlocked, as
  // the notice is hidden in the rest.
  Localizer::ApplyLocalization(&theme::CaptionOf(*_notice),
                               state == State::Offline ? "chat_offline" : "chat_child_blocked");
  theme::Dress(*_emoticonButton, isShut ? ButtonStyle::Grey : ButtonStyle::Orange);
  theme::Dress(*_messageButton, isShut ? ButtonStyle::Grey : ButtonStyle::Orange);
  theme::Dress(*_shareReplayButton, isShut ? ButtonStyle::Grey : ButtonStyle::Blue);
  // Losing the connection in the middle of a message only hides the input; the text is not cleared
  // here.
  if (state != State::Connected) CloseInput();
  Arrange();
}

// Has to be called after SetState, since it uses the state but does not follow later changes of
// it.
void ClubChatTabView::SetCheerUps(const Services& services, const CheerUps& cheerUps) {
  const bool isShut = _state == State::Banned || _state == State::ChildBlocked;
  _ownRequest->GetObject().SetActive(cheerUps.Own != nullptr);
  if (cheerUps.Own) _ownRequest->SetupView(services, *cheerUps.Own);
  _askCheerUpButton->GetObject().SetActive(!cheerUps.Own && cheerUps.CanAsk);
  // Without an opening bag the button turns grey but can still be touched, so that the controller
  // can explain why asking is not possible.
  theme::Dress(*_askCheerUpButton, cheerUps.IsBagOpening && !isShut ? ButtonStyle::Blue : ButtonStyle::Grey);
  _requestsButton->GetObject().SetActive(cheerUps.Requests > 0 && !isShut);
  Localizer::ApplyLocalization(&theme::CaptionOf(*_requestsButton),
                               cheerUps.Requests == 1 ? "cheer_up_requests_singular" : "cheer_up_requests",
                               {cheerUps.Requests});
  Arrange();
}

// Computes the layout from the widgets' current state and writes only what has changed. That makes
// it cheap enough for each frame and lets callers use it freely after any change.
void ClubChatTabView::Arrange() {
  bool hasCheers = false;
  // Asks for the children's own flags, so the answer is also right while the whole tab is
  // inactive.
  for (const core::Transform& child : _cheerUps->Children()) hasCheers |= child.GetObject().IsActiveSelf();
  // The lift that puts the input row 20 above the keyboard. With the keyboard's top at 900 and the
  // column's lower edge at 0 it is 900 - 56 + 20 = 864, so the row, 56 up in the foot, starts at
  // 920. It is 0 when the input is closed or no keyboard shows.
  const float keyboard =
      _input->GetObject().IsActiveSelf() && InputField::KeyboardArea().height > 0
          ? std::max(0.f, InputField::KeyboardArea().YMax() -
                              RectTransform::Of(_foot->Parent())->WorldRect().y - kButtonsBottom + 20)
          : 0;
  // The messages rise with the foot: a lift of 864 without cheers gives 864 + 208 = 1072.
  const float bottom = keyboard + (hasCheers ? kMessagesBottomWithCheers : kMessagesBottom);
  const core::Vector2 low{0, bottom}, high{0, -ClubInfoBarView::Height - 28};
  const bool isNew = _isNewClub && _state != State::Banned && _state != State::ChildBlocked;
  if (_newClub->GetObject().IsActiveSelf() != isNew) {
    _newClub->GetObject().SetActive(isNew);
    // Makes room for the notice at the top, so that it does not cover the first messages. This has
    // to happen in the same step as switching the notice, as the test above skips it afterwards.
    RectTransform::Of(_messages->GetTransform().Parent())->Fill(32, 16, 32, isNew ? kNewClubBottom : 16);
  }
  if (_foot->Offset().y != keyboard) _foot->SetOffset({0, keyboard});
  // Leaves before touching the panel when its lower edge is already right, which spares the
  // message list a new layout in each frame.
  if (_panel->GetRect().OffsetMin().y == bottom) return;
  _panel->GetRect().SetAnchors({0, 0}, {1, 1});
  _panel->GetRect().SetOffsets(low, high);
}

void ClubChatTabView::Update() {
  // Closes before arranging, so the panel comes down in the same frame. Unscaled time keeps the
  // delay the same when the game's time is slowed or stopped.
  if (_closesInputAt && core::Time::UnscaledNow() >= *_closesInputAt) CloseInput();
  Arrange();
}

// Writing

void ClubChatTabView::OpenInput() {
  // Drops a close that is still pending, which would otherwise shut the input just after it
  // opened.
  _closesInputAt.reset();
  _buttons->GetObject().SetActive(false);
  _input->GetObject().SetActive(true);
  // The field is focused only after its row has become active.
  _inputField->Focus();
}

void ClubChatTabView::CloseInput() {
  _closesInputAt.reset();
  _input->GetObject().SetActive(false);
  _buttons->GetObject().SetActive(true);
}

// Remembers the text: leaving the keyboard by the back key would restore an older one.
void ClubChatTabView::OnWritten(const std::string& text) {
  // On Cancelled the change is the old text being put back, so it must not replace what the player
  // wrote last.
  if (_inputField->Status() != KeyboardStatus::Cancelled) _written = text;
}

// Closes the input with a delay, since the touch that ends it may be on the send button.
void ClubChatTabView::OnInputEnded(const std::string&) {
  // Puts the player's last text back, so that leaving the keyboard does not lose a draft.
  if (_inputField->Status() == KeyboardStatus::Cancelled) _inputField->SetValue(_written);
  _closesInputAt = core::Time::UnscaledNow() + 0.3;
}

void ClubChatTabView::SendMessage() {
  // Read before the field is emptied. "  hi " is sent as "hi", while a text of spaces only closes
  // the input and sends nothing.
  const std::string text(core::Trim(_inputField->Value()));
  _inputField->SetValue("");
  // Otherwise cancelling the next input could bring back the message that was just sent.
  _written.clear();
  CloseInput();
  if (!text.empty()) MessageSent(text);
}

// Builds a new picker at each touch and fills it with one button per emoji of the standard
// collection, five to a row. The controller hears of it through EmoticonsOpened.
void ClubChatTabView::ShowEmoticons() {
  TooltipView& picker = TooltipView::CreateOutside(*this, _emoticonButton->GetTransform(), 780);
  RectTransform& grid = RectTransform::Create("Emoticons", &picker.Bubble());
  grid.GetObject().Add<Grid>(GridStyle{.columns = 5, .cell = {128, 128}, .spacing = {16, 16}});
  const auto& emojis = presentation::EmojiAssetsCollection::Standard();
  const presentation::EmojiAssetsFactory sprites(emojis);
  for (const presentation::EmojiData& emoji : emojis->GetAllEmojiData())
    presentation::EmojiButtonView::Create(grid).Setup(emoji.EmojiId, sprites.GetEmojiSprite(emoji.EmojiId),
                                                      [this, &picker](const std::string& id) {
                                                        // Copied before Hide, because the string is only
                                                        // borrowed and may go away together with the
                                                        // picker's buttons.
                                                        const std::string chosen = id;
                                                        picker.Hide();
                                                        EmoticonSent(chosen);
                                                      });
  picker.Show();
  // Raised after Show, since the controller that takes over the back key expects a picker that is
  // already open.
  EmoticonsOpened(picker);
}

}  // namespace ui
