#pragma once

#include "metagame/caches/player_tokens_cache.h"
#include "metagame/events/events_cache.h"
#include "metagame/model/events/gacha.h"
#include "metagame/player/metagame_player_cache.h"
#include "net/metagame/request_lanes.h"

namespace metagame {

// The academy that runs, and how far the player is in it.
class MetagameGachaCache final : public MetagameCache<MetagameGachaCache>,
                                 public IUpdatableCache,
                                 public IPlayerTokensAvailability,
                                 public core::Object {
 public:
  struct Services {
    std::shared_ptr<const MetagamePlayerCache> player;
    std::shared_ptr<const foundation::IClock> clock;
    std::shared_ptr<const configuration::IRuntimeConfiguration> configuration;
    std::shared_ptr<IMetagameLifetimeEvents> seen;
  };
  bool IsVideoSeenThisSession = false;

  explicit MetagameGachaCache(Services services) : _services(std::move(services)) {}

  void UpdateCache(const json::Value& data) override;  // {"response"}: null when there is no academy
  void UpdatePlayerGachaInformation(PlayerGachaInformation player);

  const std::optional<metagame::GachaInstance>& GachaInstance() const { return _instance; }
  bool IsAvailable() const;
  bool CheckEventAvailability() const override { return IsAvailable(); }
  std::string TokenKind() const override { return "gacha_academy"; }
  bool IsUnlocked() const { return _services.player->HasUnlockedTour(Configuration().TourIdToUnlock); }
  bool IsTicketPurchaseAvailable() const;  // they aren't sold any more shortly before its end
  bool IsTicketPopupEnabled() const { return Configuration().BuyTicketPopupEnabled; }
  bool IsMultiPullEnabled() const { return Configuration().MultiPullEnabled; }
  bool IsOnFinal24Hours() const { return _instance && SecondsToEnd() <= 86400; }
  int64_t SecondsToEnd() const;  // negative after it; 0 without an academy
  bool PlayerHasEnoughTicketsToPlay(const IPlayerTokensCache& tokens) const;

  bool HasSeenGachaTutorial() const { return _services.seen->HasSeen("gacha_tutorial"); }
  void SetSeenGachaTutorial() { _services.seen->MarkSeen("gacha_tutorial"); }
  bool HasSeenIntroVideo() const { return _services.seen->HasSeen("GachaRouletteIntroVideo"); }
  void SetSeenIntroVideo() {
    _services.seen->MarkSeen("GachaRouletteIntroVideo");
    IsVideoSeenThisSession = true;
  }

 private:
  const configuration::GachaConfiguration& Configuration() const {
    return _services.configuration->RemoteConfiguration().GachaConfiguration;
  }
  bool IsRunningIn(int64_t seconds) const;

  const Services _services;
  std::optional<metagame::GachaInstance> _instance;
};

class MetagameGachaClient final {
 public:
  MetagameGachaClient(std::shared_ptr<net::IMetagameClientQueue> queue,
                      std::shared_ptr<MetagameGachaCache> gacha)
      : _queue(std::move(queue)), _gacha(std::move(gacha)) {}

  // What was drawn is drawn, also when the token cancels the task.
  core::Task<GachaPrizeDrawResponseDTO> RequestDrawGachaPrizeAsync(core::CancelToken token = {});
  core::Task<GachaNewDrawResponseDTO> RequestDrawGachaPrizesAsync(int32_t pulls,
                                                                  core::CancelToken token = {});

 private:
  const std::shared_ptr<net::IMetagameClientQueue> _queue;
  const std::shared_ptr<MetagameGachaCache> _gacha;
};

}  // namespace metagame
