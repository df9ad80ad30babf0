/*
 * Stores events in numbered files and uploads them batch by batch. LogEvent appends to the open
 * file; a full batch, a changed header, a pause or the periodic upload closes it and puts it into
 * the queue _closed. SendBatches works through this queue from the oldest on, and
 * TriggerAllEventsUpload keeps a single such run going. A batch that gets neither a confirmation
 * nor a refusal stays queued for the next trigger. Files of earlier runs join the queue in the
 * constructor. Storing needs the folder's lock.
 */
#include "platform/analytics/ombrix.h"

#include "engine/core/application.h"
#include "engine/core/delay.h"
#include "engine/core/fields.h"
#include "engine/core/file_lock.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/core/time.h"
#include "engine/http/http_client.h"
#include "foundation/device/build_info.h"
#include "foundation/modules/gdpr_helper.h"
#include "foundation/security/unique_id.h"
#include "foundation/security/uuid_validator.h"
#include "foundation/time/trusted_clock.h"
#include "platform/http/platform_service_hosts.h"
#include "platform/service_url.h"

FIELDS(platform::OmbrixInstall, {"id", &R::Id}, {"activationDate", &R::ActivationDate},
       {"version", &R::AppVersion}, {"sessions", &R::Sessions})

namespace platform {

Ombrix::Ombrix(OmbrixOptions options) : _options(std::move(options)) {
  try {
    // Must come first, as it may change _options.Folder, which the steps below read. If it throws,
    // _lock stays null and LogEvent drops events.
    LockFolder();
    for (const auto& file : std::filesystem::directory_iterator(_options.Folder))
      if (const auto number = core::ParseNumber<int64_t>(file.path().stem().string()))
        _closed.push_back({*number, file.file_size()});
    std::ranges::sort(_closed, {}, &Batch::number);
    // Files of earlier runs, even the one that was open last, count as closed. The new number lies
    // above them all: files 3 and 5 give 6, an empty folder gives 1.
    OpenBatch(_closed.empty() ? 1 : _closed.back().number + 1);
    StartSession();
  } catch (const std::exception& error) {
    logging::Error(error, "Events can't be kept in {folder}", {_options.Folder.string()});
  }
  core::Application::PauseChanged.Add<&Ombrix::OnPause>(this);
  SetUploadInterval(_options.UploadInterval);
}

Ombrix::~Ombrix() = default;

// The game may run twice at the same time. Each process needs batch numbers of its own, so the second one
// takes another folder and counts as another install.
void Ombrix::LockFolder() {
  const std::filesystem::path first = _options.Folder;
  for (int other = 2;; ++other) {
    std::filesystem::create_directories(_options.Folder);
    auto lock = std::make_unique<core::FileLock>(_options.Folder / "lock");
    if (lock->Take()) {
      _lock = std::move(lock);
      return;
    }
    // Built from the first name each time: "analytics" is followed by "analytics-2" and
    // "analytics-3", not by "analytics-2-3".
    _options.Folder = first.string() + "-" + std::to_string(other);
  }
}

void Ombrix::StartSession() {
  const std::filesystem::path file = _options.Folder / "install.json";
  try {
    if (const auto stored = core::ReadFile(file))
      _install = json::Read<OmbrixInstall>(json::Parse(*stored, file.string()));
  } catch (const core::Error& error) {
    logging::Error(error, "The record of this installation is damaged; it begins anew");
  }
  // A missing or damaged record leaves the id empty and thus invalid. The new record has Sessions
  // at 0, so the increment below makes this session 1.
  if (!foundation::UUIDValidator::IsValidUUID(_install.Id))
    _install = {.Id = foundation::UniqueId::Generate().ToString(),
                .ActivationDate = foundation::AppDateTime::UtcNow().Format("yyyy-MM-ddTHH:mm:ssZ"),
                .AppVersion = foundation::BuildInfo::AppVersion()};
  ++_install.Sessions;
  core::ReplaceFile(file, json::Write(json::From(_install)));
  _sessionStart = core::Time::Real();
}

std::filesystem::path Ombrix::FileOf(int64_t number) const {
  return _options.Folder / (std::to_string(number) + ".jsonl");
}

void Ombrix::OpenBatch(int64_t number) {
  _open = std::ofstream(FileOf(number), std::ios::binary | std::ios::app);
  _number = number;
  _eventCount = 0;
}

void Ombrix::CloseBatch() {
  // An empty batch stays open, so triggers without new events don't create files.
  if (_eventCount == 0) return;
  _closed.push_back({_number, static_cast<uintmax_t>(_open.tellp())});
  OpenBatch(_number + 1);
  uintmax_t size = 0;
  for (const Batch& batch : _closed) size += batch.size;
  // Drops the oldest batches until the rest fits. With a limit of 10 MiB and batches of 6, 3 and 2
  // MiB, the sum of 11 is too much; without the first, 5 remain.
  for (; size > _options.MaxWaitingBytes; _closed.pop_front()) {
    size -= _closed.front().size;
    std::filesystem::remove(FileOf(_closed.front().number));
  }
}

// The line break comes first, so that a line that was written only in part doesn't spoil the next one.
void Ombrix::Append(const json::Value& line) {
  _open << '\n' + json::Write(line) << std::flush;
  if (_open) return;
  // Otherwise the stream would stay in its failed state and refuse all later lines, too.
  _open.clear();
  logging::Warning("An event could not be written to {folder}", {_options.Folder.string()});
}

void Ombrix::LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) {
  if (!_lock) return;  // events can't be stored
  // The headers precede the batch's first event and hold for the whole file, which is why
  // SetHeaderModifier closes it before a change.
  if (_eventCount++ == 0) Append(json::Object({{"headers", json::From(_headers)}}));
  // The trusted clock stands still until it is set for the first time.
  using foundation::AppDateTime;
  const core::DateTime now = AppDateTime::Validated() ? AppDateTime::UtcNow() : core::DateTime::Now();
  Append(json::Object({{"id", eventId},
                       {"time", now.UnixMilliseconds()},
                       {"oneTime", oneTime},
                       {"parameters", json::From(parameters)}}));
  constexpr std::streamoff largestBatch = 256 << 10;  // bytes; the back end accepts four times as much
  // The count includes the event just written: at a threshold of 30, the 30th closes the batch.
  // The size is checked after writing, so the last event may take a batch past the limit.
  if (_eventCount >= _options.EventThreshold || _open.tellp() >= largestBatch)
    TriggerAllEventsUpload().Forget();
}

