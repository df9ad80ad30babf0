/*
 * Draws a match's effects and widgets ahead of time, so that their materials and shaders are ready
 * when play needs them. Resolve turns a request into named targets, and WarmupAsync draws first
 * the effects, then the widgets, each group through WarmupTargetsAsync. That method puts the
 * targets on a Stage one after another, sweeps them past the camera for a few frames and lets the
 * Stage destroy them. The names of drawn targets are kept in _warmed and skipped in later
 * requests, so a name must stand for the same content each time. Objects, scene and service can
 * all vanish during a wait, which is why they are checked again afterwards.
 */
#include "presentation/warmup/match_warmup.h"

#include "assets/characters/character.h"
#include "assets/characters/look.h"
#include "engine/core/delay.h"
#include "engine/core/log.h"
#include "engine/core/numbers.h"
#include "engine/core/scene.h"
#include "engine/core/scene_object.h"
#include "engine/render/camera.h"
#include "engine/render/effects.h"
#include "engine/render/particles.h"
#include "engine/ui/canvas.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/graphic.h"
#include "foundation/client/quality_wrapper.h"
#include "presentation/aim/random_polar_net_visual.h"
#include "presentation/characters/energy_drink_effects.h"
#include "presentation/effects/signature_move_court_highlight_area.h"
#include "presentation/gameplay_assets_factory.h"
#include "presentation/hud/gameplay_view.h"
#include "presentation/hud/scores/score_change_view.h"
#include "presentation/hud/scores/scores_view.h"
#include "presentation/input/input_speed_meter.h"
#include "presentation/input/swipe_trail.h"
#include "presentation/signature_moves/signature_move_effects.h"

