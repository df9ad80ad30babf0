#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/task.h"
#include "match/assembly/client/client_match.h"

namespace match {
class Contexts;
class IMatchHandler;
class LocalMatch;
}  // namespace match

namespace analytics {
class RudaraAnalytics;
}
namespace assets {
class DownloadPause;
}
namespace metagame {
class IMetagamePlayerCacheReadonly;
class IPlayerTutorialCacheReadonly;
}  // namespace metagame
namespace presentation {
class MatchArt;
}

namespace app {

class AutoPlayer;
class MatchScreens;

// In the order in which new players meet them: with their coach, whose points don't count, then guided
// against an opponent.
ENUM(MatchLesson, int32_t, Coach, FirstOpponent, None)

struct PlayedMatchOptions {
  std::optional<int32_t> Seed;  // none: each match another
  std::string TourId = "Tour1";
  std::string BotLevel;  // none: easy
  std::string PlayerName = "Maya";
  bool PlaysItself = false;
  MatchLesson Lesson = MatchLesson::None;
  // Null: against a bot, in the player's own process.
  std::function<core::Task<match::ClientMatch::Settings>()> FindMatch;
  // Null: the player is who the match says he is.
  std::shared_ptr<metagame::IMetagamePlayerCacheReadonly> PlayerCache;
  std::shared_ptr<metagame::IPlayerTutorialCacheReadonly> TutorialCache;
  std::shared_ptr<analytics::RudaraAnalytics> Analytics;  // null: nothing is reported
  std::shared_ptr<presentation::MatchArt> Art;            // null: what came with the program
};

// A match with all that shows it.
class PlayedMatch : public core::Object {
 public:
  explicit PlayedMatch(PlayedMatchOptions options);
  ~PlayedMatch() override;

  match::Contexts* Contexts() const;  // of the player's side; null until the server has prepared it
  bool HasEnded() const;
  std::string Score() const;  // "5 : 3"

  MatchScreens& Screens() const { return *_screens; }

 private:
  int32_t CountMatch() const;
  match::PlayerGameplayProfile Player() const;
  void PlayLocally();
  void PlayGuided();
  core::Task<> PlayOnline();
  void PlayArenaVideo() const;
  void Show(match::ClientMatch::Settings settings);

  const PlayedMatchOptions _options;
  const std::shared_ptr<presentation::MatchArt> _art;
  std::unique_ptr<assets::DownloadPause> _downloadPause;  // from its build until the player leaves it
  std::shared_ptr<match::LocalMatch> _local;
  std::shared_ptr<MatchScreens> _screens;
  std::shared_ptr<match::ClientMatch> _match;
  std::shared_ptr<match::IMatchHandler> _handler;
  std::unique_ptr<AutoPlayer> _autoPlayer;
};

}  // namespace app
