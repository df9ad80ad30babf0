#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/tween.h"
#include "engine/core/vector.h"

namespace ui {
class RectTransform;
}

namespace presentation {

// What a player says. It grows out of its corner and disappears after a while.
class Bubble : public core::Behaviour {
 public:
  void SetUpdatePositionCallback(std::function<void()> callback) { _updatePosition = std::move(callback); }
  void SetAnchor(core::Vector2 position);
  void KeepOnScreen();  // moves the bubble inwards where it sticks out at a side
  virtual void SetScale(float scale) = 0;
  void Hide();
  void SetParent(core::Transform& parent);

 protected:
  void ShowAnew();
  ui::RectTransform& Root() const;
  virtual const ui::RectTransform& Body() const = 0;
  void Update() override;

 private:
  std::function<void()> _updatePosition;  // called every frame while the bubble shows
  core::Ref<core::Tween> _life;
};

}  // namespace presentation
