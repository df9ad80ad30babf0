/*
 * Shows the applications to the player's club as rows of a recycling list, where the player can
 * accept or turn down an applicant. The view keeps its own vector of applications, serves it as
 * the list's delegate and reports answers through two events. The controller has one handler for
 * confirming and one for cancelling.
 */
#pragma once

#include "engine/core/task.h"
#include "engine/ui/recycling_list.h"
#include "metagame/model/clubs/club.h"
#include "ui/framework/client_services.h"
#include "ui/kit/double_tap_guard.h"
#include "ui/kit/popup/popup.h"

namespace ui {

class ListTeaserView;

// Who wants to join the player's club, and what they say.
class ClubApplicationsPopupView : public PopupView, public ListDelegate {
 public:
  static ClubApplicationsPopupView& Create();

  core::Event<const metagame::ClubApplication&> ConfirmClicked, CancelClicked;

  void Setup(const Services& services, std::vector<metagame::ClubApplication> applications);

  // The row count comes from _applications, so a row's index is also its place in that vector.
  int GetNumberOfCells(RecyclingList&) override { return int(_applications.size()); }
  float GetCellViewSize(RecyclingList&, int index) override;
  ListCell* GetCellView(RecyclingList& list, int index, int) override;

 private:
  void Answer(int index, const core::Event<const metagame::ClubApplication&>& answer);

  Services _services;
  std::vector<metagame::ClubApplication> _applications;
  core::Ref<RecyclingList> _list;
  core::Ref<ListTeaserView> _teaser;
  core::Ref<ListCell> _applicationCell;  // copied for each row
  DoubleTapGuard _taps;
};

class ClubApplicationsPopupViewController final : public PopupViewController<ClubApplicationsPopupView> {
 public:
  explicit ClubApplicationsPopupViewController(const Services& services);

 private:
  using Application = metagame::ClubApplication;
  void ShowApplications();
  void ConfirmApplication(const Application& application);
  // Takes the id by value, because a coroutine that suspends can outlive the string its caller
  // passed.
  core::Task<> Approve(std::string applicantId);
  void CancelApplication(const Application& application);

  const Services _services;
};

std::shared_ptr<ClubApplicationsPopupViewController> CreateClubApplicationsPopupViewController(
    const Services& services);

}  // namespace ui
