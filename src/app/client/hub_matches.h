#pragma once

#include "app/client/played_match.h"
#include "engine/core/event.h"
#include "ui/framework/client_services.h"
#include "ui/screens/mainhub/hub_matches.h"

namespace app {

class ReplayPlayer;

// What the hub sends its player into.
class HubMatches final : public core::Object, public ui::IHubMatches {
 public:
  // `match` has what all matches of this program share.
  HubMatches(const ui::Services& services, PlayedMatchOptions match,
             std::shared_ptr<const ui::MetagameAudioCollection> sounds);
  ~HubMatches() override;

  core::Task<> Play(std::string tourId) override;
  core::Task<> Rejoin(json::Value match);  // that he has left and that still runs
  bool HasPendingReplay() const override;
  core::Task<> PlayPendingReplay() override;

 private:
  using FindMatch = std::function<core::Task<match::ClientMatch::Settings>()>;
  core::Task<bool> PlayOnce(std::string tourId, FindMatch find);
  core::Task<> UpdatePlayer();

  const ui::Services _services;
  const PlayedMatchOptions _options;
  const std::shared_ptr<const ui::MetagameAudioCollection> _sounds;
  const std::shared_ptr<metagame::ExternalRequestHandler> _requests;
  std::shared_ptr<PlayedMatch> _match;
  std::shared_ptr<ReplayPlayer> _replay;
};

}  // namespace app
