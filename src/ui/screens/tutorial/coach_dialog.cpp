/*
 * Builds the coach's small dialog once, then shows, hides and places it beside a target. Show
 * fills in the text and fades the dialog in, Hide plays the same fade backwards, and Setup works
 * out the position from the target, the hand and the safe area. The root has no size of its own:
 * box and tip hang on its position, which Setup moves.
 */
#include "ui/screens/tutorial/coach_dialog.h"

#include "engine/ui/canvas.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/layout.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/fx/fx_action_player.h"
#include "ui/kit/fx/fx_effects.h"
#include "ui/kit/localization/localization_support.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/tutorial/tutorial_assets.h"
#include "ui/theme/widgets.h"

namespace ui {

using core::Vector2;
using Anchor = TutorialOverlayConfig::DialogAnchorType;

constexpr float kAnchorOffset = 310, kWidth = 800, kTip = 44, kMargin = 30;

CoachDialogView& CoachDialogView::Create(core::Transform& parent, const TutorialAssets& coach) {
  RectTransform& rect = RectTransform::Create("CoachDialog", &parent);
  rect.SetSize({});
  auto& view = rect.GetObject().Add<CoachDialogView>();

  view._tip = &theme::CreatePanel(rect, {kTip, kTip}, Surface(core::Color::White).Round(8));
  view._tip->GetTransform().SetLocalRotation(core::Quaternion::Euler({0, 0, 45}));
  Image& box = theme::CreatePanel(rect, {kWidth, 100}, theme::Tooltip);
  // With the pivot at the bottom middle, the box grows upwards from the root's position. Setup
  // relies on this when it subtracts the height for a dialog below the target.
  box.GetRect().SetPivot({0.5f, 0});
  box.GetRect().FitContent(false, true);
  box.GetObject().Add<Row>(StackStyle{.spacing = 30, .padding = Padding::Sides(30, 30)});
  box.GetObject().name = "Message";
  view._messageBox = &box;
  theme::CreatePortrait(box, coach.CharacterAvatar, 150,
                        coach.IsLegend ? theme::Tone::Gold : theme::Tone::Common);
  // What the dialog covers can still be touched.
  for (Image* image : rect.GetObject().GetAllInChildren<Image>()) image->takesTouches = false;
  view._message = &theme::CreateText(box, "", theme::Strong(theme::Ink, 42).At(Align::Left).Wrapped());
  view._message->GetRect().SetHints({.least = {0, 150}, .flexible = {1, -1}});

  view._roomForClose = &RectTransform::Create("RoomForClose", &box.GetTransform());
  view._roomForClose->SetHints({.least = {20, 0}});
  // Created after the loop that turns touches off, so the button still takes them.
  auto& close = theme::CreateCloseButton<AnimatedButton>(box);
  close.GetObject().name = "Close";
  close.SoundType = ButtonSoundType::Back;
  // The row ignores the button, so RoomForClose keeps 20 units free for it beside the text.
  theme::RectOf(close).SetHints({.ignored = true});
  close.Clicked.Add<&CoachDialogView::CloseClicked>(&view);
  view._closeButton = &close;

  view._group = &rect.GetObject().Add<Group>();
  view._transitions = &rect.GetObject().Add<FxActionPlayer>();
  view._transitions->AddAction({std::make_shared<FxAlphaEffect>(), &rect.GetObject(), 0.2});
  rect.GetObject().SetActive(false);
  return view;
}

void CoachDialogView::Show(const LocalizedString& message, bool canClose) {
  _message->GetRect().SetMirrored(LocalizationSupport::IsRightToLeft(message.Language));
  Localizer::ApplyLocalization(_message.Get(), message);
  for (core::SceneObject* part : {&_closeButton->GetObject(), &_roomForClose->GetObject()})
    part->SetActive(canClose);
  GetObject().SetActive(true);
  _transitions->Play();
  _group->alpha = 0;  // the dialog is drawn once before its transition begins
}

void CoachDialogView::Hide() {
  // The object stays active until the fade has run back, or the dialog would vanish at once.
  _transitions->PlayReverse(0, [this] { GetObject().SetActive(false); });
}

void CoachDialogView::Setup(const RectTransform& target, Vector2 offset, Anchor anchor,
                            const core::Rect& hand) {
  const core::Rect screen = ui::Canvas::SafeArea();
  const Vector2 middle = target.WorldRect().Center(), at = middle + offset;
  const float height = _messageBox->GetRect().Size().y, tip = anchor == Anchor::None ? 0 : kTip / 2;
  const float room = height + tip + kMargin;
  const bool isHandAbove = hand.Center().y > middle.y;
  // Both limits take in the hand. With the target's middle at 1000, an offset of 80 and a hand
  // from 960 to 1200, lower is 920. A box 200 high with a tip needs 252, so on a screen that
  // starts at 0 it fits below, and its bottom lands at 698.
  const float lower = std::min(middle.y - offset.y, hand.YMin()), upper = std::max(at.y, hand.YMax());
  const bool isBelow = isHandAbove ? lower - room > screen.y : upper + room > screen.YMax();

  const float aside = anchor == Anchor::Left ? kAnchorOffset : anchor == Anchor::Right ? -kAnchorOffset : 0;
  // On a screen 1080 wide the dialog's middle may stray 110 from the centre; below a width of 860
  // it stays centred.
  const float sway = std::max(0.f, (screen.width - kWidth) / 2 - kMargin);
  const float x = std::clamp(at.x + aside, screen.Center().x - sway, screen.Center().x + sway);
  const float edge = isBelow ? lower - tip : upper + tip;
  GetTransform().SetPosition({x, isBelow ? edge - height : edge, 0});
  _tip->GetObject().SetActive(anchor != Anchor::None);
  const float reach = kWidth / 2 - kTip * 1.5f;
  // The tip makes up for the clamped x, but stops 66 short of the box's edge, clear of the
  // corners.
  _tip->GetRect().SetOffset({std::clamp(at.x - x, -reach, reach), isBelow ? height : 0});
}

}  // namespace ui
