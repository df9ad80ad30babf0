#include "server/remote/result_reports.h"

#include "engine/core/delay.h"
#include "engine/core/files.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/http/url.h"
#include "protos/bullseye_match_ended.pb.h"
#include "protos/bullseye_match_ended_result.pb.h"
#include "protos/match_cancelled.pb.h"
#include "protos/match_ended.pb.h"
#include "protos/simple_response.pb.h"

namespace server {

namespace {

constexpr const char* kResultFile = ".result";  // the route in a line of its own, then the report

void Forget(const std::filesystem::path& file) {  // no-op if the file doesn't exist
  std::error_code none;
  std::filesystem::remove(file, none);
}

void Keep(const std::filesystem::path& file, const cluster::Route& route,
          const protos::MatchEndedArg& report) {
  core::Guarded("Keeping a result until it is heard", [&] {
    std::filesystem::create_directories(file.parent_path());
    // All matches would stand still while this thread waited for a busy disk. Even without the wait, the file
    // outlasts this program. Only a power cut could lose it, which ends all matches anyway.
    constexpr bool waitsForDisk = false;
    core::ReplaceFile(file, route.ToString() + "\n" + report.SerializeAsString(), waitsForDisk);
  });
}

// Repeats a failed report for some seconds, because players wait for their result, and a back end that
// restarts is soon back. Calls `success` or `failure` at the end.
template <class Answer, class Report>
core::Task<> ReportWithRetries(std::weak_ptr<cluster::IClusterServerInterface> weakCluster,
                               cluster::Route route, Report report,
                               std::function<void(const Answer&)> success,
                               std::function<void(const std::exception&)> failure) {
  constexpr double patience = 5, pause = 1;
  const double end = core::Time::Real() + patience;
  bool isOpen = true;
  const std::function<void(const Answer&)> heard = [&](const Answer& answer) {
    isOpen = false;
    if (success) success(answer);
  };
  const std::function<void(const std::exception&)> failed = [&](const std::exception& error) {
    if (core::Time::Real() < end) return;
    isOpen = false;
    if (failure) failure(error);
  };
  while (true) {
    if (const ResultReports::Cluster cluster = weakCluster.lock())
      co_await cluster->RPC<Answer>(route, report, heard, failed);
    else
      co_return;
    if (!isOpen) co_return;
    co_await core::RealDelay(pause);
  }
}

template <class Answer, class Report>
core::Task<> ReportUntilAcknowledged(std::weak_ptr<cluster::IClusterServerInterface> weakCluster,
                                     cluster::Route route, Report report, std::filesystem::path file = {}) {
  constexpr bool isResult = std::is_same_v<Report, protos::MatchEndedArg>;
  if constexpr (requires { report.set_isrepeated(true); }) report.set_isrepeated(true);
  // Short pauses, because players may be waiting for their result when the back end is there again.
  constexpr double firstPause = 1, longestPause = 10, longest = 24 * 3600;
  bool isHeard = false;
  const std::function<void(const Answer&)> heard = [&](const auto&) { isHeard = true; };
  double waited = 0;
  for (double pause = firstPause; !isHeard && waited < longest; pause = std::min(pause * 2, longestPause)) {
    co_await core::RealDelay(pause);
    waited += pause;
    const ResultReports::Cluster cluster = weakCluster.lock();
    if (!cluster) co_return;  // this server is ending; the next one continues
    if constexpr (isResult)
      if (std::error_code none; !std::filesystem::exists(file, none))
        Keep(file, route, report);  // the file is missing if the disk was full
    co_await cluster->RPC<Answer>(route, report, heard, nullptr);
  }
  Forget(file);
}

// Returns the callback for a failed report: it tells the caller, and repeats the report until it is received.
template <class Answer, class Report>
std::function<void(const std::exception&)> RepeatReport(
    std::weak_ptr<cluster::IClusterServerInterface> cluster, cluster::Route route, Report report,
    std::function<void(const std::exception&)> failure, std::filesystem::path file = {}) {
  return [=](const std::exception& error) {
    ReportUntilAcknowledged<Answer>(cluster, route, report, file).Forget();
    if (failure) failure(error);
  };
}

}  // namespace

ResultReports::ResultReports(Cluster cluster, std::filesystem::path folder)
    : _cluster(std::move(cluster)), _folder(std::move(folder)) {
  std::error_code missing;
  for (const auto& entry : std::filesystem::directory_iterator(_folder, missing)) {
    if (entry.path().extension() != kResultFile) continue;
    try {
      const std::string text = core::ReadFile(entry.path()).value_or("");
      const size_t line = text.find('\n');
      protos::MatchEndedArg report;
      if (line == text.npos || !report.ParseFromString(text.substr(line + 1)))
        throw core::Format("it is damaged");
      ReportUntilAcknowledged<protos::MatchEndedResponse>(
          _cluster, cluster::Route::FromString(text.substr(0, line)), report, entry.path())
          .Forget();
    } catch (const std::exception& error) {
      logging::Error(error, "The result in {file} is lost", {entry.path().string()});
      Forget(entry.path());
    }
  }
}

void ResultReports::Send(const std::string& route, const protos::MatchEndedArg& report,
                         std::function<void(const protos::MatchEndedResponse&)> success,
                         std::function<void(const std::exception&)> failure) const {
  const std::filesystem::path file = _folder / (http::PercentEncoded(report.matchid()) + kResultFile);
  const auto target = cluster::Route::FromString(route);
  Keep(file, target, report);
  const auto heard = [file, success = std::move(success)](const protos::MatchEndedResponse& response) {
    Forget(file);
    if (success) success(response);
  };
  using Answer = protos::MatchEndedResponse;
  ReportWithRetries<Answer>(_cluster, target, report, heard,
                            RepeatReport<Answer>(_cluster, target, report, std::move(failure), file))
      .Forget();
}

void ResultReports::SendMinigame(const protos::BullseyeMatchEndedArg& report,
                                 std::function<void(const protos::BullseyeMatchEndedResult&)> success,
                                 std::function<void(const std::exception&)> failure) const {
  const auto route = cluster::Route::FromString("metagame.eventsRemote.superBullseyeMatchEnded");
  using Answer = protos::BullseyeMatchEndedResult;
  ReportWithRetries<Answer>(_cluster, route, report, std::move(success),
                            RepeatReport<Answer>(_cluster, route, report, std::move(failure)))
      .Forget();
}

void ResultReports::SendCancelled(const std::string& matchId, const std::vector<std::string>& missing,
                                  std::function<void()> success,
                                  std::function<void(const std::exception&)> failure) const {
  const auto route = cluster::Route::FromString("metagame.matchmakingRemote.matchCancelled");
  protos::MatchCancelledArg report;
  report.set_matchid(matchId);
  for (const std::string& player : missing) report.add_missingpublicids(player);
  const auto heard = [success = std::move(success)](const protos::SimpleResponse&) {
    if (success) success();
  };
  using Answer = protos::SimpleResponse;
  auto failed = RepeatReport<Answer>(_cluster, route, report, std::move(failure));
  _cluster->RPC<Answer>(route, report, heard, std::move(failed)).Forget();
}

}  // namespace server
