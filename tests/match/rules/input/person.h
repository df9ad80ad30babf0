#pragma once

#include "engine/core/random.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/game_context.h"
#include "match/rules/input/input_world.h"

namespace match::testing {

// Plays like a person with a device: serves, swipes at most balls, and taps on places to wait at.
class Person : public ISwipeSource {
 public:
  Person(const Contexts& contexts, int32_t playerId, int32_t seed)
      : _contexts(contexts), _playerId(playerId), _random(seed * 2 + playerId) {}

  std::vector<RawInput> Consume() override {
    const GameEntity& player = _contexts.game.GetEntitiesWithPlayer(_playerId).Single();
    if (_isSwiping) {
      _isSwiping = false;
      // Marked when the finger lifts, so that the same contact isn't swiped at again. A serve has
      // no contact to mark.
      if (player.hasStrokeContact()) _answered = player.strokeContact().StrokeTick;
      _finger.End(_target, _seconds);
    } else if (WantsToSwipe(player)) {
      _isSwiping = true;
      _seconds = 0.03f + Any(5) * 0.01f;
      // The swipe's direction aims, its length says how far.
      const core::Vector3 position = player.position().Position;
      const bool isServe = player.hasServer();
      const core::Vector3 aim{isServe ? (position.x > 0 ? -2.f : 2.f) : Any(7) - 3, 0,
                              position.z > 0 ? -6.f : 6.f};
      const core::Vector2 start = _view.WorldToScreenPoint(position);
      const core::Vector2 way = _view.WorldToScreenPoint(position + (aim - position).Normalized()) - start;
      _target = start + way.Normalized() * (isServe ? 300.f + Any(100) : 250.f + Any(150));
      _finger.Begin(start);
      _finger.Move(core::Lerp(start, _target, 0.5f), _seconds);
    } else if (player.isStroker() && Any(12) == 0) {
      Tapped({30.f + Any(480), 30.f + Any(500)});
    }
    return _finger.Consume();
  }

 private:
  float Any(int32_t end) { return static_cast<float>(_random.Next() % end); }

  // Once a contact is at most 3 ticks away or past, each call swipes with a chance of 7/8 * 1/3 =
  // 7/24 and gives the ball up with 3/24. Given enough calls, about 7 in 10 balls are swiped at.
  bool WantsToSwipe(const GameEntity& player) {
    if (player.hasServer() && !player.hasServing() && !player.isStroker()) return Any(20) == 0;
    if (!player.hasStrokeContact() || player.strokeContact().StrokeTick == _answered) return false;
    const int32_t left = player.strokeContact().StrokeTick - player.clock().Tick;
    if (left > 3) return false;
    if (Any(8) != 0) return Any(3) == 0;
    _answered = player.strokeContact().StrokeTick;  // lets the ball pass
    return false;
  }

  const Contexts& _contexts;
  const int32_t _playerId;
  core::SeededRandom _random;
  // Built from _playerId, so it has to be declared after it.
  const FakeCourtView _view{_playerId == 2};
  ScriptedFinger _finger;
  bool _isSwiping = false;
  core::Vector2 _target;
  float _seconds = 0;
  int32_t _answered = -1;
};

}  // namespace match::testing
