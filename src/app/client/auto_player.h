#pragma once

#include <random>

#include "engine/core/event.h"
#include "engine/core/ref.h"
#include "engine/core/vector.h"

namespace match {
class ClientMatch;
class Contexts;
class GameEntity;
}  // namespace match

namespace app {

// How he answers balls.
struct Rally {
  float Strength = 0.26f;  // his swipes' length, as a share of the screen's height
  float Aside = 2.5f;      // of the court's middle, in metres
};

// How far from his plan a player is.
struct Clumsiness {
  float Late = 0;       // seconds, always
  float Turned = 0;     // degrees, at most, to either side
  float Misjudged = 0;  // share of a swipe's length, at most, too long or too short
};

// Plays for whoever sits in front of the screen, with a finger like theirs: serves across, and answers every
// ball to the side where the opponent isn't. He rests once the match is gone.
class AutoPlayer : public core::Object {
 public:
  explicit AutoPlayer(const match::ClientMatch& match, Clumsiness clumsiness = {});
  ~AutoPlayer() override;  // lifts his finger

  app::Rally Rally;

 private:
  void Move();
  bool WantsToStrike(const match::GameEntity& player) const;
  void Aim(const match::GameEntity& player, const match::GameEntity& opponent);

  const core::Ref<const match::ClientMatch> _match;
  match::Contexts& _contexts;
  const Clumsiness _clumsiness;
  std::minstd_rand _mistakes;
  core::Connection _step;
  core::Vector2 _from, _to;  // pixels
  int _frame = 0;            // of the swipe under way; 0: none
  int _rest = 0;             // frames until the next one
  double _waits = 0;         // seconds that he has seen what to do
};

// Does what a coach asks for: taps his words away, swipes as he shows, and taps where the court beckons.
class AutoPupil : public core::Object {
 public:
  using Place = std::function<std::optional<core::Vector2>()>;  // on the court, in pixels; none: nowhere

  explicit AutoPupil(Place place);

 private:
  void Move();

  const Place _place;
  core::Connection _step;
  core::Vector2 _from, _way;
  int _frame = 0, _gestures = 0;
};

}  // namespace app
