/*
 * Draws a participant's points as one card per round, and loads them for a page of the profile.
 * The controller fills the player's row, shows the loading notice and requests the score card; the
 * answer leads to the cards or to an error message. Show builds a card for each round of the
 * tournament, calling SetupRound, SetState and UpdateRound in turn. SetState has to come before
 * UpdateRound, because the cells take their colours from the active flag it stores.
 */
#include "ui/screens/tournament/scorecards.h"

#include "engine/core/scene_object.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/events_client.h"
#include "metagame/regions/region_cache.h"
#include "ui/kit/loading_notice.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/metagame_util.h"
#include "ui/screens/common/list_teaser.h"
#include "ui/screens/common/player_row.h"

namespace ui {

using metagame::TournamentRoundScoreCard;
using metagame::TournamentScoreCard;
using theme::Tone;

// One round

TournamentScorecardView& TournamentScorecardView::Create(theme::Parent parent) {
  // The height of 300 is provisional, as the card fits itself to its content. Title and dates
  // share a head of 76, and both leave 300 free on the right for the tag, which is 290 wide. The
  // cells come later, with UpdateRound.
  Image& ground = theme::CreatePanel(parent, {920, 300}, theme::DarkPanel);
  ground.GetObject().name = "TournamentScorecardView";
  ground.takesTouches = false;
  ground.GetObject().Add<Column>(StackStyle{.spacing = 14, .padding = Padding::All(20), .stretch = true});
  ground.GetRect().FitContent(false, true);
  auto& card = ground.GetObject().Add<TournamentScorecardView>();
  // Lets SetState dim the whole card at once.
  card._group = &ground.GetObject().Add<Group>();

  RectTransform& head = RectTransform::Create("Head", &ground.GetTransform());
  head.SetHints({.least = {-1, 76}, .preferred = {-1, 76}});
  card._cardTitle = &theme::CreateText(head, "", theme::Strong(core::Color::White, 44).At(Align::Left));
  card._cardTitle->GetRect().Fill(8, 32, 300, 0);
  card._cardRoundDatesLabel = &theme::CreateText(head, "", theme::Plain(theme::Pale, 30).At(Align::Left));
  card._cardRoundDatesLabel->GetRect().Fill(8, 0, 300, 46);
  card._tag = &theme::Pin(theme::CreatePill(head, ""), {1, 0.5f}, {-146, 0}, {290, 60});
  card._cardCenter = &RectTransform::Create("Center", &ground.GetTransform());
  card._cardCenter->GetObject().Add<Column>(StackStyle{.spacing = 12, .stretch = true});
  return card;
}

void TournamentScorecardView::SetupRound(const metagame::TournamentRound& round) {
  Localizer::ApplyLocalization(_cardTitle.Get(),
                               metagame::TournamentRoundExtensions::GetRoundName(round.RoundType));
  Localizer::ApplyLocalization(_cardRoundDatesLabel.Get(), "tournaments_round_dates",
                               {MetagameUtil::TournamentDateFormat(round.StartDate, round.EndDate, true)});
}

// Until a bracket is promoted, only the start of its round counts. After that the rank decides:
// with ten places to go on, rank 9 is qualified and rank 14 is not.
TournamentScorecardView::ScoreCardState TournamentScorecardView::GetScoreCardTag(
    const metagame::TournamentBracket& bracket, std::string_view playerId) {
  if (!bracket.Promoted) return bracket.Round.Started() ? ScoreCardState::Notag : ScoreCardState::Soon;
  const int32_t rank = bracket.GetPlayer(playerId).Rank;
  // Nobody advances from the final. The standings of former rounds may not be loaded.
  if (rank == 0 || bracket.Round.RoundType == metagame::TournamentRoundType::Final)
    return ScoreCardState::Notag;
  return bracket.IsQualified(rank) ? ScoreCardState::Qualified : ScoreCardState::Disqualified;
}

void TournamentScorecardView::SetState(ScoreCardState state, bool isActive) {
  struct Tag {
    const char* key;
    const Tone* tone;
  };
  // Indexed by the state's value, so the order has to follow ScoreCardState. The assertion below
  // catches a missing entry, but not two that are swapped.
  static constexpr Tag tags[] = {{"", nullptr},
                                 {"tournaments_qualified", &Tone::Green},
                                 {"tournaments_not_qualified", &Tone::Red},
                                 {"tournaments_soon", &Tone::Silver}};
  static_assert(std::size(tags) == core::MemberCount<ScoreCardState>());
  const Tag& tag = tags[size_t(state)];
  _isActive = isActive;
  _group->alpha = isActive ? 1 : 0.7f;
  _tag->GetObject().SetActive(tag.tone != nullptr);
  if (!tag.tone) return;
  theme::DressPill(*_tag, *tag.tone);
  Localizer::ApplyLocalization(&theme::CaptionOf(*_tag), tag.key);
}

Image& TournamentScorecardView::AddCell(RectTransform& row, const Tone* tone, float alpha) {
  Image& cell = theme::CreatePanel(
      row, {100, 150}, tone ? Surface(tone->Fill(), 18) : Surface(core::Color::White.WithAlpha(alpha), 18));
  cell.takesTouches = false;
  // Cells of a row share its width evenly. Ten at the preferred 100 would take 1090 with their
  // gaps, while a card of 920 has 880 inside its padding; at the least width of 60 they need 690.
  cell.GetRect().SetHints({.least = {60, 150}, .preferred = {100, 150}, .flexible = {1, -1}});
  return cell;
}

// Can be called repeatedly, since the rows are built anew. Scores past maxMatches get no cell, and
// matches without a score get a dash.
void TournamentScorecardView::UpdateRound(const TournamentRoundScoreCard& card, int32_t maxMatches,
                                          int32_t replaced) {
  for (core::Transform& row : _cardCenter->Children()) row.GetObject().DestroyNow();
  constexpr int32_t most = 10;  // cells side by side
  // Two cells more than matches: the captions at the start and the total at the end. Both
  // divisions round up, which keeps the rows nearly even: 5 matches give 7 cells in one row, 10
  // give two rows of 6, and 15 give 17 cells as 9 and 8.
  const int32_t cells = maxMatches + 2, rows = (cells + most - 1) / most, perRow = (cells + rows - 1) / rows;
  const auto played = int32_t(card.Scores.size());
  RectTransform* row = nullptr;
  int32_t count = 0;
  const auto add = [&](const Tone* tone, float alpha, const LocalizedString& top, std::string_view first,
                       std::string_view second) {
    // The counter starts at 0, so the first cell opens a row and the pointer is set before its
    // use.
    if (count++ % perRow == 0) {
      row = &RectTransform::Create("Row", _cardCenter.Get());
      row->GetObject().Add<Row>(StackStyle{.spacing = 10, .stretch = true});
    }
    Image& cell = AddCell(*row, tone, alpha);
    const core::Color ink = tone ? tone->line : core::Color::White;
    Text& head = theme::CreateText(cell, "", theme::Plain(ink, 28));
    head.GetRect().Fill(6, 108, 6, 4);
    Localizer::ApplyLocalization(&head, top);
    Text& own = theme::CreateText(cell, first, theme::Strong(ink, 48));
    own.GetRect().Fill(6, second.empty() ? 8.f : 50.f, 6, 42);
    if (!second.empty())
      theme::CreateText(cell, second, theme::Plain(ink.WithAlpha(0.75f), 34)).GetRect().Fill(6, 8, 6, 102);
    return &own;
  };
  Text* caption = add(nullptr, 0.05f, Localizer::Localize("tournaments_scorecard_match"), "", "");
  theme::Dress(*caption, theme::Plain(theme::Pale, 28));
  Localizer::ApplyLocalization(caption, "tournaments_points");
  for (int32_t i = 0; i < maxMatches; ++i) {
    const LocalizedString number(std::to_string(i + 1));
    const float alpha = i % 2 == 0 ? 0.2f : 0.12f;
    // Gold marks the next match to play, orange the one that another try would replace, and orange
    // wins if both fall on one cell. With 3 results of 5 the fourth cell is gold; once all are
    // played none is, as no index equals the count. An inactive card has no marks.
    const Tone* tone = !_isActive || (i != played && i != replaced) ? nullptr
                       : i == replaced                              ? &Tone::Orange
                                                                    : &Tone::Gold;
    if (i < played)
      add(tone, alpha, number, std::to_string(card.Scores[size_t(i)].PlayerScore),
          std::to_string(card.Scores[size_t(i)].OpponentScore));
    else
      add(tone, alpha, number, "-", "");
  }
  // Capped, so that six results in a round of five would read 5/5. The totals are shown as the
  // card states them, not added up from the cells.
  add(nullptr, 0.3f,
      LocalizedString(std::to_string(std::min(played, maxMatches)) + "/" + std::to_string(maxMatches)),
      std::to_string(card.TotalScore), std::to_string(card.OpponentTotalScore));
}

// All rounds

TournamentScorecardHolderView& TournamentScorecardHolderView::Create() {
  RectTransform& whole = RectTransform::Create("TournamentScorecardHolderView", nullptr);
  whole.Fill();
  auto& view = whole.GetObject().Add<TournamentScorecardHolderView>();
  const theme::ScrollColumn scroll = theme::CreateScrollColumn(whole);
  scroll.content.GetObject().Get<Column>()->SetStyle(
      {.spacing = theme::Gap, .padding = {theme::Margin, 48, theme::Margin, 0}, .stretch = true});
  view._player = &PlayerRowView::Create(scroll.content);
  // The row comes with a button, which is switched off on this page.
  view._player->GetObject().Get<AnimatedButton>()->SetInteractable(false);
  view._cellsHolder = &RectTransform::Create("Cells", &scroll.content);
  view._cellsHolder->GetObject().Add<Column>(StackStyle{.spacing = theme::Gap, .stretch = true});
  RectTransform& below = RectTransform::Create("Below", &whole);
  below.Fill(theme::Margin, theme::Margin, theme::Margin, 0);
  // First among the children, so that the list lies over the teaser.
  below.SetAsFirst();
  view._teaser = &ListTeaserView::Create(below);
  view._scroll = &scroll.view;
  view._notice = &LoadingNotice::Create(whole);
  return view;
}

void TournamentScorecardHolderView::ShowLoading() { _notice->ShowLoading(); }
void TournamentScorecardHolderView::ShowError() {
  _notice->ShowMessage(Localizer::Localize("match_history_profile_fetch_error"));
}

// Adds cards without clearing the holder, so it is meant to run once per view, which the guard in
// Present ensures. Rounds the participant hasn't reached get a card too, tagged as Soon and with a
// dash for each match.
void TournamentScorecardHolderView::Show(const Services& services, const TournamentScoreCard& card,
                                         const metagame::PlayerTournament& tournament,
                                         std::string_view playerId) {
  using State = TournamentScorecardView::ScoreCardState;
  _notice->Hide();
  const auto& brackets = tournament.Brackets;
  const size_t reached = card.Rounds.size();
  for (size_t i = 0; i < tournament.Tournament.Rounds.size(); ++i) {
    const metagame::TournamentRound& round = tournament.Tournament.Rounds[i];
    auto& view = TournamentScorecardView::Create(*_cellsHolder);
    view.SetupRound(round);
    State state = i < reached ? State::Notag : State::Soon;
    // Score card and brackets are matched by index. The brackets are those of this device's
    // player, so there may be fewer of them than rounds in the card.
    if (i < reached && i < brackets.size())
      state = TournamentScorecardView::GetScoreCardTag(*brackets[i], playerId);
    // Another player may be a round ahead of the player of this device, who has no bracket there.
    view.SetState(state, i < reached && i + 1 >= brackets.size());
    view.UpdateRound(i < reached ? card.Rounds[i] : TournamentRoundScoreCard(), round.MaxMatches);
  }
  _teaser->Follow(services, *_scroll, "inbox_teaser");
}

core::Task<TournamentScoreCard> AskForScoreCard(const Services& services,
                                                const metagame::PlayerTournament& tournament,
                                                const std::string& playerId) {
  const metagame::MetagameEventsClient client(services->ClientQueue, services->MetagameClient,
                                              services->Caches->RegionCache);
  return client.GetTournamentScoreCard(playerId, tournament.Id());
}

// Sharing the tournament keeps it alive while the answer is awaited. The entry is a copy, so the
// row keeps the points it was opened with.
TournamentScorecardHolderViewController::TournamentScorecardHolderViewController(
    const Services& services, std::shared_ptr<const metagame::PlayerTournament> tournament,
    metagame::TournamentPlayerEntry player)
    : TabBarItemViewController(TournamentScorecardHolderView::Create()),
      _services(services),
      _tournament(std::move(tournament)),
      _player(std::move(player)) {}

void TournamentScorecardHolderViewController::Present() {
  // Later presentations end here and keep what the page shows, whatever came of the request.
  if (std::exchange(_loaded, true)) return;
  // Filled from the entry, so the row can be read before the answer arrives. Only a gain needs its
  // sign added: 6 becomes +6, while 0 and −4 stay as they are.
  TView().Player().Setup(_services,
                         {.Place = _player.Rank,
                          .Name = _player.Name,
                          .PictureUrl = _player.PictureUrl,
                          .Score = std::to_string(_player.Score),
                          .Change = (_player.Balance > 0 ? "+" : "") + std::to_string(_player.Balance)});
  TView().ShowLoading();
  AskForScoreCard(_services, *_tournament, _player.Id)
      .Then(this, [this](const core::Task<TournamentScoreCard>& card) {
        // A task that has neither failed nor succeeded leaves the notice as it is.
        if (card.HasFailed()) return TView().ShowError();
        if (card.HasSucceeded()) TView().Show(_services, card.Get(), *_tournament, _player.Id);
      });
}

}  // namespace ui