void Ombrix::SetHeaderModifier(const std::string& key, const std::string& value) {
  const auto known = _headers.find(key);
  // An unchanged value must not close the batch, or repeated calls would cut the events into many
  // small ones.
  if (known != _headers.end() && known->second == value) return;
  CloseBatch();  // its events keep the headers that they were reported with
  _headers.insert_or_assign(key, value);
}

void Ombrix::OnPause(bool isPaused) {
  if (!isPaused) return void(_sessionStart = core::Time::Real());
  // Listeners run before the batch is closed, so an event they log here still goes out with it. A
  // session of 12.5 seconds is reported as 12500.
  SessionClosed((core::Time::Real() - _sessionStart) * 1000);
  TriggerAllEventsUpload().Forget();  // a hidden program may be ended at any time
}

void Ombrix::SetEventThreshold(int64_t events) {
  _options.EventThreshold = events;
  if (_eventCount > 0 && _eventCount >= events) TriggerAllEventsUpload().Forget();
}

void Ombrix::SetUploadInterval(int64_t seconds) {
  // At least one second, so that the loop in UploadPeriodically can't spin. The old token is
  // cancelled so that a single loop remains.
  _options.UploadInterval = std::max<int64_t>(seconds, 1);
  _uploads.Cancel();
  _uploads = core::CancelSource();
  UploadPeriodically(_uploads.Token()).Forget();
}

core::Task<> Ombrix::UploadPeriodically(core::CancelToken token) {
  while (true) {
    co_await core::RealDelay(static_cast<double>(_options.UploadInterval), token);
    TriggerAllEventsUpload().Forget();
  }
}

core::Task<> Ombrix::TriggerAllEventsUpload() {
  CloseBatch();
  // A run in progress also takes the batch just closed, as it loops until _closed is empty. A
  // second run beside it would send the same batch twice.
  if (!_sending || _sending.IsEnded()) _sending = SendBatches();
  return _sending;
}

// Leaves out lines that were cut off by a kill or a full disk.
json::Value Ombrix::ReadBatch(int64_t number) const {
  json::Value headers = json::Object(), events = json::Array();
  const std::string lines = core::ReadFile(FileOf(number)).value_or("");
  for (const std::string_view line : core::Split(lines, '\n')) {
    if (line.empty()) continue;
    try {
      // LogEvent nests the caller's values under "parameters", so a parameter called "headers"
      // isn't mistaken for the header line.
      const json::Value read = json::Parse(line, "an event");
      if (const json::Value* found = read.Find("headers"))
        headers = *found;
      else
        events.Add(read);
    } catch (const core::Error& error) {
      logging::Warning("An event was not written whole: {reason}", {error.what()});
    }
  }
  return json::Object({{"app", _options.AppKey},
                       {"install", _install.Id},
                       {"batch", number},
                       {"headers", headers},
                       {"events", events}});
}

// An answer without the batch's number doesn't come from the back end.
static bool Confirms(const http::Response& response, int64_t number) try {
  return response.IsSuccess() && json::Parse(response.body)["batch"] == json::Value(number);
} catch (const core::Error&) {
  return false;
}

core::Task<> Ombrix::SendBatches() {
  constexpr int32_t badRequest = 400, tooLarge = 413;
  if (foundation::GDPRHelper::ShouldAskForConsent()) co_return;  // events wait until the player has answered
  while (!_closed.empty()) {
    const int64_t number = _closed.front().number;
    const json::Value batch = ReadBatch(number);
    // A file without a readable event, such as one left by a start that logged nothing, is deleted
    // without a request.
    if (batch["events"].Size() > 0) {
      http::Request request{.url = ServiceUrl(PlatformServiceHosts().AnalyticsHost) + "/events",
                            .method = "POST",
                            .headers = {{"Content-Type", "application/json"}, {"Connection", "close"}},
                            .body = json::Write(batch),
                            .timeout = 10};
      const http::Response response = co_await http::Send(std::move(request));
      if (response.status == badRequest ||
          response.status == tooLarge)  // drop it: repeating won't help, and others wait
        logging::Error("The back end refused a batch of events: {reason}", {response.body});
      else if (!Confirms(response, number))
        co_return;
    }
    std::error_code none;
    std::filesystem::remove(FileOf(number), none);
    // During the request, CloseBatch may have dropped this batch to save space. Then another one
    // is at the front and must stay.
    if (!_closed.empty() && _closed.front().number == number) _closed.pop_front();
  }
}

}  // namespace platform
