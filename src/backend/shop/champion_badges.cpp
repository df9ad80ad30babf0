#include "backend/shop/champion_badges.h"

#include "backend/refusal.h"
#include "backend/wallet.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/metagame_config_collection.h"

namespace backend {

using foundation::TarrowCodes;

constexpr const char* kBadge = "championBadge";

ChampionBadges::ChampionBadges(Services& services, Player& player) : _services(services), _player(player) {
  if (const json::Value* badge = player.data.Find(kBadge))
    _badge = metagame::PlayerChampionBadge::Read(*badge);
}

const metagame::MetagameChampionBadgeConfig& ChampionBadges::Config() const {
  return *_services.documents.Configs().ChampionBadgeConfig;
}

bool ChampionBadges::HasRefusedForGood() const {
  const int32_t most = Config().GetMaxRefuseCount(_badge->Level);
  return _badge->UsedLastChance && most > 0 && _badge->RefuseCount >= most;
}

json::Value ChampionBadges::Answer() const {
  return _badge && Config().Enabled() && !HasRefusedForGood() ? _badge->ToJson() : json::Value();
}

std::string ChampionBadges::Sku() const { return _badge ? _badge->Definition(Config()).ProductSKU : ""; }

void ChampionBadges::Save() { _player.data.Set(kBadge, _badge->ToJson()); }

void ChampionBadges::Fill(int32_t points) {
  if (!Config().Enabled() || _player.data["numberOfWins"].Int() < Config().MinWinCountOnboarding ||
      (_badge && HasRefusedForGood()))
    return;
  const std::string& tour = Wallet(_player).HighestTour(_services).TourId;
  if (!_badge) _badge.emplace().BeginLevel(Config(), 0, tour);
  // Until the next match he may still pay for what he has let go.
  if (_badge->UsedLastChance) _badge->BeginLevel(Config(), _badge->Level, tour);
  constexpr float multiplier = 1;  // there are no events for it
  _badge->Fill(Config(), points, multiplier, _services.clock.Now());
  Save();
}

void ChampionBadges::UseLastChance() {
  if (!_badge || std::exchange(_badge->UsedLastChance, true)) return;
  ++_badge->RefuseCount;
  Save();
}

void ChampionBadges::Claim(bool hasPaid) {
  if (!_badge) throw Refusal(TarrowCodes::NotFound, "the player has no champion badge");
  const metagame::ChampionBadge& badge = _badge->Definition(Config());
  if (!hasPaid && (!badge.IsFree() || _badge->HardCurrency < badge.MinHardCurrency))
    throw Refusal(TarrowCodes::Forbidden, "the badge has a price, or too few gems");
  Wallet wallet(_player);
  wallet.Add("hardCurrency", _badge->HardCurrency);
  _badge->BeginLevel(Config(), _badge->Level + 1, wallet.HighestTour(_services).TourId);
  _badge->RefuseCount = 0;
  Save();
}

}  // namespace backend
