/*
 * Builds the wheel scene from shapes made in code. WheelStage::Build creates the root and the
 * turning node, then passes them to the helpers, which gather shapes in a Solids, turn them into
 * scene objects through Add and leave what later code needs in the stage's fields. Parts under
 * Turning use coordinates from the wheel's middle and rotate with it; parts under the root stay
 * still and must add WheelStage::Center themselves. The face is a flat canvas drawn into a texture
 * that a square in the scene shows. Smaller z is nearer to the player throughout.
 */
#include "ui/screens/wheel/wheel_stage.h"

#include "assets/characters/character_controller.h"
#include "engine/animation/animator.h"
#include "engine/core/utf8.h"
#include "engine/render/camera.h"
#include "engine/render/effects.h"
#include "engine/render/particles.h"
#include "engine/render/solids.h"
#include "engine/render/text.h"
#include "engine/ui/canvas.h"
#include "engine/ui/enclosures.h"
#include "presentation/ball/ball_hit_splash_visual.h"
#include "presentation/characters/character_customization.h"
#include "ui/kit/localization/localization_manager.h"
#include "ui/kit/localization/localized_string_extensions.h"

namespace ui {

using core::Color;
using core::SceneObject;
using core::Vector3;
using render::Knob;
using render::Paint;
using render::Solids;

namespace {

constexpr float kDistance = 12;  // from the net to the wheel
// Split into two alternating sets of 14, so keep it even or two neighbours will light up together.
constexpr int kBulbs = 28;

// Mixes one colour into three tones: itself, 38% of the way to the shade, and 82% of the way.
Paint PaintOf(Color color) {
  return {color, Lerp(color, theme::Shade, 0.38f), Lerp(color, theme::Shade, 0.82f)};
}

// Returns a point on the wheel's plane. `share` is the part of a turn, clockwise from the top.
Vector3 Around(float share, float radius, float z) {
  // Sine goes to x and cosine to y, so share 0 is the top and 0.25 the right. Negative shares run
  // anticlockwise, which AddArch relies on.
  const float angle = 2 * core::kPi * share;
  return {std::sin(angle) * radius, std::cos(angle) * radius, z};
}

// Turns the gathered shapes into a child of `parent` and returns its renderer. Each call makes a
// new material, so an outline width set here affects no other part.
template <class T = render::MeshRenderer>
T& Add(core::Transform& parent, std::string name, Solids& solids, float outline = 1) {
  SceneObject& object = SceneObject::Create(name, &parent);
  // The name is moved away here, so the object has to be created from it first.
  object.Add<render::MeshFilter>(std::make_shared<render::Mesh>(solids.Take(std::move(name))));
  auto material = std::make_shared<render::Material>();
  material->SetFloat("_OutlineWidth", outline);
  return object.Add<T>(std::move(material));
}

// Draws the wheel's face into the disc's texture instead of onto the screen.
class WheelSheet final : public Canvas {
 public:
  static constexpr int Pixels = int(WheelFace::Diameter);
  const std::shared_ptr<render::RenderTarget> Picture =
      std::make_shared<render::RenderTarget>(Pixels, Pixels, render::Format::Rgba8, /*depth=*/false);

