/*
 * Builds two popups about the clubs' contest: an announcement with a banner and an action button,
 * and a notice with the name and badge of the club that won. Create puts a view's widgets together
 * and ties its button to an event. The announcement's controller then sets up the banner and
 * listens for the action, which it remembers for whoever opened the popup.
 */
#include "ui/screens/clubcontest/announcements.h"

#include "metagame/clubs/club_slam.h"
#include "ui/kit/club_badge_view.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localization/name_in_sentence.h"
#include "ui/screens/clubs/club_banner.h"

namespace ui {

ClubSlamAnnouncementPopupView& ClubSlamAnnouncementPopupView::Create(const ClubAnnouncement& texts) {
  auto& view =
      PopupView::Create<ClubSlamAnnouncementPopupView>("ClubSlamAnnouncementPopupView", texts.TitleKey);
  view._banner = &ClubCreateBanner::Create(view.Panel(), "club_contest_banner");
  view.AddText(texts.ContentKey);
  // Tied to ActionClicked instead of CloseClicked, so that the controller can tell the action from
  // a mere closing.
  view.AddButton("Action", texts.ButtonKey, view.ActionClicked, theme::ButtonStyle::Green);
  return view;
}

ClubSlamAnnouncementPopupViewController::ClubSlamAnnouncementPopupViewController(
    const Services& services, const ClubAnnouncement& texts)
    : PopupViewController(ClubSlamAnnouncementPopupView::Create(texts)) {
  TView().Banner().Setup(services);
  TView().ActionClicked.Add<&ClubSlamAnnouncementPopupViewController::OnAction>(this);
}

void ClubSlamAnnouncementPopupViewController::OnAction() {
  // Set before Close(), so that code that runs during the closing already gets the right answer
  // from HasAccepted().
  _hasAccepted = true;
  Close();
}

ClubSlamTopClubPopupView& ClubSlamTopClubPopupView::Create(const metagame::ClubSlamTopClub& club) {
  auto& view =
      PopupView::Create<ClubSlamTopClubPopupView>("ClubSlamTopClubPopupView", "club_slam_top_club_title");
  Image& stage = theme::CreateStage(view.Panel(), {873, 420}, theme::DarkPanel);
  Image& badge = theme::Place(theme::CreateIcon(stage, ""), {0, 0}, {340, 340});
  badge.GetObject().name = "Badge";
  badge.sprite = ClubBadgeAndNameView::FindSprite(club.ClubBadge);
  Localizer::ApplyLocalization(&view.AddText(""), "club_slam_top_club_popup_text",
                               {NameInSentence(club.ClubName)});
  view.AddButton("Continue", "popup_button_ok", view.CloseClicked, theme::ButtonStyle::Green);
  return view;
}

}  // namespace ui
