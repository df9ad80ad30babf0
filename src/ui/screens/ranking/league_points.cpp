/*
 * Builds a popup that explains the points of the individual or the club league and lists what each
 * kind of match gives. The view starts with a loading notice. Once presented, the controller asks
 * the client that belongs to the league type for the tables, and the answer either fills the list
 * or turns the notice into an error message.
 */
#include "ui/screens/ranking/league_points.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/format.h"
#include "engine/ui/layout.h"
#include "metagame/clubs/metagame_club_league_client.h"
#include "metagame/session_clients.h"
#include "metagame/social/metagame_leagues_client.h"
#include "ui/kit/loading_notice.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/feature_clients.h"
#include "ui/support/customer_support.h"

namespace ui {

namespace {

// Title, Subtitle and Description are localization keys. Icon is a sprite name, used for the
// picture in the head and inside the text of each number.
struct Look {
  std::string_view Title, Subtitle, Description, Icon;
};
const Look& LookOf(LeaguePointsType type) {
  // The order has to follow LeaguePointsType, whose value is the index. The assertion below
  // notices a missing or surplus entry, but not two that are swapped.
  static constexpr Look looks[] = {
      {"league_points_individual_popup_title", "league_points_individual_points",
       "league_points_individual_desc", "PointsIndividualIcon"},
      {"club_league", "league_points_club_points", "league_points_club_desc", "PointsClubIcon"}};
  static_assert(std::size(looks) == core::MemberCount<LeaguePointsType>());
  return looks[size_t(type)];
}

constexpr float kPopupHeight = 1640, kNumberWidth = 190;

// Adds a number to a row. Column 0 is at the right end.
Text& AddNumber(theme::Parent row, int column, const theme::Lettering& lettering) {
  Text& number = theme::CreateText(row, "", lettering);
  // Anchored to the row's right edge over its full height. Column 0 reaches from 214 to 24 units
  // left of that edge, column 1 from 404 to 214.
  number.GetRect().SetAnchors({1, 0}, {1, 1});
  number.GetRect().SetOffsets({-24 - float(column + 1) * kNumberWidth, 0},
                              {-24 - float(column) * kNumberWidth, 0});
  return number;
}

}  // namespace

LeaguePointsInfoPopupView& LeaguePointsInfoPopupView::Create(LeaguePointsType type, bool hasFaq) {
  const Look& look = LookOf(type);
  auto& view =
      PopupView::Create<LeaguePointsInfoPopupView>("LeaguePointsInfoPopupView", look.Title, kPopupHeight);
  view._type = type;
  RectTransform& column = RectTransform::Create("Column", &view.Panel());
  column.Fill(44, 44, 44, HeaderHeight + 30);
  column.GetObject().Add<Column>(StackStyle{.spacing = 24, .align = 0, .stretch = true});

  RectTransform& head = RectTransform::Create("Head", &column);
  head.SetSize({900, 150});
  theme::Pin(theme::CreateIcon(head, look.Icon), {0, 0.5f}, {75, 0}, {140, 140});
  CreateLocalizedText(head, look.Subtitle, theme::Strong(theme::Ink, 48).At(Align::Left))
      .GetRect()
      .Fill(170, 92, 0, 0);
  CreateLocalizedText(head, look.Description, theme::Plain(theme::SoftInk, 36).At(Align::Left).Wrapped())
      .GetRect()
      .Fill(170, 0, 0, 58);

  RectTransform& room = RectTransform::Create("Room", &column);
  // Lets the list take the height that the head and the button leave in the column.
  room.SetHints({.flexible = {-1, 1}});
  view._regions = &theme::CreateScrollColumn(room).content;
  // Shares the room with the list, which stays empty until the tables arrive.
  view._notice = &LoadingNotice::Create(room, theme::SoftInk);
  view._notice->ShowLoading();
  if (hasFaq) {
    AnimatedButton& faq = CreateTextButton(column, "Faq", "league_points_faq_button");
    theme::RectOf(faq).SetSize({640, theme::ButtonHeight});
    // The handler keeps a reference to the view, so it must not outlive it.
    view.Own(faq.Clicked.Add([&view] { view.FaqClicked(); }));
  }
  return view;
}

// Adds to the list without clearing it, so a second call would show the regions twice.
void LeaguePointsInfoPopupView::SetupInfoPopup(const metagame::LeaguePointsTables& tables) {
  _notice->Hide();
  AddRegion(
      tables.TourMatchesUseLeaguePointsByCharacterTrophies ? "champion_trophies" : "league_points_info_tour",
      tables.TourMatchInfo, false);
  AddRegion("league_points_info_tournament", tables.TournamentMatchInfo, false);
  // The club slam is listed for the individual league alone, and is the one region here with
  // points for losers.
  if (_type == LeaguePointsType::IndividualLeague)
    AddRegion("league_points_info_club_slam", tables.ClubSlamMatchInfo, true);
}

void LeaguePointsInfoPopupView::ShowError() {
  _notice->ShowMessage(Localizer::Localize("popup_ranking_error_description"));
}

void LeaguePointsInfoPopupView::AddRegion(std::string_view titleKey,
                                          std::span<const metagame::LeaguePointsMatchPointsInfo> matches,
                                          bool hasLoserCategory) {
  // A kind of match without entries gets no heading either.
  if (matches.empty()) return;
  const auto addRow = [&](const Surface& surface, float height) -> Image& {
    Image& row = theme::CreatePanel(*_regions, {900, height}, surface);
    row.takesTouches = false;
    return row;
  };
  // The space kept free for numbers at the right: 230 with one column, 420 with two. The numbers
  // begin at 214 and 404, which leaves 16 between them and the name.
  const float nameEnd = 40 + kNumberWidth * (hasLoserCategory ? 2 : 1);
  Image& heading = addRow(Surface(theme::Tone::Blue.Fill(), 24), 84);
  CreateLocalizedText(heading, titleKey, theme::Strong(core::Color::White, 40).At(Align::Left))
      .GetRect()
      .Fill(28, 0, nameEnd, 0);
  const auto addColumn = [&](int column, std::string_view key) {
    Localizer::ApplyLocalization(&AddNumber(heading, column, theme::Strong(core::Color::White, 34)), key);
  };
  // Winners move to column 1 when there are losers, who then take column 0 at the right end. The
  // rows below make the same choice, so the numbers stay under their headings.
  addColumn(hasLoserCategory ? 1 : 0, "league_points_info_winner");
  if (hasLoserCategory) addColumn(0, "league_points_info_loser");

  const std::string icon = "<sprite name=\"" + std::string(LookOf(_type).Icon) + "\"> ";
  for (const metagame::LeaguePointsMatchPointsInfo& match : matches) {
    Image& row = addRow(theme::Row, 84);
    Text& name = theme::CreateText(row, "", theme::Strong(theme::Ink, 40).At(Align::Left));
    name.GetRect().Fill(28, 0, nameEnd, 0);
    const std::vector<core::Token> tokens(match.ExtraParams.begin(), match.ExtraParams.end());
    Localizer::ApplyLocalization(&name, Localizer::Localize(match.Key, tokens));
    const theme::Lettering lettering = theme::Strong(theme::Ink, 44);
    AddNumber(row, hasLoserCategory ? 1 : 0, lettering)
        .SetText(icon + core::FormatNumber(match.WinnerPoints, "N0"));
    if (hasLoserCategory) AddNumber(row, 0, lettering).SetText(icon + std::to_string(match.LoserPoints));
  }
}

// Serves both the choice to show the button and the opening of the section. An empty id means a
// popup without the button.
static const std::string& FaqSectionId(const Services& services) {
  return services->Configuration->RemoteConfiguration().LeaguePointsConfiguration.FaqSectionId;
}

// The base class is built before the members, so the view is created from the parameters and not
// from _services and _type, which are not set yet.
LeaguePointsInfoPopupViewController::LeaguePointsInfoPopupViewController(const Services& services,
                                                                         LeaguePointsType type)
    : PopupViewController(LeaguePointsInfoPopupView::Create(type, !FaqSectionId(services).empty())),
      _services(services),
      _type(type) {
  TView().FaqClicked.Add<&LeaguePointsInfoPopupViewController::OpenFaq>(this);
}

core::Task<metagame::LeaguePointsTables> LeaguePointsInfoPopupViewController::GetMatchInfo() const {
  // Club league tables come from the shared club client, those of the individual league from a
  // leagues client made for this request.
  if (_type == LeaguePointsType::ClubLeague) return _services->Clients->ClubLeague->GetMatchInfo();
  return CreateLeaguesClient(_services)->GetMatchInfo();
}

void LeaguePointsInfoPopupViewController::Present() {
  PopupViewController::Present();
  GetMatchInfo().Then(this, [this](const core::Task<metagame::LeaguePointsTables>& asked) {
    // A cancelled request leaves the popup as it is. Failure is checked before Get, which is
    // called only for a task that has succeeded.
    if (asked.IsCancelled()) return;
    asked.HasFailed() ? TView().ShowError() : TView().SetupInfoPopup(asked.Get());
  });
}

// Reached only through the FAQ button, which exists only if the section id was not empty when the
// popup was made.
void LeaguePointsInfoPopupViewController::OpenFaq() {
  support::DefaultCustomerSupport::ShowHelpCenterSection(FaqSectionId(_services));
}

std::shared_ptr<LeaguePointsInfoPopupViewController> CreateLeaguePointsInfoPopupViewController(
    const Services& services, LeaguePointsType type) {
  return core::Make<LeaguePointsInfoPopupViewController>(services, type);
}

}  // namespace ui
