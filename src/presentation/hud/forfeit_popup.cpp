/*
 * Builds the dialog that confirms giving up and connects its buttons to two callbacks. No and the
 * close button lead to `stay`, which dismisses the popup; Yes leads to `leave`, which dismisses it
 * and then calls the forfeit callback. The panel springs up to full size as it appears.
 */
#include "presentation/hud/forfeit_popup.h"

#include "engine/core/scene_object.h"
#include "engine/core/tween.h"
#include "engine/ui/canvas.h"
#include "ui/kit/localization/localizer.h"
#include "ui/sound/button_sound_player.h"
#include "ui/theme/widgets.h"

namespace presentation {

namespace theme = ui::theme;

ForfeitPopupView& ForfeitPopupView::Create(std::function<void()> stay, std::function<void()> leave) {
  constexpr float depth = 5, height = 640;
  const auto text = [](std::string_view key) { return ui::Localizer::Localize(key).Text; };
  auto& view = ui::Canvas::Create("ForfeitPopupView", depth).GetObject().Add<ForfeitPopupView>();
  ui::Image& backdrop = theme::CreatePanel(view, {}, theme::Backdrop);
  // Anchors at opposite corners stretch the backdrop over the whole canvas, whatever its size.
  backdrop.GetRect().SetAnchors({0, 0}, {1, 1});
  backdrop.GetRect().Fill();

  const theme::PopupFrame popup = theme::CreatePopup(view, "", height);
  ui::Localizer::ApplyLocalization(&popup.title, "popup_forfeit_title");
  ui::Text& message = theme::CreateText(popup.panel, "", theme::Plain(theme::Ink, 44).Wrapped());
  theme::Place(message, {0, 20}, {820, 180});
  ui::Localizer::ApplyLocalization(&message, "popup_forfeit_message");

  using ui::ButtonSoundType;
  const auto click = [&view](ui::Button& button, ButtonSoundType sound, const std::function<void()>& call) {
    // The handler captures by value because `sound` and `call` are parameters that no longer exist
    // when a click arrives. The view holds the subscription.
    view.Own(button.Clicked.Add([=] {
      ui::ButtonSoundPlayer::PlaySound(sound);
      call();
    }));
  };
  ui::Button& no = theme::CreateButton(popup.panel, text("popup_button_no"), theme::ButtonStyle::Red);
  ui::Button& yes = theme::CreateButton(popup.panel, text("popup_button_yes"), theme::ButtonStyle::Blue);
  no.GetObject().name = "No";
  yes.GetObject().name = "Yes";
  click(theme::Place(no, {-232, -200}, {426, theme::ButtonHeight}), ButtonSoundType::Cancel, stay);
  click(theme::Place(yes, {232, -200}, {426, theme::ButtonHeight}), ButtonSoundType::Confirm, leave);
  // Does the same as No and differs only in its sound.
  click(theme::CreateCloseButton(popup.panel), ButtonSoundType::Back, stay);

  core::Transform& panel = popup.panel.GetTransform();
  // Starts at 70% of the size; OutBack overshoots full size slightly before it settles there.
  panel.SetLocalScale({0.7f, 0.7f, 1});
  core::TweenLocalScale(panel, core::Vector3::One, 0.25f).Eased(core::Ease::OutBack);
  return view;
}

// The view is created before `_forfeit` is set. That works because the callbacks only capture
// `this` and read the member on a click, after construction. Don't call them while the view is
// being built.
ForfeitPopup::ForfeitPopup(std::function<void()> forfeit)
    : ViewControllerImplementation(
          ForfeitPopupView::Create([this] { SelfDismiss(); }, [this] { Forfeit(); })),
      _forfeit(std::move(forfeit)) {}

void ForfeitPopup::Forfeit() {
  // The popup is dismissed before the callback runs, so whatever the callback opens doesn't come
  // up beneath it. The next line still reads a member, so the controller has to outlive this call.
  SelfDismiss();
  _forfeit();
}

}  // namespace presentation