namespace presentation {

using core::Including;
using core::SceneObject;
using core::Transform;
using core::Vector3;
using match::StrokeType;

namespace {

constexpr int kRenderFrames = 6;
constexpr float kCameraDistance = 5, kInstanceScale = 0.1f, kTrailSweep = 0.75f, kHeight = 100'000;
constexpr int kPictureSize = 128;
constexpr float kDepth = -100;  // before everything else

// Returns a function that puts what `make` creates below the given parent.
auto Placed(auto make) {
  // The factory is created when a target is drawn, not when the list is built. `make` has to
  // return a reference: the lambdas passed in spell out -> Transform& because a deduced return
  // type would be a copy, which can't bind to `made`.
  return [make](Transform& parent) {
    Transform& made = make(GameplayAssetsFactory());
    made.SetParent(&parent, false);
  };
}

// The lambda holds its own copy of `own`, because the look it comes from in Resolve is gone by the
// time the target is created.
WarmupTarget Splash(std::string name, StrokeType type, const std::string& own = {}) {
  return {std::move(name), Placed([type, own](const GameplayAssetsFactory& assets) -> Transform& {
            return assets.CreateHitsplashEffect(type, own).GetTransform();
          })};
}

// Enables only behaviours that draw, because others would look for a match that isn't there.
void ShowAll(Transform& root) {
  for (SceneObject* object : root.GetObject().Tree()) {
    // Parts that start out inactive or transparent might otherwise not be drawn, and then wouldn't
    // be prepared. The alpha of groups and graphics is raised below for the same reason.
    object->SetActive(true);
    object->name = "Warmup";  // so that searches for a view by its name find the real one
    for (const auto& behaviour : object->Behaviours()) {
      if (auto* group = dynamic_cast<ui::Group*>(behaviour.get())) group->alpha = 1;
      if (auto* graphic = dynamic_cast<ui::Graphic*>(behaviour.get())) {
        // Keeps a widget that is shown only for the warmup from catching the player's touches.
        graphic->takesTouches = false;
        graphic->color.a = 1;
      }
      const bool draws = dynamic_cast<render::Renderer*>(behaviour.get()) ||
                         dynamic_cast<render::MeshFilter*>(behaviour.get()) ||
                         dynamic_cast<ui::Graphic*>(behaviour.get()) ||
                         dynamic_cast<ui::Enclosure*>(behaviour.get());
      behaviour->SetEnabled(draws);
      if (auto* particles = dynamic_cast<render::ParticleSystem*>(behaviour.get())) particles->Play();
      // Drops the points gathered so far, so that the trail starts afresh with the sweep.
      if (auto* trail = dynamic_cast<render::TrailRenderer*>(behaviour.get())) trail->Clear();
    }
  }
}

// Returns the match's camera, or any other if there is none.
render::Camera* FindGameplayCamera() {
  // A main camera wins outright. Otherwise a running camera that draws to the screen is preferred
  // to one that draws into a texture: if the first found has a texture and the second has none,
  // the second replaces it, and a third changes nothing. The result is null when no camera is
  // running.
  if (render::Camera* camera = render::Camera::Main()) return camera;
  render::Camera* found = nullptr;
  for (render::Camera* camera : core::Scene::FindAll<render::Camera>())
    if (camera->IsRunning() && (!found || (found->targetTexture && !camera->targetTexture))) found = camera;
  return found;
}

// Creates a camera with a small picture far above the match.
render::Camera& CreateHiddenCamera() {
  SceneObject& object = SceneObject::Create("ShaderWarmupMeshCamera");
  // Far from the match, so that neither its objects nor the warmup's get into each other's
  // picture. The effects stand 5 units away, well within the near and far planes set below.
  object.GetTransform().SetPosition({0, kHeight, 0});
  auto& camera = object.Add<render::Camera>();
  const render::RenderTarget& screen = render::Screen::Picture();  // drivers prepare shaders for each format
  camera.targetTexture = std::make_shared<render::RenderTarget>(kPictureSize, kPictureSize,
                                                                screen.PixelFormat(), true, screen.Samples());
  camera.backgroundColor = core::Color::Clear;
  camera.nearPlane = 0.01f;
  camera.farPlane = 100;
  camera.depth = kDepth;
  // The blur behind each new score is prepared, too.
  camera.post.tiltShift = {.enabled = foundation::BlurSettings::IsUiStaticBlurEnabled(), .start = -1};
  return camera;
}

// Holds the objects below which targets are created, and destroys them in the end.
class Stage {
 public:
  // A hidden stage brings its own camera and canvas. A visible one borrows the match's camera and
  // HUD, and falls back to a canvas of its own if there is no GameplayView. Without any camera
  // _effects stays null, and targets that aren't widgets have to be left out.
  explicit Stage(bool hidden) {
    if (render::Camera* camera = hidden ? &CreateHiddenCamera() : FindGameplayCamera()) {
      SceneObject& effects = SceneObject::Create("Effects", &camera->GetTransform());
      _effects = &effects.GetTransform();
      _effects->SetLocalPosition({0, 0, kCameraDistance});
      _effects->SetLocalScale(Vector3::One * kInstanceScale);
      // Only what the stage created may be listed, since the destructor destroys it all: the
      // hidden camera with everything below it, but just the effects' parent when the camera
      // belongs to the match.
      _made.emplace_back(hidden ? &camera->GetObject() : &effects);
    }
    if (auto* hud = hidden ? nullptr : core::Scene::FindFirst<GameplayView>()) {
      _views = &ui::RectTransform::Create("Views", &hud->GetTransform());
      _views->Fill();
      _made.emplace_back(&_views->GetObject());
    } else {
      ui::Canvas& canvas = ui::Canvas::Create("ShaderWarmupUICanvas", kDepth);
      _views = &ui::RectTransform::Create("Views", &canvas.GetTransform());
      _views->SetLocalScale(Vector3::One * kInstanceScale);
      _made.emplace_back(&canvas.GetObject());
    }
  }
  // A copy would destroy the same objects a second time.
  Stage(const Stage&) = delete;
  // Runs on success, failure and cancellation alike, because the stage is a local variable of the
  // coroutine. A reference is empty if its object has already gone with the scene.
  ~Stage() {
    for (const auto& object : _made)
      if (object) object->Destroy();
  }

