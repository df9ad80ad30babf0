/*
 * Draws the match log as a recycling list in which a row holds one match: header, score, two
 * lineups and a foot with rewards and buttons. MatchLogView::Setup stores the entries and reloads
 * the list, which asks GetCellView for its rows. The widgets of a row are built once and refilled
 * for each match they come to show, so whatever differs between matches has to be set again each
 * time. Clicks travel the other way, from a side or button through the cell's events to those of
 * the view. A tournament's look comes through a callback, whose connection the next Setup drops.
 */
#include "ui/screens/match_log/match_log_view.h"

#include "assets/factories/club_slam_assets_factory.h"
#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/date_time.h"
#include "engine/core/tween.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/layout.h"
#include "foundation/time/clock.h"
#include "metagame/model/clubs/club_slam_court.h"
#include "metagame/model/items/deck.h"
#include "metagame/model/items/deck_orders.h"
#include "metagame/model/metagame_config_collection.h"
#include "ui/cards/attribute_views.h"
#include "ui/cards/build_deck.h"
#include "ui/cards/item_attribute_factory.h"
#include "ui/kit/club_badge_view.h"
#include "ui/kit/list_area.h"
#include "ui/kit/loading_notice.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/metagame_util.h"
#include "ui/screens/cards/player_cards.h"
#include "ui/screens/common/player_title.h"
#include "ui/screens/lineup/profile_deck_view.h"
#include "ui/screens/tournament/tournament_assets.h"

namespace ui {

using core::Color;
using metagame::BattleLogEntry;
using theme::Tone;

namespace {

constexpr float kWidth = 1045, kHeader = 92;

// Adds a plus to gains only: 30 becomes "+30", while 0 stays "0" and a loss relies on the minus
// from the number format.
std::string Signed(int32_t value) { return (value > 0 ? "+" : "") + core::FormatNumber(value, "N0"); }

// Returns the name of the tour, court or event where the match was played.
LocalizedString NameOf(const Services& services, const BattleLogEntry& entry) {
  using Courts = metagame::ClubSlamCourtExtensions;
  // The first check that holds decides the name, so the special modes take precedence over the
  // grand tour and the tour number.
  if (entry.IsBossMode) return Localizer::Localize("boss_mode_event_name");
  if (entry.IsTournament()) return Localizer::Localize("default_tournament");
  if (entry.IsClubSlam()) {
    // For a club slam the tour id names the court, and both the court's name and its picture are
    // found from it.
    const std::string& court = entry.Player.TourId;
    LocalizedString name =
        Localizer::Localize(Courts::GetCourtLocalizationKey(Courts::GetCourtFromTourId(court)));
    const assets::ClubSlamAssetsFactory art(services->AssetBundleLibrary);
    // The picture is a sprite tag inside the text, so it moves with the name in the right-aligned
    // caption and needs no widget of its own.
    name.Text = "<sprite name=\"" + art.GetMatchLogImageFromTourId(court) + "\"> " + name.Text;
    return name;
  }
  if (entry.Player.IsGrandTourMatch) return Localizer::Localize("grand_tour");
  // A tour number of zero or less gives an empty name, which leaves that part of the header blank.
  return entry.TourNumber > 0 ? MetagameUtil::GetTourLabel(entry.TourNumber) : LocalizedString();
}

// Sets the sprite in both cases, since a reused label may still carry the crown of an earlier
// match.
void SetTrophyIcon(Image& label, bool isOnGrandTour) {
  theme::IconOf(label).sprite = Sprites::Find(isOnGrandTour ? "crown" : "trophy");
}

// Both header captions start out spanning the whole header and differ in alignment; ShowForfeit
// later sets the insets that keep them off the pill and the cup.
Text& CreateHeaderText(Image& header, Align align) {
  Text& text = theme::CreateText(header, "", theme::Caption(Tone::Green, 48).At(align));
  text.GetRect().Fill(30, 0, 30, 0);
  return text;
}

}  // namespace

// Takes over the id and level of each item in the order of the log; an empty lineup gives an empty
// vector.
std::vector<match::PlayerItem> ItemsOfBattleLogDeck(std::span<const metagame::BattleLogItem> items) {
  std::vector<match::PlayerItem> cards;
  for (const metagame::BattleLogItem& item : items) cards.push_back({item.Id, item.Level});
  return cards;
}

// One of the two players: their name, the lineup's strongest attributes beside the score, and the lineup
// below.
class MatchLogSide : public core::Behaviour {
 public:
  core::Event<const metagame::PlayerItemInfo&> CardClicked;
  core::Event<> DrinkClicked;

