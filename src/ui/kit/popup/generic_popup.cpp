/*
 * Fills a popup with a message, answer buttons and text links, and ties each answer to closing the
 * popup. A click on an answer raises ActionClicked with that button's action; the controller hands
 * it to Close, which runs it after the popup has been destroyed. Links skip this path and call
 * their action directly. Set the popup up before presenting it, because Present reads the error
 * flag that SetupMultipleButtons stores.
 */
#include "ui/kit/popup/generic_popup.h"

#include "engine/ui/layout.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localizer.h"
#include "ui/theme/widgets.h"

namespace ui {

namespace {

// Creates a group that stays hidden until it has content.
template <class Layout, class Style>
RectTransform& CreateGroup(PopupView& view, std::string name, const Style& style) {
  RectTransform& group = RectTransform::Create(std::move(name), &view.Panel());
  group.GetObject().Add<Layout>(style);
  group.GetObject().SetActive(false);
  return group;
}

}  // namespace

GenericPopupView& GenericPopupView::Create() {
  auto& view = PopupView::Create<GenericPopupView>("GenericPopupView", "");
  view._textMessage = &view.AddText("", theme::Plain(theme::Ink, 48).Wrapped());
  view._additionalTextMessage = &view.AddText("", theme::Plain(theme::SoftInk, 40).Wrapped());
  view._additionalTextMessage->GetObject().SetActive(false);
  view._buttons = &CreateGroup<Grid>(view, "buttons", GridStyle{});
  view._labelButtons = &CreateGroup<Row>(view, "links", StackStyle{.spacing = 80});
  return view;
}

void GenericPopupView::SetupButtons(const GenericPopupStyle& style, const Buttons& buttons) {
  SetTitle(style.Title);
  UpdateText(style.Text);
  const size_t count = buttons.size();
  // One button is 560 wide, two stand side by side at 424 each, and three or more are stacked in
  // one column at 640.
  const float width = count == 1 ? 560 : count == 2 ? 424 : 640;
  _buttons->GetObject().Get<Grid>()->SetStyle({.columns = count == 2 ? 2 : 1,
                                               .cell = {width, theme::ButtonHeight},
                                               .spacing = {theme::Gap, theme::Gap}});
  _buttons->GetObject().SetActive(count > 0);
  for (size_t i = 0; i < count; ++i) {
    auto& button = theme::CreateButton<AnimatedButton>(*_buttons, "", buttons[i].Style);
    button.GetObject().name = "Button" + std::to_string(i + 1);
    button.SoundType = buttons[i].Sound;
    Localizer::ApplyLocalization(&theme::CaptionOf(button), buttons[i].Text);
    // The action is copied, so the caller's list needn't outlive this call. The event is raised
    // even for a null action, and the popup then simply closes.
    Own(button.Clicked.Add([this, action = buttons[i].Action] { ActionClicked.Raise(action); }));
  }
}

void GenericPopupView::SetupLabelLinks(const Buttons& buttons) {
  // Links beyond LinkSlots are dropped without notice: of three, the third never appears.
  const size_t count = std::min(buttons.size(), LinkSlots);
  _labelButtons->GetObject().SetActive(count > 0);
  for (size_t i = 0; i < count; ++i) {
    Text& text = theme::CreateText(*_labelButtons, "", theme::Strong(theme::Rgb(0x1779E8), 42));
    text.takesTouches = true;
    text.GetRect().SetHints({.least = {-1, theme::LeastTouch}});
    auto& link = text.GetObject().Add<AnimatedButton>();
    link.GetObject().name = "Link" + std::to_string(i + 1);
    link.SoundType = buttons[i].Sound;
    Localizer::ApplyLocalization(&text, buttons[i].Text);
    // A link without an action gets no handler, so clicking it neither does anything nor closes
    // the popup.
    if (buttons[i].Action) Own(link.Clicked.Add(buttons[i].Action));
  }
}

void GenericPopupView::UpdateText(const LocalizedString& text) {
  Localizer::ApplyLocalization(_textMessage.Get(), text);
}
void GenericPopupView::UpdateAdditionalText(const LocalizedString& text) {
  // Create leaves this text hidden, and the first update reveals it. Nothing here hides it again.
  _additionalTextMessage->GetObject().SetActive(true);
  Localizer::ApplyLocalization(_additionalTextMessage.Get(), text);
}
void GenericPopupView::SetMessageLeftAligned() { _textMessage->SetAlign(Align::Left); }

GenericPopupViewController::GenericPopupViewController() : PopupViewController(GenericPopupView::Create()) {
  TView().ActionClicked.Add<&GenericPopupViewController::OnAction>(this);
}

void GenericPopupViewController::SetupMultipleButtons(const GenericPopupStyle& style, const Button& close,
                                                      const GenericPopupView::Buttons& buttons) {
  TView().SetupButtons(style, buttons);
  // Whether the close action is null decides if the button is shown. An empty lambda counts as an
  // action, so it keeps the button.
  TView().SetupCloseButton(close.Action != nullptr, close.Sound);
  _closeAction = close.Action;
  _soundsLikeError = style.SoundsLikeError;
}

void GenericPopupViewController::Present() {
  PopupViewController::Present();
  if (_soundsLikeError) ButtonSoundPlayer::PlayErrorMessage();
}

void GenericPopupViewController::Back() {
  // Without a close action, going back is ignored, in line with the hidden close button.
  if (_closeAction) Close(_closeAction);
}

std::shared_ptr<GenericPopupViewController> PopupUtil::CreatePopupViewController(
    const GenericPopupStyle& style, const LocalizedString& button, const std::function<void()>& closeAction) {
  using Make = GenericPopupFactory;
  const auto popup = core::Make<GenericPopupViewController>();
  // Both buttons run the same action, and since only the first Close counts, it runs once. A null
  // closeAction is replaced by an empty lambda for the close button, which would otherwise be
  // hidden.
  popup->SetupSingleButton(style, Make::CreateConfirmButton(button, closeAction),
                           Make::CreateCloseButton(
                               closeAction ? closeAction : [] {}, ButtonSoundType::Default));
  return popup;
}

}  // namespace ui
