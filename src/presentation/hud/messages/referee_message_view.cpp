#include "presentation/hud/messages/referee_message_view.h"

#include "engine/render/camera.h"
#include "engine/ui/rect_transform.h"
#include "presentation/gameplay_assets_factory.h"
#include "presentation/hud/follow_player_visual_system.h"
#include "presentation/hud/messages/referee_message_vfx.h"
#include "ui/kit/localization/localizer.h"

namespace presentation {

using core::Vector3;

RefereeMessageView& GameplayAssetsFactory::CreateRefereeMessageView() const {
  ui::RectTransform& screen = ui::RectTransform::Create("RefereeMessageView", nullptr);
  screen.Fill();
  auto& view = screen.GetObject().Add<RefereeMessageView>();
  view._refereeMessageVfx = &RefereeMessageVFX::Create(screen);
  return view;
}

void RefereeMessageView::Call(std::string_view key) {
  const ui::LocalizedString word = ui::Localizer::Localize(key);
  const render::Camera* camera = render::Camera::Main();
  const auto bounce = std::exchange(_bounce, std::nullopt);
  if (!bounce || !camera) return _refereeMessageVfx->ShowMessageAnimated(word);
  const Vector3 place =
      FollowPlayerVisualSystem::GetScreenPosition(*ui::RectTransform::Of(&GetTransform()), *camera, *bounce);
  _refereeMessageVfx->ShowMessageAnimatedOver(word, {place.x, place.y});
}

}  // namespace presentation
