/*
 * Gathers gems from matches in a badge that the player then claims, level by level. The
 * constructor reads the current badge and the previous one from the player's document, and the
 * methods that change them write both back through Save. Fill adds a match's points; once
 * UseLastChance has marked the badge, the next Fill restarts it and sets the old one aside. Claim
 * can therefore still honour an order for either of them.
 */
#include "backend/shop/champion_badges.h"

#include "backend/events/event_calendar.h"
#include "backend/refusal.h"
#include "backend/shop/offers.h"
#include "backend/wallet.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/metagame_config_collection.h"

namespace backend {

using foundation::TarrowCodes;

constexpr const char *kBadge = "championBadge", *kOffered = "championBadgeOffered";

static CalendarEvent EventOf(const Services& services) { return FindEvent(services, "champion_badge"); }

json::Value ChampionBadgeEvents(const Services& services) {
  const CalendarEvent event = EventOf(services);
  const json::Value type =
      json::Object({{"HardCurrencyPerPointMultiplier", event.rule.At("gemsPerPointMultiplier")}});
  // Clients get the last second of the event, not the first one after it: an end of 1000 is sent
  // as 999.
  const json::Value instance = json::Object({{"startTime", Clock::ToText(event.start)},
                                             {"endTime", Clock::ToText(event.end - 1)},
                                             {"eventType", "moreGems"}});
  return json::Object(
      {{"eventTypes", json::Object({{"moreGems", type}})}, {"events", json::Array({instance})}});
}

ChampionBadges::ChampionBadges(Services& services, Player& player) : _services(services), _player(player) {
  // Without a stored badge the optional stays empty, which the other methods take as "no badge". A
  // replaced tour reaches the document only with the next Save.
  const auto read = [&](const char* key, auto& badge) {
    const json::Value* const state = player.data.Find(key);
    if (!state) return;
    badge = metagame::PlayerChampionBadge::Read(*state);
    if (!Config().ChampionBadgesPerTour().contains(badge->TourId))  // operators have removed it
      badge->TourId = ShopTour(services, player);
  };
  read(kBadge, _badge);
  read(kOffered, _offered);
}

const metagame::MetagameChampionBadgeConfig& ChampionBadges::Config() const {
  return *_services.documents.Configs().ChampionBadgeConfig;
}

// Needs a badge, so callers test `_badge` first. A maximum of 0 or less means that refusals have
// no limit; with 3, the third used last chance ends it. Fill then no longer restarts the badge.
bool ChampionBadges::HasRefusedForGood() const {
  const int32_t most = Config().GetMaxRefuseCount(_badge->Level);
  return _badge->UsedLastChance && most > 0 && _badge->RefuseCount >= most;
}

json::Value ChampionBadges::Answer() const {
  return _badge && Config().Enabled() && !HasRefusedForGood() ? _badge->ToJson() : json::Value();
}

// Needs a badge. An empty `_offered` must be removed from the document, or the next constructor
// would bring back a badge that was already paid out.
void ChampionBadges::Save() {
  _player.data.Set(kBadge, _badge->ToJson());
  if (_offered)
    _player.data.Set(kOffered, _offered->ToJson());
  else
    _player.data.Remove(kOffered);
}

void ChampionBadges::Fill(int32_t points) {
  if (!Config().Enabled() || _player.data["numberOfWins"].Int() < Config().MinWinCountOnboarding ||
      (_badge && HasRefusedForGood()))
    return;
  const std::string& tour = ShopTour(_services, _player);
  if (!_badge) _badge.emplace().BeginLevel(Config(), 0, tour);
  // The player let the last chance go by, so the same level starts over. The copy has to be made
  // before BeginLevel overwrites the badge; a free one has no order that could still arrive.
  if (_badge->UsedLastChance) {
    if (!_badge->Definition(Config()).IsFree()) _offered = _badge;
    _badge->BeginLevel(Config(), _badge->Level, tour);
  }
  const CalendarEvent event = EventOf(_services);
  const int64_t now = _services.clock.Now();
  // Before the event starts its rule doesn't apply yet: with a multiplier of 2, points count once
  // until the second of the start and double from then on.
  const double multiplier = now < event.start ? 1 : event.rule.At("gemsPerPointMultiplier").Real();
  _badge->Fill(Config(), points, static_cast<float>(multiplier), now);
  Save();
}

void ChampionBadges::UseLastChance() {
  // Sets the flag and tests its old value in one step, so a repeated call for the same badge
  // doesn't count as another refusal.
  if (!_badge || std::exchange(_badge->UsedLastChance, true)) return;
  ++_badge->RefuseCount;
  Save();
}

void ChampionBadges::Claim(const std::string& sku) {
  if (!_badge) throw Refusal(TarrowCodes::NotFound, "the player has no champion badge");
  // An order may arrive after a match has restarted the badge: the player gets what they have paid for.
  int32_t gems = 0;
  // Takes the larger of the badges that fit, not their sum. If the current one holds 40 gems of a
  // needed 50 and the previous one 80 under the same product, the player gets 80. Enabled isn't
  // asked, so a paid order still goes through after badges were switched off.
  for (const auto& badge : {_badge, _offered}) {
    if (!badge) continue;
    const metagame::ChampionBadge& its = badge->Definition(Config());
    if (its.ProductSKU == sku && badge->HardCurrency >= its.MinHardCurrency)
      gems = std::max(gems, badge->HardCurrency);
  }
  if (gems == 0) throw Refusal(TarrowCodes::Forbidden, "the badge has another price, or too few gems");
  Wallet(_player).Add("hardCurrency", gems);
  _badge->BeginLevel(Config(), _badge->Level + 1, ShopTour(_services, _player));
  _badge->RefuseCount = 0;
  // Forgotten with any claim, so that the previous badge can't be paid out a second time.
  _offered.reset();
  Save();
}

}  // namespace backend
