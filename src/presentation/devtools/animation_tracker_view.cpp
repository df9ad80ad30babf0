/*
 * Writes on the screen which clips an Animator is blending at the moment. Create makes the label
 * and remembers the animator; Update then builds the whole text anew from the layers of the
 * animator's controller.
 */
#include "presentation/devtools/animation_tracker_view.h"

#include "engine/animation/animator.h"
#include "engine/core/format.h"
#include "ui/theme/widgets.h"

namespace devtools {

AnimationTrackerView& AnimationTrackerView::Create(core::Transform& screen, animation::Animator& animator) {
  ui::RectTransform& place = ui::RectTransform::Create("AnimationTrackerView", &screen);
  auto& view = place.GetObject().Add<AnimationTrackerView>();
  ui::theme::Place(view, {0, -560}, {1060, 300});  // at the player's feet
  view._label = &ui::theme::CreateText(place, "", ui::theme::Number(30).At(ui::Align::Left).Wrapped());
  view._animator = &animator;
  return view;
}

void AnimationTrackerView::Update() {
  // Without an animator or a controller, the last text stays.
  if (!_animator || !_animator->GetController()) return;
  std::string text;
  std::vector<float> weights;
  const auto& layers = _animator->GetController()->layers;
  for (size_t i = 0; i < layers.size(); ++i) {
    // The animator tells its current state by name, so the state that holds the clips has to be
    // looked up in the layer.
    const auto playing = [&](const animation::State& state) {
      return _animator->Current(i).state == state.name;
    };
    const auto state = std::ranges::find_if(layers[i].states, playing);
    // Such a layer gets no line, so a line's place in the text doesn't tell the layer's index.
    if (state == layers[i].states.end() || state->motion.entries.empty()) continue;
    const animation::Motion& motion = state->motion;
    // Fills weights from the motion's two parameters; weights[k] belongs to entries[k]. The vector
    // is reused from layer to layer.
    motion.Weights({_animator->GetFloat(motion.x), _animator->GetFloat(motion.y)}, weights);
    std::string clips;
    // Clips without weight are left out, and a plus goes before each but the first, as in "0.7 *
    // Run + 0.3 * Walk".
    for (size_t k = 0; k < motion.entries.size(); ++k)
      if (weights[k] > 0)
        clips += core::FormatPositional(clips.empty() ? "{0:0.0} * {1}" : " + {0:0.0} * {1}",
                                        {weights[k], motion.entries[k].clip->name});
    text += core::FormatPositional("{0} * ({1})\n", {_animator->GetLayerWeight(i), clips});
  }
  _label->SetText(text);
}

}  // namespace devtools
