#include "backend/clubs/cheers.h"

#include "backend/bags.h"
#include "backend/clubs/clubs.h"
#include "backend/refusal.h"
#include "backend/wallet.h"
#include "foundation/security/unique_id.h"

namespace backend {

using foundation::TarrowCodes;
using metagame::MetagameBagState;
using metagame::MetagameMatchBag;

static constexpr const char* kKey = "cheerUpRequest";

bool CheerRequest::MayBeOpen(const Services& services, const Player& summary) {
  const json::Value& data = summary.data[kKey];
  if (!data.IsObject() || data.Contains("isClosed")) return false;
  // Requests expire, because another bag may be unlocked in the same slot later.
  const int64_t age = services.clock.Now() - data.At("createdAt").Int();
  const auto longest = std::chrono::duration_cast<std::chrono::seconds>(
      services.documents.Configs().CheerUpBagConfig->CheerUpStorageTime);
  return age <= longest.count();
}

std::optional<CheerRequest> CheerRequest::Of(Services& services, Player& player) {
  if (!MayBeOpen(services, player)) return std::nullopt;
  const json::Value data = player.data[kKey];
  const auto opening = BagPlaces(player, services.clock).Find(MetagameBagState::BAG_OPENING);
  if (!opening || opening->BagIndex != data.At("slot").Int()) return std::nullopt;
  return CheerRequest(services, player, data);
}

CheerRequest CheerRequest::Create(Services& services, Player& player, int32_t slot) {
  if (ClubIdOf(player).empty()) throw Refusal(TarrowCodes::NotFound, "you are in no club");
  if (Of(services, player)) throw Refusal(TarrowCodes::PreexistingCheerUpRequest, "you have asked already");
  const auto opening = BagPlaces(player, services.clock).Find(MetagameBagState::BAG_OPENING);
  if (!opening || opening->BagIndex != slot)
    throw Refusal(TarrowCodes::ExpiredCheerUpRequest, "this bag isn't being unlocked");
  const json::Value& former = player.data[kKey];
  CheerRequest request(services, player,
                       json::Object({{"id", foundation::UniqueId::Generate().ToString()},
                                     {"slot", slot},
                                     {"createdAt", services.clock.Now()},
                                     {"cheeredBy", former["slot"] == json::Value(slot) ? former["cheeredBy"]
                                                                                       : json::Array()}}));
  player.data.Set(kKey, request._data);
  request.Tell("requestCreated", [&](const std::string& memberId) {
    return json::Object({{"request", request.ToJson(memberId)}});
  });
  return request;
}

json::Value CheerRequest::ToJson(const std::string& readerId) const {
  const auto slot = static_cast<int32_t>(_data.At("slot").Int());
  const MetagameMatchBag bag = BagPlaces(_player, _services.clock).At(slot);
  const json::Value& cheeredBy = _data.At("cheeredBy");
  return json::Object({{"id", Id()},
                       {"playerPublicId", _player.id},
                       {"playerName", _player.data["name"]},
                       {"slot", slot},
                       {"type", bag.Type},
                       {"tour", bag.TourId},
                       {"cheerUpsReceived", static_cast<int64_t>(cheeredBy.Size())},
                       {"cheeredUp", std::ranges::count(cheeredBy.Items(), json::Value(readerId)) > 0},
                       {"createdAt", Clock::ToText(_data.At("createdAt").Int())},
                       {"expiresAt", Clock::ToText(bag.UnlockAt)}});
}

bool CheerRequest::CanBeCheeredBy(const Player& member) const {
  const json::Value& cheeredBy = _data.At("cheeredBy");
  const size_t most = _services.documents.Configs().CheerUpBagConfig->MaxCheerUpPerBag;
  return member.id != _player.id && ClubIdOf(member) == ClubIdOf(_player) && cheeredBy.Size() < most &&
         std::ranges::count(cheeredBy.Items(), json::Value(member.id)) == 0;
}

int64_t CheerRequest::Cheer(Player& member) {
  const json::Value cheer = _services.documents.Content("economy").At("cheer");
  json::Value cheeredBy = _data.At("cheeredBy");
  cheeredBy.Add(member.id);
  _data.Set("cheeredBy", cheeredBy);
  _player.data.Set(kKey, _data);

  BagPlaces places(_player, _services.clock);
  const auto slot = static_cast<int32_t>(_data.At("slot").Int());
  places.Hasten(slot, cheer.At("seconds").Int());
  places.Save();
  const MetagameMatchBag bag = places.At(slot);

  const json::Value summary = json::Object({{"id", Id()},
                                            {"cheerUpsReceived", static_cast<int64_t>(cheeredBy.Size())},
                                            {"expiresAt", Clock::ToText(bag.UnlockAt)}});
  Tell("requestsUpdated", [&](const std::string&) {
    return json::Object({{"requests", json::Array({summary})}});
  });
  if (bag.UnlockAt <= _services.clock.Now()) End();
  Clubs clubs(_services);
  if (auto club = clubs.Of(_player)) {  // club lists show when members last cheered
    club->CheerUpLastUpdate = core::DateTime::FromUnixSeconds(_services.clock.Now());
    clubs.Save(*club);
  }
  return Wallet(member).Add("softCurrency", CoinsFor(member, cheer));
}

// The coins that a member can earn with cheers are limited for each day.
int64_t CheerRequest::CoinsFor(Player& member, const json::Value& cheer) const {
  constexpr const char* earned = "cheerCoins";
  const int64_t day = _services.clock.Now() / 86'400;
  const json::Value known = member.data[earned];
  const int64_t today = known["day"] == json::Value(day) ? known.At("coins").Int() : 0;
  const int64_t coins = std::clamp<int64_t>(cheer.At("coinsADay").Int() - today, 0, cheer.At("coins").Int());
  member.data.Set(earned, json::Object({{"day", day}, {"coins", today + coins}}));
  return coins;
}

void CheerRequest::Forget(Services& services, Player& player, int32_t slot) {
  const json::Value data = player.data[kKey];
  if (data["slot"] != json::Value(slot)) return;
  if (data.Contains("isClosed"))
    player.data.Remove(kKey);
  else
    CheerRequest(services, player, data).End();
}

void CheerRequest::Leave() {
  _data.Set("isClosed", true);
  _player.data.Set(kKey, _data);
  PushEnd();
}

void CheerRequest::End() {
  _player.data.Remove(kKey);
  PushEnd();
}

void CheerRequest::PushEnd() const {
  Tell("requestDeleted", [&](const std::string&) { return json::Object({{"requestId", Id()}}); });
}

void CheerRequest::Tell(const char* what,
                        const std::function<json::Value(const std::string& memberId)>& payload) const {
  const auto club = Clubs(_services).Of(_player);
  if (!club) return;
  for (const metagame::ClubMember& entry : club->Members)
    _services.push(entry.Id, std::string("metagame.clubChestCheerUpHandler.") + what,
                   json::Object({{"payload", payload(entry.Id)}}));
}

}  // namespace backend
