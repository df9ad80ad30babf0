/*
 * Builds the buttons of the chat panel and reports their clicks. Create makes the object with its
 * ui::Button and must come before Setup, which fills in the content and subscribes to that button.
 * A click then hands the stored id to the callback. Enable and Disable switch the flag in the base
 * class first, then change the look.
 */
#include "presentation/hud/expressions/expression_buttons.h"

#include "ui/kit/grayscale.h"
#include "ui/kit/localization/localizer.h"
#include "ui/sound/button_sound_player.h"
#include "ui/theme/widgets.h"

namespace presentation {

void ExpressionButton::Setup(const std::string& id, Callback callback) {
  GetObject().name = _id = id;
  _callback = std::move(callback);
  // Adds another handler on each call, so a button should be set up once.
  Own(GetObject().Get<ui::Button>()->Clicked.Add([this] { OnClick(); }));
}

void ExpressionButton::OnClick() {
  // A disabled button still takes the click, and answers with the blocked sound instead of
  // sending.
  ui::ButtonSoundPlayer::PlaySound(_isEnabled ? ui::ButtonSoundType::Default : ui::ButtonSoundType::Blocked);
  if (_isEnabled) _callback(_id);
}

EmojiButtonView& EmojiButtonView::Create(core::Transform& parent) {
  constexpr float size = 128;
  ui::Image& image = ui::theme::CreateIcon(parent, "", size);
  image.takesTouches = true;
  image.GetObject().Add<ui::Button>();
  auto& view = image.GetObject().Add<EmojiButtonView>();
  view._emojiImage = &image;
  return view;
}

void EmojiButtonView::Setup(const std::string& emojiId, std::shared_ptr<ui::Sprite> sprite,
                            Callback callback) {
  _emojiImage->sprite = std::move(sprite);
  ExpressionButton::Setup(emojiId, std::move(callback));
}

void EmojiButtonView::Enable() {
  ExpressionButton::Enable();
  // Removes the grayscale material that Disable sets.
  _emojiImage->material = nullptr;
}

void EmojiButtonView::Disable() {
  ExpressionButton::Disable();
  _emojiImage->material = ui::Grayscale();
}

SpeechBubbleButtonView& SpeechBubbleButtonView::Create(core::Transform& parent) {
  ui::Image& body = ui::theme::CreatePanel(parent, {318, 96}, ui::theme::Row);
  body.GetObject().Add<ui::Button>();
  auto& view = body.GetObject().Add<SpeechBubbleButtonView>();
  view._btBg = &body;
  view._message = &ui::theme::CreateText(body, "", ui::theme::Strong(ui::theme::Ink, 38));
  view._message->GetRect().Fill(16, 0, 16, 0);
  return view;
}

void SpeechBubbleButtonView::Setup(const std::string& messageId, const std::string& message,
                                   Callback callback) {
  ui::Localizer::ApplyLocalization(_message.Get(), ui::LocalizedString(message));
  ExpressionButton::Setup(messageId, std::move(callback));
}

void SpeechBubbleButtonView::SetupOffset(float offset) {
  // The shift is added to the current offset, so calls add up: -25 twice moves the button 50 to
  // the left.
  const core::Vector2 place = _btBg->GetRect().Offset();
  _btBg->GetRect().SetOffset({place.x + offset, place.y});
}

void SpeechBubbleButtonView::Enable() {
  ExpressionButton::Enable();
  _message->color.a = _btBg->color.a = 1;
}

void SpeechBubbleButtonView::Disable() {
  ExpressionButton::Disable();
  // Only the alpha changes, so Enable can restore the look by setting it to 1.
  _message->color.a = 0.4f;
  _btBg->color.a = 0.6f;
}

}  // namespace presentation
