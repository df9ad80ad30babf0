#include "backend/events/academy.h"

#include "backend/draw.h"
#include "backend/events/event_calendar.h"
#include "backend/inventory.h"
#include "backend/refusal.h"
#include "backend/wallet.h"
#include "configuration/remote_configuration.h"
#include "engine/core/fields.h"
#include "metagame/model/events/token_events.h"
#include "metagame/model/metagame_config_collection.h"

namespace backend {

using foundation::TarrowCodes;
using metagame::GachaPity;
using metagame::GachaPrize;
using enum metagame::GachaPrizeType;

constexpr const char* kType = "gacha";
constexpr std::string_view kTickets = "gacha_academy", kOpenId = "00000000-0000-0000-0000-000000000000";

Academy::Academy(Services& services, Player& player)
    : _services(services),
      _player(player),
      _document(services.documents.Content("academy")),
      _rules(json::Read<metagame::GachaTourConfiguration>(_document, json::Lenient, "academy")) {
  _rules.Check();
  const json::Value state = player.data["academy"];
  const std::string event = FindEvent(services, kType).id;
  if (state.IsObject() && state["event"] == json::Value(event)) {
    _state = json::Read<metagame::PlayerGachaInformation>(state);
    _state.Tour = Wallet(player).HighestTour(services).TourId;  // the stored one may be switched off by now
    return;
  }
  for (const GachaPity& pity : _rules.Pities)
    Promise(pity, static_cast<int32_t>(_document.At("firstPityDraws").Int()), pity.MaxDraws);
  Wallet(player).Add(kTickets, _document.At("firstTickets").Int());
  Save();
}

void Academy::Save() {
  _state.Tour = Wallet(_player).HighestTour(_services).TourId;
  json::Value state = json::From(_state);
  state.Set("event", FindEvent(_services, kType).id);
  _player.data.Set("academy", std::move(state));
}

json::Value Academy::PlayerInformation() const { return json::From(_state); }

json::Value Academy::Instance() const {
  const CalendarEvent event = FindEvent(_services, kType);
  json::Value tours = json::Object();
  for (const metagame::TourConfig& tour : _services.documents.Configs().TourConfig->GetTours(true)) {
    metagame::GachaTourConfiguration rules = _rules;
    for (GachaPrize& prize : rules.Prizes)
      if (prize.PrizeType == Chest) prize.ChestTour = tour.TourId;
    tours.Set(tour.TourId, json::From(rules));
  }
  return json::Object({{"gachaInstanceInformation", json::Object({{"id", event.id},
                                                                  {"entryFee", _rules.Levels[0].EntryFee},
                                                                  {"startDate", Clock::ToText(event.start)},
                                                                  {"endDate", Clock::ToText(event.end)},
                                                                  {"removalDate", Clock::ToText(event.end)},
                                                                  {"tours", tours}})},
                       {"playerGachaInformation", PlayerInformation()}});
}

template <class T>
const T& Academy::OneOf(const std::vector<T>& list, const std::string& place) {
  if (list.empty()) throw core::Format(place + ": there is nothing to draw from");
  return list[static_cast<size_t>(_services.random.NextDouble() * static_cast<double>(list.size()))];
}

void Academy::Promise(const GachaPity& pity, int32_t draws, int32_t maxDraws) {
  _state.Pities[pity.Id] = {draws, maxDraws,
                            OneOf(pity.PrizeCodes, "academy/pities/" + pity.Id + "/prizeCodes")};
}

bool Academy::AdvancePity(const GachaPity& pity) {
  if (!_state.Pities.contains(pity.Id)) Promise(pity, 0, pity.MaxDraws);
  metagame::PlayerPityInformation& player = _state.Pities[pity.Id];
  return ++player.Draws >= player.MaxDraws;
}

const GachaPrize& Academy::DrawByChance() {
  const auto isPromised = [&](const GachaPrize& prize) {
    return std::ranges::any_of(_rules.Pities, [&](const GachaPity& pity) {
      return std::ranges::count(pity.PrizeCodes, prize.PrizeCode) > 0;
    });
  };
  const auto odds = json::Read<std::vector<double>>(_document.At("odds"), json::Strict, "academy/odds");
  std::vector<std::vector<const GachaPrize*>> tiers(odds.size());
  for (const GachaPrize& prize : _rules.Prizes) {
    if (isPromised(prize)) continue;
    if (prize.Tier < 1 || prize.Tier > std::ssize(tiers))
      throw core::OutOfRange("academy/odds: there are none for tier " + std::to_string(prize.Tier));
    tiers[prize.Tier - 1].push_back(&prize);
  }
  double sum = 0;
  for (size_t i = 0; i < tiers.size(); ++i)
    if (!tiers[i].empty()) sum += odds[i];
  double at = _services.random.NextDouble() * sum;
  const std::vector<const GachaPrize*>* drawn = nullptr;
  for (size_t i = 0; i < tiers.size(); ++i) {
    if (tiers[i].empty() || odds[i] <= 0) continue;
    drawn = &tiers[i];
    if ((at -= odds[i]) < 0) break;
  }
  if (!drawn) throw core::OutOfRange("academy: no prize can be drawn");
  return *OneOf(*drawn, "academy/prizes");
}

// The jackpot comes first. A guaranteed prize (a pity) that is due at the same time waits for the next pull.
const GachaPrize& Academy::DrawPrize() {
  const metagame::GachaLevel& level = _rules.GetClampedLevel(_state.Level);
  const bool isJackpot = ++_state.Draws >= level.MaxDraws;
  const GachaPity* full = nullptr;
  for (const GachaPity& pity : _rules.Pities)
    if (AdvancePity(pity) && !full) full = &pity;
  if (isJackpot) {
    _state.Draws = 0;
    ++_state.Level;
    return level.Jackpot;
  }
  if (!full) return DrawByChance();
  const metagame::PlayerPityInformation player = _state.Pities.at(full->Id);
  Promise(*full, 0, full->NextMaxDraws(player.MaxDraws));
  const GachaPrize* const prize = _rules.FindPrize(player.PrizeCode);
  return prize ? *prize : DrawByChance();  // operators may have removed the prize
}

// The tier from which outfits are chosen if the prize only has a rarity.
static int32_t TierOf(const GachaPrize& outfit) {
  return std::clamp(static_cast<int32_t>(outfit.ItemRarity) + 1, 1, 3);
}

// Returns what players get instead of an outfit that they own, or if they own all outfits of its tier.
static metagame::GachaPrizeFallbackType FallbackOf(const GachaPrize& outfit) {
  using enum metagame::GachaPrizeFallbackType;
  return std::array{Tier1Skin, Tier2Skin, Tier3Skin}[TierOf(outfit) - 1];
}

std::string Academy::ChooseId(const GachaPrize& prize) {
  const Inventory inventory(_player, _services);
  if (prize.PrizeID != kOpenId)
    return prize.PrizeType == Skin && inventory.skins.contains(prize.PrizeID) ? "" : prize.PrizeID;
  if (prize.PrizeType == String) return OneOf(StringsInBags(_services), "strings")->Id;
  if (prize.PrizeType == Item)
    return DrawCards(_services, {{prize.ItemRarity, 1}}, 1, _state.Tour).begin()->first;
  std::vector<std::string> skins;
  for (const auto& [id, skin] : _services.documents.Configs().SkinsConfig->GetConfigs())
    if (skin.IsForEverybody() && skin.SkinTier == TierOf(prize) && !inventory.skins.contains(id))
      skins.push_back(id);
  return skins.empty() ? "" : OneOf(skins, "skins");
}

// Returns the prize, or what replaces tickets that the player can't use. Games find this replacement by
// themselves, so answers don't mention it.
GachaPrize Academy::WithUsableTickets(const GachaPrize& prize) const {
  const auto fallback = _rules.Fallbacks.find(metagame::GachaPrizeFallbackType::Token);
  return prize.PrizeType != Token || fallback == _rules.Fallbacks.end() ||
                 CanUseTokens(prize.TokenKind, _player, _services)
             ? prize
             : prize.WithFallback(fallback->second);
}

json::Value Academy::Give(GachaPrize prize) {
  json::Value answer = json::Object({{"prizeCode", prize.PrizeCode}, {"fallbackType", "None"}});
  if (prize.PrizeType == Chest) prize.ChestTour = _state.Tour;
  if (prize.PrizeType == Item || prize.PrizeType == String || prize.PrizeType == Skin)
    prize.PrizeID = ChooseId(prize);
  answer.Set("prizeId", prize.PrizeID);
  if (prize.PrizeType == Skin && prize.PrizeID.empty()) {
    const metagame::GachaPrizeFallbackType fallback = FallbackOf(prize);
    answer.Set("fallbackType", core::Name(fallback));
    prize = prize.WithFallback(_rules.Fallbacks.at(fallback));
  }
  const metagame::PackReward pack = metagame::GachaPrizeExtensions::AsPackReward({&prize, 1});
  const json::Value granted = Wallet(_player).Grant(_services, pack, kType);
  for (const json::Value& entry : granted.Items())
    if (!entry["metadata"].IsNull()) answer.Set("metadata", entry["metadata"]);
  return answer;
}

void Academy::CheckPrizes() {
  const auto check = [&](std::string_view name, const GachaPrize& prize) {
    try {
      if (prize.PrizeType == Undefined) throw core::Format("its prizeType is missing");
      if (prize.PrizeType == Skin && !_rules.Fallbacks.contains(FallbackOf(prize)))
        throw core::Format("there is no " + std::string(core::Name(FallbackOf(prize))) +
                           " in fallbacks, for players who have the outfit");
      Give(prize);
    } catch (const core::Error& error) {
      throw core::Format("academy/" + std::string(name) + ": " + error.what());
    }
  };
  // A missing number reads as 0, and each pull would then bring the guaranteed prize.
  const auto checkPulls = [](const std::string& place, int32_t pulls) {
    if (pulls < 1)
      throw core::Format("academy/" + place + ": a guaranteed prize comes after one pull or more");
  };
  for (const metagame::GachaLevel& level : _rules.Levels) {
    checkPulls("levels/maxDraws", level.MaxDraws);
    check(level.Jackpot.PrizeCode, level.Jackpot);
  }
  for (const GachaPity& pity : _rules.Pities) {
    checkPulls("pities/" + pity.Id + "/maxDraws", pity.MaxDraws);
    checkPulls("pities/" + pity.Id + "/maxDrawsCap", pity.NextMaxDraws(pity.MaxDraws));
    for (const std::string& code : pity.PrizeCodes)
      if (!_rules.FindPrize(code))
        throw core::Format("academy/pities/" + pity.Id + "/prizeCodes: there is no prize " + code);
  }
  for (const GachaPrize& prize : _rules.Prizes) check(prize.PrizeCode, prize);
  for (const auto& [kind, prize] : _rules.Fallbacks) check(core::Name(kind), prize);
  DrawByChance();
}

json::Value Academy::Draw(std::string_view instance, int32_t pulls) {
  const auto hasReached = [&](std::string_view tour) { return Wallet(_player).HasReached(tour, _services); };
  if (!metagame::MayEnterEvent(kTickets, _services.documents.Settings(), hasReached))
    throw Refusal(TarrowCodes::InvalidOperation, "the academy isn't open to this player");
  if (instance != FindEvent(_services, kType).id)
    throw Refusal(TarrowCodes::InvalidOperation, "this academy has ended");
  if (pulls < 1 || pulls > metagame::GachaTourConfiguration::MaxPulls)
    throw Refusal(TarrowCodes::UnprocessableEntity, "nobody pulls so often at once");
  Wallet(_player).Pay(kTickets, int64_t{_rules.GetClampedLevel(_state.Level).EntryFee} * pulls);
  json::Value answers = json::Array();
  for (int32_t i = 0; i < pulls; ++i) answers.Add(Give(WithUsableTickets(DrawPrize())));
  Save();
  return answers;
}

}  // namespace backend
