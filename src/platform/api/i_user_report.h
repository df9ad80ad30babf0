/*
 * Lets game code file a complaint about a player, a clan or a chat message. The caller passes a
 * list of reasons, a message, an email and the details of the target, then awaits a task. Its
 * Result holds either the report's id or the exception that explains the failure.
 */
#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/task.h"
#include "platform/api/result.h"

namespace platform {

// The reasons carry no explicit numbers, so each value follows from its position. Add new ones at
// the end, because inserting one shifts the numbers of those behind it.
ENUM(ReportReason, int32_t, Spam, Cheating, Doxxing, InappropriateName, SelfHarm, SexualContent,
     ViolenceOrHarassment, HateSpeech, ChildSafety, InappropriateProfilePicture)

struct UserReportResult {
  std::string ReportId;  // by which the moderators know it
};

// Reports players, clubs and chat messages to the platform's moderators.
class IUserReport {
 public:
  using Reasons = std::vector<ReportReason>;

  virtual ~IUserReport() = default;
  // Check IsSuccessful before using the value: a failed Result still holds a default
  // UserReportResult, whose ReportId is empty.
  virtual core::Task<Result<UserReportResult>> SendChatMessageReport(
      const Reasons& reasons, const std::string& message, const std::string& reportedAccountId,
      const std::string& chatMessageId, const std::string& chatMessage, int64_t chatMessageTimestamp,
      const std::string& email) = 0;
  virtual core::Task<Result<UserReportResult>> SendClanReport(
      const Reasons& reasons, const std::string& message, const std::string& reportedClanId,
      const std::string& clanName, const std::string& clanDescription, const std::string& clanTag,
      const std::string& email) = 0;
  virtual core::Task<Result<UserReportResult>> SendPlayerReport(const Reasons& reasons,
                                                                const std::string& message,
                                                                const std::string& reportedAccountId,
                                                                const std::string& reportedAccountName,
                                                                const std::string& email) = 0;
};

}  // namespace platform
