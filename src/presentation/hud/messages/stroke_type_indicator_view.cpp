/*
 * Turns each call into a word, a side and a style for the one StrokeTypeIndicatorVFX that the view
 * holds. Strokes and skills set onRight first, because the effect reads it while it places the
 * word. Outcomes of practice shots take the overload with a colour mode, which sets the side
 * itself. As they share one text, a new word replaces the one still showing.
 */
#include "presentation/hud/messages/stroke_type_indicator_view.h"

#include "engine/ui/rect_transform.h"
#include "presentation/gameplay_assets_factory.h"
#include "presentation/hud/messages/capitals.h"
#include "presentation/hud/messages/stroke_type_indicator_vfx.h"

namespace presentation {

using ColorMode = RainbowTextEffect::ColorMode;

// The root gets no parent here. Its position decides which player the word stands beside, as the
// animation looks for the one nearest to it.
StrokeTypeIndicatorView& GameplayAssetsFactory::CreateStrokeTypeIndicatorView() const {
  ui::RectTransform& place = ui::RectTransform::Create("StrokeTypeIndicatorView", nullptr);
  auto& view = place.GetObject().Add<StrokeTypeIndicatorView>();
  view._strokeTypeIndicatorVfx = &StrokeTypeIndicatorVFX::Create(place);
  return view;
}

void StrokeTypeIndicatorView::ShowStroke(std::string_view key, bool hasSkill, bool isBackhand) {
  // The word goes where the racket isn't. A forehand of the near player gives false, so left; the
  // opponent is mirrored, so his forehand gives true and his backhand false.
  _strokeTypeIndicatorVfx->onRight = isBackhand != isOpponent;
  _strokeTypeIndicatorVfx->ShowMessageAnimated(InCapitals(key), hasSkill, true);
}

void StrokeTypeIndicatorView::ShowSkill(std::string_view key) {
  _strokeTypeIndicatorVfx->onRight = isOpponent;
  _strokeTypeIndicatorVfx->ShowMessageAnimated(InCapitals(key), true, false);
}

void StrokeTypeIndicatorView::PlayServeAnimation(bool hasSkill, int32_t swipePercent) {
  _strokeTypeIndicatorVfx->onRight = isOpponent;
  ui::LocalizedString text = InCapitals("attribute_serve_label");
  // A skill's "+" is put before the whole text, so it marks the stroke's name and not the
  // percentage.
  text.Text += "\n<size=60%>" + std::to_string(swipePercent) + "%</size>";
  _strokeTypeIndicatorVfx->ShowMessageAnimated(text, hasSkill, true);
}

void StrokeTypeIndicatorView::PlayGoalAnimation() {
  _strokeTypeIndicatorVfx->ShowMessageAnimated(InCapitals("football_tournament_goal"), ColorMode::Goal,
                                               false);
}
void StrokeTypeIndicatorView::PlayOnTargetAnimation() {
  _strokeTypeIndicatorVfx->ShowMessageAnimated(InCapitals("free_kick_on_target"), ColorMode::Bonus, false);
}
void StrokeTypeIndicatorView::PlayMissAnimation() {
  _strokeTypeIndicatorVfx->ShowMessageAnimated(InCapitals("referee_message_miss"), ColorMode::Miss, false);
}
void StrokeTypeIndicatorView::PlayBlockedAnimation() {
  _strokeTypeIndicatorVfx->ShowMessageAnimated(InCapitals("free_kick_blocked"), ColorMode::Miss, false);
}
// English, because in Arabic the plus would stand behind the number.
void StrokeTypeIndicatorView::PlayScoreAnimation(int32_t points, bool isBest) {
  // The last argument adds the plus: 50 points appear as "+50".
  _strokeTypeIndicatorVfx->ShowMessageAnimated(
      ui::LocalizedString(std::to_string(points), ui::LanguageEnum::English),
      isBest ? ColorMode::Bonus : ColorMode::Goal, true);
}
void StrokeTypeIndicatorView::PlayAlmostAnimation() {
  _strokeTypeIndicatorVfx->ShowMessageAnimated(InCapitals("bullseye_message_almost"), ColorMode::Miss, false);
}

}  // namespace presentation