  // Ignores the target it is given, so the canvas lands in Picture whoever asks for the drawing.
  void DrawLayer(render::RenderTarget&) override { Canvas::DrawLayer(*Picture); }
};

// Makes two objects: the sheet, which has no parent and holds the returned face, and the disc
// under `turning`, which only shows the picture. Rotating the wheel therefore never touches the
// canvas layout.
WheelFace& AddFace(core::Transform& turning) {
  SceneObject& object = RectTransform::Create("WheelSheet", nullptr).GetObject();
  // The sheet isn't on the screen, so it must not catch touches meant for what is.
  object.Add<Group>().takesTouches = false;
  auto& sheet = object.Add<WheelSheet>();
  sheet.depth = -10;  // drawn before the camera uses the texture
  sheet.countsPixels = true;
  WheelFace& face = WheelFace::Create(sheet);

  constexpr float r = WheelStage::Radius;
  Solids solids;
  solids.Quad({{{-r, -r, 0}, {-r, r, 0}, {r, r, 0}, {r, -r, 0}}}, Color::White);
  render::MeshRenderer& disc = Add(turning, "Face", solids, 0);
  // In the order of the quad's corners: bottom left, top left, top right, bottom right. Changing
  // one list without the other turns or mirrors the picture.
  disc.GetObject().Get<render::MeshFilter>()->OwnMesh().uv = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
  // The mesh is a square, and so would be its shadow.
  disc.castShadows = false;
  render::Material& material = disc.OwnMaterial();
  material.renderQueue = render::Queue::Transparent;
  material.SetTexture("_MainTex", sheet.Picture);
  return face;
}

void AddTurningParts(core::Transform& turning, const WheelLook& look) {
  constexpr float r = WheelStage::Radius;
  Solids solids;
  const Paint gold = PaintOf(look.Rim);
  // The half step keeps the knobs off share 0, straight under the pointer, while the wheel is
  // unturned.
  for (int i = 0; i < WheelFace::Wedges; ++i)
    solids.Hull({Knob::Ball(Around((float(i) + 0.5f) / WheelFace::Wedges, r - 0.07f, -0.06f), 0.045f)}, gold,
                3);
  // The front disc is narrower than the back one, which gives the hub a sloping edge.
  solids.Hull({Knob::Disc({0, 0, -0.02f}, Vector3::Forward, 0.36f),
               Knob::Disc({0, 0, -0.12f}, Vector3::Forward, 0.3f)},
              gold, 6);
  solids.Hull({Knob{{0, 0, -0.12f}, {0.2f, 0, 0}, {0, 0.2f, 0}, {0, 0, 0.14f}}}, PaintOf(look.Stand), 6);
  Add(turning, "Hub", solids);
}

// Builds all that stands still around the wheel, and fills stage.Bulbs. Heights are measured from
// the ground, hence `height` in the coordinates.
void AddStand(WheelStage& stage, core::Transform& root, const WheelLook& look) {
  constexpr float r = WheelStage::Radius, height = WheelStage::Center.y;
  const Paint gold = PaintOf(look.Rim), body = PaintOf(look.Stand);
  Solids stand;
  for (const float side : {-1.f, 1.f}) {
    stand.Hull(
        {Knob::Ball({side * 0.5f, height, 0.42f}, 0.16f), Knob::Ball({side * 1.5f, 0.25f, 0.6f}, 0.2f)},
        body);
    stand.Hull(
        {Knob::Ball({side * 1.5f, 0.25f, 0.6f}, 0.24f), Knob::Ball({side * 1.5f, 0.25f, -0.3f}, 0.24f)},
        gold);
  }
  stand.Hull({Knob::Disc({0, 0.02f, 0.1f}, Vector3::Up, 2.3f, 1.2f, Vector3::Right),
              Knob::Disc({0, 0.2f, 0.1f}, Vector3::Up, 2.15f, 1.05f, Vector3::Right)},
             body, 8);
  // The back plate starts at z 0.16, behind the face at z 0, so the two don't cut into each other.
  stand.Hull({Knob::Disc({0, height, 0.16f}, Vector3::Forward, r + 0.1f),
              Knob::Disc({0, height, 0.4f}, Vector3::Forward, r - 0.3f)},
             body, 10);
  std::vector<Vector3> ring;
  // Stops before share 1, which would repeat the first point.
  for (int i = 0; i < 56; ++i) ring.push_back(Around(float(i) / 56, r + 0.1f, 0) + WheelStage::Center);
  stand.Tube(ring, 0.17f, true, gold, 12);
  Add(root, "Stand", stand);

  Solids pointer;  // points at the drawn wedge
  // The wheel's top is at 3.4 + 1.7 = 5.1 and the pointer's tip is centred at 5.0, over the rim
  // knobs. These reach forward to z -0.105 and the tip back to -0.16, so they pass behind it.
  const float top = height + r;
  pointer.Hull({Knob::Ball({-0.2f, top + 0.36f, -0.24f}, 0.09f),
                Knob::Ball({0.2f, top + 0.36f, -0.24f}, 0.09f), Knob::Ball({0, top - 0.1f, -0.2f}, 0.04f)},
               PaintOf(theme::Tone::Red.light), 5);
  Add(root, "Pointer", pointer, 1.6f);

  // One mesh for each set, so that a whole set can be changed through one renderer.
  for (size_t turn = 0; turn < stage.Bulbs.size(); ++turn) {
    Solids bulbs;
    // Colours repeat if the look has fewer than there are sets. It needs at least one, as the
    // count is the divisor.
    const Color light = look.Bulbs[turn % look.Bulbs.size()];
    // Set 0 takes bulbs 0, 2, ... 26 and set 1 takes 1, 3, ... 27. The step of 2 has to match the
    // size of stage.Bulbs.
    for (int i = int(turn); i < kBulbs; i += 2)
      bulbs.Hull(
          {Knob::Ball(Around((float(i) + 0.5f) / kBulbs, r + 0.1f, -0.15f) + WheelStage::Center, 0.06f)},
          {light, light, PaintOf(look.Rim).line}, 3);
    stage.Bulbs[turn] = &Add(root, "Bulbs", bulbs, 0.6f);
  }
}

// Adds an arch with the wheel's name, letter by letter.
void AddArch(core::Transform& root, const WheelLook& look) {
  // The band lies between radius 2.2 and 2.76 and reaches an eighth of a turn, 45 degrees, to each
  // side of the top.
  constexpr float inner = WheelStage::Radius + 0.5f, outer = inner + 0.56f, reach = 0.125f;  // of a turn
  constexpr int steps = 24;
  const auto at = [](float share, float radius, float z) {
    return Around(share, radius, z) + WheelStage::Center;
  };
  Solids arch;
  // The outline runs clockwise along the outer edge (0 to 24), then back along the inner one (25
  // to 49), so that the tube below can follow it as one loop.
  std::vector<Vector3> edge;
  for (int i = 0; i <= steps; ++i) edge.push_back(at(reach * (2 * float(i) / steps - 1), outer, 0.1f));
  for (int i = steps; i >= 0; --i) edge.push_back(at(reach * (2 * float(i) / steps - 1), inner, 0.1f));
  for (int i = 0; i < steps; ++i) {
    // Outer point i faces inner point 49 - i. For i = 0 the quad joins points 49, 0, 1 and 48.
    const size_t low = edge.size() - 1 - size_t(i), high = size_t(i);
    arch.Quad({{edge[low], edge[high], edge[high + 1], edge[low - 1]}},
              Lerp(look.Stand, theme::Shade, 0.35f));
  }
  arch.Tube(edge, 0.06f, true, PaintOf(look.Rim), 8);
  Add(root, "Arch", arch);

  // The name may fill 92% of the arch, 0.23 of a turn, which leaves a margin at both ends.
  constexpr float middle = (inner + outer) / 2, longest = 2 * 0.92f * reach;
  // Arabic letters are low, and join.
  const bool isArabic = !LocalizationManager::IsSelectedLanguageLeftToRight();
  const float size = isArabic ? 0.62f : 0.46f, gap = isArabic ? 0 : 0.03f;
  // Null because the letters' renderers don't exist yet; only the formatted text is used.
  const render::TextRenderer* const sign = nullptr;
  const std::string name = Localizer::Format(sign, ToUpper(Localizer::Localize(look.Name))).Text;
  std::vector<std::pair<render::TextRenderer*, float>> letters;  // with their widths
  float all = 0;
  // Take removes one character from the front of `rest`, which ends the loop. The first pass only
  // measures: no letter can be placed before the total width is known.
  for (std::string_view rest = name; !rest.empty();) {
    auto& text = SceneObject::Create("Letter", &root).Add<render::TextRenderer>();
    core::utf8::Append(text.text, core::utf8::Take(rest));
    text.size = size;
    // A space gets a fixed share of the letter size instead of its measured width.
    const float width = text.text == " " ? 0.4f * size : text.Measure().x + gap;
    letters.emplace_back(&text, width);
    all += width;
  }
  // `turn` is the length of the full circle through the letters, about 15.6, so about 3.58 is
  // available. A name 3 wide keeps its size and one 7.17 wide is halved. The lower bound avoids
  // dividing by zero when the name is empty.
  const float turn = 2 * core::kPi * middle, fitting = std::min(1.f, longest * turn / std::max(all, 0.01f));
  float from = -all / 2;
  for (const auto& [text, width] : letters) {
    // `from` stays in unscaled widths, and the scale is applied to the letter's middle. In a name
    // 2 wide, a first letter of 0.4 is centred at -0.8, a share of about -0.051.
    const float share = (from + width / 2) * fitting / turn;
    from += width;
    text->size *= fitting;
    text->GetTransform().SetLocalPosition(at(share, middle, 0.03f));
    // Leans the letter with the arc: a share of -0.051 turns it about 18 degrees to the left.
    text->GetTransform().SetLocalRotation(core::Quaternion::Euler(0, 0, -360 * share));
  }
}

// Builds the post, the dome, its glow and the splash. From the button's position the dome reaches
// forward to z -0.1, the glow lies at -0.16 and the splash at -0.2, so none hides the next.
void AddButton(WheelStage& stage, core::Transform& root, const WheelLook& look) {
  constexpr Vector3 at = WheelStage::Button;
  const auto disc = [&](float z, float radius) {
    return Knob::Disc({at.x, at.y, at.z + z}, Vector3::Forward, radius);
  };
  const auto plate = [&](float y, float radius) {
    return Knob::Disc({at.x, y, at.z + 0.3f}, Vector3::Up, radius);
  };
  Solids post;
  post.Hull({plate(0.02f, 0.5f), plate(0.16f, 0.4f)}, PaintOf(look.Rim), 6);
  post.Hull({plate(0.1f, 0.26f), plate(0.7f, 0.2f)}, PaintOf(look.Stand), 6);
  post.Hull({disc(0.34f, 0.42f), disc(0.12f, 0.52f), disc(0.06f, 0.46f)}, PaintOf(look.Rim), 8);
  Add(root, "Post", post);

  Solids dome;
  dome.Hull(
      {disc(0.06f, 0.38f), Knob{{at.x, at.y, at.z + 0.06f}, {0.36f, 0, 0}, {0, 0.36f, 0}, {0, 0, 0.16f}}},
      {Color::White, {0.72f, 0.7f, 0.8f}, {0.3f, 0.2f, 0.25f}}, 8);
  // The dome is an object of its own, so changes through StopButton leave the post alone.
  stage.StopButton = &Add(root, "StopButton", dome);

  Solids light;
  constexpr int rays = 24;
  // Each quad has two corners in the middle, which makes it a triangle. White fades to clear at
  // the edge, and the last one ends at share 1, where the first began.
  for (int i = 0; i < rays; ++i) {
    const Vector3 a = Around(float(i) / rays, 0.1f, 0), b = Around(float(i + 1) / rays, 0.1f, 0);
    light.Quad({{{}, a, b, {}}},
               {Color::White, Color::White.WithAlpha(0), Color::White.WithAlpha(0), Color::White});
  }
  render::MeshRenderer& glow = Add(root, "ButtonGlow", light, 0);
  // One step after the wheel's face, which is in the transparent queue too.
  glow.OwnMaterial().renderQueue = render::Queue::Transparent + 1;
  glow.castShadows = false;
  // Built around the origin and then moved, so scaling the glow keeps it centred on the button.
  glow.GetTransform().SetLocalPosition(at - Vector3{0, 0, 0.16f});
  stage.ButtonGlow = &glow;

  auto& splash = SceneObject::Create("BallSplash", &root).Add<render::ParticleSystem>();
  splash.GetTransform().SetLocalRotation(core::Quaternion::Euler(0, 180, 0));
  splash.SetSharedMaterial(render::AdditiveGlow());
  // With no looping and a rate of 0, nothing is emitted until the splash is played, and then one
  // burst.
  splash.playOnAwake = splash.looping = false;
  splash.duration = 0.2f;
  splash.rate = 0;
  splash.burst = 46;
  splash.lifetime = {0.25f, 0.7f};
  splash.speed = {2, 7};
  splash.size = {0.06f, 0.2f};
  splash.angle = 75;
  splash.drag = 2;
  splash.stretch = 0.03f;
  splash.color = theme::PaleGold;
  splash.otherColor = theme::Tone::Orange.light;
  splash.colorOverLife = core::Gradient({}, {{0, 1}, {1, 0}});
  stage.BallSplash = &splash.GetObject().Add<presentation::BallHitSplashVisual>();
  // A world position, worked out once, so the root must be in its place by now: with the root at z
  // 12 this is (0, 0.7, 10.1).
  stage.BallSplash->SetSplashPosition(root.ToWorld(at - Vector3{0, 0, 0.2f}));
}

SceneObject& AddBall(core::Transform& parent) {
  Solids ball;
  ball.Hull({Knob::Ball({}, 0.1f)}, assets::PaintNamed("ball"), 5);
  return Add(parent, "Ball", ball).GetObject();
}

}  // namespace

WheelStage WheelStage::Build(const WheelLook& look, const assets::Look& server) {
  WheelStage stage;
  stage.Root = &SceneObject::Create("WheelStage");
  core::Transform& root = stage.Root->GetTransform();
  // Has to come before AddButton, which converts a point of the root to world space.
  root.SetLocalPosition({0, 0, kDistance});
  stage.Turning = &SceneObject::Create("Turning", &root).GetTransform();
  stage.Turning->SetLocalPosition(Center);
  stage.Face = &AddFace(*stage.Turning);
  AddTurningParts(*stage.Turning, look);
  AddStand(stage, root, look);
  AddArch(root, look);
  AddButton(stage, root, look);

  const float side = server.LeftHanded ? -1 : 1;  // the ball is on the racket's side
  stage.Character = &presentation::CharacterCustomization::Create(server, &root);
  // Mirrored for left-handers: x is -0.7 for a right-handed player and 0.7 for a left-handed one.
  stage.Character->GetTransform().SetLocalPosition({side * Server.x, Server.y, Server.z});
  stage.Character->Animator->SetController(assets::WheelController(server.LeftHanded));
  // This ball follows the hand through the animation, while FreeBall hangs on the root and can fly
  // on its own.
  stage.HeldBall = &AddBall(*stage.Character->BallSlotOnHand);
  stage.FreeBall = &AddBall(root);

  // The extra parent lets a shake move the view without changing the camera's own transform.
  SceneObject& eye = SceneObject::Create("Camera", &SceneObject::Create("Shaken", &root).GetTransform());
  eye.tag = "MainCamera";
  stage.Camera = &eye.Add<render::Camera>();
  // Must stay above the depth of the wheel's sheet, -10, or the face's texture would be drawn too
  // late.
  stage.Camera->depth = -1;
  stage.Camera->backgroundColor = theme::Tone::Violet.foot;
  return stage;
}

}  // namespace ui
