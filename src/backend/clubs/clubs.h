#pragma once

#include "backend/services.h"
#include "metagame/model/clubs/chat_message.h"
#include "metagame/model/clubs/club.h"

namespace backend {

// All clubs and their members: clubs that people have founded, and those of the Population, which people may
// join, too.
class Clubs {
 public:
  explicit Clubs(Services& services) : _services(services) {}

  std::optional<metagame::Club> Find(const std::string& id) const;  // with all members
  metagame::Club At(const std::string& id) const;                   // throws a Refusal if there is none
  std::optional<metagame::Club> Of(const Player& player) const;
  // Returns the clubs that pass the test, clubs with real players first. Those are tested twice: before and
  // after their players' number and trophies are added.
  std::vector<metagame::ClubSummary> Search(const std::function<bool(const metagame::Club&)>& test,
                                            size_t limit) const;
  std::vector<metagame::ClubSummary> Best(size_t limit) const;  // by trophies

  void Save(const metagame::Club& club);  // what players may change; ends a club without real players
  bool IsFull(const metagame::ClubSummary& club) const;
  void Join(metagame::Club& club, Player& player);  // ends the player's applications to other clubs
  // The player leaves, or is removed by `remover`, and keeps all prizes. If it was the owner, the next in
  // rank takes over, if possible somebody who still plays.
  void Leave(Player& player, const Player* remover = nullptr);
  void WithdrawApplications(const Player& player);
  void HandOver(metagame::Club& club, const Player& owner, const Player& successor);

  // Tells the club's chat what has happened. Both players may be null.
  void Tell(const std::string& clubId, metagame::ChatMessageType notice, const Player* requestor,
            const Player* target, const std::string& message = {}) const;

 private:
  metagame::ClubMember MemberOf(const Player& player, metagame::ClubMemberRole role) const;

  Services& _services;
};

std::string ClubIdOf(const Player& player);  // empty: none
// Whether somebody has played in the last two weeks.
bool IsActive(int64_t lastLogin, const Clock& clock);
bool IsActive(const metagame::ClubMember& member, const Clock& clock);
// Returns the club without other players' applications, which only its members may read.
metagame::Club SeenBy(const Player& asker, metagame::Club club);

}  // namespace backend
