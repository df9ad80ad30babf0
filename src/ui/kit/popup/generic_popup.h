/*
 * Describes a message popup as plain data and offers the view and controller that show it. Callers
 * build buttons with GenericPopupFactory, pass them with a style to one of the Setup methods, and
 * present the controller. The one-button and two-button setups both lead to SetupMultipleButtons,
 * so a change there reaches all of them. PopupUtil wraps these steps for a message with a single
 * button.
 */
#pragma once

#include "ui/kit/localization/localized_string.h"
#include "ui/kit/popup/popup.h"
#include "ui/sound/button_sound_player.h"
#include "ui/theme/colors.h"

namespace ui {

struct GenericPopupStyle {
  LocalizedString Title, Text;
  bool SoundsLikeError = false;
};
// Adds no fields of its own, so nothing is lost when it is handled as a GenericPopupStyle. It only
// sets the flag that makes Present play the error sound.
struct ErrorPopupStyle : GenericPopupStyle {
  ErrorPopupStyle(LocalizedString title, LocalizedString text)
      : GenericPopupStyle{std::move(title), std::move(text), true} {}
};

// Serves answers, links and the close button, which read different fields. Links ignore Style, and
// the close button uses only Action and Sound. A null Action means "just close" for an answer, "do
// nothing" for a link and "hide the button" for the close button.
struct GenericPopupButtonData {
  LocalizedString Text;
  std::function<void()> Action;  // called once the popup has gone; may be null
  theme::ButtonStyle Style = theme::ButtonStyle::Blue;
  ButtonSoundType Sound = ButtonSoundType::Confirm;
};

struct GenericPopupFactory {
  using Action = std::function<void()>;
  using ButtonStyle = theme::ButtonStyle;

  static GenericPopupButtonData CreateConfirmButton(LocalizedString text, Action action,
                                                    ButtonStyle style = ButtonStyle::Blue,
                                                    ButtonSoundType sound = ButtonSoundType::Confirm) {
    // The values are matched to the fields by position, so reordering GenericPopupButtonData means
    // changing each of these factory methods.
    return {std::move(text), std::move(action), style, sound};
  }
  // The null default is enough here, because an answer closes the popup with or without an action.
  static GenericPopupButtonData CreateCancelButton(LocalizedString text, Action action = nullptr,
                                                   ButtonStyle style = ButtonStyle::Red,
                                                   ButtonSoundType sound = ButtonSoundType::Cancel) {
    return {std::move(text), std::move(action), style, sound};
  }
  // A text link: its action runs at once, and the popup stays open.
  static GenericPopupButtonData CreateLabelButton(LocalizedString text, Action action,
                                                  ButtonSoundType sound = ButtonSoundType::Default) {
    return {std::move(text), std::move(action), ButtonStyle::Blue, sound};
  }
  // The default is an empty lambda rather than null, since a null action would hide the close
  // button.
  static GenericPopupButtonData CreateCloseButton(
      Action action = [] {}, ButtonSoundType sound = ButtonSoundType::Back) {
    return {LocalizedString(), std::move(action), ButtonStyle::Red, sound};
  }
  // Given as the close button, it hides that button, so the player must choose one of the others.
  static GenericPopupButtonData CreateNullButton() { return {}; }
};

class GenericPopupView : public PopupView {
 public:
  static constexpr size_t LinkSlots = 2;
  using Buttons = std::vector<GenericPopupButtonData>;

  static GenericPopupView& Create();

  core::Event<const std::function<void()>&> ActionClicked;  // raised with the clicked button's action

  // Call it once for each view: it adds buttons to those already there and doesn't replace them.
  void SetupButtons(const GenericPopupStyle& style, const Buttons& buttons);
  void SetupLabelLinks(const Buttons& buttons);
  void UpdateText(const LocalizedString& text);
  void UpdateAdditionalText(const LocalizedString& text);
  void SetMessageLeftAligned();

 private:
  // The second text stays hidden until UpdateAdditionalText is called.
  core::Ref<Text> _textMessage, _additionalTextMessage;
  core::Ref<RectTransform> _buttons, _labelButtons;
};

// The message box: a title, a text and answers.
//
//   using Make = GenericPopupFactory;
//   const auto popup = core::Make<GenericPopupViewController>();
//   popup->SetupTwoButtons({title, message}, Make::CreateCancelButton(Localize("popup_button_no")),
//                          Make::CreateConfirmButton(Localize("popup_button_yes"), leave),
//                          Make::CreateCloseButton());
//   screen.PresentViewController(popup);
class GenericPopupViewController : public PopupViewController<GenericPopupView> {
 public:
  using Button = GenericPopupButtonData;

  GenericPopupViewController();

  void SetupSingleButton(const GenericPopupStyle& style, const Button& main, const Button& close) {
    SetupMultipleButtons(style, close, {main});
  }
  // The order matters: left becomes the first cell of a two-column row and right the second.
  void SetupTwoButtons(const GenericPopupStyle& style, const Button& left, const Button& right,
                       const Button& close) {
    SetupMultipleButtons(style, close, {left, right});
  }
  void SetupMultipleButtons(const GenericPopupStyle& style, const Button& close,
                            const GenericPopupView::Buttons& buttons);

  void SetupLabelLinks(const GenericPopupView::Buttons& buttons) { TView().SetupLabelLinks(buttons); }
  void UpdateText(const LocalizedString& text) { TView().UpdateText(text); }
  void UpdateAdditionalText(const LocalizedString& text) { TView().UpdateAdditionalText(text); }
  void SetMessageLeftAligned() { TView().SetMessageLeftAligned(); }

 protected:
  void Present() override;
  void Back() override;

 private:
  // Close takes its own copy of the action. The referenced one belongs to a handler of the view,
  // which is destroyed before the action runs.
  void OnAction(const std::function<void()>& action) { Close(action); }

  // Null while the player may not dismiss the popup without choosing an answer.
  std::function<void()> _closeAction;
  // Kept from setup until Present, so that the sound comes with the popup and not when it is
  // prepared.
  bool _soundsLikeError = false;
};

// The most common popups: a message, and a button that closes it.
struct PopupUtil {
  static std::shared_ptr<GenericPopupViewController> CreatePopupViewController(
      const GenericPopupStyle& style, const LocalizedString& button,
      const std::function<void()>& closeAction = nullptr);
  // Returns nothing. Use CreatePopupViewController to keep the popup and update or close it later.
  static void PresentPopup(ViewController& rootView, const GenericPopupStyle& style,
                           const LocalizedString& button,
                           const std::function<void()>& closeAction = nullptr) {
    rootView.PresentViewController(CreatePopupViewController(style, button, closeAction));
  }
};

}  // namespace ui
