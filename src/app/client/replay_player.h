#pragma once

#include "engine/core/event.h"
#include "engine/core/task.h"
#include "match/netcode/client/gameplay_analytics.h"
#include "match/netcode/replay/replay_cache.h"
#include "metagame/requests/replay_request_handler.h"

namespace metagame {
class ISocialShare;
class ReplayClient;
}  // namespace metagame
namespace ui {
class IEndMatchScreen;
class MetagameAudioCollection;
struct EndedMatch;
}  // namespace ui
namespace presentation {
class MatchArt;
}

namespace app {

class WatchedReplay;

// Lets a player watch recorded matches, one at a time: fetches them, shows them, and says when he has left.
class ReplayPlayer final : public core::Object, public metagame::IReplayPlayer {
 public:
  struct Surroundings {
    std::shared_ptr<match::ReplayCache> Cache = std::make_shared<match::ReplayCache>();
    std::shared_ptr<match::IReplayAnalytics> Analytics = std::make_shared<match::IReplayAnalytics>();
    std::shared_ptr<const ui::MetagameAudioCollection> Sounds;  // null: the end is silent
    std::shared_ptr<presentation::MatchArt> Art;                // null: what came with the program
    std::shared_ptr<metagame::ISocialShare> Share;              // null: replays can't be shared
    // Has the court and the characters ready; false: they can't be had. Null: they are.
    std::function<core::Task<bool>(const match::MatchData& match)> LoadArt;
    std::function<std::shared_ptr<ui::IEndMatchScreen>(ui::EndedMatch)> CreateEnd;  // null: a simple result
    bool FromSecondSide = false;                                                    // whoever asks for it
  };
  explicit ReplayPlayer(Surroundings surroundings);
  ~ReplayPlayer() override;

  core::Event<> Shown;                           // nobody needs another loading view any more
  core::Event<metagame::PostReplayScreen> Left;  // and where the player goes now

  // Does nothing while one is watched.
  void PlayReplay(const std::string& replayUrl, const std::string& replayOwnerId, Fail fail,
                  metagame::PostReplayScreen postReplayScreen) override;
  void PlayFile(const std::filesystem::path& file);  // an error when it can't be shown
  void Play(std::shared_ptr<const match::Replay> replay, const std::string& replayOwnerId,
            metagame::PostReplayScreen postReplayScreen);

  const std::shared_ptr<WatchedReplay>& Watched() const { return _watched; }  // null: none

 private:
  core::Task<> PlayOnceLoaded(std::shared_ptr<const match::Replay> replay, std::string url,
                              std::string ownerId, Fail fail, metagame::PostReplayScreen postReplayScreen);
  void Watch();
  void OnWatchAgain();
  void OnLeft();
  void ReportEnd() const;

  const Surroundings _around;
  const std::string _gameplayConfigHash;  // of the balance that replays must have been played with
  const std::shared_ptr<metagame::ReplayClient> _client;
  std::shared_ptr<const match::Replay> _replay;
  std::string _ownerId, _url;  // the address of a file is empty
  metagame::PostReplayScreen _postReplayScreen = metagame::PostReplayScreen::MainMenu;
  std::shared_ptr<WatchedReplay> _watched;
};

}  // namespace app
