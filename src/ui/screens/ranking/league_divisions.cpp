/*
 * Shows the leagues as a vertical ladder, the highest on top, with the owner's picture beside one
 * of them, both as a full screen and as a popup that announces a change of league. A LeagueLadder
 * carries the data and two callbacks, one for the remaining time and one for the picture, so the
 * scroll view needs no services. Setup comes first, since scrolling and moving the picture look up
 * the cells that it creates. The popup puts the picture beside the old league, then scrolls to the
 * new one and moves the picture there.
 */
#include "ui/screens/ranking/league_divisions.h"

#include "engine/core/tween.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/leagues/league_utils.h"
#include "metagame/model/leagues/metagame_leagues_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/social/metagame_player_league_cache.h"
#include "ui/kit/date_countdown.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/common/player_row.h"
#include "ui/screens/ranking/league_head.h"
#include "ui/sound/metagame_audio_collection.h"

namespace ui {

using theme::Tone;

namespace {

// The lane is the strip left of the cards that holds the line, the dots and the picture. Their
// common centre is 170 / 2 - 10 = 75 from the left.
constexpr float kNormalHeight = 200, kCurrentLeagueHeight = 300, kLane = 170;

// A league's card: its name in the league's colours, its emblem, and what it adds to bags.
Image& CreateCard(RectTransform& cell, const LeagueLadder::League& league, bool isCurrent) {
  const Tone tone = LeagueTone(league.Type);
  Image& card = theme::CreatePanel(
      cell, {}, isCurrent ? Surface(tone.Fill(), 32).Border(6).Gloss(0.16f).Shadow(14, 8) : theme::DarkPanel);
  card.takesTouches = false;
  card.GetRect().Fill(kLane, 0, 0, 0);
  // The emblem and texts are placed within the top 200 of each card. The current league's card is
  // 300 high, and the extra 100 at its bottom is for the foot that Setup adds.
  const float top = kNormalHeight / 2;
  theme::Pin(theme::CreateIcon(card, metagame::LeagueUtils::GetLeague(league.Type).SpriteName), {0, 1},
             {98, -top}, {148, 148});
  // Distances count down from the card's top. A name without a bonus line gets from = 100 - 35 =
  // 65 and height 70, so it spans 65 to 135, centred on 100; with a bonus it moves up to 34 to
  // make room for the line at 112.
  const auto place = [&](Text& text, float right, float from, float height) {
    text.GetRect().SetAnchors({0, 1}, {1, 1});
    text.GetRect().SetOffsets({196, -from - height}, {-right, -from});
  };
  Text& name = theme::CreateText(card, "", theme::Caption(tone, 56).At(Align::Left));
  place(name, 24, league.BonusPercentage ? 34 : top - 35, 70);
  Localizer::ApplyLocalization(&name, ToUpper(Localizer::Localize(league.NameKey)));
  // No bonus value means the name alone, and 0 gives the text for no perks without a label. A
  // bonus of 5 gives the perk text and a label with "+5%".
  if (!league.BonusPercentage) return card;
  const int32_t bonus = *league.BonusPercentage;
  const core::Color ink = isCurrent ? core::Color::White : theme::Pale;
  place(CreateLocalizedText(card, bonus < 1 ? "league_perks_none" : "league_perks_per_chest",
                            theme::Plain(ink, 34).At(Align::Left)),
        226, 112, 50);
  if (bonus < 1) return card;
  Image& perk = theme::CreateLabel(card, "coin", "+" + std::to_string(bonus) + "%", theme::Chip);
  theme::Pin(perk, {1, 1}, {-112, -134}, {180, 62});
  return card;
}

}  // namespace

LeagueLadder LeagueLadder::OfPlayer(const Services& services, std::string current) {
  const auto cache = services->Caches->LeagueCache;
  // The parameter is moved from here, so the loop below compares with ladder.Current instead.
  LeagueLadder ladder{.Current = std::move(current), .Place = cache->PlayerCurrentPosition()};
  // The config's order is kept, so it must run from the lowest league to the highest. Size stays 0
  // if no league matches the current one.
  for (const metagame::LeagueInfoHolder& league : services->Configs->LeaguesConfig->LeaguesInfo()) {
    ladder.Leagues.push_back({league.Type, league.NameKey, league.RewardBonusPercentage()});
    if (league.Type == ladder.Current) ladder.Size = league.FullLeagueSize;
  }
  // The callbacks hold their own copies of the cache and the services, since the ladder is used
  // long after this function returns.
  ladder.SecondsLeft = [cache] { return cache->LeagueSecondsLeft(); };
  ladder.CreateOwnerPicture = [services](theme::Parent parent) -> core::Behaviour& {
    auto& picture = PlayerPictureView::Create(parent, 128);
    picture.SetupPlayer(services);
    return picture;
  };
  return ladder;
}

LeagueDivisionsScrollView& LeagueDivisionsScrollView::Create(theme::Parent parent) {
  RectTransform& whole = RectTransform::Create("LeagueDivisionsScrollView", &parent.transform);
  whole.Fill();
  auto& view = whole.GetObject().Add<LeagueDivisionsScrollView>();
  view._scroll = &theme::CreateScrollColumn(whole).view;
  return view;
}

void LeagueDivisionsScrollView::Setup(LeagueLadder ladder, std::string_view pictureLeagueType) {
  // Meant for one call per view: cells are appended and earlier ones aren't removed. The ladder
  // needs at least one league and a CreateOwnerPicture, which is called without a check, while
  // SecondsLeft may be null.
  _ladder = std::move(ladder);
  RectTransform& content = *_scroll->Content();
  const auto& leagues = _ladder.Leagues;
  for (auto next = leagues.rbegin(); next != leagues.rend(); ++next) {
    const LeagueLadder::League& league = *next;
    const bool isCurrent = league.Type == _ladder.Current;
    RectTransform& cell = RectTransform::Create(league.Type, &content);
    cell.SetSize({900, isCurrent ? kCurrentLeagueHeight : kNormalHeight});
    // The line that connects the leagues, with a dot at each.
    Image& way = theme::CreatePanel(cell, {}, Surface(theme::Night.WithAlpha(0.55f)));
    way.takesTouches = false;
    // The line starts at the middle of the lowest cell and ends at the middle of the highest, so
    // it doesn't run on past the outer dots' cells. In the cells between, it covers the full
    // height.
    way.GetRect().SetAnchors({0, &league == &leagues.front() ? 0.5f : 0},
                             {0, &league == &leagues.back() ? 0.5f : 1});
    // Half a gap of overhang at either end lets the pieces of neighbouring cells meet across the
    // space between them.
    way.GetRect().SetOffsets({kLane / 2 - 15, -theme::Gap / 2}, {kLane / 2 - 5, theme::Gap / 2});
    Image& stop = theme::CreatePanel(cell, {}, Surface(LeagueTone(league.Type).Fill(), 100).Border(5));
    stop.takesTouches = false;
    theme::Pin(stop, {0, 0.5f}, {kLane / 2 - 10, 0}, {44, 44});
    Image& card = CreateCard(cell, league, isCurrent);
    _cells.emplace_back(league.Type, &cell);
    if (!isCurrent) continue;

    Image& foot = theme::CreatePanel(card, {}, Surface(theme::Night.WithAlpha(0.45f)).Round(0, 26));
    foot.takesTouches = false;
    foot.GetRect().SetAnchors({0, 0}, {1, 0});
    // From 6 to 94 above the card's bottom, the foot stays inside the 6 wide border and within the
    // extra 100 of the current card.
    foot.GetRect().SetOffsets({6, 6}, {-6, 94});
    Text& rank = theme::CreateText(foot, "", theme::Strong(core::Color::White, 42).At(Align::Left));
    rank.GetRect().Fill(32, 0, 380, 0);
    LocalizedString place = Localizer::Localize(_ladder.PlaceKey);
    // Place 12 of 50 adds " 12/50" to the localized text.
    place.Text += core::FormatPositional(" {0}/{1}", {_ladder.Place, _ladder.Size});
    Localizer::ApplyLocalization(&rank, place);
    if (!_ladder.SecondsLeft) continue;
    _time = &DateCountdown::Create(foot.GetTransform(), 42);
    theme::Pin(*_time, {1, 0.5f}, {-190, 0}, {340, 70});
  }
  // The cells must exist by now, because HeightOf looks for the league among them.
  _player = &_ladder.CreateOwnerPicture(content);
  RectTransform& picture = theme::RectOf(*_player);
  SizeHints hints;
  // Takes the picture out of the column's layout, so that it can sit in the lane and move from
  // league to league without shifting the cells.
  hints.ignored = true;
  picture.SetHints(hints);
  picture.SetAnchors({0, 1}, {0, 1});
  picture.SetOffset({kLane / 2 - 10, -HeightOf(pictureLeagueType)});
  _scroll->SetPosition({0, 0});
}

RectTransform& LeagueDivisionsScrollView::CellOf(std::string_view type) const {
  const auto found =
      std::ranges::find(_cells, type, [](const auto& cell) { return std::string_view(cell.first); });
  // An unknown league falls back to the first cell, which is the highest league. This needs at
  // least one cell.
  return found == _cells.end() ? *_cells.front().second : *found->second;
}

float LeagueDivisionsScrollView::HeightOf(std::string_view type) const {
  _scroll->Content()->Size();  // brings the layout up to date
  // Offsets below the content's top are negative, so the sign is turned to get a distance
  // downwards.
  return -CellOf(type).LocalPosition().y;
}

void LeagueDivisionsScrollView::ScrollToLeague(std::string_view type) {
  // Puts the league in the middle of the view where the range allows it: a middle at 900 in a view
  // 1200 high gives 300, while one at 100 gives -500, which becomes 0. The inner max keeps the
  // upper bound from falling below 0, as std::clamp requires.
  const float middle = HeightOf(type) - _scroll->GetRect().Size().y / 2;
  _scroll->ScrollTo({0, std::clamp(middle, 0.f, std::max(_scroll->End().y, 0.f))}, 1, core::Ease::InOutCubic);
}

void LeagueDivisionsScrollView::AnimateChangeLeague(std::string_view toLeague) {
  // Only the height changes; the picture keeps its place across the lane. The delay of 1 matches
  // the duration in ScrollToLeague, so when both start together the ladder comes to rest before
  // the picture leaves.
  RectTransform& picture = theme::RectOf(*_player);
  core::TweenTo<core::Vector2>(
      picture, [&picture] { return picture.Offset(); },
      [&picture](core::Vector2 at) { picture.SetOffset(at); }, {picture.Offset().x, -HeightOf(toLeague)}, 2)
      .Eased(core::Ease::OutExpo)
      .Delayed(1);
}

void LeagueDivisionsScrollView::Update() {
  // The countdown exists only if SecondsLeft is set, so this one check covers both. The time stops
  // at 0 if the league ends while the view is open.
  if (_time) _time->SetRemainingTime(std::max<int64_t>(0, _ladder.SecondsLeft()));
}

// All leagues

LeagueDivisionsView& LeagueDivisionsView::Create(std::string_view titleKey) {
  auto& view = ScreenView::Create<LeagueDivisionsView>("LeagueDivisionsView");
  Text& title = CreateLocalizedText(view.Content(), titleKey, theme::Title(64).Wrapped());
  title.GetRect().SetAnchors({0, 1}, {1, 1});
  // The title lies above the content's top edge, from 0 to 140, so it takes no height from the
  // page.
  title.GetRect().SetOffsets({180, 0}, {-60, 140});
  RectTransform& page = RectTransform::Create("Page", &view.Content());
  page.Fill(theme::Margin, 0, theme::Margin, theme::Gap);
  view._divisions = &LeagueDivisionsScrollView::Create(page);
  return view;
}

LeagueDivisionsViewController::LeagueDivisionsViewController(std::string_view titleKey, LeagueLadder ladder)
    : ScreenViewController(LeagueDivisionsView::Create(titleKey)), _current(ladder.Current) {
  // The picture's league is read from the member copy, because the ladder and its strings are
  // moved away in the same call.
  TView().Divisions().Setup(std::move(ladder), _current);
}

std::shared_ptr<LeagueDivisionsViewController> CreateLeagueDivisionsViewController(const Services& services) {
  return core::Make<LeagueDivisionsViewController>(
      "league_perks_motivational",
      LeagueLadder::OfPlayer(services, services->Caches->LeagueCache->GetCurrentLeague().Type));
}

// A change of league

LeagueDivisionsPopupView& LeagueDivisionsPopupView::Create(std::string_view titleKey) {
  auto& view = PopupView::Create<LeagueDivisionsPopupView>("LeagueDivisionsPopupView", titleKey, 1740);
  view._outcomeText = &theme::CreateText(view.Panel(), "");
  view._outcomeText->GetRect().SetAnchors({0, 1}, {1, 1});
  // The text ends 170 below the header and the inset panel starts at 190, which leaves 20 between
  // them. The panel's bottom margin of 210 is room for the button.
  view._outcomeText->GetRect().SetOffsets({40, -HeaderHeight - 170}, {-40, -HeaderHeight - 30});
  view._divisions =
      &LeagueDivisionsScrollView::Create(CreateInsetPanel(view.Panel(), 210, HeaderHeight + 190));
  AnimatedButton& go =
      CreateTextButton(view.Panel(), "Continue", "end_match_continue", theme::ButtonStyle::Green);
  theme::Pin(go, {0.5f, 0}, {0, 114}, {640, theme::ButtonHeight});
  go.Clicked.Add<&LeagueDivisionsPopupView::CloseClicked>(&view);
  return view;
}

void LeagueDivisionsPopupView::SetupOutcome(int32_t comparison) {
  // Only the sign counts, so a rise by three leagues looks the same as a rise by one.
  const Tone& tone = comparison > 0 ? Tone::Green : comparison < 0 ? Tone::Red : Tone::Blue;
  theme::Dress(*_outcomeText, theme::Caption(tone, 92));
  _outcomeText->look.fill = tone.Fill();
  Localizer::ApplyLocalization(_outcomeText.Get(), comparison > 0   ? "league_division_promoted"
                                                   : comparison < 0 ? "league_division_demoted"
                                                                    : "league_division_stay");
}

void LeagueDivisionsPopupView::AnimateOutcome() {
  core::Transform& text = _outcomeText->GetTransform();
  // The text starts at 2.4 times its size and nearly transparent, then settles to normal size
  // slightly before it is fully opaque.
  text.SetLocalScale(core::Vector3::One * 2.4f);
  core::TweenLocalScale(text, core::Vector3::One, 0.4f);
  _outcomeText->color.a = 0.2f;
  core::TweenTo(*_outcomeText, _outcomeText->color.a, 1, 0.6f);
}

LeagueDivisionsPopupViewController::LeagueDivisionsPopupViewController(const Services& services,
                                                                       std::string_view titleKey,
                                                                       LeagueLadder ladder,
                                                                       std::string oldLeagueType)
    : PopupViewController(LeagueDivisionsPopupView::Create(titleKey)),
      _services(services),
      _oldLeagueType(std::move(oldLeagueType)),
      _newLeagueType(ladder.Current) {
  // The height is the index in the ladder, lowest first, and -1 for a league not found. A move
  // from index 2 to 3 gives 3 - 2 = 1, a promotion, and an unknown old league counts as below all
  // others. This must run before the ladder is moved into Setup.
  const auto height = [&](const std::string& type) {
    const auto found = std::ranges::find(ladder.Leagues, type, &LeagueLadder::League::Type);
    return found == ladder.Leagues.end() ? -1 : int32_t(found - ladder.Leagues.begin());
  };
  TView().SetupOutcome(height(_newLeagueType) - height(_oldLeagueType));
  TView().Divisions().Setup(std::move(ladder), _oldLeagueType);
}

void LeagueDivisionsPopupViewController::Present() {
  PopupViewController::Present();
  TView().AnimateOutcome();
  TView().Divisions().ScrollToLeague(_newLeagueType);
  // Without a change the picture is already in the right place, so there is neither movement nor
  // sound.
  if (_oldLeagueType == _newLeagueType) return;
  TView().Divisions().AnimateChangeLeague(_newLeagueType);
  _services->MetagameAudio->PlayLeagueChange();
}

std::shared_ptr<LeagueDivisionsPopupViewController> CreateLeagueDivisionsPopupViewController(
    const Services& services, std::string oldLeagueType, std::string newLeagueType) {
  // The ladder is built around the new league, so that one gets the large card with place and
  // time, while the picture starts at the old one.
  return core::Make<LeagueDivisionsPopupViewController>(
      services, "league_division_results", LeagueLadder::OfPlayer(services, std::move(newLeagueType)),
      std::move(oldLeagueType));
}

}  // namespace ui
