#pragma once

#include "ui/theme/widgets.h"

namespace assets {
struct Look;
}
namespace core {
class Tween;
}
namespace presentation {
class CharacterCustomization;
class CharacterMenuVisual;
class RacketAssembler;
}  // namespace presentation
namespace render {
class Camera;
}

namespace ui {

struct CharacterDetailsAdjustment;

// A moving 3D model on a screen, filmed by a camera of its own. Any number of them may show at once, because
// only its own camera sees a model. While the picture can't be seen, its model is neither moved nor drawn.
class ModelPicture : public core::Behaviour {
 public:
  // Which part of the model's scene is visible, from its feet (0) upwards.
  struct Framing {
    float bottom, top;       // metres
    bool hasGround = false;  // with a shade on it
  };

  ~ModelPicture() override;

  void SetFraming(const Framing& framing);
  void SetColor(core::Color color) { _image->color = color; }  // a dark colour leaves a silhouette
  void SetShade(core::Color color) { _shade->color = color; }  // on the ground below the model
  void Adjust(const CharacterDetailsAdjustment& adjustment);   // as artists want this character to be placed

 protected:
  template <class T>
  static T& CreatePicture(theme::Parent parent, std::string name, core::Vector2 size,
                          const Framing& framing) {
    RectTransform& rect = RectTransform::Create(std::move(name), &parent.transform);
    rect.SetSize(size);
    T& picture = rect.GetObject().template Add<T>();
    static_cast<ModelPicture&>(picture).Build(framing);
    return picture;
  }

  // Stage is the parent for the model. Film calls `setVisible` to show the model to this picture's camera
  // only.
  core::Transform& Stage();
  void Film(std::function<void(bool)> setVisible);
  void ToggleShadow(bool enabled);  // on what lies behind the picture
  virtual core::Vector3 LooksAt() const;

  void OnEnable() override;
  void Update() override;
  void LateUpdate() override;
  void OnDisable() override;

 private:
  void Build(const Framing& framing);
  void FitCamera();

  Framing _framing{0, 2};
  core::Ref<Image> _shade, _shadow, _image;
  core::Ref<core::SceneObject> _stage;
  core::Ref<render::Camera> _camera;
  std::function<void(bool)> _setVisible;
  bool _isNew = false;  // enabled in this frame
};

// A champion, who stands around in menus and waves when asked to.
//
//   CharacterPicture::Create(panel, {700, 1000}).Setup(assets->GetLook(items, skin));
class CharacterPicture : public ModelPicture {
 public:
  static constexpr Framing FullBody{-0.15f, 2.2f, /*hasGround=*/true}, Bust{0.95f, 2.0f};
  static CharacterPicture& Create(theme::Parent parent, core::Vector2 size,
                                  const Framing& framing = FullBody) {
    return CreatePicture<CharacterPicture>(parent, "CharacterPicture", size, framing);
  }

  presentation::CharacterMenuVisual& Setup(const assets::Look& look, bool forceLookAt = false);
  // Shows a character that was made elsewhere, for instance before a match. The picture owns it from now on.
  void Setup(presentation::CharacterCustomization& character, bool forceLookAt = false);
  void Turn(float degrees);  // turns further, also for characters set up later

 protected:
  core::Vector3 LooksAt() const override;

 private:
  core::Ref<presentation::CharacterCustomization> _character;
  float _heading = -12;       // a slight turn looks natural
  bool _forceLookAt = false;  // the camera follows the head
};

// A racket, which shows what a string or a racket for sale looks like.
class UIRacketBuilder : public ModelPicture {
 public:
  static UIRacketBuilder& Create(theme::Parent parent, core::Vector2 size) {
    return CreatePicture<UIRacketBuilder>(parent, "UIRacketBuilder", size, {-0.42f, 0.42f});
  }

  void Setup(const assets::Look& look, float alpha = 1,
             bool shadowEnabled = false);  // leaning, with its head up
  void SetupAlternate(const assets::Look& look, float alpha = 1,
                      bool shadowEnabled = false);  // leaning, with its head down
  void Animate();                                   // spins once

 private:
  void Show(const assets::Look& look, float alpha, bool shadowEnabled, float turn);

  core::Ref<core::Transform> _container;
  core::Ref<presentation::RacketAssembler> _racket;
  core::Ref<core::Tween> _spinning;
};

}  // namespace ui
