#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/team.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
struct GameplayConfig;
}  // namespace match

namespace presentation {

class IRefereeMessageView;

// The umpire calls each ball as it is seen to bounce, once the match has decided the same, and a serve that
// never came. Close balls wait for the review.
class RefereeMessageSystem : public ecs::IExecuteSystem {
 public:
  explicit RefereeMessageSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  struct Call {
    void (IRefereeMessageView::*Play)();
    core::Vector3 Bounce;
    match::Team Striker;
  };
  std::optional<Call> CallOf(const match::GameEntity& ball) const;
  bool IsDecided(const Call& call) const;
  bool IsServeMissed();

  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _views, _balls, _strokes;
  const ecs::Group<match::GameStateEntity> _running, _scores, _serves, _decided;
  bool _wasServeDue = false;
  std::optional<Call> _call;  // waits for the match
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
