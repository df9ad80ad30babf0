/*
 * Draws a message box with a tip and a hand that callers steer over the screen. Two hand images
 * exist, of which one at a time is current, and all placing, fading and moving goes to that one.
 * MoveHand stores a move, and Update carries it out frame by frame until it calls Completed.
 */
#include "ui/screens/tutorial/metagame_overlay.h"

#include "engine/core/time.h"
#include "engine/ui/canvas.h"
#include "ui/kit/localization/localizer.h"
#include "ui/theme/widgets.h"

namespace ui {

using core::Vector2;

MetagameOverlayView& MetagameOverlayView::Create() {
  auto& view = Canvas::Create("MetagameOverlayView").GetObject().Add<MetagameOverlayView>();
  constexpr Vector2 box{780, 200};
  constexpr float tip = 44;
  view._dialog = &RectTransform::Create("Dialog", &view.GetTransform());
  view._dialog->SetSize(box);
  view._tip = &theme::CreatePanel(*view._dialog, {tip, tip}, Surface(core::Color::White).Round(8)).GetRect();
  view._tip->SetLocalRotation(core::Quaternion::Euler({0, 0, 45}));
  Image& panel = theme::CreatePanel(*view._dialog, box, theme::Tooltip);
  panel.GetRect().SetOffset({0, box.y / 2});
  view._message = &theme::CreateText(panel, "", theme::Strong(theme::Ink, 42).Wrapped());
  view._message->GetRect().Fill(40, 20, 40, 20);
  constexpr std::array<float, 2> sizes{220, 190};
  // The order follows HandImageType, as Hand() uses its value as the index: Drag is 220 in size,
  // Pressed 190.
  for (size_t i = 0; i < sizes.size(); ++i) {
    view._hands[i] = &theme::CreateIcon(view, "hand", sizes[i]);
    view._hands[i]->GetObject().name = i == 0 ? "Drag" : "Pressed";
    view._hands[i]->GetObject().SetActive(false);
  }
  for (Image* part : view.GetObject().GetAllInChildren<Image>()) part->takesTouches = false;
  view.ShowDialog(false);
  return view;
}

void MetagameOverlayView::OpenDialog(Vector2 position, const LocalizedString& message,
                                     DialogAnchorType anchor) {
  constexpr float aside = 310;
  const bool isLeft = anchor == DialogAnchorType::Left;
  // For Left, the box moves aside and the tip moves back by as much, so the tip stays at the
  // position. At a scale of 1, x = 500 puts the box at 810 and the tip at 810 - 310 = 500.
  _dialog->SetPosition({position.x + (isLeft ? aside : 0), position.y, 0});
  _tip->SetOffset({isLeft ? -aside : 0, 0});
  Localizer::ApplyLocalization(_message.Get(), message);
  ShowDialog(true);
}

void MetagameOverlayView::ShowDialog(bool isShown) { _dialog->GetObject().SetActive(isShown); }

void MetagameOverlayView::SetHand(Vector2 position, HandImageType image, HandViewType view) {
  ChangeHand(image, view);
  Hand().GetTransform().SetPosition({position.x, position.y, 0});
}

void MetagameOverlayView::ChangeHand(HandImageType image, HandViewType view) {
  // Each image has its own transform, so place and visibility are read from the old hand before
  // _hand changes, and given to the new one after.
  const core::Vector3 place = Hand().GetTransform().Position();
  const bool isShown = Hand().GetObject().IsActiveSelf();
  ShowHand(false);
  _hand = image;
  Hand().GetTransform().SetPosition(place);
  Hand().GetTransform().SetLocalScale({view == HandViewType::Flipped ? -1.f : 1.f, 1, 1});
  ShowHand(isShown);
}

void MetagameOverlayView::ShowHand(bool isShown) { Hand().GetObject().SetActive(isShown); }

void MetagameOverlayView::MoveHand(Vector2 target, HandMove move) {
  // Without a target, _to is a point on the screen. With one, it is an offset from the target's
  // centre.
  _target = nullptr;
  _to = target;
  Begin(std::move(move));
}

void MetagameOverlayView::MoveHand(const RectTransform& target, Vector2 offset, HandMove move) {
  _target = &target;
  _to = offset;
  Begin(std::move(move));
}

// Starts from where the hand is now. A move still under way is replaced, and its Completed is
// never called.
void MetagameOverlayView::Begin(HandMove move) {
  const core::Vector3 place = Hand().GetTransform().Position();
  _from = {place.x, place.y};
  _move = std::move(move);
  _time = 0;
  if (_move.FadeDuration > 0) Hand().color.a = 0;
}

void MetagameOverlayView::Update() {
  _time += core::Time::UnscaledDelta();
  if (_move.FadeDuration > 0) Hand().color.a = std::min(1.f, _time / _move.FadeDuration);
  // A move without a MoveDuration only fades: the hand stays where it is, and Completed isn't
  // called.
  if (_move.MoveDuration <= 0) return;
  const float share = std::min(1.f, _time / _move.MoveDuration);
  // The target is read anew each frame, so the hand still arrives if it moves. A quarter of the
  // way from x = 100 to 500 is 200.
  const Vector2 to = _target ? _target->WorldRect().Center() + _to : _to;
  const Vector2 now = _from + (to - _from) * share;
  Hand().GetTransform().SetPosition({now.x, now.y, 0});
  if (share < 1) return;
  // Cleared before the callback, since clearing it afterwards would cancel a move that the
  // callback begins.
  _move.MoveDuration = 0;
  if (const auto completed = std::exchange(_move.Completed, nullptr)) completed();  // may begin the next move
}

}  // namespace ui
