#include "ui/screens/tutorial/tutorial_dialog.h"

#include "engine/core/tween.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "presentation/input/gesture_recognizer.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/tutorial/tutorial_assets.h"

namespace ui {

using core::Vector3;

constexpr float kDialogTransition = 0.25f;  // seconds
constexpr Vector3 kClosedDialog{1, 0.01f, 1}, kFarDialog{0.4f, 0.4f, 1};

TutorialDialogView& TutorialDialogView::Create(const Services& services) {
  auto& view = Canvas::Create("TutorialDialogView").GetObject().Add<TutorialDialogView>();
  view._ground = &theme::CreatePanel(view, {}, Surface(core::Color::Black.WithAlpha(0.45f)));
  view._ground->GetObject().name = "Ground";
  view._ground->GetRect().Fill();
  view._button = &view._ground->GetObject().Add<Button>();
  view._button->Clicked.Add<&TutorialDialogView::OnDismiss>(&view);

  const auto coach = GetTutorialAssets(services);
  Image& dialog = theme::CreatePanel(view, {}, theme::Panel);
  dialog.GetObject().name = "Dialog";
  dialog.takesTouches = false;
  view._dialog = &theme::Place(dialog, {0, 260}, {960, 300}).GetRect();
  theme::Place(theme::CreatePortrait(dialog, coach->CharacterAvatar, 200,
                                     coach->IsLegend ? theme::Tone::Gold : theme::Tone::Common),
               {-330, 0}, {200, 200});
  view._title = &theme::CreateText(dialog, "", theme::Strong(theme::Ink, 52).At(Align::Left).Wrapped());
  view._title->GetRect().Fill(290, 30, 50, 30);
  view._prompt = &CreateLocalizedText(view, "tap_to_continue", theme::Title(52));
  theme::Place(*view._prompt, {0, 30}, {900, 100});
  return view;
}

void TutorialDialogView::Setup(const LocalizedString& title, Callback dismissed) {
  Localizer::ApplyLocalization(_title.Get(), title);
  _dismissed = std::move(dismissed);
}

void TutorialDialogView::SetupHiddenView(const LocalizedString& title, Callback dismissed, float timeToAppear,
                                         float timeToAcceptInput) {
  Setup(title, std::move(dismissed));
  const float darkness = std::exchange(_ground->color.a, 0);
  _button->SetInteractable(false);
  for (core::SceneObject* part : {&_dialog->GetObject(), &_prompt->GetObject()}) part->SetActive(false);
  core::Sequence::Create(*this).Wait(timeToAppear).Call([this, darkness] {
    _ground->color.a = darkness;
    _dialog->GetObject().SetActive(true);
    PlayEnterTransition();
  });
  core::Sequence::Create(*this).Wait(timeToAcceptInput).Call([this] {
    _button->SetInteractable(true);
    _prompt->GetObject().SetActive(true);
  });
}

void TutorialDialogView::SetNextText(const LocalizedString& next) {
  core::TweenLocalScale(*_dialog, kClosedDialog, kDialogTransition).InRealTime().OnEnd([this, next] {
    ChangeText(next);
  });
}

void TutorialDialogView::ChangeText(const LocalizedString& text) {
  Localizer::ApplyLocalization(_title.Get(), text);
  _dialog->SetLocalScale(kClosedDialog);
  core::TweenLocalScale(*_dialog, Vector3::One, kDialogTransition).Eased(core::Ease::OutBack).InRealTime();
}

void TutorialDialogView::SetDismissCallback(Callback callback, bool playTransition) {
  if (!playTransition)
    _dismissed = std::move(callback);
  else
    _dismissed = [this, callback = std::move(callback)] { PlayLeaveTransition(callback); };
}

void TutorialDialogView::PlayEnterTransition() {
  _dialog->SetLocalScale(kFarDialog);
  core::TweenLocalScale(*_dialog, Vector3::One, kDialogTransition).Eased(core::Ease::OutBack).InRealTime();
}

void TutorialDialogView::PlayLeaveTransition(Callback ended) {
  _button->SetInteractable(false);
  core::TweenLocalScale(*_dialog, kFarDialog, kDialogTransition).InRealTime().OnEnd(std::move(ended));
}

void TutorialDialogView::OnDismiss() {
  if (const Callback dismissed = _dismissed) dismissed();
}

TutorialDialogViewController::TutorialDialogViewController(const Services& services)
    : ViewControllerImplementation(TutorialDialogView::Create(services)) {}

// Gamepad players need the cursor, which matches suppress, to answer.
void TutorialDialogViewController::Present() {
  presentation::GestureRecognizer::SetCursorSuppressed(false);
  TView().PlayEnterTransition();
}
void TutorialDialogViewController::Dismiss() { presentation::GestureRecognizer::SetCursorSuppressed(true); }

void ScoreTutorialViewController::Setup(const LocalizedString& dialogText, std::function<void()> dismissed) {
  constexpr float timeToShowView = 2.75f, timeToUnlockInput = 5;
  TView().SetupHiddenView(dialogText, std::move(dismissed), timeToShowView, timeToUnlockInput);
}

TutorialFeedbackView& TutorialFeedbackView::Create() {
  auto& view = Canvas::Create("TutorialFeedbackView").GetObject().Add<TutorialFeedbackView>();
  view._text = &theme::CreateText(view, "", theme::GoldTitle(92));
  theme::Place(*view._text, {0, 330}, {1000, 130});
  return view;
}

void TutorialFeedbackView::Setup(const LocalizedString& text) {
  Localizer::ApplyLocalization(_text.Get(), text);
}

void TutorialFeedbackView::Open() {
  _text->GetTransform().SetLocalScale(kFarDialog);
  core::TweenLocalScale(_text->GetTransform(), Vector3::One, kDialogTransition).Eased(core::Ease::OutBack);
}

}  // namespace ui
