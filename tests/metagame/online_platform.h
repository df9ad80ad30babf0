#pragma once

#include "engine/core/environment.h"
#include "engine/device/secret_store.h"
#include "metagame/online_player.h"
#include "platform/orvane_platform_builder.h"

namespace metagame {

// The platform on an online player's device, with the services that the test chooses:
//
//   OnlinePlatform device(*backend, player, [](auto& builder) { builder.WithUserReport(); });
//   device->Account->IsAuthenticated();  // once the back end has answered
//
// Each device has a data folder of its own, and several may be there at once. They share the preferences.
class OnlinePlatform {
 public:
  using Choose = std::function<void(platform::OrvanePlatformBuilder& builder)>;

  OnlinePlatform(const backend::Backend& backend, const OnlinePlayer& player, Choose choose = nullptr)
      : OnlinePlatform(backend, player.id, player.accessToken, std::move(choose)) {}
  OnlinePlatform(const backend::Backend& backend, std::string playerId, std::string accessToken,
                 Choose choose = nullptr)
      : _id(std::move(playerId)), _accessToken(std::move(accessToken)), _choose(std::move(choose)) {
    static int devices = 0;
    _folder = core::Folders::Data() / ("device" + std::to_string(++devices));
    std::filesystem::create_directories(_folder);
    core::Environment::Set("platform", {"platform.localhost", backend.PlatformPort()});
    Build();
  }
  ~OnlinePlatform() { End(); }

  platform::IOrvanePlatform* operator->() const { return _platform.get(); }
  platform::IOrvanePlatform& operator*() const { return *_platform; }
  const std::filesystem::path& Folder() const { return _folder; }

  void Restart() {
    End();
    Build();
  }
  // Restarts the platform as if the program had been killed, so that nothing of what happens at its end
  // counts.
  void RestartKilled() {
    const std::filesystem::path copy = _folder.string() + ".killed";
    std::filesystem::copy(_folder, copy, std::filesystem::copy_options::recursive);
    End();
    std::filesystem::remove_all(_folder);
    std::filesystem::rename(copy, _folder);
    Build();
  }

 private:
  void Build() {
    const std::filesystem::path usual = core::Folders::Data();
    const core::Environment::Address services = core::Environment::At("platform");
    core::Folders::SetData(_folder);
    core::Environment::Set("platform", services);
    std::filesystem::create_directories(_folder / "device");
    platform::OrvanePlatformBuilder builder({.ProjectId = "courtfall"},
                                            device::MakeSecretStore(_folder / "device"));
    builder.WithPlayer(_id, _accessToken).WithCustomStoragePath(_folder / "player");
    if (_choose) _choose(builder);
    _platform = builder.Build();
    platform::OrvanePlatform::ResetState();  // others may be built beside this one
    core::Folders::SetData(usual);
  }
  void End() {
    if (const auto platform = std::exchange(_platform, nullptr)) platform->Dispose();
  }

  const std::string _id, _accessToken;
  const Choose _choose;
  std::filesystem::path _folder;
  std::shared_ptr<platform::IOrvanePlatform> _platform;
};

}  // namespace metagame
