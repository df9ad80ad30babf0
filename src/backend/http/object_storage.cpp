#include "backend/http/object_storage.h"

#include "backend/http/httplib_server.h"
#include "backend/http/object_storage_bundles.h"
#include "backend/http/object_storage_files.h"
#include "engine/core/environment.h"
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
constexpr const char* kAnyVideo = "videos/any.mp4";  // replaces videos that nobody has made yet

// Whether kAnyVideo may replace a missing video. In some folders it would be taken for the player's own
// match, or cover the pictures of a lesson or of rules.
bool MayStandIn(std::string_view name) {
  constexpr std::string_view without[] = {"videos/academy/",  "videos/tower/",    "videos/moves/",
                                          "videos/boosters/", "videos/football/", "videos/pop-a-barrel/"};
  return name.starts_with("videos/") &&
         std::ranges::none_of(without, [&](std::string_view folder) { return name.starts_with(folder); });
}

int64_t SecondsOf(const std::string& time) {
  const auto date = core::DateTime::ParseExact(time, "yyyyMMddTHHmmssZ");
  return date ? date->UnixSeconds() : 0;
}

class ObjectStorage {
 public:
  ObjectStorage(const std::filesystem::path& folder, const std::filesystem::path& content,
                RequestSigner signer, const Controls& controls, const Clock& clock)
      : _files(folder),
        _published(folder.string() + "-published"),
        _bundles(content.empty() ? 0 : PublishBundles(_published, _files, content)),
        _signer(std::move(signer)),
        _controls(controls),
        _clock(clock) {
    if (!content.empty()) Publish(content / "videos" / "rally.mp4", kAnyVideo, "video/mp4");
  }

  void Put(const httplib::Request& request, httplib::Response& response,
           const httplib::ContentReader& read) const {
    // Content that isn't kept must be read to its end, too.
    const bool isSigned = IsSigned(request), isAddress = request.has_param("X-Amz-Signature");
    bool hasRoom = isSigned && _controls.HasRoomOnDisk();
    std::string content;
    const bool isWhole = read([&](const char* bytes, size_t size) {
      if (hasRoom) content.append(bytes, size);
      return true;
    });
    // The playtest service gives anybody signed addresses, so what arrives there counts as strangers' data.
    constexpr size_t smallestFile = 4 << 10;
    if (hasRoom && isAddress)
      hasRoom = _controls.HasRoomFor(AddressOf(request), std::max(content.size(), smallestFile));
    if (isSigned && !hasRoom) return Refuse(response, 503, "SlowDown");  // senders try again
    // Signed addresses are made before the content, so their signature doesn't cover it.
    const std::string signedHash = isAddress ? kUnsigned : request.get_header_value("x-amz-content-sha256");
    if (!isSigned || !isWhole || (signedHash != kUnsigned && signedHash != RequestSigner::HashOf(content)))
      return Refuse(response, 403, "SignatureDoesNotMatch");
    // Otherwise strangers could publish anything here.
    const bool isPublic = !isAddress && request.get_header_value("x-amz-acl") == "public-read";
    ObjectStorageFiles::Object object{.type = request.get_header_value("Content-Type"), .isPublic = isPublic};
    for (const auto& [name, value] : request.headers)
      if (const std::string key = Lower(name); key.starts_with("x-amz-meta-")) object.headers.Set(key, value);
    response.set_header("ETag", _files.Put(NameOf(request), object, content));
  }

  // Also serves HEAD.
  void Get(const httplib::Request& request, httplib::Response& response) const {
    auto object = _published.Get(NameOf(request));
    if (!object) object = FindStored(request);
    if (!object && MayStandIn(NameOf(request))) object = _published.Get(kAnyVideo);
    const bool isOpen = object ? object->isPublic : MayRevealMissing(request);
    if (!isOpen && !IsSigned(request)) return Refuse(response, 403, "AccessDenied");
    if (!object) return Refuse(response, 404, "NoSuchKey");
    // Read piece by piece, or each slow reader would keep a copy in memory.
    const auto file = std::make_shared<std::ifstream>(object->file, std::ios::binary | std::ios::ate);
    if (!*file) return Refuse(response, 503, "SlowDown");
    const auto size = static_cast<size_t>(file->tellg());
    response.set_header("ETag", object->etag);
    for (const auto& [name, value] : object->headers.Members())
      response.set_header(name.c_str(), value.Text());
    if (size == 0) return;
    response.set_content_provider(
        size, object->type.empty() ? "application/octet-stream" : object->type.c_str(),
        [this, file](size_t offset, size_t length, httplib::DataSink& sink) {
          const int64_t speed = _controls.DownloadSpeed();
          std::string piece(speed > 0 ? std::clamp<size_t>(speed / 20, 1, length) : length, 0);
          if (speed > 0) std::this_thread::sleep_for(std::chrono::milliseconds(50));
          file->seekg(static_cast<std::streamoff>(offset));
          file->read(piece.data(), static_cast<std::streamsize>(piece.size()));
          return sink.write(piece.data(), file->gcount());
        });
  }

