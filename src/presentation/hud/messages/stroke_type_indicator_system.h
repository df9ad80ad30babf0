#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
}  // namespace match

namespace presentation {

// Names each stroke as it begins, or rather what made it special: a critical hit, a spin, a caught ball.
class StrokeTypeIndicatorSystem : public ecs::IExecuteSystem {
 public:
  enum class IndicatorType : int32_t {
    None,
    Serve,
    Volley,
    Forehand,
    Backhand,
    Critical,
    ForehandCounter,
    BackhandCounter,
    VolleyCounter,
    ServeCounter,
    QuickCatch,
    LongCatch,
    Lucky,
    Topspin,
    Backspin
  };
  struct Request {
    IndicatorType Type = IndicatorType::None;
    bool HasSkill = false;
    int32_t SwipePercent = -1;  // −1: not shown
  };

  explicit StrokeTypeIndicatorSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  static bool IsFirstStrokingFrame(const match::GameEntity& stroker);
  static bool IsStrokeContactFrame(const match::GameEntity& receiver);
  static bool HasSkill(const match::GameEntity& player);
  static Request GetStrokeRequest(const match::GameEntity& player, bool hasSkill);

  void AddStrokes();
  void AddCounters();
  void AddLucky();
  void Add(const match::GameEntity& player, Request request);  // in place of his earlier one
  void CallAnimation();

  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _stroking, _critical, _spin, _strokeContact, _quickCatch, _longCatch,
      _balls, _lucky;
  std::vector<std::pair<int32_t, Request>> _requests;  // of one step, by player
  int32_t _luckyShownPlayerId = -1;
};

}  // namespace presentation
