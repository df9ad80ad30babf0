#include "metagame/events/gacha.h"

#include "engine/core/fields.h"
#include "foundation/time/clock.h"
#include "metagame/model/events/token_events.h"

namespace metagame {

void MetagameGachaCache::UpdateCache(const json::Value& data) {
  const json::Value response = data.At("response");
  auto instance = response.IsNull() ? std::nullopt : std::optional(metagame::GachaInstance::Read(response));
  _instance = std::move(instance);
  NotifyObservers();
}

void MetagameGachaCache::UpdatePlayerGachaInformation(PlayerGachaInformation player) {
  if (!_instance) return;
  _instance->PlayerGachaInformation = std::move(player);
  NotifyObservers();
}

bool MetagameGachaCache::IsAvailable() const {
  const auto hasReached = [this](std::string_view tourId) {
    return _services.player->HasUnlockedTour(tourId);
  };
  return IsRunningIn(0) &&
         IsEventOpen(TokenKind(), _services.configuration->RemoteConfiguration(), hasReached);
}

bool MetagameGachaCache::IsRunningIn(int64_t seconds) const {
  return Configuration().Enabled && _instance && !_instance->GachaInstanceInformation.Id.empty() &&
         SecondsToEnd() >= seconds;
}

bool MetagameGachaCache::IsTicketPurchaseAvailable() const {
  return IsRunningIn(static_cast<int64_t>(Configuration().GachaDisableBuyTicketsSeconds));
}

int64_t MetagameGachaCache::SecondsToEnd() const {
  return _instance
             ? _instance->GachaInstanceInformation.EndDate.ToUtc().UnixSeconds() - _services.clock->Now()
             : 0;
}

bool MetagameGachaCache::PlayerHasEnoughTicketsToPlay(const IPlayerTokensCache& tokens) const {
  return _instance && tokens.GetAmountOf(TokenKind()) >= _instance->EntryFee();
}

namespace {

// The game restarts when a draw fails, unless the academy has just refused it.
const net::MetagameClientQueueRequestOptions kOptions{
    .CustomErrorHandlingStrategy = [](const net::MetagameClientErrorResponse& error) {
      return error.Code == foundation::TarrowCodes::InvalidOperation
                 ? net::MetagameErrorHandlingStrategy::None
                 : net::MetagameErrorHandlingStrategy::Abort;
    }};

template <class Response>
core::Task<Response> Draw(core::Task<json::Value> request, std::string key,
                          std::shared_ptr<MetagameGachaCache> gacha, core::CancelToken token) {
  const auto read = [key](const json::Value& answer) {
    return json::Read<Response>(key.empty() ? answer : answer.At(key), {.anyCase = true, .nullClears = true},
                                "draw");
  };
  const Response response = co_await net::ReadAnswer(std::move(request), read);
  gacha->UpdatePlayerGachaInformation(response.PlayerGachaInformation);
  token.ThrowIfCancelled();
  co_return response;
}

json::Value Wish(const MetagameGachaCache& gacha) {
  if (!gacha.GachaInstance()) throw core::InvalidOperation("there is no academy to draw from");
  return json::Object({{"gachaInstanceId", gacha.GachaInstance()->GachaInstanceInformation.Id}});
}

}  // namespace

core::Task<GachaPrizeDrawResponseDTO> MetagameGachaClient::RequestDrawGachaPrizeAsync(
    core::CancelToken token) {
  return Draw<GachaPrizeDrawResponseDTO>(
      _queue->RequestAsync("metagame.gachaHandler.drawGachaPrize", Wish(*_gacha), kOptions), "response",
      _gacha, std::move(token));
}

core::Task<GachaNewDrawResponseDTO> MetagameGachaClient::RequestDrawGachaPrizesAsync(
    int32_t pulls, core::CancelToken token) {
  json::Value wish = Wish(*_gacha);
  wish.Set("pulls", pulls);
  return Draw<GachaNewDrawResponseDTO>(
      _queue->RequestAsync("metagame.gachaHandler.drawGachaPrizes", wish, kOptions), "", _gacha,
      std::move(token));
}

}  // namespace metagame
