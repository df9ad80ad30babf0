#pragma once

#include "engine/core/json.h"
#include "engine/core/task.h"
#include "metagame/model/minigames/minigame_progression.h"
#include "ui/framework/client_services.h"

namespace metagame {
class MetagameMinigameCache;
}

namespace ui {

class MatchExits;
class MatchFrame;
class ViewController;
struct MatchKind;

// A minigame, whose matches run on the player's own device. Takes the player from its menu into a match and
// back, and into the match again after a restart. Exists while the player is away from the hub. Derived
// classes read, play and end the match.
class Minigame : public core::Object {
 public:
  // Called from the event's menu. Loads the arena, pays, leaves the hub, and ends once the player is back.
  // Without a match, tells the player why and ends at once.
  static core::Task<> Begin(core::Ref<ViewController> menu, Services services,
                            std::shared_ptr<Minigame> game);
  // Takes the player back to a match that they have left. Works from the hub, and before the hub exists.
  static core::Task<> Rejoin(const Services& services, std::shared_ptr<Minigame> game);

 protected:
  struct Kind {
    const char* Type;        // the back end's word for it: "pop_a_barrel"
    const char* Tour;        // the tour whose arena it uses
    const MatchKind& Match;  // Match.Place is the event's menu
  };
  Minigame(const Services& services, const Kind& kind) : _services(services), _kind(kind) {}

  // If true, RunLesson runs before the player pays. If it returns false, the player leaves without paying.
  virtual bool HasLesson() const { return false; }
  virtual core::Task<bool> RunLesson() { return core::Task<bool>::Completed(true); }

  virtual const metagame::MetagameMinigameCache& Event() const = 0;
  virtual void ReadMatch(const json::Value& data) = 0;  // the match to play next
  virtual core::Task<> PlayMatch() = 0;                 // ends when the match is over
  virtual json::Value FinishReport() = 0;
  virtual core::Task<bool> ShowEnd(const metagame::MinigameFinishedMatch& finished) = 0;  // true: play on
  // Called when the player returns to a match that they had left. `finished` is its result if it has ended
  // meanwhile; otherwise the match that was just read goes on.
  virtual void RestoreMatch(const std::optional<metagame::MinigameFinishedMatch>& /*finished*/) {}
  // Returns the outfit that the player's champion wears in the next match. Minigame loads it, because the
  // home screen may show another champion, or not exist yet.
  virtual std::string Outfit() const;

  // Asks the back end for a match, which takes the player's tickets at once.
  core::Task<> StartMatch(bool isContinue = false, int32_t extraRounds = 0);
  // Replaces the match shown before. The object that `build` returns must close the frame.
  using Build = std::function<std::shared_ptr<core::Object>(std::shared_ptr<MatchFrame> frame)>;
  void ShowMatch(const Build& build);

  const Services _services;

 private:
  core::Task<bool> LoadArena(core::Ref<ViewController> menu) const;
  core::Task<> Play();
  core::Task<> RejoinMatch();

  const Kind _kind;
  std::shared_ptr<core::Object> _match;
  std::shared_ptr<MatchExits> _exits;
};

// Reports the progress of a running match to the back end.
void TrackMinigameMatch(const Services& services, const json::Value& report);

}  // namespace ui
