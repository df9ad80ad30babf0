#pragma once

#include <random>

#include "engine/core/beats.h"
#include "engine/core/event.h"
#include "engine/core/ref.h"
#include "engine/core/vector.h"

namespace match {
class ClientMatch;
class Contexts;
class GameEntity;
}  // namespace match

namespace app {

// How an AutoPlayer returns balls.
struct ReturnStyle {
  float Strength = 0.26f;  // length of its swipes, as a share of the screen's height
  float Aside = 2.5f;      // metres from the court's middle to where it aims
};

// How much an AutoPlayer's swipes differ from its plan.
struct Clumsiness {
  float Late = 0;       // seconds of delay, always
  float Turned = 0;     // degrees to either side, at most
  float Misjudged = 0;  // too long or too short: a share of the length, at most
};

// Plays in place of the person at the screen, with touches like theirs: serves diagonally, and returns every
// ball to the side where the opponent isn't. Its swipes are the same at any frame rate. Stops once the match
// is gone.
class AutoPlayer : public core::Object {
 public:
  explicit AutoPlayer(const match::ClientMatch& match, Clumsiness clumsiness = {});
  ~AutoPlayer() override;  // ends the current touch

  ReturnStyle Returns;

 private:
  void Move(double age);  // reports the finger's next move, made `age` seconds ago
  bool WantsToStrike(const match::GameEntity& player) const;
  void Aim(const match::GameEntity& player, const match::GameEntity& opponent);

  const core::Ref<const match::ClientMatch> _match;
  match::Contexts& _contexts;
  const Clumsiness _clumsiness;
  std::minstd_rand _mistakes;
  core::Beats _beats;  // the finger moves once in each
  core::Connection _step;
  core::Vector2 _from, _to;   // pixels
  int _beat = 0;              // of the swipe under way; 0: none
  int _rest = 0;              // beats until another swipe may begin
  double _secondsWaited = 0;  // seconds for which a swipe has been due
};

// Follows a coach's instructions: taps messages away, swipes as shown, and taps marked places on the court.
class AutoPupil : public core::Object {
 public:
  // Returns the place on the court to tap now, in pixels, or nullopt.
  using Place = std::function<std::optional<core::Vector2>()>;

  explicit AutoPupil(Place place);

 private:
  void Move(double age);

  const Place _place;
  core::Beats _beats;  // as in AutoPlayer
  core::Connection _step;
  core::Vector2 _from, _way;
  int _beat = 0, _gestures = 0;
};

}  // namespace app
