#pragma once

#include "app/studies/scene_fields.h"
#include "app/studies/study.h"
#include "engine/core/event.h"
#include "engine/core/ref.h"

namespace core {
class Transform;
}
namespace presentation {
class MatchArt;
}

namespace app {

// Shows a study over a court, with its results beside it. Needs an arena from `art`, and a screen.
class StudyStage : public core::Object {
 public:
  StudyStage(const std::string& scene, std::shared_ptr<const match::GameplayContent> content,
             std::shared_ptr<presentation::MatchArt> art);
  ~StudyStage() override;

 private:
  void Read();
  void Update();

  SceneFields _fields;
  const std::shared_ptr<presentation::MatchArt> _art;
  std::shared_ptr<Study> _study;
  core::Ref<core::Transform> _eye, _screen;
  core::Connection _step;
};

}  // namespace app
