/*
 * Lets the player change their club in a popup built around a ClubFormView. The controller fills
 * the form from the cached club, and a valid press of the send button runs through OnSend to
 * EditClub. EditClub locks the form, sends its content and then either closes the popup or shows
 * the reason for the refusal above it.
 */
#include "ui/screens/clubs/club_edit_popup.h"

#include "analytics/rudara_analytics.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/session_clients.h"
#include "net/metagame/failure.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/popup/generic_popup.h"

namespace ui {

ClubEditPopupView& ClubEditPopupView::Create() {
  auto& view = PopupView::Create<ClubEditPopupView>("ClubEditPopupView", "club_edit_title");
  view._clubFormView = &ClubFormView::Create(view.Panel());
  return view;
}

ClubEditPopupViewController::ClubEditPopupViewController(const Services& services)
    : PopupViewController(ClubEditPopupView::Create()), _services(services) {
  ClubFormView& form = TView().Form();
  const metagame::Club* const club = services->Caches->ClubCache->Club();
  // Without a cached club the form starts from the defaults of ClubFormContent. As canRename is
  // false, the name is shown but stays locked, and its minimum length drops to 0.
  form.Setup(club ? ClubFormContent::Of(*club) : ClubFormContent(), LimitsOfClubs(services),
             Localizer::Localize("club_edit_save"), /*canRename=*/false);
  form.SendClicked.Add<&ClubEditPopupViewController::OnSend>(this);
  ConnectFormPickers(form, this, services);
}

std::shared_ptr<ClubEditPopupViewController> CreateClubEditPopupViewController(const Services& services) {
  return core::Make<ClubEditPopupViewController>(services);
}

core::Task<> ClubEditPopupViewController::EditClub() {
  ClubFormView& form = TView().Form();
  form.SetSending(true);
  const core::Task<> updating = _services->Clients->Club->UpdateClub(form.Content().ToSettings());
  co_await updating.Ended();
  // Unlocks the form before looking at the outcome, because after a refusal the popup stays open
  // and the player must be able to correct the entries and send again.
  form.SetSending(false);
  if (updating.HasSucceeded()) {
    _services->Analytics->ClubUpdated(_services->Caches->ClubCache->ClubId());
    co_return Close();
  }
  const std::string_view key = metagame::ClubsErrorCodeParser::CodeToLocalizationKey(
      net::CodeOf(updating), {.InvalidText = "club_info_invalid_text_description",
                              .NameTaken = "club_name_taken",
                              .ClubNotFound = "club_not_found",
                              .Conflict = "generic_request_error",
                              .Default = "club_edit_failed_popup_message"});
  PopupUtil::PresentPopup(*this,
                          ErrorPopupStyle(Localizer::Localize("popup_title_error"), Localizer::Localize(key)),
                          Localizer::Localize("popup_button_ok"));
}

}  // namespace ui
