#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/json.h"
#include "engine/core/object.h"
#include "engine/core/task.h"

namespace server {

class IGameplayMatchRemoteHandler;

ENUM(RoomStatus, int32_t, Ready, Occupied, Terminating, Terminated)

// Tells the room scheduler how full this server is, and ends the server when the scheduler asks for it: once
// its last match is over.
class GameplayConduvoClient final : public core::Object {
 public:
  struct Settings {
    std::string Url, ServerId, Region;
    int32_t MaxNumberOfMatches = 8;
    int32_t PercentageUsage = 70;  // a full server is ready again with so many percent of them
    int32_t UpdateInterval = 25;   // seconds between pings
  };
  // `activeMatches` is asked for each report of its own accord, `terminate` is called once.
  GameplayConduvoClient(Settings settings, std::shared_ptr<const IGameplayMatchRemoteHandler> matches,
                        std::function<json::Value()> activeMatches, std::function<void()> terminate);

  RoomStatus Status() const { return _status; }
  void Update(double seconds);  // every frame
  void SendStatus();
  void UpdateAndForceSendStatus(const json::Value& activeMatches);  // as soon as one begins or ends
  void Terminate();

  std::function<void()> OnTerminating;  // the server is to take no new matches

  // At the process' end; the task ends when the scheduler knows, or can't be reached.
  core::Task<> ForceTerminatedStatus();

 private:
  bool RefreshStatus();  // whether there is something to tell
  void SendStatus(const json::Value& rooms);
  void Ping();
  json::Value Metadata(const json::Value& activeMatches) const;
  void Report(int64_t runningMatches, const json::Value& rooms);
  core::Task<> SendReports();

  const Settings _settings;
  const std::shared_ptr<const IGameplayMatchRemoteHandler> _matches;
  const std::function<json::Value()> _activeMatches;
  std::function<void()> _terminate;
  RoomStatus _status = RoomStatus::Ready;
  double _untilPing = 0;
  bool _isReached = false, _isHeard = true;
  std::string _nextReport;  // empty: the scheduler has been told all
  core::Task<> _sending;
};

}  // namespace server
