#pragma once

namespace match {

// The ways out of a match.
class IMatchNavigation {
 public:
  virtual ~IMatchNavigation() = default;

  virtual void EndPlay() {}      // the last point is played, his result comes
  virtual void ExitMatch() = 0;  // from the result; an advert may come first
  virtual void Leave() = 0;      // without a result, by the player's wish
  virtual void Cancel() = 0;     // the match is gone: the game starts over

  // A popup for when the player is back in the main hub, by its text's key.
  virtual void RequestPresentMatchWarning(std::string_view textKey) = 0;
};

}  // namespace match
