#pragma once

#include "engine/core/tween.h"
#include "presentation/hud/expressions/expression_buttons.h"
#include "ui/framework/view.h"

namespace ui {
class RectTransform;
}

namespace presentation {

struct EmojiData;
struct SpeechBubbleData;

// The chat button of a match, and the panel that it opens: emojis, quick messages, and the switch for the
// chat.
class GameplayEmojiPanelView : public ui::CanvasView {
 public:
  static GameplayEmojiPanelView& Create();

  // Sprites and messages are in the order of the data that they belong to. Both kinds of buttons call
  // `messageCallback`.
  void SetContent(const std::vector<EmojiData>& emojiData,
                  const std::vector<std::shared_ptr<ui::Sprite>>& emojiSprites,
                  const std::vector<SpeechBubbleData>& speechBubbleData,
                  const std::vector<std::string>& speechBubbleMessages,
                  const ExpressionButton::Callback& messageCallback, bool isMute,
                  std::function<void()> muteCallback);
  // Puts the chat button among those of another screen. `middle` counts from the middle of the screen's lower
  // edge.
  void AttachTo(ui::View& screen, core::Vector2 middle, core::Vector2 size);
  void DisplayEmojiPanelView();
  void HideEmojiPanelView();
  void OnChatButtonClick();
  void OnBlockButtonClick();
  void OnBackPressed();

  bool IsPanelActive() const { return _panelIsActive; }
  int32_t Highlighted() const { return _highlighted; }  // by a gamepad; −1: none

 protected:
  void Update() override;

 private:
  void CreateChatButton();
  void CreatePanel();
  void ShowMuteState(bool isMute);
  void EnablePanel();
  void DisablePanel();
  void CloseOnTouchOutside();
  bool UIClick(core::Vector2 pixel) const;  // on this view
  void FollowGamepad();
  void Highlight(int32_t index);
  int32_t NearestButton(core::Vector2 direction) const;
  void ForEachButton(const std::function<void(ExpressionButton&)>& call);

  core::Ref<ui::Image> _chatButtonImage, _btOnOff;
  core::Ref<core::SceneObject> _panel, _chatBlockedIcon;
  core::Ref<ui::RectTransform> _panelEmojiHolder, _panelSpeechBubbleHolder, _btToggleOnOff;
  core::Ref<core::Tween> _panelAnimation;
  std::vector<core::Ref<ExpressionButton>> _buttons;  // emojis first

  int32_t _highlighted = -1;
  std::function<void()> _muteCallback;
  bool _panelIsActive = false;  // fully open
  float _touchTime = 0;         // seconds of touches elsewhere since it opened
  bool _chatBlocked = false, _openOnCircleRelease = false;
  core::Vector2 _lastDpad;
};

}  // namespace presentation
