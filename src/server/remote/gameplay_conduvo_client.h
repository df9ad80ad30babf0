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
    int32_t PercentageUsage = 70;  // percentage of matches at which a full server is ready again
    int32_t UpdateInterval = 25;   // seconds between pings
  };
  // `activeMatches` returns the rooms' states for pings and SendStatus. `terminate` is called once, when the
  // server is to end.
  GameplayConduvoClient(Settings settings, std::shared_ptr<const IGameplayMatchRemoteHandler> matches,
                        std::function<json::Value()> activeMatches, std::function<void()> terminate);

  RoomStatus Status() const { return _status; }
  void Update(double seconds);  // every frame
  void SendStatus();
  void UpdateAndForceSendStatus(const json::Value& activeMatches);  // call when a match begins or ends
  void Terminate();

  std::function<void()> OnTerminating;  // called when the server must take no new matches

  // Call at the end of the process. The task ends once the scheduler has been told, or can't be
  // reached.
  core::Task<> ForceTerminatedStatus();

 private:
  bool RefreshStatus();  // returns true if the scheduler must be told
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
  std::string _nextReport;  // empty: nothing is left to send
  bool _isSending = false;
  core::Task<> _sending;  // the latest run of SendReports
};

}  // namespace server
