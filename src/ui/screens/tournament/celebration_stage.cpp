/*
 * Stacks the layers of a celebration from back to front: the court with its rays and glow, then
 * the confetti, then the scene with the sparkles. Create() makes the light invisible. SetColors()
 * gives it a hue and Shine() its place and strength, while Approach() scales the ground and the
 * front together to imitate a camera. Callers put their own things into Scene() or into a further
 * body from CreateBody().
 */
#include "ui/screens/tournament/celebration_stage.h"

#include "engine/core/scene_object.h"
#include "foundation/client/safe_area.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/endmatch/falling_confetti.h"
#include "ui/screens/rewards/fitted_body.h"
#include "ui/screens/rewards/prize_card.h"

namespace ui {

using core::Vector2;
using core::Vector3;

static constexpr std::array<Vector2, 5> kSparkles{
    {{-268, -190}, {286, -196}, {-302, 130}, {282, 172}, {-340, -20}}};  // around the light

// Drawings count y downwards, the layout counts it upwards from the centre. In a body of 1125 x
// 2436, {0, 0} becomes {-562.5, 1218}, and {562.5, 1218} becomes {0, 0}.
Vector2 CelebrationStage::At(Vector2 place) {
  return {place.x - FittedBody::Size.x / 2, FittedBody::Size.y / 2 - place.y};
}

RectTransform& CelebrationStage::CreateBody(theme::Parent screen) {
  RectTransform& free = RectTransform::Create("Free", &screen.transform);
  free.Fill();
  auto& safe = free.GetObject().Add<foundation::SafeArea>();
  // The body is fitted into what the safe area leaves at the top and bottom. Bodies made here go
  // through the same steps, which is why they line up.
  safe.top.enabled = safe.bottom.enabled = true;
  return FittedBody::Create(free);
}

Image& CelebrationStage::CreatePlate(theme::Parent body) {
  constexpr core::Color shadow = theme::Shade.WithAlpha(0.55f);
  Image& plate = theme::CreatePanel(body, {},
                                    Surface({theme::Rgb(0x2750AC), theme::Rgb(0x12307A)}, 46)
                                        .Border(6, theme::Rgb(0xFFD23A))
                                        .Shadow(4, 8, shadow));
  plate.takesTouches = false;
  // The text starts empty for the caller to fill. Its left margin of 96 clears the star, which
  // ends at 56 + 62 / 2 = 87.
  theme::CreateText(plate, "", theme::Strong(core::Color::White, 46)).GetRect().Fill(96, 6, 40, 6);
  theme::Pin(theme::CreateIcon(plate, "star"), {0, 0.5f}, {56, 0}, {62, 62});
  MirrorForLanguage(plate);
  return plate;
}

CelebrationStage& CelebrationStage::Create(theme::Parent screen) {
  RectTransform& rect = RectTransform::Create("CelebrationStage", &screen.transform);
  rect.Fill();
  auto& stage = rect.GetObject().Add<CelebrationStage>();
  const auto createLayer = [](const char* name, RectTransform& body) {
    RectTransform& layer = RectTransform::Create(name, &body);
    layer.SetSize(FittedBody::Size);
    return &layer;
  };
  stage._ground = createLayer("Ground", CreateBody(stage));
  stage._court = &CupCourt::Create(*stage._ground);
  stage._rays = &CreateTurningRays(*stage._ground, 3400, core::Color::Clear, 60);
  stage._glow = &theme::CreateIcon(*stage._ground, "glow");
  // The confetti hangs on the stage itself and not on a layer, so Approach() doesn't scale it.
  stage._confetti = &FallingConfetti::Create(stage, FallingConfetti::From::UpperCorners);
  stage._front = createLayer("Front", CreateBody(stage));
  stage._scene = createLayer("Scene", *stage._front);
  for (size_t i = 0; i < kSparkles.size(); ++i)
    stage._sparkles.emplace_back(&theme::CreateIcon(*stage._front, "sparkle"));
  return stage;
}

void CelebrationStage::SetColors(const CupColors& colors, float veil) {
  _court->colors = colors;
  _court->veil = veil;
  // Keeps the alpha, which belongs to Shine(). That way the two methods can be called in either
  // order.
  _rays->color = colors.Rays.WithAlpha(_rays->color.a);
  _glow->color = colors.Rays.WithAlpha(_glow->color.a);
}

void CelebrationStage::Approach(float way) {
  constexpr float nearer = 1.04f;
  // The scale runs from 1 / 1.04, about 0.96, up to 1. The layers thus reach their natural size at
  // the end of the way, where they match the unscaled bodies with words and buttons.
  for (RectTransform* layer : {_ground.Get(), _front.Get()})
    layer->SetLocalScale(Vector3::One * (core::Lerp(1, nearer, way) / nearer));
}

void CelebrationStage::Shine(const Light& light, float shown, float second) {
  _rays->color.a = light.rays * shown;
  _glow->color.a = light.glow * shown;
  theme::Place(*_rays, At(light.at), Vector2{3400, 3400});
  theme::Place(*_glow, At(light.at), Vector2{1240, 1240} * (0.7f + 0.3f * shown));
  for (size_t i = 0; i < _sparkles.size(); ++i) {
    // Each sparkle is 2.1 radians ahead of the one before, so they don't twinkle together. Their
    // size swings between 44% and 100% of 92.
    const float shine = std::sin(second * 2.4f + 2.1f * float(i));
    theme::Place(*_sparkles[i], At(light.at + kSparkles[i]), Vector2{92, 92} * (0.72f + 0.28f * shine));
    // Without rays there are no sparkles, even if the glow is on.
    _sparkles[i]->color.a = light.rays > 0 ? shown * (0.8f + 0.2f * shine) : 0;
  }
}

void CelebrationStage::ThrowConfetti() { _confetti->Play(); }
void CelebrationStage::HideConfetti() { _confetti->GetObject().SetActive(false); }

}  // namespace ui