  static constexpr core::Vector2 Size{500, 592};
  static MatchLogSide& Create(theme::Parent parent, std::string name, bool isLeft) {
    // The centre of a side lies 258 from the middle of the panel, so with a width of 500 it spans
    // 8 to 508. That leaves 16 between the two sides and 14.5 at the panel's edges.
    constexpr float x = 258, deckScale = Size.x / ProfileDeckView::Size.x;
    RectTransform& rect = RectTransform::Create(std::move(name), &parent.transform);
    auto& side = theme::Pin(rect.GetObject().Add<MatchLogSide>(), {0.5f, 1},
                            {isLeft ? -x : x, -kHeader - Size.y / 2}, Size);
    // Mirrors the top line: the name sits towards the panel's edge and the trophies towards its
    // middle. On the right side the trophies span -248 to -72 and the name -64 to 248, which just
    // fits the width of 500.
    const float outwards = isLeft ? -1.f : 1.f;
    side._name = &PlayerNameWithBadgeView::Create(rect, theme::Strong(theme::Ink, 42));
    theme::Pin(*side._name, {0.5f, 1}, {outwards * 92, -42}, {312, 54});
    theme::RectOf(*side._name).FitContent(false, false);
    side._name->GetObject().Get<Row>()->SetStyle({.spacing = 12});
    side._trophies = &theme::CreateLabel(rect, "trophy", "", Surface(Color::Clear));
    theme::Pin(*side._trophies, {0.5f, 1}, {-outwards * 160, -42}, {176, 50});
    side._trophies->GetObject().Get<Row>()->SetStyle({.spacing = 6});
    theme::Dress(theme::CaptionOf(*side._trophies), theme::Strong(theme::Ink, 40));

    for (size_t i = 0; i < side._strongest.size(); ++i) {
      auto& [icon, value] = side._strongest[i];
      // The pair is shifted outwards to clear the score plate, which is at the same height and
      // reaches 212 from the panel's middle. On the left side the second value ends at -36 + 32 +
      // 38 = 34, which is 224 from that middle. The stronger attribute comes first from the left
      // on both sides.
      const float middle = outwards * 106 + (i == 0 ? -70.f : 70.f);
      icon = &CreateAttributeIcon(rect, 52);
      theme::Pin(*icon, {0.5f, 1}, {middle - 36, -122}, {52, 52});
      value = &theme::CreateText(rect, "", theme::Strong(theme::Ink, 38).At(Align::Left));
      value->GetObject().name = i == 0 ? "strongest" : "second";
      theme::Pin(*value, {0.5f, 1}, {middle + 32, -122}, {76, 52});
    }

    side._deck = &ProfileDeckView::Create(rect);
    // The deck keeps its own size and is shrunk by its scale, so its centre is worked out from the
    // scaled height. This puts its top edge 184 below the top of the side.
    theme::Pin(*side._deck, {0.5f, 1}, {0, -184 - ProfileDeckView::Size.y * deckScale / 2},
               ProfileDeckView::Size);
    side._deck->GetTransform().SetLocalScale({deckScale, deckScale, 1});
    // Looks the card up at the time of the click, so one connection serves each lineup the side
    // comes to show. Setup hides the slots of types that aren't equipped, which the unchecked
    // dereference relies on. The local pointer keeps the card alive while listeners run, even if
    // one of them causes the lineup to be replaced.
    side.Own(side._deck->CardClicked.Add([&side](metagame::ItemType type) {
      const std::shared_ptr<metagame::PlayerItemInfo> card = (*side._cards)[type];
      side.CardClicked(*card);
    }));
    // The booster type is dropped because ShowDrinks fills no slot but that of the energy drink.
    side.Own(side._deck->BoosterClicked.Add([&side](match::BoosterType) { side.DrinkClicked(); }));

    side._club = &ClubBadgeAndNameView::Create(rect);
    theme::Pin(*side._club, {0.5f, 0}, {0, 34}, {492, 58});
    side._club->GetObject().Get<Row>()->SetStyle({.spacing = 6, .padding = Padding::Sides(10, 0)});
    theme::Dress(theme::CaptionOf(*side._club), theme::Strong(Color::White, 32));
    return side;
  }

