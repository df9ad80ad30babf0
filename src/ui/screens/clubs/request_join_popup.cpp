/*
 * Builds and runs the popup in which a player writes a message to a club before joining it. The
 * controller's constructor creates the view, fills it with the club and the limits from the clubs
 * config, and subscribes to its two events. The view's Update raises Updated, on which the
 * controller looks up the player's reward eligibility again. A click on the button makes the
 * controller read the message, close the popup and pass the message on through Confirmed.
 */
#include "ui/screens/clubs/request_join_popup.h"

#include "engine/core/text.h"
#include "engine/core/utf8.h"
#include "engine/ui/input_field.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/clubs/metagame_club_cache.h"
#include "metagame/model/clubs/metagame_clubs_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/clubs/club_bar.h"

namespace ui {

ClubRequestJoinPopupView& ClubRequestJoinPopupView::Create() {
  auto& view = PopupView::Create<ClubRequestJoinPopupView>("ClubRequestJoinPopupView", "club_join_title");
  view._clubInfo = &ClubInfoBarView::Create(view.Panel());
  view._inputField = &CreateTextField(view.Panel(), "Message", "club_join_message");
  theme::RectOf(*view._inputField).SetHints({.preferred = {-1, 110}, .flexible = {1, -1}});
  view._inputField->Changed.Add<&ClubRequestJoinPopupView::InputFieldTextChanged>(&view);
  view._charactersLeft = &view.AddText("");
  view._joinInfo = &view.AddText("club_league_ineligible_for_prize");
  view.AddButton("Confirm", "club_join", view.ConfirmClicked, theme::ButtonStyle::Green);
  return view;
}

void ClubRequestJoinPopupView::Setup(const metagame::Club& club, int32_t memberCapacity,
                                     int32_t charactersLimit) {
  _clubInfo->Setup(club, memberCapacity);
  _charactersLimit = charactersLimit;
  _inputField->limit = size_t(charactersLimit);
  // A club that approves by itself gets neither field nor counter.
  _inputField->GetObject().SetActive(!club.AutoApprove);
  _charactersLeft->GetObject().SetActive(!club.AutoApprove);
  // Writes the counter once by hand, as nobody has typed yet. It needs _charactersLimit, so it
  // comes after that is set.
  InputFieldTextChanged(_inputField->Value());
}

std::string ClubRequestJoinPopupView::Message() const {
  return std::string(core::Trim(_inputField->Value()));
}

void ClubRequestJoinPopupView::InputFieldTextChanged(const std::string& text) {
  // Counts UTF-16 units, not visible characters: with a limit of 100, "hi" and one emoji outside
  // the basic plane take 2 + 2 units and leave 96. The text is not trimmed here, so spaces that
  // Message() drops still count.
  Localizer::ApplyLocalization(_charactersLeft.Get(), "input_characters_left",
                               {_charactersLimit - int32_t(core::utf8::Utf16Length(text))});
}

void ClubRequestJoinPopupView::SetActiveIneligibilityRewardInfo(bool active) {
  _joinInfo->GetObject().SetActive(active);
}

void ClubRequestJoinPopupView::Update() {
  StayAboveKeyboard();
  Updated();
}

ClubRequestJoinPopupViewController::ClubRequestJoinPopupViewController(const Services& services,
                                                                       const metagame::Club& club)
    : PopupViewController(ClubRequestJoinPopupView::Create()), _services(services) {
  const metagame::MetagameClubsConfig& rules = *services->Configs->ClubsConfig;
  TView().Setup(club, rules.Capacity, rules.ApplicationMessageMaxLength);
  TView().Updated.Add<&ClubRequestJoinPopupViewController::OnUpdate>(this);
  TView().ConfirmClicked.Add<&ClubRequestJoinPopupViewController::OnConfirm>(this);
  // Sets the ineligibility note before the first Update, so that it doesn't show in a wrong state
  // until then.
  OnUpdate();
}

std::shared_ptr<ClubRequestJoinPopupViewController> CreateClubRequestJoinPopupViewController(
    const Services& services, const metagame::Club& club) {
  return core::Make<ClubRequestJoinPopupViewController>(services, club);
}

void ClubRequestJoinPopupViewController::OnUpdate() {
  TView().SetActiveIneligibilityRewardInfo(!_services->Caches->ClubCache->IsNowEligibleForReward());
}

void ClubRequestJoinPopupViewController::OnConfirm() {
  // Copied out before Close(), so that Confirmed does not depend on the view still being there.
  const std::string message = TView().Message();
  Close();
  Confirmed(message);
}

}  // namespace ui
