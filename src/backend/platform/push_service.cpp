#include "backend/platform/accounts.h"
#include "backend/platform/json_route.h"
#include "backend/platform/platform_services.h"
#include "engine/core/files.h"

namespace backend {

namespace {

// push_devices.json in the back end's folder: which devices a push can reach, by the tokens that lead to them, and who
// plays there.
class PushDevices {
 public:
  explicit PushDevices(std::filesystem::path file) : _file(std::move(file)) {
    if (const auto text = core::ReadFile(_file)) _devices = json::Parse(*text, _file.string());
  }

  void Register(const std::string& token, const json::Value& device) {
    const std::lock_guard lock(_mutex);
    if (_devices[token] == device) return;
    json::Value devices = _devices;
    devices.Set(token, device);
    core::ReplaceFile(_file, json::Write(devices, 2));
    _devices = std::move(devices);
  }

 private:
  const std::filesystem::path _file;
  std::mutex _mutex;
  json::Value _devices = json::Object();
};

}  // namespace

void AddPushService(httplib::Server& server, const SharedPlatform& platform) {
  const auto devices = std::make_shared<PushDevices>(platform->data / "push_devices.json");
  server.Post("/apps/([^/]+)/notifiers/([^/]+)/device",
              JsonRoute([platform, devices](const httplib::Request& request) {
                const json::Value wish = BodyOf(request);
                platform->accounts->Require(request, wish.At("user_id").Text());
                const std::string token = wish.At("token").Text();
                if (token.empty()) throw core::Argument("a push needs the device's token");
                json::Value device =
                    json::Object({{"app", request.matches[1].str()}, {"notifier", request.matches[2].str()}});
                for (const char* key : {"user_id", "locale", "region", "tz", "build_n", "adid"})
                  device.Set(key, wish[key]);
                devices->Register(token, device);
                return json::Object();
              }));
}

}  // namespace backend
