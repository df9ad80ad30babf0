#include "backend/matches/matchmaker.h"

#include "backend/clubs/club_slam_day.h"
#include "backend/clubs/clubs.h"
#include "backend/events/blitz.h"
#include "backend/events/tournaments.h"
#include "backend/friends.h"
#include "backend/inventory.h"
#include "backend/matches/found_match_message.h"
#include "backend/matches/match_results.h"
#include "backend/titles.h"
#include "backend/wallet.h"
#include "engine/core/fields.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "foundation/security/unique_id.h"
#include "match/model/match_type.h"
#include "metagame/model/leagues/metagame_leagues_config.h"
#include "metagame/model/matches/after_match.h"
#include "metagame/model/matches/metagame_party_match_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "protos/create_match.pb.h"
#include "protos/create_match_response.pb.h"

FIELDS(backend::MatchmakingSettings::BotSkill::Look, {"cardLevel", &R::cardLevel})
FIELDS(backend::MatchmakingSettings::BotSkill, {"fromTrophies", &R::fromTrophies}, {"skill", &R::skill},
       {"metadata", &R::metadata, json::Optional})
FIELDS(backend::MatchmakingSettings, {"secondsUntilBot", &R::secondsUntilBot, json::Optional},
       {"botSkills", &R::botSkills})

