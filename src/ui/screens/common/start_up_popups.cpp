#include "ui/screens/common/start_up_popups.h"

#include "analytics/rudara_analytics.h"
#include "engine/core/environment.h"
#include "engine/device/address_opener.h"
#include "engine/device/information.h"
#include "net/metagame/metagame_client.h"
#include "ui/kit/localization/localizer.h"

namespace ui {

std::function<void()> OpenPage(std::shared_ptr<device::IAddressOpener> opener, std::string_view path) {
  return [opener = std::move(opener), path] {
    opener->Open(core::Environment::At("web").Url() + "/" + std::string(path));
  };
}

UpdateVersionPopupViewController::UpdateVersionPopupViewController(const Options& options)
    : _isOptional(options.IsOptional), _analytics(options.Analytics) {
  const bool isPhoneOfApple = device::Information().platform == device::Platform::IPhone;
  const auto text = [](std::string_view key) { return Localizer::Localize(key); };
  const GenericPopupStyle style =
      _isOptional ? GenericPopupStyle{text("update_version_popup_title_optional"),
                                      text("update_version_popup_message_optional")}
                  : GenericPopupStyle{text("update_version_popup_title"),
                                      text(isPhoneOfApple ? "update_version_popup_message_ios"
                                                          : "update_version_popup_message_android")};
  using Make = GenericPopupFactory;
  const std::string store = "https://" + core::Environment::At("links").host +
                            (isPhoneOfApple ? "/store?platform=ios" : "/store?platform=android");
  const auto update = [client = options.MetagameClient, opener = options.AddressOpener, store] {
    if (client) client->Disconnect();
    opener->Open(store);
  };
  const auto later = [analytics = _analytics] { analytics->ClosedUpdateVersionPopup(); };
  SetupSingleButton(
      style, Make::CreateConfirmButton(text("build_popup_update_button"), update, theme::ButtonStyle::Green),
      _isOptional ? Make::CreateCloseButton(later) : Make::CreateNullButton());
  if (_isOptional) TView().CloseOnBackgroundTouch();
}

void UpdateVersionPopupViewController::Present() {
  _analytics->AskedToUpdateVersion(_isOptional);
  GenericPopupViewController::Present();
}

std::shared_ptr<GenericPopupViewController> CreateGDPRPopupViewController(
    std::shared_ptr<device::IAddressOpener> addressOpener, std::function<void()> accepted) {
  using Make = GenericPopupFactory;
  const auto text = [](std::string_view key) { return Localizer::Localize(key); };
  const auto popup = core::Make<GenericPopupViewController>();
  popup->SetupSingleButton(ErrorPopupStyle(text("gdpr_heading"), text("gdpr_text_description_2")),
                           Make::CreateConfirmButton(text("gdpr_accept_button"), std::move(accepted)),
                           Make::CreateNullButton());
  popup->SetupLabelLinks(
      {Make::CreateLabelButton(text("gdpr_terms_link"), OpenPage(addressOpener, "terms")),
       Make::CreateLabelButton(text("gdpr_privacy_link"), OpenPage(addressOpener, "privacy"))});
  return popup;
}

}  // namespace ui
