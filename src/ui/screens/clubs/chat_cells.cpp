/*
 * Draws the chat's rows: worded messages, emoticons, shared matches and club notices. For each of
 * them, Create builds the widgets once and Setup fills them from a ChatEntry. Setup may run again
 * on the same cell for another entry, so it has to overwrite whatever an earlier entry changed. A
 * worded message must have been measured by BubbleSize first, because Setup places the balloon by
 * the size stored in the entry. TextOf both words a notice and, by an empty result, tells that a
 * message has none.
 */
#include "ui/screens/clubs/chat_cells.h"

#include "assets/factories/tour_assets.h"
#include "assets/factories/tour_label.h"
#include "engine/ui/layout.h"
#include "metagame/model/clubs/club_slam_court.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/metagame_config_collection.h"
#include "presentation/hud/expressions/emoji_assets_collection.h"
#include "presentation/hud/expressions/emoji_assets_factory.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localization/name_in_sentence.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/metagame_util.h"

namespace ui {

using metagame::ChatMessage;
using metagame::ChatMessageType;
using theme::Tone;

namespace {

// The margins round a message's words, apart from kBase. BubbleSize adds them to the measured text
// and Setup insets the text by them, so a change must reach both or the words no longer fit the
// balloon.
constexpr float kSide = 32, kHead = 58, kFoot = 22, kBase = 6;
// Backgrounds of the player's own messages, dark enough behind small text.
constexpr core::Color kOwnLight = theme::Rgb(0x1558C8), kOwnDark = theme::Rgb(0x0B4FA8),
                      kOwnFoot = theme::Rgb(0x083A80);
// kWidestText leaves out the side margins while kNarrowestBubble includes them: words span at most
// 700, so a bubble is between 400 and 700 + 2 * 32 = 764 wide.
constexpr float kWidestText = 700, kNarrowestBubble = 400, kLeaderWidth = 122, kAgeWidth = 210;

// The tags take effect only in a text that reads tags, so the result belongs in a localized
// sentence and not in a name field.
std::string Bold(const std::string& name) { return "<b>" + NameInSentence(name) + "</b>"; }

theme::Lettering NameLettering(core::Color ink) { return theme::Strong(ink, 30).At(Align::Left); }

}  // namespace

// Texts

theme::Lettering UserMessageCellView::TextLettering() {
  // Measuring and showing share this lettering, so that lines break at the same places in both.
  // Setup changes nothing but the colour.
  theme::Lettering lettering = theme::Plain(theme::Ink, 38).At(Align::Left).Wrapped();
  lettering.style.leastScale = 1;
  return lettering;
}

// Takes the wider of the head line and the words, within the limits, and adds the margins. A
// leader's name 150 wide needs 150 + 210 + 122 = 482; words 300 wide and 46 high need 302, so the
// bubble is 482 + 64 = 546 wide and 58 + 46 + 22 = 126 high. A blocked message gets 86 more for
// the appeal button.
core::Vector2 UserMessageCellView::BubbleSize(Text& fitter, const ChatEntry& entry) {
  // The one fitter serves both measurements, so the name's width must be read before the words
  // replace it.
  theme::Dress(fitter, NameLettering(theme::Ink));
  fitter.SetText(entry.Message.requestor.name);
  const float head = fitter.Measure().x + kAgeWidth + (entry.IsLeader ? kLeaderWidth : 0);
  theme::Dress(fitter, TextLettering());
  fitter.SetText(entry.Shown);
  const core::Vector2 text = fitter.Measure(kWidestText);
  // The lower bound is 400 - 64 = 336, as the side margins are added afterwards. The upper bound
  // also holds back a very long name, which then has to fit into the head line.
  const float width = std::clamp(std::max(head, text.x + 2), kNarrowestBubble - 2 * kSide, kWidestText);
  const float appeal = entry.Kind == ChatEntryKind::Blocked ? AppealHeight : 0;
  return {width + 2 * kSide, std::ceil(kHead + text.y + kFoot + appeal)};
}

UserMessageCellView& UserMessageCellView::Create(theme::Parent parent) {
  RectTransform& rect = RectTransform::Create("UserMessage", &parent.transform);
  rect.Fill();
  auto& cell = rect.GetObject().Add<UserMessageCellView>();
  cell._balloon = &theme::CreatePanel(rect, {});
  cell._tail = &theme::CreateIcon(rect, "chat_tail");
  cell._balloon->GetObject().name = "Balloon";
  // The balloon itself is the button, and the head line, words and appeal button are its children.
  cell._press = &cell._balloon->GetObject().Add<AnimatedButton>();
  cell._press->ScaleFactor = 0.98f;
  // Passes the click on to the cell's own event, so listeners needn't know which widget was
  // pressed.
  cell._press->Clicked.Add<&UserMessageCellView::Pressed>(&cell);
  RectTransform& head = RectTransform::Create("Head", &cell._balloon->GetTransform());
  head.SetAnchors({0, 1}, {1, 1});
  head.SetOffsets({kSide, -kHead}, {-24, -14});
  head.GetObject().Add<Row>(StackStyle{.spacing = 14, .align = 0});
  cell._name = &theme::CreateText(head, "", NameLettering(theme::Ink));
  cell._name->GetObject().name = "Name";
  // A name is text that a player typed: with tags off, a name such as "<b>Al" appears letter by
  // letter and can't change the look of the line.
  cell._name->SetTags(false);
  cell._leader = &theme::CreatePill(head, "", Tone::Gold);
  cell._leader->surface.border = 0;
  theme::Dress(theme::CaptionOf(*cell._leader), theme::Strong(theme::GoldInk, 24).Capitals());
  theme::CaptionOf(*cell._leader).GetRect().Fill(10, 0, 10, 0);
  Localizer::ApplyLocalization(&theme::CaptionOf(*cell._leader), "club_role_owner");
  cell._leader->GetRect().SetHints({.least = {112, 36}, .preferred = {112, 36}});
  cell._age = &MessageAgeView::Create(head, theme::Plain(theme::SoftInk, 26).At(Align::Right));
  // The age takes the width that the name and the pill leave over, which puts its right-aligned
  // text at the row's end.
  theme::RectOf(*cell._age).SetHints({.flexible = {1, -1}});
  cell._message = &theme::CreateText(*cell._balloon, "", TextLettering());
  cell._message->GetObject().name = "Words";
  cell._appeal =
      &CreateTextButton(*cell._balloon, "Appeal", "chat_appeal_button", theme::ButtonStyle::Orange);
  theme::Dress(theme::CaptionOf(*cell._appeal), theme::Caption(Tone::Orange, 34));
  theme::Pin(*cell._appeal, {0.5f, 0}, {0, 58}, {300, 72});
  cell._appeal->GetObject().Get<Image>()->touchMargin = 12;
  cell._appeal->Clicked.Add<&UserMessageCellView::AppealClicked>(&cell);
  return cell;
}

// Expects entry.Size from BubbleSize for this same entry. Colours, sides, visibility and tags are
// set in both directions, since the cell may have shown a message of the other sort before.
void UserMessageCellView::Setup(const Services& services, const ChatEntry& entry) {
  const ChatMessage& message = entry.Message;
  const bool isOwn = message.isOwner, isBlocked = entry.Kind == ChatEntryKind::Blocked;
  const core::Vector2 corner{isOwn ? 1.f : 0.f, 1};
  _balloon->surface = isOwn ? Surface({kOwnLight, kOwnDark}, 30).Base(kBase, kOwnFoot)
                            : Surface(theme::Panel.fill, 30).Base(kBase, theme::Rgb(0x8FA8D6));
  // The position is that of the balloon's centre, seen from the corner. Half the size therefore
  // makes the balloon touch the edge: an own bubble of 546 by 126 is placed at -273, -63 from the
  // top right.
  theme::Pin(*_balloon, corner, {(isOwn ? -0.5f : 0.5f) * entry.Size.x, -entry.Size.y / 2}, entry.Size);
  _tail->color = isOwn ? kOwnDark : theme::Rgb(0xCFDFF8);
  theme::Pin(*_tail, corner, {isOwn ? -27.f : 27.f, -entry.Size.y + 3}, {84, 34});
  // The icon has one direction, so the player's own messages mirror it.
  _tail->GetTransform().SetLocalScale({isOwn ? -1.f : 1.f, 1, 1});
  // Only the words of somebody else can be pressed. Own messages and the notices for reported or
  // blocked ones don't raise Pressed.
  _press->SetInteractable(!isOwn && entry.Kind == ChatEntryKind::Text);
  _appeal->GetObject().SetActive(isBlocked);

  theme::Dress(*_name, NameLettering(isOwn ? core::Color::White : theme::Rgb(0x1553B8)));
  _name->SetText(message.requestor.name);
  _leader->GetObject().SetActive(entry.IsLeader);
  theme::Dress(*_age->GetObject().Get<Text>(),
               theme::Plain(isOwn ? theme::Pale : theme::SoftInk, 26).At(Align::Right));
  _age->Setup(services->Clock, message.timestamp);
  theme::Lettering words = TextLettering();
  words.look.fill = isOwn ? core::Color::White : theme::Ink;
  theme::Dress(*_message, words);
  // The lower inset grows by the same AppealHeight that BubbleSize added: 22 + 86 = 108 for a
  // blocked message, which keeps the words above the button.
  _message->GetRect().Fill(kSide, kFoot + (isBlocked ? AppealHeight : 0), kSide, kHead);
  const bool isNotice = entry.Kind != ChatEntryKind::Text;
  // Tags work in the app's own notices, while a player's words are shown as typed. This must be
  // set each time, because a reused cell may come from the other case.
  _message->SetTags(isNotice);
  if (isNotice)
    Localizer::ApplyLocalization(_message.Get(), LocalizedString(entry.Shown));
  else
    _message->SetText(entry.Shown);
}

// Emoticons

EmoticonMessageCellView& EmoticonMessageCellView::Create(theme::Parent parent) {
  RectTransform& rect = RectTransform::Create("Emoticon", &parent.transform);
  rect.Fill();
  auto& cell = rect.GetObject().Add<EmoticonMessageCellView>();
  cell._name = &theme::CreateText(rect, "");
  cell._name->SetTags(false);
  // Leaves the top 40 units for the name: 196 - 40 = 156 is the lower inset.
  cell._name->GetRect().Fill(kSide, Height - 40, kSide, 0);
  cell._emoticon = &theme::CreateIcon(rect, "");
  return cell;
}

void EmoticonMessageCellView::Setup(const ChatEntry& entry) {
  const bool isOwn = entry.Message.isOwner;
  theme::Dress(*_name, theme::Strong(theme::Pale, 30).At(isOwn ? Align::Right : Align::Left));
  _name->SetText(entry.Message.requestor.name);
  const presentation::EmojiAssetsFactory emojis(presentation::EmojiAssetsCollection::Standard());
  // For an emoticon, the message's text is the key of the sprite and is never shown as words.
  _emoticon->sprite = emojis.GetEmojiSprite(entry.Message.message);
  // The icon's centre is 106 from the edge and half its width is 74, so it starts at 32, in line
  // with the name. Upwards it spans 2 to 150 and stays below the name, which begins at 156.
  theme::Pin(*_emoticon, {isOwn ? 1.f : 0.f, 0}, {isOwn ? -106.f : 106.f, 76}, {148, 148});
}

// Shared matches

ReplayMessageCellView& ReplayMessageCellView::Create(theme::Parent parent) {
  // Width kept free of the score strips on the right, for the tour's name, its number and the
  // watch button. The widest of these spans 18 to 308 from the edge.
  constexpr float right = 330;
  Image& ground = theme::CreatePanel(parent, {},
                                     Surface({theme::Rgb(0x17408F), theme::Rgb(0x0B2A66)}, 32)
                                         .Border(5, theme::Rgb(0x4CC2FF))
                                         .Base(8, theme::Shade.WithAlpha(0.6f)));
  ground.GetObject().name = "Replay";
  ground.takesTouches = false;
  ground.GetRect().Fill(0, 8, 0, 0);
  auto& cell = ground.GetObject().Add<ReplayMessageCellView>();
  cell._message = &theme::CreateText(ground, "", theme::Strong(core::Color::White, 36).At(Align::Left));
  cell._message->GetRect().SetAnchors({0, 1}, {1, 1});
  cell._message->GetRect().SetOffsets({kSide, -72}, {-250, -18});
  cell._age = &MessageAgeView::Create(ground, theme::Plain(theme::Rgb(0x9FC4F5), 28).At(Align::Right));
  theme::Pin(*cell._age, {1, 1}, {-134, -44}, {200, 44});
  // Builds one player's strip and returns its name and score texts. A strip is 60 high, so with
  // bottoms at 28 and 98 the loser's ends at 88 and the winner's starts 10 above it.
  const auto side = [&](const Fill& fill, core::Color ink, float bottom) {
    Image& strip = theme::CreatePanel(ground, {}, Surface(fill, 20));
    strip.takesTouches = false;
    strip.GetRect().SetAnchors({0, 0}, {1, 0});
    strip.GetRect().SetOffsets({kSide, bottom}, {-right, bottom + 60});
    Text& name = theme::CreateText(strip, "", theme::Strong(ink, 38).At(Align::Left));
    // Shows a player's name as typed, without reading tags in it.
    name.SetTags(false);
    // The right inset of 90 keeps the name clear of the score, which is drawn in the same strip.
    name.GetRect().Fill(24, 0, 90, 0);
    Text& score = theme::CreateText(strip, "", theme::Strong(ink, 42).At(Align::Right));
    score.GetRect().Fill(24, 0, 24, 0);
    return std::pair(&name, &score);
  };
  std::tie(cell._winner, cell._winnerScore) = side(Tone::Gold.Fill(), theme::Rgb(0x4A2A00), 98);
  std::tie(cell._loser, cell._loserScore) = side(theme::Night.WithAlpha(0.6f), theme::Pale, 28);
  cell._tour = &theme::CreateText(ground, "", theme::Strong(core::Color::White, 30));
  theme::Pin(*cell._tour, {1, 0}, {-163, 172}, {290, 40});
  cell._tour->GetObject().name = "Tour";
  cell._tourNumber = &theme::CreateText(ground, "", theme::Plain(theme::Rgb(0x9FC4F5), 28));
  theme::Pin(*cell._tourNumber, {1, 0}, {-163, 135}, {290, 36});
  cell._tourNumber->GetObject().name = "TourNumber";
  cell._watch = &CreateTextButton(ground, "Watch", "chat_watch_replay");
  theme::Dress(theme::CaptionOf(*cell._watch), theme::Caption(Tone::Blue, 40));
  theme::CaptionOf(*cell._watch).GetRect().Fill(12, 4, 12, 4);
  theme::Pin(*cell._watch, {1, 0}, {-163, 72}, {260, 84});
  cell._watch->GetObject().Get<Image>()->touchMargin = 6;
  // Sends the button along, so that a handler can act on the very one that was tapped.
  cell.Own(cell._watch->Clicked.Add([&cell] { cell.WatchClicked(*cell._watch); }));
  return cell;
}

void ReplayMessageCellView::Setup(const Services& services, const ChatEntry& entry) {
  using Courts = metagame::ClubSlamCourtExtensions;
  // The content must be there: EntryOf in the chat list drops replay messages without it, and no
  // check is made here.
  const metagame::ReplayMessageContent& match = *entry.Message.messageContent;
  Localizer::ApplyLocalization(_message.Get(), "share_replay_message", {Bold(entry.Message.requestor.name)});
  _age->Setup(services->Clock, entry.Message.timestamp);
  // The victory flag is seen from the player in playerName. If it's false with scores 3 for the
  // player and 7 for the opponent, the upper strip gets the opponent and 7, the lower one the
  // player and 3.
  _winner->SetText(match.victory ? match.playerName : match.opponentName);
  _winnerScore->SetText(std::to_string(match.victory ? match.playerScore : match.opponentScore));
  _loser->SetText(match.victory ? match.opponentName : match.playerName);
  _loserScore->SetText(std::to_string(match.victory ? match.opponentScore : match.playerScore));
  LocalizedString where, which;
  // The order matters: club slam courts and tournaments are recognized by their id before the tour
  // configs are asked. A tournament has no second line, so `which` stays empty.
  if (Courts::IsClubSlamCourt(match.tourId)) {
    where = Localizer::Localize("club_slam_name");
    which = Localizer::Localize(Courts::GetCourtLocalizationKey(Courts::GetCourtFromTourId(match.tourId)));
  } else if (match.tourId.find("Tournament") != std::string::npos) {
    where = Localizer::Localize("tournament_name");
  } else {
    const metagame::MetagameTourConfigs& tours = *services->Configs->TourConfig;
    // A match without a tour id is looked up by its number instead.
    const metagame::TourConfig& tour =
        match.tourId.empty() ? tours.GetTourByNumber(match.tourNumber) : tours.GetTourById(match.tourId);
    if (!tour.TourId.empty())
      where = Localizer::Localize(services->TourAssets->GetTourAssetsById(tour.TourId)->LocalizationKey);
    // If the config found has no positive number, the number in the message itself makes the
    // label.
    which = tour.TourNumber > 0 ? assets::GetTourLabel(tour) : MetagameUtil::GetTourLabel(match.tourNumber);
  }
  // Both texts are applied even when empty, or a reused cell would keep the tour of an earlier
  // match.
  Localizer::ApplyLocalization(_tour.Get(), where);
  Localizer::ApplyLocalization(_tourNumber.Get(), which);
  // A handler of WatchClicked may have switched the button off, and a reused cell would still have
  // it so.
  _watch->SetInteractable(true);
}

// Notices

SystemMessageCellView& SystemMessageCellView::Create(theme::Parent parent) {
  RectTransform& rect = RectTransform::Create("Notice", &parent.transform);
  rect.Fill();
  auto& cell = rect.GetObject().Add<SystemMessageCellView>();
  cell._ground = &theme::CreatePanel(rect, {});
  cell._ground->takesTouches = false;
  cell._ground->GetRect().SetHints({.least = {420, 64}, .preferred = {-1, 64}});
  rect.GetObject().Add<Row>();
  cell._ground->GetObject().Add<Row>(StackStyle{.padding = Padding::Sides(40, 0)});
  cell._message = &theme::CreateText(*cell._ground, "", theme::Plain(theme::Pale, 34));
  return cell;
}

LocalizedString SystemMessageCellView::TextOf(const ChatMessage& message) {
  struct Notice {
    ChatMessageType Type;
    std::string_view TextKey;
    // Points to the field with the user whom the notice names: the one who acted or the one it
    // happened to.
    metagame::ChatUser ChatMessage::*Who;
  };
  using enum ChatMessageType;
  // An approved application and a direct join share one text but name different users: the target
  // of the approval, or the requestor who joined. A type without a row here yields an empty text,
  // and the chat list then leaves the message out.
  static constexpr Notice notices[] = {
      {SystemApplicationApprovedMessage, "system_message_join", &ChatMessage::target},
      {SystemMemberJoinedMessage, "system_message_join", &ChatMessage::requestor},
      {SystemMemberLeftMessage, "system_message_left", &ChatMessage::requestor},
      {SystemMemberRemovedMessage, "system_message_removed", &ChatMessage::target},
      {SystemOwnerChangedMessage, "system_message_owner_changed", &ChatMessage::target},
      {SystemMemberPromotedMessage, "system_message_promoted", &ChatMessage::target},
      {SystemMemberDemotedMessage, "system_message_demoted", &ChatMessage::target}};
  // For a removed member, this finds the row with "system_message_removed" and fills in the
  // target's name.
  const auto notice = std::ranges::find(notices, message.type, &Notice::Type);
  return notice == std::end(notices)
             ? LocalizedString()
             : Localizer::Localize(notice->TextKey, {Bold((message.*notice->Who).name)});
}

void SystemMessageCellView::Setup(const ChatEntry& entry) {
  using enum ChatMessageType;
  const ChatMessageType type = entry.Message.type;
  const bool isGone = type == SystemMemberLeftMessage || type == SystemMemberRemovedMessage;
  const bool isRise = type == SystemOwnerChangedMessage || type == SystemMemberPromotedMessage;
  // Assigning a new surface also removes the gold border that an earlier notice may have left on
  // the cell.
  _ground->surface = Surface(theme::Night.WithAlpha(isGone ? 0.4f : 0.75f), 100);
  if (isRise) _ground->surface.Border(3, Tone::Gold.dark);
  _message->look.fill = isGone ? theme::Rgb(0x9FB2DA) : theme::Pale;
  Localizer::ApplyLocalization(_message.Get(), TextOf(entry.Message));
}

}  // namespace ui
