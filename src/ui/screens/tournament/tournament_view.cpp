/*
 * Builds and updates the screen of a tournament that the player has joined: a panel that switches
 * between standings and prizes, and a foot with the team button, the match button and a notice
 * that can cover them. Create builds everything first, because the setters write straight into
 * those widgets. Clicks leave as events, and after creation the pages change only through
 * ShowRanking and ShowPrizes, so the owner decides what a click leads to. SetState remembers the
 * last state and shows or hides the notice, while the other setters each touch their own widgets.
 */
#include "ui/screens/tournament/tournament_view.h"

#include "engine/core/format.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/layout.h"
#include "metagame/model/leagues/league_utils.h"
#include "ui/kit/loading_notice.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/tab_bar.h"
#include "ui/screens/tournament/prize_list.h"
#include "ui/screens/tournament/ranking_list.h"

namespace ui {

using metagame::PlayerTournamentState;
using theme::ButtonStyle;
using theme::Tone;

// The base Create runs Build, so the panel and foot exist before they are filled. SelectTab must
// come last: it uses the tabs and both content rooms made in BuildHead, and it hides the prizes.
TournamentView& TournamentView::Create() {
  auto& view = TournamentScreenView::Create<TournamentView>("TournamentView");
  view.BuildHead();
  view.BuildFoot();
  view.SelectTab(true);
  return view;
}

void TournamentView::BuildHead() {
  // Measured down from the panel's upper edge: the strip ends at 150, the tabs run from 164 to
  // 260, and the content begins at 150 + 14 + 96 + 14 = 274.
  constexpr float head = 150, tabs = 96, below = head + 14 + tabs + 14;
  Image& band = AddPanelHead(head);
  _leagueIcon = &theme::Pin(theme::CreateIcon(band, ""), {0, 0.5f}, {74, 0}, {112, 112});
  // Both lines share the strip's 150 units. The name gets 150 - 66 - 20 = 64 and the time 150 - 18
  // - 88 = 44. The right inset of 270 keeps them clear of the level cap.
  const auto text = [&](theme::Lettering lettering, float bottom, float top) {
    lettering.style.leastScale = 0.5f;
    Text& made = theme::CreateText(band, "", lettering.At(Align::Left));
    made.GetRect().Fill(146, bottom, 270, top);
    return &made;
  };
  _leagueName = text(theme::Caption(Tone::Player, 46), 66, 20);
  _timeLeft = text(theme::Strong(theme::PaleGold, 36), 18, 88);
  Image& cap = theme::Pin(theme::CreatePanel(band, {}, theme::Chip), {1, 0.5f}, {-138, 0}, {228, 80});
  cap.takesTouches = false;
  _capLevel = &theme::CreateText(cap, "", theme::Strong(core::Color::White, 34));
  _capLevel->GetRect().Fill(18, 0, 18, 0);

  RectTransform& bar = RectTransform::Create("Tabs", &Panel());
  bar.SetAnchors({0, 1}, {1, 1});
  bar.SetOffsets({theme::Gap, -head - 14 - tabs}, {-theme::Gap, -head - 14});
  bar.GetObject().Add<Row>(StackStyle{.spacing = 12});
  // The handler holds a reference to the event, so pass only events that live as long as the view,
  // such as its own members. The click doesn't select the tab here.
  const auto tab = [&](const char* name, std::string_view textKey, core::Event<>& clicked) {
    TabBarItemView& made = TabBarItemView::Create(bar, Localizer::Localize(textKey));
    made.GetObject().name = name;
    theme::RectOf(made).SetHints({.flexible = {1, -1}});
    Own(made.Clicked.Add([&clicked] { clicked(); }));
    return &made;
  };
  _rankingTab = tab("Ranking", "tournaments_ranking", RankingClicked);
  _prizesTab = tab("Prizes", "tournaments_prizes_rewards", PrizesClicked);

  _rankingContent = &AddPanelRoom("RankingContent", below);
  _rankingScroll = &TournamentRankingScrollView::Create(*_rankingContent);
  _loading = &LoadingNotice::Create(*_rankingContent);
  _loading->RetryClicked.Add<&TournamentView::RetryClicked>(this);
  // This room has the same place as the one for the ranking. SelectTab keeps one of the two
  // active.
  _rewardsContent = &AddPanelRoom("RewardsContent", below);
  _textRewardsDisclaimer = &theme::CreateText(*_rewardsContent, "", theme::Strong(core::Color::White, 38));
  _textRewardsDisclaimer->GetRect().SetAnchors({0, 1}, {1, 1});
  _textRewardsDisclaimer->GetRect().SetOffsets({10, -64}, {-10, 0});
  RectTransform& prizes = RectTransform::Create("PrizesRoom", _rewardsContent.Get());
  // The 78 units at the top leave room for the disclaimer, which is 64 high, and a gap of 14.
  prizes.Fill(0, 0, 0, 78);
  _prizes = &TournamentRewardPaginatorScroller::Create(prizes);
  // The disclaimer has no words until the scroller first reports a round. From then on it follows
  // the round shown.
  _prizes->RoundShown.Add<&TournamentView::OnRound>(this);
}

void TournamentView::BuildFoot() {
  constexpr float middle = 132;
  Image& team = theme::Pin(theme::CreatePanel(Foot(), {}, theme::CardSurface(Tone::Red)), {0, 0},
                           {128, middle}, {176, 184});
  team.GetObject().name = "Team";
  team.GetObject().Add<RectMask>();
  _deckGround = &team;
  _deckCharacterImage = &theme::Pin(theme::CreateIcon(team, ""), {0.5f, 0.5f}, {0, 14}, {150, 150});
  Image& strip = theme::CreatePanel(team, {}, Surface(theme::Night.WithAlpha(0.78f), 18));
  strip.GetRect().SetAnchors({0, 0}, {1, 0});
  strip.GetRect().SetOffsets({10, 10}, {-10, 58});
  strip.takesTouches = false;
  CreateLocalizedText(strip, "tournaments_team", theme::Strong(core::Color::White, 32).Capitals())
      .GetRect()
      .Fill(8, 0, 8, 0);
  // The button sits on the plate itself, so the portrait and the strip belong to one touch area.
  _deckButton = &team.GetObject().Add<AnimatedButton>();
  _deckButton->Clicked.Add<&TournamentView::DeckClicked>(this);
  // Hidden until SetupDeckButton supplies a champion.
  team.GetObject().SetActive(false);

  // Both buttons made here get the same rectangle, from 132 - 92 = 40 to 132 + 92 = 224 above the
  // foot's lower edge. So only one may be active at a time, which SetTryAgainEnabled sees to.
  const auto button = [&](const char* name, const char* textKey, const ButtonStyle& style,
                          core::Event<>& clicked) {
    AnimatedButton& made = CreateTextButton(Foot(), name, textKey, style);
    theme::RectOf(made).SetAnchors({0, 0}, {1, 0});
    theme::RectOf(made).SetOffsets({236, middle - 92}, {-theme::Margin, middle + 92});
    theme::Dress(theme::CaptionOf(made), theme::Caption(style, 92).Capitals());
    Own(made.Clicked.Add([&clicked] { clicked(); }));
    return &made;
  };
  _playButton = button("Play", "tournament_play_label", ButtonStyle::Green, PlayClicked);
  _playButton->SoundType = ButtonSoundType::None;  // the search for an opponent begins with music
  _tryAgainButton = button("TryAgain", "tournaments_try_again", ButtonStyle::Orange, TryAgainClicked);
  _tryAgainButton->GetObject().SetActive(false);
  _match = &theme::Pin(theme::CreatePill(Foot(), "", Tone::Orange), {0.5f, 0}, {98, middle + 94}, {384, 66});
  _match->GetObject().name = "Match";

  // Made after the buttons so that it lies over them. In the foot of 280 units it reaches from 24
  // to 260, which takes in the buttons at 40 to 224.
  Image& state =
      theme::CreatePanel(Foot(), {}, Surface(theme::Night, 40).Border(3, core::Color::White.WithAlpha(0.2f)));
  state.GetObject().name = "State";
  state.GetRect().Fill(theme::Margin, 24, theme::Margin, 20);
  const auto words = [&](theme::Lettering lettering, float bottom, float top) {
    Text& made = theme::CreateText(state, "", lettering);
    made.GetRect().Fill(40, bottom, 40, top);
    return &made;
  };
  _stateTitle = words(theme::Title(60).Capitals(), 118, 24);
  _stateText = words(theme::Plain(theme::Pale, 40).Wrapped(), 18, 116);
  _statePanel = &state.GetObject();
  _statePanel->SetActive(false);
}

void TournamentView::Setup(std::string_view leagueType, const LocalizedString& title, int32_t capLevel) {
  _leagueIcon->sprite = Sprites::Find(metagame::LeagueUtils::GetLeague(leagueType).SpriteName);
  Localizer::ApplyLocalization(_leagueName.Get(), title);
  Localizer::ApplyLocalization(_capLevel.Get(), "tournaments_level_cap", {capLevel});
}

void TournamentView::SetupDeckButton(std::shared_ptr<Sprite> champion, const Fill& ground) {
  _deckButton->GetObject().SetActive(true);
  _deckCharacterImage->sprite = std::move(champion);
  // Only the fill changes; the rest of the card's surface stays as BuildFoot made it.
  _deckGround->surface.fill = ground;
}

// The standings and the loading notice share one room, so one gives way to the other.
void TournamentView::SetLoading(bool loading) {
  _rankingScroll->GetObject().SetActive(!loading);
  loading ? _loading->ShowLoading() : _loading->Hide();
}
// Doesn't touch the list itself. The standings are out of the way only if SetLoading(true) came
// before.
void TournamentView::ShowConnectionError() { _loading->ShowConnectionError(); }

// Switches the marks on the tabs and the rooms together, so they can't disagree. The hidden room
// keeps its widgets and their contents.
void TournamentView::SelectTab(bool isRanking) {
  _rankingTab->SetSelected(isRanking);
  _prizesTab->SetSelected(!isRanking);
  _rankingContent->GetObject().SetActive(isRanking);
  _rewardsContent->GetObject().SetActive(!isRanking);
}
void TournamentView::ShowRanking() { SelectTab(true); }
void TournamentView::ShowPrizes() { SelectTab(false); }

// The round's label is localized first and then inserted into the disclaimer as its argument.
void TournamentView::OnRound(metagame::TournamentRoundType round) {
  Localizer::ApplyLocalization(
      _textRewardsDisclaimer.Get(), "tournaments_rewards_disclaimer_label_multiple_rounds",
      {Localizer::Localize(TournamentRewardPaginatorScroller::GetRewardLabelByRound(round))});
}

void TournamentView::SetTime(const LocalizedString& text) {
  Localizer::ApplyLocalization(_timeLeft.Get(), text);
}

void TournamentView::SetState(PlayerTournamentState state) {
  // Stores the new state and stops if it equals the old one. The first value is Unknown, so a
  // first call with Unknown changes nothing.
  if (std::exchange(_state, state) == state) return;
  const char* title = nullptr;
  const char* text = nullptr;
  // A state not listed here leaves the title null, and that alone decides below that the notice is
  // hidden and the team button works.
  switch (state) {
    case PlayerTournamentState::WaitingToStart:
      title = "tournaments_state_qualified_title", text = "tournaments_state_qualified";
      break;
    case PlayerTournamentState::WaitingResults:
      title = "tournaments_state_results_title", text = "tournaments_state_results";
      break;
    case PlayerTournamentState::Disqualified:
      title = "tournaments_state_out_title", text = "tournaments_state_out";
      break;
    case PlayerTournamentState::Claim:
    case PlayerTournamentState::Finished:
      title = "tournaments_state_finished_title", text = "tournaments_state_finished";
      break;
    default: break;
  }
  _statePanel->SetActive(title != nullptr);
  _deckButton->SetInteractable(!title);
  if (title) {
    Localizer::ApplyLocalization(_stateTitle.Get(), title);
    Localizer::ApplyLocalization(_stateText.Get(), text);
  }
  // Runs on each change, so the header also becomes active again when the state moves on from
  // Disqualified.
  Header().SetActive(state != PlayerTournamentState::Disqualified);
}

// Sets both buttons, though only one shows, so a later swap by SetTryAgainEnabled keeps the same
// setting.
void TournamentView::SetPlayEnabled(bool enabled) {
  _playButton->SetInteractable(enabled);
  _tryAgainButton->SetInteractable(enabled);
}

void TournamentView::SetTryAgainEnabled(bool enabled) {
  _playButton->GetObject().SetActive(!enabled);
  _tryAgainButton->GetObject().SetActive(enabled);
}

void TournamentView::SetFee(int32_t fee, bool isForGems) {
  // Without a fee the button keeps the plain label and green style from BuildFoot.
  if (fee < 1) return;
  Text& caption = theme::CaptionOf(*_playButton);
  Localizer::ApplyLocalization(
      &caption, Localizer::Localize("tournaments_entry_fee_button", {core::FormatNumber(fee, "N0")}));
  const ButtonStyle& style = isForGems ? ButtonStyle::Blue : ButtonStyle::Green;
  theme::Dress(*_playButton, style);
  theme::Dress(caption, theme::Caption(style, 66).Capitals());
  // The wide left inset makes room for the icon, and the caption's size drops from 92 to 66 to fit
  // what is left.
  caption.GetRect().Fill(150, 16, 30, 16);
  theme::Pin(theme::CreateIcon(*_playButton, isForGems ? "gem" : "coin"), {0, 0.5f}, {90, 6}, {104, 104});
}

void TournamentView::SetMatch(int32_t number, int32_t count) {
  Localizer::ApplyLocalization(&theme::CaptionOf(*_match), "tournaments_game", {number, count});
}

}  // namespace ui
