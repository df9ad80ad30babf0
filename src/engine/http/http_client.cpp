#include "engine/http/http_client.h"

#include <curl/curl.h>

#include "engine/core/environment.h"
#include "engine/http/url.h"

namespace http {

namespace {

class Transfer {
 public:
  Transfer(Request request, core::CancelToken token)
      : _request(std::move(request)), _token(std::move(token)) {
    _source.CancelWith(_token);
    Set(CURLOPT_PRIVATE, this);
    Set(CURLOPT_URL, _request.url.c_str());
    Set(CURLOPT_PROTOCOLS_STR, "http,https");
    Set(CURLOPT_NOSIGNAL, 1L);
    Set(CURLOPT_QUICK_EXIT, 1L);  // otherwise an unresolvable name would hold up all requests, and the exit
    Set(CURLOPT_TIMEOUT_MS, std::lround(_request.timeout * 1000));
    Set(CURLOPT_LOW_SPEED_LIMIT, 1L);
    Set(CURLOPT_LOW_SPEED_TIME, std::lround(_request.patience));
    Set(CURLOPT_CONNECTTIMEOUT, std::lround(_request.patience));  // LOW_SPEED_TIME doesn't cover connecting
    if (_request.unpacks) Set(CURLOPT_ACCEPT_ENCODING, "gzip");
    if (_request.method == "HEAD") {
      Set(CURLOPT_NOBODY, 1L);
    } else if (_request.method != "GET") {
      Set(CURLOPT_CUSTOMREQUEST, _request.method.c_str());
      Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(_request.body.size()));
      Set(CURLOPT_POSTFIELDS, _request.body.c_str());
    }
    if (const auto url = Url::Parse(_request.url)) {
      std::string host = url->Host();
      if (host.ends_with(".localhost")) {
        host = core::Environment::At("metagame").host;
        _place = curl_slist_append(nullptr, ("::" + host + ":").c_str());
        Set(CURLOPT_CONNECT_TO, _place);
      }
      // A proxy that the environment names can't reach what runs on this machine.
      if (core::Environment::IsThisMachine(host)) Set(CURLOPT_PROXY, "");
    }
    AddHeader("Expect:");        // omitted: curl would wait a second for servers that don't know it
    AddHeader("Content-Type:");  // omitted by default, as it would declare a form
    for (const auto& [name, value] : _request.headers)
      AddHeader(value.empty() ? name + ";" : name + ": " + value);
    Set(CURLOPT_HTTPHEADER, _headers);
    Set(CURLOPT_WRITEFUNCTION, OnBody);
    Set(CURLOPT_WRITEDATA, this);
    Set(CURLOPT_HEADERFUNCTION, OnHeader);
    Set(CURLOPT_HEADERDATA, this);
    Set(CURLOPT_XFERINFOFUNCTION, OnProgress);
    Set(CURLOPT_XFERINFODATA, this);
    Set(CURLOPT_NOPROGRESS, 0L);
  }
  ~Transfer() {
    curl_easy_cleanup(_handle);
    curl_slist_free_all(_headers);
    curl_slist_free_all(_place);
  }
  Transfer(const Transfer&) = delete;

  CURL* Handle() const { return _handle; }
  core::Task<Response> GetTask() const { return _source.GetTask(); }

  void Finish(CURLcode code) {
    if (code == CURLE_OK) {
      _response.status = Status();
    } else {
      _response.isTimeout = code == CURLE_OPERATION_TIMEDOUT;
      _response.isTooLarge = code == CURLE_WRITE_ERROR;  // a callback below refused more
      _response.error = _response.isTooLarge ? "the answer is too large" : curl_easy_strerror(code);
    }
    _source.Complete(std::move(_response));
  }

 private:
  template <class T>
  void Set(CURLoption option, T value) {
    curl_easy_setopt(_handle, option, value);
  }
  int32_t Status() const {
    long status = 0;
    curl_easy_getinfo(_handle, CURLINFO_RESPONSE_CODE, &status);
    return static_cast<int32_t>(status);
  }
  void AddHeader(const std::string& line) { _headers = curl_slist_append(_headers, line.c_str()); }

