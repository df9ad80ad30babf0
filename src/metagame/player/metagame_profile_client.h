#pragma once

#include "engine/core/date_time.h"
#include "metagame/caches/premium_cache.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/clubs/club.h"
#include "metagame/model/leagues/league_info.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_titles_cache.h"

namespace metagame {

class MetagamePlayerCache;

// What a player's profile shows, for the local player and others.
struct MetagamePlayerProfile {
  std::string Name, ProviderUserPicURL;
  LeagueInfoHolder League;
  int32_t Trophies = 0, MaxTrophies = 0;
  int64_t SoftCurrency = 0;
  uint64_t TotalEarned = 0;
  int32_t Wins = 0, Losses = 0, WinStreak = 0, MaxWinStreak = 0;
  core::DateTime CreatedAt;
  std::shared_ptr<const Deck> ActiveDeck;
  std::optional<ProfileClub> Club;
  int32_t VIPTier = 0;
  PlayerTitle EquippedTitle;
  std::shared_ptr<const PlayerBoosterInventoryCache> PlayerBooster;

  int32_t TotalMatches() const { return Wins + Losses; }
  float WinRatio() const {
    return TotalMatches() ? static_cast<float>(Wins) / static_cast<float>(TotalMatches()) : 0;
  }
  bool IsEarlyAccess() const;  // whether the player started before the game's release
};

// A match of the match log. It identifies an opponent whose id isn't known.
struct ProfileMatch {
  std::string PlayerTeamPublicId, MatchId, CreatedAt;
};

// Loads players' profiles. The local player's comes from the caches, without a request.
class MetagameProfileClient {
 public:
  struct Caches {
    std::shared_ptr<MetagamePlayerCache> Player;
    std::shared_ptr<MetagamePlayerTitlesCache> Titles;
    std::shared_ptr<PlayerInventoryCache> Inventory;
    std::shared_ptr<PlayerBoosterInventoryCache> Boosters;
    std::shared_ptr<const IMetagamePremiumCacheReadonly> Premium;
    std::function<std::string()> LeagueType;           // the local player's
    std::function<std::optional<ProfileClub>()> Club;  // the local player's
  };

  MetagameProfileClient(std::shared_ptr<net::IMetagameClientQueue> client, Caches caches,
                        MetagameConfigCollection configs, Deck::Configuration configuration)
      : _client(std::move(client)),
        _caches(std::move(caches)),
        _configs(std::move(configs)),
        _configuration(std::move(configuration)) {}

  core::Task<MetagamePlayerProfile> GetPlayerProfile(const std::string& publicId,
                                                     const ProfileMatch& match = {}) const;

 private:
  MetagamePlayerProfile LocalProfile() const;

  const std::shared_ptr<net::IMetagameClientQueue> _client;
  const Caches _caches;
  const MetagameConfigCollection _configs;
  const Deck::Configuration _configuration;
};

}  // namespace metagame
