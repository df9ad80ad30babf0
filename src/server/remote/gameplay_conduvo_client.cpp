/*
 * Keeps a status for this server and reports it to the room scheduler, with the states of the
 * rooms. Update recomputes the status from the number of matches, reports changes at once and
 * sends pings in between. Reports pass through a single slot, which one running coroutine empties.
 * The scheduler's answer can call Terminate; the status then becomes Terminated when no match is
 * left, and the next step of Update ends the server.
 */
#include "server/remote/gameplay_conduvo_client.h"

#include "cluster/cluster_config.h"
#include "engine/core/log.h"
#include "engine/http/http_client.h"
#include "engine/http/url.h"
#include "server/host/gameplay_match_remote_handler.h"

namespace server {

using enum RoomStatus;

GameplayConduvoClient::GameplayConduvoClient(Settings settings,
                                             std::shared_ptr<const IGameplayMatchRemoteHandler> matches,
                                             std::function<json::Value()> activeMatches,
                                             std::function<void()> terminate)
    : _settings(std::move(settings)),
      _matches(std::move(matches)),
      _activeMatches(std::move(activeMatches)),
      _terminate(std::move(terminate)) {}

void GameplayConduvoClient::Update(double seconds) {
  if (RefreshStatus()) SendStatus();
  // Empties _terminate before calling it, so it runs once even though Terminated lasts for all
  // later frames.
  if (_status == Terminated && _terminate) std::exchange(_terminate, nullptr)();
  _untilPing -= seconds;
  if (_untilPing > 0 || _status == Terminated) return;  // a ping would register the room again
  _untilPing = _settings.UpdateInterval;
  Ping();
}

// The gap between the two limits keeps the status from flickering. With 8 matches at most and 70
// percent, 8 * 70 / 100 is 5 in whole numbers: the server is Occupied at 8, stays so at 7 and 6,
// and is Ready again at 5. A full server that is Terminating keeps that status.
bool GameplayConduvoClient::RefreshStatus() {
  const RoomStatus before = _status;
  const int64_t count = _matches->GetMatchesCount(), most = _settings.MaxNumberOfMatches;
  if (count >= most) {
    if (_status == Ready) _status = Occupied;
  } else if (_status == Terminating) {
    if (count == 0) _status = Terminated;
  } else if (_status == Occupied && count <= most * _settings.PercentageUsage / 100) {
    _status = Ready;
  }
  // The metadata contains this flag, so a change of it must be reported even if the status stays
  // the same.
  const bool wasReached = std::exchange(_isReached, _matches->HasHadPlayers());
  return _status != before || _isReached != wasReached;
}

void GameplayConduvoClient::SendStatus() { SendStatus(_activeMatches()); }

void GameplayConduvoClient::SendStatus(const json::Value& rooms) {
  Report(static_cast<int64_t>(rooms.Members().size()), rooms);
}

void GameplayConduvoClient::UpdateAndForceSendStatus(const json::Value& activeMatches) {
  // The result doesn't matter here, as the report is sent in any case; the call only makes sure
  // that it carries the current status.
  RefreshStatus();
  SendStatus(activeMatches);
}

void GameplayConduvoClient::Terminate() {
  if (_status == Terminating || _status == Terminated) return;
  // Set before the callback and the report, so that a repeated request, or a call from within
  // OnTerminating, returns above.
  _status = Terminating;
  if (OnTerminating) OnTerminating();
  logging::Information("Takes no further matches and ends after those that are running");
  SendStatus();
}

core::Task<> GameplayConduvoClient::ForceTerminatedStatus() {
  // Skips Terminating and doesn't wait for matches. If a report is under way, the new one goes
  // into the slot, and the task returned below covers both.
  if (std::exchange(_status, Terminated) != Terminated) SendStatus();
  return _sending ? _sending : core::Task<>::Completed();
}

void GameplayConduvoClient::Ping() {
  const json::Value rooms = _activeMatches();
  const auto occupied = std::ranges::count_if(
      rooms.Members(), [](const json::Member& room) { return room.value == json::Value("occupied"); });
  Report(occupied, rooms);
}

json::Value GameplayConduvoClient::Metadata(const json::Value& activeMatches) const {
  json::Value metadata = json::Object({{"max_matches", std::to_string(_settings.MaxNumberOfMatches)},
                                       {"tarrow_server_id", _settings.ServerId},
                                       {"region", _settings.Region},
                                       {"reached", _isReached ? "yes" : "no"}});
  // Rooms share one object with the entries above, so a room's key must differ from theirs.
  for (const auto& [room, state] : activeMatches.Members()) metadata.Set(room, state);
  return metadata;
}

// Pings contain the status, too, because a restarted scheduler has forgotten it.
void GameplayConduvoClient::Report(int64_t runningMatches, const json::Value& rooms) {
  std::string status(core::Name(_status));
  status[0] = static_cast<char>(std::tolower(status[0]));
  _nextReport = json::Write(
      json::Object({{"status", status}, {"runningMatches", runningMatches}, {"metadata", Metadata(rooms)}}));
  // A running SendReports finds the new report by itself when its current request is done.
  if (!_isSending) _sending = SendReports();
}

// Sends one report at a time, so that a late one can't undo a newer one. Of the reports that wait meanwhile,
// only the latest is sent, so that a slow scheduler doesn't receive outdated states.
core::Task<> GameplayConduvoClient::SendReports() {
  _isSending = true;
  while (!_nextReport.empty()) {
    http::Request request;
    request.url = _settings.Url + "/rooms/" + http::PercentEncoded(_settings.ServerId);
    request.method = "PUT";
    request.headers = {{"Content-Type", "application/json"}};
    // Empties the slot before waiting, so that a report which arrives during the request is seen
    // by the loop.
    request.body = std::exchange(_nextReport, {});
    request.timeout = 2;
    const http::Response response = co_await http::Send(std::move(request));
    const bool wasHeard = std::exchange(_isHeard, response.IsSuccess());
    if (!_isHeard) {
      logging::Warning("The room scheduler at {url} doesn't answer: {status} {reason}",
                       {cluster::WithoutCredentials(_settings.Url), response.status, response.error});
      // The failed report isn't repeated; the loop sends a newer one if there is one, and
      // otherwise ends. Thus an unreachable scheduler can't hold up the end of the process.
      continue;
    }
    if (!wasHeard)
      logging::Warning("The room scheduler at {url} is back", {cluster::WithoutCredentials(_settings.Url)});
    try {
      // Terminate puts its own report into the slot, and this loop sends it next, as _isSending is
      // still true.
      if (json::Parse(response.body, "the scheduler's answer")["terminate"] == json::Value(true)) Terminate();
    } catch (const std::exception& error) {
      logging::Warning("The room scheduler's answer makes no sense: {reason}", {error.what()});
    }
  }
  // Nothing suspends between the loop's last check and this line, so on one thread no report can
  // be left behind.
  _isSending = false;
}

}  // namespace server
