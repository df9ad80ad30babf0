/*
 * Offers one method for each kind of report, all with the same contract for their callbacks, and
 * holds the platform service that they send through.
 */
#pragma once

#include "metagame/reports/user_reports.h"
#include "platform/api/i_user_report.h"

namespace metagame {

// Sends what players report. Callbacks may be null.
class UserReportsClient {
 public:
  using Callback = std::function<void()>;

  explicit UserReportsClient(std::shared_ptr<platform::IUserReport> userReport)
      : _userReport(std::move(userReport)) {}

  // When the platform has answered, success or failure is called, not both; after a cancellation,
  // neither.
  void RegisterMessageReport(const MessageReport& messageReport, Callback success, Callback failure);
  void RegisterPlayerReport(const PlayerReport& report, Callback success, Callback failure);
  void RegisterClubReport(const ClubReport& report, Callback success, Callback failure);

  static platform::ReportReason ToOrvanePlatformReason(ReportReasonType type);

 private:
  const std::shared_ptr<platform::IUserReport> _userReport;
};

}  // namespace metagame