  // Without a camera, only widgets can be shown.
  bool Shows(const WarmupTarget& target) const { return target.IsUi || _effects; }
  // Call it only for a target that Shows accepts. ShowAll has to follow Create, or it would find
  // an empty holder. If Create throws, whatever it had made stays below the holder until the stage
  // is destroyed, and nothing of it is counted.
  void Add(const WarmupTarget& target) {
    ThrowIfGone();
    Transform& holder = CreateHolder(target);
    target.Create(holder);
    ShowAll(holder);
    // Materials are told apart by address and widgets by their actual class, so repeats count
    // once: two renderers that share a material, plus three widgets of one class, add 2 to
    // VariantCount.
    for (const auto* renderer : holder.GetObject().GetAllInChildren<render::Renderer>(Including::Inactive))
      for (const auto& material : renderer->SharedMaterials()) _materials.insert(material.get());
    for (const auto* graphic : holder.GetObject().GetAllInChildren<ui::Graphic>(Including::Inactive))
      _widgets.insert(typeid(*graphic));
  }
  void Sweep(float share) {  // trails are only drawn behind moving objects
    ThrowIfGone();
    if (!_effects) return;
    Vector3 place = _effects->LocalPosition();
    // Moves the common parent, and with it all effects at once: a share of 0 gives x = -0.75, 0.2
    // gives -0.45 and 1 gives 0.75. Widgets hang elsewhere and stay where they are.
    place.x = core::LerpUnclamped(-kTrailSweep, kTrailSweep, share);
    _effects->SetLocalPosition(place);
  }
  int32_t VariantCount() const { return int32_t(_materials.size() + _widgets.size()); }

 private:
  Transform& CreateHolder(const WarmupTarget& target) const {
    if (!target.IsUi) return SceneObject::Create(target.TemplateName, _effects.Get()).GetTransform();
    ui::RectTransform& holder = ui::RectTransform::Create(target.TemplateName, _views.Get());
    holder.Fill();
    return holder;
  }
  // Thrown from Sweep, the exception makes WarmupTargetsAsync end as if its caller had cancelled.
  void ThrowIfGone() const {  // the objects may have gone with their scene
    if (std::ranges::any_of(_made, [](const auto& object) { return !object; })) throw core::Cancelled();
  }

