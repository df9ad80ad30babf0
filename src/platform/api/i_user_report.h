#pragma once

#include "engine/core/task.h"
#include "platform/api/result.h"

namespace platform {

struct UserReportResult {
  std::string ReportId;  // by which the moderators know it
};

// Tells the platform's moderators about players, clubs and what was said. Reasons are the platform's codes.
class IUserReport {
 public:
  using Reasons = std::vector<int32_t>;

  virtual ~IUserReport() = default;
  virtual core::Task<Result<UserReportResult>> SendChatMessageReport(const Reasons& reasons, const std::string& message,
                                                     const std::string& reportedAccountId,
                                                     const std::string& chatMessageId,
                                                     const std::string& chatMessage,
                                                     int64_t chatMessageTimestamp,
                                                     const std::string& email) = 0;
  virtual core::Task<Result<UserReportResult>> SendClanReport(const Reasons& reasons, const std::string& message,
                                              const std::string& reportedClanId, const std::string& clanName,
                                              const std::string& clanDescription, const std::string& clanTag,
                                              const std::string& email) = 0;
  virtual core::Task<Result<UserReportResult>> SendPlayerReport(const Reasons& reasons, const std::string& message,
                                                const std::string& reportedAccountId,
                                                const std::string& reportedAccountName,
                                                const std::string& email) = 0;
};

}  // namespace platform
