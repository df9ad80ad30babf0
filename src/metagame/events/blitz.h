#pragma once

#include "metagame/events/events_cache.h"
#include "metagame/model/events/bullseye.h"
#include "net/metagame/request_lanes.h"

namespace configuration {
class IRuntimeConfiguration;
}

namespace metagame {

class MetagameBlitzClient final {
 public:
  explicit MetagameBlitzClient(std::shared_ptr<net::IMetagameClientQueue> queue) : _queue(std::move(queue)) {}

  core::Task<BlitzData> GetBlitz() const;
  core::Task<BlitzSignUpData> SignUpBlitz() const;

 private:
  const std::shared_ptr<net::IMetagameClientQueue> _queue;
};

// The player's blitz event: matches with a league and an entry cost of their own. The cache loads its data
// itself, with the client.
class MetagameBlitzCache final : public MetagameCache<MetagameBlitzCache>, public core::Object {
 public:
  explicit MetagameBlitzCache(std::shared_ptr<const configuration::IRuntimeConfiguration> configuration,
                              std::shared_ptr<const MetagameBlitzClient> client = nullptr)
      : _configuration(std::move(configuration)), _client(std::move(client)) {}

  void UpdateClient(std::shared_ptr<const MetagameBlitzClient> client) { _client = std::move(client); }
  core::Task<> UpdateData();     // no-op without a client
  core::Task<> SignUpOnBlitz();  // called before each match

  bool IsEnabled() const;
  bool IsAvailable() const { return IsEnabled() && _data && _data->BlitzLeague; }
  const std::optional<BlitzData>& GetBlitzData() const { return _data; }
  std::string GetCurrentAvailableID() const { return _data ? _data->Id : ""; }
  // Returns the league of the last sign-up. After a restart, it is the one that the event offers.
  std::string GetBlitzLeague() const {
    return _signUp.League.empty() && IsAvailable() ? _data->BlitzLeague->Type : _signUp.League;
  }

 private:
  const std::shared_ptr<const configuration::IRuntimeConfiguration> _configuration;
  std::shared_ptr<const MetagameBlitzClient> _client;
  std::optional<BlitzData> _data;
  BlitzSignUpData _signUp;
};

}  // namespace metagame
