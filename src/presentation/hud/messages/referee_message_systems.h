#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
struct GameplayConfig;
}  // namespace match

namespace presentation {

class IRefereeMessageView;

// The umpire calls each ball as it is seen to bounce, and a serve that never came. Close balls wait for the
// review.
class RefereeMessageSystem : public ecs::IExecuteSystem {
 public:
  explicit RefereeMessageSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  void Call(const match::GameEntity& ball, IRefereeMessageView& umpire) const;
  bool IsServeMissed();

  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _views, _balls;
  const ecs::Group<match::GameStateEntity> _running, _serves, _decided;
  bool _wasServeDue = false;
};

// The verdict of a review, while its last quarter runs.
class RefereeOfficialReviewMessageSystem : public ecs::IExecuteSystem {
 public:
  RefereeOfficialReviewMessageSystem(match::Contexts& contexts,
                                     std::shared_ptr<const match::GameplayConfig> config);
  void Execute() override;

 private:
  void Announce(bool isIn);

  const std::shared_ptr<const match::GameplayConfig> _config;
  const ecs::Group<match::GameEntity> _views, _lineReferees, _balls;
  const ecs::Group<match::GameStateEntity> _reviews;
};

}  // namespace presentation
