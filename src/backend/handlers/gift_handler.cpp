#include "backend/handlers/handlers.h"
#include "backend/wallet.h"
#include "engine/core/fields.h"
#include "foundation/values/string_extensions.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/rewards/pack_reward.h"

namespace backend {

using metagame::PackReward;

namespace {

json::Value Entries(const PackReward::Amounts& amounts, const char* id, const char* amount) {
  json::Value entries = json::Array();
  for (const auto& [key, quantity] : amounts) entries.Add(json::Object({{id, key}, {amount, quantity}}));
  return entries;
}
json::Value Entries(const std::vector<std::string>& ids, const char* id) {
  json::Value entries = json::Array();
  for (const std::string& value : ids) entries.Add(json::Object({{id, value}}));
  return entries;
}

}  // namespace

// Gifts: for allowing tracking, for coming back after a long time, and those from operators.
void AddGiftHandler(Routes& routes, Services& services) {
  routes.Add("metagame.playerHandler.allowedTracking", [](const Request& request) {
    constexpr int64_t gems = 20;
    Wallet wallet(request.Asker());
    const bool isFirst = !wallet.HasClaimed("allowedTracking");
    if (isFirst) wallet.Claim("allowedTracking");
    return json::Object({{"hardCurrency", isFirst ? wallet.Add("hardCurrency", gems) : 0}});
  });

  routes.Add("metagame.reengagementHandler.claimReengagementWelcomeBackReward", [&](const Request& request) {
    Player& player = request.Asker();
    json::Value reengagement = player.data["reengagement"], character = reengagement["welcomeCharacter"];
    if (!character.IsObject())
      throw Refusal(foundation::TarrowCodes::NotFound, "there is no present for this player");
    if (character["isClaimed"] == json::Value(true))
      throw Refusal(foundation::TarrowCodes::AlreadyClaimed, "the present has been claimed");
    character.Set("isClaimed", true);
    reengagement.Set("welcomeCharacter", character);
    reengagement.Set("meetsBot", true);  // the next match is an easy one, to try the gift
    player.data.Set("reengagement", reengagement);
    json::Value present = character["rewardContent"];
    const bool isWildcard = foundation::IsEmptyUuid(character["characterId"].Text());
    present.Add(json::Object(
        {{"id", character[isWildcard ? "characterWildcard" : "characterId"]},
         {"quantity", character[isWildcard ? "characterWildcardQuantity" : "characterQuantity"]}}));
    const json::Value granted = Wallet(player).Grant(services, present, "reengagement");
    return json::Object({{"rewardContent", granted}, {"boostersReward", BoostersReward(services, granted)}});
  });

  // Operators write {"compensations": {"<id>": reward}} into the player's document.
  routes.Add("metagame.claimsHandler.claimReward", [&](const Request& request) {
    Player& player = request.Asker();
    const std::string id = request.parameters.Text("claimId");
    const json::Value compensation = player.data["compensations"][id];
    if (!compensation.IsObject()) throw Refusal(foundation::TarrowCodes::NotFound, "there is no such claim");
    Wallet wallet(player);
    wallet.Claim("compensation/" + id);
    auto reward = json::Read<PackReward>(compensation, json::Complete, "compensations/" + id);
    if (reward.Entries().empty() && compensation.Size() > 0 && !reward.NoReward)
      throw core::OutOfRange("the present compensations/" + id +
                             " has nothing in it: " + json::Write(compensation));
    if (reward.ChestsTour.empty()) reward.ChestsTour = wallet.BagTour(services).TourId;
    const json::Value granted = wallet.Grant(services, reward, "ps");
    json::Value bags = json::Array();
    for (const auto& [type, count] : reward.Chests)
      for (int32_t i = 0; i < count; ++i)
        bags.Add(json::Object({{"chestType", type}, {"chestTour", reward.ChestsTour}}));
    // Clients read "rewardContent"; the rest is for older ones.
    return json::Object({{"rewardContent", granted},
                         {"hardCurrencyDelta", reward.HardCurrency},
                         {"softCurrencyDelta", reward.SoftCurrency},
                         {"noReward", reward.NoReward},
                         {"itemsReward", Entries(reward.Items, "itemId", "itemAmount")},
                         {"boostersReward", BoostersReward(services, granted)},
                         {"chestsReward", bags},
                         {"skinsReward", Entries(reward.Skins, "skinId")},
                         {"titlesReward", Entries(reward.Titles, "titleId")},
                         {"ticketsReward", Entries(reward.Tickets, "ticketKind", "ticketAmount")}});
  });
}

}  // namespace backend
