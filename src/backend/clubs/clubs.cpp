#include "backend/clubs/clubs.h"

#include "backend/clubs/chat.h"
#include "backend/clubs/cheers.h"
#include "backend/clubs/club_bags.h"
#include "backend/player_index.h"
#include "backend/refusal.h"
#include "backend/wallet.h"
#include "engine/core/fields.h"
#include "engine/core/guard.h"
#include "foundation/security/unique_id.h"
#include "metagame/model/metagame_config_collection.h"

namespace backend {

using metagame::ChatMessageType;
using metagame::Club;
using metagame::ClubMember;
using metagame::ClubMemberRole;

namespace {

metagame::ChatUser ChatUserOf(const Player* player) {
  if (!player) return {};
  return {player->id, json::ToText(player->data["providerUserPicURL"]), json::ToText(player->data["name"]),
          static_cast<int32_t>(Wallet::BalanceOf(*player, "trophies"))};
}

// The highest rank becomes the next owner.
auto RankOf(const ClubMember& member, const Clock& clock) {
  return std::tuple(IsActive(member, clock), member.Role == ClubMemberRole::SubLeader, member.Trophies);
}

}  // namespace

std::string ClubIdOf(const Player& player) { return json::ToText(player.data["clubId"]); }

bool IsActive(int64_t lastLogin, const Clock& clock) {
  constexpr int64_t twoWeeks = 14 * 86'400;
  return lastLogin >= clock.Now() - twoWeeks;
}
bool IsActive(const ClubMember& member, const Clock& clock) {
  return IsActive(member.LastLogin.UnixSeconds(), clock);
}

Club SeenBy(const Player& asker, Club club) {
  if (ClubIdOf(asker) == club.Id) return club;
  const auto applications = std::exchange(club.Applications, {});
  if (const auto own = applications.find(asker.id); own != applications.end())
    club.AddApplication(own->second);
  return club;
}

ClubMember Clubs::MemberOf(const Player& player, ClubMemberRole role) const {
  const metagame::ChatUser user = ChatUserOf(&player);
  const json::Value& login = player.data["lastLogin"];
  return {
      .Id = user.publicId,
      .Name = user.name,
      .ProfileImageUrl = user.profileImageUrl,
      .Role = role,
      .Trophies = user.trophies,
      .LastLogin = core::DateTime::FromUnixSeconds(login.IsNumber() ? login.Int() : _services.clock.Now())};
}

std::optional<Club> Clubs::Find(const std::string& id) const {
  const json::Value file = _services.clubs.Find(id);
  const auto number = Population::FindClub(id);
  if (file.IsNull() && !number) return std::nullopt;
  Club people;
  if (!file.IsNull()) people = Club::Read(file, true);
  Club club = number ? _services.population.ClubAt(*number) : people;
  club.Id = id;
  if (!people.Division.empty()) club.Division = people.Division;
  if (!number) club.Members.clear();
  for (const ClubMember& member : people.Members) {
    const auto player = _services.players.Summary(member.Id);
    if (!player || ClubIdOf(*player) != id) continue;
    club.AddMember(MemberOf(*player, member.Role));
    club.Trophies += club.Members.back().Trophies;
  }
  return club;
}

Club Clubs::At(const std::string& id) const {
  if (auto club = Find(id)) return std::move(*club);
  throw Refusal(foundation::TarrowCodes::NotFound, "there is no such club");
}

std::optional<Club> Clubs::Of(const Player& player) const {
  const std::string id = ClubIdOf(player);
  return id.empty() ? std::nullopt : Find(id);
}

// Returns a club whose member and trophy counts don't include real players yet, only members of the
// Population.
static Club HeadOf(const Services& services, const std::string& id) {
  Club club = services.clubs.Head(id);
  if (const auto number = Population::FindClub(id)) {
    Club computed{services.population.ClubSummaryAt(*number)};
    if (!club.Division.empty()) computed.Division = club.Division;
    return computed;
  }
  club.Trophies = club.MemberCount = 0;
  return club;
}

static void AddMembers(metagame::ClubSummary& club, const PlayerIndex::People& people) {
  club.MemberCount += static_cast<int32_t>(people.count);
  club.Trophies += static_cast<int32_t>(people.trophies);
}

std::vector<metagame::ClubSummary> Clubs::Search(const std::function<bool(const Club&)>& test,
                                                 size_t limit) const {
  std::vector<metagame::ClubSummary> found;
  const std::vector<std::string> known = _services.clubs.Ids();
  const PlayerIndex& index = _services.players.Index();
  for (const std::string& id : known) {
    if (found.size() >= limit) break;
    Club club = HeadOf(_services, id);
    if (!test(club)) continue;
    AddMembers(club, index.PeopleOf(id));
    if (test(club)) found.push_back(std::move(club));
  }
  for (const metagame::ClubSummary& club : _services.population.Clubs()) {
    if (found.size() >= limit) break;
    if (!std::ranges::binary_search(known, club.Id) && test(Club{club})) found.push_back(club);
  }
  return found;
}

std::vector<metagame::ClubSummary> Clubs::Best(size_t limit) const {
  std::vector<metagame::ClubSummary> clubs = _services.population.Clubs();
  for (const std::string& id : _services.clubs.Ids())
    if (const auto number = Population::FindClub(id))
      clubs.at(*number - 1) = HeadOf(_services, id);
    else
      clubs.push_back(HeadOf(_services, id));
  const auto people = _services.players.Index().PeopleOfClubs();
  for (metagame::ClubSummary& club : clubs)
    if (const auto found = people.find(club.Id); found != people.end()) AddMembers(club, found->second);
  std::ranges::stable_sort(clubs, std::greater(), &metagame::ClubSummary::Trophies);
  clubs.resize(std::min(clubs.size(), limit));
  return clubs;
}

void Clubs::Save(const Club& club) {
  json::Value members = json::Array();
  for (const ClubMember& member : club.Members)
    if (!Population::FindInhabitant(member.Id))
      members.Add(json::Object({{"publicId", member.Id}, {"role", core::Name(member.Role)}}));
  if (members.Size() == 0) return _services.clubs.Set(club.Id, {});
  json::Value file = _services.clubs.Find(club.Id);
  if (file.IsNull()) file = json::Object();
  if (!Population::FindClub(club.Id)) {
    const json::Value all = club.ToJson();
    for (const char* key : {"name", "description", "badge", "region", "allowApplication", "autoApprove",
                            "minPlayerTrophies", "cheerUpLastUpdate", "applications"})
      file.Set(key, all[key]);
    if (!file.Contains("division")) file.Set("division", club.Division);  // club contests change it later
  }
  file.Set("members", members);
  _services.clubs.Set(club.Id, file);
}

bool Clubs::IsFull(const metagame::ClubSummary& club) const {
  return club.MemberCount >= _services.documents.Configs().ClubsConfig->Capacity;
}

void Clubs::WithdrawApplications(const Player& player) {
  for (const std::string& id : _services.clubs.Ids()) {
    json::Value file = _services.clubs.Find(id), rest = json::Array();
    const json::Value all = file["applications"];
    if (!all.IsArray()) continue;
    for (const json::Value& application : all.Items())
      if (application["applicantPublicId"] != json::Value(player.id)) rest.Add(application);
    if (rest.Size() == all.Size()) continue;
    file.Set("applications", rest);
    _services.clubs.Set(id, file);
  }
}

void Clubs::Join(Club& club, Player& player) {
  if (!ClubIdOf(player).empty()) throw Refusal(foundation::TarrowCodes::Conflict, "already in a club");
  if (IsFull(club)) throw Refusal(foundation::TarrowCodes::Forbidden, "the club is full");
  player.data.Set("clubId", club.Id);
  player.data.Set("clubJoinedAt", _services.clock.Now());
  player.data.Remove("clubInvitations");
  const bool isFirst = club.Members.empty();
  club.AddMember(MemberOf(player, isFirst ? ClubMemberRole::Owner : ClubMemberRole::Member));
  club.Trophies += club.Members.back().Trophies;
  club.Applications.erase(player.id);
  WithdrawApplications(player);
  Save(club);
  _services.sleepingClubs.Forget(club.Id);
}

void Clubs::Leave(Player& player, const Player* remover) {
  const std::string id = ClubIdOf(player);
  if (id.empty()) return;
  if (auto request = CheerRequest::Of(_services, player)) request->Leave();
  auto club = Find(id);
  if (club)  // a mistake in the documents must not keep anybody in the club
    core::Guarded("The bags of a club's last contests", [&] {
      for (const ContestKind kind : {ContestKind::League, ContestKind::Slam})
        GiveLastBag(kind, *club, player, _services);
    });
  player.data.Remove("clubId");
  if (_services.chat)
    _services.WhenSaved([chat = _services.chat, playerId = player.id] { chat->RevokeAccess(playerId); });
  if (!club) return;
  club->RemoveMember(player.id);
  if (remover)
    Tell(id, ChatMessageType::SystemMemberRemovedMessage, remover, &player);
  else
    Tell(id, ChatMessageType::SystemMemberLeftMessage, &player, nullptr);
  if (!club->Members.empty() && !club->GetOwner()) {
    const auto rank = [this](const ClubMember& member) { return RankOf(member, _services.clock); };
    const std::string next = std::ranges::max_element(club->Members, {}, rank)->Id;
    club->SetMemberRole(next, ClubMemberRole::Owner);
    Tell(id, ChatMessageType::SystemOwnerChangedMessage, &player, _services.players.Find(next));
  }
  Save(*club);
}

void Clubs::HandOver(Club& club, const Player& owner, const Player& successor) {
  const bool hasSubLeaders = _services.documents.Configs().ClubsConfig->SubLeaderEnabled;
  club.SetMemberRole(owner.id, hasSubLeaders ? ClubMemberRole::SubLeader : ClubMemberRole::Member);
  club.SetMemberRole(successor.id, ClubMemberRole::Owner);
  Save(club);
  Tell(club.Id, ChatMessageType::SystemOwnerChangedMessage, &owner, &successor);
}

void Clubs::Tell(const std::string& clubId, ChatMessageType notice, const Player* requestor,
                 const Player* target, const std::string& message) const {
  if (!_services.chat) return;
  metagame::ChatMessage told;
  told.id = "urn:uuid:" + foundation::UniqueId::Generate().ToString();
  told.game_id = "rudara";
  told.message = message;
  told.should_moderate = notice == ChatMessageType::UserMessage;
  told.timestamp = _services.clock.Now();
  told.type = notice;
  told.requestor = ChatUserOf(requestor);
  told.target = ChatUserOf(target);
  told.player_id = told.requestor.publicId;
  _services.MarkReachesOthers();
  _services.WhenSaved([chat = _services.chat, clubId, text = told.ToJson()] { chat->Say(clubId, text); });
}

}  // namespace backend
