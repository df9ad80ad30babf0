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

// The chat button of a match, and the panel that it opens: what can be said, and whether to hear the other.
class GameplayEmojiPanelView : public ui::CanvasView {
 public:
  static GameplayEmojiPanelView& Create();

  // Texts and sprites in the order of what they belong to. Either kind of message goes to `messageCallback`.
  void SetContent(const std::vector<EmojiData>& emojiData,
                  const std::vector<std::shared_ptr<ui::Sprite>>& emojiSprites,
                  const std::vector<SpeechBubbleData>& speechBubbleData,
                  const std::vector<std::string>& speechBubbleMessages,
                  const ExpressionButton::Callback& messageCallback, bool isMute,
                  std::function<void()> muteCallback);
  // Among the buttons of another screen: the middle counts from that of the screen's lower edge.
  void StandOn(ui::View& screen, core::Vector2 middle, core::Vector2 size);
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
