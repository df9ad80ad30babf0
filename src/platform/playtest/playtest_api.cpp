#include "platform/playtest/playtest_api.h"

#include "engine/http/url.h"
#include "platform/http/platform_service_hosts.h"
#include "platform/service_url.h"

namespace platform {

namespace {

std::string RecordingsOf(const ExperimentMetadata& metadata) {
  return "/experiments/" + metadata.ExperimentId + "/recordings";
}

std::string RecordingPath(const ExperimentMetadata& metadata) {
  return RecordingsOf(metadata) + "/" + metadata.RecordingId;
}

std::string BodyWith(const ExperimentMetadata& metadata) {
  return json::Write(
      json::Object({{"recording", json::From(metadata.ToRawRecording(), {.omitNull = true})}}));
}

}  // namespace

PlaytestAPIRouter::PlaytestAPIRouter(std::shared_ptr<IPlatformLogger> logger,
                                     std::shared_ptr<IPlatformNetworking> networking)
    : _logger(std::move(logger)),
      _networking(std::move(networking)),
      _service(ServiceUrl(PlatformServiceHosts().PlaytestHost)) {}

core::Task<json::Value> PlaytestAPIRouter::Ask(HTTPMethod method, std::string path, NameValues query,
                                               std::optional<std::string> body) const {
  NetworkRequest request{.Method = method, .Url = _service + path};
  request.Body = std::move(body);
  request.QueryParameters = std::move(query);
  const auto response = co_await _networking->SendRequestAsync<json::Value>(std::move(request));
  if (response.Error) throw PlaytestServiceError(response.StatusCode, response.Error->Message);
  co_return response.Data;
}

core::Task<std::vector<RawActiveExperiment>> PlaytestAPIRouter::GetConfig(DeviceInformation device) const {
  NameValues query{{"adid", device.AdvertisingId},
                   {"tenant_id", device.TenantId},
                   {"lib_v", device.SDKVersion},
                   {"ios_v", device.OSVersion},
                   {"game_v", device.AppVersion},
                   {"region", device.RegionCode},
                   {"locale", device.LanguageCode},
                   {"device_model", device.DeviceModel},
                   {"activation_date", device.ActivationDate},
                   {"platform", device.Platform},
                   {"player_id", device.PlayerId},
                   {"fiu", device.FirstInstallId},
                   {"graphics_api", device.GraphicsApi},
                   {"gpu_name", device.GraphicsDeviceName}};
  const json::Value answer = co_await Ask(HTTPMethod::Get, "/config", std::move(query));
  const json::Value offered = answer.At("experiments");
  std::vector<RawActiveExperiment> experiments;
  for (const json::Value& offer : offered.Items()) try {
      const auto experiment = json::Read<RawActiveExperiment>(offer, json::Complete, "experiment");
      const ExperimentMetadata usable(experiment);
      experiments.push_back(experiment);
    } catch (const core::Error& error) {
      _logger->LogError(error, "An experiment can't be read and is left out");
    }
  co_return experiments;
}

core::Task<RawRecording> PlaytestAPIRouter::GetRecording(
    std::shared_ptr<const ExperimentMetadata> metadata) const {
  const json::Value answer = co_await Ask(HTTPMethod::Get, RecordingPath(*metadata));
  const json::Value found = answer.At("recordings");
  if (found.Size() == 0) throw PlaytestServiceError(0, "No recording data found");
  co_return json::Read<RawRecording>(found[0], json::Lenient, "recording");
}

core::Task<> PlaytestAPIRouter::CreateRecording(std::shared_ptr<const ExperimentMetadata> metadata) const {
  return Ask(HTTPMethod::Post, RecordingsOf(*metadata), {}, BodyWith(*metadata)).WithoutValue();
}

core::Task<> PlaytestAPIRouter::UpdateRecording(std::shared_ptr<const ExperimentMetadata> metadata) const {
  return Ask(HTTPMethod::Put, RecordingPath(*metadata), {}, BodyWith(*metadata)).WithoutValue();
}

core::Task<std::string> PlaytestAPIRouter::GetUploadLink(std::shared_ptr<const ExperimentMetadata> metadata,
                                                         std::string fileName) const {
  const json::Value answer =
      co_await Ask(HTTPMethod::Get, RecordingPath(*metadata) + "/url/" + http::PercentEncoded(fileName));
  co_return answer["url"].IsText() ? answer["url"].Text() : "";
}

}  // namespace platform
