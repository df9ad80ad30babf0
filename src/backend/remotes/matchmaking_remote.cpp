#include "backend/inventory.h"
#include "backend/matches/match_results.h"
#include "backend/remotes/remotes.h"
#include "foundation/network/tarrow_codes.h"
#include "metagame/model/items/item_config_collection.h"
#include "protos/match_cancelled.pb.h"
#include "protos/match_ended.pb.h"
#include "protos/simple_response.pb.h"
#include "protos/string_choice.pb.h"

namespace backend {

namespace {

bool MayPlayWith(Services& services, const std::string& playerId, const std::string& stringId) {
  if (stringId == metagame::ItemConfigCollection::ROOKIE_STRING_ID) return true;  // everybody has it
  Player* const player = services.players.Find(playerId);
  if (!player || !services.matches.AllowsAllStrings(playerId)) return false;
  const Inventory inventory(*player, services);
  const auto string = inventory.items.find(stringId);
  return string != inventory.items.end() && string->second.CopiesOwned > 0;
}

// Match servers report how matches went, and ask what players have.
class MatchmakingRemote final : public cluster::BaseRemote {
 public:
  MatchmakingRemote(Services& services, core::Ref<Matchmaker> matchmaker)
      : _services(services), _matchmaker(std::move(matchmaker)) {
    Serve<&MatchmakingRemote::MatchEnded>("matchEnded");
    for (const char* kind : {"friendMatchEnded", "partyMatchEnded"})
      Serve<&MatchmakingRemote::FriendMatchEnded>(kind);
    Serve<&MatchmakingRemote::MatchCancelled>("matchCancelled");
    Serve<&MatchmakingRemote::StringChosen>("stringChosen");
  }

  core::Task<protos::MatchEndedResponse> MatchEnded(protos::MatchEndedArg match) {
    return RecordInBatch(_services, std::move(match), EndedMatchKind::Tour);
  }
  core::Task<protos::MatchEndedResponse> FriendMatchEnded(protos::MatchEndedArg match) {
    return RecordInBatch(_services, std::move(match), EndedMatchKind::AmongFriends);
  }

  core::Task<protos::SimpleResponse> MatchCancelled(protos::MatchCancelledArg match) {
    const auto& missing = match.missingpublicids();
    if (_matchmaker) _matchmaker->OnCancelled(match.matchid(), {missing.begin(), missing.end()});
    protos::SimpleResponse response;
    response.set_code(std::string(foundation::TarrowCodes::OK));
    co_return response;
  }

  core::Task<protos::SimpleResponse> StringChosen(protos::StringChoiceArg choice) {
    const bool isAllowed =
        _services.Change([&] { return MayPlayWith(_services, choice.playerid(), choice.stringid()); });
    protos::SimpleResponse response;
    response.set_code(
        std::string(isAllowed ? foundation::TarrowCodes::OK : foundation::TarrowCodes::Forbidden));
    co_return response;
  }

 private:
  Services& _services;
  const core::Ref<Matchmaker> _matchmaker;
};

}  // namespace

std::shared_ptr<cluster::BaseRemote> MakeMatchmakingRemote(Services& services,
                                                           core::Ref<Matchmaker> matchmaker) {
  return std::make_shared<MatchmakingRemote>(services, std::move(matchmaker));
}

}  // namespace backend
