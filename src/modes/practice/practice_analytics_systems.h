/*
 * Declares the systems that report a practice to analytics and the function that adds them to a
 * match. The reporting systems have the same shape: a constructor that takes the contexts and the
 * shared service, groups kept as members, and an Execute that goes through what the groups hold.
 * The cleanup system needs no service and has its turn after the events have been read.
 */
#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/simulation/systems/system_registry.h"

namespace analytics {
// An incomplete type is enough for the shared_ptr parameters and members below.
class RudaraAnalytics;
}
namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
struct PracticeHitBallEventComponent;
}  // namespace match

// What is reported of a practice: its beginning, its end, each ball and each round.
namespace modes {

class PracticeStartTrainingAnalyticsSystem : public ecs::IExecuteSystem {
 public:
  PracticeStartTrainingAnalyticsSystem(match::Contexts& contexts,
                                       std::shared_ptr<analytics::RudaraAnalytics> analytics);
  void Execute() override;

 private:
  // Shared ownership keeps the service alive for as long as the system exists.
  const std::shared_ptr<analytics::RudaraAnalytics> _analytics;
  const ecs::Group<match::GameEntity> _beginnings;
};

class PracticeEndTrainingAnalyticsSystem : public ecs::IExecuteSystem {
 public:
  PracticeEndTrainingAnalyticsSystem(match::Contexts& contexts,
                                     std::shared_ptr<analytics::RudaraAnalytics> analytics);
  void Execute() override;

 private:
  const std::shared_ptr<analytics::RudaraAnalytics> _analytics;
  const ecs::Group<match::GameEntity> _ends;
};

class PracticeInterruptTrainingAnalyticsSystem : public ecs::IExecuteSystem {
 public:
  PracticeInterruptTrainingAnalyticsSystem(match::Contexts& contexts,
                                           std::shared_ptr<analytics::RudaraAnalytics> analytics);
  void Execute() override;

 private:
  const std::shared_ptr<analytics::RudaraAnalytics> _analytics;
  const ecs::Group<match::GameEntity> _exits;
};

// A ball is reported once it is known what it was worth. One that goes out is worth nothing.
class PracticeBallHitAnalyticsSystem : public ecs::IExecuteSystem {
 public:
  PracticeBallHitAnalyticsSystem(match::Contexts& contexts,
                                 std::shared_ptr<analytics::RudaraAnalytics> analytics);
  void Execute() override;

 private:
  // The record is not const, because the landing and the points are written into it before it is
  // sent.
  void Report(match::GameEntity& record, const match::GameEntity& ball, const match::GameEntity& practice);
  void Send(match::GameEntity& record, const match::GameEntity& practice);

  // Held by reference, so the contexts must outlive the system.
  const match::Contexts& _contexts;
  const std::shared_ptr<analytics::RudaraAnalytics> _analytics;
  const ecs::Group<match::GameEntity> _players, _balls, _records, _hits, _practices;
};

class PracticePointsTargetSequenceRoundChangeAnalyticsSystem : public ecs::IExecuteSystem {
 public:
  PracticePointsTargetSequenceRoundChangeAnalyticsSystem(
      match::Contexts& contexts, std::shared_ptr<analytics::RudaraAnalytics> analytics);
  void Execute() override;

 private:
  const std::shared_ptr<analytics::RudaraAnalytics> _analytics;
  // These are game state entities, whereas the groups of the other systems hold game entities.
  const ecs::Group<match::GameStateEntity> _changes, _statistics;
};

// Everybody has read them by then.
class PracticeAnalyticsCleanupSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeAnalyticsCleanupSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _events;
};

// Callers need only this function, as the systems are built from the contexts and services of the
// match.
void RegisterPracticeAnalyticsSystems(match::SystemRegistry& registry);

}  // namespace modes
