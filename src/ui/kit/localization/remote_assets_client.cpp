/*
 * Downloads newer texts in two requests: the first asks the service which version it has and
 * where, the second fetches the file. In between, the version is compared with the downloaded copy
 * and the caller may decline. Each early end returns its own status without `downloaded`; that is
 * filled only once the file has been stored.
 */
#include "ui/kit/localization/remote_assets_client.h"

#include "engine/core/format.h"
#include "engine/core/log.h"
#include "engine/http/http_client.h"

namespace ui {
namespace {

using Status = RemoteAssetsClient::LocalizationStatus;
using Outcome = RemoteAssetsClient::Outcome;

// No value means that the caller can go on. A status of 302 passes, 404 gives NotFound, and 403 or
// 503 gives ServerError.
std::optional<Status> ErrorOf(const http::Response& response) {
  if (!response.HasAnswer()) return Status::NetworkError;
  if (response.status < 400) return std::nullopt;
  return response.status == 404 ? Status::NotFound : Status::ServerError;
}

// Not a method: the RemoteAssetsClient may be destroyed before the answers arrive.
core::Task<Outcome> Download(std::string url, std::string languageId,
                             std::function<bool(const LocalizationInfo&)> isWanted, double requestTimeout) {
  // The parameters are held by value, since a coroutine may run on after the caller's strings are
  // gone.
  http::Request question;
  question.url = std::move(url);
  question.timeout = requestTimeout;
  const http::Response answer = co_await http::Send(std::move(question));
  if (const auto error = ErrorOf(answer)) {
    // NotFound is an expected answer and goes to the caller without a log entry.
    if (error != Status::NotFound)
      logging::Error(
          "[Orvane.Localization.RemoteAssetsClient] Failed to get Localization Info from server ({0}): {1}",
          {answer.status, answer.error});
    co_return Outcome{*error, {}};
  }
  const auto latest = FileProvider::ParseLocalizationInfo(answer.body);
  if (!latest) co_return Outcome{Status::ServerError, {}};

  const auto here = FileProvider::ReadDownloadedLanguageMetaData(languageId);
  // An equal version counts as up to date: with 7 here, an offered 7 ends the task and an 8 goes
  // on.
  if (here && here->version >= latest->version) co_return Outcome{Status::Latest, {}};
  if (isWanted && !isWanted(*latest)) co_return Outcome{Status::UserCancel, {}};

  http::Request request;
  request.url = latest->url;
  request.patience = 10;  // the game's start waits for it
  const http::Response file = co_await http::Send(std::move(request));
  // A file is stored only after a good answer. A failed transfer and a failed store share one
  // status.
  if (ErrorOf(file) || !FileProvider::StoreDownloadedLanguage(*latest, file.body))
    co_return Outcome{Status::DownloadS3Error, {}};
  Outcome outcome;
  // The service may name another language than the one asked for, and the status tells the caller
  // which case it is.
  outcome.status =
      latest->language == languageId ? Status::SameLanguageDownloaded : Status::DifferentLanguageDownloaded;
  outcome.downloaded = {FileProvider::DownloadedLanguagePath(latest->language), latest->language};
  co_return outcome;
}

}  // namespace

core::Task<Outcome> RemoteAssetsClient::DownloadLocalizationFile(
    std::string languageId, std::function<bool(const LocalizationInfo&)> isWanted,
    int32_t requestTimeout) const {
  return Download(GetLocalizationUrl(languageId), languageId, std::move(isWanted), requestTimeout);
}

std::string RemoteAssetsClient::GetLocalizationUrl(std::string_view language) const {
  return core::FormatPositional(
      "{0}/api/url/localization?language={1}&platform={2}&buildNumber={3}&projectName={4}",
      {_apiUrl, language, Platform, _buildNumber, _projectName});
}

}  // namespace ui
