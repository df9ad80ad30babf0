#pragma once

#include "engine/core/behaviour.h"
#include "match/simulation/config/ground_target_parameters.h"

namespace render {
class MeshRenderer;
class TextRenderer;
}  // namespace render

namespace presentation {

// A target on the court, of a drill or a tutorial.
class IGroundTarget {
 public:
  virtual ~IGroundTarget() = default;
  virtual const core::Rect& TargetAreaRect() const = 0;
  virtual void SetTargetAreaRect(const core::Rect& area) = 0;
  virtual match::GroundTargetType GetTargetType() const = 0;
  virtual int32_t GetPoints() const = 0;
  virtual core::Vector3 GetPosition() const = 0;
  virtual core::Vector3 GetLocalScale() const = 0;
  virtual void PlayHighlight(std::function<void()> onComplete) = 0;  // when the target is hit
  virtual core::SceneObject& Destroy() = 0;                          // fades away
  virtual void DestroyImmediate() = 0;
};

// A target painted on the ground, with borders and points. Its colours may change with each hit.
class GroundTargetVisual : public core::Behaviour, public IGroundTarget {
 public:
  void SetupWithParameters(const match::GroundTargetParameters& parameters);
  void PlayInAnimation();
  void ExecuteFadeIn();

  const core::Rect& TargetAreaRect() const override { return _targetAreaRect; }
  void SetTargetAreaRect(const core::Rect& area) override { _targetAreaRect = area; }
  match::GroundTargetType GetTargetType() const override { return _targetType; }
  int32_t GetPoints() const override { return _points; }
  core::Vector3 GetPosition() const override;
  core::Vector3 GetLocalScale() const override;
  void PlayHighlight(std::function<void()> onComplete) override;
  core::SceneObject& Destroy() override;
  void DestroyImmediate() override;

  core::Color FillColor() const { return _shown.Fill; }  // the colour shown now
  core::Color BorderColor() const { return _shown.Border; }

 protected:
  void Awake() override;
  void Update() override;

 private:
  struct Colors {
    core::Color Fill, Border;
  };
  Colors NormalColors() const;  // these depend on the number of hits so far
  Colors HitColors() const;
  Colors CurrentColors() const { return _isLit ? HitColors() : NormalColors(); }
  void SetTargetColor(const Colors& colors);
  void SetPoints(const match::GroundTargetParameters& parameters);
  void ExecuteFade(float to);
  core::Routine AnimateHighlight(std::function<void()> onComplete);
  core::Routine AnimateFadeOut();

  core::Ref<render::MeshRenderer> _fill, _border;
  core::Ref<render::TextRenderer> _textPoints;
  core::Rect _targetAreaRect;
  match::GroundTargetParameters::ColorScheme _colors;
  match::GroundTargetType _targetType{};
  Colors _shown;
  int32_t _points = 0, _highlights = 0;
  bool _isLit = false, _isDestroyed = false;
};

}  // namespace presentation
