/*
 * Lets up to three texts rise from a point and fade a little, then hides them. Every public method
 * ends up in Rise, which shows the texts it is given, resets their place and opacity, and starts
 * the movement; only then does the method fill in words, colours and offsets. That order matters,
 * since Rise would undo the offsets. One object serves one hit at a time, and a new one replaces
 * the last.
 */
#include "presentation/aim/target_hit_visual.h"

#include "engine/core/scene_object.h"
#include "engine/core/tween.h"
#include "engine/render/text.h"
#include "presentation/effects/scene_behaviours.h"
#include "presentation/gameplay_assets_factory.h"
#include "ui/kit/localization/localizer.h"
#include "ui/theme/colors.h"

namespace presentation {

using core::Color;
using core::Vector3;

namespace {

constexpr float kPointsSize = 40;  // text size, as in the configuration of targets
constexpr float kMetresPerSize = 0.02f;
constexpr float kLineHeight = 0.7f;

}  // namespace

TargetHitVisual& GameplayAssetsFactory::CreateTargetHitVisual() const {
  core::SceneObject& object = core::SceneObject::Create("TargetHitVisual");
  object.Add<Billboard>();
  auto& visual = object.Add<TargetHitVisual>();
  // Stays hidden until Rise activates it.
  object.SetActive(false);
  return visual;
}

void TargetHitVisual::Awake() {
  const auto create = [this](const char* name) {
    auto& text = core::SceneObject::Create(name, &GetTransform()).Add<render::TextRenderer>();
    text.size = kPointsSize * kMetresPerSize;
    return &text;
  };
  _textPoints = create("Points");
  _textMultiplier = create("Multiplier");
  _textShotSpeed = create("ShotSpeed");
}

void TargetHitVisual::Rise(Vector3 position, std::initializer_list<Text> words, float seconds) {
  constexpr float height = 2, faded = 0.7f;
  // Goes through all three, because the call before may have shown other texts or moved them.
  for (const Text& text : {_textPoints, _textMultiplier, _textShotSpeed}) {
    text->GetObject().SetActive(std::ranges::find(words, text) != words.end());
    text->GetTransform().SetLocalPosition({});
    text->color.a = 1;
  }
  // An earlier rise may still be under way. It would pull the words back to its own path and hide
  // them too soon.
  core::Tween::KillAll(*this);
  GetObject().SetActive(true);
  GetTransform().SetPosition(position);
  core::Tween::Run(*this, seconds, [this, position](float t) {
    // `height` is a height in the world, not a distance: from y = 0.5 the words are at 1.25
    // halfway through.
    GetTransform().SetPosition({position.x, core::Lerp(position.y, height, t), position.z});
    for (const Text& text : {_textPoints, _textMultiplier, _textShotSpeed})
      text->color.a = core::Lerp(1, faded, t);
  }).OnEnd([this] { GetObject().SetActive(false); });
}

void TargetHitVisual::PlayHitAnimation(Vector3 position, int32_t pointsBase, int32_t multiplier,
                                       const ui::LocalizedString& message, Color messageColor) {
  Rise(position, {_textPoints, _textMultiplier, _textShotSpeed});
  _textPoints->text = std::to_string(pointsBase);
  _textMultiplier->text = "x" + std::to_string(multiplier);
  ui::Localizer::ApplyLocalization(_textShotSpeed.Get(), message);
  _textMultiplier->color = _textShotSpeed->color = messageColor;
  // The speed message stands above the points and the multiplier below, each one line away. All
  // three move together, as Rise moves only their parent.
  _textMultiplier->GetTransform().SetLocalPosition({0, -kLineHeight, 0});
  _textShotSpeed->GetTransform().SetLocalPosition({0, kLineHeight, 0});
}

void TargetHitVisual::PlayHitAnimationText(Vector3 position, const ui::LocalizedString& text, float size) {
  Rise(position, {_textPoints});
  ui::Localizer::ApplyLocalization(_textPoints.Get(), text);
  _textPoints->size = size * kMetresPerSize;
}

// Uses two texts, because a text has only one colour.
void TargetHitVisual::PlayHitAnimationCount(Vector3 position, int32_t hits, size_t targets, float size) {
  constexpr Color green = ui::theme::Rgb(0x4DFD3A);
  constexpr float seconds = 1.5f;
  Rise(position, {_textPoints, _textMultiplier}, seconds);
  _textPoints->text = std::to_string(hits);
  _textPoints->color = green;
  _textMultiplier->text = "/" + std::to_string(targets);
  _textPoints->size = _textMultiplier->size = size * kMetresPerSize;
  // Measured only now, because the widths depend on the words and sizes set above.
  const float own = _textPoints->Measure().x, rest = _textMultiplier->Measure().x;
  // Centres the pair as if it were one text. With widths 1 and 2 the middles are at -1 and 0.5, so
  // the texts cover -1.5 to -0.5 and -0.5 to 1.5 and meet without a gap.
  _textPoints->GetTransform().SetLocalPosition({-rest / 2, 0, 0});
  _textMultiplier->GetTransform().SetLocalPosition({own / 2, 0, 0});
}

void TargetHitVisual::PlayHitAnimationScoreOnly(Vector3 position, int32_t points) {
  PlayHitAnimationText(position, ui::Localizer::Localize(std::to_string(points)), kPointsSize);
}

void TargetHitVisual::PlayStrokeSpeedTextOnly(Vector3 position, const ui::LocalizedString& message) {
  Rise(position, {_textShotSpeed});
  ui::Localizer::ApplyLocalization(_textShotSpeed.Get(), message);
}

}  // namespace presentation
