#pragma once

#include "backend/services.h"
#include "metagame/model/clubs/chat_message.h"
#include "metagame/model/clubs/club.h"

namespace backend {

// All clubs and who is in them: those that people have founded, and the computed ones, which people may join, too.
class Clubs {
 public:
  explicit Clubs(Services& services) : _services(services) {}

  std::optional<metagame::Club> Find(const std::string& id) const;  // with all members
  metagame::Club At(const std::string& id) const;                   // Refusal when there is none
  std::optional<metagame::Club> Of(const Player& player) const;
  // Those that the test holds for, people's clubs first. It gets them without their members, and once more
  // when those are counted.
  std::vector<metagame::ClubSummary> Search(const std::function<bool(const metagame::Club&)>& test,
                                            size_t limit) const;
  std::vector<metagame::ClubSummary> Best(size_t limit) const;  // by trophies

  void Save(const metagame::Club& club);  // what people may change of it; without people it ends
  bool IsFull(const metagame::ClubSummary& club) const;
  void Join(metagame::Club& club, Player& player);  // who asks others to let him in asks no more
  // He keeps what he has won. The next in rank follows an owner.
  void Leave(Player& player, const Player* remover = nullptr);
  void EndApplications(const Player& player);
  void HandOver(metagame::Club& club, const Player& owner, const Player& successor);

  // Tells the club's chat what has happened. Both may be null.
  void Tell(const std::string& clubId, metagame::ChatMessageType notice, const Player* requestor,
            const Player* target, const std::string& message = {}) const;

 private:
  metagame::ClubMember MemberOf(const Player& player, metagame::ClubMemberRole role) const;

  Services& _services;
};

std::string ClubIdOf(const Player& player);  // empty: none
// Who applies to a club writes to its members: others only see their own application.
metagame::Club SeenBy(const Player& asker, metagame::Club club);

}  // namespace backend