  static size_t OnBody(char* bytes, size_t, size_t count, void* self) {
    Transfer& transfer = *static_cast<Transfer*>(self);
    if (count > transfer._request.maxBytes - transfer._response.body.size()) return 0;
    transfer._response.body.append(bytes, count);
    if (transfer._request.onProgress) transfer._request.onProgress(transfer._response.body.size());
    return count;
  }
  // Called at each empty header line. Interim answers and the headers behind a body end with one, too.
  void EndHeaders() const {
    constexpr int32_t kFirstFinal = 200;
    if (!_request.onHeaders || Status() < kFirstFinal || !_response.body.empty()) return;
    Response answer = _response;
    answer.status = Status();
    _request.onHeaders(answer);
  }
  static size_t OnHeader(char* bytes, size_t, size_t count, void* self) {
    constexpr size_t most = 300'000;  // the library has no limit for header lines behind a body
    if ((static_cast<Transfer*>(self)->_headerSize += count) > most) return 0;  // ends the request
    const std::string_view line(bytes, count);
    if (line == "\r\n" || line == "\n") static_cast<Transfer*>(self)->EndHeaders();
    const size_t colon = line.find(':');
    if (colon == std::string_view::npos) return count;
    std::string name(line.substr(0, colon));
    std::ranges::transform(name, name.begin(), [](uint8_t c) { return std::tolower(c); });
    const size_t start = line.find_first_not_of(" \t", colon + 1), end = line.find_last_not_of(" \t\r\n");
    static_cast<Transfer*>(self)->_response.headers[name] =
        start <= end ? line.substr(start, end + 1 - start) : "";
    return count;
  }
  static int OnProgress(void* self, curl_off_t, curl_off_t, curl_off_t, curl_off_t) {
    return static_cast<Transfer*>(self)->_token.IsCancelled();
  }

  const Request _request;
  const core::CancelToken _token;
  core::CompletionSource<Response> _source;
  Response _response;
  size_t _headerSize = 0;  // of all header lines so far
  CURL* const _handle = curl_easy_init();
  curl_slist *_headers = nullptr, *_place = nullptr;  // `_place`: the real address of .localhost servers
};

// All requests share one thread and its open connections.
class Worker {
 public:
  static Worker& Get() {
    static Worker worker;
    return worker;
  }

  void Add(std::unique_ptr<Transfer> transfer) {
    {
      std::lock_guard lock(_lock);
      _added.push_back(std::move(transfer));
    }
    curl_multi_wakeup(_multi);
  }

 private:
  using Clock = std::chrono::steady_clock;
  static constexpr Clock::time_point Never = Clock::time_point::max();

  Worker() : _thread([this] { Run(); }) {}
  ~Worker() {
    _end = Clock::now() + std::chrono::seconds(1);  // the last requests may report this very exit
    curl_multi_wakeup(_multi);
    _thread.join();
    curl_multi_cleanup(_multi);
  }

  void Run() {
    std::map<CURL*, std::unique_ptr<Transfer>> running;
    while (true) {
      const Clock::time_point end = _end;  // read first: requests sent before the end are then among _added
      {
        std::lock_guard lock(_lock);
        for (auto& transfer : std::exchange(_added, {})) {
          curl_multi_add_handle(_multi, transfer->Handle());
          running[transfer->Handle()] = std::move(transfer);
        }
      }
      int count = 0;
      curl_multi_perform(_multi, &count);
      while (const CURLMsg* message = curl_multi_info_read(_multi, &count)) {
        CURL* const handle = message->easy_handle;
        const CURLcode code = message->data.result;
        curl_multi_remove_handle(_multi, handle);
        running.extract(handle).mapped()->Finish(code);
      }
      if (end != Never && (running.empty() || Clock::now() >= end)) break;
      curl_multi_poll(_multi, nullptr, 0, end == Never ? 1000 : 50, nullptr);
    }
    for (const auto& [handle, transfer] : running) curl_multi_remove_handle(_multi, handle);
  }

  CURLM* const _multi = curl_multi_init();
  std::mutex _lock;
  std::vector<std::unique_ptr<Transfer>> _added;
  std::atomic<Clock::time_point> _end = Never;
  std::thread _thread;
};

}  // namespace

core::Task<Response> Send(Request request, core::CancelToken token) {
  auto transfer = std::make_unique<Transfer>(std::move(request), std::move(token));
  auto task = transfer->GetTask();
  Worker::Get().Add(std::move(transfer));
  return task;
}

}  // namespace http
