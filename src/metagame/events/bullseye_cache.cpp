#include "metagame/events/bullseye_cache.h"

#include "engine/core/fields.h"
#include "foundation/time/clock.h"
#include "metagame/model/items/item_names.h"
#include "metagame/model/matches/metagame_tour_configs.h"

namespace {

struct Answer {
  metagame::Bullseye bullseye;
  core::DateTime start, open, close, end;
  std::vector<std::string> ticketPacks;
  std::vector<metagame::BullseyeRewards> rewards;
};

struct Update {
  std::optional<bool> active;
  std::optional<int32_t> tickets, matches, highscore;
};

// Documents name rarities in any letter case.
struct Reward : metagame::BullseyeRewards {
  core::OrderedMap<std::string, int32_t> items;
};

void ReadReward(const json::Place& place, const json::Value& value, metagame::BullseyeRewards& target) {
  Reward reward;
  reward.State = "notavailable";
  json::ReadInto(place, value, reward);
  for (const auto& [rarity, count] : reward.items)
    reward.Items.Add(metagame::MetagameItemRarityExtensions::GetRarity(rarity), count);
  target = std::move(reward);
}
json::Value WriteReward(const metagame::BullseyeRewards&) { return {}; }  // never written

}  // namespace

FIELDS(Reward, {"state", &R::State, json::Optional}, {"score", &R::Score, json::Optional},
       {"bagType", &R::BagType, json::Optional}, {"softCurrency", &R::SoftCurrency, json::Optional},
       {"hardCurrency", &R::HardCurrency, json::Optional}, {"items", &R::items, json::Optional},
       {"fixedItems", &R::FixedItems, json::Optional})
JSON_TYPE(metagame::BullseyeRewards, ReadReward, WriteReward)
FIELDS(metagame::Bullseye, {"active", &R::Active, json::Optional}, {"tickets", &R::Tickets, json::Optional},
       {"ticketsFree", &R::TicketsFree, json::Optional}, {"matches", &R::MatchCount, json::Optional},
       {"highscore", &R::Highscore, json::Optional}, {"id", &R::Id, json::Optional},
       {"name", &R::Name, json::Optional}, {"hasPendingRewards", &R::HasPendingRewards, json::Optional})
FIELDS(Answer, {"startDate", &R::start}, {"openDate", &R::open}, {"closeDate", &R::close},
       {"endDate", &R::end}, {"ticketPacks", &R::ticketPacks, json::Optional},
       {"rewards", &R::rewards, json::Optional})
FIELDS(Update, {"active", &R::active, json::Optional}, {"tickets", &R::tickets, json::Optional},
       {"matches", &R::matches, json::Optional}, {"highscore", &R::highscore, json::Optional})

FIELDS(metagame::SuperBullseyeMatchProgress, {"Score", &R::Score}, {"BallsUsed", &R::BallsUsed},
       {"HardCurrencyCost", &R::HardCurrencyCost})
FIELDS(metagame::SuperBullseyeMatchMetadata, {"MatchCount", &R::MatchCount}, {"EntryType", &R::EntryType},
       {"RegularProgress", &R::RegularProgress}, {"ContinueProgress", &R::ContinueProgress})
FIELDS(metagame::MiniGameLatestMatchSummary, {"ContinueCount", &R::ContinueCount},
       {"PremiumRoundsCount", &R::PremiumRoundsCount}, {"MatchMetadata", &R::MatchMetadata})
FIELDS(metagame::BullseyeMatchInfo, {"matchId", &R::MatchId, json::Optional},
       {"region", &R::Region, json::Optional}, {"ip", &R::Ip, json::Optional},
       {"proxyAddress", &R::ProxyAddress, json::Optional}, {"port", &R::Port},
       {"protocolConfig", &R::ProtocolConfig, json::Optional},
       {"gameplayConfig", &R::GameplayConfig, json::Optional})

namespace metagame {

void MetagameBullseyeCache::UpdateCache(const json::Value& data) {
  constexpr json::Options allOrNull{.ignoreCase = true, .complete = true, .nullClears = true};
  const json::Value match = data["latestMatchSummary"], event = data["bullseye"],
                    changes = data["bullseyeupdate"];
  auto latestMatch = _latestMatch;
  if (match.IsObject())
    latestMatch = json::Read<MiniGameLatestMatchSummary>(match, allOrNull, "latest match");
  auto bullseye = _bullseye;
  Answer answer;
  if (event.IsObject()) {
    answer = json::Read<Answer>(event, json::Complete, "bullseye");
    bullseye = json::Read<Bullseye>(event, json::Complete, "bullseye");
    bullseye->StartTime = answer.start.UnixSeconds();
    bullseye->OpenTime = answer.open.UnixSeconds();
    bullseye->CloseTime = answer.close.UnixSeconds();
    bullseye->EndTime = answer.end.UnixSeconds();
  }
  if (changes.IsObject() && bullseye) {
    const auto update = json::Read<Update>(changes, json::Lenient, "bullseye update");
    bullseye->Active = update.active.value_or(bullseye->Active);
    bullseye->Tickets = update.tickets.value_or(bullseye->Tickets);
    bullseye->MatchCount = update.matches.value_or(bullseye->MatchCount);
    bullseye->Highscore = update.highscore.value_or(bullseye->Highscore);
  }

  _latestMatch = std::move(latestMatch);
  _bullseye = std::move(bullseye);
  if (event.IsObject()) {
    _ticketPacks = std::move(answer.ticketPacks);
    _rewards = std::move(answer.rewards);
  }
  if (event.IsObject() || changes.IsObject()) NotifyObservers();
}

bool MetagameBullseyeCache::IsLastHours() const {
  return _bullseye && BullseyeExtensions::IsLastHours(*_bullseye, *_services.clock,
                                                      _services.config->BullseyeLastHoursToEnd);
}

int64_t MetagameBullseyeCache::TimeLeft() const {
  if (!_bullseye) return 0;
  const int64_t toClose = BullseyeExtensions::EventTimeLeft(*_bullseye, *_services.clock);
  return toClose > 0 ? toClose : BullseyeExtensions::TicketExpireTimeLeft(*_bullseye, *_services.clock);
}

const TourConfig& MetagameBullseyeCache::MinBullseyeTour() const {
  return _services.tours->GetTourById(_services.config->MinBullseyeTourId);
}

bool MetagameBullseyeCache::UnlockedBullseye() const {
  return _services.player->HighestUnlockedTour() >= MinBullseyeTour();
}

std::string MetagameBullseyeCache::KeyOf(Notice notice) const {
  return (notice == Notice::NewEvent ? "bullseye_new_event_" : "bullseye_last_hours_") + _bullseye->Id;
}

bool MetagameBullseyeCache::HasSeen(Notice notice) const {
  return _bullseye && _services.seen->HasSeen(KeyOf(notice));
}

void MetagameBullseyeCache::SetSeen(Notice notice, bool seen) {
  if (_bullseye) _services.seen->MarkSeen(KeyOf(notice), seen);
}

void MetagameBullseyeCache::SpendTicket() {
  if (_bullseye) --(_bullseye->TicketsFree > 0 ? _bullseye->TicketsFree : _bullseye->Tickets);
}

void MetagameBullseyeCache::AddTickets(int32_t tickets) {
  if (!_bullseye || tickets < 1) return;
  _bullseye->Tickets += tickets;
  NotifyObservers();
  AddedTickets(_bullseye->Tickets);
}

void MetagameBullseyeCache::UpdateHighscore(int32_t score) {
  if (_bullseye) _bullseye->Highscore = std::max(_bullseye->Highscore, score);
}

}  // namespace metagame
