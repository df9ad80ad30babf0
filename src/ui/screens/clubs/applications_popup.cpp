#include "ui/screens/clubs/applications_popup.h"

#include "analytics/rudara_analytics.h"
#include "engine/core/format.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/clubs/metagame_club_client.h"
#include "metagame/model/clubs/metagame_clubs_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/session_clients.h"
#include "net/metagame/failure.h"
#include "ui/kit/list_area.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/common/list_teaser.h"
#include "ui/screens/common/player_row.h"

namespace ui {

using metagame::ClubApplication;
using theme::ButtonStyle;

// An applicant with two buttons, and their message below.
class ClubApplicationCellView : public core::Behaviour {
 public:
  static constexpr float MessageHeight = 108;

  core::Event<> ConfirmClicked, CancelClicked;

  static ClubApplicationCellView& Create(theme::Parent parent) {
    RectTransform& rect = RectTransform::Create("ClubApplicationCell", &parent.transform);
    rect.Fill();
    auto& cell = rect.GetObject().Add<ClubApplicationCellView>();
    Image& quote = theme::CreatePanel(rect, {}, Surface(core::Color::White.WithAlpha(0.7f)).Round(0, 24));
    quote.GetRect().Fill(30, 0, 30, PlayerRowView::Height - 8);
    quote.takesTouches = false;
    cell._message = &theme::CreateText(quote, "", theme::Plain(theme::SoftInk, 34).At(Align::Left).Wrapped());
    cell._message->SetTags(false);
    cell._message->GetRect().Fill(30, 8, 30, 12);
    cell._player = &PlayerRowView::Create(rect);
    cell._player->GetTransform().SetAsLast();
    cell._player->GetObject().Get<AnimatedButton>()->SetInteractable(false);
    cell._player->SetButtonsApart();
    theme::RectOf(*cell._player).SetAnchors({0, 1}, {1, 1});
    theme::RectOf(*cell._player).SetOffsets({0, -PlayerRowView::Height}, {0, 0});
    const auto add = [&](const char* name, const char* icon, const ButtonStyle& style,
                         const core::Event<>& clicked) {
      auto& button = theme::CreateIconButton<AnimatedButton>(cell._player->Buttons(), icon, style);
      button.GetObject().name = name;
      theme::RectOf(button).SetSize({112, 80});
      button.Own(button.Clicked.Add([&clicked] { clicked(); }));
    };
    add("Refuse", "cross", ButtonStyle::Red, cell.CancelClicked);
    add("Accept", "check", ButtonStyle::Green, cell.ConfirmClicked);
    return cell;
  }

  void Setup(const Services& services, const ClubApplication& application) {
    _player->Setup(services, {.Name = application.ApplicantName,
                              .PictureUrl = application.ApplicantImageUrl,
                              .Score = core::FormatNumber(application.ApplicantTrophies, "N0"),
                              .Room = 278});
    _message->GetTransform().Parent()->GetObject().SetActive(!application.Message.empty());
    _message->SetText(application.Message);
  }

