#pragma once

#include "engine/core/object.h"

namespace match {
class Contexts;
class LocalMatch;
class MatchFactory;
class MatchHandler;
struct LocalMatchContent;
}  // namespace match

namespace app {

class AutoPlayer;
class MatchScreens;

struct PlayedMatchOptions {
  std::optional<int32_t> Seed;  // none: each match another
  std::string TourId = "Tour1";
  std::string BotLevel = "easy";
  std::string PlayerName = "Maya";
  bool PlaysItself = false;
};

// A match against a bot, with all that shows it, in the player's own process.
class PlayedMatch : public core::Object {
 public:
  explicit PlayedMatch(const PlayedMatchOptions& options);
  ~PlayedMatch() override;

  match::Contexts* Contexts() const;  // of the player's side; null until the server has prepared it
  bool HasEnded() const;
  std::string Score() const;  // "5 : 3"

  MatchScreens& Screens() const { return *_screens; }

 private:
  std::shared_ptr<match::LocalMatch> _local;
  std::shared_ptr<MatchScreens> _screens;
  std::shared_ptr<match::MatchHandler> _handler;
  std::unique_ptr<AutoPlayer> _autoPlayer;
};

}  // namespace app
