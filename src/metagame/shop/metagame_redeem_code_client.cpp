/*
 * Sends a code to the server and credits the coins and gems in its answer to the player.
 */
#include "metagame/shop/metagame_redeem_code_client.h"

#include "engine/core/fields.h"
#include "net/metagame/request_options.h"

namespace {

struct Rewards {
  int32_t softCurrency = 0, hardCurrency = 0;
};

}  // namespace

FIELDS(Rewards, {"softCurrency", &R::softCurrency}, {"hardCurrency", &R::hardCurrency})

namespace metagame {

core::Task<> MetagameRedeemCodeClient::RedeemCode(std::string code,
                                                  std::function<void(int32_t coins, int32_t gems)> redeemed) {
  // A copy of the pointer, because this client may be destroyed while the coroutine waits.
  const auto player = _player;
  const auto request = _queue->RequestAsync("metagame.redemptionCodeHandler.redeem",
                                            json::Object({{"code", std::move(code)}}), net::kClaim);
  const auto read = [](const json::Value& answer) {
    return json::Read<Rewards>(answer["rewards"], json::Complete, "redeemed code");
  };
  // If the request fails, this throws, so that neither the callback is called nor a balance
  // changed.
  const Rewards rewards = co_await net::ReadAnswer(request, read);
  redeemed(rewards.softCurrency, rewards.hardCurrency);
  player->AddHardCurrency(rewards.hardCurrency);
  player->AddSoftCurrency(rewards.softCurrency);
}

}  // namespace metagame
