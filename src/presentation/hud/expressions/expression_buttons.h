/*
 * Declares the buttons for emojis and quick messages. The base keeps the id, the callback and the
 * enabled flag, and the two views add their looks. Each view has its own Setup, which ends by
 * calling the protected one.
 */
#pragma once

#include "engine/core/behaviour.h"

namespace ui {
class Image;
class Sprite;
class Text;
}  // namespace ui

namespace presentation {

// Sends the emoji or message that it shows, while the chat is on.
class ExpressionButton : public core::Behaviour {
 public:
  using Callback = std::function<void(const std::string& id)>;

  virtual void Enable() { _isEnabled = true; }
  virtual void Disable() { _isEnabled = false; }
  // Public because the panel also calls it for a gamepad press, which thus gets the same sound and
  // enabled check as a click.
  void OnClick();

 protected:
  void Setup(const std::string& id, Callback callback);

 private:
  std::string _id;
  // Needs a target before an enabled button is clicked, as calling an empty std::function throws.
  Callback _callback;
  bool _isEnabled = true;
};

class EmojiButtonView : public ExpressionButton {
 public:
  static EmojiButtonView& Create(core::Transform& parent);
  void Setup(const std::string& emojiId, std::shared_ptr<ui::Sprite> sprite, Callback callback);
  void Enable() override;
  void Disable() override;

 private:
  core::Ref<ui::Image> _emojiImage;
};

class SpeechBubbleButtonView : public ExpressionButton {
 public:
  static SpeechBubbleButtonView& Create(core::Transform& parent);
  void Setup(const std::string& messageId, const std::string& message, Callback callback);
  void SetupOffset(float offset);  // to the right
  void Enable() override;
  void Disable() override;

 private:
  core::Ref<ui::Image> _btBg;
  core::Ref<ui::Text> _message;
};

}  // namespace presentation
