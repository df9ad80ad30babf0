/*
 * Ties one match server to its surroundings: player connections, the back end, replay storage and
 * metrics. Messages from players pass through here to the match server, which holds this object as
 * its host. A connection has to be added before its messages, because the player behind it is
 * looked up by connection id. Answers from the back end may come after the match is gone, so their
 * callbacks hold a core::Ref and do nothing once it is empty.
 */
#include "server/host/hosted_match.h"

#include "engine/core/log.h"
#include "engine/core/ref.h"
#include "foundation/metrics/metrics_reporters.h"
#include "match/assembly/matchmaking/equipped_strings.h"
#include "match/model/contexts.h"
#include "match/model/match_type.h"
#include "match/netcode/replay/replay_serializer.h"
#include "server/host/gameplay_server.h"
#include "server/host/i_gameplay_match_remote.h"
#include "server/host/match_ended_answer.h"
#include "server/host/replay_uploader.h"

namespace server {

using foundation::MetricsReporters;
using match::MatchData;
using match::MatchResult;
using match::PlayerGameplayProfile;

// The shared pointer is built with an empty owner, so dropping it never deletes this object.
// CreateMatch runs in the body, when all members are ready for calls to this host, and settings is
// moved there only after _remoteConfig has read it.
HostedMatch::HostedMatch(MatchEnvironment environment, metagame::MetagameConfigCollection configs,
                         const match::ServerMatchContent& content, match::ServerMatch::Settings settings,
                         const match::MatchServerTimes& times, int32_t roomIndex)
    : _environment(std::move(environment)),
      _configs(std::move(configs)),
      _roomIndex(roomIndex),
      _remoteConfig(settings.RemoteConfig),
      // The match server refers to this object without owning it, and ends with it.
      _match(std::make_unique<match::GameplayMatchServer>(
          std::shared_ptr<match::IMatchHost>(std::shared_ptr<void>(), this), times)) {
  _match->CreateMatch(content, std::move(settings));
}

std::vector<int32_t> HostedMatch::JoinBots() {
  std::vector<int32_t> connections;
  for (const PlayerGameplayProfile* profile : _match->Match().Profiles()) {
    if (!profile->IsBot()) continue;
    // Bots go through the same two steps as players, adding and joining, but they get no entry in
    // _playerIds. FindPlayerId therefore finds nobody for them, and their string choices skip the
    // back end check.
    const int32_t connection = _environment.Server->ConnectionPool().CreateBotConnection()->ConnectionId();
    connections.push_back(connection);
    _match->AddConnection(profile->Id, connection);
    _match->ReceivedJoinMatch(connection, false);
  }
  return connections;
}

// Connections

void HostedMatch::AddConnection(const std::string& accessToken, int32_t connectionId) {
  // The token is checked first, so an unknown one changes nothing. The match server knows the
  // player by Id, while _playerIds keeps PlayerId, which the back end is asked about.
  const PlayerGameplayProfile* profile = _match->FindByToken(accessToken);
  if (!profile) throw core::Argument("nobody in this match has that token");
  _match->AddConnection(profile->Id, connectionId);  // refuses floods, which must leave nothing behind
  _playerIds[connectionId] = profile->PlayerId;
}

void HostedMatch::RemoveConnection(int32_t connectionId) {
  _match->RemoveConnection(connectionId);
  _playerIds.erase(connectionId);
}

std::string HostedMatch::FindPlayerId(int32_t connectionId) const {
  const auto found = _playerIds.find(connectionId);
  return found == _playerIds.end() ? "" : found->second;
}

// Messages

void HostedMatch::ReceivedJoinMatch(int32_t connectionId, bool consumableSuggestionEnabled) {
  _match->ReceivedJoinMatch(connectionId, consumableSuggestionEnabled);
}

void HostedMatch::ReceivedInputs(int32_t connectionId, match::InputMessage& inputs) {
  _match->ReceivedInputs(connectionId, inputs);
}

// The player's last choice counts. The back end checks racket strings that aren't in the line-up, one at a
// time for each player.
bool HostedMatch::ReceivedEquipped(int32_t connectionId, const match::EquippingMessage& choice) {
  const std::string playerId = FindPlayerId(connectionId);
  // A running check comes before all other cases, even for a choice that needs none; otherwise the
  // late answer to an older choice would override a newer one. If a player picks A, then B, then C
  // while A is being checked, just C is kept.
  if (const auto asked = _pendingStringChecks.find(playerId); asked != _pendingStringChecks.end())
    asked->second = {connectionId, choice};
  else if (playerId.empty() || _match->AreStringsFixed() || choice.ItemId.empty() ||
           HasString(playerId, choice.ItemId))
    _match->ReceivedEquipped(connectionId, choice);
  else
    RequestStringCheck(connectionId, choice);
  return true;
}

void HostedMatch::RequestStringCheck(int32_t connectionId, const match::EquippingMessage& choice) {
  const std::string playerId = FindPlayerId(connectionId);
  // An entry without a value means that a check is running and no newer choice waits. It has to
  // exist before the request goes out, because the answer extracts it and reads its value.
  _pendingStringChecks[playerId] = std::nullopt;
  const auto answered = [self = core::Ref<HostedMatch>(this), playerId, connectionId,
                         choice](bool isAllowed) {
    if (!self) return;
    const logging::Scope log(self->LogContext());
    // Taking the entry out ends the check. If it stayed, ReceivedEquipped would park the waiting
    // choice again instead of handling it. With a newer choice waiting, the answer about the old
    // one is ignored, and the newer one may start its own check.
    const std::optional<Choice> next = self->_pendingStringChecks.extract(playerId).mapped();
    if (next) {
      self->ReceivedEquipped(next->connectionId, next->message);
      return;
    }
    match::EquippingMessage allowed = choice;
    if (!isAllowed) {
      logging::Warning("{playerId} may not play with {itemId}", {playerId, choice.ItemId});
      allowed.ItemId.clear();  // the player keeps the current string, and the match doesn't wait for them
    }
    self->_match->ReceivedEquipped(connectionId, allowed);
  };
  _environment.Remote->CheckString(playerId, choice.ItemId, answered);
}

// Whether the player had this string when the match was created.
bool HostedMatch::HasString(const std::string& playerId, const std::string& itemId) const {
  for (const PlayerGameplayProfile* profile : _match->Match().Profiles())
    if (profile->PlayerId == playerId)
      return std::ranges::count(profile->EquippedItems, itemId, &match::PlayerItem::Id) > 0;
  return false;
}

void HostedMatch::Send(const match::Packet& packet, std::span<const int32_t> connectionIds) {
  _environment.Server->Send(packet, connectionIds);
}

std::optional<PlayerGameplayProfile> HostedMatch::WithString(const PlayerGameplayProfile& profile,
                                                             const std::string& itemId,
                                                             const std::string& packId) {
  // The namespace is needed, since the bare name would find this method itself.
  return match::WithString(profile, itemId, packId, *_configs.ItemsConfig);
}

// Reports

void HostedMatch::ReportResult(const MatchResult& match,
                               std::function<void(std::optional<match::MatchEndedMessage>)> answered) {
  // Works on a copy, as the boosters are changed before the result is sent. The answer is later
  // read against this same copy.
  MatchResult result = match;
  UseUpSlamPoints(result);
  CountResult(result);
  _isReporting = true;
  // The file name has to match the one in UploadReplay, or the back end would be given the address
  // of another file.
  const std::string replay =
      _environment.Replays ? _environment.Replays->BuildReplayUrl(MatchId() + ".qvr") : "";
  const core::Ref<HostedMatch> self(this);
  const auto failed = [self, answered](const std::exception&) {
    if (!self) return;
    self->_isReporting = false;
    // Read before answered runs, because that call may change the state of the match server.
    const bool isAbandoned = self->_match->CanBeDestroyed();
    answered(std::nullopt);
    if (isAbandoned) self->_environment.ReportCancelled(self->MatchId());  // nobody else would report it
  };
  _environment.Remote->MatchEnded(
      _match->Match(), result, _configs, replay,
      [self, answered, failed, result](const protos::MatchEndedResponse& response) {
        if (!self) return;
        const logging::Scope log(self->LogContext());
        std::optional<match::MatchEndedMessage> message;
        // Just the reading is guarded: an unreadable answer takes the same path as a failed
        // request, while an exception from answered isn't mistaken for one.
        try {
          message = ReadMatchEndedAnswer(self->_match->Match(), result, response);
        } catch (const std::exception& error) {
          logging::Error(error, "The answer to the result of match {matchId} makes no sense",
                         {self->MatchId()});
          return failed(error);
        }
        self->_isReporting = false;
        answered(std::move(message));
      },
      failed);
}

void HostedMatch::UploadReplay(const MatchData& match, match::RudaraContexts& contexts,
                               const match::ReplayOutcome& outcome) {
  Upload(match.MatchId + ".qvr", match, contexts, outcome);
}

void HostedMatch::UploadCrashedReplay(const MatchData& match, match::RudaraContexts& contexts) {
  MetricsReporters::ReportCount("game_server_room_crash_count", {}, 1);
  // The suffix keeps this file apart from the regular replay of the same match, and the outcome
  // stays at its defaults.
  Upload(match.MatchId + "_crashed.qvr", match, contexts, {});
}

void HostedMatch::Upload(const std::string& fileName, const MatchData& match, match::RudaraContexts& contexts,
                         const match::ReplayOutcome& outcome) {
  if (!_environment.Replays) return;
  // The replay is extracted now, but serialized when the uploader calls the function, which keeps
  // it alive through the shared pointer.
  auto replay =
      std::make_shared<match::Replay>(match::ExtractReplay(contexts, match, _remoteConfig, outcome));
  replay->Hash = _configs.LocalGameplayConfigHash;
  _environment.Replays->Upload(fileName, [replay] { return match::ReplaySerializer::Serialize(*replay); });
}

// Boosters that double slam points count as used in each club slam match, without the player doing anything.
void HostedMatch::UseUpSlamPoints(MatchResult& result) const {
  if (match::MatchType::GetNormalizedMatchType(GetMatchType()) != match::MatchType::MatchTypeClubSlam) return;
  // Pointers, so that the loop changes the result itself and not copies of the two profiles.
  for (PlayerGameplayProfile* profile : {&result.Winner, &result.Loser})
    for (match::PlayerBooster& booster : profile->Boosters) {
      const match::BoosterConfig* config = _configs.BoostersConfig->GetBoosterConfig(booster.BoosterId);
      if (config && config->Type == match::BoosterType::DOUBLE_SLAM_POINTS) booster.ConsumedAmount = 1;
    }
}

// Metrics

void HostedMatch::Count(std::string_view metric, const MatchData&) {
  MetricsReporters::ReportCount(metric, Tags().MetricTags, 1);
}

// The tags show how new players' first matches go.
void HostedMatch::CountResult(const MatchResult& result) const {
  const auto isNew = [](const PlayerGameplayProfile& player) {
    return !player.IsBot() && player.NumberOfMatches <= 2;
  };
  match::MatchTags::Tags tags = Tags().MetricTags;
  // If both players are new, the winner is described. A winner with 40 matches and a loser with 2
  // give matchCount 2, result "lose" and the winner's BotSkill. If neither is new, the match is
  // still counted, with its general tags alone.
  const bool hasWon = isNew(result.Winner);
  if (hasWon || isNew(result.Loser)) {
    const PlayerGameplayProfile& player = hasWon ? result.Winner : result.Loser;
    tags["matchCount"] = std::to_string(player.NumberOfMatches);
    tags["result"] = hasWon ? "win" : "lose";
    tags["bot"] = (hasWon ? result.Loser : result.Winner).BotSkill;
  }
  MetricsReporters::ReportCount("game_server_match_bot", tags, 1);
}

}  // namespace server
