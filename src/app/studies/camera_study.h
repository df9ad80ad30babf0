#pragma once

#include "app/studies/study.h"
#include "engine/core/behaviour.h"
#include "engine/core/rect.h"

namespace presentation {
class GameplayCamera;
}

namespace app {

// Walks along the edges of an area, always at the same speed.
class CourtAutoWalk : public core::Behaviour {
 public:
  void Setup(const core::Rect& path, float speed);

 protected:
  void Update() override;

 private:
  std::array<core::Vector3, 4> _corners;
  size_t _current = 0;
  float _speed = 1, _elapsed = 0;
};

// What the match camera shows while both players walk.
class CameraStudy final : public Study {
 public:
  explicit CameraStudy(std::shared_ptr<const match::GameplayContent> content);
  ~CameraStudy() override;
  void Read(const json::Value& fields) override;
  void Update() override;
  bool HasCamera() const override { return true; }

 private:
  const std::shared_ptr<const match::GameplayContent> _content;
  const core::Ref<presentation::GameplayCamera> _camera;
  std::array<core::Ref<CourtAutoWalk>, 2> _players;
};

}  // namespace app
