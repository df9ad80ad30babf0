#include "backend/events/quest_limits.h"

#include "backend/bags.h"
#include "backend/clubs/club_slam_cycle.h"
#include "backend/clubs/club_slam_day.h"
#include "backend/events/event_calendar.h"
#include "backend/events/minigames.h"
#include "backend/events/tournaments.h"
#include "backend/events/tower.h"
#include "backend/friends.h"
#include "backend/wallet.h"
#include "configuration/remote_configuration.h"
#include "metagame/model/events/token_events.h"
#include "metagame/model/leagues/metagame_leagues_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/shop/ads_audience.h"

namespace backend {

constexpr int32_t kNoLimit = std::numeric_limits<int32_t>::max();
static constexpr int32_t AnyNumberIf(bool isPossible) { return isPossible ? kNoLimit : 0; }

// The kinds of quests that have a limit. Everybody can do all others as often as they like.
struct QuestLimits::Row {
  std::string_view templateId;
  int32_t (QuestLimits::*limit)() const;
};
const QuestLimits::Row QuestLimits::kRows[] = {
    {"UpgradeItems", &QuestLimits::Upgrades},
    {"SpeedUpChests", &QuestLimits::VideosForBags},
    {"UseEnergyDrinkInMatches", &QuestLimits::EnergyDrinks},
    {"PlayFriendlyMatches", &QuestLimits::FriendlyMatches},
    {"PlayClubSlamMatches", &QuestLimits::SlamMatches},
    {"PlayTournamentMatches", &QuestLimits::TournamentMatches},
    {"WinTournamentMatches", &QuestLimits::TournamentMatches},
    {"PlayGachaMatches", &QuestLimits::AcademyPulls},
    {"PlayTowerOfFortuneMatches", &QuestLimits::Climbs},
    {"PlayPopABarrelMatches", &QuestLimits::BarrelRuns},
    {"PlayFreeKickMatches", &QuestLimits::FreeKicks},
};

QuestLimits::QuestLimits(Player& player, Services& services)
    : _player(player), _services(services), _inventory(player, services) {}

int32_t QuestLimits::Of(std::string_view templateId) const {
  const auto row = std::ranges::find(kRows, templateId, &Row::templateId);
  return row == std::end(kRows) ? kNoLimit : (this->*row->limit)();
}

const configuration::RemoteConfiguration& QuestLimits::Settings() const {
  return _services.documents.Settings();
}
bool QuestLimits::HasReached(std::string_view tourId) const {
  return Wallet(_player).HasReached(tourId, _services);
}

int32_t QuestLimits::Upgrades() const {
  const metagame::ItemConfigCollection& cards = *_services.documents.Configs().ItemsConfig;
  int32_t levels = 0;
  for (const auto& [id, card] : _inventory.items)
    if (cards.HasItem(id)) levels += std::max(cards.GetItemConfig(id).GetMaxLevel() - card.Level, 0);
  return levels;
}

int32_t QuestLimits::VideosForBags() const {
  const bool hasPaid = _player.data["payer"] == json::Value(true),
             hasTags = _player.data["tags"].IsArray() && _player.data["tags"].Size() > 0;
  const bool isOffered = Settings().AdsConfiguration.HasVideos() && Settings().MinMatchesToShowAds >= 0 &&
                         Settings().BagsSpeedUp.Enable &&
                         metagame::SeesAds(Settings(), hasPaid, hasTags,
                                           &configuration::RudaraAdsForPayingPlayers::ShowForBagSpeedUp);
  return isOffered
             ? Settings().BagsSpeedUp.DailyAdsLimit - BagPlaces(_player, _services.clock).CountSpeedUpsToday()
             : 0;
}

int32_t QuestLimits::EnergyDrinks() const {
  if (!Settings().BoostersConfiguration.Enabled) return 0;
  const auto drinks = _inventory.boosters.find(metagame::MetagameBoostersConfig::kEnergyDrinkBoosterId);
  return drinks == _inventory.boosters.end() ? 0 : drinks->second.Quantity;
}

int32_t QuestLimits::FriendlyMatches() const {
  const auto isActive = [&](const std::string& id) {
    const std::optional<Player> one = _services.players.Summary(id);
    return one && one->data["lastLogin"].IsNumber() &&
           IsActive(one->data["lastLogin"].Int(), _services.clock);
  };
  return AnyNumberIf(
      std::ranges::any_of(ExistingPlayers(_services.players, FriendsOf(_player).All()), isActive));
}

// On each day of the slam, each court is free once, and each champion plays once. Second tries cost gems.
int32_t QuestLimits::SlamMatches() const {
  if (ClubIdOf(_player).empty()) return 0;
  const ClubSlamDay today(_services, _player);
  const json::Value courts = today.Courts();
  const std::vector<std::string> champions = OwnedOf("playerCharacter");
  return static_cast<int32_t>(std::min(
      std::ranges::count_if(courts.Items(),
                            [](const json::Value& court) { return court["court_state"] == "Available"; }),
      std::ranges::count_if(champions, [&](const std::string& id) { return !today.HasPlayedToday(id); })));
}

int32_t QuestLimits::TournamentMatches() const {
  return HasReached(_services.documents.Configs().EventsConfig->MinTournamentTourId)
             ? Tournaments(_services, _player).CountMatchesLeft()
             : 0;
}

// Counts only pulls for tickets, as others cost more gems than a quest brings.
int32_t QuestLimits::AcademyPulls() const {
  constexpr std::string_view tickets = "gacha_academy";
  const bool isOpen =
      metagame::MayEnterEvent(tickets, Settings(), [&](std::string_view tour) { return HasReached(tour); });
  return isOpen ? static_cast<int32_t>(Wallet::BalanceOf(_player, tickets)) : 0;
}

// Counts only climbs that are free or for tickets. Whoever is in the tower has to finish there first.
int32_t QuestLimits::Climbs() const {
  if (!metagame::IsTowerOpen(Settings(), [&](std::string_view tour) { return HasReached(tour); })) return 0;
  Tower tower(_services, _player);
  if (tower.run.GameState != metagame::TowerOfFortuneGameState::Finished) return 0;
  const int32_t climbed = tower.run.RefreshEntriesCount(_services.clock.Now());
  return tower.instance.GetRemainingFreeEntries(climbed) + static_cast<int32_t>(tower.Tickets());
}

int32_t QuestLimits::BarrelRuns() const {
  return AnyNumberIf(Minigame::HasDailyTickets(_services, _player, "pop_a_barrel"));
}
int32_t QuestLimits::FreeKicks() const {
  return AnyNumberIf(Minigame::HasDailyTickets(_services, _player, "free_kick"));
}

bool QuestLimits::CanEnter(const std::string& event) const {
  if (event == "club_slam")
    return _services.documents.Configs().ClubsConfig->Enabled && IsSlamRunning(_services) &&
           !ClubIdOf(_player).empty();
  constexpr int64_t day = 86400;
  const CalendarEvent current = FindEvent(_services, event);
  const int64_t now = _services.clock.Now(), midnight = (now / day + 1) * day;
  return IsEventOpen(_services, _player, event) && current.start <= now && midnight <= current.entryLimit;
}

// Second forms of champions are left out: their matches count for the first.
std::vector<std::string> QuestLimits::OwnedOf(std::string_view parameter, int32_t target) const {
  const metagame::MetagameConfigCollection& configs = _services.documents.Configs();
  std::vector<std::string> owned;
  if (parameter == "playerSkin") {
    std::ranges::copy_if(_inventory.skins, std::back_inserter(owned), [&](const std::string& id) {
      return configs.SkinsConfig->HasSkin(id) &&
             _inventory.items.contains(configs.SkinsConfig->GetSkinConfig(id).EquippableItemId);
    });
    return owned;
  }
  if (parameter == "playerStringSkill") {
    for (const std::string& string : OwnedOf("playerString")) {
      const match::SkillsAttributes& skills = configs.ItemsConfig->GetItemConfig(string).Skills;
      if (skills.CriticalBuff.Displayable()) owned.emplace_back("critical");
      if (skills.LongCatch.Displayable()) owned.emplace_back("long_catch");
      if (skills.QuickCatch.Displayable()) owned.emplace_back("quick_catch");
    }
    return owned;
  }
  for (const auto& [id, card] : _inventory.items) {
    if (!configs.ItemsConfig->HasItem(id) || configs.ItemsConfig->IsSecondary(id)) continue;
    const metagame::ItemConfig& config = configs.ItemsConfig->GetItemConfig(id);
    const int32_t copies = _inventory.IsUnlimited(id) ? 1 : target;
    if (parameter == "playerCharacter" ? config.IsCharacter()
                                       : config.IsString() && card.CopiesOwned >= copies)
      owned.push_back(id);
  }
  return owned;
}

}  // namespace backend
