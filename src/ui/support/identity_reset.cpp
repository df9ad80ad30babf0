/*
 * Shows the player's name and email above a reset button on the ticket window. Each time the
 * window opens, both are read from the SDK again, and the panel appears only if neither is blank.
 * Resetting clears the identity in the SDK, hides the panel and closes the support UI.
 */
#include "ui/support/identity_reset.h"

#include "engine/core/text.h"
#include "engine/ui/layout.h"
#include "ui/kit/localization/localizer.h"
#include "ui/theme/widgets.h"

namespace support {

namespace theme = ui::theme;
using ui::Localizer;

ZendeskIdentityResetView& ZendeskIdentityResetView::Create(core::Transform& parent, ISupportSdk& sdk) {
  core::SceneObject& object = ui::RectTransform::Create("IdentityReset", &parent).GetObject();
  // Starts hidden; OnWindowChanged decides at each opening whether it shows.
  object.SetActive(false);
  object.Add<ui::Column>(ui::StackStyle{.spacing = 8, .stretch = true});
  auto& view = object.Add<ZendeskIdentityResetView>();
  view._sdk = &sdk;
  view._name = &theme::CreateText(object.GetTransform(), "", theme::Strong(theme::Ink, 38));
  view._email = &theme::CreateText(object.GetTransform(), "", theme::Plain(theme::SoftInk));
  auto& button = theme::CreateButton(object.GetTransform(), Localizer::Localize("usdk_reset").Text,
                                     theme::ButtonStyle::Red);
  button.GetObject().name = "reset";
  theme::RectOf(button).SetSize({0, theme::LeastTouch});
  button.Clicked.Add<&ZendeskIdentityResetView::ResetIdentityData>(&view);
  sdk.SupportWindowChanged.Add<&ZendeskIdentityResetView::OnWindowChanged>(&view);
  return view;
}

bool ZendeskIdentityResetView::HasValidNameAndEmail() const {
  // Spaces alone count as missing: a name with an email of two spaces keeps the panel hidden. The
  // check of _sdk comes first and also covers the reads in OnWindowChanged.
  return _sdk && !core::IsBlank(_sdk->GetUserName()) && !core::IsBlank(_sdk->GetUserEmail());
}

void ZendeskIdentityResetView::ResetIdentityData() {
  if (!_sdk) return;
  _sdk->ResetAnonymousIdentity();
  GetObject().SetActive(false);
  _sdk->CloseSupportUI();
}

void ZendeskIdentityResetView::OnWindowChanged(bool open) {
  if (!open) return;
  GetObject().SetActive(HasValidNameAndEmail());
  if (!HasValidNameAndEmail()) return;
  _name->SetText(Localizer::Localize("usdk_label_name").Text + ": " + _sdk->GetUserName());
  _email->SetText(Localizer::Localize("usdk_label_email").Text + ": " + _sdk->GetUserEmail());
}

}  // namespace support
