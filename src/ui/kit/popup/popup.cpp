/*
 * Assembles the parts that popups share and runs their entrance and exit. Build stacks a blur, a
 * dark background and the panel in that order, then sets up one FxActionPlayer that Enter plays
 * forwards and Leave backwards. Subclasses add widgets to the panel afterwards. Clicks on the
 * close button, and on the background if enabled, raise the same CloseClicked event, which the
 * controller answers.
 */
#include "ui/kit/popup/popup.h"

#include "engine/ui/enclosures.h"
#include "engine/ui/input_field.h"
#include "engine/ui/layout.h"
#include "ui/kit/fx/fx_action_player.h"
#include "ui/kit/fx/fx_effects.h"
#include "ui/kit/image_blur.h"
#include "ui/kit/localization/localization.h"
#include "ui/kit/localization/localization_support.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/theme/widgets.h"

namespace ui {

namespace {

constexpr double kEnterSeconds = 0.3;  // leaving takes half as long

// The popup is opaque after half of the time, so that players see the panel spring up.
std::shared_ptr<const FxEffect> Appear() {
  // One effect is shared by all popups. It is const once built, so no popup can change it for the
  // others.
  static const auto effect = [] {
    auto fade = std::make_shared<FxAlphaEffect>();
    fade->EaseCurve = core::Curve::Linear({{0, 0}, {0.5f, 1}});
    return fade;
  }();
  return effect;
}

std::shared_ptr<const FxEffect> SpringUp() {
  static const auto effect = [] {
    auto scale = std::make_shared<FxScaleEffect>();
    scale->StartScale = {0.75f, 0.75f, 1};
    // The curve overshoots: at 0.6 of the time it reaches 1.12, which makes the scale 0.75 + 0.25
    // * 1.12 = 1.03 before it settles at 1. Clamp must be off, or the overshoot would be cut.
    scale->EaseCurve = core::Curve({{0, 0, 0, 3.2f}, {0.6f, 1.12f}, {1, 1}});
    scale->Clamp = false;
    return scale;
  }();
  return effect;
}

core::SceneObject& HeaderOf(const Text& title) { return title.GetTransform().Parent()->GetObject(); }

// Takes a widget out of its parent's layout, so that the column neither moves it nor reserves room
// for it.
void StandApart(const core::Behaviour& widget) {
  SizeHints hints;
  hints.ignored = true;
  theme::RectOf(widget).SetHints(hints);
}

}  // namespace

PopupView::~PopupView() = default;

void PopupView::SetRTLLayout() { theme::RectOf(*this).SetMirrored(true); }

void PopupView::Build(std::string_view titleKey, float height) {
  if (LocalizationSupport::IsRightToLeft(Localization::GetSelectedLanguageEnum())) SetRTLLayout();
  RectTransform& blur = RectTransform::Create("Blur", &GetTransform());
  blur.Fill();
  blur.GetObject().Add<ImageBlur>();
  _background = &theme::CreatePanel(*this, {}, theme::Backdrop).GetRect();
  _background->Fill();
  _background->GetObject().name = "Background";
  const theme::PopupFrame frame = theme::CreatePopup(*this, "", height);
  _title = &frame.title;
  _title->GetObject().name = "Title";
  if (titleKey.empty())
    HeaderOf(frame.title).SetActive(false);
  else
    SetTitle(Localizer::Localize(titleKey));
  _panel = &frame.panel.GetRect();
  auto& close = theme::CreateCloseButton<AnimatedButton>(frame.panel);
  close.GetObject().name = "Close";
  close.Clicked.Add<&PopupView::CloseClicked>(this);
  _closeButton = &close;
  SetupCloseButton(true);

  if (height == 0) {
    StandApart(*HeaderOf(frame.title).Get<Image>());
    StandApart(close);
    // The header is outside the column, so the top padding makes room for it: 162 + 56 = 218.
    frame.panel.GetObject().Add<Column>(
        StackStyle{.spacing = 52, .padding = {64, 64, 64, HeaderHeight + 56}});
    // Only the height follows the content; the width stays as it was created.
    _panel->FitContent(false, true);
  }

  _group = &GetObject().Add<Group>();
  auto& transition = GetObject().Add<FxActionPlayer>();
  transition.blockInput = true;
  transition.AddAction({Appear(), &GetObject(), kEnterSeconds});
  // The fade covers the whole popup but the spring only the panel, so the blur and background
  // don't change size.
  transition.AddAction({SpringUp(), &_panel->GetObject(), kEnterSeconds});
  _transitionEnter = &transition;
}

Text& PopupView::AddText(std::string_view textKey, const theme::Lettering& lettering) {
  Text& text = CreateLocalizedText(Panel(), textKey, lettering);
  text.GetRect().SetHints({.flexible = {1, -1}});
  return text;
}

AnimatedButton& PopupView::AddButton(std::string name, std::string_view textKey, core::Event<>& clicked,
                                     const theme::ButtonStyle& style) {
  AnimatedButton& button = CreateTextButton(Panel(), std::move(name), textKey, style);
  theme::RectOf(button).SetSize({640, theme::ButtonHeight});
  // The event is captured by reference and must outlive the button. An event that is a member of
  // the popup's view does.
  Own(button.Clicked.Add([&clicked] { clicked(); }));
  return button;
}

void PopupView::SetTitle(const LocalizedString& title) {
  // Build hides the header when the title key is empty, so a title set later has to bring it back.
  HeaderOf(*_title).SetActive(true);
  Localizer::ApplyLocalization(_title.Get(), title);
}

void PopupView::SetupCloseButton(bool isShown, ButtonSoundType sound) {
  _closeButton->GetObject().SetActive(isShown);
  _closeButton->SoundType = sound;
}

void PopupView::CloseOnBackgroundTouch(bool closes) {
  auto* background = _background->GetObject().Get<AnimatedButton>();
  // The button is added on the first call only; later calls just switch it, so a touch never
  // raises CloseClicked twice.
  if (!background) {
    background = &_background->GetObject().Add<AnimatedButton>();
    background->ScaleFactor = 1;
    background->SoundType = ButtonSoundType::Back;
    background->Clicked.Add<&PopupView::CloseClicked>(this);
  }
  background->SetInteractable(closes);
}

void PopupView::StayAboveKeyboard(float gap) {
  const core::Rect keyboard = InputField::KeyboardArea();
  // The offset that lifts the panel's lower edge to `gap` above the keyboard. The maximum with 0
  // below keeps a low keyboard from pulling the panel down: a top at -500, a gap of 40 and a
  // height of 600 give -160, so the panel stays put.
  const float least = keyboard.YMax() + gap + Panel().Size().y / 2;
  Panel().SetOffset({0, keyboard.height > 0 ? std::max(0.f, least) : 0});
}

void PopupView::Enter() {
  _transitionEnter->Play();
  _group->alpha = 0;  // the popup may be drawn before its effects begin
}

void PopupView::Leave(std::function<void()> then) {
  // `then` is called without a check, so it must not be null.
  if (!_transitionEnter->IsRunning()) return then();  // nobody would see the popup leave
  _group->interactable = false;
  _transitionEnter->PlayReverse(0, std::move(then));
}

}  // namespace ui
