/*
 * Hands out the prize wheels of the first passive group, keeps them up to date, and sends the
 * player's spin requests. The cache reads the wheels from a module set from outside, and reports a
 * spin as available only once UpdateWheelsAsync has succeeded with no desync set since. The client
 * keeps no wheel state: it turns ids into a request, reads the answer and passes the prize to the
 * reward claimer.
 */
#include "metagame/events/wheel_cache.h"

#include "configuration/runtime_configuration.h"
#include "foundation/time/clock.h"
#include "metagame/caches/reward_claimer.h"
#include "net/metagame/request_options.h"
#include "platform/modules/observability_tools_wrapper.h"

namespace metagame {

using platform::ObservabilityToolsWrapper;

MetagameWheelCache::Wheel MetagameWheelCache::Find(
    std::shared_ptr<liveops::WheelMetadata> liveops::GroupedWheelMetadata::*kind) const {
  constexpr size_t kExpectedNumberOfWedges = 14;
  if (!_wheelModule || _wheelModule->PassiveWheels().empty()) return nullptr;
  const Wheel wheel = _wheelModule->PassiveWheels().front().get()->*kind;
  // A missing wheel leaves here as null without a report, while a wheel with, say, 13 wedges is
  // recorded below and then withheld.
  if (!wheel || wheel->Wedges.size() == kExpectedNumberOfWedges) return wheel;
  ObservabilityToolsWrapper::RecordException(
      core::Format("WHEEL ID: " + wheel->Id + " | Expected " + std::to_string(kExpectedNumberOfWedges) +
                   " Wedges, Got " + std::to_string(wheel->Wedges.size()) + " Wedges"));
  return nullptr;
}

int64_t MetagameWheelCache::GetRemainingTimeForNextSpinInSeconds() const {
  const Wheel wheel = GetFreeWheel();
  if (!wheel || !wheel->Group->FreeTicketResetTime) return 0;
  return wheel->Group->FreeTicketResetTime->ToUtc().UnixSeconds() - _clock->Now();
}

core::Task<> MetagameWheelCache::UpdateWheelsAsync(core::CancelToken token) {
  // This copy keeps the module alive during the wait, even if SetWheelModule replaces it
  // meanwhile.
  const auto module = _wheelModule;
  if (!module || !_configuration->IsWheelEnabled()) co_return;
  try {
    co_await module->GetWheels(token);
    // Reached only if GetWheels didn't throw. After a cancellation or an error the flag keeps its
    // old value, so a state that was synced before stays synced.
    _isWheelStateSynced = true;
  } catch (const core::Cancelled&) {  // the caller is gone, or can't wait
  } catch (const core::Error& error) {
    ObservabilityToolsWrapper::RecordException(error);
  }
}

core::Task<liveops::WheelSpinData> MetagameWheelClient::SpinWheel(std::string groupedWheelId,
                                                                  std::string wheelId,
                                                                  std::string wheelTicket,
                                                                  std::string traceId) {
  const auto rewards = _rewards;  // this client may be gone when the answer comes
  const json::Value wish = json::Object({{"groupedWheelID", groupedWheelId},
                                         {"wheelID", wheelId},
                                         {"ticketID", wheelTicket},
                                         {"traceID", traceId}});
  const json::Value answer =
      co_await _queue->RequestAsync("metagame.wheelHandler.spinWheel", wish, net::kClaim);
  liveops::WheelSpinData spin{liveops::ReadGroupedWheel(answer.At("updatedGroupedWheel")),
                              int32_t(answer.At("drawnIndex").Int()),
                              liveops::ReadWedge(answer.At("rewardedWedge"))};
  // This check has to come before the claim, or a prize of unspecified type would be credited.
  if (spin.RewardedWedge.Type == liveops::WedgeType::Unspecified)
    throw core::Format("Failed to parse Spin Wheel response. Invalid Wedge type");
  spin.Claimed = rewards->ClaimReward(spin.RewardedWedge.Reward.AsPackReward());
  co_return spin;
}

core::Task<> MetagameWheelClient::DiscardFreeTicket(std::string wheelId, std::string wheelTicket,
                                                    std::string traceId) {
  const json::Value wish =
      json::Object({{"wheelID", wheelId}, {"ticketID", wheelTicket}, {"traceID", traceId}});
  // The answer's value is dropped, so callers learn only whether the request succeeded.
  return _queue->RequestAsync("metagame.wheelHandler.discardFreeTicket", wish, net::kMayFail).WithoutValue();
}

core::Task<json::Value> MetagameWheelClient::GetPendingRewards() {
  return _queue->RequestAsync("metagame.wheelHandler.getPendingRewards", json::Object(), net::kMayFail);
}

}  // namespace metagame
