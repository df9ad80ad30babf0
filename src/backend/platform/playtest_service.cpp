#include "backend/controls.h"
#include "backend/platform/json_route.h"
#include "backend/platform/platform_services.h"
#include "engine/core/files.h"
#include "engine/http/url.h"
#include "foundation/security/request_signer.h"

namespace backend {

namespace {

namespace fs = std::filesystem;

class Recordings {
 public:
  explicit Recordings(fs::path folder) : _folder(std::move(folder)) {}

  json::Value Read(const std::string& experiment, const std::string& id) const {
    const auto text = core::ReadFile(FileOf(experiment, id));
    if (!text) throw HttpRefusal(404, "there is no such recording");
    return json::Parse(*text, id);
  }
  json::Value Create(const std::string& experiment, const json::Value& recording) {
    const std::lock_guard lock(_mutex);
    const fs::path file = FileOf(experiment, recording.At("id").Text());
    if (fs::exists(file)) throw HttpRefusal(409, "the recording is known");
    fs::create_directories(file.parent_path());
    core::ReplaceFile(file, json::Write(recording));
    return recording;
  }
  json::Value Replace(const std::string& experiment, const std::string& id, const json::Value& recording) {
    const std::lock_guard lock(_mutex);
    Read(experiment, id);
    if (recording.At("id").Text() != id) throw HttpRefusal(400, "that is another recording");
    core::ReplaceFile(FileOf(experiment, id), json::Write(recording));
    return recording;
  }

 private:
  fs::path FileOf(const std::string& experiment, const std::string& id) const {
    if (!core::IsPlainFileName(experiment) || !core::IsPlainFileName(id))
      throw HttpRefusal(404, "there is no such recording");
    return _folder / experiment / (id + ".json");
  }

  const fs::path _folder;
  std::mutex _mutex;
};

json::Value Listed(json::Value recording) {
  return json::Object({{"recordings", json::Array({std::move(recording)})}});
}

// Returns a signed address for uploading this one file. It needs no login and is valid for 15 minutes.
std::string AddressFor(const Platform& platform, std::string path) {
  const UploadPlace& storage = platform.uploads;
  const core::Environment::Address& games = storage.forGames;
  // Games know that names under .localhost lead to this machine, but no certificate covers them.
  std::string scheme = "http://", host = "playtest.localhost:" + std::to_string(storage.port);
  if (games.secure) {
    constexpr uint16_t httpsPort = 443;  // clients leave it out
    scheme = "https://";
    host = games.port == httpsPort ? games.host : games.host + ":" + std::to_string(games.port);
    path = "/playtest" + path;
  }
  const foundation::RequestSigner signer(storage.accessKey, storage.secretKey);
  const std::string time = core::DateTime::FromUnixSeconds(platform.clock.Now()).Format("yyyyMMddTHHmmssZ");
  std::string address = scheme + host + path;
  char before = '?';
  for (const auto& [name, value] : signer.Presign({"PUT", path, {}, {{"host", host}}}, time, 15 * 60)) {
    address += before + name + "=" + http::PercentEncoded(value);
    before = '&';
  }
  return address;
}

}  // namespace

// Tells clients which test sessions to film, and where to upload the films. Operators write
// content/playtest/experiments.json; what is known about each recording is in
// playtest/<experiment>/<recording>.json in the back end's folder.
void AddPlaytestService(httplib::Server& server, const SharedPlatform& platform) {
  const auto recordings = std::make_shared<Recordings>(platform->data / "playtest");
  const auto experiments = [platform] {
    return OperatorsFile(platform->content / "playtest" / "experiments.json");
  };
  server.Get("/config", JsonRoute([experiments](const httplib::Request&) { return experiments(); }));
  server.Post(
      "/experiments/([^/]+)/recordings",
      DispensableRoute(platform->controls, [experiments, recordings](const httplib::Request& request) {
        const std::string experiment = request.matches[1];
        const json::Value offered = experiments().At("experiments");
        if (std::ranges::none_of(offered.Items(),
                                 [&](const json::Value& each) { return each["id"] == experiment; }))
          throw HttpRefusal(404, "there is no such experiment");
        return Listed(recordings->Create(experiment, BodyOf(request).At("recording")));
      }));
  const std::string recording = "/experiments/([^/]+)/recordings/([^/]+)";
  server.Get(recording, JsonRoute([recordings](const httplib::Request& request) {
               return Listed(recordings->Read(request.matches[1], request.matches[2]));
             }));
  server.Put(recording, DispensableRoute(platform->controls, [recordings](const httplib::Request& request) {
               return Listed(recordings->Replace(request.matches[1], request.matches[2],
                                                 BodyOf(request).At("recording")));
             }));
  server.Get(
      recording + "/url/([^/]+)", JsonRoute([platform, recordings](const httplib::Request& request) {
        const std::string experiment = request.matches[1], id = request.matches[2], file = request.matches[3];
        recordings->Read(experiment, id);
        if (!core::IsPlainFileName(file)) throw HttpRefusal(404, "that is no file's name");
        return json::Object({{"url", AddressFor(*platform, "/" + experiment + "/" + id + "/" + file)}});
      }));
}

}  // namespace backend
