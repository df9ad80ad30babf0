/*
 * Turns the messages of a chat client into rows for one player and keeps the reading position
 * steady while they change. UpdateList rebuilds all entries: EntryOf decides whether and how a
 * message appears and measures its row, and the list then asks GetCellView for cells. Setup has to
 * come first, since the caches and the client arrive there. Entries live only until the next
 * UpdateList, so code that calls out to listeners works on copies.
 */
#include "ui/screens/clubs/chat_list.h"

#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/chat/i_chat_client.h"
#include "metagame/clubs/metagame_club_cache.h"
#include "presentation/hud/expressions/emoji_assets_collection.h"
#include "ui/kit/list_area.h"
#include "ui/kit/localization/localizer.h"

namespace ui {

using metagame::ChatMessage;
using metagame::ChatMessageType;

ChatTabViewScrollerDelegate& ChatTabViewScrollerDelegate::Create(core::Transform& room) {
  RecyclingList& list = CreateList(room, 28);
  auto& messages = list.GetObject().Add<ChatTabViewScrollerDelegate>();
  messages._list = &list;
  list.insetStart = 10;
  list.SetDelegate(&messages);
  for (const auto& [cell, name] :
       {std::pair(&messages._userMessage, "Message"), std::pair(&messages._emoticon, "Emoticon"),
        std::pair(&messages._replay, "Match"), std::pair(&messages._notice, "Notice"),
        std::pair(&messages._cheerUpRequest, "Request")})
    *cell = &CreateListCell(list, name);
  Text& fitter = theme::CreateText(list, "");
  fitter.GetObject().SetActive(false);
  fitter.SetTags(false);
  messages._userMessageCellFitter = &fitter;
  // A resize is handled apart from UpdateList: it moves the position but rebuilds nothing.
  list.GetRect().Resized.Add<&ChatTabViewScrollerDelegate::OnResized>(&messages);
  return messages;
}

void ChatTabViewScrollerDelegate::Setup(const Services& services,
                                        std::shared_ptr<metagame::IChatClient> chat) {
  // The services must be in place before UpdateList, which reads the club cache through them.
  _services = services;
  _chat = std::move(chat);
  UpdateList();
}

// What is shown

const metagame::CheerUpRequestFullInfo* ChatTabViewScrollerDelegate::RequestOf(
    const ChatMessage& message) const {
  const auto& requests = _services->Caches->CheerUpBagCache->CheerUpRequests();
  // The text of such a message is the key of its request. The result points into the cache, so use
  // it at once and don't keep it.
  const auto found = requests.find(message.message);
  return found == requests.end() ? nullptr : &found->second;
}

// Returns none if the message isn't for this player.
std::optional<ChatEntry> ChatTabViewScrollerDelegate::EntryOf(const ChatMessage& message) const {
  using enum ChatEntryKind;
  const metagame::MetagameClubCache& clubs = *_services->Caches->ClubCache;
  const bool isMuted = clubs.IsPlayerMuted(message.requestor.publicId);
  ChatEntry entry{.Message = message, .IsLeader = message.requestor.publicId == _clubOwnerId};
  const auto say = [&](ChatEntryKind kind, std::string text) -> std::optional<ChatEntry> {
    // Kind and Shown must be set before measuring: BubbleSize reads both, and a blocked message
    // needs extra height. The 14 units are the gap between rows, so a bubble 126 high makes a row
    // of 140.
    entry.Kind = kind;
    entry.Shown = std::move(text);
    entry.Size = UserMessageCellView::BubbleSize(*_userMessageCellFitter, entry);
    entry.Height = entry.Size.y + 14;
    return entry;
  };
  const auto show = [&](ChatEntryKind kind, float height) -> std::optional<ChatEntry> {
    entry.Kind = kind;
    entry.Height = height;
    return entry;
  };
  // A `break` leads to the notice for reported messages below the switch; a `return {}` drops the
  // message altogether.
  switch (message.type) {
    case ChatMessageType::UserMessage:
      // A blocked message is shown to its sender alone, who can appeal.
      if (isMuted || (message.blocked && !message.isOwner)) return {};
      // Checked before the blocked case, so a message that is both appears as reported.
      if (clubs.IsMessageReported(message.id)) break;
      return message.blocked ? say(Blocked, Localizer::Localize("chat_message_blocked").Text)
                             : say(Text, message.message);
    case ChatMessageType::Reported: break;
    case ChatMessageType::EmoticonMessage:
      if (isMuted || !presentation::EmojiAssetsCollection::Standard()->GetEmojiData(message.message))
        return {};
      return show(Emoticon, EmoticonMessageCellView::Height);
    case ChatMessageType::ReplayMessage:
      if (!message.messageContent) return {};
      return show(Replay, ReplayMessageCellView::Height);
    case ChatMessageType::CheerUpRequestMessage:
      if (!RequestOf(message)) return {};
      return show(CheerUpRequest, CheerUpRequestCellView::Height);
    // The remaining types count as notices if TextOf has words for them.
    default:
      if (SystemMessageCellView::TextOf(message).Text.empty()) return {};
      return show(Notice, SystemMessageCellView::Height);
  }
  if (isMuted) return {};
  return say(Reported, Localizer::Localize("report_message_been_reported").Text);
}

// True if one of the last two rows is in view: with 20 rows, the last visible index must be 18 or
// 19.
bool ChatTabViewScrollerDelegate::IsAtEnd() const { return _list->LastVisible() > _list->Count() - 3; }

void ChatTabViewScrollerDelegate::UpdateList() {
  // Makes a call before Setup harmless: without a client there is nothing to read.
  if (!_chat) return;
  const metagame::Club* const club = _services->Caches->ClubCache->Club();
  const metagame::ClubMember* const owner = club ? club->GetOwner() : nullptr;
  // With no owner known, this text is compared instead of an empty id, which could match a sender
  // whose id is empty too.
  _clubOwnerId = owner ? owner->Id : "ClubOwnerUnavailable";

  // Everything about the old position must be read before _entries is cleared: whether to follow,
  // the first visible message and how far the list has scrolled into it. The message is copied, as
  // its entry is about to go.
  const bool follows = _entries.empty() || IsAtEnd();
  const int reading = _list->FirstVisible();
  const float into = reading < 0 ? 0 : _list->PositionAlong() - _list->StartOf(reading);
  const std::optional<ChatMessage> read =
      reading < 0 ? std::nullopt : std::optional(_entries[size_t(reading)].Message);
  _entries.clear();
  for (const ChatMessage& message : _chat->GetChatMessages())
    if (auto entry = EntryOf(message)) _entries.push_back(std::move(*entry));
  // A list that follows is reloaded at its end and is done. Otherwise the position is restored
  // below.
  _list->Reload(follows ? 1 : 0);
  if (follows || !read) return;
  // Looks for the message itself and not its old index, as rows may have come or gone above it. If
  // the list was at 530 in a row starting at 500, and that row now starts at 640, the new position
  // is 670. If the message has gone, the list stays where Reload put it.
  const auto still = std::ranges::find(_entries, *read, &ChatEntry::Message);
  if (still != _entries.end())
    _list->SetPositionAlong(std::min(_list->StartOf(int(still - _entries.begin())) + into, _list->End().y));
}

void ChatTabViewScrollerDelegate::SetScrollToLastMessage() { _list->SetPositionAlong(_list->End().y); }

// Keeps the message at the lower edge in view when the keyboard takes room from the list.
void ChatTabViewScrollerDelegate::OnResized() {
  // The new height is stored even if there are no entries, so the next growth is counted from it.
  // When the height falls from 900 to 600, growth is -300 and the position moves on by 300, which
  // keeps the lower edge on the same message.
  const float height = _list->GetRect().Size().y, growth = height - std::exchange(_height, height);
  if (_entries.empty()) return;
  // Uses the answer from the last LateUpdate, because after the resize the latest rows may already
  // be out of view.
  if (_isAtEnd) return SetScrollToLastMessage();
  _list->SetPositionAlong(std::clamp(_list->PositionAlong() - growth, 0.f, _list->End().y));
}

void ChatTabViewScrollerDelegate::UpdateRequests() {
  // Refreshes visible rows in place, without a reload; others get current data when GetCellView
  // fills them. FirstVisible can be negative when no row is in view, hence the lower bound.
  for (int row = std::max(0, _list->FirstVisible()); row <= _list->LastVisible(); ++row) {
    const ChatEntry& entry = _entries[size_t(row)];
    ListCell* const cell = _list->CellAt(row);
    if (!cell || entry.Kind != ChatEntryKind::CheerUpRequest) continue;
    if (const auto* request = RequestOf(entry.Message))
      WidgetOn<CheerUpRequestCellView>(*cell).Setup(_services, *request);
  }
}

ListCell* ChatTabViewScrollerDelegate::GetCellView(RecyclingList& list, int index, int) {
  using enum ChatEntryKind;
  const ChatEntry& entry = _entries[size_t(index)];
  switch (entry.Kind) {
    case Emoticon: {
      ListCell& cell = list.Take(*_emoticon);
      WidgetOn<EmoticonMessageCellView>(cell).Setup(entry);
      return &cell;
    }
    case Replay: {
      ListCell& cell = list.Take(*_replay);
      auto& replay = WidgetOn<ReplayMessageCellView>(cell);
      // Take may return a cell that already has its handler, and a second one would report a
      // single tap twice.
      if (!replay.WatchClicked.HasHandlers())
        replay.Own(replay.WatchClicked.Add([this, &cell](AnimatedButton& button) {
          // The entry is looked up at the tap, since the cell may serve another row by then. It's
          // copied because a handler that calls UpdateList would destroy the original.
          const ChatMessage message = EntryAt(cell).Message;
          WatchClicked(message, button);
        }));
      replay.Setup(_services, entry);
      return &cell;
    }
    case Notice: {
      ListCell& cell = list.Take(*_notice);
      WidgetOn<SystemMessageCellView>(cell).Setup(entry);
      return &cell;
    }
    case CheerUpRequest: {
      ListCell& cell = list.Take(*_cheerUpRequest);
      auto& request = WidgetOn<CheerUpRequestCellView>(cell);
      if (!request.CheerUpClicked.HasHandlers())
        request.CheerUpClicked.Add<&ChatTabViewScrollerDelegate::CheerUpClicked>(this);
      // The request may have vanished since the entry was made; the cell is then left as it is.
      if (const auto* info = RequestOf(entry.Message)) request.Setup(_services, *info);
      return &cell;
    }
    // Text, Reported and Blocked all use the bubble, which tells them apart by the entry's kind.
    default: {
      ListCell& cell = list.Take(*_userMessage);
      auto& words = WidgetOn<UserMessageCellView>(cell);
      if (!words.Pressed.HasHandlers()) {
        words.Own(words.Pressed.Add([this, &cell] {
          const ChatMessage message = EntryAt(cell).Message;
          MessageClicked(message, cell.GetTransform());
        }));
        words.AppealClicked.Add<&ChatTabViewScrollerDelegate::AppealClicked>(this);
      }
      words.Setup(_services, entry);
      return &cell;
    }
  }
}

}  // namespace ui