  // Refills the side for another player. The lineup has to be built before the attributes and
  // cards are shown, because both are read from _cards.
  void Setup(const Services& services, const metagame::BattleLogPlayer& player, bool showsTrophies,
             bool showsClub = true) {
    using metagame::ItemType;
    _name->Setup(player.Name, LoadVipVisuals(services, player.VipTier));
    _trophies->GetObject().SetActive(showsTrophies);
    SetTrophyIcon(*_trophies, player.IsOnGrandTour);
    theme::CaptionOf(*_trophies).SetText(core::FormatNumber(player.Trophies, "N0"));
    _cards =
        BuildDeck(ItemsOfBattleLogDeck(player.Deck), services->Configs->ItemsConfig, services->Configuration);
    ShowStrongest(services);
    const configuration::BoostersConfiguration& boosters =
        services->Configuration->RemoteConfiguration().BoostersConfiguration;
    _deck->SetupBoosterConfig(boosters.Enabled, /*useInventoryTile=*/false);
    _deck->SetDeckOrder(boosters.StringsToLeft ? std::span(metagame::DeckNewOrder)
                                               : std::span(metagame::DeckLegacyOrder));
    // The legacy order serves here as the list of types to visit, whichever order was chosen for
    // display above. Slots are switched both on and off, as the previous lineup may have had other
    // types equipped.
    for (const ItemType type : metagame::DeckLegacyOrder) {
      const bool isThere = _cards->HasItemEquipped(type);
      _deck->GetCardTransform(type).GetObject().SetActive(isThere);
      if (isThere) ShowCard(services, type, player.IsStarChampion);
    }
    ShowDrinks(services, player.Boosters);
    // Hiding the badge is separate from having no club: a player without one still gets the badge
    // in its no-club state.
    _club->GetObject().SetActive(showsClub);
    if (player.Club)
      _club->SetupClubInfo(player.Club->Name, player.Club->Badge);
    else
      _club->SetupNoClub();
  }

 private:
  void ShowStrongest(const Services& services) {
    ItemAttributes attributes =
        GetDeckAttributes(*_cards, services->Configs->AttributesConfig, metagame::AttributeSelect::Regular);
    // Sorts from the highest value down, and the stable sort keeps equal values in the order they
    // came in, so a lineup shows the same pair each time. With 40, 55, 55 and 30 the second and
    // third are shown, in that order.
    std::ranges::stable_sort(attributes, std::greater(), &ItemAttributeData::StartValue);
    for (size_t i = 0; i < _strongest.size(); ++i) {
      // There have to be at least two attributes, as at() throws beyond the end.
      ShowAttribute(*_strongest[i].Icon, attributes.at(i));
      // The cast cuts off a fraction instead of rounding, so 61.9 would show as 61.
      _strongest[i].Value->SetText(std::to_string(static_cast<int32_t>(attributes[i].StartValue())));
    }
  }
  void ShowCard(const Services& services, metagame::ItemType type, bool isStarChampion) {
    // Strings are consumables with a card type of their own, so they leave here before the code
    // for ordinary items.
    if (type == metagame::ItemType::STRING) {
      ConsumableCardInfo string = StringOf(services, *(*_cards)[type]);
      string.Unlimited = string.ShowQuantity = false;
      string.Quantity = 1;  // the log doesn't say how many there were
      return _deck->SetupConsumableCard(ConsumableCardKind::MatchLog, std::move(string));
    }
    ItemCardInfo card = DeckCard(services, *_cards, type);
    // The mark belongs to the player but is shown on the character's card alone.
    card.IsStarChampion = isStarChampion && type == metagame::ItemType::CHARACTER;
    _deck->SetupCard(type, ItemCardKind::MatchLog, std::move(card));
  }
  // Shows how many energy drinks the player has used.
  void ShowDrinks(const Services& services, std::span<const metagame::BattleLogBooster> boosters) {
    // Starts with the standard drink, so that the slot has a picture even if the log names none;
    // the amount is then 0 and its number stays hidden. If several entries are energy drinks, the
    // last one counts and amounts aren't added up.
    std::string id(metagame::MetagameBoostersConfig::kEnergyDrinkBoosterId);
    int32_t drunk = 0;
    for (const metagame::BattleLogBooster& booster : boosters)
      if (services->Configs->BoostersConfig->GetBoosterTypeSafe(booster.Id) ==
          match::BoosterType::ENERGY_DRINK) {
        id = booster.Id;
        drunk = booster.AmountConsumed;
      }
    _deck->SetupBoosterCard(match::BoosterType::ENERGY_DRINK,
                            {.Id = id,
                             .Sprite = services->ItemAssets->GetBoosterSprite(id, true),
                             .Quantity = drunk,
                             .IsEquipped = true,
                             .ShowQuantity = drunk > 0});
  }