  // Tells clients of any build where the current bundles are, under the host name that they have used.
  void GetBundlesUrl(const httplib::Request& request, httplib::Response& response) const {
    if (!NameOf(request).starts_with("content/") || _bundles == 0) return Refuse(response, 404, "NoSuchKey");
    // Some proxies use TLS without saying so in their requests.
    const bool isSecure = core::Environment::At("objectStorage").secure;
    response.set_header("x-amz-meta-assetbundle-url",
                        (isSecure ? "https://" : SchemeFor(request)) + request.get_header_value("Host") +
                            request.matches[1].str() + "/bundles/" + std::to_string(_bundles));
  }

 private:
  void Publish(const std::filesystem::path& file, const std::string& name, const char* type) const {
    if (const auto content = core::ReadFile(file))
      _published.Put(name, {.type = type, .isPublic = true}, *content);
  }

  static void Refuse(httplib::Response& response, int status, const char* code) {
    response.status = status;
    response.set_content("<Error><Code>" + std::string(code) + "</Code></Error>", "application/xml");
  }

  // Returns "bucket/key". Either the host or the path may name the bucket.
  static std::string NameOf(const httplib::Request& request) {
    const std::string host = request.get_header_value("Host");
    const size_t end = host.find(".localhost");
    return end == std::string::npos ? request.path.substr(1) : host.substr(0, end) + request.path;
  }

  // The host may name a bucket in a way that NameOf doesn't know, such as replays.play.example.com. Then files
  // are stored without their bucket. Operators may change that address, so files are found under both names.
  std::optional<ObjectStorageFiles::Object> FindStored(const httplib::Request& request) const {
    const std::string name = NameOf(request), host = request.get_header_value("Host");
    const std::string withBucket = host.substr(0, host.find('.')) + request.path;
    const std::string withoutBucket = name.substr(name.find('/') + 1);
    for (const std::string& each : {name, withBucket, withoutBucket})
      if (auto object = _files.Get(each)) return object;
    return std::nullopt;
  }

  // Whether anybody may learn that an object is missing, as games look for newer texts at each start.
  static bool MayRevealMissing(const httplib::Request& request) {
    return NameOf(request).starts_with("texts/");
  }

  // Checks a request's signature. Whether the content has the signed hash is left to the caller.
  bool IsSigned(const httplib::Request& request) const {
    const bool isAddress = request.has_param("X-Amz-Signature");
    std::string signedHeaders = request.get_param_value("X-Amz-SignedHeaders"),
                time = request.get_param_value("X-Amz-Date");
    const std::string authorization = request.get_header_value("Authorization");
    if (!isAddress) {
      time = request.get_header_value("x-amz-date");
      const size_t start = authorization.find("SignedHeaders=");
      if (start == std::string::npos) return false;
      signedHeaders = authorization.substr(start + 14, authorization.find(',', start) - start - 14);
    }
    if (time.size() != 16) return false;

    RequestSigner::Request made{request.method, request.path};
    for (const auto& [name, value] : request.params)
      if (name != "X-Amz-Signature") made.query[name] = value;
    std::istringstream names(signedHeaders);
    for (std::string name; std::getline(names, name, ';');)
      made.headers[name] = request.get_header_value(name.c_str());
    if (!made.headers.contains("host")) return false;

    // The back end makes the addresses by the game's clock, which operators may move. Match servers sign their
    // requests by the real time.
    const int64_t now = isAddress ? _clock.Now() : core::DateTime::Now().UnixSeconds();
    const int64_t age = now - SecondsOf(time);
    if (isAddress) {
      made.contentHash = kUnsigned;
      return request.get_param_value("X-Amz-Credential") == _signer.Credential(time) &&
             request.get_param_value("X-Amz-Signature") == _signer.Signature(made, time) &&
             age <= std::atoll(request.get_param_value("X-Amz-Expires").c_str());
    }
    made.contentHash = request.get_header_value("x-amz-content-sha256");
    // Some clients write blanks after the commas.
    std::string given = authorization;
    for (size_t blank; (blank = given.find(", ")) != std::string::npos;) given.erase(blank + 1, 1);
    return given == _signer.Authorization(made, time) && std::abs(age) <= 15 * 60;
  }

  const ObjectStorageFiles _files;      // what players and match servers store
  const ObjectStorageFiles _published;  // the game's own
  const int32_t _bundles;               // the current set's number
  const RequestSigner _signer;
  const Controls& _controls;
  const Clock& _clock;
};

}  // namespace

std::unique_ptr<HttpService> MakeObjectStorage(const std::string& host, uint16_t port,
                                               std::filesystem::path folder, RequestSigner signer,
                                               const Controls& controls, const Clock& clock,
                                               const std::filesystem::path& content,
                                               const std::filesystem::path& reminders) {
  const auto storage = std::make_shared<ObjectStorage>(folder, content, std::move(signer), controls, clock);
  return std::make_unique<HttpService>(host, port, [storage, reminders](httplib::Server& server) {
    constexpr size_t largestObject = 64 << 20;
    server.set_payload_max_length(largestObject);
    server.set_mount_point("/notifications", reminders);
    server.Put("/.+",
               [storage](const httplib::Request& request, httplib::Response& response,
                         const httplib::ContentReader& read) { storage->Put(request, response, read); });
    server.Get("(.*)/[^/]+/[^/]+/assetbundles_url\\.txt",
               [storage](const auto& request, auto& response) { storage->GetBundlesUrl(request, response); });
    server.Get("/.+", [storage](const auto& request, auto& response) { storage->Get(request, response); });
  });
}

}  // namespace backend
