/*
 * Posts a player's complaint about a chat message, a clan or another player. Each public method
 * starts from the fields that Body gives to every report, adds those of its own kind and hands the
 * result to Send. Send adds the country, posts the JSON, logs the outcome and returns either the
 * service's answer or the error. Nothing is kept between reports.
 */
#include "platform/reports/user_report.h"

#include "engine/core/fields.h"
#include "platform/http/platform_service_hosts.h"
#include "platform/notifications/push_api_client.h"
#include "platform/service_url.h"

FIELDS(platform::UserReportResult, {"report_id", &R::ReportId, json::Optional})

namespace platform {

UserReport::UserReport(std::shared_ptr<IPlatformLogger> logger,
                       std::shared_ptr<IPlatformNetworking> networking,
                       std::shared_ptr<const Identification> identification,
                       std::shared_ptr<const DeviceRecord> device)
    : _logger(std::move(logger)),
      _networking(std::move(networking)),
      _identification(std::move(identification)),
      _device(std::move(device)) {
  // Goes through the member, because the parameter `logger` has already been moved from.
  _logger->WithPrefix("[UserReport]");
}

json::Value UserReport::Body(const Reasons& reasons, const std::string& message,
                             const std::string& email) const {
  // Reasons travel by name, not by number, so renaming a ReportReason changes what the service
  // receives. Without reasons the array is sent empty.
  json::Value names = json::Array();
  for (const ReportReason reason : reasons) names.Add(core::Name(reason));
  // The ids are read anew for each report, so it carries the account that _identification holds at
  // that moment.
  return json::Object({{"account_id", _identification->Player.AccountId},
                       {"reason", std::move(names)},
                       {"tenant_id", _identification->TenantId()},
                       {"message", message},
                       {"email", email}});
}

core::Task<Result<UserReportResult>> UserReport::SendChatMessageReport(
    const Reasons& reasons, const std::string& message, const std::string& reportedAccountId,
    const std::string& chatMessageId, const std::string& chatMessage, int64_t chatMessageTimestamp,
    const std::string& email) {
  json::Value body = Body(reasons, message, email);
  body.Set("reported_account_id", reportedAccountId);
  body.Set("message_id", chatMessageId);
  body.Set("chat_message", chatMessage);
  // Sent as text, unlike a JSON number: 1500 becomes "1500". The value is passed on without a
  // change of unit.
  body.Set("message_timestamp", std::to_string(chatMessageTimestamp));
  // The first name is for the log, the second for the address, which is why one has a space and
  // the other a hyphen.
  return Send("chat message", "chat-message", std::move(body));
}

core::Task<Result<UserReportResult>> UserReport::SendClanReport(
    const Reasons& reasons, const std::string& message, const std::string& reportedClanId,
    const std::string& clanName, const std::string& clanDescription, const std::string& clanTag,
    const std::string& email) {
  json::Value body = Body(reasons, message, email);
  body.Set("reported_clan_id", reportedClanId);
  body.Set("clan_name", clanName);
  body.Set("clan_description", clanDescription);
  body.Set("clan_tag", clanTag);
  return Send("clan", "clan", std::move(body));
}

core::Task<Result<UserReportResult>> UserReport::SendPlayerReport(const Reasons& reasons,
                                                                  const std::string& message,
                                                                  const std::string& reportedAccountId,
                                                                  const std::string& reportedAccountName,
                                                                  const std::string& email) {
  json::Value body = Body(reasons, message, email);
  // This is the account complained about; the sender's own is already in the body as account_id.
  body.Set("reported_account_id", reportedAccountId);
  body.Set("reported_account_name", reportedAccountName);
  return Send("player", "player", std::move(body));
}

// A coroutine that takes its parameters by value: the callers pass temporaries, and `what` is
// still needed after the wait. The UserReport must outlive the wait as well, since _logger is used
// after it.
core::Task<Result<UserReportResult>> UserReport::Send(std::string what, std::string route, json::Value body) {
  _logger->LogInfo("Sending {0} report...", {what});
  body.Set("country", _device->Region.CountryCode);
  // The route ends the path, so a clan report goes to /user-report/clan on the report host.
  NetworkRequest request{.Method = HTTPMethod::Post,
                         .Url = ServiceUrl(PlatformServiceHosts().UserReportHost) + "/user-report/" + route};
  request.Body = json::Write(body);
  const auto response = co_await _networking->SendRequestAsync<UserReportResult>(std::move(request));
  // A failure is logged and returned in the result, so callers must check it. There is no second
  // attempt here.
  if (const Result<> sent = HandleResponse(response); !sent.IsSuccessful()) {
    _logger->LogError(*sent.Exception(), "Failed to send {0} report.", {what});
    co_return Result<UserReportResult>::Error(sent.Exception());
  }
  // Here the name opens the sentence: "clan" is logged as "Clan report sent successfully." The
  // other messages have it in the middle and need it in lower case, so this comes after them.
  what[0] = static_cast<char>(std::toupper(what[0]));
  _logger->LogInfo("{0} report sent successfully.", {what});
  co_return response.Data;
}

}  // namespace platform
