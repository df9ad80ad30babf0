#include "backend/matchmaker.h"

#include "backend/inventory.h"
#include "backend/wallet.h"
#include "engine/core/log.h"
#include "engine/core/shared_random.h"
#include "foundation/security/unique_id.h"
#include "foundation/values/string_extensions.h"
#include "metagame/model/metagame_config_collection.h"
#include "protos/create_match.pb.h"
#include "protos/create_match_response.pb.h"

namespace backend {

using foundation::TarrowCodes;

std::span<const MatchKind> MatchKinds() {
  static constexpr MatchKind kinds[] = {
      {"metagame.matchmakingHandler.findMatch", "metagame.matchmakingHandler.matchFound", "normalMatch",
       "createMatch", "createBotMatch"},
      {"metagame.eventsHandler.findTournamentMatch", "metagame.eventsHandler.tournamentMatchFound",
       "tournamentMatch", "createTournamentMatch", "createTournamentBotMatch"},
      {"metagame.blitzHandler.findBlitzMatch", "metagame.blitzHandler.blitzMatchFound", "blitzMatch",
       "createBlitzMatch", "createBlitzBotMatch"},
      {"metagame.clubSlamHandler.findClubSlamMatch", "metagame.clubSlamHandler.clubSlamMatchFound",
       "clubSlamMatch", "createClubSlamMatch", "createClubSlamBotMatch"},
      {"metagame.partyMatchHandler.findPartyMatch", "metagame.partyMatchHandler.partyMatchFound",
       "partyMatch", "createPartyMatch", nullptr}};
  return kinds;
}

namespace {

std::string TextOf(const json::Value& value) { return value.IsText() ? value.Text() : ""; }
int32_t IntOf(const json::Value& value) {
  return value.GetKind() == json::Kind::Int ? static_cast<int32_t>(value.Int()) : 0;
}

const json::Value& OneOf(const json::Value& list) {
  return list.Items()[core::SharedRandom::Range(0, static_cast<int32_t>(list.Items().size()))];
}

// As the players' clients read it.
json::Value ToJson(const protos::TeamPlayer& player) {
  json::Value items = json::Array();
  for (const protos::TeamPlayerItem& item : player.items())
    items.Add(json::Object({{"id", item.id()}, {"level", item.level()}}));
  json::Value boosters = json::Array();
  for (const protos::TeamPlayerBooster& booster : player.boosters())
    boosters.Add(json::Object({{"id", booster.id()}, {"amountAvailable", booster.amountavailable()}}));
  const protos::TeamPlayerSignatureMove& move = player.signaturemove();
  json::Value assist;
  if (player.has_swipeassistconfig())
    assist = json::Object({{"maxIterations", player.swipeassistconfig().maxiterations()},
                           {"reduceMultiplier", player.swipeassistconfig().reducemultiplier()}});
  return json::Object({{"publicId", player.publicid()},
                       {"name", player.name()},
                       {"totalMatches", player.numberofmatches()},
                       {"tourId", player.tourid()},
                       {"trophies", player.trophies()},
                       {"hardCurrency", 0},
                       {"consumablePackId", ""},
                       {"botSkill", player.botskill()},
                       {"maxTrophies", player.maxtrophies()},
                       {"skinId", player.skinid()},
                       {"mu", static_cast<int64_t>(player.mu())},
                       {"sigma", static_cast<int64_t>(player.sigma())},
                       {"vipTier", 0},
                       {"items", items},
                       {"boosters", boosters},
                       {"signatureMove", json::Object({{"id", move.id()}, {"level", move.level()}})},
                       {"swipeAssistConfig", assist}});
}

json::Value ToJson(const protos::CreateMatchArg& match, const protos::CreateMatchResponse& created,
                   const MatchServers::Room& room, const char* matchType) {
  const json::Value connection =
      json::Object({{"pingTimeout", created.pingtimeout()},
                    {"resendTimeout", created.resendtimeout()},
                    {"ackDelay", created.ackdelay()},
                    {"allCostTimeout", created.allcosttimeout()},
                    {"maxConnectionAttempt", created.maxconnectionattempt()},
                    {"maxCombinedReliableMessageSize", created.maxcombinedreliablemessagesize()},
                    {"maxSentMessageQueueSize", created.maxsentmessagequeuesize()},
                    {"minUpdateTimeout", created.minupdatetimeout()},
                    {"disconnectTimeout", created.disconnecttimeout()},
                    {"connectionAPI", created.connectionapi()}});
  const json::Value gameplay = json::Object({{"maxTTL", created.maxttl()},
                                             {"fixedDeltaTime", created.fixeddeltatime()},
                                             {"generalLatencyTolerance", created.generallatencytolerance()},
                                             {"receiveLatencyTolerance", created.receivelatencytolerance()},
                                             {"strokeTimeTolerance", created.stroketimetolerance()},
                                             {"minStrokeTime", created.minstroketime()}});
  return json::Object({{"code", TarrowCodes::OK},
                       {"msg", ""},
                       {"ip", room.host},
                       {"port", room.port},
                       {"region", room.region},
                       {"protocolConfig", connection},
                       {"gameplayConfig", gameplay},
                       {"matchId", match.matchid()},
                       {"slowdownFactor", match.slowdownfactor()},
                       {"teamA", json::Array({ToJson(match.teama(0))})},
                       {"teamB", json::Array({ToJson(match.teamb(0))})},
                       {"matchType", matchType},
                       {"tourId", match.tourid()},
                       {"rematchCount", match.rematchcount()},
                       {"matchQuality", 0},
                       {"localMatchOnly", false}});
}

// The first segment that reaches the player's best trophy count decides.
void AssistSwipes(protos::TeamPlayer& player, const json::Value& segments) {
  const auto segment = std::ranges::find_if(segments.Items(), [&](const json::Value& one) {
    return one.At("MaxAccountTrophies").Int() >= player.maxtrophies();
  });
  if (segment == segments.Items().end() || segment->At("Enabled") != true) return;
  player.mutable_swipeassistconfig()->set_maxiterations(IntOf(segment->At("MaxIterations")));
  player.mutable_swipeassistconfig()->set_reducemultiplier(segment->At("ReduceMultiplier").Real());
}

}  // namespace

int64_t Matchmaker::MillisecondsUntilBot() const {
  const json::Value& seconds = _services.documents.Content("matchmaking")["secondsUntilBot"];
  return seconds.IsNumber() ? std::llround(seconds.Real() * 1000) : 10'000;
}

double Matchmaker::Find(const MatchKind& kind, const Request& request) {
  const json::Value& parameters = request.parameters;
  const json::Value& slam = parameters["tourId"];
  Seeker seeker{&kind,
                request.Asker().id,
                request.session.accessToken,
                TextOf(slam.IsText() ? slam : parameters["tour"]),
                TextOf(parameters["region"]),
                TextOf(parameters["matchCode"]),
                _services.clock.NowInMilliseconds()};
  Cancel(seeker.playerId);
  const auto opponent = std::ranges::find_if(_waiting, [&](const Seeker& other) {
    return other.kind == &kind && other.tour == seeker.tour && other.code == seeker.code;
  });
  if (opponent == _waiting.end()) {
    _waiting.push_back(std::move(seeker));
    return static_cast<double>(MillisecondsUntilBot()) / 1000;
  }
  Seeker first = std::move(*opponent);
  _waiting.erase(opponent);
  Start(std::move(first), std::move(seeker), 0).Forget();
  return 0;
}

void Matchmaker::Cancel(const std::string& playerId) {
  std::erase_if(_waiting, [&](const Seeker& seeker) { return seeker.playerId == playerId; });
}

void Matchmaker::Update() {
  const int64_t patience = _services.clock.NowInMilliseconds() - MillisecondsUntilBot();
  const auto tooLong = std::stable_partition(_waiting.begin(), _waiting.end(), [&](const Seeker& seeker) {
    return seeker.since > patience || !seeker.kind->botMethod;
  });
  std::vector<Seeker> alone(std::make_move_iterator(tooLong), std::make_move_iterator(_waiting.end()));
  _waiting.erase(tooLong, _waiting.end());
  for (Seeker& seeker : alone) Start(std::move(seeker), std::nullopt, 0).Forget();
}

void Matchmaker::Rematch(const std::string& playerId) {
  const auto found = _last.find(playerId);
  if (found == _last.end()) throw Refusal(TarrowCodes::NotFound, "there was no match");
  Last& mine = found->second;
  if (mine.opponentId.empty()) {
    Start(mine.self, std::nullopt, mine.rematchCount + 1).Forget();
    return;
  }
  const auto theirs = _last.find(mine.opponentId);
  if (theirs == _last.end() || theirs->second.opponentId != playerId)
    throw Refusal(TarrowCodes::NotFound, "the opponent plays with somebody else");
  if (theirs->second.wantsRematch) {
    Start(theirs->second.self, mine.self, mine.rematchCount + 1).Forget();
    return;
  }
  mine.wantsRematch = true;
  _services.push(mine.opponentId, "metagame.matchmakingHandler.rematchAccepted",
                 json::Object({{"code", TarrowCodes::OK}}));
}

void Matchmaker::CancelRematch(const std::string& playerId) {
  const auto found = _last.find(playerId);
  if (found == _last.end() || !std::exchange(found->second.wantsRematch, false)) return;
  const json::Value payload = json::Object({{"cancellerPublicId", playerId}});
  _services.push(found->second.opponentId, "metagame.matchmakingHandler.rematchCancelled",
                 json::Object({{"code", TarrowCodes::OK}, {"payload", payload}}));
}

core::Task<> Matchmaker::Start(Seeker first, std::optional<Seeker> second, int32_t rematchCount) {
  const MatchKind& kind = *first.kind;
  protos::CreateMatchArg match;
  match.set_tourid(first.tour);
  match.set_type(kind.matchType);
  match.set_slowdownfactor(1);
  match.set_rematchcount(rematchCount);
  *match.add_teama() = Describe(first);
  *match.add_teamb() = second ? Describe(*second) : MakeBot(match.teama(0));
  const char* method = second ? kind.method : kind.botMethod;

  json::Value message =
      json::Object({{"code", TarrowCodes::Maintenance}, {"msg", "no match server has room"}});
  std::set<std::string> failed;
  while (const auto room = _servers.Reserve(first.region, failed)) {
    match.set_matchid(foundation::UniqueId::Generate().ToString());
    match.set_roomindex(room->index);
    const protos::CreateMatchResponse created = co_await Create(room->serverId, method, match);
    if (created.code() == TarrowCodes::OK) {
      message = ToJson(match, created, *room, kind.matchType);
      break;
    }
    logging::Error("{server} could not create a match: {code} {msg}",
                   {room->serverId, created.code(), created.msg()});
    failed.insert(room->serverId);
  }
  _last[first.playerId] = {first, second ? second->playerId : "", rematchCount};
  _services.push(first.playerId, kind.foundRoute, message);
  if (!second) co_return;
  _last[second->playerId] = {*second, first.playerId, rematchCount};
  _services.push(second->playerId, kind.foundRoute, message);
}

core::Task<protos::CreateMatchResponse> Matchmaker::Create(const std::string& serverId, const char* method,
                                                           const protos::CreateMatchArg& match) const {
  protos::CreateMatchResponse response;
  try {
    const cluster::Route route("gameRemote", method);
    response = co_await _cluster.Rpc<protos::CreateMatchResponse>(serverId, route, match);
  } catch (const std::exception& error) {
    response.set_msg(error.what());
  }
  co_return response;
}

protos::TeamPlayer Matchmaker::Describe(const Seeker& seeker) const {
  Player* account = _services.players.Find(seeker.playerId);
  if (!account) throw core::OutOfRange("there is no player " + seeker.playerId);
  const Wallet wallet(*account);
  protos::TeamPlayer player;
  player.set_privateid(TextOf(account->data["privateId"]));
  player.set_publicid(account->id);
  player.set_name(TextOf(account->data["name"]));
  player.set_accesstoken(seeker.accessToken);
  player.set_numberofmatches(IntOf(account->data["numberOfWins"]) + IntOf(account->data["numberOfLosses"]));
  player.set_trophies(static_cast<int32_t>(wallet.Balance("trophies")));
  player.set_maxtrophies(std::max(player.trophies(), static_cast<int32_t>(wallet.Balance("maxTrophies"))));
  player.set_hardcurrency(static_cast<int32_t>(wallet.Balance("hardCurrency")));
  player.set_tourid(seeker.tour);
  player.set_skinid(std::string(foundation::kEmptyUuid));
  player.set_mu(1000);
  player.set_sigma(333);
  Equip(player, *account);
  AssistSwipes(player, _services.documents.Content("remote_config")["SwipeAssistConfiguration"]["Segments"]);
  return player;
}

void Matchmaker::Equip(protos::TeamPlayer& player, Player& account) const {
  const metagame::MetagameConfigCollection& configs = _services.documents.Configs();
  Inventory inventory(account, _services);
  for (const match::PlayerItem& item : inventory.Lineup(player.tourid())) {
    protos::TeamPlayerItem& card = *player.add_items();
    card.set_id(item.Id);
    card.set_level(item.Level);
  }
  if (const metagame::DeckRecord* deck = inventory.ActiveDeck(); deck && !deck->skin.empty())
    player.set_skinid(deck->skin);
  for (const auto& [id, booster] : inventory.boosters) {
    if (!booster.IsEquipped || booster.Quantity < 1) continue;
    protos::TeamPlayerBooster& equipped = *player.add_boosters();
    equipped.set_id(id);
    equipped.set_amountavailable(booster.Quantity);
  }
  player.mutable_signaturemove()->set_id(std::string(foundation::kEmptyUuid));
  const metagame::SignatureMoveConfig* move =
      configs.SignatureMovesConfig->GetSignatureMoveConfigByCharacterId(player.items(0).id());
  if (const json::Value* owned =
          move ? account.data["signatureMoves"]["signatureMoves"].Find(move->Id) : nullptr) {
    player.mutable_signaturemove()->set_id(move->Id);
    player.mutable_signaturemove()->set_level(IntOf((*owned)["level"]));
  }
}

protos::TeamPlayer Matchmaker::MakeBot(const protos::TeamPlayer& opponent) const {
  const json::Value settings = _services.documents.Content("matchmaking");
  protos::TeamPlayer bot = opponent;
  bot.clear_accesstoken();
  bot.clear_privateid();
  bot.clear_swipeassistconfig();
  bot.clear_boosters();
  bot.set_skinid(std::string(foundation::kEmptyUuid));
  *bot.mutable_signaturemove() = {};
  bot.mutable_signaturemove()->set_id(std::string(foundation::kEmptyUuid));
  bot.set_publicid(std::string(foundation::kEmptyUuid));
  bot.set_name(OneOf(settings.At("botNames")).Text());
  for (const json::Value& step : settings.At("botSkills").Items())
    if (opponent.trophies() >= step.At("fromTrophies").Int()) bot.set_botskill(step.At("skill").Text());
  // Nobody meets themselves.
  std::string& character = *bot.mutable_items(0)->mutable_id();
  for (const json::Value& other : settings.At("botCharacters").Items())
    if (other.Text() != opponent.items(0).id()) character = other.Text();
  return bot;
}

}  // namespace backend
