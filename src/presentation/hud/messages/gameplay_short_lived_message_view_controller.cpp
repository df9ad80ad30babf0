/*
 * Creates the match's short hint: the view is made first, at a fixed height, and its new
 * controller is then handed to the caller as a shared pointer.
 */
#include "presentation/hud/messages/gameplay_short_lived_message_view_controller.h"

#include "presentation/gameplay_assets_factory.h"

namespace presentation {

std::shared_ptr<GameplayShortLivedMessageViewController> GameplayAssetsFactory::CreateShortLivedMessage()
    const {
  constexpr float height = 0.48f;  // below the calls and the score
  return std::make_shared<GameplayShortLivedMessageViewController>(
      ui::ShortLivedMessageView::Create("GameplayShortLivedMessageView", height));
}

}  // namespace presentation
