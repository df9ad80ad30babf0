#pragma once

namespace match {

// The ways out of a match.
class IMatchNavigation {
 public:
  virtual ~IMatchNavigation() = default;

  virtual void EndPlay() {}      // the last point is played, the result follows
  virtual void ExitMatch() = 0;  // from the result; an advert may come first
  virtual void Leave() = 0;      // without a result, by the player's wish
  virtual void Cancel() = 0;     // the match is gone: the game starts over

  // Requests a popup for when the player is back in the main hub. `textKey` names its text.
  virtual void RequestPresentMatchWarning(std::string_view textKey) = 0;
};

}  // namespace match
