#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/event.h"
#include "engine/core/task.h"
#include "match/assembly/client/match_navigation.h"
#include "match/assembly/factory/scripted_state.h"
#include "match/model/pop_a_barrel_match_data.h"
#include "match/model/signature_move_type.h"
#include "metagame/model/minigames/free_kick.h"
#include "modes/tutorial/court_lesson.h"
#include "ui/screens/match/shown_match.h"

namespace match {
class Contexts;
class IMatchHandler;
class LocalMatch;
class StateOverrider;
struct Replay;
}  // namespace match

namespace analytics {
class RudaraAnalytics;
}
namespace presentation {
class MatchArt;
}
namespace ui {
class Drills;
class FirstLesson;
class FreeKickMatch;
class MatchFrame;
class MetagameAudioCollection;
class PopABarrelMatch;
class Practice;
class ResultScreen;
}  // namespace ui

namespace app {

class AutoPlayer;
class AutoPupil;
class LocalBullseye;
class LocalServer;

// Guided matches that teach new players. Coach: points don't count. FirstOpponent: the next match, against an
// easy bot. Scoring: explains the points; it follows PlayedMatchOptions::Drills.
ENUM(MatchLesson, int32_t, Coach, FirstOpponent, Scoring, None)

// A situation that repeats itself while somebody watches.
struct StagedMatch {
  std::vector<match::PlayerItem> Lineup;                  // of the first player
  std::vector<std::vector<ecs::EntityBlueprint>> Inputs;  // of each player
};

struct PlayedMatchOptions {
  std::optional<int32_t> Seed;  // nullopt: a new one for each match
  std::string TourId = "Tour1";
  std::string BotLevel;  // empty: easy
  std::string PlayerName = "Maya";
  bool PlaysItself = false;
  std::optional<match::SignatureMoveType> Move;  // of both players; none: their characters' own ones
  MatchLesson Lesson = MatchLesson::None;
  std::optional<std::vector<match::PlayerItem>> Practice;  // alone with the ball machine, with these cards
  std::optional<std::vector<modes::CourtChapter>> FirstLesson;  // with the coach, on the court
  bool Drills = false;                                          // with the coach and the ball machine
  std::optional<match::PopABarrelMatchData> Barrels;            // alone, shooting at barrels
  std::optional<metagame::FreeKickMatchData> FreeKick;          // alone, shooting at a goal
  core::Ref<LocalServer> Bullseye;                              // alone, shooting at a target, on this server
  std::optional<StagedMatch> Staged;                            // the player only watches
  bool IsBoss = false;                                          // the opponent is a boss
  std::optional<match::BossModeGiantComponent> Giant;           // if the boss is a giant
  // Finds a match. Null: plays against a bot in this process.
  std::function<core::Task<match::ClientMatch::Settings>(ui::MatchFrame&)> FindMatch;
  std::shared_ptr<analytics::RudaraAnalytics> Analytics;      // null: nothing is reported
  std::shared_ptr<presentation::MatchArt> Art;                // null: what came with the program
  std::shared_ptr<const ui::MetagameAudioCollection> Sounds;  // null: no sounds on the end screen
};

// A match of a player without an account, with everything that shows it.
class PlayedMatch : public core::Object {
 public:
  explicit PlayedMatch(PlayedMatchOptions options);
  ~PlayedMatch() override;

  core::Event<> PlayAgain, Left;

  // The player's side; null until the server has prepared it.
  const match::ClientMatch* Match() const;
  match::Contexts* Contexts() const;
  bool HasEnded() const;
  bool IsWon() const;
  std::string Score() const;  // "5 : 3"

  ui::MatchFrame& Frame() const { return *_frame; }

 private:
  int32_t CountMatch() const;
  match::PlayerGameplayProfile Player() const;
  match::ServerSignatureMove MoveOf(std::string_view character) const;
  void PlayLocally();
  void PlayGuided();
  void PlayPractice();
  void PlayDrills();
  void PlayBarrels();
  void PlayFreeKick();
  void PlayBullseye();
  void PlayFirstLesson();
  void PlayStaged();
  void Stage();
  void StartAutoPlayers();
  core::Task<> PlayOnline();
  void Show(match::ClientMatch::Settings settings);
  class Navigation;

  const PlayedMatchOptions _options;
  const std::shared_ptr<ui::ClientServices> _services;
  std::shared_ptr<match::LocalMatch> _local;
  std::shared_ptr<match::Replay> _script;  // of a staged match
  std::unique_ptr<match::StateOverrider> _overrider;
  core::Connection _keys;
  std::shared_ptr<ui::MatchFrame> _frame;
  ui::ShownMatch _shown;
  std::shared_ptr<ui::ResultScreen> _result;
  std::shared_ptr<match::IMatchHandler> _handler;
  std::shared_ptr<ui::Practice> _practice;
  std::shared_ptr<ui::Drills> _drills;
  std::shared_ptr<ui::PopABarrelMatch> _barrels;
  std::shared_ptr<ui::FreeKickMatch> _freeKick;
  std::shared_ptr<LocalBullseye> _bullseye;
  std::string _freeKickScore;  // set once the free-kick match has ended
  std::shared_ptr<ui::FirstLesson> _lesson;
  bool _hasLearned = false;
  std::unique_ptr<AutoPlayer> _autoPlayer;
  std::unique_ptr<AutoPupil> _autoPupil;
};

}  // namespace app