  std::vector<core::Ref<SceneObject>> _made;
  core::Ref<Transform> _effects;
  core::Ref<ui::RectTransform> _views;
  std::set<const render::Material*> _materials;
  std::set<std::type_index> _widgets;
};

}  // namespace

// Builds only the list; nothing is loaded or created until a target's function is called. Items
// particular to a player come first, and the ones common to all matches follow only with
// IncludeHud.
std::vector<WarmupTarget> MatchVfxWarmupService::Resolve(const MatchWarmupRequest& request) {
  std::vector<WarmupTarget> targets;
  if (!request.StringId.empty()) {
    assets::Look look;
    look.Wear(request.StringId);
    // The name contains the splash, so two items with the same splash count as one target and it
    // is drawn once.
    targets.push_back(Splash("Hitsplash_Strong_" + look.Splash, StrokeType::Strong, look.Splash));
  }
  if (const match::SignatureMoveType move = request.SignatureMove; move != match::SignatureMoveType::None)
    targets.push_back({"SMVFX_" + std::string(core::Name(move)),
                       [move](Transform& parent) { CreateSignatureMoveEffects(parent, move); }});
  if (request.HasEnergyDrinks)
    targets.push_back({"EnergyDrink", [](Transform& parent) { CreateEnergyDrinkEffects(parent); }});
  if (!request.IncludeHud) return targets;
  using Assets = GameplayAssetsFactory;
  targets.push_back(Splash("Hitsplash_Weak", StrokeType::Weak));
  targets.push_back(Splash("Hitsplash_SuperStrong", StrokeType::SuperStrong));
  targets.push_back({"Character", [](Transform& parent) {
                       assets::CreateCharacter(assets::Look::Named("Maya"), &parent);
                     }});
  targets.push_back({"SMVFX_CourtIndicators", Placed([](const Assets& assets) -> Transform& {
                       return assets.CreateSignatureMoveCourtHighlights().GetTransform();
                     })});
  targets.push_back({"RandomPolarNetVisual", Placed([](const Assets& assets) -> Transform& {
                       return assets.CreateLocalRandomPolarNetVisual().GetTransform();
                     })});
  targets.push_back({"InputSpeedMeter", Placed([](const Assets& assets) -> Transform& {
                       return assets.CreateInputSpeedMeter().GetTransform();
                     })});
  targets.push_back({"SwipeLineTrail", Placed([](const Assets& assets) -> Transform& {
                       return assets.CreateSwipeLineTrailColor().GetTransform();
                     })});
  // Marked as widgets, these two go below the canvas or HUD and are drawn in the second pass.
  targets.push_back(
      {"GameplayScoresView", [](Transform& parent) { GameplayScoresView::Create(parent); }, /*IsUi=*/true});
  targets.push_back(
      {"GameplayScoreChangeView", [](Transform& parent) { GameplayScoreChangeView::Create(parent); }, true});
  return targets;
}

// The request is taken by value because the coroutine still reads it after a wait, when the
// caller's object may be gone.
core::Task<MatchShaderWarmupResult> MatchVfxWarmupService::WarmupAsync(MatchWarmupRequest request,
                                                                       core::CancelToken token) {
  const core::Ref<MatchVfxWarmupService> self(this);
  std::vector<WarmupTarget> effects = Resolve(request), views;
  // The widgets have to be copied out before the next line erases them from the list.
  std::ranges::copy_if(effects, std::back_inserter(views), &WarmupTarget::IsUi);
  std::erase_if(effects, [](const WarmupTarget& target) { return target.IsUi; });
  const auto drawingEffects = WarmupTargetsAsync(std::move(effects), token, request.Hidden);
  MatchShaderWarmupResult result = co_await drawingEffects;
  // The service may have been destroyed during the wait, so `self` is checked before another of
  // its methods is called. Widgets aren't started after effects that didn't complete.
  if (!result.Completed || !self) co_return {};
  const auto drawingViews = WarmupTargetsAsync(std::move(views), token, request.Hidden);
  const MatchShaderWarmupResult ofViews = co_await drawingViews;
  // Completion now depends on the widgets alone, as the effects are known to have completed. With
  // 12 variants from the effects and 5 from the widgets the result is 17; if the widgets are
  // cancelled, it stays 12 and isn't marked as completed.
  result.Completed = ofViews.Completed;
  result.BundleSkipped |= ofViews.BundleSkipped;
  if (ofViews.Completed) result.VariantCount += ofViews.VariantCount;
  co_return result;
}

core::Task<MatchShaderWarmupResult> MatchVfxWarmupService::WarmupTargetsAsync(
    std::vector<WarmupTarget> targets, core::CancelToken token, bool hidden) {
  const core::Ref<MatchVfxWarmupService> self(this);
  MatchShaderWarmupResult result;
  // Before the first wait the member can be used directly; after one it is reached through `self`.
  std::erase_if(targets, [&](const WarmupTarget& target) { return _warmed.contains(target.TemplateName); });
  // Nothing left to draw counts as success, and no camera or canvas is created for it.
  if (targets.empty()) co_return {.Completed = true};
  Stage stage(hidden);
  std::vector<std::string> drawn;
  try {
    for (const WarmupTarget& target : targets) {
      token.ThrowIfCancelled();
      // Skipped targets don't enter `drawn`, so a later request tries them again once there is a
      // camera.
      if (!stage.Shows(target)) continue;
      try {
        stage.Add(target);
        // Reached only if Add didn't throw. A target that fails is logged and left out, the rest
        // go on, and a later request tries it again.
        drawn.push_back(target.TemplateName);
      } catch (const core::Error& error) {
        logging::Error(error, "{name} can't be drawn before the match", {target.TemplateName});
        result.BundleSkipped = true;
      }
      co_await core::RealDelay(0, token);  // one at a time, so that no frame takes long
    }
    for (int i = 0; i < kRenderFrames; ++i) {
      // Six frames give shares from 0 to 1 in steps of 0.2, so the last one reaches the far end of
      // the sweep.
      stage.Sweep(float(i) / (kRenderFrames - 1));
      co_await core::RealDelay(0, token);
    }
    result.Completed = true;
    // Comes after the last frame, so that names are remembered only once their targets have really
    // been on the stage for the whole sweep.
    if (self) self->_warmed.insert(drawn.begin(), drawn.end());
  } catch (const core::Cancelled&) {  // no target counts as drawn, so all are drawn again next time
  }
  // Has to be read while the stage still exists. After a cancellation it covers the targets added
  // up to then.
  result.VariantCount = stage.VariantCount();
  co_return result;
}

}  // namespace presentation