  core::Ref<PlayerNameWithBadgeView> _name;
  core::Ref<Image> _trophies;
  core::Ref<ClubBadgeAndNameView> _club;
  core::Ref<ProfileDeckView> _deck;
  struct Strength {
    core::Ref<Image> Icon;
    core::Ref<Text> Value;
  };
  std::array<Strength, 2> _strongest;
  // The lineup now on show, replaced by each Setup and read again when a card is clicked.
  std::shared_ptr<metagame::Deck> _cards;
};

// Builds the widgets without any match in them. The heights add up to the cell's 812: 92 for the
// header, 592 for the sides and 128 up to the top of the foot.
MatchLogViewCell& MatchLogViewCell::Create(theme::Parent parent) {
  Image& panel = theme::CreatePanel(parent, {kWidth, Height}, theme::Panel);
  panel.GetObject().name = "MatchLogViewCell";
  auto& cell = panel.GetObject().Add<MatchLogViewCell>();
  cell._header = &theme::CreatePanel(panel, {});
  cell._header->GetRect().SetAnchors({0, 1}, {1, 1});
  cell._header->GetRect().SetOffsets({0, -kHeader}, {0, 0});
  cell._result = &CreateHeaderText(*cell._header, Align::Left);
  cell._tour = &CreateHeaderText(*cell._header, Align::Right);
  // The cup covers 30 to 94 from the right edge. ShowForfeit keeps 106 free for it, which leaves a
  // gap of 12 to the name.
  cell._cup = &theme::Pin(theme::CreateIcon(*cell._header, ""), {1, 0.5f}, {-62, 0}, {64, 64});
  cell._forfeit = &theme::CreatePill(*cell._header, "");
  Localizer::ApplyLocalization(&theme::CaptionOf(*cell._forfeit), "match_history_forfeit");
  cell._player = &MatchLogSide::Create(panel, "Player", /*isLeft=*/true);
  cell._opponent = &MatchLogSide::Create(panel, "Opponent", /*isLeft=*/false);
  cell._scorePlate = &theme::Pin(theme::CreatePanel(panel, {}), {0.5f, 1}, {0, -kHeader - 122}, {424, 96});
  // The plate is 424 wide and overlaps the inner parts of both sides, so it lets touches through
  // to what lies beneath.
  cell._scorePlate->takesTouches = false;
  cell._score = &theme::CreateText(*cell._scorePlate, "", theme::Caption(Tone::Green, 84));

  for (const auto& side : {cell._player, cell._opponent}) {
    side->CardClicked.Add<&MatchLogViewCell::CardClicked>(&cell);
    side->DrinkClicked.Add<&MatchLogViewCell::DrinkClicked>(&cell);
  }

  // An area without a picture over the opponent's top line, as wide as the side and at least as
  // high as a touch needs. It also goes out with the click as the place where a tooltip can open.
  RectTransform& name = RectTransform::Create("Name", &cell._opponent->GetTransform());
  theme::Pin(name.GetObject().Add<TouchArea>(), {0.5f, 1}, {0, -42}, {500, theme::LeastTouch});
  auto& opponent = name.GetObject().Add<AnimatedButton>();
  cell._opponentButton = &opponent;
  opponent.Own(opponent.Clicked.Add([&cell, &name] { cell.OpponentClicked(cell._logEntry, name); }));

  RectTransform& foot = RectTransform::Create("Foot", &panel.GetTransform());
  foot.SetAnchors({0, 0}, {1, 0});
  // This makes the foot 108 high, enough for its buttons of 100.
  foot.SetOffsets({24, 20}, {-24, 128});
  foot.GetObject().Add<Row>(StackStyle{.spacing = 16});
  cell._coins = &theme::CreateLabel(foot, "coin", "");
  cell._trophies = &theme::CreateLabel(foot, "trophy", "");
  for (const auto& label : {cell._coins, cell._trophies}) {
    label->GetObject().Get<Row>()->SetStyle({.spacing = 6, .padding = Padding::Sides(12, 0)});
    label->GetRect().SetHints({.preferred = {-1, 64}});
    theme::Dress(theme::CaptionOf(*label), theme::Strong(Color::White, 32));
  }
  cell._date = &theme::CreateText(foot, "", theme::Plain(theme::SoftInk, 32));
  // The date takes up the spare width and is the first to give way, down to 90, so that long
  // rewards don't squeeze the buttons.
  cell._date->GetRect().SetHints(
      {.least = {90, 60}, .preferred = {120, 60}, .flexible = {1, -1}, .shrinksFirst = true});
  cell._shareButton = &theme::CreateIconButton<AnimatedButton>(foot, "share");
  cell._shareButton->GetObject().name = "Share";
  cell.AddButton(*cell._shareButton, cell.ShareClicked);
  AnimatedButton& compare = CreateTextButton(foot, "Compare", "match_history_compare");
  cell._compareButton = &compare;
  cell.AddButton(compare, cell.CompareClicked);
  cell._replayButton = &CreateTextButton(foot, "Replay", "match_history_replay", theme::ButtonStyle::Green);
  cell.AddButton(*cell._replayButton, cell.ReplayClicked);
  cell._selectButton = &CreateTextButton(foot, "Select", "match_history_select", theme::ButtonStyle::Green);
  cell.AddButton(*cell._selectButton, cell.SelectClicked);
  // Setup never touches this button; it stays hidden until SetupCellToShareReplay shows it.
  cell._selectButton->GetObject().SetActive(false);
  theme::RectOf(*cell._shareButton).SetSize({100, 100});
  for (const auto& [button, tone] :
       {std::pair(&compare, &Tone::Blue), std::pair(cell._replayButton.Get(), &Tone::Green),
        std::pair(cell._selectButton.Get(), &Tone::Green)}) {
    theme::RectOf(*button).SetSize({204, 100});
    theme::Dress(theme::CaptionOf(*button), theme::Caption(*tone, 40));
    theme::CaptionOf(*button).GetRect().Fill(12, 8, 12, 8);
  }
  return cell;
}

// Reads the entry at the time of the click, so a button is connected once and works for each later
// match. Listeners get a reference to the cell's own copy, which the next Setup overwrites, so
// they must copy what they keep. The event is captured by reference too and has to live as long as
// the connection.
void MatchLogViewCell::AddButton(AnimatedButton& button, core::Event<const BattleLogEntry&>& clicked) {
  Own(button.Clicked.Add([this, &clicked] { clicked(_logEntry); }));
}

// Shows the tournament's colours, and its name in one line.
void MatchLogViewCell::ShowTournament(const TournamentAssets& look) {
  _header->surface = Surface(Fill::Of(look.BackgroundGradient)).Round(36, 0);
  // Keeps the alignment each caption already has, since both get the same new style.
  for (const auto& text : {_result, _tour})
    theme::Dress(*text, theme::Caption(Tone::Violet, 48).At(text->Style().align));
  // The name gets one flat colour, taken from the middle of the logo's gradient.
  if (look.LogoGradient) _tour->look.fill = look.LogoGradient->Evaluate(0.5f);
  _cup->GetObject().SetActive(!look.SmallLogoImage.empty());
  _cup->sprite = Sprites::Find(look.SmallLogoImage);
  // Has to follow the switching of the cup, because the room left for the name depends on whether
  // the cup is active.
  ShowForfeit();
  LocalizedString name = Localizer::Localize(look.Logo.LogoText);
  // The logo's text may be broken into lines, but the header has room for one: "Summer\nCup"
  // becomes "Summer Cup".
  std::ranges::replace(name.Text, '\n', ' ');
  Localizer::ApplyLocalization(_tour.Get(), name);
}

// If a player has given up, it says so on that player's side.
void MatchLogViewCell::ShowForfeit() {
  // For a won match the pill spans 14 to 214 right of the middle. The result then ends 14 left of
  // the middle, and the name begins at 522.5 + 14 + 214 = 750.5, which is 14 beyond the pill. A
  // lost match mirrors this, and without a forfeit both captions may use the full width.
  constexpr float pill = 200, gap = 14, edge = 30, half = kWidth / 2;
  _forfeit->GetObject().SetActive(_logEntry.IsForfeit);
  float left = edge, right = edge;  // where the tour begins and the result ends
  if (_logEntry.IsForfeit) {
    // The log has one flag for the match, so who gave up follows from the result: if the player
    // won, it was the opponent.
    const bool isOpponent = _logEntry.Victory;
    theme::Place(*_forfeit, {(isOpponent ? 1.f : -1.f) * (pill / 2 + gap), 0}, {pill, 60});
    left = right = half + gap;
    (isOpponent ? left : right) += pill + gap;
  }
  _result->GetRect().Fill(edge, 0, right, 0);
  _tour->GetRect().Fill(left, 0, _cup->GetObject().IsActiveSelf() ? edge + 76 : edge, 0);
}

void MatchLogViewCell::Setup(const Services& services, const BattleLogEntry& entry) {
  // Comes first, as ShowForfeit below reads the stored entry, and so do the buttons later.
  _logEntry = entry;
  const bool isSpecial = entry.IsBossMode || entry.IsTournament() || entry.IsClubSlam();
  // A defeat is red in any mode; gold is kept for victories in boss mode, tournaments and club
  // slams.
  const Tone& tone = !entry.Victory ? Tone::Red : isSpecial ? Tone::Gold : Tone::Green;
  _header->surface = Surface(tone.Fill()).Round(36, 0);
  _scorePlate->surface = Surface(tone.Fill(), 28).Gloss(0.15f);
  theme::Dress(*_result, theme::Caption(tone, 60).At(Align::Left));
  theme::Dress(*_tour, theme::Caption(tone, 48).At(Align::Right));
  theme::Dress(*_score, theme::Caption(tone, 84));
  Localizer::ApplyLocalization(_result.Get(), entry.Victory ? "victory_label" : "defeat_label");
  _score->SetText(std::to_string(entry.PlayerTeamScore) + " - " + std::to_string(entry.OpponentTeamScore));
  Localizer::ApplyLocalization(_tour.Get(), NameOf(services, entry));
  // Clears the cup of an earlier tournament before ShowForfeit measures the room for the name.
  _cup->GetObject().SetActive(false);
  ShowForfeit();
  // Drops the connection for the previous match even if this one is no tournament. Otherwise a
  // look that loads late could be painted over a cell that now shows something else.
  _tournamentLook = {};
  if (entry.IsTournament() && !entry.TournamentCustomization.Empty())
    _tournamentLook = LoadTournamentAssets(services, entry.TournamentCustomization)
                          ->ApplyToCallback([this](const auto& look) {
                            // Without a look the header keeps the colours and name set above.
                            if (look) ShowTournament(*look);
                          });
  // This concerns the players' totals beside their names. The trophies won or lost, in the foot,
  // have their own rule: a club slam hides the totals but still shows the change.
  const bool showsTrophies =
      !isSpecial &&
      !services->Configuration->RemoteConfiguration().MatchmakingConfiguration.IsTrueSkillEnabled(
          entry.Player.TourId);
  _player->Setup(services, entry.Player, showsTrophies);
  _opponent->Setup(services, entry.Opponent, showsTrophies, /*showsClub=*/!entry.IsBossMode);
  _opponentButton->SetInteractable(!entry.IsBossMode);  // giants have neither club nor profile

  for (const auto& reward : {_coins, _trophies})
    reward->GetObject().SetActive(!entry.IsBossMode);  // boss mode has rewards for its stages instead
  theme::CaptionOf(*_coins).SetText(Signed(entry.Player.CoinsReward));
  SetTrophyIcon(*_trophies, entry.Player.IsOnGrandTour);
  theme::CaptionOf(*_trophies).SetText(Signed(entry.Player.TrophiesReward));
  // A time that can't be parsed hides the date, and the rest of the match is shown as usual.
  const std::optional<core::DateTime> played = core::DateTime::Parse(entry.CreatedAt);
  _date->GetObject().SetActive(played.has_value());
  if (played) {
    // The local clock may lag behind the recorded time: a match at 1000 seen at 990 would give
    // -10, which is raised to 0.
    const int64_t seconds = std::max<int64_t>(0, services->Clock->Now() - played->UnixSeconds());
    Localizer::ApplyLocalization(_date.Get(), "time_ago_label",
                                 {MetagameUtil::PrettyStringFromSeconds(seconds)});
  }
  // Without a replay there is nothing to watch or share, but the lineups can still be compared.
  _replayButton->GetObject().SetActive(!entry.MatchReplayUrl.empty());
  _shareButton->GetObject().SetActive(!entry.MatchReplayUrl.empty());
}

// Has to follow each Setup, which may switch the replay, share and opponent buttons back on. Setup
// doesn't restore the compare button or hide the select button, so a cell stays in this mode once
// it has entered it.
void MatchLogViewCell::SetupCellToShareReplay() {
  for (const auto& button : {_replayButton, _shareButton, _compareButton})
    button->GetObject().SetActive(false);
  _opponentButton->SetInteractable(false);
  _selectButton->GetObject().SetActive(true);
}

MatchLogView& MatchLogView::Create() {
  RectTransform& whole = RectTransform::Create("MatchLogView", nullptr);
  whole.Fill();
  auto& view = whole.GetObject().Add<MatchLogView>();
  view._list = &CreateList(whole, 30);
  // The view is the list's delegate, so the list gets its row count, heights and cells from the
  // methods here.
  view._list->SetDelegate(&view);
  view._cell = &CreateListCell(*view._list, "cell");
  view._notice = &LoadingNotice::Create(whole);
  view._notice->RetryClicked.Add<&MatchLogView::RetryClicked>(&view);
  return view;
}

void MatchLogView::ShowLoading() { _notice->ShowLoading(); }
void MatchLogView::ShowConnectionError() { _notice->ShowConnectionError("match_history_error_description"); }

void MatchLogView::Setup(const Services& services, std::vector<BattleLogEntry> entries) {
  _services = services;
  _entries = std::move(entries);
  // Filters before the check for an empty list, so a log without any replays also shows the
  // message. sharesReplays therefore has to be set before this call.
  if (sharesReplays) std::erase_if(_entries, [](const auto& match) { return match.MatchReplayUrl.empty(); });
  // Hides a loading or error notice first, because the message for an empty log uses the same
  // widget.
  _notice->Hide();
  if (_entries.empty()) _notice->ShowMessage(Localizer::Localize("match_history_empty"));
  // Comes after the entries are replaced, as the list then asks again for their number and cells.
  _list->Reload();
}

void MatchLogView::TransitionEnter() {
  const int first = _list->FirstVisible();
  // Starts at row 0 if the first visible row is negative, and ends at the first row without a
  // cell. Each row starts 0.025 after the one above, so the third waits 0.05 and is done at 0.4.
  for (int row = std::max(first, 0); ListCell* cell = _list->CellAt(row); ++row) {
    // Scales the match inside the cell and not the cell itself, which the list positions. The
    // child is there because GetCellView fills a cell before handing it out.
    core::Transform& match = cell->GetTransform().Children()[0];
    match.SetLocalScale(core::Vector3::One * 0.8f);
    core::TweenLocalScale(match, core::Vector3::One, 0.35f)
        .Eased(core::Ease::OutBack)
        .Delayed(0.025f * float(row - first));
  }
}

void MatchLogView::OpenTooltip(const core::Transform& name, std::span<const TooltipView::Choice> choices) {
  TooltipView& tooltip = TooltipView::CreateOutside(*this, name, 480);
  tooltip.AddChoices(choices);
  tooltip.Show();
}

ListCell* MatchLogView::GetCellView(RecyclingList& list, int index, int) {
  ListCell& cell = list.Take(*_cell);
  // A cell taken for the first time is still empty and gets its match widgets here. A reused one
  // already has them with their events connected; connecting again would report each click more
  // than once.
  if (cell.GetTransform().Children().Count() == 0) {
    auto& match = MatchLogViewCell::Create(cell);
    match.ReplayClicked.Add<&MatchLogView::ReplayClicked>(this);
    match.ShareClicked.Add<&MatchLogView::ShareClicked>(this);
    match.CompareClicked.Add<&MatchLogView::CompareClicked>(this);
    match.CardClicked.Add<&MatchLogView::CardClicked>(this);
    match.DrinkClicked.Add<&MatchLogView::DrinkClicked>(this);
    match.OpponentClicked.Add<&MatchLogView::OpponentClicked>(this);
    match.SelectClicked.Add<&MatchLogView::SelectClicked>(this);
  }
  auto& match = WidgetOn<MatchLogViewCell>(cell);
  // The match copies its entry, so a visible cell doesn't depend on _entries when the log is
  // replaced.
  match.Setup(_services, _entries[size_t(index)]);
  if (sharesReplays) match.SetupCellToShareReplay();
  return &cell;
}

}  // namespace ui