 private:
  core::Ref<PlayerRowView> _player;
  core::Ref<Text> _message;
};

ClubApplicationsPopupView& ClubApplicationsPopupView::Create() {
  constexpr float margin = 40;
  auto& view = PopupView::Create<ClubApplicationsPopupView>("ClubApplicationsPopupView",
                                                            "social_friends_requests", 1500);
  RectTransform& room = RectTransform::Create("Applications", &view.Panel());
  room.Fill(margin, margin, margin, HeaderHeight + margin);
  view._list = &CreateList(room);
  view._list->SetDelegate(&view);
  view._teaser = &ListTeaserView::Create(room);
  view._applicationCell = &CreateListCell(*view._list, "Application");
  view.CloseOnBackgroundTouch();
  return view;
}

void ClubApplicationsPopupView::Setup(const Services& services, std::vector<ClubApplication> applications) {
  _services = services;
  _applications = std::move(applications);
  _teaser->Follow(services, *_list,
                  _applications.empty() ? "club_applications_none" : "club_applications_teaser");
  SetTitle(Localizer::Localize("club_applications", {_applications.size()}));
  _list->ReloadInPlace();
}

float ClubApplicationsPopupView::GetCellViewSize(RecyclingList&, int index) {
  const bool hasMessage = !_applications[size_t(index)].Message.empty();
  return PlayerRowView::Height + (hasMessage ? ClubApplicationCellView::MessageHeight : 0);
}

ListCell* ClubApplicationsPopupView::GetCellView(RecyclingList& list, int index, int) {
  ListCell& cell = list.Take(*_applicationCell);
  auto& view = WidgetOn<ClubApplicationCellView>(cell);
  if (!view.ConfirmClicked.HasHandlers()) {
    view.Own(view.ConfirmClicked.Add([this, &cell] { Answer(cell.DataIndex(), ConfirmClicked); }));
    view.Own(view.CancelClicked.Add([this, &cell] { Answer(cell.DataIndex(), CancelClicked); }));
  }
  view.Setup(_services, _applications[size_t(index)]);
  return &cell;
}

// Removes the applicant at once, so that the next one moves up.
void ClubApplicationsPopupView::Answer(int index, const core::Event<const ClubApplication&>& answer) {
  if (!_taps.Count()) return;
  std::vector<ClubApplication> rest = _applications;
  const ClubApplication application = rest.at(size_t(index));
  rest.erase(rest.begin() + index);
  Setup(_services, std::move(rest));
  answer(application);
}

ClubApplicationsPopupViewController::ClubApplicationsPopupViewController(const Services& services)
    : PopupViewController(ClubApplicationsPopupView::Create()), _services(services) {
  TView().ConfirmClicked.Add<&ClubApplicationsPopupViewController::ConfirmApplication>(this);
  TView().CancelClicked.Add<&ClubApplicationsPopupViewController::CancelApplication>(this);
  ShowApplications();
}

void ClubApplicationsPopupViewController::ShowApplications() {
  std::vector<Application> applications;
  if (const metagame::Club* const club = _services->Caches->ClubCache->Club())
    for (const auto& [id, application] : club->Applications) applications.push_back(application);
  TView().Setup(_services, std::move(applications));
}

std::shared_ptr<ClubApplicationsPopupViewController> CreateClubApplicationsPopupViewController(
    const Services& services) {
  return core::Make<ClubApplicationsPopupViewController>(services);
}

// While the club is full, the applicant stays in the list.
void ClubApplicationsPopupViewController::ConfirmApplication(const Application& application) {
  const metagame::ClubSummary* const club = _services->Caches->ClubCache->ClubSummary();
  if (!club || club->MemberCount < _services->Configs->ClubsConfig->Capacity)
    return Approve(application.ApplicantId).Forget();
  ShowToast(_services, "club_is_full");
  ShowApplications();
}

core::Task<> ClubApplicationsPopupViewController::Approve(std::string applicantId) {
  const Services services = _services;
  const std::string clubId = services->Caches->ClubCache->ClubId();
  const core::Task<> approving = services->Clients->Club->ApproveApplication(std::move(applicantId));
  co_await approving.Ended();
  if (approving.HasSucceeded()) {
    services->Analytics->ClubApplicationAccepted(clubId);
    services->Clients->Club->GetClub(clubId).Forget();  // reloads the club, in case no chat message does
    co_return;
  }
  const std::string_view key = metagame::ClubsErrorCodeParser::CodeToLocalizationKey(
      net::CodeOf(approving), {.InvalidText = "already_in_club",
                               .NameTaken = "club_name_taken",
                               .ClubNotFound = "club_not_found",
                               .Conflict = "generic_request_error",
                               .Default = "generic_request_error"});
  ShowToast(services, key);
}

void ClubApplicationsPopupViewController::CancelApplication(const Application& application) {
  _services->Clients->Club->DenyApplication(application.ApplicantId).Forget();
  _services->Analytics->ClubApplicationDenied(_services->Caches->ClubCache->ClubId());
}

}  // namespace ui
