#pragma once

#include "engine/core/task.h"
#include "engine/core/vector.h"

namespace analytics {
class RudaraAnalytics;
}
namespace match {
class Contexts;
class GameEntity;
class ICourtView;
class Rules;
struct GameplayConfig;
}  // namespace match

namespace modes {

class GroundTargets;
class ILessonScreen;
class RollingBalls;

// What the chapters of a lesson work with.
struct LessonCourt {
  match::Contexts& Contexts;
  std::shared_ptr<const match::GameplayConfig> Config;
  std::shared_ptr<GroundTargets> Targets;
  std::shared_ptr<RollingBalls> Balls;  // balls that have landed
  std::shared_ptr<const match::ICourtView> View;
  std::shared_ptr<ILessonScreen> Screen;
  std::shared_ptr<analytics::RudaraAnalytics> Analytics;  // may be null
};

// A part of a lesson on the court, told as a story:
//
//   while (hits < 5) {
//     co_await NextStep();
//     if (HasLanded()) ++hits;
//   }
//
// It goes on within the match's fixed steps, and ends with the match.
class LessonChapter : public core::Object {
 public:
  explicit LessonChapter(const LessonCourt& court) : _court(court) {}

  virtual core::Task<> Play() = 0;  // until the player has learned it
  void Step();                      // call in each step of the match

 protected:
  virtual void OnStep() {}  // called in every step, whatever the chapter waits for

  core::Task<> NextStep() const { return _nextStep.GetTask(); }
  core::Task<> Wait(float seconds);
  int32_t Ticks(float seconds) const;

  match::GameEntity& Player() const;
  match::GameEntity& Ball() const;
  match::GameEntity& Coach() const;
  void ShowCoach() const;
  // Lets the machine throw one ball after the delay. Other balls that were requested don't come.
  void Throw(core::Vector3 velocity, float delay) const;
  const match::Rules& Rules() const;
  bool HasStruckLast(const match::GameEntity& player) const;
  bool HasLanded() const;     // the player's ball, in this step
  bool RollIfLanded() const;  // like HasLanded, and lets the ball roll on

  void OverrideBallScore(int32_t ballScore);      // every ball gets this score, however fast it comes
  void Release(match::GameEntity& player) const;  // forgets the last ball and what they were about to do
  using Event = void (analytics::RudaraAnalytics::*)();
  void Report(Event event) const;

  const LessonCourt _court;

 private:
  core::CompletionSource<> _nextStep;
};

}  // namespace modes
