#include "platform/configuration/remote_config.h"

#include "engine/core/log.h"
#include "engine/core/preferences.h"
#include "foundation/modules/module_data.h"

namespace platform {

static json::Value ReadContent(const std::string& data) try {
  return data.empty() ? json::Value() : json::Parse(data, "the remote configuration");
} catch (const core::Error& error) {
  logging::Error(error, "The remote configuration can't be read");
  return {};
}

static RemoteConfigOptions Complete(RemoteConfigOptions options, PlatformEnvironment environment) {
  if (!options.HttpClientGet) options.HttpClientGet = foundation::SecureNetworking::Get;
  if (!options.Endpoint.empty()) return options;
  const bool isProduction =
      environment == PlatformEnvironment::Production || environment == PlatformEnvironment::Alpha;
  const json::Value data = foundation::LoadModuleData("RemoteConfigData");
  const json::Value credentials = data[isProduction ? "production" : "staging"];
  for (const auto& [key, target] :
       {std::pair("endpoint", &options.Endpoint), {"user", &options.User}, {"password", &options.Password}})
    *target = json::ToText(credentials[key]);
  return options;
}

RemoteConfig::RemoteConfig(RemoteConfigOptions options, std::shared_ptr<const Identification> identification,
                           std::shared_ptr<const DeviceRecord> device, ApplicationEvents& application,
                           std::shared_ptr<const foundation::IClock> clock)
    : _identification(std::move(identification)),
      _options(Complete(std::move(options), _identification->Environment)),
      _device(std::move(device)),
      _clock(std::move(clock)),
      _dataKey("RemoteConfig.CacheData." + std::string(core::Name(_identification->Environment))),
      _data(core::Preferences::GetText(_dataKey)),
      _content(ReadContent(_data)) {
  application.ApplicationEnteredForeground.Add<&RemoteConfig::Resume>(this);
}

void RemoteConfig::Resume() {
  constexpr int64_t longPause = 660;  // seconds
  if (_clock->Now() - _downloadTime > longPause) Download();
}

json::Value RemoteConfig::Get(std::string_view section) const { return _content[section]; }

void RemoteConfig::SetCustomParameters(const std::string& sender, NameValues parameters) {
  _customParameters[sender] = std::move(parameters);
}

NameValues RemoteConfig::GetQueryParameters() const {
  const Identification& game = *_identification;
  NameValues parameters = {{"region", _device->Region.CountryCode},
                           {"language", _device->Region.LanguageCode},
                           {"os_v", _device->System.Version},
                           {"device_type", _device->Model},
                           {"adid", game.AdId()},
                           {"activation_date", game.FirstInstall.GameInstallDate().Format("yyyy-MM-dd")},
                           {"fiu", game.DeviceId()},
                           {"fresh_install", game.IsFirstSession() ? "True" : "False"},
                           {"platform", "android"},
                           {"lib_v", game.PlatformVersion},
                           {"game_v", game.GameVersion},
                           {"bundle_id", game.BundleId},
                           {"build_n", game.GameBuildNumber == "0" ? "1" : game.GameBuildNumber},
                           {"player_id", game.Player.AccountId},
                           {"project_id", game.ProjectId},
                           {"project_environment", std::string(ToLowercaseString(game.Environment))}};
  for (const auto& [sender, custom] : _customParameters)
    parameters.insert(parameters.end(), custom.begin(), custom.end());
  return parameters;
}

void RemoteConfig::ForceUpdate() {
  _shouldDownloadAgain = _isDownloading;
  Download();
}

void RemoteConfig::Download() {
  if (_isDownloading) return;
  _isDownloading = true;
  _downloadTime = _clock->Now();
  DownloadStarted();
  const foundation::SecureNetworking::Request request{.url = _options.Endpoint,
                                                      .path = "/config",
                                                      .login = _options.User,
                                                      .password = _options.Password,
                                                      .queryParameters = GetQueryParameters()};
  _options.HttpClientGet(request).Then(this, [this](const core::Task<http::Response>& download) {
    if (!download.HasSucceeded()) return Take(false, "");
    Take(foundation::SecureNetworking::IsSuccess(download.Get()), download.Get().body);
  });
}

void RemoteConfig::Take(bool isSuccess, const std::string& text) {
  _isDownloading = false;
  if (std::exchange(_shouldDownloadAgain, false)) return Download();  // this answer is outdated
  if (!isSuccess) return DownloadFailed(text);
  UpdateLocalConfig(text);
  DownloadFinished();
}

void RemoteConfig::UpdateLocalConfig(const std::string& newData) {
  if (newData == _data) return ConfigUnchanged();
  _data = newData;
  _content = ReadContent(_data);
  core::Preferences::SetText(_dataKey, _data);
  core::Preferences::Save();
  ConfigChanged();
}

}  // namespace platform
