/*
 * Downloads the configuration of a session and joins it into one MetagameConfigCollection. For
 * each document it sends the hash of the local copy, and the answer decides whether the new
 * document or the copy is loaded. Tours and ads come from routes of their own and are added after
 * the documents. Request notes start and end times by route, which GetMetagameConfigsAsync hands
 * to TasksFinished once everything has succeeded.
 */
#include "metagame/metagame_config_client.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/log.h"
#include "foundation/network/tarrow_codes.h"
#include "metagame/model/config_copies.h"

namespace metagame {

static constexpr const char* kTotalTime = "total_time";
static constexpr const char* kDocuments = "metagame.metagameHandler.get";

// The codes are "DOZ-200" for a new version, and "DOZ-304" if the copy is up to date.
static bool HasCode(const json::Value& document, std::string_view code) {
  // Looks for the digits anywhere in the text. A code that isn't a text matches nothing.
  const json::Value& answered = document["code"];
  return answered.IsText() && answered.Text().find(code) != std::string::npos;
}

// Takes its arguments by value, because the coroutine needs the route again after the wait.
core::Task<json::Value> MetagameConfigClient::Request(std::string route, json::Value parameters) {
  _starts[route] = core::DateTime::Now();
  json::Value answer = co_await _queue->RequestOffQueueAsync(route, parameters);
  _finishes[route] = core::DateTime::Now();
  co_return answer;
}

// Not a coroutine itself: the hashes are complete before Request gets them, so `names` and
// `copies` aren't needed during the wait.
core::Task<json::Value> MetagameConfigClient::RequestFiles(const std::vector<std::string>& names,
                                                           const MetagameConfigLoader& copies) {
  json::Value hashes = json::Object();
  for (const std::string& name : names) hashes.Set(name, copies.GetHash(name));
  return Request(kDocuments, json::Object({{"files", hashes}}));
}

core::Task<MetagameConfigCollection> MetagameConfigClient::GetDocuments() {
  const std::vector<std::string> names = _documents.GetAllConfigs();
  MetagameConfigLoader loader(names);
  const json::Value answer = co_await RequestFiles(names, loader);
  std::string refusal;
  // Goes through all names before throwing, so that each missing document gets its own log line.
  // With several refusals, the exception carries the code of the last one.
  for (const std::string& name : names) {
    const json::Value& document = answer["files"][name];
    if (HasCode(document, "200")) {
      loader.LoadConfig(name, document);
    } else if (HasCode(document, "304")) {
      loader.LoadLocalConfig(name);
    } else {
      logging::Error("configName: {name} not found", {name});
      refusal = document["code"].IsText() ? document["code"].Text()
                                          : std::string(foundation::TarrowCodes::Internal);
    }
  }
  if (!refusal.empty())
    throw net::MetagameClientResponseException(kDocuments,
                                               {refusal, "Failed retrieving metagameConfig", answer});
  MetagameConfigCollection configs;
  ReadDownload(loader, names, [&] { configs.UpdateConfigs(loader, _documents, _configuration); });
  co_return configs;
}

core::Task<std::shared_ptr<MetagameTourConfigs>> MetagameConfigClient::GetTours() {
  const char* route = "metagame.metagameHandler.getSegmentedConfigs";
  const json::Value answer = co_await Request(route);
  // The function holds its own pointer to the configuration and reads the flag whenever it is
  // called, instead of fixing its value now.
  const auto tours = std::make_shared<MetagameTourConfigs>([configuration = _configuration] {
    return configuration->RemoteConfiguration().GrandTourConfiguration.Enabled;
  });
  tours->UpdateConfig(answer["toursConfig"]);
  if (tours->GetTours(true).empty())
    throw net::MetagameClientResponseException(
        route, {std::string(foundation::TarrowCodes::Internal), "Invalid tourConfig retrieved", answer});
  co_return tours;
}

core::Task<std::shared_ptr<MetagameAdsConfig>> MetagameConfigClient::GetAds() {
  const json::Value answer = co_await Request("metagame.gameAdsHandler.getAdsConfig");
  const auto ads = std::make_shared<MetagameAdsConfig>();
  ads->UpdateConfig(answer["adsConfig"]);
  co_return ads;
}

core::Task<MetagameConfigCollection> MetagameConfigClient::GetMetagameConfigsAsync() {
  _starts[kTotalTime] = core::DateTime::Now();
  const auto ads = GetAds();
  const auto tours = GetTours();
  const auto documents = GetDocuments();
  const auto isUpdateAvailable = _isUpdateAvailable();
  // The documents are awaited first because they supply the collection that the other answers are
  // written into. An exception from any of the four tasks skips the total end time and the event.
  MetagameConfigCollection configs = co_await documents;
  configs.TourConfig = co_await tours;  // the tours for this player's group
  configs.AdsConfig = co_await ads;
  configs.VersionConfig->GameUpdateAvailable = co_await isUpdateAvailable;
  _finishes[kTotalTime] = core::DateTime::Now();
  TasksFinished(_starts, _finishes);
  co_return configs;
}

core::Task<bool> MetagameConfigClient::RefreshItemsConfigAsync(
    std::shared_ptr<ItemConfigCollection> itemsConfig) {
  const std::vector<std::string>& names = _documents.ItemConfigs;
  MetagameConfigLoader loader(names);
  const json::Value answer = co_await RequestFiles(names, loader);
  const json::Value& files = answer["files"];
  const auto isNew = [&](const std::string& name) { return HasCode(files[name], "200"); };
  const auto isKnown = [&](const std::string& name) { return isNew(name) || HasCode(files[name], "304"); };
  // One new document is enough, but all must be answered with 200 or 304. For three names, 200,
  // 304, 304 goes on; 304 three times, or 200, 304 and another code, returns false without an
  // exception.
  if (!std::ranges::all_of(names, isKnown) || std::ranges::none_of(names, isNew)) co_return false;
  // Unchanged documents are loaded too, because the merge below is given all names.
  for (const std::string& name : names)
    isNew(name) ? loader.LoadConfig(name, files[name]) : loader.LoadLocalConfig(name);
  ReadDownload(loader, names,
               [&] { itemsConfig->UpdateConfig(MetagameConfigHelper::MergeConfigs(names, loader)); });
  co_return true;
}

}  // namespace metagame
