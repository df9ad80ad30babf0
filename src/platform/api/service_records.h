#pragma once

#include "engine/core/date_time.h"
#include "engine/core/error.h"

// What the platform's optional services return.
namespace platform {

struct ABTestTest {
  std::string name, group;
  int32_t version = 0;  // negative: burnt, the test no longer counts
  std::string state;
  bool isSegxpExperiment = false;

  bool IsFinished() const { return state == "finished"; }
  bool IsTrackable() const { return version > 0 && !IsFinished() && state != "noanalytics"; }
  std::string FormattedGroup() const { return group.empty() ? "(undef)" : group; }
  void Burn() {
    if (version > 0) version = -version;
  }
  std::string ToString() const { return name + ":" + std::to_string(version) + "=" + FormattedGroup(); }
};

struct SegXPTracking {
  std::string trackingKey, trackingValue;  // added to the event ABTestAttribution
};

struct ABTestConfig {
  std::vector<ABTestTest> tests;
  platform::SegXPTracking SegXPTracking;
};

struct Audience {
  int64_t Id = 0;
  bool IsDefault = false;
};

class AudienceException : public core::Error {
 public:
  explicit AudienceException(int32_t statusCode, const std::string& reason = {});

  const int32_t StatusCode;  // of HTTP
};

struct Currency {
  int64_t Amount = 0;
  std::string Type;  // "gems"

  bool operator==(const Currency&) const = default;
  std::string ToString() const {
    return "Currency { Type: " + Type + ", Amount: " + std::to_string(Amount) + " }";
  }
};

struct ConversionPair {
  Currency Source, Target;

  bool operator==(const ConversionPair&) const = default;
  std::string ToString() const;  // "100(gems) -> 5(coins)"
};

struct FriendshipStarted {
  bool IsFirstTime = false;
};

// Describes a link that brought the player here.
struct SingularLinkParams {
  std::string DeepLink, Passthrough;
  bool IsDeferred = false;  // the game was installed after the link was opened
  std::map<std::string, std::string> UrlParameters;
};

// A request to the game's servers, as playtest recordings keep it.
struct TarrowReq {
  std::string Route, Payload;
  int64_t Timestamp = core::DateTime::Now().UnixMilliseconds();
};

}  // namespace platform
