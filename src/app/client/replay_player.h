#pragma once

#include "engine/core/event.h"
#include "engine/core/task.h"
#include "match/netcode/client/gameplay_analytics.h"
#include "match/netcode/replay/replay_cache.h"
#include "metagame/requests/replay_request_handler.h"
#include "ui/framework/client_services.h"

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

// Lets a player watch recorded matches, one at a time: downloads and shows them, and tells when the player
// has left.
class ReplayPlayer final : public core::Object, public metagame::IReplayPlayer {
 public:
  struct Dependencies {
    ui::Services Viewer;  // the session of the player who watches; null: what came with the program
    std::shared_ptr<match::ReplayCache> Cache = std::make_shared<match::ReplayCache>();
    std::shared_ptr<match::IReplayAnalytics> Analytics = std::make_shared<match::IReplayAnalytics>();
    std::shared_ptr<const ui::MetagameAudioCollection> Sounds;  // null: no sounds on the end screen
    std::shared_ptr<presentation::MatchArt> Art;    // without a Viewer; null: what came with the program
    std::shared_ptr<metagame::ISocialShare> Share;  // null: replays can't be shared
    // Loads the court and the characters; false if they aren't available. Null: they are loaded already.
    std::function<core::Task<bool>(const match::MatchData& match)> LoadArt;
    std::function<std::shared_ptr<ui::IEndMatchScreen>(ui::EndedMatch)>
        CreateEndScreen;          // null: a simple result
    bool FromSecondSide = false;  // as the second player saw it; ignores replayOwnerId
  };
  explicit ReplayPlayer(Dependencies surroundings);
  ~ReplayPlayer() override;

  core::Event<> Shown;  // the replay has a loading screen of its own now, so callers can close theirs
  core::Event<metagame::PostReplayScreen> Left;  // with the place where the player goes next

  // No-op while another replay is being watched.
  void PlayReplay(const std::string& replayUrl, const std::string& replayOwnerId, Fail fail,
                  metagame::PostReplayScreen postReplayScreen) override;
  void PlayFile(const std::filesystem::path& file);  // throws if it can't be shown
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

  const Dependencies _surroundings;
  const std::shared_ptr<ui::ClientServices> _ownServices;  // without a Viewer
  const std::string _gameplayConfigHash;  // of the cards' values; replays recorded with others are refused
  const std::shared_ptr<metagame::ReplayClient> _client;
  std::shared_ptr<const match::Replay> _replay;
  std::string _ownerId, _url;  // _url is empty for a replay from a file
  metagame::PostReplayScreen _postReplayScreen = metagame::PostReplayScreen::MainMenu;
  std::shared_ptr<WatchedReplay> _watched;
};

}  // namespace app
