#pragma once

#include "engine/core/date_time.h"
#include "engine/core/ordered_map.h"
#include "metagame/model/downloadable_configs.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/metagame_config_loader.h"
#include "net/metagame/request_lanes.h"

namespace metagame {

// Loads the documents of a session. Unchanged ones come from this installation's copies. All failures are
// reported as net::MetagameClientResponseException, and the copies stay usable.
class MetagameConfigClient final : public core::Object {
 public:
  using Configuration = std::shared_ptr<const configuration::IRuntimeConfiguration>;
  using Times = core::OrderedMap<std::string, core::DateTime>;  // by route; "total_time" covers all of them

  MetagameConfigClient(std::shared_ptr<net::IMetagameClientQueue> queue, DownloadableConfigs documents,
                       Configuration configuration, std::function<core::Task<bool>()> isUpdateAvailable)
      : _queue(std::move(queue)),
        _documents(std::move(documents)),
        _configuration(std::move(configuration)),
        _isUpdateAvailable(std::move(isUpdateAvailable)) {}

  core::Event<const Times&, const Times&> TasksFinished;  // with start and end times

  core::Task<MetagameConfigCollection> GetMetagameConfigsAsync();
  // Loads only the cards. Returns false if there are no new ones; then nothing has changed.
  core::Task<bool> RefreshItemsConfigAsync(std::shared_ptr<ItemConfigCollection> itemsConfig);

 private:
  core::Task<json::Value> Request(std::string route, json::Value parameters = json::Object());
  core::Task<json::Value> RequestFiles(const std::vector<std::string>& names,
                                       const MetagameConfigLoader& copies);
  core::Task<MetagameConfigCollection> GetDocuments();
  core::Task<std::shared_ptr<MetagameTourConfigs>> GetTours();
  core::Task<std::shared_ptr<MetagameAdsConfig>> GetAds();

  const std::shared_ptr<net::IMetagameClientQueue> _queue;
  const DownloadableConfigs _documents;
  const Configuration _configuration;
  const std::function<core::Task<bool>()> _isUpdateAvailable;
  Times _starts, _finishes;
};

}  // namespace metagame
