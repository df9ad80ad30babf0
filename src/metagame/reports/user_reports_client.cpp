/*
 * Translates each report into a call to the platform's report service and passes the outcome to
 * the caller's callbacks. The three Register methods differ only in the fields they send; Answer
 * handles the returned task for all of them, including logging.
 */
#include "metagame/reports/user_reports_client.h"

#include "platform/modules/logger.h"
#include "platform/modules/observability_tools_wrapper.h"

namespace metagame {

// Maps by position, so the table must keep the order of ReportReasonType. ThreatOfSelfHarm is 3
// and gives SelfHarm. Values outside the table become Spam, negative ones too, as the cast turns
// them into huge indices.
platform::ReportReason UserReportsClient::ToOrvanePlatformReason(ReportReasonType type) {
  using enum platform::ReportReason;
  constexpr std::array reasons = {ViolenceOrHarassment, HateSpeech,        SexualContent, SelfHarm,
                                  ChildSafety,          InappropriateName, Spam};
  const auto index = static_cast<size_t>(type);
  return index < reasons.size() ? reasons[index] : Spam;
}

using Reported = platform::Result<platform::UserReportResult>;

// The continuation copies all it captures, because it can run after the caller has returned. Of
// `error` only the pointer is copied, so it must be a string literal or live as long.
static void Answer(const core::Task<Reported>& sending, const char* error,
                   UserReportsClient::Callback success, UserReportsClient::Callback failure) {
  sending.Then([=](const core::Task<Reported>& task) {
    // Neither callback runs after a cancellation, so callers must not rely on one to close a
    // waiting screen.
    if (task.IsCancelled()) return;
    // Turns a failed task into an error result without calling Get, so both kinds of failure share
    // the path below.
    const Reported result =
        task.HasFailed() ? Reported::Error(core::InvalidOperation("the platform has failed")) : task.Get();
    if (result.IsSuccessful()) {
      if (success) success();
      return;
    }
    // A result can be unsuccessful without carrying an exception, and the logging below
    // dereferences the pointer.
    const platform::ExceptionPtr reason =
        result.Exception() ? result.Exception() : platform::MakeException(core::Error("no reason given"));
    platform::Logger::LogError(*reason, error);
    platform::ObservabilityToolsWrapper::LogException(*reason);
    if (failure) failure();
  });
}

void UserReportsClient::RegisterMessageReport(const MessageReport& messageReport, Callback success,
                                              Callback failure) {
  const MessageReport& r = messageReport;
  // The id goes before the text here, unlike in MessageReport. Both are strings, so the compiler
  // wouldn't notice a swap.
  Answer(_userReport->SendChatMessageReport({ToOrvanePlatformReason(r.ReportReason)}, r.ReportExplanation,
                                            r.ReportedPlayerID, r.ReportedMessageID, r.ReportedMessage,
                                            r.ReportedMessageTimestamp, r.ReportEmail),
         "Failed to send chat message report", std::move(success), std::move(failure));
}

void UserReportsClient::RegisterPlayerReport(const PlayerReport& report, Callback success, Callback failure) {
  Answer(
      _userReport->SendPlayerReport({ToOrvanePlatformReason(report.ReportReason)}, report.ReportExplanation,
                                    report.ReportedPlayerID, report.ReportedPlayerName, report.ReportEmail),
      "Failed to send player report", std::move(success), std::move(failure));
}

void UserReportsClient::RegisterClubReport(const ClubReport& report, Callback success, Callback failure) {
  // The platform calls clubs clans. Name, description and tag are sent along with the id.
  Answer(_userReport->SendClanReport({ToOrvanePlatformReason(report.ReportReason)}, report.ReportExplanation,
                                     report.ReportedClubID, report.ReportedClubName,
                                     report.ReportedClubDescription, report.ReportedClubTag,
                                     report.ReporterEmail),
         "Failed to send club report", std::move(success), std::move(failure));
}

}  // namespace metagame
