/*
 * Holds a player's sign-up to a tournament and works out from its brackets what the player can do
 * next. Bracket JSON goes through BracketData into long-lived TournamentBracket objects, which
 * screens can watch through Updated. PlayerTournament pairs brackets with rounds by position, so
 * they must be added in the order of the rounds. Its state, claim and round-end queries are
 * computed afresh from the brackets and the rounds' clock, with nothing cached. A newly read
 * sign-up can take over the former one's bracket objects through KeepBrackets, while UpdateBracket
 * refreshes a single bracket in place.
 */
#include "metagame/model/leagues/player_tournament.h"

#include "engine/core/fields.h"

namespace metagame {
namespace {

// Takes in the JSON before a bracket copies what it wants. Since each field is optional, a
// document that leaves one out gives its initial value here, and copying that resets the bracket's
// field instead of keeping the former value.
struct BracketData {
  bool promoted = false, claimable = false, claimed = false, tryAgainExpired = false;
  int32_t qualificationSize = 0, matchesPlayed = 0, burnedMatches = 0, slotBurnedMatches = 0;
  std::optional<MatchResultSimplified> lastMatchResult;
  std::vector<TournamentPlayerEntry> players;
};

}  // namespace
}  // namespace metagame

using enum json::Mark;

FIELDS(metagame::TournamentPlayerEntry, {"rank", &R::Rank, Optional}, {"publicId", &R::Id, Optional},
       {"name", &R::Name, Optional}, {"score", &R::Score, Optional}, {"balance", &R::Balance, Optional},
       {"totalMatches", &R::TotalMatches, Optional}, {"userPicURL", &R::PictureUrl, Optional})
FIELDS(metagame::BracketData, {"promoted", &R::promoted, Optional}, {"claimable", &R::claimable, Optional},
       {"claimed", &R::claimed, Optional}, {"tryAgainExpired", &R::tryAgainExpired, Optional},
       {"qualificationSize", &R::qualificationSize, Optional}, {"matchesPlayed", &R::matchesPlayed, Optional},
       {"burnedMatches", &R::burnedMatches, Optional}, {"slotBurnedMatches", &R::slotBurnedMatches, Optional},
       {"lastMatchResult", &R::lastMatchResult, Optional}, {"players", &R::players, Optional})

