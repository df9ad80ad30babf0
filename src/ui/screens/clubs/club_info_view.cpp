#include "ui/screens/clubs/club_info_view.h"

#include "engine/core/format.h"
#include "engine/core/time.h"
#include "engine/ui/layout.h"
#include "foundation/time/clock.h"
#include "metagame/model/leagues/league_utils.h"
#include "ui/kit/list_area.h"
#include "ui/kit/loading_notice.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/metagame_util.h"
#include "ui/screens/clubs/club_bar.h"
#include "ui/screens/clubs/club_form.h"
#include "ui/screens/common/list_teaser.h"
#include "ui/screens/common/player_row.h"
#include "ui/screens/ranking/league_head.h"

namespace ui {

using metagame::ClubMember;
using metagame::ClubMemberRole;
using theme::ButtonStyle;

namespace {

constexpr float kPopupHeight = 1850, kEdge = 40;

bool IsFull(const ClubInfoContent& content) { return content.Club.MemberCount >= content.Capacity; }
bool HasEnoughTrophies(const ClubInfoContent& content) {
  return content.Player.Trophies >= content.Club.MinPlayerTrophies;
}
bool IsInvited(const ClubInfoContent& content) { return content.Player.Role == ClubMemberRole::Invited; }

// Returns the text key for why the player can't join; empty if they can, or if they are a member.
std::string_view ReasonToStayOut(const ClubInfoContent& content) {
  const bool wantsIn = content.Permissions.Join;
  if (content.Player.Role == ClubMemberRole::Applicant) return "club_request_pending";
  if (IsFull(content) && (IsInvited(content) || wantsIn)) return "club_is_full";
  if (content.OpensInTour > 0) return "club_opens_in_tour";
  if (!wantsIn) return "";
  if (!content.Club.AllowApplication) return "club_takes_nobody";
  return HasEnoughTrophies(content) ? "" : "club_not_enough_trophies";
}

LocalizedString RoleOf(const ClubMember& member) {
  switch (member.Role) {
    case ClubMemberRole::Owner: return Localizer::Localize("club_role_owner");
    case ClubMemberRole::SubLeader: return Localizer::Localize("club_role_subleader");
    default: return Localizer::Localize("club_role_member");
  }
}

RectTransform& CreateSection(RectTransform& body, const char* name, float height) {
  RectTransform& section = RectTransform::Create(name, &body);
  section.SetHints({.least = {-1, height}, .preferred = {-1, height}});
  return section;
}

}  // namespace

ClubInfoPopupView& ClubInfoPopupView::Create() {
  auto& view = PopupView::Create<ClubInfoPopupView>("ClubInfoPopupView", "", kPopupHeight);
  view._notice = &LoadingNotice::Create(view.Panel(), theme::Ink);
  view._body = &RectTransform::Create("Body", &view.Panel());
  view._body->Fill(kEdge, kEdge, kEdge, kEdge);
  view._body->GetObject().Add<Column>(StackStyle{.spacing = 20, .align = 1, .stretch = true});
  view._bar = &ClubInfoBarView::Create(*view._body);
  view._bar->GetObject().Add<AnimatedButton>().Clicked.Add<&ClubInfoPopupView::LeagueClicked>(&view);
  view._description =
      &theme::CreateText(*view._body, "", theme::Plain(theme::SoftInk, 36).At(Align::Left).Wrapped());
  view._description->GetObject().name = "Description";
  view._description->SetTags(false);
  view.BuildFacts();
  view.BuildStanding();
  view.BuildActions();

  RectTransform& title = CreateSection(*view._body, "MembersTitle", theme::LeastTouch);
  view._membersTitle = &theme::CreateText(title, "", theme::Strong(theme::Ink, 44).At(Align::Left));
  auto& report = theme::CreateIconButton<AnimatedButton>(title, "flag", ButtonStyle::Grey);
  report.GetObject().name = "Report";
  report.Clicked.Add<&ClubInfoPopupView::ReportClicked>(&view);
  theme::Pin(report, {1, 0.5f}, {-48, 4}, {theme::LeastTouch, 84});

  RectTransform& members = RectTransform::Create("Members", view._body.Get());
  members.SetHints({.least = {-1, 300}, .preferred = {-1, 300}, .flexible = {-1, 1}});
  view._list = &CreateList(members, 12);
  view._memberCell = &CreateListCell(*view._list, "Member");
  view._list->SetDelegate(&view);
  view._teaser = &ListTeaserView::Create(members);
  view.ShowLoading();
  return view;
}

void ClubInfoPopupView::BuildFacts() {
  RectTransform& facts = RectTransform::Create("Facts", _body.Get());
  facts.GetObject().Add<Grid>(GridStyle{.columns = 2, .cell = {0, 72}, .spacing = {14, 12}});
  const auto add = [&](const char* name, const char* key) -> Text& {
    Image& fact = theme::CreatePanel(facts, {}, Surface(core::Color::White.WithAlpha(0.85f), 20));
    fact.GetObject().name = name;
    fact.takesTouches = false;
    fact.GetObject().Add<Row>(StackStyle{.spacing = 16, .padding = Padding::Sides(20, 0), .stretch = true});
    CreateLocalizedText(fact, key, theme::Plain(theme::SoftInk, 30).At(Align::Left));
    Text& value = theme::CreateText(fact, "", theme::Strong(theme::Ink, 34).At(Align::Right));
    value.GetObject().name = "Value";
    value.GetRect().SetHints({.flexible = {1, -1}, .shrinksFirst = true});
    return value;
  };
  _type = &add("Type", "club_type_label");
  _code = &add("Code", "club_code_label");
  _language = &add("Language", "club_language_label");
  _leastTrophies = &add("LeastTrophies", "club_min_trophies_label");
  Image& code = *_code->GetTransform().Parent()->GetObject().Get<Image>();
  code.takesTouches = true;
  code.touchMargin = 12;
  code.GetObject().Add<AnimatedButton>().Clicked.Add<&ClubInfoPopupView::CopyCodeClicked>(this);
  theme::CreateIcon(code, "copy", 40).color = theme::SoftInk;
}

void ClubInfoPopupView::BuildStanding() {
  constexpr float height = 156, left = 164, right = 440;
  _standing = &theme::CreatePanel(*_body, {});
  _standing->GetObject().name = "Standing";
  _standing->GetRect().SetHints({.least = {-1, height}, .preferred = {-1, height}});
  _standing->GetObject().Add<AnimatedButton>().Clicked.Add<&ClubInfoPopupView::LeagueClicked>(this);
  _leagueIcon = &theme::Pin(theme::CreateIcon(*_standing, ""), {0, 0.5f}, {84, 0}, {132, 132});
  _league = &theme::CreateText(*_standing, "");
  _league->GetRect().Fill(left, 74, right, 14);
  _ranking = &theme::CreateText(*_standing, "");
  _seeMore =
      &CreateLocalizedText(*_standing, "tap_to_see_more", theme::Caption(theme::Tone::Blue, 34).Capitals());
  for (const auto& line : {_ranking, _seeMore}) line->GetRect().Fill(left, 20, right, 84);

  const auto fact = [&](const char* name, const char* icon, float y) {
    Image& label = theme::CreateLabel(*_standing, icon, "");
    label.GetObject().name = name;
    theme::Dress(theme::CaptionOf(label), theme::Strong(core::Color::White, 32));
    theme::Pin(label, {1, 0.5f}, {-280, y}, {300, 58});
    return &theme::CaptionOf(label);
  };
  _earnings = fact("Earnings", "PointsClubIcon", 34);
  _clock = fact("Clock", "clock", -34);
  _leaguePoints = &theme::CreateIconButton<AnimatedButton>(*_standing, "info");
  _leaguePoints->GetObject().name = "LeaguePoints";
  _leaguePoints->Clicked.Add<&ClubInfoPopupView::LeaguePointsClicked>(this);
  theme::Pin(*_leaguePoints, {1, 0.5f}, {-66, 4}, {theme::LeastTouch, theme::LeastTouch});
}

void ClubInfoPopupView::BuildActions() {
  using Content = ClubInfoContent;
  RectTransform& row = CreateSection(*_body, "Actions", 110);
  row.GetObject().Add<Row>(StackStyle{.spacing = 16, .padding = {.bottom = 10}, .stretch = true});
  const auto add = [&](const char* name, const char* key, core::Event<>& clicked, const ButtonStyle& style,
                       bool (*isShown)(const Content&)) -> AnimatedButton& {
    AnimatedButton& button = CreateTextButton(row, name, key, style);
    theme::Dress(theme::CaptionOf(button), theme::Caption(style, 42));
    theme::CaptionOf(button).GetRect().Fill(12, 6, 12, 6);
    theme::RectOf(button).SetHints({.least = {120, 100}, .preferred = {120, 100}, .flexible = {1, -1}});
    button.Own(button.Clicked.Add([&clicked] { clicked(); }));
    _actions.push_back({&button.GetObject(), isShown});
    return button;
  };
  add("Join", "club_join", JoinClicked, ButtonStyle::Green,
      [](const Content& c) { return c.Permissions.Join && ReasonToStayOut(c).empty(); });
  add("Decline", "social_friend_match_refuse", DeclineClicked, ButtonStyle::Red,
      [](const Content& c) { return IsInvited(c) && ReasonToStayOut(c).empty(); });
  add("Accept", "social_friend_match_accept", AcceptClicked, ButtonStyle::Green,
      [](const Content& c) { return IsInvited(c) && ReasonToStayOut(c).empty(); });
  AnimatedButton& applications =
      add("Applications", "", ApplicationsClicked, ButtonStyle::Orange,
          [](const Content& c) { return c.Permissions.Approve && !c.Club.Applications.empty(); });
  theme::RectOf(applications).SetHints({.least = {220, 100}, .preferred = {220, 100}, .flexible = {1, -1}});
  _applications = &theme::CaptionOf(applications);
  add("Invite", "social_friends_invite", InviteClicked, ButtonStyle::Green, [](const Content& c) {
    return c.CanShareInvite && metagame::ClubMemberRoleExtensions::IsClubMember(c.Player.Role);
  });
  add("Edit", "club_edit", EditClicked, ButtonStyle::Blue,
      [](const Content& c) { return c.Permissions.EditInfo; });
  add("Leave", "club_leave", LeaveClicked, ButtonStyle::Red,
      [](const Content& c) { return c.Permissions.Leave; });

  Image& state = theme::CreatePanel(row, {}, Surface(theme::Night.WithAlpha(0.1f), 28));
  state.GetObject().name = "State";
  state.takesTouches = false;
  state.GetRect().SetHints({.preferred = {120, 100}, .flexible = {1, -1}});
  _state = &theme::CreateText(state, "", theme::Strong(theme::SoftInk, 42));
  _state->GetRect().Fill(24, 0, 24, 0);
  _actions.push_back({&state.GetObject(), [](const Content& c) { return !ReasonToStayOut(c).empty(); }});
}

void ClubInfoPopupView::ShowLoading() {
  _body->GetObject().SetActive(false);
  _notice->ShowLoading();
}

void ClubInfoPopupView::Setup(const Services& services, ClubInfoContent content) {
  _services = services;
  _content = std::move(content);
  metagame::Club& club = _content.Club;
  std::ranges::stable_sort(club.Members, std::ranges::greater(), &ClubMember::Trophies);
  _notice->Hide();
  _body->GetObject().SetActive(true);
  if (!_shownSince) _shownSince = core::Time::Now();

  _bar->Setup(club, _content.Capacity);
  _description->GetObject().SetActive(!club.Description.empty());
  _description->SetText(club.Description);
  Localizer::ApplyLocalization(_type.Get(),
                               ClubTypeView::GetShortLocalizationKey(ClubTypeView::ApplicationType(club)));
  _code->SetText(club.Code());
  _language->SetText(LanguageInfo::FromId(club.Language).DisplayName);
  if (club.MinPlayerTrophies > 0)
    _leastTrophies->SetText(std::to_string(club.MinPlayerTrophies));
  else
    Localizer::ApplyLocalization(_leastTrophies.Get(), "club_min_trophies_any");
  ShowStanding();
  ShowActions();
  Localizer::ApplyLocalization(_membersTitle.Get(), "club_members", {club.Members.size(), _content.Capacity});
  _list->ReloadInPlace();
  _teaser->Follow(_services, *_list, "club_members_teaser");
}

void ClubInfoPopupView::ShowStanding() {
  const auto& standing = _content.Standing;
  const theme::Tone tone = LeagueTone(standing.Division);
  _standing->surface = Surface(tone.Fill(), 32).Border(4).Gloss(0.18f);
  _leagueIcon->sprite = Sprites::Find(metagame::LeagueUtils::GetLeague(standing.Division).SpriteName);
  theme::Dress(*_league, theme::Caption(tone, 50).At(Align::Left));
  for (const auto& line : {_ranking, _seeMore}) theme::Dress(*line, theme::Caption(tone, 34).At(Align::Left));
  Localizer::ApplyLocalization(_league.Get(), standing.DivisionNameKey);
  Localizer::ApplyLocalization(_ranking.Get(), standing.Ranking);
  _earnings->SetText(standing.Earnings);
  _earnings->GetTransform().Parent()->Children()[0].GetObject().SetActive(standing.EarningsAreLeaguePoints);
  _leaguePoints->GetObject().SetActive(standing.ShowsLeaguePointsButton);
}

void ClubInfoPopupView::ShowActions() {
  for (const Action& action : _actions) action.Button->SetActive(action.IsShown(_content));
  Localizer::ApplyLocalization(_applications.Get(), "club_manage_applications",
                               {_content.Club.Applications.size()});
  if (const std::string_view reason = ReasonToStayOut(_content); !reason.empty())
    Localizer::ApplyLocalization(
        _state.Get(), reason,
        {_content.OpensInTour > 0 ? _content.OpensInTour : _content.Club.MinPlayerTrophies});
}

void ClubInfoPopupView::SetClock(const LocalizedString& text, bool hasIcon) {
  Localizer::ApplyLocalization(_clock.Get(), text);
  _clock->GetTransform().Parent()->Children()[0].GetObject().SetActive(hasIcon);
}

// The ranking and the hint that there is more to see take turns. The ranking begins.
void ClubInfoPopupView::Update() {
  constexpr double rest = 3, fade = 0.5;
  Updated();
  const double now = core::Time::Now(), time = std::fmod(now - _shownSince.value_or(now), 2 * (rest + fade));
  const double there = std::clamp((time - rest) / fade, 0.0, 1.0),
               back = std::clamp((time - 2 * rest - fade) / fade, 0.0, 1.0);
  const float hint = _content.Standing.HasMore ? float(there - back) : 0.f;
  _ranking->color = core::Color::White.WithAlpha(1 - hint);
  _seeMore->color = core::Color::White.WithAlpha(hint);
}

// Members

float ClubInfoPopupView::GetCellViewSize(RecyclingList&, int) { return PlayerRowView::Height; }

ListCell* ClubInfoPopupView::GetCellView(RecyclingList& list, int index, int) {
  ListCell& cell = list.Take(*_memberCell);
  auto& row = WidgetOn<PlayerRowView>(cell);
  if (!row.Clicked.HasHandlers()) {
    theme::RectOf(row).Fill();
    theme::CreateIcon(row.Buttons(), "blocked", 60).GetObject().name = "Muted";
    row.Own(row.Clicked.Add([this, &cell] { OnMember(cell.DataIndex(), cell.GetTransform()); }));
  }
  const ClubMember& member = _content.Club.Members[size_t(index)];
  const bool isMuted = _content.MutedPlayers.contains(member.Id);
  const bool isPlayer = member.Id == _content.Player.Id;
  const int64_t away = std::max<int64_t>(0, _services->Clock->Now() - member.LastLogin.ToUtc().UnixSeconds());
  row.Buttons().GetObject().SetActive(isMuted);
  row.Setup(_services,
            {.Place = index + 1,
             .Name = member.Name,
             .PictureUrl = member.ProfileImageUrl,
             .Details = isPlayer ? RoleOf(member)
                                 : Localizer::Localize(
                                       "club_member_details",
                                       {RoleOf(member), MetagameUtil::PrettyStringFromSeconds(away)}),
             .Score = core::FormatNumber(member.Trophies, "N0"),
             .Room = isMuted ? 70.f : 0.f,
             .IsPlayer = isPlayer});
  return &cell;
}

void ClubInfoPopupView::OnMember(int index, const core::Transform& place) {
  const ClubMember member = _content.Club.Members.at(size_t(index));
  MemberClicked(member, place);
}

}  // namespace ui
