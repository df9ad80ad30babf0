/*
 * Builds a golden goal message that stays inactive until it is played, and leaves its coming,
 * resting and fading to WordAnimation. The text is localized once, at creation.
 */
#include "presentation/hud/scores/football_goal_banner_view.h"

#include "engine/core/scene_object.h"
#include "engine/ui/enclosures.h"
#include "presentation/hud/messages/capitals.h"
#include "presentation/hud/messages/word_animation.h"
#include "ui/theme/widgets.h"

namespace presentation {

FootballGoalBannerView& FootballGoalBannerView::Create(core::Transform& parent) {
  constexpr float above = 262, size = 190;
  ui::RectTransform& place = ui::RectTransform::Create("FootballGoalBannerView", &parent);
  place.SetSize({1000, 230});
  // Set before WordAnimation is added, as its Awake takes this offset as the place to play at.
  place.SetOffset({0, above});
  core::SceneObject& object = place.GetObject();
  object.Add<ui::Group>().takesTouches = false;
  ui::theme::CreateText(place, InCapitals("football_tournament_goal").Text, ui::theme::GoldTitle(size));
  auto& banner = object.Add<FootballGoalBannerView>();
  banner._messageAnimation = &object.Add<WordAnimation>();
  object.SetActive(false);
  return banner;
}

void FootballGoalBannerView::DisplayGoalMessage() { _messageAnimation->Play(); }
// Cuts the message off without a fade; the next Play kills the old sequence and starts afresh.
void FootballGoalBannerView::StopGoalMessage() { GetObject().SetActive(false); }

}  // namespace presentation
