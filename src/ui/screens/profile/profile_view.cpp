/*
 * Lays out and fills the profile screen. Create builds the header, the stats, the team and the
 * foot once, in a scrolling column, and keeps references to the parts that change. Setup then puts
 * a loaded profile into them and hides what does not apply to the viewer, and narrower methods
 * refresh the header, the title or the team later. These read the viewer's rights that Setup
 * stored, so Setup has to come first. Button clicks leave the view as events and change nothing
 * here.
 */
#include "ui/screens/profile/profile_view.h"

#include "assets/bundles/client_details.h"
#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/format.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"
#include "foundation/values/string_extensions.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/items/deck_orders.h"
#include "metagame/model/leagues/league_utils.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_profile_client.h"
#include "ui/kit/club_badge_view.h"
#include "ui/kit/loading_notice.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/cards/player_cards.h"
#include "ui/screens/common/character_picture.h"
#include "ui/screens/common/player_row.h"
#include "ui/screens/common/player_title.h"
#include "ui/screens/lineup/deck_tabs.h"
#include "ui/screens/lineup/profile_deck_view.h"

namespace ui {

using core::Color;
using metagame::MetagamePlayerProfile;
using theme::Tone;

namespace {

constexpr float kWidth = 1045, kPicture = 156;
constexpr core::Vector2 kChampion{620, 528};

// A stat tile: its texts, and how to read its number from a profile. Value is a plain function
// pointer, so the lambdas in the table cannot capture anything.
struct ProfileStatsEntry {
  const char *TitleKey, *Icon;
  std::string (*Value)(const MetagamePlayerProfile& profile);
};

std::string Count(int32_t count) { return core::FormatNumber(count, "N0"); }
// For the facts in the header, where a count of 0 shows as a dash. The stat tiles use Count and do
// show the zero.
std::string CountOrNone(int32_t count) { return count == 0 ? "-" : Count(count); }

constexpr ProfileStatsEntry kStats[] = {
    {"profile_total_games", "racket", [](const auto& profile) { return Count(profile.TotalMatches()); }},
    {"profile_games_won", "crown", [](const auto& profile) { return Count(profile.Wins); }},
    {"profile_max_trophies", "trophy", [](const auto& profile) { return Count(profile.MaxTrophies); }},
    {"profile_win_streak", "flame", [](const auto& profile) { return Count(profile.WinStreak); }},
    {"profile_max_win_streak", "medal", [](const auto& profile) { return Count(profile.MaxWinStreak); }},
    {"profile_win_ratio", "chart",
     [](const auto& profile) {
       // The ratio is a fraction. Exactly 0 or 1 takes the pattern without decimals, for 0% and
       // 100%, while one in between, such as 0.5, becomes 50 and takes the pattern with a decimal.
       const float ratio = profile.WinRatio();
       return core::FormatNumber(ratio * 100, ratio == 0 || ratio == 1 ? "0" : "00.0") + "%";
     }},
};

// The caption starts empty and is filled by SetupHeader. Each fact gets the same flexible width,
// so they share the row between them.
Image& CreateFact(core::Transform& row, std::string_view icon) {
  Image& fact = theme::CreateLabel(row, icon, "");
  fact.GetRect().SetHints({.preferred = {-1, 72}, .flexible = {1, -1}});
  return fact;
}

// The height is given as both the least and the preferred one, so that the row asks for the same
// height whatever it contains.
RectTransform& CreateRow(core::Transform& parent, std::string name, float height, float align = 0) {
  RectTransform& row = RectTransform::Create(std::move(name), &parent);
  row.GetObject().Add<Row>(StackStyle{.spacing = 18, .align = align});
  row.SetHints({.least = {-1, height}, .preferred = {-1, height}});
  return row;
}

}  // namespace

ProfileView& ProfileView::Create() {
  RectTransform& whole = RectTransform::Create("ProfileView", nullptr);
  whole.Fill();
  auto& view = whole.GetObject().Add<ProfileView>();
  // Holds the whole profile but not the loading notice, which is its sibling. ShowLoading can
  // therefore hide the profile and leave the notice visible.
  view._profileContainer = &RectTransform::Create("Profile", &whole);
  view._profileContainer->Fill();
  const theme::ScrollColumn scroll = theme::CreateScrollColumn(*view._profileContainer);
  scroll.content.GetObject().Get<Column>()->SetStyle(
      {.spacing = theme::Gap, .padding = {theme::Margin, 48, theme::Margin, 0}, .stretch = true});
  // The order of these calls is the order from top to bottom in the column.
  view.BuildHeader(scroll.content);
  view.BuildStats(scroll.content);
  view.BuildTeam(scroll.content);
  view.BuildFoot(scroll.content);
  view._loadingView = &LoadingNotice::Create(whole);
  return view;
}

void ProfileView::BuildHeader(core::Transform& column) {
  Image& card =
      theme::CreatePanel(column, {kWidth, 540}, Surface(Tone::Player.Fill(), 44).Border(6).Shadow(14, 10));
  card.GetObject().name = "Header";
  RectTransform& stage = RectTransform::Create("Stage", &card.GetTransform());
  // Inset by the width of the border, so that the artwork stays inside it.
  stage.Fill(6, 6, 6, 6);
  // The rays and the glow are larger than the card, 1000 and 720 against a height of 540, and
  // would spill over the neighbouring content without the mask.
  stage.GetObject().Add<RectMask>();
  theme::Pin(theme::CreateIcon(stage, "rays"), {1, 0.5f}, {-210, 40}, {1000, 1000}).color =
      Color::White.WithAlpha(0.12f);
  theme::Pin(theme::CreateIcon(stage, "glow"), {1, 0.5f}, {-210, 0}, {720, 720});
  // The stage is 540 - 2 * 6 = 528 high, the same as kChampion.y. Half of that as the vertical
  // offset makes the picture stand on the bottom edge, so the three numbers have to change
  // together.
  _champion = &theme::Pin(CharacterPicture::Create(stage, kChampion, {0.62f, 1.98f}), {1, 0},
                          {-210, kChampion.y / 2}, kChampion);

  RectTransform& words = RectTransform::Create("Words", &card.GetTransform());
  // The insets run left, bottom, right, top. The bottom one clears the facts, which end at 104,
  // and the right one leaves room for the champion.
  words.Fill(36, 124, 380, 36);
  words.GetObject().Add<Column>(StackStyle{.spacing = 14, .stretch = true});
  RectTransform& name = CreateRow(words, "Name", kPicture);
  _profilePicture = &PlayerPictureView::Create(name, kPicture);
  _badge = &theme::Pin(theme::CreateIcon(*_profilePicture, "medal"), {1, 0}, {-8, 12}, {84, 84});
  _nameWithBadgeView =
      &PlayerNameWithBadgeView::Create(name, theme::Caption(Tone::Player, 58).At(Align::Left));
  _editButton = &theme::CreateIconButton<AnimatedButton>(name, "edit");
  _editButton->GetObject().name = "ChangeName";
  _editButton->Clicked.Add<&ProfileView::ChangeNameClicked>(this);

  // The row holds the title, the placeholder for no title and the edit button. Setup hides the
  // whole row, and the two title methods bring it back with or without the placeholder.
  _playerTitleContainer = &CreateRow(words, "Title", theme::LeastTouch);
  _playerTitle = &PlayerTitleView::Create(*_playerTitleContainer);
  _noTitle = &theme::CreatePanel(*_playerTitleContainer, PlayerTitleView::Size,
                                 Surface(theme::Night.WithAlpha(0.35f), 24));
  _noTitle->takesTouches = false;
  CreateLocalizedText(*_noTitle, "profile_no_title", theme::Plain(theme::Pale, 36));
  _editTitleButton = &theme::CreateIconButton<AnimatedButton>(*_playerTitleContainer, "edit");
  _editTitleButton->GetObject().name = "EditTitle";
  _editTitleButton->Clicked.Add<&ProfileView::EditTitleClicked>(this);

  _clubInfoView = &ClubBadgeAndNameView::Create(CreateRow(words, "ClubRow", 72));
  Image& club = *_clubInfoView->GetObject().Get<Image>();
  club.takesTouches = true;
  // Widens the touch area by half of what 64 lacks to LeastTouch on either side, without making
  // the club look larger.
  club.touchMargin = (theme::LeastTouch - 64) / 2;
  // Setup finds this button again through the club view's object to turn it on or off, so it has
  // to stay on that same object.
  club.GetObject().Add<AnimatedButton>().Clicked.Add<&ProfileView::ClubClicked>(this);

  RectTransform& facts = CreateRow(card.GetTransform(), "Facts", 72);
  facts.SetAnchors({0, 0}, {1, 0});
  // Measured from the bottom edge of the card: from 32 up to 104 gives the row its height of 72.
  facts.SetOffsets({32, 32}, {-32, 104});
  _league = &CreateFact(facts, "league");
  _trophies = &CreateFact(facts, "trophy");
  _totalMatchesPlayed = &CreateFact(facts, "racket");
}

void ProfileView::BuildStats(core::Transform& column) {
  RectTransform& grid = RectTransform::Create("Stats", &column);
  grid.GetObject().Add<Grid>(GridStyle{.columns = 3, .cell = {0, 142}, .spacing = {16, 16}});
  // One tile for each entry, added to _stats in the same order. SetupStats relies on this to match
  // a text with its entry by index.
  for (const ProfileStatsEntry& entry : kStats) {
    Image& tile = theme::CreatePanel(grid, {}, theme::DarkPanel);
    tile.GetObject().name = entry.TitleKey;
    tile.takesTouches = false;
    theme::Pin(theme::CreateIcon(tile, entry.Icon), {0, 0.5f}, {62, 0}, {84, 84});
    Text& value = theme::CreateText(tile, "", theme::Strong(Color::White, 54).At(Align::Left));
    // In a tile 142 high the value gets the upper 142 - 50 - 10 = 82, and the title below gets 142
    // - 14 - 84 = 44. Both start at 120 to clear the icon, which is 84 wide and centred at 62.
    value.GetRect().Fill(120, 50, 16, 10);
    CreateLocalizedText(tile, entry.TitleKey, theme::Plain(theme::Pale, 30).At(Align::Left))
        .GetRect()
        .Fill(120, 14, 12, 84);
    _stats.emplace_back(&value);
  }
}

void ProfileView::BuildTeam(core::Transform& column) {
  Image& heading = theme::CreateHeading(column, "");
  heading.GetObject().name = "Team";
  heading.takesTouches = false;
  Localizer::ApplyLocalization(&theme::CaptionOf(heading), "profile_team");
  RectTransform& buttons = RectTransform::Create("Buttons", &heading.GetTransform());
  buttons.SetAnchors({1, 0}, {1, 1});
  buttons.SetPivot({1, 0.5f});
  buttons.SetOffset({-4, 0});
  // Only the width follows the content. With the pivot on the right, the row shrinks towards the
  // right edge when the copy button is hidden on the player's own profile.
  buttons.FitContent(true, false);
  buttons.GetObject().Add<Row>(StackStyle{.spacing = 14, .align = 1});
  _copyDeckButton = &CreateTextButton(buttons, "CopyTeam", "profile_copy_team", theme::ButtonStyle::Green);
  theme::RectOf(*_copyDeckButton).SetSize({230, theme::LeastTouch});
  theme::Dress(theme::CaptionOf(*_copyDeckButton), theme::Caption(Tone::Green, 42));
  _copyDeckButton->Clicked.Add<&ProfileView::CopyTeamClicked>(this);
  _power = &DeckPowerButton::Create(buttons);
  _power->Clicked.Add<&ProfileView::StatsClicked>(this);
  _deckView = &ProfileDeckView::Create(column);
}

// The row serves both kinds of profile: Setup shows the id only on the player's own and the report
// button only on those of others, while practice has a flag of its own.
void ProfileView::BuildFoot(core::Transform& column) {
  RectTransform& foot = CreateRow(column, "Foot", theme::ButtonHeight, 0.5f);
  _practiceButton = &CreateTextButton(foot, "Practice", "profile_practice");
  _practiceButton->Clicked.Add<&ProfileView::PracticeClicked>(this);
  _reportPlayerLink = &CreateTextButton(foot, "Report", "profile_report_player", theme::ButtonStyle::Grey);
  theme::RectOf(*_reportPlayerLink).SetSize({560, theme::LeastTouch});
  theme::Dress(theme::CaptionOf(*_reportPlayerLink), theme::Caption(Tone::Grey, 40));
  _reportPlayerLink->Clicked.Add<&ProfileView::ReportClicked>(this);

  Image& id = theme::CreateLabel(foot, "copy", "");
  id.GetObject().name = "PlayerId";
  id.GetRect().SetHints({.preferred = {-1, theme::LeastTouch}, .flexible = {1, -1}});
  id.takesTouches = true;
  // The label itself becomes the button, so _playerId is used both for clicks and, through its
  // caption, for the text of the id.
  _playerId = &id.GetObject().Add<AnimatedButton>();
  _playerId->Clicked.Add<&ProfileView::CopyIdClicked>(this);
  _clientVersion = &theme::CreateText(column, "", theme::Plain(theme::Pale, 30));
}

// Undone by Setup, which shows the container again and hides the notice.
void ProfileView::ShowLoading() {
  _profileContainer->GetObject().SetActive(false);
  _loadingView->ShowLoading();
}

// Replaces the loading notice with a message. The container is left as it is, so it is hidden here
// only because ShowLoading came before.
void ProfileView::ShowError() {
  _loadingView->ShowMessage(Localizer::Localize("match_history_profile_fetch_error"));
}

// The profile must have an active deck, which is dereferenced here and in the methods called
// below.
void ProfileView::Setup(const Services& services, const MetagamePlayerProfile& profile, const Whose& whose) {
  // Stored before anything else, since SetupTeam, SetupBooster and later SetupPlayerTitle read it.
  _whose = whose;
  _profileContainer->GetObject().SetActive(true);
  _loadingView->Hide();
  // Switches whole objects, so that hidden parts take no touches. For another player with no extra
  // rights, only the copy and report buttons of this list remain.
  for (const auto& [part, shown] : std::initializer_list<std::pair<const core::Behaviour*, bool>>{
           {_editButton.Get(), whose.CanChangeName},
           {_editTitleButton.Get(), whose.IsOwn},
           {_copyDeckButton.Get(), !whose.IsOwn},
           {_practiceButton.Get(), whose.CanPractice},
           {_playerId.Get(), whose.IsOwn},
           {_clientVersion.Get(), whose.IsOwn},
           {_reportPlayerLink.Get(), !whose.IsOwn}})
    part->GetObject().SetActive(shown);
  // The caption has room for a shortened id only; the full one stays in _whose.
  Localizer::ApplyLocalization(&theme::CaptionOf(*_playerId), "profile_player_id",
                               {foundation::GetShortId(whose.PlayerId)});
  _clientVersion->SetText(
      assets::ClientDetails(services->AssetBundleLibrary).FormattedVersionAndBuildNumber());
  // The profile alone does not settle the title. The row stays hidden until SetupPlayerTitle or
  // SetupNoSelectedTitle is called, and this has to happen again after each Setup.
  _playerTitleContainer->GetObject().SetActive(false);
  SetupHeader(services, profile);
  _champion->Setup(services->ItemAssets->GetLook(profile.ActiveDeck->ItemIds(), profile.ActiveDeck->Skin));
  if (profile.Club)
    _clubInfoView->SetupClubInfo(profile.Club->Name, profile.Club->Badge);
  else
    _clubInfoView->SetupNoClub();
  // A player without a club leaves nothing to open, even when the viewer may open clubs.
  _clubInfoView->GetObject().Get<AnimatedButton>()->SetInteractable(profile.Club && whose.CanOpenClub);
  SetupStats(profile);
  SetupTeam(services, profile);
}

// Can run on its own when the name, picture, tier or trophies change. The champion, the club and
// the stat tiles are only refreshed by a full Setup.
void ProfileView::SetupHeader(const Services& services, const MetagamePlayerProfile& profile) {
  _profilePicture->Setup(services, profile.ProviderUserPicURL, profile.VIPTier,
                         profile.ActiveDeck->CharacterItemId());
  _nameWithBadgeView->Setup(profile.Name, LoadVipVisuals(services, profile.VIPTier));
  _badge->GetObject().SetActive(profile.IsEarlyAccess());
  theme::IconOf(*_league).sprite =
      Sprites::Find(metagame::LeagueUtils::GetLeague(profile.League.Type).SpriteName);
  Localizer::ApplyLocalization(&theme::CaptionOf(*_league), profile.League.NameKey);
  theme::CaptionOf(*_trophies).SetText(CountOrNone(profile.Trophies));
  theme::CaptionOf(*_totalMatchesPlayed).SetText(CountOrNone(profile.TotalMatches()));
}

void ProfileView::SetupPlayerTitle(const Services& services, const match::PlayerTitle& title) {
  _playerTitleContainer->GetObject().SetActive(true);
  _noTitle->GetObject().SetActive(false);
  // The tooltip is for viewers of somebody else's title; on the player's own profile the edit
  // button stands beside it instead.
  _playerTitle->Setup(title, /*enableTooltip=*/!_whose.IsOwn);
  _playerTitle->LoadArt(services);
}

// Empties the title view as well as showing the placeholder, so that a title shown earlier does
// not remain behind it.
void ProfileView::SetupNoSelectedTitle() {
  _playerTitleContainer->GetObject().SetActive(true);
  _noTitle->GetObject().SetActive(true);
  _playerTitle->SetupEmpty();
}

void ProfileView::SetupStats(const MetagamePlayerProfile& profile) {
  for (size_t i = 0; i < _stats.size(); ++i) _stats[i]->SetText(kStats[i].Value(profile));
}

// Configures the deck view, lets it draw the whole deck, then replaces single cards. The
// replacements must follow the deck view's Setup, which would otherwise draw over them.
void ProfileView::SetupTeam(const Services& services, const MetagamePlayerProfile& profile) {
  using metagame::ItemType;
  const configuration::RemoteConfiguration& remote = services->Configuration->RemoteConfiguration();
  const metagame::Deck& deck = *profile.ActiveDeck;
  _power->SetPower(deck.GetDeckPower(*services->Configs->AttributesConfig));
  _deckView->SetupBoosterConfig(remote.BoostersConfiguration.Enabled, /*useInventoryTile=*/false);
  _deckView->SetupShowConsumableCardAttributes(remote.ShowStringSkillsInConsumableCard);
  _deckView->SetDeckOrder(remote.BoostersConfiguration.StringsToLeft ? std::span(metagame::DeckNewOrder)
                                                                     : std::span(metagame::DeckLegacyOrder));
  _deckView->Setup(services, deck, ItemCardKind::Profile);
  // A deck capped by character level, or one without a usable player id, keeps the ordinary
  // champion card that was just drawn.
  if (!foundation::IsEmptyUuid(_whose.PlayerId) && !deck.CappedByCharacterLevel &&
      deck.HasItemEquipped(ItemType::CHARACTER)) {
    ItemCardInfo champion = DeckCard(services, deck, ItemType::CHARACTER);
    champion.IsStarChampion = true;
    _deckView->SetupCard(ItemType::CHARACTER, ItemCardKind::Profile, std::move(champion));
  }
  // How many strings other players have is private.
  if (deck.HasItemEquipped(ItemType::STRING)) {
    ConsumableCardInfo string = StringOf(services, *deck[ItemType::STRING]);
    // Unlimited is cleared too, since it would also tell something about the stock. With 37
    // strings, another viewer's card gets a quantity of 1 that is not displayed.
    if (!_whose.IsOwn) string.Unlimited = string.ShowQuantity = false, string.Quantity = 1;
    _deckView->SetupConsumableCard(ConsumableCardKind::Profile, std::move(string));
  }
  SetupBooster(services, profile);
}

void ProfileView::SetupBooster(const Services& services, const MetagamePlayerProfile& profile) {
  if (!services->Configuration->RemoteConfiguration().BoostersConfiguration.Enabled) return;
  // A copy, because Populate writes the boosters into the deck and the profile must stay
  // unchanged.
  metagame::Deck deck = *profile.ActiveDeck;
  metagame::DeckBoosters::Populate(deck, *profile.PlayerBooster, *services->Configs->BoostersConfig);
  // Without a booster the slot keeps what the deck view drew. The check also has to come before
  // begin() is dereferenced.
  if (deck.Boosters.empty()) return;
  const auto& [type, booster] = *deck.Boosters.begin();
  // Only the first booster is shown. Another player's appears as equipped with a hidden quantity
  // of 1, even if the data says 5 and not equipped; the player's own shows the real values.
  _deckView->SetupBoosterCard(type,
                              {.Id = booster.BoosterId,
                               .Sprite = services->ItemAssets->GetBoosterSprite(booster.BoosterId, true),
                               .Quantity = _whose.IsOwn ? booster.Quantity : 1,
                               .IsEquipped = booster.IsEquipped || !_whose.IsOwn,
                               .ShowQuantity = _whose.IsOwn});
}

// The button exists on every profile but is inactive on the player's own.
core::Transform& ProfileView::CopyTeamButton() const { return _copyDeckButton->GetTransform(); }

void ProfileView::TransitionEnter() { _deckView->PlayPopUpAnimation(0.1f); }

}  // namespace ui
