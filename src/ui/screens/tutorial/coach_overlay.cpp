/*
 * Shows the coach's message over the whole screen and turns taps into progress. The view builds
 * the layout, and its setup methods fill in the coach and the message. The controller calls both
 * in its constructor, before Present starts the text animation. Once the text stands, the prompt
 * fades in; a tap then passes from the overlay's button through OnOverlayClick to the controller,
 * which plays the prompt's press and raises Dismissed. The intro controller adds a skip button
 * that asks for confirmation, skips the onboarding and restarts the game.
 */
#include "ui/screens/tutorial/coach_overlay.h"

#include "analytics/rudara_analytics.h"
#include "assets/characters/look.h"
#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/tween.h"
#include "engine/ui/canvas.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/layout.h"
#include "foundation/client/safe_area.h"
#include "metagame/progress/gameplay_tutorial_client.h"
#include "presentation/input/gesture_recognizer.h"
#include "ui/kit/localization/localization_support.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/popup/generic_popup.h"
#include "ui/screens/common/character_picture.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/tutorial/recover_account.h"
#include "ui/screens/tutorial/text_animator.h"
#include "ui/screens/tutorial/tutorial_assets.h"
#include "ui/support/connection_ui_handler.h"

namespace ui {

using core::Vector2;
using theme::Tone;

// Takes 0.4 seconds of real time, half to shrink to 0.7 and half to grow back. The tween is
// returned so that the caller can add what happens at its end.
core::Tween& PressPrompt(core::Transform& prompt) {
  return core::Sequence::Create(prompt)
      .Append(core::TweenLocalScale(prompt, core::Vector3::One * 0.7f, 0.2f))
      .Append(core::TweenLocalScale(prompt, core::Vector3::One, 0.2f))
      .InRealTime();
}

CoachOverlayView& CoachOverlayView::Create() {
  auto& view = Canvas::Create("CoachOverlayView").GetObject().Add<CoachOverlayView>();
  view._overlayImage = &theme::CreatePanel(view, {}, theme::Backdrop);
  view._overlayImage->GetRect().Fill();
  view._overlay = &view._overlayImage->GetObject();
  view._overlay->name = "Background";
  // The button fills the screen behind everything else, so a tap counts wherever nothing in front
  // of it takes touches.
  view._overlay->Add<Button>().Clicked.Add<&CoachOverlayView::HandleOverlayClick>(&view);

  RectTransform& free = RectTransform::Create("Free", &view.GetTransform());
  free.Fill();
  view._free = &free;
  auto& safe = free.GetObject().Add<foundation::SafeArea>();
  for (foundation::SafeAreaSide* side : {&safe.top, &safe.bottom}) side->enabled = true;

  // From top to bottom: the coach, who stands behind the message, and what the player may do.
  RectTransform& place = RectTransform::Create("Place", &free);
  place.SetSize({theme::PopupWidth, 100});
  place.FitContent(false, true);
  place.GetObject().Add<Column>(StackStyle{.spacing = 0, .stretch = true});
  view._place = &place;

  // The portrait is 560 high but its slot only 530. Set 30 below the slot's bottom, it ends level
  // with the slot's top (-30 + 560 = 530), and its lowest 30 units lie behind the message box,
  // which is created later and drawn over it.
  constexpr Vector2 bust{800, 560};
  RectTransform& coach = RectTransform::Create("Coach", &place);
  coach.SetHints({.least = {0, bust.y - 30}});
  view._coach = &coach.GetObject();
  view._portrait = &RectTransform::Create("Portrait", &coach);
  view._portrait->SetAnchors({}, {});
  view._portrait->SetPivot({});
  view._portrait->SetOffset({-130, -30});
  view._portrait->SetSize(bust);

  Image& box = theme::CreatePanel(place, {}, theme::Panel);
  // Taps on the message must reach the overlay's button behind it; the same goes for the
  // nameplate.
  box.takesTouches = false;
  view._messageBox = &box.GetObject();
  view._messageBox->name = "Message";
  box.GetObject().Add<Column>(StackStyle{.padding = {56, 56, 56, 72}, .stretch = true});
  view._message = &theme::CreateText(box, "", theme::Strong(theme::Ink, 48).At(Align::Left).Wrapped());
  view._message->GetRect().SetHints({.least = {0, 170}});
  view._textAnimator = &view._message->GetObject().Add<TextAnimator>();

  Image& nameplate = theme::CreatePanel(box, {}, theme::PillSurface(Tone::Blue));
  nameplate.GetObject().name = "Nameplate";
  nameplate.takesTouches = false;
  // Left out of the column's layout, so the nameplate can sit on the box's top edge without
  // pushing the text down.
  nameplate.GetRect().SetHints({.ignored = true});
  view._nameplate = &theme::Pin(nameplate, {0, 1}, {690, 0}, {420, 92}).GetRect();
  view._coachName = &theme::CreateText(nameplate, "", theme::Caption(Tone::Blue, 50));
  view._coachName->GetRect().Fill(30, 0, 30, 0);

  RectTransform& prompt = RectTransform::Create("Prompt", &place);
  prompt.SetHints({.least = {0, 130}});
  view._tapToContinue = &prompt.GetObject().Add<Group>();
  // Invisible but still active, so the prompt holds its 130 units in the column and nothing moves
  // when it fades in.
  view._tapToContinue->alpha = 0;
  view._tapToContinueText = &CreateLocalizedText(prompt, "tap_to_continue", theme::Title(52));
  return view;
}

void CoachOverlayView::SetupCoach(const Services& services, const TutorialAssets& assets) {
  const Vector2 room{theme::PopupWidth, _portrait->Size().y};
  // Sibling index 0 puts the background behind the portrait, which was created earlier in Create.
  if (!assets.BackgroundImage.empty())
    theme::Pin(theme::CreateIcon(*_portrait->Parent(), assets.BackgroundImage), {0.5f, 0}, {0, room.y / 2},
               room)
        .GetTransform()
        .SetSiblingIndex(0);
  if (!assets.Signature.empty())
    theme::Pin(theme::CreateIcon(*_portrait->Parent(), assets.Signature), {1, 0}, {-220, 230}, {400, 200});
  CharacterPicture& picture = CharacterPicture::Create(*_portrait, _portrait->Size(), CharacterPicture::Bust);
  picture.Setup(LookOf(services, assets));
  const assets::ItemAssetsFactory& items = *services->ItemAssets;
  // The assets' own adjustment wins. Without one, the character's deck recommendation data serves,
  // but only if the id belongs to a character item; otherwise the picture stays as it was set up.
  if (assets.Adjustment)
    picture.Adjust(*assets.Adjustment);
  else if (items.Items().Is<assets::CharacterItemAsset>(assets.CharacterId))
    picture.Adjust(items.GetCharacterItemAsset(assets.CharacterId).DeckRecommendationData);
  Localizer::ApplyLocalization(_coachName.Get(), assets.CharacterNameKey);
  if (!assets.IsLegend) return;
  _nameplate->GetObject().Get<Image>()->surface = theme::PillSurface(Tone::Gold);
  theme::Dress(*_coachName, theme::Caption(Tone::Gold, 50));
}

void CoachOverlayView::SetupMessage(const CoachMessage& message) {
  const bool isTop = message.MessagePosition == CoachMessage::Position::Top;
  // Anchor and pivot share this edge, so the column grows away from it. At the top it starts 130
  // below the safe area's upper edge and grows down; at the bottom it starts 130 above the lower
  // edge and grows up.
  const float edge = isTop ? 1 : 0;
  _place->SetAnchors({0.5f, edge}, {0.5f, edge});
  _place->SetPivot({0.5f, edge});
  _place->SetOffset({0, isTop ? -130.f : 130.f});

  // The overlay holds the button that hears taps, so without it a floating message can't be
  // dismissed by one.
  _overlay->SetActive(!message.IsFloating);
  // Only the colour goes. The overlay stays active and still catches taps.
  if (message.HidesOverlay) _overlayImage->color = core::Color::Clear;
  _tapToContinue->GetObject().SetActive(!message.IsFloating);
  if (message.TapText) Localizer::ApplyLocalization(_tapToContinueText.Get(), *message.TapText);

  // Whether the box is active also tells AnimateShowText and HandleOverlayClick if there is text
  // to wait for.
  _messageBox->SetActive(!message.Text.Text.empty());
  _coach->SetActive(!message.Text.Text.empty());
  _message->GetRect().SetMirrored(LocalizationSupport::IsRightToLeft(message.Text.Language));
  Localizer::ApplyLocalization(_message.Get(), message.Text);
}

void CoachOverlayView::ShowSkipButton() {
  // Created in the free area, in front of the overlay, so a tap on it skips instead of advancing
  // the text.
  AnimatedButton& button = CreateTextButton(*_free, "Skip", "skip_tutorial_button");
  theme::Pin(button, {1, 1}, {-160, -100}, {240, 100}).Clicked.Add<&CoachOverlayView::SkipClicked>(this);
  theme::CaptionOf(button).SetSize(46);
}

void CoachOverlayView::AnimateShowText() {
  if (!_messageBox->IsActiveSelf()) return AnimateTapToContinue();
  _textAnimator->AnimateShow([this] { AnimateTapToContinue(); });
}

void CoachOverlayView::AnimateTapToContinue() {
  // Starts from the present alpha, so a second call during the fade goes on from, say, 0.5 and
  // doesn't jump back to 0.
  core::TweenTo(*_tapToContinue, _tapToContinue->alpha, 1, 0.5f).Eased(core::Ease::InOutSine).InRealTime();
}

void CoachOverlayView::AnimateTapToContinueTransition(std::function<void()> callback) {
  PressPrompt(_tapToContinue->GetTransform()).OnEnd(std::move(callback));
}

void CoachOverlayView::HandleOverlayClick() {
  // Without a message box the first tap already goes on, as there is no text to complete.
  if (!_messageBox->IsActiveSelf() || _textAnimator->IsShowingAllText()) return OnOverlayClick();
  _textAnimator->ForceShowText();
  AnimateTapToContinue();
}

// The controller

CoachOverlayViewController::CoachOverlayViewController(const Services& services, const CoachMessage& message)
    : ViewControllerImplementation(CoachOverlayView::Create()),
      _waitsForTap(!message.IsFloating),
      _staysAfterTap(message.StaysAfterTap) {
  TView().SetupCoach(services, *GetTutorialAssets(services));
  TView().SetupMessage(message);
  // The view raises this only once the whole text stands, so the controller needn't tell first
  // taps from second ones.
  TView().OnOverlayClick.Add<&CoachOverlayViewController::ExecuteDismiss>(this);
  if (message.CanRecover) OfferEarlierAccount(services, TView().FreeArea(), *this);
}

void CoachOverlayViewController::Present() {
  // The cursor is released only while a tap is awaited, and Dismiss suppresses it again. Both test
  // the same constant, so a floating message never touches the cursor.
  if (_waitsForTap) presentation::GestureRecognizer::SetCursorSuppressed(false);
  TView().AnimateShowText();
}

void CoachOverlayViewController::Dismiss() {
  if (_waitsForTap) presentation::GestureRecognizer::SetCursorSuppressed(true);
}

void CoachOverlayViewController::ExecuteDismiss() {
  // Further taps during the press animation do nothing. The flag is never reset, so an overlay
  // that stays after the tap raises Dismissed just once too.
  if (std::exchange(_isLeaving, true)) return;
  TView().AnimateTapToContinueTransition([this] {
    // Closing comes before the event, so listeners to Dismissed run when the overlay has already
    // been told to go.
    if (!_staysAfterTap) SelfDismiss();
    Dismissed();
  });
}

CoachOverlayIntroViewController::CoachOverlayIntroViewController(const Services& services,
                                                                 const CoachMessage& message, bool canSkip)
    : CoachOverlayViewController(services, message), _services(services) {
  TView().SkipClicked.Add<&CoachOverlayIntroViewController::OnSkip>(this);
  const auto& settings = services->Configuration->RemoteConfiguration().TutorialConfiguration;
  // The caller and the remote configuration must both agree. If either says no, there is no button
  // and SkipClicked is never raised.
  if (canSkip && settings.SkipOnboardingTutorialEnabled) TView().ShowSkipButton();
}

void CoachOverlayIntroViewController::Present() {
  CoachOverlayViewController::Present();
  _services->Analytics->LoadingFinished(/*isOnboarding=*/true,
                                        support::ConnectionUIHandler::GetAndResetRetryBackoff());
}

void CoachOverlayIntroViewController::OnSkip() {
  using Make = GenericPopupFactory;
  const auto popup = core::Make<GenericPopupViewController>();
  popup->SetupTwoButtons(
      {Localizer::Localize("skip_tutorial_title"), Localizer::Localize("skip_tutorial_description")},
      Make::CreateCancelButton(Localizer::Localize("popup_button_no")),
      Make::CreateConfirmButton(Localizer::Localize("skip_tutorial_button"),
                                [self = core::Ref<CoachOverlayIntroViewController>(this)] {
                                  // The popup's button may be pressed when this controller no
                                  // longer exists; the reference is then empty and nothing is
                                  // skipped. The other two buttons get no action here, so they
                                  // leave the onboarding as it is.
                                  if (self) self->SkipOnboarding().Forget();
                                }),
      Make::CreateCloseButton());
  PresentViewController(popup);
}

core::Task<> CoachOverlayIntroViewController::SkipOnboarding() {
  const core::Task<> skipping = CreateTutorialClient(_services)->SkipOnboarding();
  // The event is logged and the game restarted only after the client's task has finished, so the
  // restart can't overtake the request.
  co_await skipping;
  _services->Analytics->LogSkippedOnboardingTutorial();
  // Copied into a local, so the callback outlives this controller if the restart tears the screens
  // down. An empty one means no restart.
  if (const auto restart = _services->RestartGame) restart();
}

std::shared_ptr<CoachOverlayViewController> CreateCoachOverlayViewController(const Services& services,
                                                                             const CoachMessage& message) {
  // Makes the plain overlay, which has no skip button.
  return core::Make<CoachOverlayViewController>(services, message);
}

}  // namespace ui
