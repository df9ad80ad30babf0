/*
 * Offers one method for each kind of report, all of them built on the same two private steps: Body
 * gives the common fields, and Send delivers the finished body. The returned task ends with the
 * service's answer or an error. The object's state is just the four collaborators it gets at
 * construction.
 */
#pragma once

#include "platform/api/device_record.h"
#include "platform/api/i_platform_logger.h"
#include "platform/api/i_platform_networking.h"
#include "platform/api/i_user_report.h"
#include "platform/api/identification.h"

namespace platform {

// Sends reports to the platform's moderators. One that fails is lost unless the caller sends it again.
class UserReport final : public IUserReport, public core::Object {
 public:
  // None of the four may be null: they are used without a check, the logger already in the
  // constructor.
  UserReport(std::shared_ptr<IPlatformLogger> logger, std::shared_ptr<IPlatformNetworking> networking,
             std::shared_ptr<const Identification> identification,
             std::shared_ptr<const DeviceRecord> device);

  // The arguments are read before the task is returned, as this is a plain function that fills the
  // body and then calls Send.
  core::Task<Result<UserReportResult>> SendChatMessageReport(
      const Reasons& reasons, const std::string& message, const std::string& reportedAccountId,
      const std::string& chatMessageId, const std::string& chatMessage, int64_t chatMessageTimestamp,
      const std::string& email) override;
  core::Task<Result<UserReportResult>> SendClanReport(const Reasons& reasons, const std::string& message,
                                                      const std::string& reportedClanId,
                                                      const std::string& clanName,
                                                      const std::string& clanDescription,
                                                      const std::string& clanTag,
                                                      const std::string& email) override;
  core::Task<Result<UserReportResult>> SendPlayerReport(const Reasons& reasons, const std::string& message,
                                                        const std::string& reportedAccountId,
                                                        const std::string& reportedAccountName,
                                                        const std::string& email) override;

 private:
  // Leaves out the country, which Send adds.
  json::Value Body(const Reasons& reasons, const std::string& message, const std::string& email) const;
  // `what` names the report in log messages, and `route` is the last part of the address.
  core::Task<Result<UserReportResult>> Send(std::string what, std::string route, json::Value body);

  const std::shared_ptr<IPlatformLogger> _logger;
  const std::shared_ptr<IPlatformNetworking> _networking;
  // Const only through this pointer: the values are read at each report, so changes made elsewhere
  // show in the next one.
  const std::shared_ptr<const Identification> _identification;
  const std::shared_ptr<const DeviceRecord> _device;
};

}  // namespace platform
