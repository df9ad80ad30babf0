#pragma once

#include "engine/ui/rect_transform.h"
#include "ui/framework/view.h"
#include "ui/kit/localization/localized_string.h"

namespace ui {

class Image;
class Text;

// A message from the coach, and a hand that callers place, move and fade themselves: for what a
// TutorialOverlayView can't show, such as dragging a card. All positions are on the screen.
class MetagameOverlayView : public CanvasView {
 public:
  enum class HandImageType : uint8_t { Drag, Pressed };
  enum class HandViewType : uint8_t { Normal, Flipped };
  enum class DialogAnchorType : uint8_t { Left, Center };  // the side with the tip

  static MetagameOverlayView& Create();

  void OpenDialog(core::Vector2 position, const LocalizedString& message, DialogAnchorType anchor);
  void ShowDialog(bool isShown);

  void SetHand(core::Vector2 position, HandImageType image, HandViewType view = HandViewType::Normal);
  void ChangeHand(HandImageType image, HandViewType view = HandViewType::Normal);  // keeps its place
  void ShowHand(bool isShown);

  // Durations are in seconds. With a FadeDuration, the hand fades in while it moves.
  struct HandMove {
    float MoveDuration = 0, FadeDuration = 0;
    std::function<void()> Completed = nullptr;
  };
  void MoveHand(core::Vector2 target, HandMove move);
  void MoveHand(const RectTransform& target, core::Vector2 offset, HandMove move);  // follows a moving target

 protected:
  void Update() override;

 private:
  Image& Hand() const { return *_hands[size_t(_hand)]; }
  void Begin(HandMove move);

  core::Ref<RectTransform> _dialog, _tip;
  core::Ref<Text> _message;
  std::array<core::Ref<Image>, 2> _hands;  // by HandImageType
  HandImageType _hand = HandImageType::Drag;
  HandMove _move;
  float _time = 0;  // since the move began
  core::Vector2 _from, _to;
  core::Ref<const RectTransform> _target;
};

}  // namespace ui