namespace backend {

using foundation::TarrowCodes;
using metagame::ClubSlamCourtExtensions;

MatchmakingSettings MatchmakingSettings::Read(const Documents& documents) {
  return json::Read<MatchmakingSettings>(documents.Content("matchmaking"), {.complete = true}, "matchmaking");
}

MatchmakingSettings::BotSkill MatchmakingSettings::SkillFor(int32_t trophies, int32_t levelCap) const {
  BotSkill skill;
  for (const BotSkill& next : botSkills)
    if (trophies >= next.fromTrophies) skill = next;
  if (levelCap == 0 || skill.metadata.cardLevel <= levelCap) return skill;
  return *std::ranges::min_element(
      botSkills, {}, [&](const BotSkill& one) { return std::abs(one.metadata.cardLevel - levelCap); });
}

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

static constexpr MatchKind kFriendMatch{nullptr, "metagame.matchmakingHandler.matchFound", "friendMatch",
                                        "createFriendMatch", nullptr};

constexpr const char* kMinigameFound = "metagame.eventsHandler.bullseyeMatchFound";

struct Matchmaker::Created {
  protos::CreateMatchResponse answer;
  MatchServerAddress server;
};

static json::Value NoRoomMessage() {
  return json::Object({{"code", TarrowCodes::Maintenance}, {"msg", "no match server has room"}});
}

// True once for players who were just welcomed back: they try out their present against an easy bot.
static bool TakeWelcomeMatch(const MatchKind& kind, Player& player) {
  json::Value reengagement = player.data["reengagement"];
  if (&kind != MatchKinds().data() || !reengagement.IsObject() || !reengagement.Contains("meetsBot"))
    return false;
  reengagement.Remove("meetsBot");
  player.data.Set("reengagement", reengagement);
  return true;
}

// When a server dies, nobody can join its matches any more or report their end, so their players are free.
void Matchmaker::OnServer(cluster::ServiceDiscoveryAction action, const cluster::Server& server) {
  _servers.OnServer(action, server);
  if (action != cluster::ServiceDiscoveryAction::ServerRemoved) return;
  std::erase_if(_taken, [&](const auto& entry) {
    if (entry.second.serverId != server.id) return false;
    _services.matches.End(entry.first);
    return true;
  });
}

// Players who search but never join would block rooms, so they have to pause. The first time is forgiven, as
// their connection may be at fault. If nobody has reached the server yet, it may be the server's fault.
void Matchmaker::OnCancelled(const std::string& matchId, const std::set<std::string>& missing) {
  constexpr int64_t firstPause = 60;
  constexpr int32_t mostDoublings = 6;
  _services.matches.End(matchId);
  for (const std::string& playerId : missing) {
    const auto found = _last.find(playerId);
    if (found == _last.end() || found->second.matchId != matchId) continue;
    Last& last = found->second;
    last.used = _services.clock.Steady();
    if (!_servers.IsReached(last.place.serverId) || std::exchange(last.wasMissed, true)) continue;
    if (++last.missed >= 2)
      last.pauseUntil = _services.clock.Steady() + (firstPause << std::min(last.missed - 2, mostDoublings));
  }
}

int64_t Matchmaker::MillisecondsUntilBot() const {
  return std::llround(MatchmakingSettings::Read(_services.documents).secondsUntilBot * 1000);
}

// Throws a Refusal if the player may not play this match or can't pay for it. The first tour is open to
// players with too few coins, too, so that everybody has a match to play.
void Matchmaker::CheckEntry(const Seeker& seeker, Player& player) const {
  const bool isOfTournament = match::MatchType::IsTournamentMatch(seeker.kind->matchType),
             isOfClubSlam = match::MatchType::IsClubSlamMatch(seeker.kind->matchType);
  // Otherwise players could play two matches at once, of which only the better one would count.
  if ((isOfTournament || isOfClubSlam) && MustWait(player.id))
    throw Refusal(TarrowCodes::Forbidden, "your last match still runs");
  if (isOfTournament) Tournaments(_services, player).CheckMatch(seeker.isTryAgain);
  if (isOfClubSlam) {
    if (!ClubSlamCourtExtensions::IsClubSlamCourt(seeker.tour))
      throw Refusal(TarrowCodes::BadRequest, "there is no such court");
    ClubSlamDay(_services, player).CheckCourt(ClubSlamCourtExtensions::GetCourtFromTourId(seeker.tour));
  }
  if (!match::MatchType::IsTourMatch(seeker.kind->matchType)) return;
  const metagame::MetagameTourConfigs& tours = *_services.documents.Configs().TourConfig;
  const metagame::TourConfig& tour = tours.GetTourById(seeker.tour);
  const Wallet wallet(player);
  if (!tours.TourExists(seeker.tour) || tour.IsPractice || wallet.Balance("maxTrophies") < tour.MinTrophies)
    throw Refusal(TarrowCodes::Forbidden, "you haven't reached this tour");
  if (!tours.IsPracticeTour(seeker.tour) && !IsNewcomersMatch(*seeker.kind, player, _services) &&
      wallet.Balance("softCurrency") < tour.EntryFee)
    throw Refusal(TarrowCodes::UnprocessableEntity, "not enough coins for this tour");
}

bool Matchmaker::MustWait(const std::string& playerId) const {
  if (_beginning.contains(playerId)) return true;
  const auto last = _last.find(playerId);
  if (last == _last.end()) return false;
  return _services.clock.Steady() < last->second.pauseUntil ||
         (_services.matches.Runs(last->second.matchId) && _servers.HasMatch(last->second.place));
}

// Checks again before the match begins, as the player may have spent the fee, and tells players who can't
// play. A mistake in one player's document must not keep others waiting.
bool Matchmaker::MayStillPlay(const Seeker& seeker) const {
  const auto tell = [&](std::string_view code, const char* reason) {
    _services.push(seeker.playerId, seeker.kind->foundRoute, json::Object({{"code", code}, {"msg", reason}}));
    return false;
  };
  try {
    return _services.Change([&] {
      Player* const player = _services.players.Find(seeker.playerId);
      if (!player) return false;
      const Documents::Reading reading(_services.documents, DocumentsVersionOf(*player));
      CheckEntry(seeker, *player);
      return true;
    });
  } catch (const Refusal& refusal) {
    return tell(refusal.code, refusal.what());
  } catch (const std::exception& error) {
    logging::Error(error, "{player} can't play", {seeker.playerId});
    return tell(TarrowCodes::Internal, error.what());
  }
}

std::optional<Seeker> Matchmaker::TakeOpponent(const Seeker& seeker) {
  const auto mayHelpToWin = [&](const Seeker& other) {
    const std::string_view type = seeker.kind->matchType;
    const bool inTournament =
        match::MatchType::IsTournamentMatch(type) || match::MatchType::IsClubSlamMatch(type);
    return (!seeker.club.empty() && other.club == seeker.club) ||
           _services.matches.MayBeTradingWins(seeker.playerId, other.playerId) ||
           _services.matches.MayBeHelpedToWin(seeker.playerId, other.playerId, inTournament);
  };
  while (true) {
    const auto found = FirstByTurn([&](const Seeker& other) {
      return !other.isBusy && !other.wantsBot && other.kind == seeker.kind && other.tour == seeker.tour &&
             other.code == seeker.code && other.pointsPerGoal == seeker.pointsPerGoal &&
             !(seeker.kind->botMethod && mayHelpToWin(other));
    });
    if (found == _waiting.end()) return std::nullopt;
    Seeker opponent = std::move(*found);
    _waiting.erase(found);
    if (MayStillPlay(opponent)) return opponent;
  }
}

void Matchmaker::ApplyRulesOfKind(Seeker& seeker, const Request& request) const {
  const metagame::MetagameTourConfigs& tours = *_services.documents.Configs().TourConfig;
  const metagame::TourConfig& tour = tours.GetTourById(seeker.tour);
  seeker.levelCap = tour.CapLevel;
  const std::string_view type = seeker.kind->matchType;
  // Otherwise players with a modified game could choose their opponent in matches that pay.
  if (!match::MatchType::IsPartyMatch(type)) seeker.code.clear();
  if (match::MatchType::IsTourMatch(type)) {
    seeker.terms = TermsOf(tour);
    // Whoever lacks the coins for their own tour may play far below it, but not against its beginners.
    const auto trophies = static_cast<int32_t>(Wallet(request.Asker()).Balance("trophies"));
    if (tours.GetHighestTourFromTrophies(trophies, false).TourNumber > tour.TourNumber + 1)
      seeker.code = "above";
  }
  if (match::MatchType::IsClubSlamMatch(type)) {
    seeker.character = ClubSlamDay(_services, request.Asker()).BeginMatch();
    seeker.pointsPerGoal = ClubSlamDay::PointsPerGoal(_services);
    if (const auto club = Clubs(_services).Of(request.Asker())) {
      seeker.club = club->Id;
      seeker.levelCap =
          _services.documents.Configs().ClubSlamConfig->GetDivisionInfo(club->Division).levelCap;
    }
    seeker.code = std::to_string(seeker.levelCap);  // so that opponents have the same cap
  }
  if (match::MatchType::IsPartyMatch(type)) {
    const metagame::PartyMatchConfig* const party = _services.documents.Configs().PartyMatchConfig->GetConfig(
        json::ToText(request.parameters["configName"]));
    if (!party || seeker.code.empty()) throw Refusal(TarrowCodes::BadRequest, "there is no such party match");
    std::tie(seeker.tour, seeker.levelCap, seeker.allowAllStrings) =
        std::tie(party->TourId, party->LevelCap, party->AllowAllStrings);
  }
  if (match::MatchType::IsTournamentMatch(type)) {
    const Tournaments::Match place = Tournaments(_services, request.Asker()).BeginMatch(seeker.isTryAgain);
    std::tie(seeker.tour, seeker.code, seeker.levelCap, seeker.pointsPerGoal, seeker.terms) =
        std::tie(place.tourId, place.league, place.levelCap, place.pointsPerGoal, place.terms);
  }
  if (match::MatchType::IsBlitzMatch(type)) {
    const Blitz blitz(_services, request.Asker());
    seeker.tour = blitz.TourForMatch();
    seeker.code = blitz.League();
    seeker.levelCap = _services.documents.Configs().EventsConfig->GetCapLevel(blitz.League());
  }
}

double Matchmaker::Find(const MatchKind& kind, const Request& request) {
  const json::Value& parameters = request.parameters;
  const json::Value& slam = parameters["tourId"];
  Seeker seeker{&kind,
                request.Asker().id,
                request.session.accessToken,
                CrowdOf(request.session.address, request.Asker().id),
                json::ToText(slam.IsText() ? slam : parameters["tour"]),
                json::ToText(parameters["region"]),
                json::ToText(parameters["matchCode"]),
                _services.clock.SteadyInMilliseconds(),
                parameters["isTryAgainMatch"] == json::Value(true)};
  CheckEntry(seeker, request.Asker());
  ApplyRulesOfKind(seeker, request);
  Forget(seeker.playerId);
  _services.matches.Leave(seeker.playerId);  // searching gives up the last match
  if (const Pairing* const last = PairingOf(seeker.playerId); last && last->wantsRematch)
    CancelRematch(seeker.playerId);
  seeker.wantsBot = IsNewcomersMatch(kind, request.Asker(), _services);
  if (!seeker.wantsBot) seeker.wantsBot = seeker.isWelcome = TakeWelcomeMatch(kind, request.Asker());
  // 0: the match begins at once, or nobody can tell when an opponent comes or a room is free.
  if (Seek(std::move(seeker)) || !kind.botMethod || _servers.AreFull()) return 0;
  const auto last = _last.find(request.Asker().id);
  const int64_t pause = last == _last.end() ? 0 : last->second.pauseUntil - _services.clock.Steady();
  return std::max(static_cast<double>(MillisecondsUntilBot()) / 1000, static_cast<double>(pause));
}

// Players could take all rooms by beginning match after match, so the next one waits until the last one ends.
bool Matchmaker::Seek(Seeker seeker) {
  const std::string playerId = seeker.playerId;
  seeker.isBusy = MustWait(playerId);
  seeker.isDue = !seeker.isBusy;
  _waiting.push_back(std::move(seeker));
  GiveRooms();
  return std::ranges::count(_waiting, playerId, &Seeker::playerId) == 0;
}

// Goes on for 20 ms at most, as the main thread has other work.
void Matchmaker::GiveRooms() {
  constexpr int64_t longest = 20;  // milliseconds
  const int64_t end = _services.clock.SteadyInMilliseconds() + longest;
  while (_services.clock.SteadyInMilliseconds() < end) {
    const auto next = NextDue();
    if (next == _waiting.end()) return;
    Seeker seeker = std::move(*next);
    _waiting.erase(next);
    if (MayStillPlay(seeker)) Begin(std::move(seeker));
  }
}

// Returns the next player who gets a room. Rematches don't wait for one.
std::vector<Seeker>::iterator Matchmaker::NextDue() {
  const bool areFull = std::ranges::count(_waiting, true, &Seeker::isDue) > 0 && _servers.AreFull();
  return FirstByTurn(
      [&](const Seeker& seeker) { return seeker.isDue && (!areFull || seeker.rematchCount > 0); });
}

// Prefers the crowd with the fewest rooms, then who came first. So nobody keeps all rooms, but a crowd that
// is alone may have them. For each fourth room only the time counts: otherwise those who share an address
// with many others, as customers of a phone company do, could wait without end.
template <class Test>
std::vector<Seeker>::iterator Matchmaker::FirstByTurn(const Test& test) {
  std::vector<std::vector<Seeker>::iterator> found;
  for (auto seeker = _waiting.begin(); seeker != _waiting.end(); ++seeker)
    if (test(*seeker)) found.push_back(seeker);
  if (found.size() < 2) return found.empty() ? _waiting.end() : found.front();
  if (_given % 4 == 3)
    return *std::ranges::min_element(found, {}, [](const auto& seeker) { return seeker->since; });
  std::map<Crowd, size_t> rooms;
  for (const auto& [player, crowd] : _beginning) ++rooms[crowd];
  for (const auto& [matchId, room] : _taken)
    if (_services.matches.Runs(matchId))
      for (const Crowd& crowd : room.crowds) ++rooms[crowd];
  return *std::ranges::min_element(
      found, {}, [&](const auto& seeker) { return std::pair(rooms[seeker->crowd], seeker->since); });
}

// Begins a match in a free room if there is an opponent. Otherwise the player waits for one.
void Matchmaker::Begin(Seeker seeker) {
  seeker.isDue = false;
  std::optional<Seeker> opponent;
  if (!seeker.wantsBot) opponent = TakeOpponent(seeker);
  if (!opponent && !seeker.wantsBot && !seeker.takesBot) {
    _waiting.push_back(std::move(seeker));
    return;
  }
  ++_given;
  if (opponent)
    Start(*std::move(opponent), std::move(seeker), 0).Forget();
  else
    Start(seeker, std::nullopt, seeker.rematchCount).Forget();
}

void Matchmaker::Forget(const std::string& playerId) {
  std::erase_if(_waiting, [&](const Seeker& seeker) { return seeker.playerId == playerId; });
}

void Matchmaker::Leave(const std::string& playerId) {
  Forget(playerId);
  if (!_services.matches.Plays(playerId)) CancelRematch(playerId);
}

void Matchmaker::Cancel(const std::string& playerId) {
  if (_services.matches.Plays(playerId)) throw Refusal(TarrowCodes::BadRequest, "your match has begun");
  Forget(playerId);
}

const char* Matchmaker::StatusOf(const std::string& playerId) const {
  if (_services.sessionsOf(playerId).empty()) return "offline";
  if (_services.matches.Plays(playerId)) return "playing";
  return std::ranges::count(_waiting, playerId, &Seeker::playerId) > 0 ? "finding" : "online";
}

void Matchmaker::Play(const FriendMatch& match, const Session& first, const Session& second) {
  for (const Session* session : {&first, &second}) Forget(session->playerId);
  GiveRooms();
  const auto seeker = [&](const Session& session) {
    Seeker seeker{&kFriendMatch,       session.playerId,
                  session.accessToken, CrowdOf(session.address, session.playerId),
                  match.tourId,        match.region};
    seeker.levelCap = match.levelCap;
    seeker.allowAllStrings = match.allowAllStrings;
    return seeker;
  };
  Start(seeker(first), seeker(second), 0).Forget();
}

void Matchmaker::Update() {
  const int64_t patience = _services.clock.SteadyInMilliseconds() - MillisecondsUntilBot();
  for (Seeker& seeker : _waiting) {
    const bool wasBusy = seeker.isBusy;
    if (wasBusy) seeker.isBusy = MustWait(seeker.playerId);
    seeker.takesBot = seeker.kind->botMethod && seeker.since <= patience;
    if (!seeker.isBusy && (wasBusy || seeker.takesBot)) seeker.isDue = true;
  }
  GiveRooms();
  LogFullServers();
  ForgetOldMatches();
  EndMatchesOfLostServers();
}

void Matchmaker::LogMissingServers() {
  const int64_t now = _services.clock.Steady();
  if (now < _nextMissing || _servers.AreFull()) return;
  _nextMissing = now + kLogPause;
  logging::Error("Nobody gets a match: there is no match server that takes any");
}

void Matchmaker::LogFullServers() {
  const int64_t now = _services.clock.Steady(), due = std::ranges::count(_waiting, true, &Seeker::isDue);
  if (now < _nextFull || due == 0 || !_servers.AreFull()) return;
  _nextFull = now + kLogPause;
  logging::Error(
      "{count} players wait for a match: all rooms are taken. More MAX_NUMBER_OF_MATCHES or servers help",
      {due});
}

// Looks through all of them once every few minutes, as there may be very many.
void Matchmaker::ForgetOldMatches() {
  constexpr int64_t keptFor = 7200, pause = 300;  // seconds
  const int64_t now = _services.clock.Steady();
  if (now < _nextForgetting) return;
  _nextForgetting = now + pause;
  std::erase_if(_last, [&](const auto& entry) { return now - entry.second.used > keptFor; });
}

// Matches go on while the back end restarts, unless their servers end as well, for example because the whole
// machine restarts. Nobody tells the new back end that these matches have ended, but their rooms are free.
void Matchmaker::EndMatchesOfLostServers() {
  constexpr int64_t pause = 5;  // seconds
  const int64_t now = _services.clock.Steady();
  if (now < _nextLost) return;
  _nextLost = now + pause;
  _services.matches.EndMatchesFromBeforeStart(
      [this](const CurrentMatches::Place& place) { return !_servers.HasMatch(place); });
}

Matchmaker::Pairing* Matchmaker::PairingOf(const std::string& playerId) {
  const auto last = _last.find(playerId);
  return last == _last.end() || !last->second.pairing ? nullptr : &*last->second.pairing;
}

void Matchmaker::Rematch(const std::string& playerId) {
  const auto found = _last.find(playerId);
  if (found == _last.end() || !found->second.pairing)
    throw Refusal(TarrowCodes::NotFound, "there was no match");
  Last& last = found->second;
  Pairing& mine = *last.pairing;
  last.used = _services.clock.Steady();
  // No rematch for other kinds: each of their matches is paid for, counted and checked separately.
  if (mine.self.kind->foundRoute != std::string_view(MatchKinds().front().foundRoute))
    throw Refusal(TarrowCodes::Forbidden, "this kind of match has no rematch");
  if (mine.self.kind != &kFriendMatch &&
      (mine.rematchCount >= metagame::kMaxRematches || _services.matches.WasForfeited(last.matchId)))
    throw Refusal(TarrowCodes::Forbidden, "there is no further rematch");
  Player& player = *_services.players.Find(playerId);
  if (mine.self.kind == &kFriendMatch && !FriendsOf(player).Has(mine.opponentId))
    throw Refusal(TarrowCodes::NotFound, "you are friends no more");
  CheckEntry(mine.self, player);
  Forget(playerId);  // the player looks for nobody else
  if (mine.opponentId.empty()) {
    Seeker again = mine.self;
    again.rematchCount = mine.rematchCount + 1;
    again.wantsBot = true;
    Seek(std::move(again));
    return;
  }
  Pairing* const theirs = PairingOf(mine.opponentId);
  if (!theirs || theirs->opponentId != playerId)
    throw Refusal(TarrowCodes::NotFound, "the opponent plays with somebody else");
  if (_services.sessionsOf(mine.opponentId).empty())
    throw Refusal(TarrowCodes::NotFound, "the opponent has left");
  if (MustWait(playerId)) throw Refusal(TarrowCodes::Forbidden, "your last match still runs");
  if (theirs->wantsRematch) {
    if (MustWait(mine.opponentId)) throw Refusal(TarrowCodes::NotFound, "the opponent plays something else");
    if (!MayStillPlay(theirs->self)) throw Refusal(TarrowCodes::NotFound, "the opponent can't play any more");
    GiveRooms();  // those who wait for a room come first
    theirs->wantsRematch = false;
    Start(theirs->self, mine.self, mine.rematchCount + 1).Forget();
    return;
  }
  mine.wantsRematch = true;
  mine.knowsOfEnd = theirs->knowsOfEnd = false;
  _services.push(mine.opponentId, "metagame.matchmakingHandler.rematchAccepted",
                 json::Object({{"code", TarrowCodes::OK}}));
}

// Ends the rematch for both. The opponent is told even if neither has asked for one, as they may be about to.
// They are told only once, as this also happens each time that somebody disconnects.
void Matchmaker::CancelRematch(const std::string& playerId) {
  if (_services.matches.Plays(playerId)) throw Refusal(TarrowCodes::BadRequest, "your match has begun");
  Pairing* const mine = PairingOf(playerId);
  if (!mine) return;
  mine->wantsRematch = false;
  Pairing* const theirs = PairingOf(mine->opponentId);
  if (!theirs || theirs->opponentId != playerId) return;
  theirs->wantsRematch = false;
  if (std::exchange(theirs->knowsOfEnd, true)) return;
  const json::Value payload = json::Object({{"cancellerPublicId", playerId}});
  _services.push(mine->opponentId, "metagame.matchmakingHandler.rematchCancelled",
                 json::Object({{"code", TarrowCodes::OK}, {"payload", payload}}));
}

core::Task<> Matchmaker::Start(Seeker first, std::optional<Seeker> second, int32_t rematchCount) {
  const MatchKind& kind = *first.kind;
  _services.matches.Enter(first.playerId);
  if (second) _services.matches.Enter(second->playerId);
  protos::CreateMatchArg match = Describe(first, second, rematchCount);
  const auto found = [&](const Seeker& seeker) {
    const Player& player = *_services.players.Find(seeker.playerId);
    return FoundPlayer{seeker.isTryAgain, ShownVipTier(player), WornTitle(player, _services)};
  };
  const std::array players{found(first), second ? found(*second) : FoundPlayer()};
  std::map<std::string, Crowd> crowds{{first.playerId, first.crowd}};
  if (second) crowds.emplace(second->playerId, second->crowd);

  const auto created =
      co_await CreateOnFreeServer(second ? kind.method : kind.botMethod, match, first.region, crowds);
  const json::Value message =
      created ? FoundMatchMessage(match, created->answer, created->server, players) : NoRoomMessage();
  Announce({first, second ? second->playerId : "", rematchCount}, message);
  if (second) Announce({*second, first.playerId, rematchCount}, message);
}

// Without a second player, the first one's opponent is a bot.
protos::CreateMatchArg Matchmaker::Describe(const Seeker& first, const std::optional<Seeker>& second,
                                            int32_t rematchCount) const {
  protos::CreateMatchArg match;
  match.set_tourid(first.tour);
  match.set_type(first.kind->matchType);
  match.set_slowdownfactor(1);
  match.set_rematchcount(rematchCount);
  if (first.pointsPerGoal > 0) {
    match.mutable_footballgameplay()->set_isfootballgameplay(true);
    match.mutable_footballgameplay()->set_goalscoremultiplier(first.pointsPerGoal);
  }
  *match.add_teama() = DescribePlayer(first, _services);
  *match.add_teamb() =
      second ? DescribePlayer(*second, _services) : MakeBot(first, match.teama(0), _services);
  return match;
}

// Tells a player that their match has begun, or that no server has room for it.
void Matchmaker::Announce(const Pairing& match, const json::Value& message) {
  const Seeker& seeker = match.self;
  const bool hasBegun = message.Contains("matchId");
  // The player may be searching again by now: their game would take this for the answer to the new search.
  const auto again = std::ranges::find(_waiting, seeker.playerId, &Seeker::playerId);
  if (again != _waiting.end()) {
    const bool isTheSame =
        again->tour == seeker.tour && again->kind->foundRoute == std::string_view(seeker.kind->foundRoute);
    if (!hasBegun || !isTheSame) return;
    _waiting.erase(again);
  }
  if (hasBegun) {
    _last[seeker.playerId].pairing = match;
    KeepTermsOf(seeker, message["matchId"].Text());
    json::Value running = message;  // for players who have left and join again
    if (seeker.kind == &kFriendMatch)
      running.Set("rejoinFriendMatchConfig",
                  json::Object({{"levelCap", seeker.levelCap}, {"allowAllStrings", seeker.allowAllStrings}}));
    _services.matches.Enter(seeker.playerId, running, seeker.allowAllStrings, _last[seeker.playerId].place);
  } else {
    _services.matches.Leave(seeker.playerId);
  }
  _services.push(seeker.playerId, seeker.kind->foundRoute, message);
}

void Matchmaker::KeepTermsOf(const Seeker& seeker, const std::string& matchId) {
  if (seeker.terms.IsNull()) return;
  core::Guarded("Keeping a match's terms", [&] {
    _services.ChangeInBatch([&] {
      Player* const player = _services.players.Find(seeker.playerId);
      if (player) KeepTerms(*player, matchId, seeker.terms);
      return true;
    });
  });
}

void Matchmaker::Remember(const std::string& matchId, const MatchServers::Room& room,
                          const std::map<std::string, Crowd>& players) {
  std::erase_if(_taken, [&](const auto& entry) { return !_services.matches.Runs(entry.first); });
  // The room was free, so a match that it had before the back end's start is over.
  const CurrentMatches::Place place{room.serverId, room.index};
  _services.matches.EndMatchesFromBeforeStart(
      [&place](const CurrentMatches::Place& other) { return other == place; });
  TakenRoom& taken = _taken[matchId];
  taken.serverId = room.serverId;
  for (const auto& [id, crowd] : players) {
    taken.crowds.insert(crowd);
    Last& last = _last[id];
    const int32_t missed = last.wasMissed ? last.missed : 0;
    last = {.matchId = matchId, .place = place, .used = _services.clock.Steady(), .missed = missed};
  }
}

void Matchmaker::Play(protos::CreateMiniGameMatchArg match, const Request& request) {
  Player& player = request.Asker();
  if (MustWait(player.id)) throw Refusal(TarrowCodes::Forbidden, "your last match still runs");
  Forget(player.id);
  protos::TeamPlayer& team = *match.mutable_team();
  team.set_privateid(player.id);  // by which the server reports the player
  team.set_accesstoken(request.session.accessToken);
  for (const match::PlayerItem& item : Inventory(player, _services).Lineup(0))
    team.add_items()->set_id(item.Id);
  match.set_slowdownfactor(1);
  // Begins after saving, because the match's end changes what this request saves.
  _services.WhenSaved([this, id = player.id, crowd = CrowdOf(request.session.address, player.id),
                       region = json::ToText(request.parameters["region"]),
                       match = std::move(match)] { StartMinigame(id, crowd, region, match).Forget(); });
}

core::Task<> Matchmaker::StartMinigame(std::string playerId, Crowd crowd, std::string region,
                                       protos::CreateMiniGameMatchArg match) {
  if (!_beginning.emplace(playerId, crowd).second) co_return;
  GiveRooms();
  const std::map<std::string, Crowd> crowds{{playerId, crowd}};
  const auto created = co_await CreateOnFreeServer("createMiniGameMatch", match, region, crowds);
  const json::Value message =
      created ? FoundMatchMessage(match, created->answer, created->server) : NoRoomMessage();
  if (created) _services.matches.Enter(playerId, message, /*allowsAllStrings=*/true, _last[playerId].place);
  _services.push(playerId, kMinigameFound, message);
}

// Tries one server after the other. Returns nullopt if none has room.
template <class Match>
core::Task<std::optional<Matchmaker::Created>> Matchmaker::CreateOnFreeServer(
    const char* method, Match& match, const std::string& region,
    const std::map<std::string, Crowd>& players) {
  std::optional<Created> created;
  std::set<std::string> failed;
  _beginning.insert(players.begin(), players.end());
  while (const auto room = _servers.Reserve(region, failed)) {
    // A server that didn't answer may have created its match all the same, so the next one gets another id. A
    // minigame keeps the id that the player's document has for it.
    if constexpr (std::is_same_v<Match, protos::CreateMatchArg>)
      match.set_matchid(foundation::UniqueId::Generate().ToString());
    match.set_roomindex(room->index);
    protos::CreateMatchResponse answer = co_await Create(room->serverId, method, match);
    if (answer.code() == TarrowCodes::OK) {
      Remember(match.matchid(), *room, players);
      created = {std::move(answer), {room->host, room->port, room->region}};
      break;
    }
    logging::Error("{server} could not create a match: {code} {reason}",
                   {room->serverId, answer.code(), answer.msg()});
    failed.insert(room->serverId);
  }
  if (!created && failed.empty()) LogMissingServers();
  for (const auto& [id, crowd] : players) _beginning.erase(id);
  co_return created;
}

template <class Match>
core::Task<protos::CreateMatchResponse> Matchmaker::Create(const std::string& serverId, const char* method,
                                                           const Match& match) {
  protos::CreateMatchResponse response;
  try {
    const cluster::Route route("gameRemote", method);
    response = co_await _cluster.Rpc<protos::CreateMatchResponse>(serverId, route, match);
  } catch (const std::exception& error) {
    // A server that has died, or is still starting, has no route.
    if (dynamic_cast<const cluster::TarrowTimeoutException*>(&error) ||
        dynamic_cast<const cluster::TarrowRouteNotFoundException*>(&error))
      _servers.OnNoAnswer(serverId);
    response.set_msg(error.what());
  }
  co_return response;
}

}  // namespace backend
