/*
 * Sends the player's account requests to the back end and brings some of the answers into
 * MetagamePlayerCache or the version config. UpdatePlayer and TrackLoading use the client
 * directly, the others go through the queue. UpdatePlayer hands its answer to the caller and
 * leaves the cache alone, while a new name reaches the cache here once the back end has accepted
 * it. Latency and loading reports are sent without waiting for a result.
 */
#include "metagame/player/metagame_player_client.h"

#include "engine/device/information.h"
#include "foundation/device/region.h"
#include "foundation/values/string_formatter.h"
#include "metagame/player/player.h"
#include "net/metagame/request_options.h"

namespace metagame {

core::Task<MetagamePlayerClient::Answer> MetagamePlayerClient::UpdatePlayer(
    const metagame::Player& player,
    std::shared_ptr<foundation::IStartupLoadingTimeAnalytics> startupLoadingTimeAnalytics) {
  constexpr const char* route = "metagame.playerHandler.getPlayer";
  json::Value parameters = json::Object();
  if (!player.AccessToken().empty()) parameters.Set("AccessToken", player.AccessToken());
  // Turns the client's two callbacks into a task: whichever runs completes or fails the task that
  // is returned below.
  core::CompletionSource<Answer> source;
  auto answer = source.GetTask();
  _client->Request(
      route, parameters,
      [source](const json::Value& payload) {
        // A part that is missing or of another type becomes an empty object, so callers can look
        // up members without checking first.
        const auto object = [&](const char* key) {
          return payload[key].IsObject() ? payload[key] : json::Object();
        };
        source.Complete({object("player"), object("match")});
      },
      [source](const net::MetagameClientErrorResponse& error) {
        source.Fail(std::make_exception_ptr(net::MetagameClientResponseException(route, error)));
      },
      std::move(startupLoadingTimeAnalytics));
  return answer;
}

core::Task<bool> MetagamePlayerClient::ChangePlayerName(std::string name, bool useGems) {
  const auto player = _playerCache;  // this client may be gone when the answer comes
  const json::Value wish = json::Object({{"name", name}, {"useGems", useGems}});
  const json::Value answer =
      co_await _queue->RequestAsync("metagame.playerHandler.changeName", wish, net::kRetryOrRestart);
  // Only an explicit false is a rejection; an answer without "isvalid" counts as accepted. A
  // failed request throws from the co_await above, so the cache is then neither renamed nor
  // charged.
  if (answer["isvalid"] == json::Value(false)) co_return false;
  player->ProcessPlayerNameChange(name);
  co_return true;
}

void MetagamePlayerClient::SetupPlayerName(std::string_view candidateName) {
  if (_playerCache->HasSetName()) return;
  const std::string name = foundation::StringFormatter::SanitizeDeviceName(candidateName);
  // Sanitizing may leave nothing, and then no request is sent. The result isn't awaited, so
  // callers learn of neither success nor rejection.
  if (!name.empty()) ChangePlayerName(name, false).Forget();
}

core::Task<> MetagamePlayerClient::DeleteAccountRequest(MetagameSyncProviderType providerType,
                                                        const std::string& providerToken) {
  // The key tells the back end whose token it gets. Providers other than Google Play and Apple,
  // such as Facebook, go under "nullToken".
  const char* key = providerType == MetagameSyncProviderType::MetagameSyncProviderGooglePlay
                        ? "googlePlayToken"
                    : providerType == MetagameSyncProviderType::MetagameSyncProviderAppleId ? "appleIdToken"
                                                                                            : "nullToken";
  return _queue
      ->RequestOffQueueAsync("metagame.accountsHandler.deleteAccountRequest",
                             json::Object({{key, providerToken}}))
      .WithoutValue();
}

core::Task<bool> MetagamePlayerClient::CheckVersionAsync() {
  try {
    const json::Value answer =
        co_await _queue->RequestAsync("metagame.playerHandler.checkVersion", json::Object(), net::kMayFail);
    // Needs the boolean true; an answer without the member counts as no update.
    co_return answer["updateAvailable"] == json::Value(true);
  } catch (const net::MetagameClientResponseException&) {
    co_return false;
  }
}

core::Task<> MetagamePlayerClient::CheckVersionAndFillConfigAsync() {
  // Copied before the wait, as this client may be gone afterwards. A failed check gives false,
  // which also overwrites an earlier true.
  const auto config = _versionConfig;
  const bool isOld = co_await CheckVersionAsync();
  if (config) config->GameUpdateAvailable = isOld;
}

void MetagamePlayerClient::SendLatencyAnalytics(const std::string& matchId, const std::string& matchRegion,
                                                std::span<const int16_t> latencySamples,
                                                int32_t periodInMilliseconds) {
  std::string text;
  int64_t sum = 0;
  for (const int16_t sample : latencySamples) {
    text += (text.empty() ? "" : ";") + std::to_string(sample);
    sum += sample;
  }
  // Signed, because dividing by the unsigned size could turn a negative sum into a huge number.
  // Samples 40, 55 and 62 are sent as "40;55;62" with the average 157 / 3 = 52. Without samples,
  // the average is 0 and nothing is divided.
  const auto count = static_cast<int64_t>(latencySamples.size());
  const device::Information device = device::Information::Read();
  _queue
      ->RequestAsync(
          "metagame.playerHandler.latencyAnalytics",
          json::Object({{"playerId", _playerCache->PublicId()},
                        {"matchId", matchId},
                        {"latencyAvg", count ? sum / count : 0},
                        {"latencySamples", count ? text : "empty_data_set"},
                        {"locale", foundation::Region::Id()},
                        {"region", matchRegion},
                        {"samplingPeriodMs", periodInMilliseconds},
                        {"os", std::string(core::Name(device.platform)) + " " + device.systemVersion}}),
          net::kMayFail)
      .Forget();
}

void MetagamePlayerClient::TrackLoading(bool loadingStarted, bool loadingInterrupted) {
  const auto& wanted = _configuration->RemoteConfiguration().LoadingTrackerConfiguration;
  // Start and finish have a switch each; loadingInterrupted is reported but doesn't affect the
  // choice.
  if (!(loadingStarted ? wanted.TrackLoadingStart : wanted.TrackLoadingFinish)) return;
  _client->Request("metagame.playerHandler.trackLoading",
                   json::Object({{"started", loadingStarted}, {"loadingInterrupted", loadingInterrupted}}),
                   nullptr, nullptr);
}

}  // namespace metagame
