/*
 * Builds the umpire's view and decides where each call appears. While the scene has a review
 * camera, the word becomes a stamp; otherwise it plays over the bounce, or in the usual place if
 * no bounce was given or there is no main camera.
 */
#include "presentation/hud/messages/referee_message_view.h"

#include "engine/core/scene.h"
#include "engine/render/camera.h"
#include "engine/ui/rect_transform.h"
#include "presentation/camera/official_review_camera.h"
#include "presentation/gameplay_assets_factory.h"
#include "presentation/hud/follow_player_visual_system.h"
#include "presentation/hud/messages/referee_message_vfx.h"
#include "presentation/hud/messages/verdict_stamp.h"
#include "ui/kit/localization/localizer.h"

namespace presentation {

using core::Vector3;

RefereeMessageView& GameplayAssetsFactory::CreateRefereeMessageView() const {
  ui::RectTransform& screen = ui::RectTransform::Create("RefereeMessageView", nullptr);
  screen.Fill();
  auto& view = screen.GetObject().Add<RefereeMessageView>();
  view._refereeMessageVfx = &RefereeMessageVFX::Create(screen);
  view._stamp = &VerdictStamp::Create(screen);
  return view;
}

void RefereeMessageView::Call(std::string_view key, const ui::theme::Tone& stamp) {
  const ui::LocalizedString word = ui::Localizer::Localize(key);
  const render::Camera* camera = render::Camera::Main();
  // Emptied before the branches, so that a bounce serves one call only. Left in place during a
  // review, it would misplace a later call.
  const auto bounce = std::exchange(_bounce, std::nullopt);
  if (const core::Ref<OfficialReviewCameraView> review = core::Scene::FindFirst<OfficialReviewCameraView>())
    return _stamp->Show(word, stamp, [review, &stamp] {
      // The stamp runs this later, when the camera's view may be gone. `stamp` is held by
      // reference, so callers must pass a tone that outlives the animation.
      if (review) review->ShowVerdict(stamp);
    });
  if (!bounce || !camera) return _refereeMessageVfx->ShowMessageAnimated(word);
  const Vector3 place =
      FollowPlayerVisualSystem::GetScreenPosition(*ui::RectTransform::Of(&GetTransform()), *camera, *bounce);
  _refereeMessageVfx->ShowMessageAnimatedOver(word, {place.x, place.y});
}

}  // namespace presentation
