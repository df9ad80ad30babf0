#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/tween.h"
#include "engine/core/vector.h"

namespace ui {
class RectTransform;
}

namespace presentation {

// What a player says. It grows out of its corner and goes after a while.
class Bubble : public core::Behaviour {
 public:
  void SetUpdatePositionCallback(std::function<void()> callback) { _updatePosition = std::move(callback); }
  void SetAnchor(core::Vector2 position);
  void KeepOnScreen();  // moves it as far as it sticks out at a side
  virtual void SetScale(float scale) = 0;
  void Hide();
  void SetParent(core::Transform& parent);

 protected:
  void ShowAnew();
  ui::RectTransform& Root() const;
  virtual const ui::RectTransform& Body() const = 0;
  void Update() override;

 private:
  std::function<void()> _updatePosition;  // every frame while it shows
  core::Ref<core::Tween> _life;
};

}  // namespace presentation
