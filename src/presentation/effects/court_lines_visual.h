#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/event.h"

namespace render {
class Camera;
class Material;
class Renderer;
}  // namespace render

namespace presentation {

class ICourtLinesVisual {
 public:
  virtual ~ICourtLinesVisual() = default;
  virtual void SetGameplayVisual() = 0;
  virtual void SetOfficialReviewVisual() = 0;
};

// The court's two sets of lines. The camera of an official review sees its own set through players and net;
// for all other cameras, lines lie on the ground.
class CourtLinesVisual : public core::Behaviour, public ICourtLinesVisual {
 public:
  static CourtLinesVisual& Create(core::SceneObject& court);  // from its object "Lines"

  void SetGameplayVisual() override { SetReview(false); }
  void SetOfficialReviewVisual() override { SetReview(true); }

 protected:
  void OnEnable() override { RegisterOverlay(_isOfficialReviewVisual); }
  void OnDisable() override { RegisterOverlay(false); }

 private:
  void SetReview(bool isReview);
  void RegisterOverlay(bool registered);
  void BeforeCulling(render::Camera& camera);
  void AfterRendering(render::Camera&) { ShowOverlay(false); }
  void ShowOverlay(bool shown);

  core::Ref<core::SceneObject> _rallyCourtLines, _officialReviewCourtLines, _singlesGround;
  core::Ref<render::Renderer> _officialReviewRenderer;
  std::shared_ptr<render::Material> _material, _overlayMaterial;
  bool _isOfficialReviewVisual = false, _isOverlayRegistered = false, _isOverlayApplied = false;
};

}  // namespace presentation
