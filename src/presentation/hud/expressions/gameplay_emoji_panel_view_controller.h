/*
 * Connects the chat panel's view to the emoji data and to the flow of screens. Setup fills the
 * view with content, presenting opens the panel, and a back action is passed on to the view.
 */
#pragma once

#include "presentation/hud/expressions/gameplay_emoji_panel_view.h"
#include "ui/framework/view_controller.h"

namespace presentation {

class EmojiAssetsCollection;
class EmojiAssetsFactory;

class GameplayEmojiPanelViewController final
    : public ui::ViewControllerImplementation<GameplayEmojiPanelView> {
 public:
  GameplayEmojiPanelViewController(std::shared_ptr<const EmojiAssetsCollection> emojiAssetsCollection,
                                   std::shared_ptr<const EmojiAssetsFactory> emojiAssetsFactory,
                                   GameplayEmojiPanelView& view);
  void Setup(const ExpressionButton::Callback& messageCallback, std::function<void()> muteCallback,
             bool mute);

 protected:
  void Present() override { TView().DisplayEmojiPanelView(); }
  void Back() override { TView().OnBackPressed(); }

 private:
  // Shared ownership keeps both sources alive as long as this controller, so Setup can read them
  // at any time.
  const std::shared_ptr<const EmojiAssetsCollection> _emojiAssetsCollection;
  const std::shared_ptr<const EmojiAssetsFactory> _emojiAssetsFactory;
};

}  // namespace presentation
