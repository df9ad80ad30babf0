/*
 * Serves an object store over HTTP in the manner of S3: a PUT stores an object, a GET or HEAD
 * returns it. Requests are authorized by working out their signature anew from method, path, query
 * and signed headers and comparing it with the one they bring. Each object is a pair of files, its
 * bytes and a JSON description, which also says whether strangers may read it. One lock guards the
 * pairs, as requests run on several threads. The routes share one storage object, whose clock and
 * controls must outlive the service.
 */
#include "backend/object_storage.h"

#include "backend/httplib_server.h"
#include "engine/core/files.h"
#include "foundation/security/crypto.h"

namespace backend {

using foundation::RequestSigner;

namespace {

std::string Lower(std::string text) {
  std::ranges::transform(text, text.begin(), [](uint8_t c) { return std::tolower(c); });
  return text;
}

constexpr const char* kUnsigned = "UNSIGNED-PAYLOAD";

int64_t SecondsOf(const std::string& time) {
  const auto date = core::DateTime::ParseExact(time, "yyyyMMddTHHmmssZ");
  return date ? date->UnixSeconds() : 0;
}

class ObjectStorage {
 public:
  ObjectStorage(std::filesystem::path folder, RequestSigner signer, const Controls& controls,
                const Clock& clock)
      : _folder(std::move(folder)), _signer(std::move(signer)), _controls(controls), _clock(clock) {
    std::filesystem::create_directories(_folder);
  }

  void Put(const httplib::Request& request, httplib::Response& response,
           const httplib::ContentReader& read) const {
    // What strangers send is read to its end, but not kept.
    const bool isSigned = IsSigned(request);
    std::string content;
    const bool isWhole = read([&](const char* bytes, size_t size) {
      if (isSigned) content.append(bytes, size);
      return true;
    });
    const std::string hash = RequestSigner::HashOf(content),
                      signedHash = request.get_header_value("x-amz-content-sha256");
    // For signed headers, IsSigned has checked the signature over the declared hash, not over the
    // bytes. Comparing that hash with the one of the bytes received ties the two together, unless
    // the client declared the payload as unsigned.
    if (!isSigned || !isWhole || (signedHash != kUnsigned && signedHash != hash))
      return Refuse(response, 403, "SignatureDoesNotMatch");
    json::Value headers = json::Object();
    for (const auto& [name, value] : request.headers)
      if (const std::string key = Lower(name); key.starts_with("x-amz-meta-")) headers.Set(key, value);
    const json::Value description =
        json::Object({{"name", NameOf(request)},
                      {"etag", "\"" + hash.substr(0, 32) + "\""},
                      {"type", request.get_header_value("Content-Type")},
                      {"public", request.get_header_value("x-amz-acl") == "public-read"},
                      {"headers", headers}});
    // Both files change under one lock, so that Get can't pair an old description with new
    // content. The content comes first: until a new object's description exists, Get answers as if
    // there were no object.
    std::lock_guard lock(_lock);
    core::ReplaceFile(FileOf(request, ".data"), content);
    core::ReplaceFile(FileOf(request, ".json"), json::Write(description, 2));
    response.set_header("ETag", description["etag"].Text());
  }

  // Also serves HEAD.
  void Get(const httplib::Request& request, httplib::Response& response) const {
    std::optional<std::string> description;
    std::shared_ptr<std::string> content;
    {
      std::lock_guard lock(_lock);
      description = core::ReadFile(FileOf(request, ".json"));
      if (description)
        content = std::make_shared<std::string>(core::ReadFile(FileOf(request, ".data")).value_or(""));
    }
    const json::Value object = description ? json::Parse(*description) : json::Object();
    // A missing object is open just under "texts/". Elsewhere an unsigned request gets 403 for it,
    // as for a private object, so strangers can't tell the two apart.
    const bool isOpen = description ? object["public"] == json::Value(true) : ListsItsObjects(request);
    if (!isOpen && !IsSigned(request)) return Refuse(response, 403, "AccessDenied");
    if (!description) return Refuse(response, 404, "NoSuchKey");
    response.set_header("ETag", object["etag"].Text());
    for (const auto& [name, value] : object["headers"].Members())
      response.set_header(name.c_str(), value.Text());
    if (content->empty()) return;
    const std::string& type = object["type"].Text();
    // httplib calls the provider after Get has returned, so the lambda shares ownership of the
    // content. `this` stays valid because the routes hold the storage.
    response.set_content_provider(content->size(), type.empty() ? "application/octet-stream" : type.c_str(),
                                  [this, content](size_t offset, size_t length, httplib::DataSink& sink) {
                                    const int64_t speed = _controls.DownloadSpeed();
                                    // Each call sends a twentieth of a second's bytes and sleeps
                                    // that long: at 100,000 bytes per second, 5,000 bytes per 50
                                    // ms. httplib calls again with a later offset for the rest.
                                    // The lower bound of 1 is for speeds under 20, which divide to
                                    // 0 and would make no progress.
                                    const size_t part =
                                        speed > 0 ? std::clamp<size_t>(speed / 20, 1, length) : length;
                                    if (speed > 0) std::this_thread::sleep_for(std::chrono::milliseconds(50));
                                    return sink.write(content->data() + offset, part);
                                  });
  }

