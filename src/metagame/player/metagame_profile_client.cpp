/*
 * Builds the profile of one player, from one of two sources. The local player's is put together
 * from the caches and is ready at once; another player's is requested from the back end and read
 * in steps from a single answer: first the plain fields of the FIELDS table, then the title, the
 * league, the deck and the boosters. Both paths fill the same struct, so a new member needs a
 * value in LocalProfile as well as in the reader of the answer.
 */
#include "metagame/player/metagame_profile_client.h"

#include "engine/core/fields.h"
#include "foundation/values/string_extensions.h"
#include "metagame/player/metagame_player_cache.h"

using json::Optional;

// League, ActiveDeck, EquippedTitle and PlayerBooster aren't in this table, because
// GetPlayerProfile reads them separately from other parts of the answer.
FIELDS(metagame::MetagamePlayerProfile, {"name", &R::Name},
       {"providerUserPicURL", &R::ProviderUserPicURL, Optional}, {"trophies", &R::Trophies},
       {"maxTrophies", &R::MaxTrophies}, {"softCurrency", &R::SoftCurrency}, {"totalEarned", &R::TotalEarned},
       {"numberOfWins", &R::Wins}, {"numberOfLosses", &R::Losses}, {"winStreak", &R::WinStreak},
       {"maxWinStreak", &R::MaxWinStreak}, {"createdAt", &R::CreatedAt}, {"vipTier", &R::VIPTier},
       {"club", &R::Club, Optional})

namespace metagame {

// If this version doesn't know the league, only its type is set.
static LeagueInfoHolder LeagueOf(const MetagameConfigCollection& configs, std::string type) {
  const std::vector<LeagueInfoHolder>& leagues = configs.LeaguesConfig->LeaguesInfo();
  const auto league = std::ranges::find(leagues, type, &LeagueInfoHolder::Type);
  // The type may be moved here because the search that compares against it is over.
  return league == leagues.end() ? LeagueInfoHolder{.Type = std::move(type)} : *league;
}

bool MetagamePlayerProfile::IsEarlyAccess() const {
  // The comparison is strict: an account created at exactly this time doesn't count as early.
  static const core::DateTime releaseDate = *core::DateTime::FromDate(2019, 10, 23);
  return CreatedAt < releaseDate;
}

core::Task<MetagamePlayerProfile> MetagameProfileClient::GetPlayerProfile(const std::string& publicId,
                                                                          const ProfileMatch& match) const {
  if (publicId == _caches.Player->PublicId())
    return core::Task<MetagamePlayerProfile>::Completed(LocalProfile());
  json::Value wish = json::Object({{"playerPublicId", publicId}});
  // PlayerTeamPublicId only tells that the caller passed a match. It isn't sent; the match is
  // named by its id and creation time.
  if (foundation::IsEmptyUuid(publicId) && !match.PlayerTeamPublicId.empty()) {
    wish.Set("matchID", match.MatchId);
    wish.Set("matchCreatedAt", match.CreatedAt);
  }
  // The reader captures copies instead of `this`, so the answer can still be read if this client
  // is gone by then.
  return net::ReadAnswer(_client->RequestOffQueueAsync("metagame.playerHandler.getPublicProfile", wish),
                         [configs = _configs, premium = _caches.Premium,
                          configuration = _configuration](const json::Value& data) {
                           auto profile = json::Read<MetagamePlayerProfile>(data, json::Complete, "profile");
                           // A player without a title keeps the default PlayerTitle.
                           if (const json::Value& title = data["equippedTitle"]; title.Size() > 0)
                             profile.EquippedTitle =
                                 json::Read<PlayerTitle>(title, json::Lenient, "profile/equippedTitle");
                           profile.League = LeagueOf(configs, json::ToText(data["league"]["type"]));
                           // This inventory exists only to turn the answer into decks. The profile
                           // shares ownership of the deck it takes, so the deck outlives it.
                           PlayerInventoryCache inventory(configs, premium, configuration);
                           inventory.UpdateCache(data.At("inventory"));
                           profile.ActiveDeck = inventory.GetDecks().at(inventory.ActiveDeckId());
                           // Unlike the inventory above, this cache stays in use as part of the
                           // profile, hence the shared pointer.
                           const auto boosters = std::make_shared<PlayerBoosterInventoryCache>(
                               configs.BoostersConfig, configs.ItemsConfig);
                           boosters->UpdateCache(data.At("inventory"));
                           profile.PlayerBooster = boosters;
                           return profile;
                         });
}

// The numbers and texts are copies of this moment, but PlayerBooster is the live cache itself, so
// later changes to the boosters show through a profile that was returned earlier.
MetagamePlayerProfile MetagameProfileClient::LocalProfile() const {
  const PlayerProfile& player = _caches.Player->Profile();
  return {.Name = player.Name,
          .ProviderUserPicURL = player.ProviderUserPicUrl,
          .League = LeagueOf(_configs, _caches.LeagueType()),
          .Trophies = player.Trophies,
          .MaxTrophies = player.MaxTrophies,
          .SoftCurrency = player.SoftCurrency,
          .TotalEarned = player.TotalEarned,
          .Wins = player.Wins,
          .Losses = player.Losses,
          .WinStreak = player.WinStreak,
          .MaxWinStreak = player.MaxWinStreak,
          .CreatedAt = player.CreatedAt,
          .ActiveDeck = _caches.Inventory->GetDecks().at(_caches.Inventory->ActiveDeckId()),
          .Club = _caches.Club(),
          .VIPTier = player.VIPTier,
          .EquippedTitle = _caches.Titles->EquippedTitle(),
          .PlayerBooster = _caches.Boosters};
}

}  // namespace metagame
