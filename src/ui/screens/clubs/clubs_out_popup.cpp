#include "ui/screens/clubs/clubs_out_popup.h"

namespace ui {

ClubsOutPopupView& ClubsOutPopupView::Create() {
  auto& view = PopupView::Create<ClubsOutPopupView>("ClubsOutPopupView", "clubs_out_title");
  view._banner = &ClubCreateBanner::Create(view.Panel(), "clubs_out_banner");
  view.AddText("clubs_out_description");
  view.AddButton("GoToClubs", "clubs_out_button", view.GoToClubsClicked, theme::ButtonStyle::Green);
  view.CloseOnBackgroundTouch();
  return view;
}

ClubsOutPopupViewController::ClubsOutPopupViewController(const Services& services)
    : PopupViewController(ClubsOutPopupView::Create()) {
  TView().Banner().Setup(services);
  TView().GoToClubsClicked.Add<&ClubsOutPopupViewController::OnGoToClubs>(this);
}

std::shared_ptr<ClubsOutPopupViewController> CreateClubsOutPopupViewController(const Services& services) {
  return core::Make<ClubsOutPopupViewController>(services);
}

void ClubsOutPopupViewController::OnGoToClubs() {
  Close([self = core::Ref<ClubsOutPopupViewController>(this)] {
    if (self) self->GoToClubs();
  });
}

}  // namespace ui