 private:
  static void Refuse(httplib::Response& response, int status, const char* code) {
    response.status = status;
    response.set_content("<Error><Code>" + std::string(code) + "</Code></Error>", "application/xml");
  }

  // "bucket/key", whichever way the bucket was named.
  static std::string NameOf(const httplib::Request& request) {
    const std::string host = request.get_header_value("Host");
    // The host "art.localhost:9000" with the path "/a.png", and another host with the path
    // "/art/a.png", both give "art/a.png".
    const size_t end = host.find(".localhost");
    return end == std::string::npos ? request.path.substr(1) : host.substr(0, end) + request.path;
  }

  // Players ask for newer texts at each start, and mostly there are none.
  static bool ListsItsObjects(const httplib::Request& request) {
    return NameOf(request).starts_with("texts/");
  }

  // Names come from outside: files are called after their hashes.
  std::filesystem::path FileOf(const httplib::Request& request, const char* ending) const {
    return _folder / (RequestSigner::HashOf(NameOf(request)) + ending);
  }

  // Of its content only the hash is looked at.
  bool IsSigned(const httplib::Request& request) const {
    // A request is signed either in its address, by query parameters, or in its headers. Both ways
    // yield a time and the names of the signed headers, from which the signature is made again.
    const bool isAddress = request.has_param("X-Amz-Signature");
    std::string signedHeaders = request.get_param_value("X-Amz-SignedHeaders"),
                time = request.get_param_value("X-Amz-Date");
    const std::string authorization = request.get_header_value("Authorization");
    if (!isAddress) {
      time = request.get_header_value("x-amz-date");
      const size_t start = authorization.find("SignedHeaders=");
      if (start == std::string::npos) return false;
      // "SignedHeaders=" has 14 characters. From "SignedHeaders=host;x-amz-date,Signature=..."
      // this takes "host;x-amz-date"; without a comma it takes the rest.
      signedHeaders = authorization.substr(start + 14, authorization.find(',', start) - start - 14);
    }
    if (time.size() != 16) return false;

    RequestSigner::Request made{request.method, request.path};
    for (const auto& [name, value] : request.params)
      if (name != "X-Amz-Signature") made.query[name] = value;
    std::istringstream names(signedHeaders);
    for (std::string name; std::getline(names, name, ';');)
      made.headers[name] = request.get_header_value(name.c_str());
    // NameOf may take the bucket from the Host header. If the host weren't signed, a signature for
    // one bucket would also fit the same path in another.
    if (!made.headers.contains("host")) return false;

    const int64_t age = _clock.Now() - SecondsOf(time);
    if (isAddress) {
      made.contentHash = kUnsigned;
      return request.get_param_value("X-Amz-Credential") == _signer.Credential(time) &&
             request.get_param_value("X-Amz-Signature") == _signer.Signature(made, time) &&
             age <= std::atoll(request.get_param_value("X-Amz-Expires").c_str());
    }
    made.contentHash = request.get_header_value("x-amz-content-sha256");
    // Some write blanks after the commas.
    std::string given = authorization;
    for (size_t blank; (blank = given.find(", ")) != std::string::npos;) given.erase(blank + 1, 1);
    // The whole header is compared, so credential, signed headers and signature must all match.
    // The request's time may differ from the clock by 900 seconds either way.
    return given == _signer.Authorization(made, time) && std::abs(age) <= 15 * 60;
  }

  const std::filesystem::path _folder;
  const RequestSigner _signer;
  const Controls& _controls;
  const Clock& _clock;
  mutable std::mutex _lock;
};

}  // namespace

std::unique_ptr<HttpService> MakeObjectStorage(const std::string& host, uint16_t port,
                                               std::filesystem::path folder, RequestSigner signer,
                                               const Controls& controls, const Clock& clock) {
  const auto storage = std::make_shared<ObjectStorage>(std::move(folder), std::move(signer), controls, clock);
  return std::make_unique<HttpService>(host, port, [storage](httplib::Server& server) {
    // 64 << 20 is 67,108,864 bytes, or 64 MiB. Put gathers an object in memory, so this also
    // bounds the content that one upload can pile up there.
    constexpr size_t largestObject = 64 << 20;
    server.set_payload_max_length(largestObject);
    server.Put("/.+",
               [storage](const httplib::Request& request, httplib::Response& response,
                         const httplib::ContentReader& read) { storage->Put(request, response, read); });
    server.Get("/.+", [storage](const auto& request, auto& response) { storage->Get(request, response); });
  });
}

}  // namespace backend
