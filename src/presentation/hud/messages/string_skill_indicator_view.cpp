/*
 * Builds and plays the label that tells what was special about a stroke. The view sits on an outer
 * object, while the text and its animation belong to a label inside it. Each Play method picks a
 * text key and a color, and Show applies both before it starts the animation.
 */
#include "presentation/hud/messages/string_skill_indicator_view.h"

#include "engine/ui/enclosures.h"
#include "presentation/gameplay_assets_factory.h"
#include "presentation/hud/messages/capitals.h"
#include "presentation/hud/messages/word_animation.h"
#include "ui/theme/widgets.h"

namespace presentation {

using ui::RectTransform;
using ui::theme::Tone;

StringSkillIndicatorView& GameplayAssetsFactory::CreateStringSkillIndicatorView() const {
  RectTransform& place = RectTransform::Create("StringSkillIndicatorView", nullptr);
  RectTransform& label = RectTransform::Create("StrokeTypeLabel", &place);
  label.SetSize({620, 110});
  label.SetOffset({0, -20});  // over the name of the stroke
  core::SceneObject& object = label.GetObject();
  object.Add<ui::Group>().takesTouches = false;

  auto& view = place.GetObject().Add<StringSkillIndicatorView>();
  view._strokeTypeLabel = &ui::theme::CreateText(label, "", ui::theme::Title(64));
  view._animation = &object.Add<WordAnimation>();
  view._animation->rise = 50;
  // Hides just the label; the outer object with the view stays active.
  object.SetActive(false);
  return view;
}

void StringSkillIndicatorView::PlayCritical() { Show("attribute_critical_buff_label", Tone::Orange.Fill()); }
void StringSkillIndicatorView::PlayQuickCatchAnimation() {
  Show("attribute_quick_catch_label", Tone::Volley.Fill());
}
void StringSkillIndicatorView::PlayLongCatchAnimation() {
  Show("attribute_long_catch_label", Tone::Backhand.Fill());
}
// Shared by the catches of all four stroke types, which therefore look alike.
void StringSkillIndicatorView::PlayGreatCatch() {
  Show("attribute_plus_precision_label", Tone::Green.Fill());
}

void StringSkillIndicatorView::Show(std::string_view key, const ui::Fill& colors) {
  // The fill is replaced each time, since one text serves every kind of message.
  _strokeTypeLabel->look.fill = colors;
  ui::Localizer::ApplyLocalization(_strokeTypeLabel.Get(), InCapitals(key));
  // Measured after the new text is set, so that the size fits this word and not the last one.
  _animation->PlayBesidePlayer(_strokeTypeLabel->Layout().Size(), isOpponent);
}

}  // namespace presentation
