/*
 * Plays recorded matches, from an address or from a file. PlayReplay fetches the data,
 * PlayOnceLoaded waits for the art, Play stores what is to be watched, and Watch builds the view
 * from that, so watching again repeats just the last step. Failures on the way from an address
 * become a short message and a call of fail, whereas PlayFile throws.
 */
#include "app/client/replay_player.h"

#include "app/client/client_matches.h"
#include "app/client/watched_replay.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "match/netcode/replay/replay_serializer.h"
#include "metagame/matches/replay_client.h"
#include "metagame/model/metagame_config_loader.h"
#include "metagame/requests/i_social_share.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/short_lived_message_view.h"
#include "ui/screens/common/basic_view_controller_factory.h"

namespace app {

using metagame::PostReplayScreen;

static void ShowError(const std::string& text) {
  constexpr float height = 0.5f;
  ui::ShortLivedMessageView::Create("ReplayError", height).Setup(text, nullptr);
}

static std::shared_ptr<ui::ClientServices> OwnServices(std::shared_ptr<presentation::MatchArt> art) {
  auto made = MatchServices(std::move(art), nullptr);
  made->Wireframe = core::Make<ui::SceneWireframe>(std::make_shared<ui::BasicViewControllerFactory>(),
                                                   std::make_shared<foundation::TaskBarrierFactory>());
  return made;
}

ReplayPlayer::ReplayPlayer(Dependencies surroundings)
    : _surroundings(std::move(surroundings)),
      _ownServices(_surroundings.Viewer ? nullptr : OwnServices(_surroundings.Art)),
      _gameplayConfigHash(metagame::MetagameConfigLoader::GetGameplayConfigHash()),
      _client(core::Make<metagame::ReplayClient>(core::Make<foundation::HttpClientWrapper>(),
                                                 _surroundings.Cache)) {}

ReplayPlayer::~ReplayPlayer() {
  // The watched replay uses the services, so it has to go before their wireframe. A viewer's
  // services are left alone.
  _watched.reset();
  if (_ownServices) _ownServices->Wireframe->Destroy();
}

void ReplayPlayer::PlayReplay(const std::string& replayUrl, const std::string& replayOwnerId, Fail fail,
                              PostReplayScreen postReplayScreen) {
  // While a replay is being watched, a further request is dropped without a call of fail.
  if (_watched) return;
  // The answer can come after this object has gone, so the callback checks. The one for errors
  // doesn't need the object at all.
  const core::Ref<ReplayPlayer> self(this);
  _client->GetReplay(
      replayUrl, _gameplayConfigHash,
      [=](std::shared_ptr<const match::Replay> replay) {
        if (self) self->PlayOnceLoaded(replay, replayUrl, replayOwnerId, fail, postReplayScreen).Forget();
      },
      [=](const std::string& reason) {
        logging::Error("The replay {url} can't be shown: {reason}", {replayUrl, reason});
        const std::string text = ui::Localizer::Localize(reason).Text;
        const bool isFromNetwork = text == reason;  // Localize returns texts that aren't keys unchanged
        ShowError(isFromNetwork ? ui::Localizer::Localize("match_history_replay_unavailable").Text
                                : ui::Localizer::Localize("match_history_replay_fetch_error", {text}).Text);
        if (fail) fail();
      });
}

core::Task<> ReplayPlayer::PlayOnceLoaded(std::shared_ptr<const match::Replay> replay, std::string url,
                                          std::string ownerId, Fail fail, PostReplayScreen postReplayScreen) {
  // Without a loader the art counts as loaded, so both cases go the same way below.
  const auto loaded =
      _surroundings.LoadArt ? _surroundings.LoadArt(replay->MatchData) : core::Task<bool>::Completed(true);
  co_await loaded.Ended();
  if (loaded.IsCancelled()) co_return fail ? fail() : void();  // nobody wants to see it any more
  try {
    // Turns a plain false into an error, so that it is logged and shown like the ones that Play
    // throws.
    if (!loaded.Get()) throw core::InvalidOperation("its court or its players can't be had now");
    // Has to be set before Play, because Watch reads it to decide whether the replay can be
    // shared.
    _url = url;
    Play(std::move(replay), ownerId, postReplayScreen);
    _surroundings.Analytics->ReplaySaw(url);
    Shown();
  } catch (const core::Error& error) {  // also for a tour or an item that isn't known here
    logging::Error(error, "The replay {url} can't be shown", {url});
    ShowError(ui::Localizer::Localize("invalid_replay").Text);
    if (fail) fail();
  }
}

void ReplayPlayer::PlayFile(const std::filesystem::path& file) {
  const std::optional<std::string> data = core::ReadFile(file);
  if (!data) throw core::Argument("there is no replay " + file.string());
  // Just a view of the data, which must live until Parse has returned.
  const std::span bytes(reinterpret_cast<const uint8_t*>(data->data()), data->size());
  auto replay = match::ReplaySerializer::Parse(bytes, _gameplayConfigHash);
  if (!replay) throw core::Argument(file.string() + " was recorded with another version of the game");
  Play(std::make_shared<const match::Replay>(std::move(*replay)), "", PostReplayScreen::MainMenu);
}

void ReplayPlayer::Play(std::shared_ptr<const match::Replay> replay, const std::string& replayOwnerId,
                        PostReplayScreen postReplayScreen) {
  _replay = std::move(replay);
  // The side to watch from is given as a player's id. FromSecondSide overrules the owner that the
  // caller has named.
  _ownerId = _surroundings.FromSecondSide ? _replay->MatchData.P2.PlayerId : replayOwnerId;
  _postReplayScreen = postReplayScreen;
  Watch();
}

void ReplayPlayer::Watch() {
  _watched = core::Make<WatchedReplay>(*_replay, _ownerId,
                                       _ownServices ? ui::Services(_ownServices.get()) : _surroundings.Viewer,
                                       _surroundings.Analytics);
  _watched->Sounds = _surroundings.Sounds;
  _watched->CreateEndScreen = _surroundings.CreateEndScreen;
  // The function gets its own copies, so it goes on sharing this replay whatever happens to the
  // members later.
  if (_surroundings.Share && !_url.empty())
    _watched->Share = [share = _surroundings.Share, url = _url] { share->ShareReplay(url); };
  _watched->WatchAgain.Add<&ReplayPlayer::OnWatchAgain>(this);
  _watched->Left.Add<&ReplayPlayer::OnLeft>(this);
}

void ReplayPlayer::OnWatchAgain() {
  // Comes first because Watch replaces the object that holds the statistics.
  ReportEnd();
  Watch();
}

void ReplayPlayer::OnLeft() {
  ReportEnd();
  // After the report, which still needs the object, and before the event: a listener can then
  // start the next replay at once, which PlayReplay would refuse while this one is set.
  _watched.reset();
  Left.Raise(_postReplayScreen);
}

// Needs a watched replay and doesn't check for one.
void ReplayPlayer::ReportEnd() const {
  const match::ReplayDivergenceStats& stats = _watched->Stats();
  _surroundings.Analytics->ReplayEnded(stats.WrongRallies, stats.Finished, _replay->MatchData.MatchId,
                                       _replay->MatchData.MatchType);
}

}  // namespace app
