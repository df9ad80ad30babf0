/*
 * Plain data for reports about messages, players and clubs, filled in by the caller and read by
 * UserReportsClient.
 */
#pragma once

#include "engine/core/enumeration.h"

namespace metagame {

// The order matters: the client uses the value as an index into its table of platform reasons, so
// a new entry needs one there too.
ENUM(ReportReasonType, int32_t, Harassment, HateSpeech, SexualContent, ThreatOfSelfHarm, ThreatToChild,
     InappropriateUsername, Spam)

struct MessageReport {
  std::string ReportedPlayerID, ReportedMessage, ReportedMessageID;
  int64_t ReportedMessageTimestamp = 0;
  ReportReasonType ReportReason{};
  std::string ReportExplanation, ReportEmail;
};

struct PlayerReport {
  std::string ReportedPlayerID, ReportedPlayerName;
  ReportReasonType ReportReason{};
  std::string ReportExplanation, ReportEmail;
};

struct ClubReport {
  std::string ReportedClubID, ReportedClubName, ReportedClubDescription, ReportedClubTag;
  ReportReasonType ReportReason{};
  std::string ReportExplanation, ReporterEmail;
};

}  // namespace metagame