namespace metagame {

namespace {

BracketData ReadBracket(const json::Value& data) {
  return json::Read<BracketData>(data, json::Complete, "bracket " + json::ToText(data["bracketId"]));
}

}  // namespace

// Players in the data are not taken over here, because UpdateData clears the standings. They
// arrive with the first UpdateBracketPlayers, and until then both positions stay at -1.
TournamentBracket::TournamentBracket(const json::Value& data, std::string playerId, TournamentRound round)
    : Round(std::move(round)), BracketId(json::ToText(data["bracketId"])), _playerId(std::move(playerId)) {
  UpdateData(data);
}

// The result points into Players or to a shared blank entry, so don't hold it across an update
// that replaces the standings. The blank entry has rank 0 and no matches, which callers use to
// notice an unlisted player.
const TournamentPlayerEntry& TournamentBracket::GetPlayer(std::string_view id) const {
  static const TournamentPlayerEntry nobody;
  const auto player = std::ranges::find(Players, id, &TournamentPlayerEntry::Id);
  return player == Players.end() ? nobody : *player;
}

// A new match comes after those already played, while a repeated one keeps its number. With 3 of 5
// matches played this gives 4 for a new match and 3 for a repetition; with all 5 played it gives 5
// for both.
int32_t TournamentBracket::MatchNumber(bool isTryAgain) const {
  return std::min(OwnMatches() + !isTryAgain, Round.MaxMatches);
}

void TournamentBracket::UpdateData(const json::Value& data) {
  const BracketData read = ReadBracket(data);
  // With no standings, OwnMatches() falls back to MatchesPlayed, which is set next.
  Players.clear();
  MatchesPlayed = read.matchesPlayed;
  BurnedMatches = read.burnedMatches;
  SlotBurnedMatches = read.slotBurnedMatches;
  Promoted = read.promoted;
  Claimable = read.claimable;
  Claimed = read.claimed;
  QualificationZoneSize = read.qualificationSize;
  TryAgainExpired = read.tryAgainExpired;
}

// Round and BracketId are const and stay as they are, so the caller must make sure that both
// objects stand for the same bracket and round.
void TournamentBracket::UpdateFrom(const TournamentBracket& latest) {
  Promoted = latest.Promoted;
  Claimable = latest.Claimable;
  Claimed = latest.Claimed;
  QualificationZoneSize = latest.QualificationZoneSize;
  MatchesPlayed = latest.MatchesPlayed;
  BurnedMatches = latest.BurnedMatches;
  SlotBurnedMatches = latest.SlotBurnedMatches;
  TryAgainExpired = latest.TryAgainExpired;
}

// The standings must be replaced before UpdatePlayerPosition looks up the player in them. Updated
// comes last so that listeners find the bracket complete. Claimed and QualificationZoneSize keep
// their values.
void TournamentBracket::UpdateBracketPlayers(const json::Value& data) {
  BracketData read = ReadBracket(data);
  Players = std::move(read.players);
  Promoted = read.promoted;
  Claimable = read.claimable;
  UpdatePlayerPosition();
  UpdateTryAgainMatchInfo(data);
  Updated.Raise();
}

// A document without lastMatchResult clears the former result. This doesn't raise Updated by
// itself.
void TournamentBracket::UpdateTryAgainMatchInfo(const json::Value& data) {
  BracketData read = ReadBracket(data);
  MatchesPlayed = read.matchesPlayed;
  BurnedMatches = read.burnedMatches;
  SlotBurnedMatches = read.slotBurnedMatches;
  LastMatchResult = std::move(read.lastMatchResult);
  TryAgainExpired = read.tryAgainExpired;
}

void TournamentBracket::UpdatePlayerPosition() {
  // The old position moves to PreviousPlayerPosition in the same step. Starting from -1, ranks 5
  // and then 3 leave 3 as the current and 5 as the previous position. An unlisted player gets 0.
  PreviousPlayerPosition = std::exchange(CurrentPlayerPosition, PlayerEntry().Rank);
}

void TournamentBracket::ClaimedReward() {
  Claimable = false;
  // Clearing Claimable alone wouldn't do, since BracketShouldBeClaimable also accepts a promoted
  // bracket whose round has rewards.
  Claimed = true;
}

void PlayerTournamentMetadata::Concat(const PlayerTournamentMetadata& other) {
  // Works on a copy, so that a duplicate key found halfway leaves Values untouched.
  json::Value all = Values;
  for (const json::Member& member : other.Values.Members()) {
    if (all.Contains(member.key)) throw core::DuplicateKey("the sign-up already says " + member.key);
    all.Set(member.key, member.value);
  }
  Values = std::move(all);
}

PlayerTournament::PlayerTournament(const json::Value& data, std::string playerId,
                                   std::shared_ptr<const foundation::IClock> clock,
                                   const MetagameEventsConfig& events)
    : Tournament(Tournament::Read(data["tournament"], std::move(clock), events)),
      LeagueType(json::ToText(data["league"])),
      _playerId(std::move(playerId)) {
  // AddBracket needs Tournament and _playerId, which are initialized by now.
  if (const json::Value& brackets = data["brackets"]; !brackets.IsNull())
    for (const json::Value& bracket : brackets.Items()) AddBracket(bracket);
  if (const json::Value& metadata = data["metadata"]; metadata.IsObject()) Metadata.Values = metadata;
}

// Searches from the latest round backwards. std::invoke lets the test be a lambda or a pointer to
// a member such as Promoted. The brackets can be changed through the result although the method is
// const.
template <class Test>
TournamentBracket& PlayerTournament::LastWhere(Test test) const {
  const auto bracket = std::find_if(Brackets.rbegin(), Brackets.rend(),
                                    [&](const auto& bracket) { return std::invoke(test, *bracket); });
  if (bracket == Brackets.rend()) throw core::InvalidOperation("tournament " + Id() + " has no such bracket");
  return **bracket;
}

TournamentBracket& PlayerTournament::LastBracket() const {
  return LastWhere([](const TournamentBracket&) { return true; });
}
TournamentBracket& PlayerTournament::PromotedBracket() const {
  return LastWhere(&TournamentBracket::Promoted);
}
TournamentBracket& PlayerTournament::GetBracket(TournamentRoundType round) const {
  return LastWhere([&](const TournamentBracket& bracket) { return bracket.Round.RoundType == round; });
}

bool PlayerTournament::HasMatchesAvailable() const {
  return LastBracket().Round.Active() && !LastBracket().PlayedAllMatches();
}

// The order of the checks decides. An unclaimed reward of any round hides the state of the current
// one, and a finished round must be handled before asking whether it has started. Throws if there
// are no brackets yet.
PlayerTournamentState PlayerTournament::State() const {
  using enum PlayerTournamentState;
  const TournamentBracket& bracket = LastBracket();
  const TournamentRound& round = bracket.Round;
  const bool isFinal = round.RoundType == TournamentRoundType::Final;
  if (round.RoundType == TournamentRoundType::None) return Unknown;
  if (round.WaitingResults() || HasUnclaimedReward()) return WaitingResults;
  if (isFinal && bracket.Claimable) return Claim;
  if (round.Finished()) {
    if (isFinal) return bracket.Claimed ? Finished : WaitingResults;
    return bracket.Promoted ? Disqualified : WaitingResults;  // qualified players would have a next bracket
  }
  if (!round.Started()) return WaitingToStart;
  if (isFinal) return Final;
  return round.RoundType == TournamentRoundType::Intermediate ? Intermediate : Qualify;
}

void PlayerTournament::AddBracket(const json::Value& data) {
  if (Brackets.size() >= Tournament.Rounds.size())
    throw core::OutOfRange("tournament " + Id() + " has more brackets than rounds");
  // The size is read before the bracket is added, so with one bracket present the new one gets
  // Rounds[1]. The check above keeps this index in range.
  Brackets.push_back(
      std::make_shared<TournamentBracket>(data, _playerId, Tournament.Rounds[Brackets.size()]));
}

// A known bracket takes the new values and replaces the new object, so its standings and the
// listeners of Updated survive. If the end date has changed, the new object stays, because the
// Round of the old one can't be altered.
void PlayerTournament::KeepBrackets(const PlayerTournament& former) {
  for (auto& bracket : Brackets) {
    const auto known = std::ranges::find(former.Brackets, bracket->BracketId,
                                         [](const auto& each) { return each->BracketId; });
    if (known == former.Brackets.end() || (*known)->Round.EndDate != bracket->Round.EndDate) continue;
    (*known)->UpdateFrom(*bracket);
    bracket = *known;
  }
}

bool PlayerTournament::UpdateBracket(const json::Value& data) {
  const json::Value& update = data["bracket"];
  const auto bracket = std::ranges::find(Brackets, json::ToText(update["bracketId"]),
                                         [](const auto& bracket) { return bracket->BracketId; });
  if (bracket == Brackets.end()) return false;
  (*bracket)->UpdateBracketPlayers(update);
  return true;
}

// Nothing can be claimed before the round's limit time is over. After that, a promoted bracket
// counts even without the Claimable flag if the league has rewards for its round.
bool PlayerTournament::BracketShouldBeClaimable(const TournamentBracket& bracket) const {
  if (bracket.Claimed || !bracket.Round.OverLimitTime()) return false;
  const TournamentLeague* league = League();
  return bracket.Claimable ||
         (bracket.Promoted && league && league->RewardRangesByRound.contains(bracket.Round.RoundType));
}

TournamentBracket* PlayerTournament::GetLastUnclaimedBracket() const {
  // Searches from the front, so if several rounds are unclaimed, the earliest comes first.
  const auto bracket = std::ranges::find_if(
      Brackets, [this](const auto& bracket) { return BracketShouldBeClaimable(*bracket); });
  return bracket == Brackets.end() ? nullptr : bracket->get();
}

RoundEndState PlayerTournament::GetRoundEndStateForClaim() const {
  const TournamentBracket* bracket = GetLastUnclaimedBracket();
  if (!bracket) return RoundEndState::None;
  if (bracket->Round.RoundType != TournamentRoundType::Qualification &&
      bracket->Round.RoundType != TournamentRoundType::Intermediate)
    return RoundEndState::Final;
  // The bracket of the next round may not have arrived yet. Then the rank decides.
  const int32_t rank = bracket->PlayerEntry().Rank;
  // A later bracket proves that the player went on. Otherwise the rank must be above 0, since an
  // unlisted player has rank 0 and would pass IsQualified. With a zone of 3, rank 3 qualifies and
  // rank 4 doesn't.
  const bool isQualified = bracket != &LastBracket() || (rank > 0 && bracket->IsQualified(rank));
  return isQualified ? RoundEndState::Qualified : RoundEndState::Disqualified;
}

int32_t PlayerTournament::GetPlayerTeamID() const {
  return PlayerHasTeam() ? json::Read<int32_t>(Metadata.Values["teamId"], json::Strict, "teamId") : 0;
}

TournamentRoundScoreCard TournamentRoundScoreCard::Read(const json::Value& data) {
  TournamentRoundScoreCard card;
  if (const json::Value& type = data["Type"]; !type.IsNull())
    card.RoundType = json::Read<TournamentRoundType>(type, json::Strict, "Type");
  using Scores = std::vector<std::vector<int32_t>>;
  for (const auto& score : json::Read<Scores>(data["scoreByMatch"], json::Strict, "scoreByMatch")) {
    if (score.size() < 2) throw core::Format("scoreByMatch: a match without both scores");
    // The index is the number of matches read before this one, so it starts at 0.
    card.Scores.push_back({static_cast<int32_t>(card.Scores.size()), score[0], score[1]});
    card.TotalScore += score[0];
    card.OpponentTotalScore += score[1];
  }
  // The scores 3:1, 0:2 and 0:1 give index 1, because the opponent's points break the tie. Without
  // matches the index stays 0, so check Scores before using it. std::less is passed because the
  // scores define only operator<.
  if (!card.Scores.empty()) card.LowestScoreIndex = std::ranges::min_element(card.Scores, std::less())->Index;
  return card;
}

// If a round type occurs twice, the later card wins. The blank card is shared and has type None,
// whatever type was asked for.
const TournamentRoundScoreCard& TournamentScoreCard::GetRound(TournamentRoundType type) const {
  static const TournamentRoundScoreCard none;
  const auto round = std::find_if(Rounds.rbegin(), Rounds.rend(), [&](const TournamentRoundScoreCard& round) {
    return round.RoundType == type;
  });
  return round == Rounds.rend() ? none : *round;
}

}  // namespace metagame
