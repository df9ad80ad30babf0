/*
 * Shows a giant in layers: a picture of the body behind the line, a picture of the fingers in
 * front of it, and a speech bubble on the screen. Create makes only the body, so SetFront has to
 * run before Rise, FallSilent or SetScale, which use the front parts. Rise films body and fingers
 * from the same look, then lets them move in overlapping tweens. The fingers raise Leaned when
 * they land, and the bubble follows if there is a message.
 */
#include "ui/screens/matchmaking/giant_opponent.h"

#include "assets/characters/character.h"
#include "assets/characters/look.h"
#include "engine/core/tween.h"
#include "engine/render/material.h"
#include "engine/render/renderer.h"
#include "engine/ui/layout.h"
#include "presentation/characters/character_menu_visual.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/character_picture.h"

namespace ui {

using core::Vector3;

namespace {

constexpr ModelPicture::Framing kBody{0.88f, 2}, kHand{-0.13f, 0.09f};
// Interface units per metre: 1344 / (2 - 0.88) = 1200. The fingers are sized with the same scale,
// so that they fit the body.
constexpr float kMetre = GiantOpponent::Size.y / (kBody.top - kBody.bottom);

// Thins the outlines: with lines of the usual thickness, the giant would look like a small figure under a
// magnifying glass.
void ThinOutlines(core::SceneObject& model) {
  // Inactive parts are included, so they have thin lines too if they are switched on later. Parts
  // without a material are skipped.
  for (auto* part : model.GetAllInChildren<render::Renderer>(core::Including::Inactive))
    if (!part->SharedMaterials().empty()) part->OwnMaterial().SetFloat("_OutlineWidth", 0.42f);
}

}  // namespace

class GiantOpponent::Fingers : public ModelPicture {
 public:
  static Fingers& Create(theme::Parent parent) {
    // The hand's frame is 0.09 + 0.13 = 0.22 metres high, which gives 264 units, and 316.8 units
    // of width. The pivot lands at 0.13 / 0.22, about 0.59 of the height, where the frame's zero
    // height is.
    constexpr float height = kMetre * (kHand.top - kHand.bottom);
    auto& fingers = CreatePicture<Fingers>(parent, "Fingers", {height * 1.2f, height}, kHand);
    // The pivot is on the edge that the fingers hold.
    theme::RectOf(fingers).SetPivot({0.5f, -kHand.bottom / (kHand.top - kHand.bottom)});
    return fingers;
  }

  // Can be called again for another look: the earlier hand is destroyed at once, before the new
  // one joins the stage. The filming callback holds its own reference and checks it, as its hand
  // may be gone by then.
  void Setup(const assets::Look& look) {
    if (_hand) _hand->GetObject().DestroyNow();
    core::SceneObject& fingers = assets::CreateFingers(look, &Stage());
    ThinOutlines(fingers);
    _hand = fingers.Get<render::MeshRenderer>();
    _hand->castShadows = false;
    ToggleShadow(true);
    Film([hand = _hand](bool visible) {
      if (hand) hand->SetEnabled(visible);
    });
  }

 private:
  core::Ref<render::MeshRenderer> _hand;
};

GiantOpponent& GiantOpponent::Create(theme::Parent behind) {
  RectTransform& place = RectTransform::Create("GiantOpponent", &behind.transform);
  place.SetSize(Size);
  // The pivot is the middle of the top edge, so the picture hangs down from its place.
  place.SetPivot({0.5f, 1});
  auto& giant = place.GetObject().Add<GiantOpponent>();
  giant._body = &CharacterPicture::Create(place, Size, kBody);
  return giant;
}

void GiantOpponent::SetFront(theme::Parent fingers, theme::Parent screen) {
  _fingers = &Fingers::Create(fingers);
  _fingers->GetObject().SetActive(false);

  Image& bubble = theme::CreatePanel(screen, {}, Surface(theme::Tooltip).Border(6, theme::Shade));
  bubble.GetObject().name = "GiantsWords";
  bubble.takesTouches = false;
  bubble.GetRect().SetPivot({1, 0});  // beside the giant's mouth
  theme::Pin(bubble, {0.5f, 1}, {-44, -380}, {478, 90}).GetRect().FitContent(false, true);
  bubble.GetObject().Add<Column>(StackStyle{.padding = Padding::Sides(22, 18), .stretch = true});
  Image& tip = theme::Pin(theme::CreateIcon(bubble, "bubble_tail"), {1, 0}, {-36, -24}, {180, 80});
  // Keeps the tail out of the column, which would otherwise lay it out like a line of text.
  tip.GetRect().SetHints({.ignored = true});
  _words = &theme::CreateText(bubble, "", theme::Strong(theme::Rgb(0xB3220F), 42).Wrapped());
  bubble.GetObject().SetActive(false);
  _bubble = &bubble;
}

// The body rises from 0 to 0.3 seconds. The fingers start at 0.3 - 0.08 = 0.22 and land as the
// body arrives. The bubble opens from 0.5 to 0.8; without a message it is never activated here.
void GiantOpponent::Rise(const assets::Look& look, const LocalizedString& message) {
  constexpr float depth = 1000, rise = 0.3f, slap = 0.08f, speaks = 0.5f;  // seconds
  const assets::Look posing = look.AsGiant();
  ThinOutlines(_body->Setup(posing).GetObject());
  _fingers->Setup(posing);
  RectTransform& body = theme::RectOf(*_body);
  body.SetOffset({0, -depth});
  core::Tween::Run(body, rise, [&body](float progress) {
    // Progress 0 puts the body 1000 units down and progress 1 at its place. The easing overshoots
    // 1, so the body briefly rises above its place and settles back.
    body.SetOffset({0, depth * (progress - 1)});
  }).Eased(core::Ease::OutBack, 1);
  RectTransform& fingers = theme::RectOf(*_fingers);
  core::Tween::Run(fingers, slap,
                   [&fingers](float progress) {
                     fingers.SetOffset({0, 90 * (1 - progress)});
                   })
      .Eased(core::Ease::InQuad)
      .Delayed(rise - slap)
      .OnStart([&fingers] { fingers.GetObject().SetActive(true); })
      .OnEnd([this] { Leaned(); });
  if (message.Text.empty()) return;
  Localizer::ApplyLocalization(_words.Get(), message);
  _bubble->GetTransform().SetLocalScale(Vector3::One * 0.01f);
  core::TweenLocalScale(_bubble->GetTransform(), Vector3::One, 0.3f)
      .Eased(core::Ease::OutBack)
      .Delayed(speaks)
      .OnStart([bubble = _bubble] { bubble->GetObject().SetActive(true); });
}

void GiantOpponent::FallSilent() {
  // Also stops a bubble that is still waiting for its delay, which would otherwise open after the
  // giant was silenced.
  core::Tween::KillAll(_bubble->GetTransform());
  core::TweenLocalScale(_bubble->GetTransform(), Vector3::Zero, 0.12f);
}

// Body and fingers have different parents, so both need the same scale to stay fitted together.
// The bubble keeps its size.
void GiantOpponent::SetScale(float scale) {
  for (core::Transform* part : {&GetTransform(), &_fingers->GetTransform()})
    part->SetLocalScale(Vector3::One * scale);
}

}  // namespace ui
