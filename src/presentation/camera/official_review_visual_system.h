#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
}  // namespace match

namespace presentation {

// While a close ball is reviewed its mark is shown from above.
class OfficialReviewVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit OfficialReviewVisualSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  void ShowOfficialReview(const match::GameEntity& ball, const match::GameEntity& player);
  void HideOfficialReview();

  const ecs::Group<match::GameEntity> _anchorPlayers, _balls, _visibleVisuals, _hiddenVisuals;
  const ecs::Group<match::GameStateEntity> _reviews;
};

// The court's lines look different during a review.
class CourtLinesVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit CourtLinesVisualSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _courtLines, _visibleVisuals;
  bool _isReviewed = false;
};

}  // namespace presentation
