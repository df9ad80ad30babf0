/*
 * Builds a speech bubble from a root, a panel inside it, and a background and a message inside the
 * panel. Create leaves the object inactive. ApplySetup then arranges the parts from a set of
 * values, and ShowText fills in the message before it calls ShowAnew.
 */
#include "presentation/hud/expressions/speech_bubble.h"

#include "presentation/hud/expressions/bubble_position_calculator.h"
#include "ui/kit/localization/localizer.h"
#include "ui/theme/widgets.h"

namespace presentation {

using ui::RectTransform;

SpeechBubble& SpeechBubble::Create() {
  constexpr core::Vector2 size{356, 124}, textSize{297, 64}, tipPlace{52, 2};
  RectTransform& root = RectTransform::Create("SpeechBubble", nullptr);
  root.SetSize(size);
  root.GetObject().SetActive(false);
  auto& bubble = root.GetObject().Add<SpeechBubble>();

  RectTransform& panel = RectTransform::Create("SpeechPanel", &root);
  panel.SetSize(size);
  bubble._speechPanel = &panel;

  // The bubble's tip is at the lower left. For the opponent, the background is mirrored.
  ui::Image& body = ui::theme::CreatePanel(panel, size, ui::theme::Tooltip);
  body.takesTouches = false;
  body.GetRect().SetAnchors({0, 0}, {0, 0});
  bubble._background = &body.GetRect();
  // The tip is a child of the background, so mirroring the background carries the tip to the other
  // side too.
  RectTransform& tip = ui::theme::CreateIcon(body, "bubble_tip", 76).GetRect();
  tip.SetAnchors({0, 0}, {0, 0});
  tip.SetOffset(tipPlace);
  tip.SetLocalRotation(core::Quaternion::Euler({0, 0, -25}));

  // The message is a child of the panel, not of the background; otherwise a mirrored background
  // would mirror its letters as well.
  bubble._message = &ui::theme::CreateText(panel, "", ui::theme::Strong(core::Color::White, 40));
  bubble._message->GetRect().SetAnchors({}, {});
  bubble._message->GetRect().SetSize(textSize);
  return bubble;
}

// Scales the panel, which carries the background, the tip and the message, and leaves the root's
// own scale alone.
void SpeechBubble::SetScale(float scale) { _speechPanel->SetLocalScale({scale, scale, 1}); }

void SpeechBubble::ShowText(const ui::LocalizedString& text) {
  ui::Localizer::ApplyLocalization(_message.Get(), text);
  ShowAnew();
}

void SpeechBubble::ApplySetup(const SpeechBubbleSetup& setup) {
  Root().SetPivot(setup.rootPivot);
  Root().SetAnchors(setup.rootAnchorMin, setup.rootAnchorMax);
  Root().SetOffset(setup.rootAnchoredPosition);
  // The pivot serves as both anchors too, which ties the panel to one point of the root. With {0,
  // 0}, the panel's lower left corner sits at the root's lower left corner, moved by the offset.
  _speechPanel->SetAnchors(setup.speechPanelPivot, setup.speechPanelPivot);
  _speechPanel->SetPivot(setup.speechPanelPivot);
  _speechPanel->SetOffset(setup.speechPanelAnchoredPosition);
  _background->SetPivot(setup.backgroundPivot);
  _background->SetOffset(setup.backgroundAnchoredPosition);
  _background->SetLocalScale(setup.backgroundLocalScale);
  RectTransform& message = _message->GetRect();
  message.SetPivot(setup.messagePivot);
  message.SetAnchors(setup.messageAnchorMin, setup.messageAnchorMax);
  message.SetOffset(setup.messageAnchoredPosition);
  _message->look.fill = setup.messageColor;
}

}  // namespace presentation
