#include "backend/events/blitz.h"

#include "backend/events/player_league.h"
#include "backend/refusal.h"
#include "backend/wallet.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/metagame_config_collection.h"

namespace backend {

using foundation::TarrowCodes;

constexpr const char* kBlitz = "blitz";

Blitz::Blitz(Services& services, Player& player)
    : _services(services), _player(player), _event(FindEvent(services, kBlitz)) {
  const json::Value& record = player.data[kBlitz];
  if (!record.IsObject()) return;
  _league = json::ToText(record["league"]);
  _hasSignedUp = record["event"] == json::Value(_event.id);
}

json::Value Blitz::Describe() const {
  const std::string league = PlayerLeague(_player, _services).EventLeague();
  json::Value blitz = json::Object({{"Id", _event.id}, {"TourID", _event.rule.At("tourId")}});
  const json::Value& reward = _event.rule.At("leagues").At(league).At("reward");
  const json::Value its =
      json::Object({{"Name", league}, {"Type", league}, {"EntryCost", 0}, {"Reward", reward}});
  if (HasReachedTour()) blitz.Set("BlitzLeague", its);  // without it, clients don't offer the event
  return blitz;
}

bool Blitz::HasReachedTour() const {
  return Wallet(_player).HighestTour(_services) >=
         _services.documents.Configs().TourConfig->GetTourById(_event.rule.At("tourId").Text());
}

void Blitz::CheckIsRunning() const {
  if (_services.clock.Now() < _event.start) throw Refusal(TarrowCodes::BadRequest, "there is no blitz now");
}

const std::string& Blitz::SignUp() {
  if (!IsEventOn(_services, kBlitz)) throw Refusal(TarrowCodes::Forbidden, "the blitz is switched off");
  CheckIsRunning();
  if (!HasReachedTour()) throw Refusal(TarrowCodes::Forbidden, "you haven't reached the blitz's tour");
  _league = PlayerLeague(_player, _services).EventLeague();
  _hasSignedUp = true;
  _player.data.Set(kBlitz, json::Object({{"event", _event.id}, {"league", _league}}));
  return _league;
}

std::string Blitz::TourForMatch() const {
  CheckIsRunning();
  if (!_hasSignedUp) throw Refusal(TarrowCodes::BadRequest, "you haven't signed up for the blitz");
  return _event.rule.At("tourId").Text();
}

int32_t Blitz::Reward() const {
  const json::Value& rule = _event.rule.At("leagues")[_league];
  return rule.IsObject() ? static_cast<int32_t>(rule.At("reward").Int()) : 1;
}

}  // namespace backend
