/*
 * Plays player 1 without chance, as a cycle of three calls to Consume: begin and move halfway,
 * lift, then pause. The cycle starts only while isPlaying is set and there is something to hit,
 * but once begun it runs to its end. The contexts must be set before the first call that finds
 * isPlaying true.
 */
#pragma once

#include "match/rules/input/input_world.h"

namespace match::testing {

// Serves across, and answers every ball with a swipe to the side where the opponent isn't.
class ScriptedPlayer : public ISwipeSource {
 public:
  std::vector<RawInput> Consume() override {
    if (_step == 0 && !(isPlaying && Wants())) return {};
    // The step is advanced before the cases run, so the reset to 0 in the last one holds.
    switch (_step++) {
      case 0:
        Aim();
        _finger.Begin(_from);
        _finger.Move(core::Lerp(_from, _to, 0.5f), 0.075f);
        break;
      case 1: _finger.End(_to, 0.075f); break;
      default: _step = 0;
    }
    return _finger.Consume();
  }

  Contexts* contexts = nullptr;
  bool isPlaying = true;

 private:
  const GameEntity& Player(int32_t id) { return contexts->game.GetEntitiesWithPlayer(id).Single(); }
  bool Wants() { return Player(1).hasServer() || Player(1).hasStrokeContact(); }
  void Aim() {
    const core::Vector3 own = Player(1).position().Position, opponent = Player(2).position().Position;
    // Only the direction to the target counts, as the length is fixed below. With the opponent at
    // x 2, the swipe points to x -3.
    const core::Vector3 target = Player(1).hasServer() ? core::Vector3{own.x > 0 ? -2.f : 2.f, 0, 5}
                                                       : core::Vector3{opponent.x > 0 ? -3.f : 3.f, 0, 9};
    const FakeCourtView view;
    _from = view.WorldToScreenPoint(own);
    const float length = Player(1).hasServer() ? 750 : 550;  // the longer, the deeper
    _to = _from + (view.WorldToScreenPoint(target) - _from).Normalized() * length;
  }

  ScriptedFinger _finger;
  core::Vector2 _from, _to;
  int _step = 0;
};

}  // namespace match::testing
