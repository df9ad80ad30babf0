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

// A minigame, whose matches run on the player's own device: from its menu into a match, back, and into it again after a
// restart. It lasts as long as he is away. How a match is read, played and ends is what each has of its own.
class Minigame : public core::Object {
 public:
  // From the event's menu: has the arena ready, pays, leaves the hub, and ends once the player is back. Without a match
  // it says why and ends at once.
  static core::Task<> Begin(core::Ref<ViewController> menu, Services services,
                            std::shared_ptr<Minigame> game);
  // Back to the match that he has left, from the hub or before there is one.
  static core::Task<> Rejoin(const Services& services, std::shared_ptr<Minigame> game);

 protected:
  struct Kind {
    const char* Type;        // the back end's word for it: "pop_a_barrel"
    const char* Tour;        // whose arena it has
    const MatchKind& Match;  // whose place is the event's menu
  };
  Minigame(const Services& services, const Kind& kind) : _services(services), _kind(kind) {}

  // True: he learns first, and pays afterwards, unless Learn says that he doesn't want to play on.
  virtual bool HasLesson() const { return false; }
  virtual core::Task<bool> Learn() { return core::Task<bool>::Completed(true); }

  virtual const metagame::MetagameMinigameCache& Event() const = 0;
  virtual void ReadMatch(const json::Value& data) = 0;  // that is played next
  virtual core::Task<> PlayMatch() = 0;                 // ends when the match says that it is over
  virtual json::Value FinishReport() = 0;
  virtual core::Task<bool> ShowEnd(const metagame::MinigameFinishedMatch& finished) = 0;  // true: it goes on
  // Back from a restart, he plays on the match that has been read, or hears how it has ended.
  virtual void ComeBack(const std::optional<metagame::MinigameFinishedMatch>& /*finished*/) {}

  // Asks the back end for a match, which takes his tickets at once.
  core::Task<> StartMatch(bool isContinue = false, int32_t extraRounds = 0);
  // In the place of the one before. What is built closes the frame.
  using Build = std::function<std::shared_ptr<core::Object>(std::shared_ptr<MatchFrame> frame)>;
  void ShowMatch(const Build& build);

  const Services _services;

 private:
  core::Task<> Play();
  core::Task<> RejoinMatch();

  const Kind _kind;
  std::shared_ptr<core::Object> _match;
  std::shared_ptr<MatchExits> _exits;
};

void TrackMinigameMatch(const Services& services, const json::Value& report);  // while it is played

}  // namespace ui
